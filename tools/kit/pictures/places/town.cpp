// What the town's buildings stand on and before: the sky at dusk, the bay, and the land with its streets.
#include <algorithm>
#include <cmath>

#include "scenery.h"
#include "town_parts.h"

using colours::black;
using colours::darker;
using colours::lighter;
using colours::mix;
using colours::white;
using namespace town;

namespace {

// A row of houses for skyline, which unpacks the members by position; keep their order in step
// with the binding there. The heights low and high are measured upwards from foot.
struct Quarter {
    double left, right; // where its houses stand side by side
    double foot, low, high;
    Colour colour;
    double lit; // the share of its windows
};

// Sets houses of random width and height side by side until the right end is reached. The last one
// may stand out beyond it, since only its left edge is tested.
void skyline(Canvas& canvas, const Quarter& quarter, Dice& dice)
{
    const auto& [left, right, foot, low, high, colour, lit] = quarter;
    for (double x = left; x < right;) {
        const double width = dice.between(26, 74), height = dice.between(low, high), top = foot - height;
        // Reaches 4 below the foot, so that no gap shows where the house meets the ground.
        canvas.box(x, top, width, height + 4)
            .fill({{0, lighter(colour, 0.08)}, {1, mix(colour, sunset, 0.3)}}, 0, top, 0, foot);
        // Some roofs carry a box with a mast. Both boxes form one path and are filled together.
        if (dice.chance(0.3))
            canvas.box(x + width * 0.3, top - 16, width * 0.4, 17)
                .box(x + width / 2 - 1, top - 34, 2, 20)
                .fill(colour);
        // Windows sit on a grid of 8 by 9 that stops short of the walls. Dark ones are simply not
        // painted, so lit is the chance for each place on the grid.
        for (double wy = top + 7; wy < foot - 6; wy += 9)
            for (double wx = x + 5; wx < x + width - 6; wx += 8)
                if (dice.chance(lit))
                    canvas.box(wx, wy, 3.6, 4.6)
                        .fill(mix(lamp, white, dice.between(0, 0.5)).alpha(dice.between(0.4, 0.95)));
        // The next house may overlap this one by 4 or leave a gap of up to 10. As a house is at
        // least 26 wide, x always moves on.
        x += width + dice.between(-4, 10);
    }
}

// Down to the horizon, where the far shore of the bay lies.
void sky(Canvas& canvas, const Wish& wish)
{
    Dice dice(21);
    // Softens the effect of the height on the sun and clouds: at 176 it is about 0.52, so the
    // sun's radius is 23 and not the 12 that plain scaling would give.
    const double w = wish.width, h = wish.height, flat = std::sqrt(h / 640);
    canvas.wash({{0, colours::fromHex("#161a56")}, {0.3, colours::fromHex("#433094")},
        {0.5, colours::fromHex("#a04a9e")}, {0.66, colours::fromHex("#f3788a")},
        {0.78, colours::fromHex("#ffb878")}, {1, colours::fromHex("#ffd9a0")}});
    // Stars fill the upper 36 in 100 and fade on the way down; at the lowest place only a tenth of
    // their strength is left.
    for (int n = 0; n < 130; ++n) {
        const double y = dice.between(0, h * 0.36), r = dice.between(0.8, 2.2);
        canvas.glow(
            dice.between(0, w), y, r, r, white.alpha(dice.between(0.3, 0.9) * (1 - y / (h * 0.4))), 1.2);
    }
    canvas.glow(w * 0.6, h * 0.74, 360, h * 0.36, colours::fromHex("#ffe2a8").alpha(0.75), 2);
    canvas.circle(w * 0.6, h * 0.74, 44 * flat)
        .paint({.fill = gradient(colours::fromHex("#fff3cf"), colours::fromHex("#ffc98a")),
            .below = {{colours::fromHex("#ffd08a"), 0, 0, 60}}});
    for (int n = 0; n < 13; ++n) {
        const double y = dice.between(h * 0.2, h * 0.62), wide = dice.between(90, 260),
                     x = dice.between(0, w);
        // Low clouds are pink, high ones turn violet: the share of violet is 0 at 0.62 of the
        // height and about 0.68 at 0.2.
        const Colour tint = mix(colours::fromHex("#ff9aa8"), colours::fromHex("#7a4fb0"), 1 - y / (h * 0.62));
        for (int k = 0; k < 7; ++k)
            canvas.glow(x + dice.between(-0.5, 0.5) * wide, y + dice.between(-6, 6),
                wide * dice.between(0.2, 0.45), dice.between(8, 17) * flat, lighter(tint, 0.3).alpha(0.34),
                1.2);
    }
    // Last, so that the roofs stand before the sun. The foot lies 2 below the border and is never
    // seen.
    skyline(canvas, {-20, w, h + 2, h * 0.05, h * 0.24, colours::fromHex("#7a4a9a"), 0.12}, dice);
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
        // One number sets place, length, thickness and colour, so glints grow and turn from gold
        // to blue towards the viewer. At a height of 130 the half length goes from 10 to about 22.
        const double depth = dice.roll(), y = depth * h, long_ = 10 + depth * 60 * h / 640;
        canvas.ellipse(dice.between(0, w), y, long_, 0.7 + depth * 1.6 * std::sqrt(h / 640))
            .fill(mix(colours::fromHex("#ffe2b8"), colours::fromHex("#7fc0ff"), depth)
                      .alpha(dice.between(0.08, 0.4)));
    }
}

