// The town at dusk: its buildings, each a picture of its own, and the sky, sea and land that they stand on.
#include <algorithm>
#include <array>
#include <cmath>
#include <functional>
#include <map>
#include <stdexcept>

#include "icons.h"
#include "scenery.h"

using colours::black;
using colours::darker;
using colours::lighter;
using colours::mix;
using colours::white;

namespace {

// Sunny and shady pull a building's own colour towards sunset or dusk, and lamp is the light
// behind panes and doors. A change here shifts the mood of the whole town at once.
const Colour sunset = colours::fromHex("#ff9a62"), dusk = colours::fromHex("#3a2a7a"),
             lamp = colours::fromHex("#ffd98a");

// Buildings are seen from above a corner. x runs to the lower right, y to the lower left, z up.
struct Point {
    // A place in the picture, already projected, with y growing downwards. Methods that take a
    // Point, such as sign and flag, expect such a place, while ground, drum, dome and tree take
    // town coordinates and call seen themselves.
    double x, y;
};
// A step along x or y moves one unit sideways and half a unit down: seen(10, 0) gives (10, 5) and
// seen(0, 10) gives (-10, 5). A square of side s so becomes a diamond 2s wide and s high. z is
// subtracted unscaled, so a height in the town is the same height in the picture.
Point seen(double x, double y, double z = 0)
{
    return {x - y, (x + y) / 2 - z};
}

Colour sunny(const Colour& c)
{
    return mix(c, sunset, 0.2);
}
// Darkens first and mixes in dusk afterwards, so the violet keeps its strength in the shade
// instead of being darkened along with the wall.
Colour shady(const Colour& c)
{
    return mix(darker(c, 0.22), dusk, 0.32);
}

// The buildings fill this by position in braces, so the order of the fields matters. z is the
// height of the underside and comes last, so that a block standing on the ground can leave it out.
struct Block {
    double x, y, wide, deep, height; // x and y of its far corner
    Colour colour;
    double z = 0;
};

// Draws straight onto a canvas that it only refers to, so the canvas must outlive it. Nothing is
// sorted by depth: what is drawn later covers what is there, and callers have to go from far to
// near and from the bottom up.
class Town {
public:
    explicit Town(Canvas& c)
        : canvas(c)
    {
    }

    void ground(double x, double y, double wide, double deep, const Colour& colour)
    {
        // The corners go round the edge in order; swapping two neighbours would fold the diamond
        // into a bow tie. quad only lays the path, and the paint after it uses that path up.
        quad(seen(x, y), seen(x + wide, y), seen(x + wide, y + deep), seen(x, y + deep));
        canvas.paint({.fill = gradient(sunny(colour), shady(colour)),
            .line = darker(colour, 0.5).alpha(0.6),
            .lineWidth = 1.2,
            .below = {{black.alpha(0.35), 0, 5, 10}}});
    }

    // Paints an upright box in the order outline, left wall, right wall, top. Windows, doors and
    // signs have to come after it, because the walls are filled over whatever was there.
    void block(const Block& b)
    {
        const double top = b.z + b.height;
        const Colour line = style::ink(b.colour);
        // The outline first, around the whole.
        const Point a = seen(b.x, b.y, top), r = seen(b.x + b.wide, b.y, top),
                    l = seen(b.x, b.y + b.deep, top);
        // f is the front corner at the foot. For the store's house (-50, -50, 96 wide, 92 deep, 62
        // high) the top runs from l at (-92, -66) to r at (96, -64), which is wide + deep = 188
        // across, and f lies at (4, 44).
        const Point f = seen(b.x + b.wide, b.y + b.deep, b.z), rl = seen(b.x + b.wide, b.y, b.z),
                    ll = seen(b.x, b.y + b.deep, b.z);
        // The six corners skip the front top one, which lies inside the shape. Since the hexagon
        // is filled with ink too, the seams between the faces painted over it show ink and not the
        // background.
        canvas.polygon({a.x, a.y, r.x, r.y, rl.x, rl.y, f.x, f.y, ll.x, ll.y, l.x, l.y})
            .paint({.fill = gradient(line), .line = line, .lineWidth = 1.8});
        left(b, [&] {
            canvas.box(0, 0, b.wide, b.height)
                .fill({{0, lighter(sunny(b.colour), 0.12)}, {1, darker(sunny(b.colour), 0.14)}}, 0, 0, 0,
                    b.height);
        });
        right(b, [&] {
            canvas.box(0, 0, b.deep, b.height)
                .fill({{0, shady(b.colour)}, {1, darker(shady(b.colour), 0.2)}}, 0, 0, 0, b.height);
        });
        // The front corner at the top, where the three visible faces meet. The light edge drawn
        // last runs through it from l to r, on top of the seams between roof and walls.
        const Point c = seen(b.x + b.wide, b.y + b.deep, top);
        quad(a, r, c, l);
        canvas.fill({{0, lighter(sunny(b.colour), 0.34)}, {1, lighter(b.colour, 0.12)}}, l.x, l.y, r.x, r.y);
        canvas.path("M" + number(l) + "L" + number(c) + "L" + number(r))
            .stroke(lighter(b.colour, 0.7).alpha(0.8), 1.2);
    }

    // Draws on the face that looks to the lower left (along x) or lower right (along y); 0, 0 is its upper
    // left corner.
    void left(const Block& b, const std::function<void()>& draw)
    {
        // The face starts at its upper left corner and follows x, which falls half a unit for each
        // unit sideways, hence 0.5. In draw, x runs from 0 to b.wide and y from 0 to b.height.
        // Nothing is clipped, so the caller must stay within these.
        face(seen(b.x, b.y + b.deep, b.z + b.height), 0.5, draw);
    }
    void right(const Block& b, const std::function<void()>& draw)
    {
        // This face starts at the front corner and runs back against y, so it climbs by half a
        // unit per unit and its x goes from 0 to b.deep. Its left edge is the right edge of the
        // other face.
        face(seen(b.x + b.wide, b.y + b.deep, b.z + b.height), -0.5, draw);
    }

