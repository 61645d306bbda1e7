// Quiet grounds behind menus: the general screen, the locker room, and the coach's board.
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

// For any full screen: deep colour, slanting light and a court's lines, all too faint to disturb a text.
void screen(Canvas& canvas, const Wish& wish)
{
    const Colour colour = wish.colour("colour", "panel"), light = lighter(colours::turned(colour, -12), 0.35);
    const double w = wish.width, h = wish.height;
    canvas.wash({{0, lighter(colour, 0.04)}, {0.5, darker(colour, 0.24)}, {1, darker(colour, 0.45)}}, 72);
    canvas.glow(w * 0.5, -h * 0.08, w * 0.66, h * 0.72, light.alpha(0.42), 2);
    // Each row holds a band's left edge and width as shares of the picture's width, and its
    // strength. The lower end lies half the height farther left: at 640 high, 320 to the left.
    for (const auto& [x, width, strength] :
        {std::array{0.08, 0.1, 0.07}, {0.24, 0.035, 0.05}, {0.62, 0.14, 0.05}, {0.86, 0.05, 0.07}})
        canvas.polygon({w * x, 0, w * (x + width), 0, w * (x + width) - h * 0.5, h, w * x - h * 0.5, h})
            .fill(white.alpha(strength * 0.6));
    const Colour line = light.alpha(0.13);
    canvas.circle(w / 2, h * 1.02, h * 0.3).stroke(line, 3);
    canvas.circle(w / 2, h * 1.02, h * 0.12).stroke(line, 3);
    cairo_move_to(canvas.pen(), 0, h * 1.02);
    cairo_line_to(canvas.pen(), w, h * 1.02);
    // The centres lie 6% of the width outside the picture, so just the inner arcs show, reaching
    // in to 18%.
    for (const double side : {-1.0, 1.0})
        canvas.ellipse(w / 2 + side * w * 0.56, h * 0.62, w * 0.24, h * 0.5).stroke(line, 3);
    // A halftone grows out of the lower corners.
    for (double y = h * 0.55; y < h; y += 13)
        for (double x = 6; x < w; x += 13) {
            // 0 in the nearer lower corner and 1 at 0.62 of the height away from it, where the
            // dots have shrunk to nothing. At a height of 640 that is 396.8.
            const double far = std::min(std::hypot(x, h - y), std::hypot(w - x, h - y)) / (h * 0.62);
            // Odd rows are moved by 6.5, half the step of 13, so their dots stand over the gaps of
            // the next row.
            if (far < 1)
                canvas.circle(x + (static_cast<int>(y / 13) % 2) * 6.5, y, 4.2 * (1 - far))
                    .fill(light.alpha(0.16));
        }
    scenery::vignette(canvas, darker(colour, 0.7), 0.55, 180);
}

// One locker, painted from the back to the front: body, dark opening, number plate, light,
// contents, drawer. The insets are fixed, so the width must stay above 24 and the height above 84
// for the inner boxes to have a size.
void locker(
    Canvas& canvas, const Club& club, double x, double y, double width, double height, int number, bool open)
{
    const Colour wood = colours::fromHex("#a8683c");
    canvas.box(x, y, width, height, 4)
        .paint({.fill = {{0, lighter(wood, 0.14)}, {1, darker(wood, 0.2)}},
            .line = style::ink(wood),
            .lineWidth = 2,
            .inside = {{lighter(wood, 0.6).alpha(0.6), 0, 1.6, 1}}});
    canvas.box(x + 8, y + 34, width - 16, height - 84, 2)
        .paint({.fill = gradient(darker(wood, 0.62), darker(wood, 0.45)),
            .inside = {{black.alpha(0.7), 0, 8, 16}}});
    canvas.box(x + 12, y + 9, width - 24, 18, 3)
        .paint({.fill = gradient(lighter(club.main, 0.1), darker(club.main, 0.2)),
            .line = style::ink(club.main),
            .lineWidth = 1});
    canvas.text(std::to_string(number), x + width / 2, y + 18, {.size = 14}).fill(white);
    canvas.glow(x + width / 2, y + 48, width * 0.5, 60, colours::fromHex("#ffe2a8").alpha(0.6), 2,
        CAIRO_OPERATOR_ADD);
    if (open) {
        canvas.path("M" + std::to_string(x + width / 2) + " " + std::to_string(y + 38) + "v8")
            .stroke(colours::fromHex("#d8def2"), 2);
        icons::draw(canvas, "jersey", x + width / 2 - 32, y + 44, 64,
            {club.main, colours::lightness(club.second) > 0.5 ? club.second : white});
        icons::draw(canvas, "shoe", x + width / 2 - 24, y + height - 92, 44, {club.main, white});
    }
    canvas.box(x + 8, y + height - 42, width - 16, 32, 3)
        .paint({.fill = gradient(lighter(wood, 0.2), wood), .line = style::ink(wood), .lineWidth = 1.4});
    canvas.box(x + width / 2 - 11, y + height - 29, 22, 5, 2).fill(colours::fromHex("#ffd98a"));
}

