// The arena as a background: seen from the floor, on the evening of a match.
#include <algorithm>
#include <cmath>

#include "scenery.h"

using colours::black;
using colours::darker;
using colours::lighter;
using colours::mix;
using colours::white;

namespace {

// Planks run away from the viewer and meet far behind the horizon.
void floor(Canvas& canvas, double horizon, const Colour& wood, Dice& dice)
{
    const double w = canvas.width(), h = canvas.height(), middle = w / 2, spread = 2.6;
    // The clip is for the floor only and has to end with this function, or arena() could draw
    // nothing more above the horizon.
    const Canvas::Keep state = canvas.keep();
    canvas.box(0, horizon, w, h - horizon).clip();
    canvas.box(0, horizon, w, h - horizon)
        .fill({{0, darker(wood, 0.5)}, {0.4, darker(wood, 0.2)}, {1, lighter(wood, 0.04)}}, 0, horizon, 0, h);
    // at runs from 0 on the horizon to 1 at the lower edge, where distances from the middle are
    // 2.6 times as long: in a width of 1136, x = 668 stays put at 0 and lies at 828 at 1.
    const auto far = [&](double x, double at) { return middle + (x - middle) * (1 + (spread - 1) * at); };
    constexpr double plank = 9;
    for (double x = -w * 0.1; x < w * 1.1; x += plank)
        for (double at = -dice.between(0, 0.3); at < 1;) {
            // Rows start up to 0.3 before the horizon so that the joints don't line up there. From
            // -0.2, a board of 0.3 shows as 0 to 0.1; one that ends before 0 lies above the
            // horizon, where the clip drops it.
            const double end = at + dice.between(0.15, 0.5), a = std::max(0.0, at), b = std::min(1.0, end);
            canvas.polygon(
                {far(x, a), horizon + (h - horizon) * a, far(x + plank, a), horizon + (h - horizon) * a,
                    far(x + plank, b), horizon + (h - horizon) * b, far(x, b), horizon + (h - horizon) * b});
            canvas.fill((dice.chance(0.5) ? white : black).alpha(dice.between(0.0, 0.09)));
            at = end;
        }
}

// The cube of screens above the middle.
void scoreCube(Canvas& canvas, double x, double y, double size, const Colour& night, const Colour& light)
{
    // The origin moves to the middle of the cube and one unit becomes size pixels; the kept state
    // gives the caller its own coordinates back.
    const Canvas::Keep state = canvas.keep();
    canvas.move(x, y);
    canvas.scale(size, size);
    canvas.path("M-60-80V-46M60-80V-46M-20-80V-46M20-80V-46").stroke(darker(night, 0.5), 2.5);
    canvas.glow(0, 0, 190, 110, light.alpha(0.3), 2, CAIRO_OPERATOR_ADD);
    canvas.polygon({-112, -40, 112, -40, 92, 46, -92, 46});
    canvas.paint({.fill = gradient(lighter(night, 0.18), darker(night, 0.2)),
        .line = darker(night, 0.6),
        .lineWidth = 2,
        .inside = {{light.alpha(0.9), 0, 1.5, 1}}});
    canvas.polygon({-72, -30, 72, -30, 62, 30, -62, 30});
    canvas.paint({.fill = gradient(lighter(light, 0.3), darker(light, 0.25)),
        .line = darker(night, 0.6),
        .lineWidth = 2,
        .inside = {{white.alpha(0.7), 0, 0, 8}}});
    canvas.text("98", -34, -4, {.size = 30}).fill(white);
    canvas.text("97", 34, -4, {.size = 30}).fill(white);
    canvas.text(":", 0, -6, {.size = 26}).fill(white.alpha(0.9));
    canvas.text("第四节 0:03", 0, 20, {.size = 11}).fill(white.alpha(0.9));
    // side mirrors one outline: -1 is the red panel on the left, 1 the gold one on the right.
    for (const double side : {-1.0, 1.0})
        canvas.polygon({side * 104, -30, side * 80, -30, side * 70, 30, side * 88, 30})
            .fill(style::colour(side < 0 ? "red" : "gold").alpha(0.85));
}

void truss(Canvas& canvas, double y, double bow, const Colour& colour)
{
    const double w = canvas.width();
    // A parabola with y in the middle and y + bow at both edges: arena()'s 36 and 44 give 36 in
    // the middle and 80 at the sides.
    const auto height = [&](double x) { return y + bow * std::pow(2 * x / w - 1, 2); };
    for (const double lower : {0.0, 13.0}) {
        cairo_move_to(canvas.pen(), 0, height(0) + lower);
        // Goes up to a step past the right edge, so the line also reaches it when w isn't a
        // multiple of 20.
        for (double x = 0; x <= w + 20; x += 20)
            cairo_line_to(canvas.pen(), x, height(x) + lower);
        canvas.stroke(colour, 2.4);
    }
    for (double x = 0; x < w; x += 20) {
        cairo_move_to(canvas.pen(), x, height(x));
        cairo_line_to(canvas.pen(), x + 10, height(x + 10) + 13);
        cairo_line_to(canvas.pen(), x + 20, height(x + 20));
    }
    canvas.stroke(colour, 1.3);
}

void arena(Canvas& canvas, const Wish& wish)
{
    // The same dice serve both crowds and then the floor, so one roll more or less in the crowds
    // changes the boards too. The seed is fixed by the wish, or 7, so that a recipe gives the same
    // picture each time.
    Dice dice(static_cast<std::uint64_t>(wish.number("seed", 7)));
    const Colour night = wish.colour("colour", "night"), light = style::colour("ice"),
                 warm = style::colour("orange");
    const double w = wish.width, h = wish.height, horizon = std::round(h * 0.64);
    canvas.wash({{0, darker(night, 0.45)}, {0.3, darker(night, 0.05)}, {0.62, lighter(night, 0.12)},
        {1, darker(night, 0.2)}});
    scenery::crowd(canvas, {0, w, h * 0.24, horizon * 0.74, 3.2, 4.6, 0.2, 0.5, 2.4}, night, light, dice);
    scenery::crowd(canvas, {0, w, horizon * 0.78, horizon - 22, 6, 9, 0.5, 0.72, 2}, night,
        mix(light, night, 0.25), dice);
    canvas.box(0, horizon * 0.74, w, 15)
        .paint({.fill = gradient(mix(night, light, 0.6), mix(night, light, 0.2)),
            .below = {{light.alpha(0.5), 0, 0, 16}},
            .inside = {{white.alpha(0.8), 0, 1.5, 1}}});
    canvas.box(0, 0, w, h * 0.5)
        .fill({{0, darker(night, 0.45)}, {0.46, darker(night, 0.35).alpha(0.9)}, {1, night.alpha(0)}}, 0, 0,
            0, h * 0.48);
    canvas.glow(w / 2, horizon * 0.82, w * 0.5, h * 0.3, light.alpha(0.22), 2, CAIRO_OPERATOR_ADD);
    truss(canvas, 36, 44, lighter(night, 0.2));
    floor(canvas, horizon, style::colour("wood"), dice);
    // Covers the seam between stands and floor and ends exactly on the horizon.
    canvas.box(0, horizon - 24, w, 24)
        .paint({.fill = gradient(mix(night, warm, 0.75), mix(darker(night, 0.2), warm, 0.25)),
            .below = {{warm.alpha(0.6), 0, 0, 26}},
            .inside = {{lighter(warm, 0.7), 0, 1.8, 1}}});
    if (wish.text("part") != "stands") // behind screens whose panels would cut it into pieces
        scoreCube(canvas, w / 2, 104, 1, night, light);
    // The truss's own curve, 14 below its upper line: n = 4 in a width of 1136 gives x of about
    // 1062 and y of about 83. Whoever changes the truss's 36 or 44 has to change 50 and 44 here.
    const auto lamp = [&](int n) {
        return std::pair{w / 2 + n * w / 9.2, 50 + 44 * std::pow(2 * n / 9.2, 2)};
    };
    // The place in the middle is left to the score cube.
    for (int n = -4; n <= 4; ++n)
        if (n != 0) {
            const auto [x, y] = lamp(n);
            scenery::beam(canvas, x, y, -n * 46, 480, 84, lighter(light, 0.55).alpha(0.2));
            // The varnish mirrors each lamp as a long streak.
            canvas.glow(
                w / 2 + (x - w / 2) * 0.86, horizon + 66, 30, 76, colours::fromHex("#fff0d8").alpha(0.3), 2);
        }
    canvas.glow(w / 2, h * 0.92, w * 0.44, h * 0.24, colours::fromHex("#ffcf8f").alpha(0.5), 2);
    scenery::vignette(canvas, darker(night, 0.6), 0.75, 200);
    // The lamps come after the vignette, which would darken them; their beams lie below it.
    for (int n = -4; n <= 4; ++n)
        if (n != 0) {
            const auto [x, y] = lamp(n);
            canvas.glow(x, y, 96, 56, light.alpha(0.7), 3, CAIRO_OPERATOR_ADD);
            canvas.glow(x, y, 34, 20, white.alpha(0.9), 3, CAIRO_OPERATOR_ADD);
            canvas.ellipse(x, y, 13, 8).fill(white);
        }
}

}

std::vector<Kind> kinds::arenas()
{
    // drawn() falls back on this size when a recipe names none.
    return {{"arena", 1136, 640, arena}};
}
