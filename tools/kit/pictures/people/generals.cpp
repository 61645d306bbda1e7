// The generals of the Three Kingdoms and their soldiers: busts in armour, robes or furs.
#include <algorithm>

#include "garb.h"
#include "person.h"

using colours::black;
using colours::darker;
using colours::lighter;
using colours::mix;
using colours::white;
using garb::plate;

namespace {

// Paints a person from the chest up, shape over shape, so that whatever comes later covers what
// came before. The canvas is first scaled to the wish, then come the things behind the head, the
// clothes, the head and at last the fan. Robe and furs start with the neck, while armour hides
// that place under a scarf. All share one grid whose y = 80 lies on the picture's lower edge, so
// outlines that go down to 100 or 130 run off it.
void neck(Canvas& canvas, const Person& p)
{
    const double wide = p.woman ? 13 : 20;
    canvas.box(-wide, 30, wide * 2, 40)
        .fill({{0, darker(p.skin, 0.36)}, {1, darker(p.skin, 0.1)}}, 0, 40, 0, 70);
}

void armour(Canvas& canvas, const Person& p)
{
    const Colour steel = mix(darker(p.main, 0.25), colours::fromHex("#5a6384"), 0.45);
    // The cloak, the breast plate with its scales, the shoulders.
    canvas.path("M-96 100C-92 56-66 44-30 42H30C66 44 92 56 96 100Z").paint(style::solid(p.main, 1.4));
    canvas.path("M-56 100C-58 74-48 58-30 48H30C48 58 58 74 56 100Z").paint(plate(steel));
    // Scales are 11 wide and 11 apart, so a row has no gaps; odd rows shift by half a scale. Row 1
    // with n = -4 gives x = -38.5, y = 72. Straight sides of 5 and an arc of 5 make up the row
    // step of 10.
    for (int row = 0; row < 4; ++row)
        for (int n = -4; n <= 4; ++n) {
            const double x = n * 11 + (row % 2) * 5.5, y = 62 + row * 10;
            canvas.path("M" + std::to_string(x - 5.5) + " " + std::to_string(y) + "h11v5a5.5 5 0 0 1-11 0Z")
                .paint({.fill = gradient(lighter(steel, 0.35), darker(steel, 0.1)),
                    .line = style::ink(steel).alpha(0.8),
                    .lineWidth = 0.7});
        }
    canvas.circle(0, 76, 13).paint(plate(p.second));
    canvas.circle(0, 76, 6.5).paint(style::solid(p.main, 0.8));
    // After the scales, because the shoulders cover the ends of their rows.
    garb::onBothSides(canvas, [&] {
        canvas.path("M38 50C56 42 84 52 92 78L88 96C76 84 58 78 44 80 38 70 36 58 38 50Z")
            .paint(plate(steel));
        canvas.path("M38 50C56 42 84 52 92 78L89 84C78 62 56 54 39 58Z").paint(plate(p.second));
    });
    // The scarf hides where neck and armour meet.
    canvas.path("M-30 44C-18 60 18 60 30 44L36 54C22 74-22 74-36 54Z")
        .paint(style::solid(lighter(p.main, 0.1), 1.2));
}

// Its left side lies over the right one.
void robe(Canvas& canvas, const Person& p)
{
    neck(canvas, p);
    const double wide = p.woman ? 0.84 : 1;
    // Narrows all that follows: a woman's robe reaches 94 * 0.84 = 79 to each side. Nothing here
    // undoes it; general keeps the canvas state around the clothes, or the head would shrink too.
    canvas.scale(wide, 1);
    canvas.path("M-24 48C-44 58-80 58-90 84L-94 130H94L90 84C80 58 44 58 24 48L10 74-2 84Z")
        .paint(style::solid(p.main, 1.4));
    canvas.path("M-66 70C-70 84-72 92-72 104M66 70C70 84 72 92 72 104")
        .stroke(darker(p.main, 0.35).alpha(0.6), 2);
    // The outline is 15 wide and the cloth over it 12, which leaves a rim of 1.5 on each side.
    const auto band = [&](std::string_view path) {
        canvas.path(path).stroke(style::ink(p.second), 15, false);
        canvas.path(path).stroke(p.second, 12, false);
        canvas.path(path).stroke(lighter(p.second, 0.4).alpha(0.5), 2, false);
    };
    canvas.path("M-22 46L6 84 0 104H-30ZM22 46L-6 84-4 100H28Z").fill(white);
    band("M-28 46C-24 60-8 76 10 88");
    band("M28 46C24 64 0 86-34 108");
}

void furs(Canvas& canvas, const Person& p)
{
    neck(canvas, p);
    canvas.path("M-26 50C-44 58-80 58-90 84L-94 130H94L90 84C80 58 44 58 26 50L0 86Z")
        .paint(style::solid(p.main, 1.4));
    const Colour fur = colours::fromHex("#c98a4a");
    canvas
        .path("M-24 44L-44 48-52 58-68 56-74 68-90 70-88 84-98 92-84 98-74 90-62 98-54 86-40 92-32 80-18 "
              "88-8 80 0 92 8 80 18 88 32 80 40 92 54 86 62 98 74 90 84 98 98 92 88 84 90 70 74 68 68 56 52 "
              "58 44 48 24 44C18 62-18 62-24 44Z")
        .paint(style::solid(fur, 1.3));
    canvas
        .path("M-60 66L-66 78M-42 62L-46 76M-24 66L-26 76M24 66L26 76M42 62L46 76M60 66L66 78M-76 76L-82 "
              "86M76 76L82 86")
        .stroke(darker(fur, 0.5), 3.4);
    // The tips end at 61 + 16 = 77, just above the lower edge.
    for (const double x : {-16.0, -5.5, 5.5, 16.0})
        garb::tooth(canvas, x, 61, 16);
}

// Of white feathers, held before the chest.
void fan(Canvas& canvas)
{
    const Canvas::Keep state = canvas.keep();
    canvas.move(50, 112);
    canvas.turn(14);
    // From the outside in, so that the middle feather lies on top. Each turn is undone before the
    // next, or the angles would add up.
    for (const double angle : {-48.0, 48.0, -32.0, 32.0, -16.0, 16.0, 0.0}) {
        const Canvas::Keep feather = canvas.keep();
        canvas.turn(angle);
        canvas.path("M-3-12C-13-34-12-56 0-72 12-56 13-34 3-12Z")
            .paint({.fill = {{0, white}, {1, colours::fromHex("#c9d6ea")}},
                .line = colours::fromHex("#4a5a7a"),
                .lineWidth = 1.2});
        canvas.path("M0-14V-60").stroke(colours::fromHex("#9fb0cc"), 1.2);
    }
    canvas.ellipse(0, -14, 9, 8).paint(plate(style::colour("gold")));
}

void general(Canvas& canvas, const Wish& wish)
{
    const Person p = person(wish);
    // At zoom 1 the shorter side spans 190 units. A wish of 102 by 102 gives 0.537 and puts the
    // face's middle at 51, 59.
    const double size = std::min(wish.width, wish.height) / 190.0 * wish.number("zoom", 1);
    canvas.move(wish.width / 2, wish.height - 80 * size);
    canvas.scale(size, size);
    drawBehindHat(canvas, p);
    drawHairBehind(canvas, p);
    {
        const Canvas::Keep state = canvas.keep();
        const std::string garb = wish.text("garb", "armour");
        // Any word other than robe or furs ends in armour.
        garb == "robe" ? robe(canvas, p) : garb == "furs" ? furs(canvas, p) : armour(canvas, p);
    }
    drawHead(canvas, p);
    if (wish.value("fan").truth())
        fan(canvas);
}

}

std::vector<Kind> kinds::generals()
{
    return {{"general", 102, 102, general}};
}
