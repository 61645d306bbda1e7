/*
 * Paints the pieces of a town seen at a slant onto a Canvas. seen turns a place in the town into a
 * point in the picture, and pieces are built from such points or, on walls and level surfaces, in
 * the slanted coordinates that face and flat set up for a callback. sunny, shady and fromAbove
 * tint the colours, so that light and snow agree between pieces. Nothing is sorted by depth: later
 * calls paint over earlier ones, so far pieces have to be drawn before near ones.
 */
#include "town_parts.h"

#include <algorithm>
#include <cmath>
#include <string>

#include "icons.h"

using colours::black;
using colours::darker;
using colours::lighter;
using colours::mix;
using colours::white;

namespace {

std::string number(town::Point p)
{
    return std::to_string(p.x) + ' ' + std::to_string(p.y);
}

}

namespace town {

Point seen(double x, double y, double z)
{
    // A step of 10 along x lands at (10, 5), one along y at (-10, 5) and 10 up at (0, -10), as y
    // grows downwards in the picture. The matrices in flat and face repeat these slopes, so they
    // must change together.
    return {x - y, (x + y) / 2 - z};
}

Colour sunny(const Colour& c)
{
    return mix(c, sunset, 0.2);
}

Colour shady(const Colour& c)
{
    return mix(darker(c, 0.22), dusk, 0.32);
}

Colour Site::fromAbove(const Colour& colour, double covered) const
{
    // Roofs take the default cover of 0.85, while ground asks for 0.6 and tree for 0.5, so that
    // more of their own colour shows through the snow.
    return isSnowy ? mix(colour, colours::fromHex("#f4f7ff"), covered) : colour;
}

void Site::ground(double x, double y, double wide, double deep, const Colour& whenBare)
{
    const Colour colour = fromAbove(whenBare, 0.6);
    quad(seen(x, y), seen(x + wide, y), seen(x + wide, y + deep), seen(x, y + deep));
    canvas.paint({.fill = gradient(sunny(colour), shady(colour)),
        .line = darker(colour, 0.5).alpha(0.6),
        .lineWidth = 1.2,
        .below = {{black.alpha(0.35), 0, 5, 10}}});
}

void Site::block(const Block& b)
{
    const double top = b.z + b.height;
    const Colour line = style::ink(b.colour);
    // The outline first, around the whole.
    const Point a = seen(b.x, b.y, top), r = seen(b.x + b.wide, b.y, top), l = seen(b.x, b.y + b.deep, top);
    const Point f = seen(b.x + b.wide, b.y + b.deep, b.z), rl = seen(b.x + b.wide, b.y, b.z),
                ll = seen(b.x, b.y + b.deep, b.z);
    // Six of the block's corners make its silhouette; the near top corner lies inside it and comes
    // in only with the roof. The faces painted next hide whatever part of the line falls inwards.
    canvas.polygon({a.x, a.y, r.x, r.y, rl.x, rl.y, f.x, f.y, ll.x, ll.y, l.x, l.y})
        .paint({.fill = gradient(line), .line = line, .lineWidth = 1.8});
    left(b, [&] {
        canvas.box(0, 0, b.wide, b.height)
            .fill(
                {{0, lighter(sunny(b.colour), 0.12)}, {1, darker(sunny(b.colour), 0.14)}}, 0, 0, 0, b.height);
    });
    right(b, [&] {
        canvas.box(0, 0, b.deep, b.height)
            .fill({{0, shady(b.colour)}, {1, darker(shady(b.colour), 0.2)}}, 0, 0, 0, b.height);
    });
    const Point c = seen(b.x + b.wide, b.y + b.deep, top);
    const Colour roof = fromAbove(b.colour);
    quad(a, r, c, l);
    canvas.fill({{0, lighter(sunny(roof), 0.34)}, {1, lighter(roof, 0.12)}}, l.x, l.y, r.x, r.y);
    canvas.path("M" + number(l) + "L" + number(c) + "L" + number(r))
        .stroke(lighter(roof, 0.7).alpha(0.8), isSnowy ? 5 : 1.2); // snow hangs over the eaves
}

void Site::left(const Block& b, const std::function<void()>& draw)
{
    face(seen(b.x, b.y + b.deep, b.z + b.height), 0.5, draw);
}
void Site::right(const Block& b, const std::function<void()>& draw)
{
    // The right face starts at the near corner and its local x runs back towards smaller y, which
    // climbs in the picture: hence -0.5, where left has 0.5.
    face(seen(b.x + b.wide, b.y + b.deep, b.z + b.height), -0.5, draw);
}

void Site::flat(double x, double y, double z, const std::function<void()>& draw)
{
    const Canvas::Keep state = canvas.keep();
    const Point origin = seen(x, y, z);
    // The same projection as seen, written as a matrix: local (10, 0) moves by (10, 5) and (0, 10)
    // by (-10, 5). A circle drawn in here therefore comes out as a lying ellipse.
    const cairo_matrix_t fall{1, 0.5, -1, 0.5, origin.x, origin.y};
    cairo_transform(canvas.pen(), &fall);
    draw();
}

void Site::windows(
    double x, double y, double width, double height, int columns, int rows, Dice& dice, double lit)
{
    const double w = width / columns, h = height / rows;
    for (int row = 0; row < rows; ++row)
        for (int column = 0; column < columns; ++column) {
            // Each pane rolls once for being lit, and only a lit one rolls again for its tint.
            // Another order of loops or rolls gives other windows, and shifts all that is drawn
            // later from the same dice.
            const bool on = dice.chance(lit);
            const Colour pane = on ? mix(lamp, white, dice.between(0, 0.3)) : colours::fromHex("#34407f");
            // The pane fills 0.64 of its cell, with 0.18 left free on either side: 100 wide in 4
            // columns gives cells of 25 and panes of 16 that start 4.5 in.
            const double px = x + column * w + w * 0.18, py = y + row * h + h * 0.18;
            canvas.box(px, py, w * 0.64, h * 0.64, 1.4)
                .paint({.fill = gradient(lighter(pane, 0.2), pane),
                    .below = {{lamp.alpha(on ? 0.55 : 0), 0, 0, 7}},
                    .inside = {{darker(pane, 0.5).alpha(0.5), 0, 1.2, 1}}});
        }
}

void Site::door(double x, double y, double width, double height)
{
    // The frame stands out by 2 at the sides and the top but ends level with the door at the
    // bottom, where both meet the ground.
    canvas.box(x - 2, y - 2, width + 4, height + 2, 3).fill(colours::fromHex("#4a2a3a"));
    canvas.box(x, y, width, height, 2)
        .paint({.fill = gradient(lighter(lamp, 0.3), lamp), .below = {{lamp.alpha(0.8), 0, 0, 12}}});
    canvas.box(x + width / 2 - 0.8, y, 1.6, height).fill(colours::fromHex("#8a5a3a"));
}

// Standing rings: stadiums, tanks, towers.
void Site::drum(double x, double y, double radius, double z, double height, const Colour& colour)
{
    const Point at = seen(x, y, z);
    // A circle on the ground reaches about 1.41 radii sideways and 0.71 up and down once
    // projected, hence 1.4 and 0.7.
    const double rx = radius * 1.4, ry = radius * 0.7;
    const Colour line = style::ink(colour);
    cairo_t* pen = canvas.pen();
    const auto side = [&] {
        cairo_save(pen);
        cairo_translate(pen, at.x, at.y);
        cairo_scale(pen, rx, ry);
        cairo_arc(pen, 0, 0, 1, 0, M_PI);
        // The scale stretches this offset too, so it is divided by ry first: with radius 10 and
        // height 21, ry is 7 and -3 becomes -21 again. The radius must be above zero.
        cairo_arc(pen, 0, -height / ry, 1, M_PI, 2 * M_PI);
        cairo_close_path(pen);
        // Restoring before the paint keeps the outline evenly thick; the path itself survives, as
        // cairo doesn't count it as saved state.
        cairo_restore(pen);
    };
    side();
    canvas.paint({.fill = {{0, sunny(lighter(colour, 0.25))}, {0.4, sunny(colour)}, {1, shady(colour)}},
        .angle = 0,
        .line = line,
        .lineWidth = 1.8});
    const Colour top = fromAbove(colour);
    canvas.ellipse(at.x, at.y - height, rx, ry)
        .paint({.fill = gradient(lighter(sunny(top), 0.3), lighter(top, 0.1)),
            .inside = {{white.alpha(0.7), 0, -1.2, 0.8}}});
}

void Site::dome(double x, double y, double radius, double z, double height, const Colour& colour)
{
    const Point at = seen(x, y, z);
    const double rx = radius * 1.4, ry = radius * 0.7;
    cairo_t* pen = canvas.pen();
    cairo_move_to(pen, at.x - rx, at.y);
    // The curve reaches only three quarters of the way to its control points, so a height of 40
    // gives a dome 33 high: 40 * 1.1 * 0.75.
    cairo_curve_to(pen, at.x - rx, at.y - height * 1.1, at.x + rx, at.y - height * 1.1, at.x + rx, at.y);
    cairo_curve_to(
        pen, at.x + rx * 0.95, at.y + ry * 1.25, at.x - rx * 0.95, at.y + ry * 1.25, at.x - rx, at.y);
    canvas.paint(
        {.fill = {{0, lighter(sunny(fromAbove(colour)), 0.35)}, {0.5, sunny(colour)}, {1, shady(colour)}},
            .angle = 35,
            .line = style::ink(colour),
            .lineWidth = 1.8,
            .inside = {{shady(colour).alpha(0.8), -10, -4, 14}, {white.alpha(0.6), 2, 3, 4}}});
}

void Site::sign(Point at, std::string_view icon, double size, const Colour& colour, const Colour& second)
{
    if (signs == Signs::hidden)
        return;
    canvas.circle(at.x, at.y, size * 0.62)
        .paint({.fill = gradient(darker(colour, 0.3), darker(colour, 0.5)),
            .line = lighter(colour, 0.55),
            .lineWidth = 2.4,
            .below = {{lighter(colour, 0.2).alpha(0.8), 0, 0, size * 0.4}}});
    icons::draw(canvas, icon, at.x - size * 0.44, at.y - size * 0.44, size * 0.88, {colour, second});
}

void Site::tree(double x, double y, double size)
{
    const Point at = seen(x, y);
    const Colour leaf = fromAbove(colours::fromHex("#2f9a6a"), 0.5);
    canvas.ellipse(at.x, at.y, size * 0.6, size * 0.26).fill(black.alpha(0.3));
    canvas.box(at.x - size * 0.08, at.y - size * 0.5, size * 0.16, size * 0.5)
        .fill(colours::fromHex("#6a4232"));
    // The three circles gather in one path and are painted together as one crown. At size 100 it
    // hangs down to 28 above the foot and so hides the top of the trunk, which is 50 high.
    canvas.circle(at.x - size * 0.26, at.y - size * 0.62, size * 0.34)
        .circle(at.x + size * 0.26, at.y - size * 0.6, size * 0.32)
        .circle(at.x, at.y - size * 0.92, size * 0.4);
    canvas.paint({.fill = {{0, lighter(sunny(leaf), 0.2)}, {1, shady(leaf)}},
        .angle = 50,
        .line = style::ink(leaf),
        .lineWidth = 1.4,
        .inside = {{lighter(leaf, 0.6).alpha(0.6), 2, 2, 3}}});
}

void Site::islet(double radius)
{
    const double rx = radius * 1.4, ry = radius * 0.7;
    const Colour rock = colours::fromHex("#6a5f8c"), sand = colours::fromHex("#e8c79a");
    canvas.ellipse(0, 16, rx * 1.1, ry * 1.08).fill(white.alpha(0.4));
    // Rock and sand have the same size; the rock shows only because it lies 12 lower and is
    // painted first.
    canvas.ellipse(0, 12, rx, ry)
        .paint({.fill = gradient(rock, darker(rock, 0.4)), .line = style::ink(rock), .lineWidth = 1.6});
    canvas.ellipse(0, 0, rx, ry)
        .paint({.fill = gradient(sunny(sand), shady(sand)), .inside = {{white.alpha(0.5), 0, -2, 1.5}}});
}

void Site::court(double z, double wide, double deep)
{
    const Colour floor = style::colour("wood"), paint = colours::fromHex("#c8503a");
    flat(0, 0, z, [&] {
        const double x = wide / 2, y = deep / 2;
        canvas.box(-x, -y, wide, deep, 2)
            .paint({.fill = gradient(lighter(sunny(floor), 0.2), floor),
                .line = darker(floor, 0.5),
                .lineWidth = 2});
        for (const double side : {-1.0, 1.0}) {
            // A box is placed by its left edge, so the right-hand one steps back by its own width:
            // at 100 wide they span -48.5 to -29.5 and 29.5 to 48.5.
            canvas.box(side * x * 0.97 - (side > 0 ? wide * 0.19 : 0), -deep * 0.17, wide * 0.19, deep * 0.34)
                .fill(paint.alpha(0.85));
            canvas.box(side * x * 0.97 - (side > 0 ? wide * 0.19 : 0), -deep * 0.17, wide * 0.19, deep * 0.34)
                .stroke(white.alpha(0.9), 1.4);
        }
        canvas.box(-x * 0.97, -y * 0.95, wide * 0.97, deep * 0.95).stroke(white.alpha(0.9), 1.6);
        canvas.circle(0, 0, deep * 0.14).stroke(white.alpha(0.9), 1.4);
        canvas.box(0, -y * 0.95, 0.1, deep * 0.95).stroke(white.alpha(0.9), 1.4);
    });
    for (const double side : {-1.0, 1.0}) {
        // The hoops stand upright, so they are drawn outside flat, from projected points, and
        // after the floor that they cover.
        const Point foot = seen(side * wide * 0.5, 0, z), rim = seen(side * wide * 0.43, 0, z + 26);
        canvas.box(foot.x - 1.2, foot.y - 32, 2.4, 32).fill(colours::fromHex("#4a5386"));
        canvas
            .polygon({foot.x - 6, foot.y - 42, foot.x + 6, foot.y - 36, foot.x + 6, foot.y - 24, foot.x - 6,
                foot.y - 30})
            .paint({.fill = gradient(white), .line = colours::fromHex("#3b4474"), .lineWidth = 1});
        canvas.ellipse(rim.x, rim.y, 5, 2.5).stroke(style::colour("red"), 1.8);
    }
}

void Site::flag(Point at, double height, const Colour& colour)
{
    canvas.polygon({at.x, at.y - height, at.x + 22, at.y - height + 6, at.x, at.y - height + 13})
        .paint({.fill = gradient(lighter(colour, 0.2), colour), .line = style::ink(colour), .lineWidth = 1});
    canvas.box(at.x - 1, at.y - height - 3, 2, height + 3).fill(colours::fromHex("#d8def2"));
}

void Site::floodlight(Point foot, double height)
{
    const Colour glow = colours::fromHex("#fff3c9");
    canvas.box(foot.x - 1.6, foot.y - height, 3.2, height + 2).fill(colours::fromHex("#66709f"));
    canvas.box(foot.x - 12, foot.y - height - 10, 24, 13, 2)
        .paint({.fill = gradient(white, glow),
            .line = colours::fromHex("#3b4474"),
            .lineWidth = 1.4,
            .below = {{glow, 0, 0, 16}}});
}

void Site::quad(Point a, Point b, Point c, Point d)
{
    // Only lays the path; the caller fills it. The corners have to go round the edge in order, or
    // the shape crosses itself.
    canvas.polygon({a.x, a.y, b.x, b.y, c.x, c.y, d.x, d.y});
}
void Site::face(Point origin, double rise, const std::function<void()>& draw)
{
    const Canvas::Keep state = canvas.keep();
    // The move comes before the lean, so that the lean turns about the face's own corner. The
    // other way round, the corner would slip down by rise * origin.x.
    canvas.move(origin.x, origin.y);
    const cairo_matrix_t lean{1, rise, 0, 1, 0, 0};
    cairo_transform(canvas.pen(), &lean);
    draw();
}

}