// Paints from the back wall forwards, since later shapes cover earlier ones: lockers, the panel
// with the emblem, floor, bench, things on it, lamps, and the vignette over the lot. Without a
// club in the wish, club "1" is taken.
void lockerRoom(Canvas& canvas, const Wish& wish)
{
    const Club& club = clubs::find(wish.text("club", "1"));
    const double w = wish.width, h = wish.height, floor = h * 0.78;
    const Colour wall = mix(darker(club.main, 0.55), style::colour("night"), 0.55);
    canvas.wash({{0, darker(wall, 0.25)}, {0.5, lighter(wall, 0.08)}, {1, darker(wall, 0.3)}});
    constexpr double width = 104;
    int number = 3;
    // Starting 6.5 widths left of the middle puts the centre of a locker exactly on the middle.
    // That one and its two neighbours are left out for the panel, yet their numbers are used up:
    // 19 is followed by 35. The row covers the left side of pictures up to 1352 wide.
    for (double x = w / 2 - width * 6.5; x < w; x += width, number += 4)
        if (std::abs(x + width / 2 - w / 2) > width)
            locker(canvas, club, x + 4, h * 0.17, width - 8, floor - h * 0.17, number, true);
    canvas.box(w / 2 - width * 1.5 + 6, h * 0.13, width * 3 - 12, floor - h * 0.13, 8)
        .paint({.fill = {{0, lighter(wall, 0.2)}, {1, darker(wall, 0.1)}},
            .line = style::ink(wall),
            .lineWidth = 2,
            .inside = {{lighter(club.main, 0.4).alpha(0.7), 0, 0, 12}}});
    canvas.glow(w / 2, h * 0.4, 190, 190, lighter(club.main, 0.4).alpha(0.6), 2, CAIRO_OPERATOR_ADD);
    icons::draw(canvas, club.emblem, w / 2 - 96, h * 0.2, 192, {club.main, club.second});
    canvas.text(club.name, w / 2, h * 0.63, {.size = 40, .slant = 0.14, .spacing = 6})
        .paint(style::lettering(style::colour("gold"), 40));
    canvas.box(0, floor, w, h - floor)
        .fill({{0, darker(wall, 0.1)}, {0.2, lighter(wall, 0.22)}, {1, darker(wall, 0.35)}}, 0, floor, 0, h);
    // The seams draw together towards the back: 90 apart at the front, 63 at the wall. They start
    // far outside the picture, because a seam at its edge moves inwards by 0.15 of the width and
    // the back corners would stay bare.
    for (double x = -w; x < w * 2; x += 90)
        canvas
            .polygon({w / 2 + (x - w / 2) * 0.7, floor, w / 2 + (x - w / 2) * 0.7 + 2, floor, x + 4, h, x, h})
            .fill(white.alpha(0.07));
    // The bench stands before the lockers.
    const Colour wood = colours::fromHex("#c98a52");
    // The legs come before the board, which covers their top 4 points.
    for (const double x : {0.12, 0.36, 0.64, 0.88})
        canvas.box(w * x, floor + 44, 12, 44, 2).fill(colours::fromHex("#39406e"));
    canvas.box(w * 0.06, floor + 26, w * 0.88, 22, 5)
        .paint({.fill = gradient(lighter(wood, 0.3), darker(wood, 0.14)),
            .line = style::ink(wood),
            .lineWidth = 2,
            .below = {{black.alpha(0.5), 0, 16, 16}},
            .inside = {{white.alpha(0.6), 0, 1.6, 1}}});
    icons::draw(canvas, "ball", w * 0.2, floor - 18, 52, {style::colour("leather"), white});
    icons::draw(canvas, "bag", w * 0.72, floor - 26, 62, {club.main, style::colour("gold")});
    for (const double x : {0.18, 0.5, 0.82}) {
        canvas.box(w * x - 80, 0, 160, 12, 3)
            .paint({.fill = gradient(white, colours::fromHex("#ffe6b8")),
                .below = {{colours::fromHex("#ffe6b8").alpha(0.9), 0, 0, 36}}});
        scenery::beam(canvas, w * x, 8, 0, h * 0.8, 190, colours::fromHex("#ffe6b8").alpha(0.16));
    }
    scenery::vignette(canvas, darker(wall, 0.6), 0.8, 180);
}