    // Splits the given area into equal cells, with one pane in the middle of each. lit is the
    // chance that a pane is lit; with 1, as on several fronts, the whole row is meant to shine.
    void windows(
        double x, double y, double width, double height, int columns, int rows, Dice& dice, double lit = 0.75)
    {
        const double w = width / columns, h = height / rows;
        for (int row = 0; row < rows; ++row)
            for (int column = 0; column < columns; ++column) {
                // A lit pane takes a second throw for its tint and a dark one does not, so
                // changing lit, rows or columns shifts the throws of whatever uses the same dice
                // afterwards.
                const bool on = dice.chance(lit);
                const Colour pane = on ? mix(lamp, white, dice.between(0, 0.3)) : colours::fromHex("#34407f");
                // Margins of 18 percent on both sides and a pane of 64 percent make up the full
                // cell. With 84 over 5 columns a cell is 16.8 wide, and its pane begins 3.0 in and
                // is 10.8 wide.
                const double px = x + column * w + w * 0.18, py = y + row * h + h * 0.18;
                canvas.box(px, py, w * 0.64, h * 0.64, 1.4)
                    .paint({.fill = gradient(lighter(pane, 0.2), pane),
                        .below = {{lamp.alpha(on ? 0.55 : 0), 0, 0, 7}},
                        .inside = {{darker(pane, 0.5).alpha(0.5), 0, 1.2, 1}}});
            }
    }

    // The frame sticks out by 2 at the sides and the top but ends level with the door at the
    // bottom. For the door to stand on the block's foot, y + height must equal the block's height,
    // as with 36 + 26 = 62 at the store.
    void door(double x, double y, double width, double height)
    {
        canvas.box(x - 2, y - 2, width + 4, height + 2, 3).fill(colours::fromHex("#4a2a3a"));
        canvas.box(x, y, width, height, 2)
            .paint({.fill = gradient(lighter(lamp, 0.3), lamp), .below = {{lamp.alpha(0.8), 0, 0, 12}}});
        canvas.box(x + width / 2 - 0.8, y, 1.6, height).fill(colours::fromHex("#8a5a3a"));
    }

    // Standing rings: stadiums, tanks, towers.
    void drum(double x, double y, double radius, double z, double height, const Colour& colour)
    {
        const Point at = seen(x, y, z);
        // A circle on the ground reaches radius times the root of 2 sideways and half of that up
        // and down; 1.4 and 0.7 are close to it. The radius must not be zero, because the height
        // is divided by ry below and cairo refuses a scale of zero.
        const double rx = radius * 1.4, ry = radius * 0.7;
        const Colour line = style::ink(colour);
        cairo_t* pen = canvas.pen();
        // Lays the outline of the standing wall: the front half of the lower rim, then the back
        // half of the upper one, which cairo joins with straight sides. The scale turns a unit
        // circle into the ellipse, so the height has to be divided by ry. For radius 80 and height
        // 46 that is 46 / 56 = 0.82.
        const auto side = [&] {
            cairo_save(pen);
            cairo_translate(pen, at.x, at.y);
            cairo_scale(pen, rx, ry);
            cairo_arc(pen, 0, 0, 1, 0, M_PI);
            cairo_arc(pen, 0, -height / ry, 1, M_PI, 2 * M_PI);
            cairo_close_path(pen);
            // cairo_restore brings back the old scale but keeps the path. Restoring before the
            // paint matters, since a line drawn under the scale would come out thicker sideways
            // than upwards.
            cairo_restore(pen);
        };
        side();
        canvas.paint({.fill = {{0, sunny(lighter(colour, 0.25))}, {0.4, sunny(colour)}, {1, shady(colour)}},
            .angle = 0,
            .line = line,
            .lineWidth = 1.8});
        // The lid covers the upper part of the wall, whose path reaches up to the back of the rim.
        canvas.ellipse(at.x, at.y - height, rx, ry)
            .paint({.fill = gradient(lighter(sunny(colour), 0.3), lighter(colour, 0.1)),
                .inside = {{white.alpha(0.7), 0, -1.2, 0.8}}});
    }

    void dome(double x, double y, double radius, double z, double height, const Colour& colour)
    {
        const Point at = seen(x, y, z);
        const double rx = radius * 1.4, ry = radius * 0.7;
        cairo_t* pen = canvas.pen();
        cairo_move_to(pen, at.x - rx, at.y);
        // The curve does not reach its control points: it peaks at three quarters of 1.1, or 0.825
        // of the height. The arena's dome, 62 high from z 50, so ends about 51 above its base,
        // near y -101, where its flag at y -100 has its foot.
        cairo_curve_to(pen, at.x - rx, at.y - height * 1.1, at.x + rx, at.y - height * 1.1, at.x + rx, at.y);
        // The way back bulges down to about 0.94 of ry, so that the dome sits on the front of a
        // round rim of the same radius.
        cairo_curve_to(
            pen, at.x + rx * 0.95, at.y + ry * 1.25, at.x - rx * 0.95, at.y + ry * 1.25, at.x - rx, at.y);
        canvas.paint({.fill = {{0, lighter(sunny(colour), 0.35)}, {0.5, sunny(colour)}, {1, shady(colour)}},
            .angle = 35,
            .line = style::ink(colour),
            .lineWidth = 1.8,
            .inside = {{shady(colour).alpha(0.8), -10, -4, 14}, {white.alpha(0.6), 2, 3, 4}}});
    }