// --- the land. Streets run along both slants and part it into blocks. Every second column of blocks begins
// half a block lower, so a block is there only where column and row are both even or both odd.

constexpr double halfWide = 180, halfHigh = 90; // from a block's middle to the middle of the streets
// Block 3, 1 thus has its middle at 70 + 3 * 180 = 610 and 235 + 90 = 325. Both streets and land
// place blocks by this sum.
constexpr double firstX = 70, firstY = 235;     // the middle of block 0, 0
constexpr double lawnReach = 76;                // of a block's inside, in the town's own measure
constexpr double coast = 256;

// The two waves add up to 8 at most, so the shore stays between 248 and 264.
double coastAt(double x)
{
    return coast + 5 * std::sin(x / 97) + 3 * std::sin(x / 41 + 1);
}

// Lays an open path and paints nothing; the caller closes it to clip the land or strokes it as
// beach and surf.
void coastline(Canvas& canvas, double width)
{
    cairo_move_to(canvas.pen(), 0, coastAt(0));
    for (double x = 0; x <= width; x += 10)
        cairo_line_to(canvas.pen(), x, coastAt(x));
}

// What lies on the ground is drawn inside flat, in the town's measure; flowers and trees come
// afterwards, since they are not to be flattened with it.
void garden(Site& s, Dice& dice)
{
    s.flat(0, 0, 0, [&] {
        s.canvas.box(-lawnReach, -7, lawnReach * 2, 14).fill(colours::fromHex("#d9c7a8"));
        s.canvas.box(-7, -lawnReach, 14, lawnReach * 2).fill(colours::fromHex("#d9c7a8"));
        s.canvas.circle(0, 0, 26).paint({.fill = gradient(colours::fromHex("#e6d6b8")),
            .line = colours::fromHex("#9a8a78"),
            .lineWidth = 1});
        s.canvas.circle(0, 0, 15).paint(
            {.fill = gradient(colours::fromHex("#8fe0ff"), colours::fromHex("#3a86d0")),
                .line = colours::fromHex("#6a6488"),
                .lineWidth = 2});
    });
    for (int n = 0; n < 60; ++n) {
        // Keeps 16 away from both axes and then picks a side, so no flower grows on the two paths,
        // which reach 7 from the middle.
        const double x = dice.between(16, 66) * (dice.chance(0.5) ? 1 : -1),
                     y = dice.between(16, 66) * (dice.chance(0.5) ? 1 : -1);
        const Point at = seen(x, y);
        s.canvas.circle(at.x, at.y, 1.6).fill(style::colour(dice.chance(0.5) ? "pink" : "gold").alpha(0.85));
    }
    for (const Point& at :
        {Point{-52, -52}, Point{52, -50}, Point{-30, -34}, Point{-50, 52}, Point{34, 30}, Point{54, 52}})
        s.tree(at.x, at.y, dice.between(24, 32));
}