// The court from above, for planning; its upper border is the far side line.
void courtPlan(Canvas& canvas, const Wish& wish)
{
    // The fixed seed gives the same boards each time. An added or moved roll changes the boards
    // after it.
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
    // From here on the origin is the centre of the court, and the court is 1504 by 800 units. At
    // 960 by 524 with a margin of 28, the smaller of 932 / 1504 and 496 / 800 is taken, about
    // 0.6197.
    const double unit = std::min((w - margin) / 1504, (h - margin) / 800);
    canvas.scale(unit, unit);
    for (double y = -400; y < 400; y += 20)
        for (double x = -752; x < 752;) {
            const double end = std::min(752.0, x + dice.between(140, 320));
            // The height is half a unit more than the row step, so no gap shows between rows.
            canvas.box(x, y, end - x, 20.5)
                .fill(dice.chance(0.5) ? lighter(wood, dice.between(0, 0.18))
                                       : darker(wood, dice.between(0, 0.08)));
            x = end;
        }
    constexpr double thick = 6;
    // Both halves use the numbers of the left one, and a scale of -1 mirrors them. It mustn't
    // carry over into the next round, which would then be mirrored too.
    for (const double side : {-1.0, 1.0}) {
        const Canvas::Keep state = canvas.keep();
        canvas.scale(side, 1);
        canvas.box(-752, -128, 304, 256).fill(paint.alpha(0.85));
        canvas.box(-752, -128, 304, 256).stroke(line, thick);
        canvas.circle(-448, 0, 96).stroke(line, thick);
        cairo_move_to(canvas.pen(), -752, -353.28);
        // The angle at which the arc is 353.28 above or below its centre, so it starts and ends
        // level with the straight lines. Cairo joins them to the arc at about x = -525.3.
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
    // Both branches just leave a path, which the one fill below paints. A shape other than "round"
    // gives a box.
    if (wish.text("shape", "round") == "round")
        canvas.ellipse(wish.width / 2, wish.height / 2, wish.width / 2 - edge, wish.height / 2 - edge);
    else
        canvas.box(edge, edge, wish.width - edge * 2, wish.height - edge * 2, wish.number("radius", 12));
    canvas.fill(white);
}

}

std::vector<Kind> kinds::rooms()
{
    return {{"screen", 1136, 640, screen}, {"locker-room", 1136, 640, lockerRoom},
        {"court-plan", 960, 524, courtPlan}, {"mask", 100, 100, mask}};
}
