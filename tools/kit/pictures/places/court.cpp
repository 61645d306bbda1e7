// The match's stage: the floor in the projection in which the players move, the stands around it, and the
// hoops.
#include <algorithm>
#include <array>
#include <cmath>

#include "clubs.h"
#include "icons.h"
#include "scenery.h"

using colours::black;
using colours::darker;
using colours::lighter;
using colours::mix;
using colours::white;

namespace {

// The court in its own units, 16 to a foot, with 0, 0 in the middle; the near side line lies at -400.
constexpr double halfLength = 752, halfWidth = 400, basket = 668, rimHeight = 160;
// The corner line has to stay below the radius, or the asin in half has no answer. With these
// numbers the arc stops 68 degrees either side of its middle.
constexpr double threePointRadius = 381, cornerLine = 353.28;
constexpr double laneWidth = 128, laneLength = 304, circle = 96;

// On the picture: 1004 points wide at the near side line, 792 at the far one, 314 high.
constexpr double nearLine = 1004, farLine = 792, pictureHeight = 314;
// Points of picture for one court unit straight up: the rim's 160 units become 131 points.
constexpr double heightFactor = 0.81875;

struct Point {
    double x, y;
};

// The width of the court's whole length at depth y, in points. It shrinks evenly: 1004 at -400,
// 898 at 0, 792 at 400. Beyond the side lines it goes on at the same slope, which the apron and
// the club's name rely on.
double rowWidth(double y)
{
    return nearLine - (nearLine - farLine) * (y + halfWidth) / (2 * halfWidth);
}

// Seen from the middle of the court's picture, y down.
Point projected(double x, double y)
{
    // The near right corner 752, -400 lands at 502, 157 and the far right one 752, 400 at 396,
    // -157.
    return {x * rowWidth(y) / (2 * halfLength),
        pictureHeight / 2 - (y + halfWidth) / (2 * halfWidth) * pictureHeight};
}

// Only the end points are projected, so a curve has to come in as many short lines, as arc sends
// it.
void lineTo(Canvas& canvas, double x, double y, bool first = false)
{
    const Point p = projected(x, y);
    first ? cairo_move_to(canvas.pen(), p.x, p.y) : cairo_line_to(canvas.pen(), p.x, p.y);
}

// Leaves a closed path and paints nothing; the caller fills, strokes or clips it. The corners may
// come in either order, which half needs for its two ends.
void field(Canvas& canvas, double x0, double y0, double x1, double y1)
{
    lineTo(canvas, x0, y0, true);
    lineTo(canvas, x1, y0);
    lineTo(canvas, x1, y1);
    lineTo(canvas, x0, y1);
    cairo_close_path(canvas.pen());
}

// From and to in degrees; 0 points along the court, 90 to the far side.
void arc(Canvas& canvas, double x, double y, double radius, double from, double to, bool goesOn = false)
{
    constexpr int steps = 48;
    for (int n = 0; n <= steps; ++n) {
        const double angle = (from + (to - from) * n / steps) * M_PI / 180;
        // With goesOn the first point is joined by a straight line to where the path stands;
        // otherwise the arc starts a piece of its own.
        lineTo(canvas, x + radius * std::cos(angle), y + radius * std::sin(angle), n == 0 && !goesOn);
    }
}

void planks(Canvas& canvas, double length, double width, const Colour& wood, Dice& dice)
{
    field(canvas, -length, -width, length, width);
    canvas.fill(
        {{0, darker(wood, 0.12)}, {1, lighter(wood, 0.1)}}, 0, -pictureHeight / 2, 0, pictureHeight / 2);
    // Each row starts up to 200 units before the end line, so that the joints of neighbouring rows
    // don't line up.
    for (double y = -width; y < width; y += 11)
        for (double x = -length - dice.between(0, 200); x < length;) {
            const double end = x + dice.between(120, 260);
            // On the full court the last row starts at 392 and would end at 403; it is cut at 400,
            // the far side line.
            field(canvas, std::max(x, -length), y, std::min(end, length), std::min(y + 11, width));
            canvas.fill(
                (dice.chance(0.5) ? lighter(wood, 0.5) : darker(wood, 0.4)).alpha(dice.between(0.02, 0.15)));
            x = end;
        }
}

// side is -1 for the left end and 1 for the right. Distances are counted from the end line and
// multiplied by it, so the lane runs from 752 to 448 on the right and from -752 to -448 on the
// left.
void half(Canvas& canvas, double side, const Colour& paint, const Colour& line)
{
    constexpr double thick = 2.2;
    const double end = side * halfLength, hoop = side * basket;
    field(canvas, end, -laneWidth, end - side * laneLength, laneWidth);
    // The alpha is scaled and not simply set, so a paint of alpha 0 stays unseen and paintFloor
    // can draw the lines alone.
    canvas.fill(paint.alpha(paint.a * 0.88));
    // The circle's middle lies on the lane's inner edge, so half of it falls on paint that is
    // already there. An opaque colour covers 1 - 0.12 * 0.6 = 0.93 there and 0.4 outside.
    arc(canvas, end - side * laneLength, 0, circle, 0, 360);
    canvas.fill(paint.alpha(paint.a * 0.4));
    // The outlines wait until both fills are done, or the circle's paint would cover the lane's
    // line.
    field(canvas, end, -laneWidth, end - side * laneLength, laneWidth);
    canvas.stroke(line, thick);
    arc(canvas, end - side * laneLength, 0, circle, 0, 360);
    canvas.stroke(line, thick);
    // The half circle faces the middle of the court: on the right it turns through 180 degrees, on
    // the left through 0.
    arc(canvas, hoop, 0, 64, side > 0 ? 90 : -90, side > 0 ? 270 : 90);
    canvas.stroke(line, thick);
    // The arc meets the straight lines of the corners.
    const double reach = std::asin(cornerLine / threePointRadius) * 180 / M_PI;
    // One path from end line to end line. On the right it starts at 752, -353.28, goes straight to
    // 525.3, -353.28, where the arc begins at 248 degrees, follows it to 112 degrees and returns
    // at 353.28.
    lineTo(canvas, end, -cornerLine, true);
    side > 0 ? arc(canvas, hoop, 0, threePointRadius, 180 + reach, 180 - reach, true)
             : arc(canvas, hoop, 0, threePointRadius, -reach, reach, true);
    lineTo(canvas, end, cornerLine);
    canvas.stroke(line, thick);
    for (const double y : {-1.0, 1.0})
        for (const double x : {112.0, 160.0, 208.0, 256.0}) {
            lineTo(canvas, end - side * x, y * laneWidth, true);
            lineTo(canvas, end - side * x, y * (laneWidth + 14));
            canvas.stroke(line, thick);
        }
}

void paintNames(Canvas& canvas, const Club& club)
{
    {
        // The emblem lies flat on the floor, painted and not shining.
        const double size = 250;
        Canvas emblem(static_cast<int>(size), static_cast<int>(size));
        icons::draw(emblem, club.emblem, 8, 8, size - 16, {club.main, club.second});
        const Canvas::Keep state = canvas.keep();
        // The emblem is drawn in court units and flattened as the middle row is: 250 units become
        // about 149 points across and 98 down. It doesn't narrow towards the far side.
        canvas.scale(rowWidth(0) / (2 * halfLength), pictureHeight / (2 * halfWidth));
        canvas.draw(emblem, -size / 2, -size / 2, 0.92);
    }
    for (const double side : {-1.0, 1.0}) {
        const Canvas::Keep state = canvas.keep();
        // 32 units before the near side line, on the apron: the names stand at about 253 points
        // left and right of the middle, 170 below it.
        const Point at = projected(side * halfLength / 2, -halfWidth - 32);
        canvas.move(at.x, at.y);
        canvas.scale(1, 0.62);
        canvas.text(club.name, 0, 0, {.size = 26, .spacing = 18}).fill(lighter(club.main, 0.75).alpha(0.85));
    }
}

// A floor can be put together from parts: matches tint the paint in the home club's colour.
enum class FloorPart { all, wood, paint, lines };

// The wood is the only part that draws from the dice. Wood, paint and lines share this code, with
// early returns and unseen colours leaving out what a part doesn't have.
void paintFloor(Canvas& canvas, const Club& club, Dice& dice, FloorPart part = FloorPart::all)
{
    const bool all = part == FloorPart::all;
    const Colour apron
        = all ? mix(darker(club.main, 0.3), style::colour("night"), 0.25) : darker(club.main, 0.26),
        line = colours::fromHex("#fff8ec");
    if (all || part == FloorPart::paint) {
        const Canvas::Keep state = canvas.keep();
        // Two nested fields make one path, and under this rule the inner one becomes a hole.
        // Without it the apron would be painted across the wood's place too.
        cairo_set_fill_rule(canvas.pen(), CAIRO_FILL_RULE_EVEN_ODD); // around the wood only
        field(canvas, -halfLength, -halfWidth, halfLength, halfWidth);
        field(canvas, -halfLength - 76, -halfWidth - 62, halfLength + 76, halfWidth + 46);
        canvas.fill({{0, darker(apron, 0.15)}, {1, lighter(apron, 0.08)}}, 0, -170, 0, 180);
    }
    if (all || part == FloorPart::wood)
        planks(canvas, halfLength, halfWidth, style::colour("wood"), dice);
    if (part == FloorPart::wood)
        return;
    // The part that isn't wanted gets no colour, so the same calls below serve for paint, lines
    // and both together.
    const Colour paint = part == FloorPart::lines ? colours::none : club.main,
                 stroke = part == FloorPart::paint ? colours::none : line;
    half(canvas, -1, paint, stroke);
    half(canvas, 1, paint, stroke);
    lineTo(canvas, 0, -halfWidth, true);
    lineTo(canvas, 0, halfWidth);
    canvas.stroke(stroke, 2.2);
    arc(canvas, 0, 0, circle * 1.5, 0, 360);
    canvas.fill(paint.alpha(paint.a * 0.3));
    arc(canvas, 0, 0, circle * 1.5, 0, 360);
    canvas.stroke(stroke, 2.2);
    field(canvas, -halfLength, -halfWidth, halfLength, halfWidth);
    canvas.stroke(stroke, 3);
    if (part == FloorPart::paint)
        return;
    if (all && !club.name.empty())
        paintNames(canvas, club);
    // The lamps are mirrored in the varnish.
    field(canvas, -halfLength, -halfWidth, halfLength, halfWidth);
    // This clip is still in force on return. A caller that paints more afterwards must keep the
    // canvas's state around the call, as stadium does.
    canvas.clip();
    for (int n = -3; n <= 3; ++n) {
        canvas.glow(n * 142, -60, 52, 120, white.alpha(0.2), 2, CAIRO_OPERATOR_OVER);
        canvas.glow(n * 142, -96, 26, 38, white.alpha(0.26), 2, CAIRO_OPERATOR_OVER);
    }
    canvas.glow(0, 40, 560, 170, colours::fromHex("#ffe9c4").alpha(0.16), 2);
}

void courtFloor(Canvas& canvas, const Wish& wish)
{
    // A fixed seed, so the planks lie the same each time the floor is drawn.
    Dice dice(5);
    canvas.move(wish.width / 2, wish.height / 2);
    // Only the width sets the scale, so the floor keeps its shape; at 590 points wide it is drawn
    // at half size. The apron is about 1124 points wide at its near edge and fits into the 1180.
    canvas.scale(wish.width / 1180, wish.width / 1180);
    const std::string part = wish.text("part");
    Club club = clubs::find(wish.text("club", "1"));
    if (part == "paint")
        club.main = white;
    // A wished colour wins over the club's and over the white of the paint part. The empty name
    // makes paintFloor leave out both the emblem and the lettering.
    if (wish.has("colour")) { // nobody's home
        club.main = wish.colour("colour", "blue");
        club.name.clear();
    }
    paintFloor(canvas, club, dice,
        part == "wood"        ? FloorPart::wood
            : part == "paint" ? FloorPart::paint
            : part == "lines" ? FloorPart::lines
                              : FloorPart::all);
}

// An arena can be put together from parts: matches tint its lights in the home club's colour.
enum class ArenaPart { all, stands, lights, words };

// The board of light along a side line, with the fans' cheers on it.
void ledBoard(Canvas& canvas, double y, double height, const Colour& colour, ArenaPart part)
{
    const double width = canvas.width();
    if (part != ArenaPart::words) {
        canvas.box(0, y, width, height)
            .paint({.fill = gradient(darker(colour, 0.35), darker(colour, 0.1)),
                .inside = {{lighter(colour, 0.7), 0, 1.5, 1}, {black.alpha(0.5), 0, -2, 2}}});
        canvas.glow(
            width / 2, y + height, width * 0.55, 44, lighter(colour, 0.4).alpha(0.4), 2, CAIRO_OPERATOR_ADD);
    }
    if (part == ArenaPart::lights)
        return;
    constexpr std::array cheers{"加油", "必胜", "防守", "全力以赴", "冠军"};
    double at = 30;
    // The cheers take turns until fewer than 60 points are left. The star sits in the middle of
    // the 68 points between two of them, so 34 and 68 belong together.
    for (std::size_t n = 0; at < width - 60; ++n) {
        const Font font{.size = height * 0.62, .spacing = 4};
        const std::string_view cheer = cheers[n % cheers.size()];
        const double length = textWidth(cheer, font);
        canvas.text(cheer, at, y + height / 2, font, Align::left).fill(lighter(colour, 0.85));
        canvas.star(at + length + 34, y + height / 2, height * 0.3, height * 0.13, 5)
            .fill(style::colour("gold"));
        at += length + 68;
    }
}

// The stand behind an end line, cut off by its own board of light, which runs along with the floor's edge.
void endStand(Canvas& canvas, double side, double top, double bottom, const Club& club, const Colour& night,
    ArenaPart part, Dice& dice)
{
    const Canvas::Keep state = canvas.keep();
    const double w = canvas.width();
    if (side > 0) {
        // Moving to the right edge and then turning x round lets the code below draw both stands
        // as if on the left: x = 100 lands at w - 100.
        canvas.move(w, 0);
        canvas.scale(-1, 1);
    }
    // Where the board stands at its top and at its foot. In a picture 1750 wide that is 397 and
    // 223, so it slants outwards towards the viewer.
    const double upper = w / 2 - 478, lower = w / 2 - 652;
    if (part != ArenaPart::lights) {
        // The clip must end before the board is drawn, since the board reaches over the slanted
        // edge on both sides.
        const Canvas::Keep inner = canvas.keep();
        canvas.polygon({0, top, upper, top, lower, bottom, 0, bottom}).clip();
        scenery::crowd(canvas, {0, upper, top + 8, bottom, 8.4, 13, 0.7, 0.45}, night, club.main, dice);
        canvas.box(0, top, upper, bottom - top)
            .fill({{0, darker(night, 0.4).alpha(0.8)}, {1, night.alpha(0)}}, 0, 0, upper, 0);
    }
    if (part == ArenaPart::stands)
        return;
    canvas.polygon({upper, top, upper + 10, top, lower + 12, bottom, lower - 16, bottom, upper - 10, top});
    canvas.paint({.fill = gradient(darker(club.main, 0.1), darker(club.main, 0.3)),
        .below = {{black.alpha(0.6), 3, 3, 8}, {lighter(club.main, 0.2).alpha(0.5), 0, 0, 26}},
        .inside = {{lighter(club.main, 0.6), -1.6, 0, 1.2}}});
}

void stands(Canvas& canvas, const Club& club, ArenaPart part, double boardTop, Dice& dice)
{
    const Colour night = style::colour("night");
    const double w = canvas.width(), h = canvas.height(), cx = w / 2;
    canvas.wash({{0, darker(night, 0.4)}, {0.35, lighter(night, 0.05)}, {1, darker(night, 0.4)}});
    scenery::crowd(canvas, {0, w, 0, boardTop - 4, 5.2, 8.4, 0.3, 0.78}, night, club.main, dice);
    // Gangways part the blocks, a rail the tiers.
    for (int n = -3; n <= 3; ++n) {
        const double x = cx + n * 262 + 90;
        // The gangways widen from 10 points at the top to 18 at the board, and the outer ones lean
        // with their tops towards the middle, by 27 points at the ends.
        canvas.polygon({x - 5 + n * -9.0, 0, x + 5 + n * -9.0, 0, x + 9, boardTop, x - 9, boardTop})
            .fill(mix(night, black, 0.35).alpha(0.75));
    }
    canvas.box(0, boardTop * 0.44, w, 12)
        .paint(
            {.fill = gradient(lighter(night, 0.2), darker(night, 0.2)), .inside = {{club.main, 0, 2.5, 1}}});
    canvas.box(0, 0, w, boardTop * 0.6)
        .fill({{0, darker(night, 0.3).alpha(0.85)}, {1, night.alpha(0)}}, 0, 0, 0, boardTop * 0.6);
    // The ground around the floor begins right under the board along the side line, which is 26
    // points high.
    canvas.box(0, boardTop + 26, w, h)
        .fill({{0, darker(night, 0.2)}, {0.4, lighter(night, 0.08)}, {1, darker(night, 0.35)}}, 0, boardTop,
            0, h);
    for (const double side : {-1.0, 1.0})
        endStand(canvas, side, boardTop + 26, h - 130, club, night, part, dice);
}

// Who sits at the near side line, seen from behind.
void courtside(Canvas& canvas, double y, Dice& dice)
{
    const Colour night = style::colour("night"), hair = colours::fromHex("#1c1418");
    constexpr std::array suits{"#39415f", "#5a3340", "#2f4b57", "#4a4668", "#6b5b45"};
    for (double x = -10; x < canvas.width() + 20; x += dice.between(27, 33)) {
        // About one seat in eight is left out, chair and all; the loop's step still moves on, so a
        // gap remains.
        if (dice.chance(0.12))
            continue;
        const Colour suit = mix(night, colours::fromHex(suits[dice.pick(suits.size())]), 0.8);
        canvas.box(x - 15, y + 20, 30, 40, 6).fill(darker(night, 0.45));
        canvas.box(x - 12, y + 10, 24, 40, 9)
            .paint({.fill = gradient(lighter(suit, 0.12), darker(suit, 0.3)),
                .below = {{black.alpha(0.5), 0, 1, 3}}});
        canvas.ellipse(x, y, 7.2, 8.6)
            .fill({{0, lighter(hair, dice.between(0.1, 0.3))}, {1, hair}}, 0, y - 8, 0, y + 8);
    }
}

// Beams of light, the backs of the first row on the near side, and dark corners.
void foreground(Canvas& canvas, const Club& club, Dice& dice)
{
    const Colour night = style::colour("night");
    const double w = canvas.width(), h = canvas.height();
    for (const double side : {-1.0, 1.0})
        for (int n = 0; n < 3; ++n)
            scenery::beam(canvas, w / 2 + side * (260 + n * 270), -12, -side * (170 + n * 60), 520, 110,
                colours::fromHex("#bfe2ff").alpha(0.13));
    // From back to front: the guests at the side line, the first row, then the board, which hides
    // where the guests' bodies and chairs end.
    courtside(canvas, h - 158, dice);
    scenery::crowd(canvas, {0, w, h - 92, h, 15, 17, 0.2, 0.12}, darker(night, 0.3), club.main, dice);
    canvas.box(0, h - 132, w, 34)
        .paint({.fill = gradient(lighter(night, 0.12), darker(night, 0.35)),
            .line = black,
            .lineWidth = 1,
            .below = {{black.alpha(0.6), 0, -2, 8}},
            .inside = {{lighter(club.main, 0.3), 0, 2.4, 1}}});
    scenery::vignette(canvas, darker(night, 0.5), 0.8, 200);
}

// The stands, with the court's middle in the picture's middle; the club's floor goes on top unless "floor" is
// false.
void stadium(Canvas& canvas, const Wish& wish)
{
    const std::string wanted = wish.text("part");
    const ArenaPart part = wanted == "stands" ? ArenaPart::stands
        : wanted == "lights"                  ? ArenaPart::lights
        : wanted == "words"                   ? ArenaPart::words
                                              : ArenaPart::all;
    Club club = clubs::find(wish.text("club", "1"));
    // The parts get pale colours in place of the club's, so that a tint can be laid on them later.
    if (part != ArenaPart::all)
        club.main = part == ArenaPart::stands ? colours::fromHex("#b9c2da") : white;
    // One row of draws serves the stands, the floor and the foreground in turn. Leaving out the
    // floor leaves out its draws, so the foreground then comes out differently with the same seed.
    Dice dice(static_cast<std::uint64_t>(wish.number("seed", 3)));
    // In a picture 768 high the board starts at 183 and ends at 209, just where the apron's far
    // edge lies; the 44 is made of the board's 26 and the apron's 18.
    const double w = wish.width, h = wish.height, boardTop = h / 2 - pictureHeight / 2 - 44;
    if (part == ArenaPart::all || part == ArenaPart::stands)
        stands(canvas, club, part, boardTop, dice);
    if (part != ArenaPart::stands)
        ledBoard(canvas, boardTop, 26, club.main, part);
    // For the whole arena these two boards come from stands; the lights alone have to ask for them
    // here.
    if (part == ArenaPart::lights)
        for (const double side : {-1.0, 1.0})
            endStand(canvas, side, boardTop + 26, h - 130, club, style::colour("night"), part, dice);
    if (part == ArenaPart::lights || part == ArenaPart::words)
        return;
    if (part == ArenaPart::all && (!wish.has("floor") || wish.value("floor").truth())) {
        // Undoes the move to the middle and the clip that paintFloor leaves, which would cut the
        // foreground down to the wood.
        const Canvas::Keep state = canvas.keep();
        canvas.move(w / 2, h / 2);
        paintFloor(canvas, club, dice);
    }
    foreground(canvas, club, dice);
}

// A row of people behind the far side line, who jump when their team scores.
void fanRow(Canvas& canvas, const Wish& wish)
{
    Dice dice(static_cast<std::uint64_t>(wish.number("seed", 3)));
    scenery::fans(canvas, wish.number("head", 7), wish.text("arms") == "up", dice);
}

// --- the left hoop, seen from the side, with the floor point under the ring at 0,0

constexpr double ring = -rimHeight * heightFactor, ringWidth = 16, ringDepth = 6, netLength = 30;
const Colour ringRed = colours::fromHex("#ff5a1f");

void hoopStand(Canvas& canvas, const Colour& padding)
{
    const Colour steel = colours::fromHex("#3b4a7a");
    canvas.glow(-72, 0, 44, 9, black.alpha(0.55), 1.5);
    canvas.path("M-96-6V-70L-88-94-36-139-22-139-22-129-34-127-74-90-78-66V-6Z")
        .paint(style::metal(steel, 1));
    canvas.box(-106, -44, 36, 44, 5).paint(style::solid(padding, 1.1));
    // The board is of glass, with the far side further up.
    canvas.polygon({-30, ring + 14, -16, ring - 14, -16, ring - 72, -30, ring - 50});
    canvas.paint(
        {.fill = gradient(colours::fromHex("#dff2ff").alpha(0.75), colours::fromHex("#8fc4f0").alpha(0.55)),
            .line = white,
            .lineWidth = 2.4,
            .below = {{black.alpha(0.4), 0, 1, 3}}});
    canvas.polygon({-27, ring - 1, -20, ring - 14, -20, ring - 38, -27, ring - 26}).stroke(ringRed, 2);
    // The arm from the board ends one point inside the ring's left edge, which lies at -16.
    canvas.polygon({-26, ring - 2, -ringWidth + 1, ring - 3, -ringWidth + 1, ring + 2, -26, ring + 5})
        .fill(darker(ringRed, 0.2));
}

// Around the ring's middle. The near half goes before a ball that falls through, the far one behind it.
void halfRing(Canvas& canvas, bool near)
{
    cairo_t* const pen = canvas.pen();
    cairo_save(pen);
    cairo_scale(pen, ringWidth, ringDepth);
    // Angles grow downwards on the picture, so 0 to pi is the lower half, the one nearer to the
    // viewer.
    near ? cairo_arc(pen, 0, 0, 1, 0, M_PI) : cairo_arc(pen, 0, 0, 1, M_PI, 2 * M_PI);
    // The path outlives the restore, but the stretched scale doesn't: the ring is oval and its
    // line still equally thick all round.
    cairo_restore(pen);
    canvas.stroke(near ? ringRed : darker(ringRed, 0.35), 3.6);
}

void net(Canvas& canvas, bool near)
{
    constexpr int cords = 8;
    cairo_t* const pen = canvas.pen();
    const double side = near ? 1 : -1;
    // cord runs from 0 at the left to 8 at the right, down from 0 at the ring to 1 at the foot,
    // where the net has 58 percent of its width. The near half's middle cord ends at 0, 33.5.
    const auto at = [&](double cord, double down) { // the net narrows, and hangs from the ring
        const double angle = cord / cords * M_PI, narrow = 1 - 0.42 * down;
        return Point{-std::cos(angle) * ringWidth * narrow,
            side * std::sin(angle) * ringDepth * narrow + netLength * down};
    };
    constexpr int rows = 4;
    for (int row = 0; row < rows; ++row)
        for (int cord = 0; cord < cords; ++cord)
            for (const int turn : {0, 1}) {
                const double shift = row % 2 == 0 ? 0 : 0.5;
                // The two turns make a cross: from 0 to 0.5 and from 0.5 back to 0. Odd rows are
                // shifted by half a cord and end at 8 at most. The 4.0 has to follow rows.
                const Point from = at(cord + shift + turn * 0.5, row / 4.0),
                            to = at(cord + shift + (1 - turn) * 0.5, (row + 1) / 4.0);
                cairo_move_to(pen, from.x, from.y);
                cairo_line_to(pen, to.x, to.y);
            }
    // The 64 strands are stroked as one path, so the half-clear ones don't grow brighter where
    // they cross.
    canvas.stroke(white.alpha(near ? 0.95 : 0.5), 1.3);
}

// Whole, or a part for the one that moves.
void hoop(Canvas& canvas, const Wish& wish)
{
    const std::string part = wish.text("part");
    if (part.empty()) {
        canvas.scale(wish.height / 216, wish.height / 216);
        canvas.move(118, 204);
    } else {
        // A part is placed by its joint, given in the picture's points; the move therefore comes
        // before the scale. For the stand the joint is the floor point, for ring and net the
        // ring's middle.
        canvas.move(wish.value("joint").at(1).number(), wish.value("joint").at(2).number());
        canvas.scale(2, 2); // it is shown at half its size
    }
    if (part.empty() || part == "stand")
        hoopStand(canvas, wish.colour("colour", "blue"));
    const Canvas::Keep state = canvas.keep();
    if (part.empty())
        canvas.move(0, ring);
    // The order is far to near, so the front of the ring lies over the net. A part name that none
    // of these checks knows draws nothing.
    if (part.empty() || part == "ring-far")
        halfRing(canvas, false);
    if (part.empty() || part == "net-far")
        net(canvas, false);
    if (part.empty() || part == "net-near")
        net(canvas, true);
    if (part.empty() || part == "ring-near")
        halfRing(canvas, true);
}

}

// The sizes belong to the code above: courtFloor divides by 1180 and hoop by 216, while the
// stadium's fixed distances are used unscaled.
std::vector<Kind> kinds::courts()
{
    return {{"court-floor", 1180, 400, courtFloor}, {"stadium", 1750, 768, stadium},
        {"fan-row", 1750, 40, fanRow}, {"hoop", 150, 216, hoop}};
}