    // A sign that shines in the evening, turned to the viewer.
    void sign(Point at, std::string_view icon, double size, const Colour& colour,
        const Colour& second = colours::white)
    {
        canvas.circle(at.x, at.y, size * 0.62)
            .paint({.fill = gradient(darker(colour, 0.3), darker(colour, 0.5)),
                .line = lighter(colour, 0.55),
                .lineWidth = 2.4,
                .below = {{lighter(colour, 0.2).alpha(0.8), 0, 0, size * 0.4}}});
        // The icon's square has half a side of 0.44 of the size, so its corners lie 0.62 from the
        // middle, right on the edge of the round plate.
        icons::draw(canvas, icon, at.x - size * 0.44, at.y - size * 0.44, size * 0.88, {colour, second});
    }

    // x and y are the foot of the trunk in town coordinates. To set a tree at a place in the
    // picture, move the canvas there and pass 0, 0, as land does.
    void tree(double x, double y, double size)
    {
        const Point at = seen(x, y);
        const Colour leaf = colours::fromHex("#2f9a6a");
        canvas.ellipse(at.x, at.y, size * 0.6, size * 0.26).fill(black.alpha(0.3));
        canvas.box(at.x - size * 0.08, at.y - size * 0.5, size * 0.16, size * 0.5)
            .fill(colours::fromHex("#6a4232"));
        // The three circles are gathered in one path, and the paint that follows treats the crown
        // as one shape.
        canvas.circle(at.x - size * 0.26, at.y - size * 0.62, size * 0.34)
            .circle(at.x + size * 0.26, at.y - size * 0.6, size * 0.32)
            .circle(at.x, at.y - size * 0.92, size * 0.4);
        canvas.paint({.fill = {{0, lighter(sunny(leaf), 0.2)}, {1, shady(leaf)}},
            .angle = 50,
            .line = style::ink(leaf),
            .lineWidth = 1.4,
            .inside = {{lighter(leaf, 0.6).alpha(0.6), 2, 2, 3}}});
    }

    // at is the foot of the pole in the picture. The pole is drawn after the cloth to cover its
    // edge, and it stands out 3 above the given height.
    void flag(Point at, double height, const Colour& colour)
    {
        canvas.polygon({at.x, at.y - height, at.x + 22, at.y - height + 6, at.x, at.y - height + 13})
            .paint(
                {.fill = gradient(lighter(colour, 0.2), colour), .line = style::ink(colour), .lineWidth = 1});
        canvas.box(at.x - 1, at.y - height - 3, 2, height + 3).fill(colours::fromHex("#d8def2"));
    }