void grove(Site& s, Dice& dice)
{
    std::vector<Point> trees;
    for (int n = 0; n < 9; ++n)
        trees.push_back({dice.between(-62, 62), dice.between(-62, 62)});
    // Both axes run towards the viewer, so the smallest sum is the farthest tree. Painted in this
    // order, near crowns cover far ones.
    std::ranges::sort(trees, {}, [](const Point& at) { return at.x + at.y; });
    for (const Point& at : trees)
        s.tree(at.x, at.y, dice.between(22, 34));
}

// The unnamed Dice is there because Plot calls all its painters with the same parameters.
void streetCourt(Site& s, Dice&)
{
    s.ground(-70, -62, 140, 124, colours::fromHex("#7f7aa8"));
    s.court(0, 122, 92);
    s.tree(-62, -62, 26);
    s.tree(70, 66, 24);
    // Floodlights expect a place already turned by seen, while trees take the town's own measure.
    s.floodlight(seen(-68, 54), 44);
    s.floodlight(seen(68, -54), 44);
}

void square(Site& s, Dice&)
{
    s.ground(-72, -72, 144, 144, stone);
    s.flat(0, 0, 0, [&] {
        for (const double radius : {62.0, 48.0, 34.0})
            s.canvas.circle(0, 0, radius).stroke(white.alpha(0.4), 2);
        // Eight spokes, an eighth of a turn apart, from the inner ring at 34 to the outer one at
        // 62.
        for (int n = 0; n < 8; ++n) {
            const double angle = n * M_PI / 4;
            cairo_move_to(s.canvas.pen(), std::cos(angle) * 34, std::sin(angle) * 34);
            cairo_line_to(s.canvas.pen(), std::cos(angle) * 62, std::sin(angle) * 62);
            s.canvas.stroke(white.alpha(0.4), 2);
        }
    });
    for (const Point& at : {Point{-62, -62}, Point{62, -62}, Point{-62, 62}, Point{62, 62}})
        s.tree(at.x, at.y, 22);
}

void houses(Site& s, Dice& dice)
{
    struct House {
        double x, y, height;
        std::string_view colour;
    };
    // Listed from the far corner to the near one, as the houses are painted in this order and the
    // nearer hide parts of the farther.
    for (const House& house : {House{-66, -64, 74, "#d7c4ee"}, House{6, -66, 52, "#f3d3b8"},
             House{-64, 6, 46, "#bfd6f2"}, House{8, 8, 34, "#f0c0c8"}}) {
        const Block b{house.x, house.y, 54, 54, house.height, colours::fromHex(house.colour)};
        s.block(b);
        // One floor to 15 units, cut down: 74 gives 4 and 34 gives 2.
        const int floors = int(house.height / 15);
        s.left(b, [&] { s.windows(5, 5, 44, house.height - 9, 4, floors, dice, 0.6); });
        s.right(b, [&] { s.windows(5, 5, 44, house.height - 9, 4, floors, dice, 0.5); });
    }
}

// What stands on the blocks that have no building of the game.
struct Plot {
    // The block's place in the grid; land moves the origin to its middle before it calls draw.
    int column, row;
    void (*draw)(Site& site, Dice& dice);
};
// Column and row must be both even or both odd, as in 3, 1 and 10, 2; otherwise the plot would
// land on a crossing. Rows ascend, so that nearer plots are painted over farther ones.
constexpr Plot plots[]{{3, 1, garden}, {11, 1, houses}, {0, 2, houses}, {10, 2, garden}, {1, 3, streetCourt},
    {5, 3, square}, {9, 3, streetCourt}, {11, 3, houses}, {0, 4, grove}, {2, 4, grove}, {4, 4, grove},
    {6, 4, grove}, {8, 4, grove}, {10, 4, grove}};

