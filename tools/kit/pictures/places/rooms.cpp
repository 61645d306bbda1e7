// Quiet grounds behind menus: the general screen and the coach's board.
#include <algorithm>
#include <array>
#include <cmath>

#include "scenery.h"

using colours::darker;
using colours::lighter;
using colours::white;

namespace {

// For any full screen: deep colour, slanting light and a court's lines, all too faint to disturb a text.
void screen(Canvas& canvas, const Wish& wish)
{
    // Light and lines derive from the one wished colour, so a new colour changes the whole screen
    // in step.
    const Colour colour = wish.colour("colour", "panel"), light = lighter(colours::turned(colour, -12), 0.35);
    const double w = wish.width, h = wish.height;
    canvas.wash({{0, lighter(colour, 0.04)}, {0.5, darker(colour, 0.24)}, {1, darker(colour, 0.45)}}, 72);
    canvas.glow(w * 0.5, -h * 0.08, w * 0.66, h * 0.72, light.alpha(0.42), 2);
    // Left edge and width are shares of the picture's width, followed by the strength. The foot is
    // shifted left by half the height, which keeps the slant the same in every format.
    for (const auto& [x, width, strength] :
        {std::array{0.08, 0.1, 0.07}, {0.24, 0.035, 0.05}, {0.62, 0.14, 0.05}, {0.86, 0.05, 0.07}})
        canvas.polygon({w * x, 0, w * (x + width), 0, w * (x + width) - h * 0.5, h, w * x - h * 0.5, h})
            .fill(white.alpha(strength * 0.6));
    const Colour line = light.alpha(0.13);
    // The middle lies just below the lower border, so only the upper part of both circles shows.
    canvas.circle(w / 2, h * 1.02, h * 0.3).stroke(line, 3);
    canvas.circle(w / 2, h * 1.02, h * 0.12).stroke(line, 3);
    cairo_move_to(canvas.pen(), 0, h * 1.02);
    cairo_line_to(canvas.pen(), w, h * 1.02);
    // These middles lie outside too, at -0.06 and 1.06 of the width; the bows reach in as far as
    // 0.18 and 0.82.
    for (const double side : {-1.0, 1.0})
        canvas.ellipse(w / 2 + side * w * 0.56, h * 0.62, w * 0.24, h * 0.5).stroke(line, 3);
    // A halftone grows out of the lower corners.
    for (double y = h * 0.55; y < h; y += 13)
        for (double x = 6; x < w; x += 13) {
            // The distance to the nearer lower corner, as a share of the halftone's reach. A dot
            // shrinks with it: at 0.5 its radius is 2.1, and from 1 on there is none.
            const double far = std::min(std::hypot(x, h - y), std::hypot(w - x, h - y)) / (h * 0.62);
            if (far < 1)
                canvas.circle(x + (static_cast<int>(y / 13) % 2) * 6.5, y, 4.2 * (1 - far))
                    .fill(light.alpha(0.16));
        }
    scenery::vignette(canvas, darker(colour, 0.7), 0.55, 180);
}

// The court from above, for planning; its upper border is the far side line.
void courtPlan(Canvas& canvas, const Wish& wish)
{
    // A fixed start, so the boards do not depend on the wish.
    Dice dice(9);
    const Colour wood = style::colour("wood"), paint = wish.colour("colour", "blue"),
                 line = colours::fromHex("#fff8ec");
    const double w = wish.width, h = wish.height;
    canvas.box(0, 0, w, h, 8)
        .paint({.fill = gradient(darker(paint, 0.3), darker(paint, 0.45)),
            .line = style::ink(paint),
            .lineWidth = 1});
    canvas.move(w / 2, h / 2);
    const double margin = wish.number("margin", 28);
    // The court measures 1504 by 800 units and the smaller ratio keeps it whole. At 960 by 524
    // with a margin of 28, that is 932 / 1504, about 0.62. The margin counts both sides together.
    const double unit = std::min((w - margin) / 1504, (h - margin) / 800);
    canvas.scale(unit, unit);
    for (double y = -400; y < 400; y += 20)
        for (double x = -752; x < 752;) {
            // The last board of a row is cut off at 752, which also ends the loop. The extra half
            // unit of height below covers the seam to the next row.
            const double end = std::min(752.0, x + dice.between(140, 320));
            canvas.box(x, y, end - x, 20.5)
                .fill(dice.chance(0.5) ? lighter(wood, dice.between(0, 0.18))
                                       : darker(wood, dice.between(0, 0.08)));
            x = end;
        }
    constexpr double thick = 6;
    for (const double side : {-1.0, 1.0}) {
        // Brings back the unmirrored state after each half. Otherwise the second pass would still
        // be mirrored and paint the same side again.
        const Canvas::Keep state = canvas.keep();
        canvas.scale(side, 1);
        canvas.box(-752, -128, 304, 256).fill(paint.alpha(0.85));
        canvas.box(-752, -128, 304, 256).stroke(line, thick);
        canvas.circle(-448, 0, 96).stroke(line, thick);
        cairo_move_to(canvas.pen(), -752, -353.28);
        // The angle at which the arc is 353.28 away from the middle line, about 1.19. There it
        // meets the straight pieces, which cairo_arc and the line after it join on.
        const double reach = std::asin(353.28 / 381);
        cairo_arc(canvas.pen(), -668, 0, 381, -reach, reach);
        cairo_line_to(canvas.pen(), -752, 353.28);
        canvas.stroke(line, thick);
        canvas.path("M-692-48V48").stroke(line, thick + 2);
        canvas.circle(-668, 0, 14).stroke(style::colour("red"), thick);
    }
    canvas.path("M0-400V400").stroke(line, thick);
    canvas.circle(0, 0, 144).fill(paint.alpha(0.5));
    canvas.circle(0, 0, 144).stroke(line, thick);
    canvas.box(-752, -400, 1504, 800).stroke(line, thick + 2);
}

// White where a picture shows through, for the programs that cut pictures to shape.
void mask(Canvas& canvas, const Wish& wish)
{
    constexpr double edge = 2;
    // A wish without a shape counts as round; any other text gives the box with rounded corners.
    // Both branches only lay the path for the fill below.
    if (wish.text("shape", "round") == "round")
        canvas.ellipse(wish.width / 2, wish.height / 2, wish.width / 2 - edge, wish.height / 2 - edge);
    else
        canvas.box(edge, edge, wish.width - edge * 2, wish.height - edge * 2, wish.number("radius", 12));
    canvas.fill(white);
}

}

std::vector<Kind> kinds::rooms()
{
    return {{"screen", 1136, 640, screen}, {"court-plan", 960, 524, courtPlan}, {"mask", 100, 100, mask}};
}
