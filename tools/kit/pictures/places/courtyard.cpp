// Where the campaign of the Three Kingdoms plays: the yard of a fortress, with banners, lanterns and the
// garrison.
#include <array>
#include <cmath>

#include "scenery.h"

using colours::black;
using colours::darker;
using colours::lighter;
using colours::mix;

namespace {

// A fixed height that isn't scaled with the picture; the wall, the towers and the slabs meet here.
constexpr double wallFoot = 196; // where the ground begins, in a picture 768 high

// Slabs that run towards a point far behind the wall.
void slabs(Canvas& canvas, const Colour& stone, Dice& dice)
{
    const double w = canvas.width(), h = canvas.height();
    canvas.box(0, wallFoot, w, h - wallFoot)
        .fill({{0, darker(stone, 0.25)}, {0.45, lighter(stone, 0.04)}, {1, darker(stone, 0.45)}}, 0, wallFoot,
            0, h);
    // Spreads a place on the ground out from the middle: 100 becomes 62 points at the wall's foot
    // and 112 at the lower edge. As this grows evenly with y, the joints between slabs stay
    // straight.
    const auto across = [&](double place, double y) {
        return w / 2 + place * (0.62 + 0.5 * (y - wallFoot) / (h - wallFoot));
    };
    double y = wallFoot;
    // Each row is 16 percent deeper than the one behind it, 20, 23.2, 26.9 and so on, and the last
    // is cut at the picture's edge.
    for (double high = 20; y < h; high *= 1.16) {
        const double next = std::min(h, y + high);
        for (double x = -w + dice.between(0, 80); x < w; x += 118) {
            // Slabs are 114 wide in steps of 118 and stop 3 points before the next row, so the
            // ground shows through as joints.
            canvas.polygon({across(x, y), y, across(x + 114, y), y, across(x + 114, next - 3), next - 3,
                across(x, next - 3), next - 3});
            canvas.fill((dice.chance(0.5) ? colours::white : black).alpha(dice.between(0.01, 0.09)));
        }
        y = next;
    }
}

// y is the height of the eaves and the ridge lies high above it. The curves sink towards the eaves
// and rise again to tips at 0.62 of the width, further out than the lower edge at 0.54.
void roof(Canvas& canvas, double x, double y, double wide, double high, const Colour& tiles)
{
    cairo_t* const pen = canvas.pen();
    cairo_move_to(pen, x - wide * 0.34, y - high);
    cairo_line_to(pen, x + wide * 0.34, y - high);
    cairo_curve_to(pen, x + wide * 0.42, y - high * 0.3, x + wide * 0.5, y - high * 0.1, x + wide * 0.62,
        y - high * 0.24);
    cairo_line_to(pen, x + wide * 0.54, y + 4);
    cairo_line_to(pen, x - wide * 0.54, y + 4);
    cairo_line_to(pen, x - wide * 0.62, y - high * 0.24);
    cairo_curve_to(
        pen, x - wide * 0.5, y - high * 0.1, x - wide * 0.42, y - high * 0.3, x - wide * 0.34, y - high);
    canvas.paint(style::solid(tiles, 1.4));
}

void tower(
    Canvas& canvas, double x, double wide, const Colour& wall, const Colour& banner, std::string_view sign)
{
    canvas.box(x - wide / 2, 78, wide, wallFoot - 78).paint(style::solid(darker(wall, 0.08), 1.4));
    canvas.box(x - wide * 0.16, 146, wide * 0.32, wallFoot - 146, wide * 0.15).fill(darker(wall, 0.72));
    canvas.box(x - wide * 0.42, 40, wide * 0.84, 40)
        .paint(style::solid(mix(wall, style::colour("red"), 0.45), 1.2));
    roof(canvas, x, 42, wide, 34, mix(darker(wall, 0.45), style::colour("teal"), 0.25));
    // The lower roof hides the seam where the upper storey, which ends at 80, overlaps the body,
    // which starts at 78.
    roof(canvas, x, 82, wide * 1.15, 16, mix(darker(wall, 0.45), style::colour("teal"), 0.25));
    for (const double side : {-1.0, 1.0}) {
        const double at = x + side * wide * 0.36;
        canvas.box(at - 11, 92, 22, 70).paint(style::solid(banner, 1.2));
        canvas.text(sign, at, 116, {.size = 19}).fill(style::colour("gold"));
        canvas.glow(at, 88, 26, 20, style::colour("orange").alpha(0.7), 3, CAIRO_OPERATOR_ADD);
    }
}

void courtyard(Canvas& canvas, const Wish& wish)
{
    Dice dice(static_cast<std::uint64_t>(wish.number("seed", 1)));
    const double w = canvas.width();
    const Colour sky = wish.colour("sky", "night"), stone = wish.colour("stone", "brown"),
                 banner = wish.colour("colour", "red");
    canvas.wash({{0, darker(sky, 0.35)}, {0.2, lighter(sky, 0.16)}, {1, darker(sky, 0.4)}});
    // The wall with its battlements, and who stands on it.
    for (double x = 10; x < w; x += dice.between(22, 40))
        scenery::fan(canvas, x, dice.between(74, 80), 6.4,
            mix(darker(banner, 0.3), stone, dice.between(0, 0.6)), colours::fromHex("#c98f64"),
            colours::fromHex("#2a2320"), false);
    const Colour wall = mix(stone, sky, 0.25);
    // Painted after the guards, so that the wall and its battlements cover them from below the
    // shoulders.
    canvas.box(0, 96, w, wallFoot - 96).paint(style::solid(wall, 1.4));
    for (double x = -10; x < w; x += 44)
        canvas.box(x, 84, 27, 16).paint(style::solid(lighter(wall, 0.05), 1.2));
    // The last row of bricks reaches 198.5, past the wall's foot; the slabs, painted later, cover
    // what hangs over.
    for (double y = 104; y < wallFoot; y += 12)
        for (double x = dice.between(-30, 0); x < w; x += 34)
            canvas.box(x, y, 32, 10.5, 1)
                .fill((dice.chance(0.5) ? colours::white : black).alpha(dice.between(0, 0.08)));
    constexpr std::array signs{"魏", "蜀", "吴"};
    // The seed picks the sign as well as the dice's draws: 1 gives the second sign, 3 the first
    // again.
    const std::string_view sign = signs[static_cast<std::size_t>(wish.number("seed", 1)) % signs.size()];
    tower(canvas, w / 2, 210, wall, banner, sign);
    for (const double side : {-1.0, 1.0}) {
        tower(canvas, w / 2 + side * 360, 130, wall, banner, sign);
        tower(canvas, w / 2 + side * 690, 150, wall, banner, sign);
    }
    slabs(canvas, stone, dice);
    {
        constexpr double floorWidth = 1180, floorHeight = 400;
        const Canvas::Keep state = canvas.keep();
        canvas.move((w - floorWidth) / 2, (canvas.height() - floorHeight) / 2);
        // The colour is always passed on, so the floor has no club's name or emblem. The size is
        // the floor's own, which makes its scale 1.
        kinds::draw(canvas,
            Wish({{"draw", "court-floor"}, {"colour", wish.text("colour", "red")}}, floorWidth, floorHeight));
    }
    // The garrison looks on from both sides, and from the near one.
    const auto soldier = [&](double x, double y, double head, bool fromBehind) {
        canvas.box(x + head * 1.5, y - head * 4, 2.6, head * 9).fill(darker(style::colour("brown"), 0.4));
        const Colour armour = mix(darker(banner, 0.3), stone, dice.between(0, 0.5));
        const Colour hair = colours::fromHex("#241f1d");
        // From behind, the face takes the hair's colour, so no skin shows.
        scenery::fan(
            canvas, x, y, head, armour, fromBehind ? hair : colours::fromHex("#b9835a"), hair, false);
    };
    // Eleven rows, from back to front, so nearer soldiers stand before those behind. The innermost
    // start 492 points from the middle and move out by 0.31 for each point down, to 597 in the
    // last row, clear of the widening floor; heads grow from 8.4 to 9.8.
    for (double y = 236; y < 590; y += 34)
        for (int n = 0; n < 6; ++n)
            for (const double side : {-1.0, 1.0})
                soldier(w / 2 + side * (492 + (y - 236) * 0.31 + n * 36), y + dice.between(-3, 3),
                    7.5 + y * 0.004, false);
    for (const double y : {640.0, 676.0})
        for (double x = y > 650 ? 10 : 30; x < w; x += dice.between(38, 46))
            soldier(x, y, 11, true);
    scenery::vignette(canvas, darker(sky, 0.6), 0.85, 220);
}

}

// The size has to suit the fixed heights above, since courtyard doesn't scale its drawing.
std::vector<Kind> kinds::courtyards()
{
    return {{"courtyard", 1750, 768, courtyard}};
}