void streets(Canvas& canvas, const Wish& wish)
{
    const Colour road = colours::fromHex("#6a68a6"), grass = colours::fromHex("#3c8f7a");
    canvas.box(0, 0, wish.width, wish.height)
        .fill({{0, mix(road, sunset, 0.35)}, {1, darker(road, 0.25)}}, 0, coast, 0, wish.height);
    // Runs half a block past the right and lower borders, so that blocks cut by them are drawn
    // too. Starting at row % 2 and stepping by 2 yields just the pairs where a block exists.
    for (int row = 0; firstY + row * halfHigh < wish.height + halfHigh; ++row)
        for (int column = row % 2; firstX + column * halfWide < wish.width + halfWide; column += 2) {
            const Canvas::Keep place = canvas.keep();
            canvas.move(firstX + column * halfWide, firstY + row * halfHigh);
            // How far the lawn has turned from sunset to shade: 0 in the first row, 0.5 in row 2,
            // and 1 from row 4 on.
            const double low = std::clamp(row / 4.0, 0.0, 1.0);
            Site site(canvas);
            site.flat(0, 0, 0, [&] {
                canvas.box(-lawnReach - 4, -lawnReach - 4, 2 * lawnReach + 8, 2 * lawnReach + 8, 8)
                    .fill(mix(lighter(road, 0.5), sunset, 0.1));
                canvas.box(-lawnReach, -lawnReach, 2 * lawnReach, 2 * lawnReach, 6)
                    .fill(mix(mix(grass, sunset, 0.25), darker(grass, 0.25), low));
                // The marks in the middle of two of the four streets around; the neighbours draw the others.
                for (double way = -72; way < 72; way += 24) {
                    // The strip runs from -91.2 to -88.8, around the street's middle at -90. Six
                    // marks of 13 in steps of 24 leave the crossings free.
                    canvas.box(way + 5, -91.2, 13, 2.4).fill(colours::fromHex("#ffe9b8").alpha(0.85));
                    canvas.box(-91.2, way + 5, 2.4, 13).fill(colours::fromHex("#ffe9b8").alpha(0.85));
                }
            });
        }
}

// On a tongue of land behind the beach.
void downtown(Canvas& canvas, double left, double right, Dice& dice)
{
    const Colour shore = colours::fromHex("#4a4484");
    // The tongue of land comes first, as the houses stand on it; their feet at coast - 2 lie
    // within it.
    canvas.ellipse((left + right) / 2 + 60, coast + 14, (right - left) / 2 + 110, 34)
        .fill({{0, mix(shore, sunset, 0.25)}, {1, shore}}, 0, coast - 20, 0, coast + 14);
    skyline(canvas, {left, right, coast - 2, 30, 104, colours::fromHex("#4b3a8c"), 0.4}, dice);
}

void land(Canvas& canvas, const Wish& wish)
{
    Dice dice(8);
    const double w = wish.width, h = wish.height;
    // Before the clip, because the towers rise above the coast and would be cut off by it. The
    // land then covers the lower part of the tongue.
    downtown(canvas, w * 0.56, w, dice);
    {
        const Canvas::Keep whole = canvas.keep(); // what follows stays within the coast
        // Coast, right border, lower border and back: the closed shape is everything below the
        // shore line.
        coastline(canvas, w);
        cairo_line_to(canvas.pen(), w, h);
        cairo_line_to(canvas.pen(), 0, h);
        cairo_close_path(canvas.pen());
        canvas.clip();
        streets(canvas, wish);
        // The path is laid again for each stroke. The clip still holds and hides the seaward half,
        // so of 26 about 13 remain as beach, and of 4 about 2 as surf.
        coastline(canvas, w);
        canvas.stroke(colours::fromHex("#f0cfa0"), 26);
        coastline(canvas, w);
        canvas.stroke(white.alpha(0.7), 4);
    }
    // Lamplight is added to the streets before the plots are painted, so it lies on the ground and
    // not on trees or houses.
    for (int n = 0; n < 26; ++n)
        canvas.glow(
            dice.between(0, w), dice.between(coast + 20, h), 70, 30, lamp.alpha(0.18), 2, CAIRO_OPERATOR_ADD);
    // Outside the clip again, so that tall things may stand out over the shore.
    for (const Plot& plot : plots) {
        const Canvas::Keep place = canvas.keep();
        canvas.move(firstX + plot.column * halfWide, firstY + plot.row * halfHigh);
        Site site(canvas);
        plot.draw(site, dice);
    }
}

}

// The land is much taller than sky and sea, which are narrow strips; each painter still works from
// the size in the wish.
std::vector<Kind> kinds::town()
{
    return {{"town-sky", 1560, 176, sky}, {"town-land", 2100, 640, land}, {"town-sea", 1700, 130, sea}};
}
