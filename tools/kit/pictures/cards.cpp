// Pictures that tell a story: skills, tactics, player cards, rank letters and the banners of events.
#include <algorithm>
#include <array>
#include <cmath>

#include "clubs.h"
#include "core/text.h"
#include "icons.h"
#include "person.h"

using colours::black;
using colours::darker;
using colours::lighter;
using colours::mix;
using colours::white;

namespace {

// Rays from one point, as behind everything that wants to be looked at.
void burst(
    Canvas& canvas, const Box& area, double x, double y, int rays, const Colour& colour, double turn = 0)
{
    // The clip below must end with this function, or whatever the caller draws next would be cut
    // to the area too. The kept state brings the earlier one back.
    const Canvas::Keep state = canvas.keep();
    canvas.box(area.x, area.y, area.width, area.height).clip();
    // No two points of the area lie farther apart than its diagonal, so a ray that starts well
    // inside runs past the edge and is cut there by the clip. A shorter reach would show the blunt
    // ends of the rays.
    const double far = std::hypot(area.width, area.height);
    for (int n = 0; n < rays; ++n) {
        // Each ray fills the first half of its share of the circle and leaves the second half
        // open. With 11 rays a share is 32.7 degrees, so ray and gap take about 16.4 each. The
        // turn is in degrees too and shifts them all.
        const double from = (n * 360.0 / rays + turn) * M_PI / 180,
                     to = ((n + 0.5) * 360.0 / rays + turn) * M_PI / 180;
        canvas.polygon({x, y, x + std::cos(from) * far, y + std::sin(from) * far, x + std::cos(to) * far,
            y + std::sin(to) * far});
    }
    canvas.fill(colour);
}

// The tile on which a skill is shown: light in the middle, framed in its colour.
void tile(Canvas& canvas, const Wish& wish, const Colour& colour, double radius)
{
    // One unit is a pixel on a tile of 90 by 90 and two on one of 180, so frame, lines and shadows
    // keep their proportions at other sizes.
    const double w = wish.width, h = wish.height, unit = std::min(w, h) / 90;
    // The frame leaves 2 units free at the top and the sides but 3 at the foot, where its shadow
    // falls.
    canvas.box(2 * unit, 2 * unit, w - 4 * unit, h - 5 * unit, radius)
        .paint({.fill = gradient(lighter(colour, 0.65), darker(colour, 0.1)),
            .line = style::ink(colour),
            .lineWidth = 1.5 * unit,
            .below = {{black.alpha(0.45), 0, 1.2 * unit, 2 * unit}},
            .inside = {{white.alpha(0.8), 0, 1.2 * unit, 0.8 * unit}}});
    canvas.box(6 * unit, 6 * unit, w - 12 * unit, h - 13 * unit, radius - 3 * unit);
    canvas.paint({.fill = {{0, lighter(colour, 0.25)}, {0.5, darker(colour, 0.2)}, {1, darker(colour, 0.5)}},
        .radial = true,
        .line = style::ink(colour),
        .lineWidth = 1.1 * unit});
    // The same box again, now as a clip for rays and glow. No state is kept here, so the clip
    // outlives this function: what skill and tactic draw afterwards is cut at the inner plate as
    // well.
    canvas.box(6 * unit, 6 * unit, w - 12 * unit, h - 13 * unit, radius - 3 * unit).clip();
    burst(canvas, {0, 0, w, h}, w / 2, h * 0.48, 11, lighter(colour, 0.5).alpha(0.2), 8);
    canvas.glow(w / 2, h * 0.46, w * 0.42, h * 0.42, lighter(colour, 0.7).alpha(0.6), 2);
}

// How much room a move takes, with jumps, stretched arms and the ball. The player's feet stand at 0, 0.
Box roomOf(const Person& p, std::string_view pose)
{
    // The move is drawn at a fifth of its size on a scrap canvas, and the box it used is then
    // turned back into the figure's own units. A left edge at 50 becomes (50 - 70) / 0.2 = -100.
    // The sketch has room for 350 units to either side of the feet, 550 above them and 150 below;
    // a larger move needs a larger sketch.
    constexpr double sketchSize = 0.2, middle = 70, floor = 110;
    Canvas sketch(140, 140);
    sketch.move(middle, floor);
    sketch.scale(sketchSize, sketchSize);
    drawFigure(sketch, p, pose);
    const Box used = sketch.used();
    return {(used.x - middle) / sketchSize, (used.y - floor) / sketchSize, used.width / sketchSize,
        used.height / sketchSize};
}

// A player's move, or an icon, on the tile of a skill.
void skill(Canvas& canvas, const Wish& wish)
{
    // The dice start from the seed, so the same wish gives the same picture. Another roll, or a
    // different order of rolls, changes the tiles that leave their choices to the seed.
    Dice dice(static_cast<std::uint64_t>(wish.number("seed", 1)));
    constexpr std::array poses{
        "dunk", "shoot", "layup", "dribble", "block", "steal", "pass", "run", "defend", "cheer"};
    constexpr std::array shades{"red", "orange", "violet", "blue", "green", "teal", "cyan", "pink"};
    // The fallback is rolled even when the wish names a pose, so naming one doesn't change the
    // colour or the direction that the same seed gives.
    const std::string pose = wish.text("pose", poses[dice.pick(poses.size())]);
    const Colour colour = wish.colour("colour", shades[dice.pick(shades.size())]);
    const double w = wish.width, h = wish.height, radius = wish.value("round").truth() ? w : w * 0.2;
    tile(canvas, wish, colour, radius);
    // An icon takes the place of the player, whatever the pose says. On a tile of 90 it is 57.6
    // wide and starts at 16.2, 14.4, which puts its centre at 48% of the height, where the rays
    // meet.
    if (wish.has("icon")) {
        const double size = w * 0.64;
        icons::draw(canvas, wish.text("icon"), (w - size) / 2, h * 0.48 - size / 2, size,
            {wish.colour("main", "gold"), wish.colour("second", "white")});
        return;
    }
    // The shirt follows the tile and not the wish: white, with the tile's colour as the second
    // one.
    Person p = person(wish);
    p.main = white;
    p.second = colour;
    p.number = "";
    const Box room = roomOf(p, pose);
    // The tighter direction decides, and a fifth of it stays free. A move of 150 by 200 units on a
    // tile of 90 gets 0.8 * min(0.6, 0.45) = 0.36 and stands 72 pixels high.
    const double size = 0.8 * std::min(w / room.width, h / room.height);
    // The figure gets a canvas of its own because its outline is needed as a stencil eight times
    // before the figure itself is laid on top.
    Canvas figure(static_cast<int>(w), static_cast<int>(h));
    // The step written last acts first on the figure: its middle goes to 0, 0, then it is scaled
    // and perhaps mirrored, then it moves to its place. In another order the mirrored figure would
    // land beside the tile's middle.
    figure.move(w / 2, h * 0.48);
    figure.scale(dice.chance(0.5) ? size : -size, size);
    figure.move(-room.x - room.width / 2, -room.y - room.height / 2);
    drawFigure(figure, p, pose);
    // The trail runs from the farthest copy to the nearest. On a tile of 90 the first lies 16.2
    // pixels to the left and 9 down. Each copy is faint, and where they overlap they add up, so
    // the trail grows denser towards the player.
    for (int n = 4; n > 0; --n)
        canvas.stencil(figure, -n * w * 0.045, n * h * 0.025, gradient(lighter(colour, 0.6).alpha(0.2)));
    // Four white copies, 1.44 pixels off on a tile of 90, leave a white rim around the figure.
    // Both directions use the width, so the rim is equally thick on tiles that aren't square.
    for (const auto& [x, y] : {std::pair{-1.0, 0.0}, {1.0, 0.0}, {0.0, -1.0}, {0.0, 1.0}})
        canvas.stencil(figure, x * w * 0.016, y * w * 0.016, gradient(white.alpha(0.9)));
    canvas.draw(figure, 0, 0);
}

// A play on the board: five men, a route for the ball and one for a cutter.
void tactic(Canvas& canvas, const Wish& wish)
{
    // The shifted seed keeps a tactic from repeating the rolls of a skill with the same seed.
    Dice dice(static_cast<std::uint64_t>(wish.number("seed", 1)) + 77);
    // Any side other than "attack" comes out blue, unless the wish names a colour.
    const Colour colour = wish.colour("colour", wish.text("side", "attack") == "attack" ? "orange" : "blue");
    const double w = wish.width, h = wish.height;
    tile(canvas, wish, colour, w * 0.2);
    // From here on the board is a field of 100 by 100, whatever the size of the picture. The tile
    // has to come first, since it counts in pixels.
    canvas.scale(w / 100, h / 100);
    canvas.path("M34 0V34H66V0M50 34A13 13 0 0 0 50 60M50 34A13 13 0 0 1 50 60M14 0V20C14 84 86 84 86 20V0")
        .stroke(white.alpha(0.4), 2);
    struct Point {
        double x, y;
    };
    constexpr Point spots[]{{50, 76}, {20, 58}, {80, 58}, {30, 26}, {70, 26}};
    // The second man is one to four places further round the five, so he can't be the man with the
    // ball. With from at 3 and a roll of 2 he is (3 + 1 + 2) % 5 = 1.
    const int from = dice.pick(5), over = (from + 1 + dice.pick(4)) % 5;
    const Point a = spots[from], b = spots[over], end{50 + dice.between(-8, 8), 20};
    // The way bends at a point beside its middle, off by bow times its length. From 50, 76 to 50,
    // 20 with a bow of 0.3 that point is 33.2, 48. A negative bow bends to the other side.
    const auto route = [&](Point start, Point goal, double bow, const Colour& tint) {
        const double mx = (start.x + goal.x) / 2 + (goal.y - start.y) * bow,
                     my = (start.y + goal.y) / 2 - (goal.x - start.x) * bow;
        // Both control points of the curve are the same, so it arrives in the direction from that
        // point to the goal. The head takes this angle and its tip lies 6 beyond the goal; the
        // straight line from the start would leave it askew.
        const double angle = std::atan2(goal.y - my, goal.x - mx), tipX = goal.x + std::cos(angle) * 6,
                     tipY = goal.y + std::sin(angle) * 6;
        // The wide dark stroke goes first and the narrower one on top, which leaves a rim of 1.75
        // on each side.
        for (const bool outline : {true, false}) {
            cairo_move_to(canvas.pen(), start.x, start.y);
            cairo_curve_to(canvas.pen(), mx, my, mx, my, goal.x, goal.y);
            canvas.stroke(outline ? style::ink(colour) : tint, outline ? 8.5 : 5);
        }
        // The rear corners sit 10 from the goal at 2.2 radians to either side of the direction,
        // about 5.9 behind it and 8.1 out, so the head covers the blunt end of the line.
        canvas
            .polygon({tipX, tipY, goal.x + std::cos(angle + 2.2) * 10, goal.y + std::sin(angle + 2.2) * 10,
                goal.x + std::cos(angle - 2.2) * 10, goal.y + std::sin(angle - 2.2) * 10})
            .paint({.fill = gradient(tint), .line = style::ink(colour), .lineWidth = 1.8});
    };
    route(a, end, dice.between(0.2, 0.45), style::colour("gold"));
    // The cutter stops 36% of the way from the ball's man to his own spot. From 20, 58 towards 50,
    // 76 that is 39.2, 69.5. His route lies over the golden one, and the men are drawn last to
    // cover where both begin.
    route(b, {a.x + (b.x - a.x) * 0.36, a.y + (b.y - a.y) * 0.36}, dice.between(-0.3, -0.1), white);
    for (int n = 0; n < 5; ++n)
        canvas.circle(spots[n].x, spots[n].y, 7.4)
            .paint({.fill = gradient(n == from ? style::colour("gold") : white,
                        n == from ? style::colour("orange") : colours::fromHex("#cfd9f5")),
                .line = style::ink(colour),
                .lineWidth = 2});
}

// A rank not listed here gets grey instead of an error. The names are literals, so the returned
// views stay valid.
std::string_view rankColour(std::string_view rank)
{
    return rank == "S" ? "quality-orange"
        : rank == "A"  ? "quality-violet"
        : rank == "B"  ? "quality-blue"
        : rank == "C"  ? "quality-green"
                       : "quality-grey";
}

void rankLetter(Canvas& canvas, const Wish& wish)
{
    const std::string rank = wish.text("rank", "S");
    const Colour colour = style::colour(rankColour(rank));
    const double size = wish.height * 0.98;
    // The glow belongs to the top rank alone and has to lie under the letter.
    if (rank == "S")
        canvas.glow(
            wish.width / 2, wish.height / 2, wish.width * 0.5, wish.height * 0.5, colour.alpha(0.65), 2);
    Look look = style::lettering(colour, size);
    look.inside.push_back({darker(colour, 0.4).alpha(0.6), 0, -size * 0.04, size * 0.04});
    canvas.text(rank, wish.width / 2 - size * 0.03, wish.height / 2, {.size = size, .slant = 0.16})
        .paint(look);
}

void starRow(Canvas& canvas, double x, double y, double size, int count)
{
    // The place given is the left edge of a star, and steps of 0.86 let neighbours overlap a
    // little. Five stars of 15 begin at x - 32.25 and then every 12.9. A count of zero or less
    // draws nothing.
    for (int n = 0; n < count; ++n)
        icons::draw(
            canvas, "star", x + (n - count / 2.0) * size * 0.86, y, size, {style::colour("gold"), white});
}

// The ground and frame of a player's card. "tier" adds that many gems to the frame, as training does.
void cardFrame(Canvas& canvas, const Wish& wish)
{
    const Colour colour = wish.colour("colour", "quality-blue");
    const double w = wish.width, h = wish.height, unit = std::min(w / 150, h / 200), edge = 3 * unit,
                 band = 6 * unit, radius = 14 * unit;
    // Fractions are cut off, so 2.9 gives two gems; zero or less gives none.
    const int tier = static_cast<int>(wish.number("tier"));
    canvas.box(edge, edge, w - edge * 2, h - edge * 2 - unit, radius)
        .paint({.fill = {{0, lighter(colour, 0.75)}, {0.25, lighter(colour, 0.2)},
                    {0.6, darker(colour, 0.18)}, {1, lighter(colour, 0.25)}},
            .angle = 70,
            .line = style::ink(colour),
            .lineWidth = 1.8 * unit,
            .below = {{black.alpha(0.5), 0, 1.5 * unit, 3 * unit}},
            .inside = {{white.alpha(0.9), 0, 1.4 * unit, 0.8 * unit}}});
    // The field inside the band. On a card of 150 by 200 it starts at 9, 9 and measures 132 by
    // 181.
    const Box in{edge + band, edge + band, w - (edge + band) * 2, h - (edge + band) * 2 - unit};
    {
        // The clip holds only within this block. The gems further down sit on the upper edge of
        // the frame, outside the inner field, and would vanish if it went on.
        const Canvas::Keep state = canvas.keep();
        canvas.box(in.x, in.y, in.width, in.height, radius - band * 0.5)
            .paint(
                {.fill = {{0, lighter(colour, 0.14)}, {0.55, darker(colour, 0.34)}, {1, darker(colour, 0.6)}},
                    .line = style::ink(colour),
                    .lineWidth = 1.3 * unit});
        canvas.box(in.x, in.y, in.width, in.height, radius - band * 0.5).clip();
        burst(canvas, in, w / 2, h * 0.36, 13, lighter(colour, 0.6).alpha(0.16), 5);
        canvas.glow(w / 2, h * 0.34, w * 0.46, h * 0.32, lighter(colour, 0.7).alpha(0.55), 2);
        // "foot" is the height of the dark strip in units. With 34 on a card of 200 low is 156,
        // and the strip's upper edge climbs from 164 at the left to 151 at the right. Its lower
        // corners reach past the field, where the clip cuts them.
        const double low = in.y + in.height - wish.number("foot", 34) * unit;
        canvas.polygon({in.x, low + 8 * unit, in.x + in.width, low - 5 * unit, in.x + in.width, h, in.x, h})
            .paint({.fill = gradient(mix(style::colour("night"), colour, 0.2), style::colour("night")),
                .line = lighter(colour, 0.4),
                .lineWidth = 1.6 * unit});
    }
    // Half the tier is taken off to centre the row: three gems begin at -25.5, -8.5 and 8.5 units
    // from the middle and end at 25.5.
    for (int n = 0; n < tier; ++n)
        icons::draw(canvas, "diamond", w / 2 + (n - tier / 2.0) * 17 * unit, edge - 2 * unit, 17 * unit,
            {lighter(colour, 0.15), white});
}

// The whole card of one player, for shops and shows.
void playerCard(Canvas& canvas, const Wish& wish)
{
    const std::string rank = wish.text("rank", "A");
    const double w = wish.width, h = wish.height, unit = std::min(w / 150, h / 200);
    // The frame gets a fresh wish with nothing but the rank's colour and the tier, so a "colour"
    // or "foot" in the card's own wish doesn't reach it.
    cardFrame(canvas, Wish(Value{{"colour", rankColour(rank)}, {"tier", wish.number("tier")}}, w, h));
    {
        const Canvas::Keep state = canvas.keep();
        // The bust is cut at 162 on a card of 200, which leaves the rest of the strip to the name
        // and the stars.
        canvas.box(9 * unit, 9 * unit, w - 18 * unit, h - 47 * unit, 8 * unit).clip();
        canvas.move(w / 2, h - 107 * unit);
        canvas.scale(0.84 * unit, 0.84 * unit);
        drawBust(canvas, person(wish));
    }
    {
        // The letter places itself in the middle of its wish, so the corner is moved to first and
        // the wish is only 40 units wide. Drawn after the bust, it stays readable over raised
        // hands or hair.
        const Canvas::Keep state = canvas.keep();
        canvas.move(8 * unit, 8 * unit);
        rankLetter(canvas, Wish(Value{{"rank", rank}}, 40 * unit, 40 * unit));
    }
    if (wish.has("text"))
        canvas.text(wish.text("text"), w / 2, h - 30 * unit, {.size = 17 * unit})
            .paint(style::caption(style::colour(rankColour(rank)), 17 * unit));
    starRow(canvas, w / 2, h - 24 * unit, 15 * unit, static_cast<int>(wish.number("stars", 5)));
}

// Who advertises something smiles, unless the list says otherwise.
Person advertiser(const Wish& wish)
{
    Person p = person(wish);
    // The wish is asked and not the person, who has a mood either way.
    if (!wish.has("mood"))
        p.mood = Mood::smile;
    return p;
}

// The player of an upright banner, as large as his arms allow. His legs end in the dark that carries the
// call.
void posterPlayer(Canvas& canvas, const Wish& wish, const Colour& colour)
{
    const double w = wish.width, h = wish.height;
    const Person p = advertiser(wish);
    const std::string pose = wish.text("pose", "hold");
    const Box room = roomOf(p, pose);
    constexpr double knees = 95;
    // Only what is above the knees has to fit into 78% of the height. With a top 400 units above
    // the feet and a height of 400 that allows 312 / 305 = 1.02, and the width may demand less. A
    // pose must rise above 95 units, or this division loses its meaning.
    const double size = std::min(w * 0.92 / room.width, h * 0.78 / (-room.y - knees));
    {
        const Canvas::Keep state = canvas.keep();
        // This puts the middle of the move, not its feet, in the middle of the banner and its
        // highest point at 5% of the height.
        canvas.move(w / 2 - (room.x + room.width / 2) * size, h * 0.05 - room.y * size);
        canvas.scale(size, size);
        drawFigure(canvas, p, pose);
    }
    // The dark comes after the player because it has to cover his legs. It starts clear at half
    // the height and is solid from 80% on; when the height decides the size, his knees are at 83%.
    const Colour dark = mix(darker(colour, 0.7), style::colour("night"), 0.5);
    canvas.box(0, h * 0.5, w, h * 0.5)
        .fill({{0, dark.alpha(0)}, {0.45, dark.alpha(0.85)}, {0.6, dark}, {1, dark}}, 0, h * 0.5, 0, h);
}

// An event's advertisement: what it is about on the right ("middle" says where), its call on the left. In an
// upright one a thing lies below its call, and a player stands above it.
void banner(Canvas& canvas, const Wish& wish)
{
    Dice dice(static_cast<std::uint64_t>(wish.number("seed", 3)));
    const Colour colour = wish.colour("colour", "violet"), accent = wish.colour("accent", "gold");
    const double w = wish.width, h = wish.height, radius = wish.number("radius", 14);
    canvas.box(3, 2, w - 6, h - 6, radius)
        .paint({.fill = gradient(accent),
            .line = style::ink(colour),
            .lineWidth = 1.6,
            .below = {{black.alpha(0.5), 0, 1.5, 3}},
            .inside = {{white.alpha(0.8), 0, 1.2, 0.8}}});
    canvas.box(6, 5, w - 12, h - 12, radius - 3)
        .paint({.fill
            = {{0, darker(colour, 0.42)}, {0.55, colour}, {1, lighter(colours::turned(colour, 35), 0.1)}},
            .angle = 0,
            .inside = {{black.alpha(0.45), 0, 0, 12}}});
    // This clip lasts to the end of the function, so picture, stars and call are all cut at the
    // inner field and can't run over the golden edge.
    const Canvas::Keep state = canvas.keep();
    canvas.box(6, 5, w - 12, h - 12, radius - 3).clip();
    // A square banner counts as upright too. Only an upright one with neither bust nor icon is a
    // poster.
    const bool upright = h > w * 0.9;
    const bool isPoster = upright && !wish.value("bust").truth() && !wish.has("icon");
    const double middle = w * wish.number("middle", upright ? 0.5 : 0.74),
                 height = h
        * (isPoster       ? 0.4
                : upright ? 0.62
                          : 0.52);
    burst(canvas, {0, 0, w, h}, middle, height, 15, white.alpha(0.1), 4);
    canvas.glow(middle, height, h * 0.9, h * 0.66, lighter(accent, 0.4).alpha(0.65), 2);
    for (int n = 0; n < 16; ++n)
        canvas.star(dice.between(w * 0.44, w), dice.between(4, h), dice.between(2, 6), 1.4, 4)
            .fill(white.alpha(dice.between(0.4, 0.9)));
    // A bust goes before an icon, and an icon before a whole player.
    if (wish.value("bust").truth()) {
        const Canvas::Keep inner = canvas.keep();
        canvas.move(middle, h * 0.6);
        canvas.scale(h / 190, h / 190);
        drawBust(canvas, advertiser(wish));
    } else if (wish.has("icon")) {
        const double size = upright ? w * 0.72 : h * 0.78;
        icons::draw(canvas, wish.text("icon"), middle - size / 2,
            upright ? height - size / 2 : (h - size) / 2, size,
            {wish.colour("shine", wish.text("accent", "gold")), wish.colour("second", "red")});
    } else if (isPoster) {
        posterPlayer(canvas, wish, colour);
    } else {
        const Canvas::Keep inner = canvas.keep();
        const double size = h / 330;
        const Person p = advertiser(wish);
        const std::string pose = wish.text("pose", "hold");
        // The feet go to the lower of two places. At a height of 150 the first is 203.6, well
        // below the edge. A move that rises 500 units would stick out at the top there, so the
        // second wins with 236.3 and leaves 6% free above it.
        canvas.move(middle, std::max(h + 118 * size, h * 0.06 - roomOf(p, pose).y * size));
        canvas.scale(size, size);
        drawFigure(canvas, p, pose);
    }
    const std::string text = wish.text("text", "精彩活动"), more = wish.text("more", "限时开启");
    Font font{.size = std::min(h * 0.34, 58.0), .slant = 0.14, .spacing = 2};
    // The call only ever shrinks. On a banner of 480 by 150 it starts at 51 and may fill 240
    // pixels, so one that needs 300 goes down to 40.8.
    font.size = std::min(font.size, font.size * w * (upright ? 0.76 : 0.5) / textWidth(text, font));
    const double call = w * (upright ? 0.5 : 0.3);
    // Without a second line the call of a wide banner moves nearer to the middle. An empty "more"
    // leaves that line out, whereas a missing one brings the standard words.
    double callHeight = h * (upright ? 0.13 : more.empty() ? 0.48 : 0.4), below = h * (upright ? 0.25 : 0.72);
    if (isPoster) {
        callHeight = h * (more.empty() ? 0.87 : 0.82);
        below = h * 0.93;
    }
    canvas.text(text, call, callHeight, font).paint(style::lettering(accent, font.size));
    if (!more.empty()) {
        // The second line follows the call's size but stays at 12 or above. Its dark pill adds 0.8
        // of that size on each side of the words.
        const double size = std::max(12.0, font.size * 0.42),
                     width = textWidth(more, {.size = size}) + size * 1.6;
        canvas.box(call - width / 2, below - size * 0.8, width, size * 1.6, size)
            .fill(style::ink(colour).alpha(0.65));
        canvas.text(more, call, below, {.size = size}).fill(white);
    }
}

// Somebody who doesn't show himself yet: he stands in the dark, with light behind him.
void silhouette(Canvas& canvas, const Wish& wish)
{
    const double w = wish.width, h = wish.height, size = h / 462, rim = h * 0.008;
    const Colour colour = wish.colour("colour", "violet");
    Canvas figure(static_cast<int>(w), static_cast<int>(h));
    figure.move(w / 2, h - 20 * size);
    figure.scale(size, size);
    drawFigure(figure, person(wish), wish.text("pose", "hold"));
    // Eight copies, each an eighth of a turn further round, form the bright rim. The dark copy
    // must come last to cover all but that rim. The figure itself is never drawn, so its face and
    // shirt don't show.
    for (const double turn : {0.0, 0.25, 0.5, 0.75, 1.0, 1.25, 1.5, 1.75})
        canvas.stencil(figure, std::cos(turn * M_PI) * rim, std::sin(turn * M_PI) * rim,
            gradient(lighter(colour, 0.75), colour));
    canvas.stencil(figure, 0, 0, gradient(darker(colour, 0.55), style::colour("night")));
}

// A round tag with a character or two, for positions and the strong sides of players. In an upright one they
// stand one below the other.
void tag(Canvas& canvas, const Wish& wish)
{
    const Colour colour = wish.colour("colour", "blue");
    // The shorter side sets unit and letters, so a tag keeps its lettering when it grows longer.
    const double size = std::min(wish.width, wish.height), unit = size / 40, letters = size * 0.52;
    canvas.box(2 * unit, 2 * unit, wish.width - 4 * unit, wish.height - 5 * unit, size * 0.28)
        .paint({.fill = {{0, lighter(colour, 0.35)}, {1, darker(colour, 0.12)}},
            .line = style::ink(colour),
            .lineWidth = 1.5 * unit,
            .below = {{black.alpha(0.45), 0, unit, 1.5 * unit}},
            .inside = {{white.alpha(0.8), 0, 1.2 * unit, 0.8 * unit}}});
    const auto write = [&](const std::string& text, double y) {
        canvas.text(text, wish.width / 2, y - 0.5 * unit, {.size = letters})
            .paint(style::caption(colour, letters));
    };
    const std::string text = wish.text("text", "全");
    if (wish.height <= wish.width)
        return write(text, wish.height / 2);
    // The text is taken apart by characters, not bytes, since a Chinese one has several bytes in
    // UTF-8. Two of them on a tag of 40 by 80 stand 11.4 above and below the middle. An empty text
    // skips the loop.
    const std::u32string below = text::characters(text);
    for (std::size_t n = 0; n < below.size(); ++n)
        write(text::utf8(below[n]),
            wish.height / 2 + (double(n) - double(below.size() - 1) / 2) * letters * 1.1);
}

}

std::vector<Kind> kinds::cards()
{
    // At these sizes a unit is one pixel for skills, both cards and tags, so the numbers in their
    // code can be read as pixels.
    return {{"skill", 90, 90, skill}, {"tactic", 80, 80, tactic}, {"rank", 60, 60, rankLetter},
        {"card-frame", 150, 200, cardFrame}, {"player-card", 150, 200, playerCard},
        {"banner", 480, 150, banner}, {"tag", 40, 40, tag}, {"silhouette", 260, 430, silhouette}};
}
