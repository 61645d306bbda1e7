// Maps: the old empire of the Three-Kingdoms campaign, and the league's land.
#include <algorithm>
#include <array>
#include <cmath>

#include "icons.h"
#include "scenery.h"

using colours::black;
using colours::darker;
using colours::lighter;
using colours::mix;
using colours::white;

namespace {

// A place on the map. The mountains and forests take it as the middle of their foot and grow
// upwards from there.
struct Point {
    double x, y;
};

// Paints three polygons over one another: the whole outline, the shaded right face and the snow
// cap. All three start from the same peak, so a change to the lean or height has to reach each of
// them.
void mountain(Canvas& canvas, Point at, double size, const Colour& colour, Dice& dice)
{
    const double lean = dice.between(-0.12, 0.12) * size;
    canvas.polygon({at.x - size * 0.62, at.y, at.x + lean, at.y - size, at.x + size * 0.62, at.y})
        .paint({.fill = {{0, lighter(colour, 0.4)}, {1, colour}},
            .line = style::ink(colour).alpha(0.75),
            .lineWidth = 1.4,
            .below = {{black.alpha(0.2), 2, 2, 3}}});
    // The inner corner at half the height bends this face's edge, so that it reads as a ridge and
    // not as a straight cut.
    canvas
        .polygon({at.x + lean, at.y - size, at.x + size * 0.62, at.y, at.x + size * 0.08, at.y,
            at.x + lean + size * 0.1, at.y - size * 0.5})
        .fill(darker(colour, 0.3).alpha(0.65));
    canvas
        .polygon({at.x + lean, at.y - size, at.x + lean + size * 0.2, at.y - size * 0.64, at.x + lean,
            at.y - size * 0.56, at.x + lean - size * 0.2, at.y - size * 0.66})
        .fill(white.alpha(0.85));
}

// Seven firs whose feet step down by 3.4, the last standing 20.4 below the first. Each is painted
// after those behind it and so overlaps them.
void forest(Canvas& canvas, Point at, Dice& dice)
{
    const Colour leaf = colours::fromHex("#4f8a52");
    for (int n = 0; n < 7; ++n) {
        const double x = at.x + dice.between(-26, 26), y = at.y + n * 3.4;
        canvas.polygon({x - 7, y, x, y - 18, x + 7, y})
            .paint({.fill = gradient(lighter(leaf, 0.2), darker(leaf, 0.15)),
                .line = style::ink(leaf).alpha(0.7),
                .lineWidth = 1});
    }
}

// A stream that winds from one border to the other; its bends follow from the phase.
void river(Canvas& canvas, double from, double to, double phase, double width)
{
    const double w = canvas.width();
    // Lays the path anew for every stroke, since a stroke uses it up.
    const auto course = [&] {
        // Begins and ends 20 beyond the borders, so that the ends of the strokes stay out of
        // sight.
        for (double x = -20; x <= w + 20; x += 12) {
            // The straight line between the two heights, bent by a slow and a quick wave that
            // together shift it by at most 58 + 17 = 75.
            const double at = x / w,
                         y = from + (to - from) * at + std::sin(at * 9 + phase) * 58
                + std::sin(at * 23 + phase * 2) * 17;
            // Holds for the first step alone: x is -20 there and already -8 at the next, so the
            // path has one start and the rest are lines.
            x < 0 && x < -10 ? cairo_move_to(canvas.pen(), x, y) : cairo_line_to(canvas.pen(), x, y);
        }
    };
    // Bank, water and a bright middle, from broad to narrow. For a width of 20 the strokes are 29,
    // 20 and 9 wide, so each leaves the edge of the one before it visible.
    for (const auto& [extra, colour] : {std::pair{9.0, colours::fromHex("#8a6f45").alpha(0.5)},
             {0.0, colours::fromHex("#3f86b8")}, {-width * 0.55, colours::fromHex("#8fd0ea").alpha(0.65)}}) {
        course();
        canvas.stroke(colour, width + extra);
    }
}

// Trodden paths between the places that stand on the map.
void roads(Canvas& canvas, const std::string& course)
{
    // The broad stroke comes first and leaves a dark border of 2.5 on both sides of the one that
    // is 8 wide. The thin one marks the middle.
    for (const auto& [colour, width] : {std::pair{colours::fromHex("#6b4a26").alpha(0.55), 13.0},
             {colours::fromHex("#ead7a0"), 8.0}, {colours::fromHex("#c9a968").alpha(0.8), 2.0}})
        canvas.path(course).stroke(colour, width);
}

// Paints from the ground up: wash, blots, rivers, woods and mountains, roads, names, and the dark
// border last. One Dice runs through it all, so an additional draw in an early step changes what
// the later ones get.
void oldMap(Canvas& canvas, const Wish& wish)
{
    Dice dice(static_cast<std::uint64_t>(wish.number("seed", 13)));
    const double w = wish.width, h = wish.height;
    canvas.wash({{0, colours::fromHex("#cdbb80")}, {0.5, colours::fromHex("#b7b574")},
                    {1, colours::fromHex("#8fae74")}},
        60);
    for (int n = 0; n < 90; ++n) {
        constexpr std::array tints{"#e2cf94", "#9fb56c", "#c9a66a", "#7fa36a"};
        canvas.glow(dice.between(0, w), dice.between(0, h), dice.between(60, 210), dice.between(40, 130),
            colours::fromHex(tints[dice.pick(tints.size())]).alpha(0.3), 2);
    }
    river(canvas, h * 0.24, h * 0.3, 0.6, 20);
    river(canvas, h * 0.66, h * 0.6, 2.4, 26);
    // Gathered before anything is painted, because the groups overlap and must be put in order as
    // a whole.
    std::vector<std::pair<Point, int>> things;
    // The number of groups follows the area: 1600 by 1200 gives 1920000 / 42000, cut down to 45.
    for (int range = 0; range < static_cast<int>(w * h / 42000); ++range) {
        const Point heart{dice.between(0, w), dice.between(0, h)};
        const int kind = dice.pick(3);
        // Kind 0 is woodland with three forests to a group; other kinds are seven mountains, and
        // the kind then chooses their colour.
        for (int n = 0; n < (kind == 0 ? 3 : 7); ++n)
            things.push_back({{heart.x + dice.between(-90, 90), heart.y + dice.between(-34, 34)}, kind});
    }
    // From top to bottom, so that whatever stands lower on the map covers what lies behind it.
    std::ranges::sort(things, {}, [](const auto& thing) { return thing.first.y; });
    for (const auto& [at, kind] : things)
        kind == 0 ? forest(canvas, at, dice)
                  : mountain(canvas, at, dice.between(26, 58),
                      colours::fromHex(kind == 1 ? "#9a8a68" : "#7d9468"), dice);
    // The course is taken in the picture's own units and is not scaled, so it has to be written
    // for the size that is asked for.
    if (wish.has("roads"))
        roads(canvas, wish.text("roads"));
    // The places are shares of width and height, so the names keep their spot at any size.
    struct Realm {
        std::string_view name;
        double x, y;
        std::string_view colour;
    };
    for (const Realm& realm : std::initializer_list<Realm>{
             {"魏", 0.56, 0.16, "#2c4f9a"}, {"蜀", 0.22, 0.6, "#2f7a44"}, {"吴", 0.76, 0.78, "#a83228"}})
        canvas.text(realm.name, realm.x * w, realm.y * h, {.size = std::min(w, h) * 0.17})
            .fill(colours::fromHex(realm.colour).alpha(0.3));
    scenery::vignette(canvas, colours::fromHex("#5a3d1e"), 0.75, std::min(w, h) * 0.16);
}

void cloud(Canvas& canvas, const Wish& wish)
{
    Dice dice(static_cast<std::uint64_t>(wish.number("seed", 1)));
    const double w = wish.width, h = wish.height;
    // The base and the seven puffs go into one path that is painted once. Painted singly, each
    // would show its own shadow and rim inside the cloud.
    canvas.ellipse(w / 2, h * 0.62, w * 0.36, h * 0.2);
    // The puffs run from 0.22 to 0.778 of the width and rise as an arch: for n = 3 the sine is
    // almost 1, which lifts the middle one to about 0.4 of the height.
    for (int n = 0; n < 7; ++n)
        canvas.ellipse(w * (0.22 + n * 0.093),
            h * (0.56 - std::sin(n * 0.52) * 0.16 + dice.between(-0.04, 0.04)), w * dice.between(0.09, 0.14),
            h * dice.between(0.14, 0.22));
    canvas.paint({.fill = {{0, white}, {1, colours::fromHex("#c3d3ee")}},
        .below = {{colours::fromHex("#3a4a78").alpha(0.35), 0, 5, 12}, {white.alpha(0.8), 0, 0, 12}},
        .inside = {{colours::fromHex("#8fa4d0").alpha(0.7), 0, -6, 12}, {white, 0, 3, 4}}});
}

// What stands on the campaign's map: a walled city, or a palisade with a tower.
void city(Canvas& canvas, const Wish& wish)
{
    // From here on the shorter side measures 100 units, with the origin at the middle of the foot
    // and negative y upwards. At 90 by 90 the roof's top, 84 units up, ends 77.4 - 75.6 = 1.8
    // below the upper border.
    const double size = std::min(wish.width, wish.height) / 100;
    canvas.move(wish.width / 2, wish.height * 0.86);
    canvas.scale(size, size);
    // Any other text, or none, gives the walled city.
    const bool fort = wish.text("city") == "fort";
    const Colour banner = wish.colour("colour", "red"), wall = colours::fromHex(fort ? "#a8744a" : "#c9c0ae"),
                 roof = fort ? colours::fromHex("#7a4f34") : banner;
    canvas.ellipse(0, 0, 46, 12).fill(black.alpha(0.35));
    Look stone = style::solid(wall, 1.1);
    const Look tiles = style::solid(roof, 1.1);
    canvas.path("M-42 2V-26H-36V-31H-28V-26H-20V-31H-12V-26H12V-31H20V-26H28V-31H36V-26H42V2Z").paint(stone);
    canvas.path("M-9 2V-10A9 9 0 0 1 9-10V2Z").fill(colours::fromHex("#3a2418"));
    canvas.box(-20, -46, 40, 20, 1).paint(stone);
    canvas.path("M-36-44C-24-46-18-54-14-60H14C18-54 24-46 36-44 28-41-28-41-36-44Z").paint(tiles);
    // The second storey belongs to the city; a fort ends with the roof below.
    if (!fort) {
        canvas.box(-11, -70, 22, 11, 1).paint(stone);
        canvas.path("M-24-68C-16-70-10-76-4-84H4C10-76 16-70 24-68 18-65-18-65-24-68Z").paint(tiles);
    }
    // The flag takes the wished colour in both forms, which matters for a fort, as its roof is
    // brown whatever the wish.
    canvas.path("M31-26V-62").stroke(colours::fromHex("#4a3424"), 2.4);
    canvas.path("M31-62L52-57 31-48Z").paint(style::solid(banner, 0.9));
}

// A country of five regions that no atlas knows. "region" 1 to 5 draws one of them alone, in place.
void leagueMap(Canvas& canvas, const Wish& wish)
{
    // Neighbours repeat the corners they share: 520 170 stands in the second, third and fifth
    // outline. Move such a corner in all of them, or a gap or an overlap appears.
    constexpr std::array regions{"M60 150C90 90 170 60 250 84L286 70 300 190 262 262 150 280 92 240Z",
        "M286 70C360 40 430 66 486 58L520 170 470 230 300 190Z",
        "M486 58C560 40 650 50 720 96L744 190 660 250 520 170Z",
        "M92 240L150 280 262 262 300 190 470 230 440 350 330 420 210 380 120 330Z",
        "M470 230L520 170 660 250 744 190 760 270 690 360 590 400 520 450 440 350Z"};
    constexpr std::array tints{"blue", "violet", "green", "orange", "red"};
    const int only = static_cast<int>(wish.number("region"));
    // Width and height are scaled apart, so other proportions stretch the country to fill the
    // picture.
    canvas.scale(wish.width / 820, wish.height / 500);
    // The glow has its own pass beneath all regions; painted along with them, it would spill onto
    // neighbours that are already there.
    if (only == 0)
        for (const auto& region : regions)
            canvas.path(region).paint({.line = colours::fromHex("#bfe6ff").alpha(0.35),
                .lineWidth = 12,
                .below = {{colours::fromHex("#5fc0ff").alpha(0.6), 0, 0, 26}}});
    // The wish counts from 1 and the arrays from 0: region 3 draws regions[2] with the green tint.
    // A number outside 0 to 5 draws nothing.
    for (int n = 0; n < 5; ++n) {
        if (only != 0 && only != n + 1)
            continue;
        const Colour colour = wish.has("colour") ? wish.colour("colour", "blue")
                                                 : mix(style::colour(tints[n]), style::colour("panel"), 0.25);
        canvas.path(regions[n])
            .paint({.fill = gradient(lighter(colour, 0.22), darker(colour, 0.15)),
                .line = style::ink(colour),
                .lineWidth = 2,
                .inside
                = {{darker(colour, 0.45).alpha(0.7), 0, -6, 8}, {lighter(colour, 0.6).alpha(0.8), 0, 3, 2}}});
    }
}

}

// Name, width, height and painter of each picture. The size of the league's map equals the measure
// of its outlines, so there they are drawn one to one.
std::vector<Kind> kinds::maps()
{
    return {{"old-map", 1600, 1200, oldMap}, {"cloud", 220, 130, cloud}, {"city", 90, 90, city},
        {"league-map", 820, 500, leagueMap}};
}
