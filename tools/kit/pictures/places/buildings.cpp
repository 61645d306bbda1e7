// The town's buildings, each a picture of its own that the layout puts onto its block.
#include <algorithm>
#include <cmath>
#include <map>
#include <stdexcept>
#include <string>

#include "icons.h"
#include "town_parts.h"

using colours::black;
using colours::darker;
using colours::lighter;
using colours::mix;
using colours::white;
using namespace town;

namespace {

// Drums and blocks are placed on the ground, while t.canvas draws in the picture, where height is
// negative y. The numbers hang together: the upper ring starts at 44 and is 13 high, so the middle
// of the bowl's rim is at y = -57.
void stadium(Site& t, Dice& dice)
{
    t.ground(-94, -94, 188, 188, stone);
    const Colour wall = colours::fromHex("#e9eefc"), blue = style::colour("blue");
    t.drum(0, 0, 80, 0, 46, wall);
    // A ring of tall windows runs round the front.
    for (int n = 0; n <= 15; ++n) {
        // The angles run from 12 to 168 degrees, the half of the ellipse that faces the viewer,
        // since y grows downwards. Windows get narrower as the wall turns away: about 9.5 wide
        // near the middle, about 3.6 at the ends.
        const double angle = (12 + n * 10.4) * M_PI / 180, x = std::cos(angle) * 110,
                     y = std::sin(angle) * 55;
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
        const double angle = dice.between(0, 2 * M_PI), far = dice.between(0.8, 0.97);
        t.canvas.circle(std::cos(angle) * 96 * far, -57 + std::sin(angle) * 47 * far, 1.5)
            .fill(mix(white, style::colour("gold"), dice.roll()).alpha(0.9));
    }
    t.canvas.glow(0, -66, 120, 66, glow.alpha(0.5), 2, CAIRO_OPERATOR_ADD);
    for (const double x : {-94.0, -54.0, 54.0, 94.0}) {
        // Sets the poles on a flat arc along the back: x = 94 gives y of about -84, x = 54 about
        // -95. The root needs x to stay below about 122.
        const double y = -57 - std::sqrt(1 - x * x / 15000) * 42;
        t.floodlight({x, y}, 32);
    }
    t.sign({0, 26}, "ball", 46, style::colour("leather"));
}

void store(Site& t, Dice& dice)
{
    t.ground(-66, -66, 132, 132, stone);
    // The numbers are x, y, width, depth and height; one after the colour is the height at which
    // the block stands. On a face, x runs along the wall and y down from its upper edge, so the
    // door at 36 with a height of 26 ends on the ground at 62.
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
        // Eight stripes of 12 cover the wall's width of 96. They are drawn after the shop window
        // because they hang over its upper edge: the stripes reach below 39, the window starts at
        // 38.
        for (int n = 0; n < 8; ++n)
            t.canvas.path("M" + std::to_string(n * 12) + " 27h12l0 12q-6 5-12 0Z")
                .paint({.fill = gradient(n % 2 ? white : style::colour("red")),
                    .line = style::ink(style::colour("red")),
                    .lineWidth = 0.9,
                    .below = {{black.alpha(0.3), 0, 3, 3}}});
    });
    // Stands on the house, so its last number has to follow the house's height of 62.
    const Block top{-38, -38, 62, 58, 20, style::colour("red"), 62};
    t.block(top);
    t.sign({0, -104}, "shop", 52, style::colour("red"));
}

void postOffice(Site& t, Dice& dice)
{
    t.ground(-58, -58, 116, 116, lawn);
    // Stands further back than the house, so it has to be drawn before it.
    t.tree(-46, 34, 26);
    const Block house{-38, -42, 78, 78, 50, colours::fromHex("#9fe0c8")};
    t.block(house);
    t.left(house, [&] {
        t.windows(6, 7, 40, 24, 2, 1, dice, 1);
        t.door(52, 20, 18, 30);
    });
    t.right(house, [&] { t.windows(7, 7, 64, 34, 3, 1, dice); });
    // Juts out 6 on all four sides and starts at the house's height, 50. It is drawn after the
    // walls because it overlaps their upper edge.
    const Block roof{-44, -48, 90, 90, 9, style::colour("green"), 50};
    t.block(roof);
    t.sign({0, -84}, "mail", 52, style::colour("cyan"), white);
    t.flag({56, -28}, 50, style::colour("red"));
}

void arenaHall(Site& t, Dice& dice)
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
    // The storeys add up: the base ends at 36, the drum adds 14, and the dome starts at 50.
    t.drum(0, 0, 56, 36, 14, style::colour("violet"));
    t.dome(0, 0, 50, 50, 62, style::colour("violet"));
    t.canvas.path("M-62-56C-40-40 40-40 62-56M-34-94C-28-60-22-42-20-32M34-94C28-60 22-42 20-32M0-100V-30")
        .stroke(lighter(style::colour("violet"), 0.6).alpha(0.65), 2);
    t.flag({0, -100}, 34, style::colour("gold"));
    t.sign({0, -20}, "trophy", 48, style::colour("gold"), style::colour("red"));
}

