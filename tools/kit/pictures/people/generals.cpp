// The generals of the Three Kingdoms and their soldiers: ancient armour around the same faces.
#include <algorithm>
#include <array>

#include "person.h"

using colours::black;
using colours::darker;
using colours::lighter;
using colours::mix;
using colours::white;

namespace {

enum class Hat { helmet, plume, crown, scholar, wrap, wings };

struct General {
    Person face;
    Hat hat = Hat::helmet;
    Colour armour, cloth, metal;
    bool longBeard = false;
};

General generalOf(const Wish& wish)
{
    Dice dice(static_cast<std::uint64_t>(wish.number("seed", 1)) * 104729 + 5);
    constexpr std::array cloths{
        "#c8322c", "#2f62c4", "#2f9a5a", "#7a3fb8", "#d98a1e", "#1f8f96", "#3a4168", "#b8386e"};
    constexpr std::array metals{"#e0b04a", "#b9c4da", "#c98a50"};
    General g;
    g.face = person(wish);
    g.face.skin = colours::fromHex(dice.chance(0.12) ? "#c0583e" : dice.chance(0.3) ? "#d9a070" : "#efc096");
    g.face.hairColour = colours::fromHex(dice.chance(0.16) ? "#d8dbe6"
            : dice.chance(0.3)                             ? "#3a2a24"
                                                           : "#191519");
    g.face.eyes = colours::fromHex("#2c1a12");
    g.face.hair = Hair::bun;
    g.face.headband = false;
    g.hat = static_cast<Hat>(dice.pick(6));
    g.longBeard = dice.chance(0.42);
    g.face.beard = g.longBeard ? Beard::full
        : dice.chance(0.5)     ? Beard::goatee
        : dice.chance(0.4)     ? Beard::moustache
                               : Beard::none;
    g.face.mood = dice.chance(0.55) ? Mood::fierce : dice.chance(0.5) ? Mood::calm : Mood::smirk;
    g.cloth = wish.has("colour") ? wish.colour("colour", "red")
                                 : colours::fromHex(cloths[dice.pick(cloths.size())]);
    g.metal = colours::fromHex(metals[dice.pick(metals.size())]);
    g.armour = mix(darker(g.cloth, 0.25), colours::fromHex("#5a6384"), 0.45);
    return g;
}

Look plate(const Colour& colour)
{
    Look look = style::metal(colour, 1.1);
    look.line = style::ink(colour);
    look.lineWidth = 1.6;
    return look;
}

void armour(Canvas& canvas, const General& g)
{
    // The cloak, the breast plate with its scales, the shoulders.
    canvas.path("M-96 100C-92 56-66 44-30 42H30C66 44 92 56 96 100Z").paint(style::solid(g.cloth, 1.4));
    canvas.path("M-56 100C-58 74-48 58-30 48H30C48 58 58 74 56 100Z").paint(plate(g.armour));
    for (int row = 0; row < 4; ++row)
        for (int n = -4; n <= 4; ++n) {
            const double x = n * 11 + (row % 2) * 5.5, y = 62 + row * 10;
            canvas.path("M" + std::to_string(x - 5.5) + " " + std::to_string(y) + "h11v5a5.5 5 0 0 1-11 0Z")
                .paint({.fill = gradient(lighter(g.armour, 0.35), darker(g.armour, 0.1)),
                    .line = style::ink(g.armour).alpha(0.8),
                    .lineWidth = 0.7});
        }
    canvas.circle(0, 76, 13).paint(plate(g.metal));
    canvas.circle(0, 76, 6.5).paint(style::solid(g.cloth, 0.8));
    for (const double side : {-1.0, 1.0}) {
        const Canvas::Keep state = canvas.keep();
        canvas.scale(side, 1);
        canvas.path("M38 50C56 42 84 52 92 78L88 96C76 84 58 78 44 80 38 70 36 58 38 50Z")
            .paint(plate(g.armour));
        canvas.path("M38 50C56 42 84 52 92 78L89 84C78 62 56 54 39 58Z").paint(plate(g.metal));
    }
    // The scarf hides where neck and armour meet.
    canvas.path("M-30 44C-18 60 18 60 30 44L36 54C22 74-22 74-36 54Z")
        .paint(style::solid(lighter(g.cloth, 0.1), 1.2));
}

void beardBelow(Canvas& canvas, const Colour& colour)
{
    canvas
        .path("M-26 30C-26 52-18 66-10 80-6 88-2 94 0 98 2 94 6 88 10 80 18 66 26 52 26 30 16 44 8 46 0 46-8 "
              "46-16 44-26 30Z")
        .paint({.fill = gradient(colour, lighter(colour, 0.12)),
            .line = style::ink(colour),
            .lineWidth = 1.4,
            .below = {{black.alpha(0.35), 0, 2, 3}}});
    canvas.path("M-12 50C-10 64-6 76-2 88M0 50V90M12 50C10 64 6 76 2 88")
        .stroke(lighter(colour, 0.35).alpha(0.6), 1.4);
}

void hat(Canvas& canvas, const General& g)
{
    const Colour red = g.cloth;
    switch (g.hat) {
    case Hat::plume:
        canvas.path("M-4-84C-26-112 6-128 34-112 18-110 20-98 34-92 16-94 8-88 4-78Z")
            .paint(style::solid(red, 1.2));
        [[fallthrough]];
    case Hat::helmet:
        canvas.path("M-39-18C-42-52-24-76 0-78 24-76 42-52 39-18L30-26C18-36-18-36-30-26Z")
            .paint(plate(g.armour));
        canvas.path("M-38-30C-22-44 22-44 38-30L39-18C22-32-22-32-39-18Z").paint(plate(g.metal));
        canvas.path("M-39-20L-46 26C-40 34-34 30-31 22L-33-14ZM39-20L46 26C40 34 34 30 31 22L33-14Z")
            .paint(plate(g.armour));
        canvas.path("M0-92L7-74 4-34 0-28-4-34-7-74Z").paint(plate(g.metal));
        break;
    case Hat::crown:
        canvas.path("M-24-52L-28-82-12-70 0-90 12-70 28-82 24-52C10-58-10-58-24-52Z").paint(plate(g.metal));
        canvas.circle(0, -66, 5).paint(style::solid(red, 0.8));
        break;
    case Hat::scholar:
        canvas.path("M-33-34L-27-84Q0-94 27-84L33-34C16-44-16-44-33-34Z")
            .paint(style::solid(darker(red, 0.3), 1.3));
        canvas.path("M-33-34L-31-46C-14-55 14-55 31-46L33-34C16-44-16-44-33-34Z").paint(plate(g.metal));
        break;
    case Hat::wrap:
        canvas.path("M-37-20C-40-52-22-68 0-68 22-68 40-52 37-20 22-36-22-36-37-20Z")
            .paint(style::solid(red, 1.3));
        canvas.path("M-37-22C-20-38 20-38 37-22L37-32C20-48-20-48-37-32Z")
            .paint(style::solid(lighter(red, 0.25), 1.1));
        canvas.path("M36-28L58-40 52-24 62-12 40-20Z").paint(style::solid(red, 1));
        break;
    case Hat::wings:
        for (const double side : {-1.0, 1.0}) {
            const Canvas::Keep state = canvas.keep();
            canvas.scale(side, 1);
            canvas.path("M28-44C44-70 60-84 74-86 68-74 68-66 58-56 50-46 42-38 34-34Z")
                .paint(plate(g.metal));
        }
        canvas.path("M-38-22C-40-54-22-72 0-73 22-72 40-54 38-22 22-36-22-36-38-22Z").paint(plate(g.armour));
        canvas.circle(0, -50, 8).paint(style::solid(red, 1));
        break;
    }
}

void general(Canvas& canvas, const Wish& wish)
{
    const General g = generalOf(wish);
    const double size = std::min(wish.width, wish.height) / 190.0 * wish.number("zoom", 1);
    canvas.move(wish.width / 2, wish.height - 80 * size);
    canvas.scale(size, size);
    armour(canvas, g);
    if (g.hat == Hat::crown || g.hat == Hat::scholar || g.hat == Hat::wrap)
        drawWholeHead(canvas, g.face);
    else
        drawHead(canvas, g.face);
    if (g.longBeard)
        beardBelow(canvas, g.face.hairColour);
    hat(canvas, g);
}

}

std::vector<Kind> kinds::generals()
{
    return {{"general", 102, 102, general}};
}