    // Public, because the building functions draw their own details through it between calls to
    // the methods.
    Canvas& canvas;

private:
    static std::string number(Point p) { return std::to_string(p.x) + ' ' + std::to_string(p.y); }
    void quad(Point a, Point b, Point c, Point d)
    {
        canvas.polygon({a.x, a.y, b.x, b.y, c.x, c.y, d.x, d.y});
    }
    void face(Point origin, double rise, const std::function<void()>& draw)
    {
        // The kept state needs a name, so that it lasts until draw has returned. Without it the
        // move and the lean would carry over into what is drawn next.
        const Canvas::Keep state = canvas.keep();
        canvas.move(origin.x, origin.y);
        // The matrix leaves x alone and adds rise times x to y. Uprights therefore stay upright,
        // and with 0.5 a point 96 along the wall lies 48 lower.
        const cairo_matrix_t lean{1, rise, 0, 1, 0, 0};
        cairo_transform(canvas.pen(), &lean);
        draw();
    }
};

const Colour lawn = colours::fromHex("#3f9f78"), stone = colours::fromHex("#b9b3d6");

// Built from the foot up: wall, windows, the wider blue ring, and then the bowl on top. The ring
// starts at 44 on a wall 46 high, so the two overlap, and its top at 44 + 13 = 57 is the middle
// height of the bowl.
void stadium(Town& t, Dice& dice)
{
    t.ground(-94, -94, 188, 188, stone);
    const Colour wall = colours::fromHex("#e9eefc"), blue = style::colour("blue");
    t.drum(0, 0, 80, 0, 46, wall);
    // A ring of tall windows runs round the front.
    for (int n = 0; n <= 15; ++n) {
        // The sixteen windows go from 12 to 168 degrees, which is the front half, since y grows
        // downwards. The 110 by 55 ellipse lies just within the wall's 112 by 56.
        const double angle = (12 + n * 10.4) * M_PI / 180, x = std::cos(angle) * 110,
                     y = std::sin(angle) * 55;
        // Windows grow narrow towards the sides, as on a real round wall: about 3.6 at the ends
        // and close to 9.5 in the middle.
        const double wide = 7.5 * std::sin(angle) + 2;
        t.canvas.box(x - wide / 2, y - 36, wide, 24, 2)
            .paint({.fill = gradient(white, lamp), .below = {{lamp.alpha(0.7), 0, 0, 8}}});
    }
    t.drum(0, 0, 88, 44, 13, blue);
    const Colour glow = colours::fromHex("#fff3c9");
    t.canvas.ellipse(0, -57, 96, 47)
        .paint({.fill = gradient(darker(blue, 0.5), darker(blue, 0.3)),
            .line = style::ink(blue),
            .lineWidth = 1.5});
    t.canvas.ellipse(0, -52, 74, 34)
        .paint({.fill = gradient(style::colour("wood"), lighter(style::colour("wood"), 0.3)),
            .inside = {{black.alpha(0.6), 0, 5, 8}}});
    t.canvas.ellipse(0, -52, 15, 7).stroke(white, 1.4);
    t.canvas.path("M0-85V-19").stroke(white, 1.4);
    for (int n = 0; n < 90; ++n) {
        // At the sides the dots lie 77 to 93 from the middle, between the field's edge at 74 and
        // the bowl's at 96.
        const double angle = dice.between(0, 2 * M_PI), far = dice.between(0.8, 0.97);
        t.canvas.circle(std::cos(angle) * 96 * far, -57 + std::sin(angle) * 47 * far, 1.5)
            .fill(mix(white, style::colour("gold"), dice.roll()).alpha(0.9));
    }
    t.canvas.glow(0, -66, 120, 66, glow.alpha(0.5), 2, CAIRO_OPERATOR_ADD);
    for (const double x : {-94.0, -54.0, 54.0, 94.0}) {
        // Sets the masts along the back of the rim: those at 54 stand at about y -95, the outer
        // ones at 94 lower at -84. The root needs x below about 122 either way, where 15000 is
        // used up.
        const double y = -57 - std::sqrt(1 - x * x / 15000) * 42;
        t.canvas.box(x - 1.6, y - 32, 3.2, 34).fill(colours::fromHex("#66709f"));
        t.canvas.box(x - 12, y - 42, 24, 13, 2)
            .paint({.fill = gradient(white, glow),
                .line = colours::fromHex("#3b4474"),
                .lineWidth = 1.4,
                .below = {{glow, 0, 0, 16}}});
    }
    t.sign({0, 26}, "ball", 46, style::colour("leather"));
}

void store(Town& t, Dice& dice)
{
    t.ground(-66, -66, 132, 132, stone);
    const Block house{-50, -50, 96, 92, 62, colours::fromHex("#f4e3cf")};
    t.block(house);
    t.left(house, [&] {
        t.windows(6, 6, 84, 20, 5, 1, dice, 1);
        t.canvas.box(10, 38, 50, 22, 2)
            .paint({.fill = gradient(white, lamp),
                .line = colours::fromHex("#7a4a4a"),
                .lineWidth = 2,
                .below = {{lamp, 0, 0, 12}}});
        t.door(68, 36, 18, 26);
        icons::draw(t.canvas, "jersey", 14, 39, 20, {style::colour("blue"), white});
        icons::draw(t.canvas, "shoe", 37, 39, 20, {style::colour("red"), white});
    });
    t.right(house, [&] { t.windows(8, 8, 76, 44, 4, 2, dice); });
    // The striped awning over the shop's front.
    t.left(house, [&] {
        // Eight strips of 12 fill the wall's 96 exactly. They start at 27, just under the upper
        // windows, and hang over the top of the shop window and the door, so they have to be drawn
        // after both.
        for (int n = 0; n < 8; ++n)
            t.canvas.path("M" + std::to_string(n * 12) + " 27h12l0 12q-6 5-12 0Z")
                .paint({.fill = gradient(n % 2 ? white : style::colour("red")),
                    .line = style::ink(style::colour("red")),
                    .lineWidth = 0.9,
                    .below = {{black.alpha(0.3), 0, 3, 3}}});
    });
    const Block top{-38, -38, 62, 58, 20, style::colour("red"), 62};
    t.block(top);
    t.sign({0, -104}, "jersey", 52, style::colour("gold"), style::colour("red"));
}

void postOffice(Town& t, Dice& dice)
{
    t.ground(-58, -58, 116, 116, lawn);
    t.tree(-46, 34, 26);
    const Block house{-38, -42, 78, 78, 50, colours::fromHex("#9fe0c8")};
    t.block(house);
    t.left(house, [&] {
        t.windows(6, 7, 40, 24, 2, 1, dice, 1);
        t.door(52, 20, 18, 30);
    });
    t.right(house, [&] { t.windows(7, 7, 64, 34, 3, 1, dice); });
    // The roof juts out 6 on each side and is therefore 12 wider than the house. Drawn after the
    // walls, it covers their top 6, and the windows keep clear by starting at 7.
    const Block roof{-44, -48, 90, 90, 9, style::colour("green"), 50};
    t.block(roof);
    t.sign({0, -84}, "mail", 52, style::colour("cyan"), white);
    t.flag({56, -28}, 50, style::colour("red"));
}

void arenaHall(Town& t, Dice& dice)
{
    t.ground(-84, -84, 168, 168, stone);
    const Colour wall = colours::fromHex("#d9c8f2");
    const Block base{-64, -64, 128, 128, 36, wall};
    t.block(base);
    t.left(base, [&] {
        for (int n = 0; n < 7; ++n)
            t.canvas.box(8 + n * 17.2, 5, 8, 31, 2)
                .paint({.fill = gradient(lamp, lighter(lamp, 0.4)), .below = {{lamp.alpha(0.7), 0, 0, 8}}});
    });
    t.right(base, [&] { t.windows(6, 6, 116, 24, 7, 1, dice); });
    // The heights stack up: the base ends at 36, the drum at 36 + 14 = 50, and the dome begins at
    // 50. Changing one means moving what stands on it, including the ribs and the flag, which have
    // fixed places in the picture.
    t.drum(0, 0, 56, 36, 14, style::colour("violet"));
    t.dome(0, 0, 50, 50, 62, style::colour("violet"));
    t.canvas.path("M-62-56C-40-40 40-40 62-56M-34-94C-28-60-22-42-20-32M34-94C28-60 22-42 20-32M0-100V-30")
        .stroke(lighter(style::colour("violet"), 0.6).alpha(0.65), 2);
    t.flag({0, -100}, 34, style::colour("gold"));
    t.sign({0, -20}, "trophy", 48, style::colour("gold"), style::colour("red"));
}

void trialHall(Town& t, Dice& dice)
{
    t.ground(-78, -70, 156, 140, stone);
    const Block west{-60, 2, 50, 50, 92, style::colour("blue")},
        east{8, -50, 50, 50, 92, style::colour("red")};
    const Block hall{-40, -34, 80, 74, 46, colours::fromHex("#e6e2f5")};
    // The hall overlaps the plots of both towers, so the order alone decides what is seen: the
    // hall covers the foot of the red tower, and the blue one stands in front of the hall.
    t.block(east);
    t.right(east, [&] { t.windows(8, 10, 34, 70, 2, 5, dice); });
    t.left(east, [&] { t.windows(8, 10, 34, 70, 2, 5, dice); });
    t.block(hall);
    t.right(hall, [&] { t.windows(8, 8, 60, 28, 4, 1, dice); });
    t.block(west);
    t.left(west, [&] { t.windows(8, 10, 34, 70, 2, 5, dice); });
    t.right(west, [&] { t.windows(8, 10, 34, 70, 2, 5, dice); });
    t.sign({4, -68}, "bolt", 50, style::colour("gold"));
}

void contestHall(Town& t, Dice& dice)
{
    t.ground(-78, -78, 156, 156, stone);
    const Colour marble = colours::fromHex("#fbf3ea");
    t.block({-64, -64, 128, 128, 10, marble});
    const Block hall{-50, -50, 96, 96, 54, darker(marble, 0.08), 10};
    t.block(hall);
    t.left(hall, [&] {
        t.door(36, 18, 24, 36);
        // Six columns at steps of 17 end at 95 of the wall's 96. They come after the door, so two
        // of them stand in front of its edges.
        for (int n = 0; n < 6; ++n)
            t.canvas.box(3 + n * 17, 2, 7, 52, 2)
                .paint({.fill = {{0, lighter(marble, 0.6)}, {1, sunny(darker(marble, 0.14))}},
                    .angle = 0,
                    .line = style::ink(marble).alpha(0.4),
                    .lineWidth = 0.8});
    });
    t.right(hall, [&] { t.windows(4, 8, 88, 40, 5, 1, dice, 1); });
    t.block({-56, -56, 108, 108, 10, style::colour("gold"), 64});
    t.block({-42, -42, 80, 80, 12, style::colour("red"), 74});
    t.sign({0, -110}, "crown", 50, style::colour("gold"), style::colour("red"));
}

void tacticsHall(Town& t, Dice& dice)
{
    t.ground(-76, -76, 152, 152, lawn);
    const Block low{-58, -20, 112, 74, 36, colours::fromHex("#c7d8f7")},
        tall{-58, -60, 74, 62, 78, colours::fromHex("#e3ebfb")};
    t.block(tall);
    t.right(tall, [&] { t.windows(6, 8, 50, 36, 3, 2, dice); });
    t.block(low);
    t.left(low, [&] {
        t.windows(6, 7, 70, 24, 4, 1, dice, 1);
        t.door(86, 10, 18, 26);
    });
    t.right(low, [&] { t.windows(6, 7, 62, 24, 4, 1, dice); });
    // A practice court on the flat roof.
    const Point a = seen(-50, -14, 36), b = seen(46, -14, 36), c = seen(46, 46, 36), d = seen(-50, 46, 36);
    t.canvas.polygon({a.x, a.y, b.x, b.y, c.x, c.y, d.x, d.y})
        .paint({.fill = gradient(style::colour("wood")), .line = white, .lineWidth = 1.4});
    const Point m = seen(-2, -14, 36), n = seen(-2, 46, 36), o = seen(-2, 16, 36);
    t.canvas.polygon({m.x, m.y, n.x, n.y}).stroke(white, 1.4);
    t.canvas.ellipse(o.x, o.y, 14, 7).stroke(white, 1.4);
    t.sign({-14, -106}, "board", 52, style::colour("teal"), style::colour("gold"));
    t.tree(62, 66, 24);
}

// x and y are the tank's middle on the ground. juice is the name of a colour and goes to
// style::colour, so it must be one that is known there.
struct Tank {
    double x, y;
    std::string_view juice;
};

void drinkFactory(Town& t, Dice& dice)
{
    t.ground(-78, -74, 156, 148, stone);
    const Block hall{-60, -56, 82, 104, 50, colours::fromHex("#f6d6b4")};
    t.block(hall);
    t.left(hall, [&] {
        t.windows(6, 8, 46, 18, 3, 1, dice, 1);
        t.door(56, 22, 20, 28);
    });
    t.right(hall, [&] { t.windows(6, 8, 92, 34, 5, 2, dice); });
    t.drum(-36, -30, 12, 50, 46, style::colour("silver"));
    // The chimney ends at 50 + 46 = 96, and the two puffs hang 20 and 40 above it, each farther to
    // the right and fainter. The 104 has no effect, as z does not enter x.
    t.canvas.glow(seen(-36, -30, 104).x + 8, seen(-36, -30, 116).y, 30, 20, white.alpha(0.4), 2);
    t.canvas.glow(seen(-36, -30, 104).x + 24, seen(-36, -30, 136).y, 36, 22, white.alpha(0.25), 2);
    for (const auto& [x, y, juice] :
        std::initializer_list<Tank>{{48, -34, "lime"}, {52, 8, "orange"}, {50, 48, "cyan"}}) {
        t.drum(x, y, 17, 0, 52, style::colour("silver"));
        const Point at = seen(x, y);
        t.canvas.box(at.x - 14, at.y - 38, 12, 34, 5)
            .paint({.fill = gradient(lighter(style::colour(juice), 0.4), style::colour(juice)),
                .line = style::ink(style::colour(juice)),
                .lineWidth = 1.2,
                .below = {{style::colour(juice), 0, 0, 9}},
                .inside = {{white.alpha(0.8), 1.5, 1, 1}}});
        t.dome(x, y, 17, 52, 17, style::colour(juice));
    }
    t.sign({-30, -92}, "drink", 52, style::colour("green"), style::colour("gold"));
}

void scoutCentre(Town& t, Dice& dice)
{
    t.ground(-66, -66, 132, 132, lawn);
    t.tree(46, -46, 26);
    const Block base{-44, -44, 88, 88, 34, colours::fromHex("#cfe0fa")};
    t.block(base);
    t.left(base, [&] {
        t.windows(5, 7, 52, 20, 3, 1, dice, 1);
        t.door(62, 8, 18, 26);
    });
    t.right(base, [&] { t.windows(6, 7, 76, 20, 4, 1, dice); });
    t.drum(0, 0, 22, 34, 64, colours::fromHex("#eef3ff"));
    for (int n = 0; n < 3; ++n)
        t.canvas.box(-8, -82 + n * 18, 10, 11, 2)
            .paint({.fill = gradient(white, lamp), .below = {{lamp, 0, 0, 7}}});
    t.drum(0, 0, 31, 98, 13, style::colour("orange"));
    // The dish looks for talents.
    const Canvas::Keep state = t.canvas.keep();
    t.canvas.move(2, -130);
    t.canvas.turn(-32);
    t.canvas.path("M-2 0V24").stroke(colours::fromHex("#5a648f"), 4);
    t.canvas.ellipse(0, -4, 34, 13)
        .paint({.fill = gradient(colours::fromHex("#9fb2dd"), white),
            .line = colours::fromHex("#2b3564"),
            .lineWidth = 1.8,
            .inside = {{colours::fromHex("#4a5a94").alpha(0.8), 0, 4, 6}}});
    t.canvas.path("M0-4V-24").stroke(colours::fromHex("#5a648f"), 2.5);
    t.canvas.circle(0, -26, 4).paint(
        {.fill = gradient(style::colour("red")), .below = {{style::colour("red"), 0, 0, 14}}});
}

void clubHouse(Town& t, Dice& dice)
{
    t.ground(-78, -78, 156, 156, lawn);
    t.tree(-58, 60, 24);
    t.tree(64, -52, 26);
    const Colour wall = colours::fromHex("#ffe9c9");
    const Block wingA{-56, -52, 40, 98, 46, wall}, wingB{14, -52, 40, 98, 46, wall},
        middle{-30, -46, 60, 84, 62, lighter(wall, 0.2)};
    // From far to near along x, each block with its roof before the next one, so that the next
    // covers the parts it hides. Adding a block means putting it in its place in this order.
    for (const Block& b : {wingA, middle, wingB}) {
        t.block(b);
        // The middle is 60 wide and gets three columns, the wings with 40 get two.
        t.left(b, [&] { t.windows(5, 9, b.wide - 10, 30, b.wide > 50 ? 3 : 2, 2, dice, 1); });
        t.block({b.x - 3, b.y - 3, b.wide + 6, b.deep + 6, 9, style::colour("blue"), b.height});
    }
    t.right(wingB, [&] { t.windows(6, 8, 86, 30, 5, 2, dice); });
    t.sign({-4, -96}, "shield", 52, style::colour("blue"), style::colour("gold"));
}

// A gate into the old empire; its light comes from the other side.
void oldGate(Town& t, Dice&)
{
    Canvas& c = t.canvas;
    t.ground(-70, -70, 140, 140, colours::fromHex("#8f86a8"));
    const Colour red = colours::fromHex("#c8362e"), roof = colours::fromHex("#2e6f73"),
                 gold = style::colour("gold");
    c.glow(0, -44, 96, 92, colours::fromHex("#7fe8ff").alpha(0.5), 2, CAIRO_OPERATOR_ADD);
    c.box(-34, -88, 68, 92, 4)
        .paint({.fill = {{0, white}, {0.4, colours::fromHex("#8ff0ff")}, {1, colours::fromHex("#2f6fe0")}},
            .radial = true,
            .below = {{colours::fromHex("#5fd8ff"), 0, 0, 30}}});
    for (int n = 0; n < 3; ++n)
        c.ellipse(0, -42, 10 + n * 8, 16 + n * 11).stroke(white.alpha(0.55 - n * 0.12), 2);
    for (const double x : {-78.0, -42.0, 42.0, 78.0}) {
        const double tall = std::abs(x) > 50 ? 84 : 112;
        c.box(x - 6, -tall, 12, tall + 6, 2)
            .paint({.fill = {{0, lighter(red, 0.3)}, {1, darker(red, 0.3)}},
                .angle = 0,
                .line = style::ink(red),
                .lineWidth = 1.8});
        c.box(x - 10, -2, 20, 13, 3).paint(style::solid(stone, 1));
    }
    // Draws a curved roof whose lower middle is near x, y. half is half its width without the
    // tips, which reach 12 farther and rise by 0.35 of tall. With 64 and 32 at y -118 the tips lie
    // at 76 either side and y -129, and the ridge at y -150.
    const auto eaves = [&](double x, double y, double half, double tall) {
        cairo_t* pen = c.pen();
        cairo_move_to(pen, x - half - 12, y - tall * 0.35);
        cairo_curve_to(
            pen, x - half * 0.8, y - tall * 0.1, x - half * 0.6, y - tall, x - half * 0.4, y - tall);
        cairo_line_to(pen, x + half * 0.4, y - tall);
        cairo_curve_to(
            pen, x + half * 0.6, y - tall, x + half * 0.8, y - tall * 0.1, x + half + 12, y - tall * 0.35);
        cairo_curve_to(pen, x + half, y + 5, x + half * 0.6, y + 3, x, y + 3);
        cairo_curve_to(pen, x - half * 0.6, y + 3, x - half, y + 5, x - half - 12, y - tall * 0.35);
        c.paint({.fill = gradient(lighter(sunny(roof), 0.25), roof),
            .line = style::ink(roof),
            .lineWidth = 1.8,
            .below = {{black.alpha(0.4), 0, 3, 4}},
            .inside = {{gold.alpha(0.9), 0, -2.5, 0.8}, {white.alpha(0.5), 0, 1.3, 0.8}}});
    };
    c.box(-88, -84, 176, 13, 2).paint(style::solid(red, 1));
    eaves(-66, -84, 36, 22);
    eaves(66, -84, 36, 22);
    c.box(-50, -118, 100, 30, 3).paint(style::solid(colours::fromHex("#2a3f8a"), 1));
    c.text("三国", 0, -103, {.size = 22, .spacing = 8})
        .paint({.fill = gradient(lighter(gold, 0.5), gold), .line = style::ink(gold), .lineWidth = 1});
    eaves(0, -118, 64, 32);
    for (const double x : {-60.0, 60.0})
        c.ellipse(x, -56, 8, 10)
            .paint({.fill = gradient(colours::fromHex("#ffb05a"), colours::fromHex("#f0402a")),
                .line = style::ink(red),
                .lineWidth = 1.2,
                .below = {{colours::fromHex("#ff7a3a"), 0, 0, 16}}});
}

using Build = void (*)(Town& town, Dice& dice);
// std::less<> lets find take a string_view without making a string first.
const std::map<std::string, Build, std::less<>> buildings{{"stadium", stadium}, {"store", store},
    {"post", postOffice}, {"arena", arenaHall}, {"trial", trialHall}, {"contest", contestHall},
    {"tactics", tacticsHall}, {"drinks", drinkFactory}, {"scout", scoutCentre}, {"club", clubHouse},
    {"gate", oldGate}};

// The ground's diamond may be 376 wide and 188 high.
void building(Canvas& canvas, const Wish& wish)
{
    const auto found = buildings.find(wish.text("building", "stadium"));
    // The fallback name is in the table, so this can only be reached with a name that the wish
    // itself gave.
    if (found == buildings.end())
        throw std::runtime_error("nobody has built a \"" + wish.text("building") + '"');
    // The smaller scale wins, so the building fits both ways. 392 leaves 8 on each side of the
    // widest ground. The origin is the ground's middle, 112 above the lower edge: 94 for half the
    // diamond and 18 for its shadow.
    const double size = std::min(wish.width / 392, wish.height / 312);
    canvas.move(wish.width / 2, wish.height - 112 * size);
    canvas.scale(size, size);
    Town town(canvas);
    Dice dice(11);
    found->second(town, dice);
}

// Fills the width with houses from left to right, starting outside the picture. low and high bound
// their height, and lit is the chance for each window.
void skyline(
    Canvas& canvas, double base, double low, double high, const Colour& colour, double lit, Dice& dice)
{
    for (double x = -20; x < canvas.width();) {
        const double width = dice.between(26, 74), height = dice.between(low, high), top = base - height;
        canvas.box(x, top, width, height + 4)
            .fill({{0, lighter(colour, 0.08)}, {1, mix(colour, sunset, 0.3)}}, 0, top, 0, base);
        if (dice.chance(0.3))
            canvas.box(x + width * 0.3, top - 16, width * 0.4, 17)
                .box(x + width / 2 - 1, top - 34, 2, 20)
                .fill(colour);
        for (double wy = top + 7; wy < base - 6; wy += 9)
            for (double wx = x + 5; wx < x + width - 6; wx += 8)
                if (dice.chance(lit))
                    canvas.box(wx, wy, 3.6, 4.6)
                        .fill(mix(lamp, white, dice.between(0, 0.5)).alpha(dice.between(0.4, 0.95)));
        // The gap may be negative, so that neighbours overlap, but the step is at least 26 - 4 =
        // 22 and the loop comes to an end.
        x += width + dice.between(-4, 10);
    }
}

// "horizon" is the share of the picture that the sky takes; below it lies only glow.
void sky(Canvas& canvas, const Wish& wish)
{
    Dice dice(21);
    const double share = wish.number("horizon", 1), w = wish.width, h = wish.height * share;
    // The vector may share its name with the namespace, because before :: only namespaces and
    // types are looked up.
    std::vector<Stop> colours{{0, colours::fromHex("#161a56")}, {0.3, colours::fromHex("#433094")},
        {0.5, colours::fromHex("#a04a9e")}, {0.66, colours::fromHex("#f3788a")},
        {0.78, colours::fromHex("#ffb878")}, {1, colours::fromHex("#ffd9a0")}};
    // Squeezes the stops into the sky's share: with 0.46 the last one moves from 1 to 0.46.
    for (Stop& stop : colours)
        stop.at *= share;
    canvas.wash(colours);
    for (int n = 0; n < 130; ++n) {
        const double y = dice.between(0, h * 0.36), r = dice.between(0.8, 2.2);
        // The lights fade downwards. At the lowest y, 0.36 of h, the factor is still 1 - 0.9 =
        // 0.1, so the alpha does not fall below zero.
        canvas.glow(
            dice.between(0, w), y, r, r, white.alpha(dice.between(0.3, 0.9) * (1 - y / (h * 0.4))), 1.2);
    }
    canvas.glow(w * 0.7, h * 0.74, 360, 230 * share, colours::fromHex("#ffe2a8").alpha(0.75), 2);
    canvas.circle(w * 0.7, h * 0.7, 44 * std::sqrt(share))
        .paint({.fill = gradient(colours::fromHex("#fff3cf"), colours::fromHex("#ffc98a")),
            .below = {{colours::fromHex("#ffd08a"), 0, 0, 60}}});
    for (int n = 0; n < 13; ++n) {
        const double y = dice.between(h * 0.2, h * 0.62), wide = dice.between(90, 260),
                     x = dice.between(0, w);
        const Colour tint = mix(colours::fromHex("#ff9aa8"), colours::fromHex("#7a4fb0"), 1 - y / (h * 0.62));
        for (int k = 0; k < 7; ++k)
            canvas.glow(x + dice.between(-0.5, 0.5) * wide, y + dice.between(-6, 6),
                wide * dice.between(0.2, 0.45), dice.between(8, 17) * std::sqrt(share),
                lighter(tint, 0.3).alpha(0.34), 1.2);
    }
    skyline(canvas, h * 0.86, 60 * share, 170 * share, colours::fromHex("#7a4a9a"), 0.12, dice);
}

// The ground of the town: lawns, streets and the water's edge. Buildings are put on it by the layout.
void land(Canvas& canvas, const Wish& wish)
{
    Dice dice(8);
    const double w = wish.width, h = wish.height, shore = h * 0.36;
    // The houses stand 26 below the shore, and the grass painted next hides their feet. Above the
    // shore nothing else is painted, which lets view lay the land over the sky.
    skyline(canvas, shore + 26, 50, 128, colours::fromHex("#4b3a8c"), 0.4, dice);
    const Colour grass = colours::fromHex("#3c8f7a"), road = colours::fromHex("#6a68a6");
    canvas.box(0, shore, w, h - shore)
        .fill({{0, mix(grass, sunset, 0.3)}, {0.3, grass}, {1, darker(grass, 0.35)}}, 0, shore, 0, h);
    // lean is the way sideways for each unit down; 2 and -2 match the slopes of seen, so streets
    // run along the sides of the buildings' grounds. The pale edge, 5 wider on both sides, goes
    // first and the roadway over it.
    const auto street = [&](double x, double lean, double width) {
        const double low = x + (h - shore) * lean;
        for (const bool edge : {true, false}) {
            const double half = width / 2 + (edge ? 5 : 0);
            canvas.polygon({x - half, shore, x + half, shore, low + half, h, low - half, h})
                .fill(edge ? lighter(road, 0.5) : mix(road, sunset, 0.12));
        }
        for (double y = shore + 10; y < h; y += 34) {
            const double cx = x + (y - shore) * lean;
            canvas.polygon({cx - 2, y, cx + 2, y, cx + 2 + 16 * lean, y + 16, cx - 2 + 16 * lean, y + 16})
                .fill(colours::fromHex("#ffe9b8").alpha(0.85));
        }
    };
    // At a height of 640 a street shifts by 409.6 * 2 = 819 on its way down, so some that begin
    // outside still cross the picture. The 900 is enough up to a height of about 703.
    for (double x = -900; x < w + 900; x += 420) {
        street(x, 2, 54);
        street(x + 210, -2, 54);
    }
    for (int n = 0; n < 26; ++n) {
        const double x = dice.between(0, w), y = dice.between(shore + 20, h);
        canvas.glow(x, y, 70, 30, lamp.alpha(0.22), 2, CAIRO_OPERATOR_ADD);
    }
    Town town(canvas);
    std::vector<Point> trees;
    for (int n = 0; n < 46; ++n)
        trees.push_back({dice.between(0, w), dice.between(shore + 12, h + 10)});
    // Sorted by y, so that nearer trees cover those behind. The size grows the same way, from
    // about 20 at the shore to 33 at the bottom of a picture 640 high.
    std::ranges::sort(trees, {}, &Point::y);
    for (const Point& at : trees) {
        const Canvas::Keep state = canvas.keep();
        canvas.move(at.x, at.y);
        town.tree(0, 0, 20 + (at.y - shore) * 0.03);
    }
}

void sea(Canvas& canvas, const Wish& wish)
{
    Dice dice(4);
    const double w = wish.width, h = wish.height;
    canvas.box(0, 0, w, h)
        .fill({{0, colours::fromHex("#ffb08c")}, {0.16, colours::fromHex("#c06ab0")},
                  {0.5, colours::fromHex("#4a4fb0")}, {1, colours::fromHex("#1c2f7c")}},
            0, 0, 0, h);
    for (int n = 0; n < 420; ++n) {
        // One throw sets place, length, thickness and colour together: strokes near the top are
        // short, thin and warm, those near the bottom long, thick and blue.
        const double depth = dice.roll(), y = depth * h, long_ = 10 + depth * 60;
        canvas.ellipse(dice.between(0, w), y, long_, 0.7 + depth * 1.6)
            .fill(mix(colours::fromHex("#ffe2b8"), colours::fromHex("#7fc0ff"), depth)
                      .alpha(dice.between(0.08, 0.4)));
    }
}

// All of it in one picture, for screens that only want a view of the town.
void view(Canvas& canvas, const Wish& wish)
{
    // The sky gets a wish of its own that carries just the horizon. It ends at 0.46 of the height,
    // below the shore at 0.36, so the land covers the join.
    sky(canvas, Wish(Value{{"horizon", 0.46}}, wish.width, wish.height));
    land(canvas, wish);
    struct Plot {
        std::string_view building;
        double x, y;
    };
    // x and y are shares of the picture and mark the middle of the ground. The back row comes
    // before the front one, so that the front covers it.
    constexpr Plot plots[]{{"scout", 0.07, 0.52}, {"arena", 0.27, 0.5}, {"gate", 0.5, 0.47},
        {"contest", 0.73, 0.5}, {"post", 0.93, 0.52}, {"store", 0.15, 0.79}, {"tactics", 0.85, 0.79},
        {"stadium", 0.5, 0.83}};
    for (const Plot& plot : plots) {
        const Canvas::Keep state = canvas.keep();
        canvas.move(plot.x * wish.width, plot.y * wish.height);
        Town town(canvas);
        // New dice for each plot, with the same 11 as in building, so that the throws of one
        // building do not shift the windows of the next.
        Dice dice(11);
        // The result of find is used unchecked, so a name in plots must be a key of buildings. No
        // scale is set here, so the buildings keep their drawn size whatever the size of the
        // picture.
        buildings.find(plot.building)->second(town, dice);
    }
    scenery::vignette(canvas, colours::fromHex("#1a1650"), 0.6, 170);
}

}

std::vector<Kind> kinds::town()
{
    // At 314 by 250 both limits in building come to about 0.801, so neither direction leaves spare
    // room.
    return {{"building", 314, 250, building}, {"town-sky", 1300, 640, sky}, {"town-land", 2000, 640, land},
        {"town-sea", 1600, 640, sea}, {"town", 1136, 640, view}};
}