void trialHall(Site& t, Dice& dice)
{
    t.ground(-78, -70, 156, 140, stone);
    // A larger y is nearer to the viewer, so east, hall, west is the order from back to front. A
    // block's windows have to be drawn before the next block, which may cover them.
    const Block west{-60, 2, 50, 50, 92, style::colour("blue")},
        east{8, -50, 50, 50, 92, style::colour("red")};
    const Block hall{-40, -34, 80, 74, 46, colours::fromHex("#e6e2f5")};
    t.block(east);
    t.right(east, [&] { t.windows(8, 10, 34, 70, 2, 5, dice); });
    t.left(east, [&] { t.windows(8, 10, 34, 70, 2, 5, dice); });
    t.block(hall);
    t.right(hall, [&] { t.windows(8, 8, 60, 28, 4, 1, dice); });
    t.block(west);
    t.left(west, [&] { t.windows(8, 10, 34, 70, 2, 5, dice); });
    t.right(west, [&] { t.windows(8, 10, 34, 70, 2, 5, dice); });
    t.sign({4, -68}, "target", 50, style::colour("red"), style::colour("gold"));
}

void contestHall(Site& t, Dice& dice)
{
    t.ground(-78, -78, 156, 156, stone);
    const Colour marble = colours::fromHex("#fbf3ea");
    t.block({-64, -64, 128, 128, 10, marble});
    // 54 on a plinth of 10 ends at 64, where the gold slab adds 10 and the red one starts at 74. A
    // new height in one of them shifts all that stands above it.
    const Block hall{-50, -50, 96, 96, 54, darker(marble, 0.08), 10};
    t.block(hall);
    t.left(hall, [&] {
        t.door(36, 18, 24, 36);
        // The columns come after the door, since those at 37 and 54 stand partly in front of it.
        // The last one ends at 95 of the wall's 96.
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

void tacticsHall(Site& t, Dice& dice)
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
    // The corners lie at 36, the height of the low wing, and are given in order round the edge;
    // any other order would twist the court.
    t.canvas.polygon({a.x, a.y, b.x, b.y, c.x, c.y, d.x, d.y})
        .paint({.fill = gradient(style::colour("wood")), .line = white, .lineWidth = 1.4});
    // The middle line is at x = -2, halfway between -50 and 46, and the centre at y = 16, halfway
    // between -14 and 46. A circle on the ground looks twice as wide as high, hence 14 by 7.
    const Point m = seen(-2, -14, 36), n = seen(-2, 46, 36), o = seen(-2, 16, 36);
    t.canvas.polygon({m.x, m.y, n.x, n.y}).stroke(white, 1.4);
    t.canvas.ellipse(o.x, o.y, 14, 7).stroke(white, 1.4);
    t.sign({-14, -106}, "board", 52, style::colour("teal"), style::colour("gold"));
    t.tree(62, 66, 24);
}

struct Tank {
    double x, y;
    // The name of a palette colour; the tanks below pass literals, so the view stays valid.
    std::string_view juice;
};

void drinkFactory(Site& t, Dice& dice)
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
    // The chimney stands on the roof at 50 and ends at 96. The puffs float above it at 116 and
    // 136, the higher one further right, wider and fainter.
    t.canvas.glow(seen(-36, -30, 104).x + 8, seen(-36, -30, 116).y, 30, 20, white.alpha(0.4), 2);
    t.canvas.glow(seen(-36, -30, 104).x + 24, seen(-36, -30, 136).y, 36, 22, white.alpha(0.25), 2);
    // Listed from back to front, since a tank may cover the one before it. A dome starts at 52,
    // where its drum ends.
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
    t.sign({-30, -92}, "drink", 52, style::colour("green"), white);
}

void scoutCentre(Site& t, Dice& dice)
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
    // The coordinates are the dish's own from here on, moved and tilted, so other parts of the
    // building have to be drawn before this.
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

void clubHouse(Site& t, Dice& dice)
{
    t.ground(-78, -78, 156, 156, lawn);
    t.tree(-58, 60, 24);
    t.tree(64, -52, 26);
    const Colour wall = colours::fromHex("#ffe9c9");
    const Block wingA{-56, -52, 40, 98, 46, wall}, wingB{14, -52, 40, 98, 46, wall},
        middle{-30, -46, 60, 84, 62, lighter(wall, 0.2)};
    // From the smallest x to the largest, so that the nearer block covers the edge of the one
    // behind it. The slab on top juts out 3 on each side and starts at the block's own height, 46
    // or 62. Wings of 40 get two columns of windows, the middle with 60 gets three.
    for (const Block& b : {wingA, middle, wingB}) {
        t.block(b);
        t.left(b, [&] { t.windows(5, 9, b.wide - 10, 30, b.wide > 50 ? 3 : 2, 2, dice, 1); });
        t.block({b.x - 3, b.y - 3, b.wide + 6, b.deep + 6, 9, style::colour("blue"), b.height});
    }
    t.right(wingB, [&] { t.windows(6, 8, 86, 30, 5, 2, dice); });
    t.sign({-4, -96}, "shield", 52, style::colour("blue"), style::colour("gold"));
}

// A gate into the old empire; its light comes from the other side.
void oldGate(Site& t, Dice&)
{
    // Most of the gate is drawn flat in the picture and not placed on the ground, so its order is
    // simply what lies over what.
    Canvas& c = t.canvas;
    t.islet(112);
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
    // x and y are the middle of the lower edge; half leaves out the tips, which reach 12 further.
    // eaves(-66, -84, 36, 22) runs from -114 to -18 with its ridge at -106. The path goes from the
    // left tip over the top to the right one and back along the underside.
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
    // Comes after the name board because its lower edge, at -115 in the middle, overlaps the
    // board's top at -118.
    eaves(0, -118, 64, 32);
    for (const double x : {-60.0, 60.0})
        c.ellipse(x, -56, 8, 10)
            .paint({.fill = gradient(colours::fromHex("#ffb05a"), colours::fromHex("#f0402a")),
                .line = style::ink(red),
                .lineWidth = 1.2,
                .below = {{colours::fromHex("#ff7a3a"), 0, 0, 16}}});
}

// A court that floats in the bay, where the strongest teams meet; a jetty leads to it.
void pier(Site& t, Dice&)
{
    Canvas& c = t.canvas;
    const Colour planks = colours::fromHex("#b5794e"), hull = colours::fromHex("#39406f");
    c.glow(0, 12, 190, 60, lamp.alpha(0.45), 2, CAIRO_OPERATOR_ADD);
    // Reaches 16 under the deck, from -70 to -54, so it has to be drawn first.
    t.block({-150, 40, 96, 20, 4, planks});
    for (const double x : {-140.0, -112.0, -84.0})
        t.flag(seen(x, 40, 4), 20, style::colour("red"));
    t.block({-70, -58, 140, 116, 12, hull});
    // left() needs the deck's block once more, so both have to change together. The deck's height
    // of 12 also returns in the court and the floodlights.
    t.left({-70, -58, 140, 116, 12, hull}, [&] {
        for (int n = 0; n < 9; ++n)
            c.circle(12 + n * 14.5, 6, 2.4).paint({.fill = gradient(lamp), .below = {{lamp, 0, 0, 5}}});
    });
    t.court(12, 124, 96);
    for (const double y : {-56.0, 56.0})
        for (const double x : {-68.0, 68.0})
            t.floodlight(seen(x, y, 12), 52);
    t.sign({0, 26}, "peak", 48, style::colour("gold"));
}

using Build = void (*)(Site& site, Dice& dice);
// The wish's building name leads to the function that draws it. They all share the shape of Build,
// which is why oldGate() and pier() take dice without rolling them.
const std::map<std::string, Build, std::less<>> buildings{{"stadium", stadium}, {"store", store},
    {"post", postOffice}, {"arena", arenaHall}, {"trial", trialHall}, {"contest", contestHall},
    {"tactics", tacticsHall}, {"drinks", drinkFactory}, {"scout", scoutCentre}, {"club", clubHouse},
    {"gate", oldGate}, {"pier", pier}};

// The ground's diamond may be 376 wide and 188 high.
void building(Canvas& canvas, const Wish& wish)
{
    const auto found = buildings.find(wish.text("building", "stadium"));
    if (found == buildings.end())
        throw std::runtime_error("nobody has built a \"" + wish.text("building") + '"');
    // 392 by 312 units have to fit in: the default 314 by 250 gives about 0.801. The smaller ratio
    // counts for both directions, so nothing is stretched or cut off.
    const double size = std::min(wish.width / 392, wish.height / 312);
    // Puts the origin in the middle of the ground and leaves 112 units below it, of which the
    // diamond's front half takes up to 94. The move is in pixels, about 157 and 160 at the default
    // size, so it has to come before the scale.
    canvas.move(wish.width / 2, wish.height - 112 * size);
    canvas.scale(size, size);
    Site site(canvas, wish.has("snow"), wish.has("scenery") ? Site::Signs::hidden : Site::Signs::lit);
    // The seed is fixed, so a building gets the same rolls in each picture, with or without snow
    // and signs.
    Dice dice(11);
    found->second(site, dice);
}

}

std::vector<Kind> kinds::buildings()
{
    return {{"building", 314, 250, building}};
}
