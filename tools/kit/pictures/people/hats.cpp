// What people of the Three Kingdoms wear on their heads: helmets, crowns, scholars' caps and ladies'
// hairdresses. The face's middle lies at 0, 0, its brows at -11 and the top of the skull at -53.
#include "garb.h"
#include "person.h"

using colours::black;
using colours::darker;
using colours::lighter;
using colours::mix;
using colours::white;
using garb::onBothSides;
using garb::plate;

namespace {

// Paints hats and hairdresses from fixed outlines in two passes. drawBehindHat lays down what
// hangs behind the person, such as ribbons and long feathers, and has to run before the clothes
// and the head; drawHat then paints the hat itself, chosen by the same field of the person. Within
// a hat later shapes cover earlier ones, so roots and loose ends come first, bands and jewels
// last. Hats that take `back` change for the view from behind, where ornaments of the brow are
// left out.
const Colour jade = colours::fromHex("#8fe0b4");

void helmet(Canvas& canvas, const Person& p, bool back)
{
    const Colour steel = mix(darker(p.main, 0.2), colours::fromHex("#5a6384"), 0.45);
    // The neck guard comes first, so that the cheek plates and the dome lie over its upper part.
    if (back)
        canvas.path("M-38-40H38L43 26C20 36-20 36-43 26Z").paint(plate(steel));
    onBothSides(canvas, [&] { canvas.path("M39-20L46 24C41 32 35 30 31 22L33-14Z").paint(plate(steel)); });
    canvas.path("M-39-18C-42-52-24-76 0-78 24-76 42-52 39-18L30-26C18-36-18-36-30-26Z").paint(plate(steel));
    canvas.path("M-38-30C-22-44 22-44 38-30L39-18C22-32-22-32-39-18Z").paint(plate(p.second));
    // The ridge ends at -92, which is 14 above the dome. tassel relies on this: its root and its
    // gold knob sit on that tip.
    canvas.path("M0-92L7-74 4-34 0-28-4-34-7-74Z").paint(plate(p.second));
}

// Has to follow helmet, since it is fixed to the ridge's tip. The hair blows to one side only and
// is therefore not mirrored.
void tassel(Canvas& canvas)
{
    const Colour red = style::colour("red");
    canvas
        .path("M-3-88C10-104 34-102 42-86 48-72 42-58 34-50 36-60 32-66 28-68 28-60 22-54 16-54 20-64 16-72 "
              "8-76 2-78-2-80-3-88Z")
        .paint(style::solid(red, 1.1));
    canvas.path("M6-88C18-94 30-88 34-72M8-82C16-84 22-78 23-68").stroke(lighter(red, 0.4).alpha(0.7), 1.3);
    // Last, because it covers both the tip of the ridge at -92 and the root of the hair at -88.
    canvas.circle(0, -90, 4.5).paint(plate(style::colour("gold")));
}

// Has to come before helmet, whose dome then hides the inner ends of the wings.
void wings(Canvas& canvas, const Person& p)
{
    onBothSides(canvas, [&] {
        canvas.path("M28-44C44-66 58-78 74-80 68-70 68-62 58-53 50-45 42-38 34-34Z").paint(plate(p.second));
        canvas.path("M38-44C48-56 58-66 66-72").stroke(darker(p.second, 0.4).alpha(0.6), 1.3);
    });
}

// A lion's mask over the brow, its mane around the face.
void lion(Canvas& canvas, const Person& p, bool back)
{
    const Colour mane = colours::fromHex("#f4f1ea"), gold = p.second;
    onBothSides(canvas, [&] {
        canvas.path("M33-40L46-34 42-24 51-14 43-6 50 6 42 12 46 24 36 24 31 10 33-16Z")
            .paint(style::solid(mane, 1));
    });
    // The lower edge starts at -20 on both sides and bends up to -30.5 in the middle, (2 * -20 + 6
    // * -34) / 8, which keeps the brows at -11 free.
    canvas.path("M-40-20C-44-54-26-82 0-84 26-82 44-54 40-20 24-34-24-34-40-20Z").paint(plate(gold));
    if (back)
        return;
    onBothSides(canvas, [&] {
        canvas.circle(29, -74, 9).paint(plate(gold));
        canvas.circle(29, -74, 4).fill(darker(gold, 0.5));
        canvas.path("M5-52C8-58 16-61 24-60 20-53 12-50 5-52Z").paint(style::solid(white, 0.7));
        canvas.circle(14, -55.5, 3).fill(black);
        canvas.path("M3-56C8-64 16-68 28-67").stroke(darker(gold, 0.6), 4);
        // Drawn once for each side, so there are two fangs, at -12.5 and 12.5. They are rooted on
        // the mask at -34 and hang over its edge down to -24.
        garb::tooth(canvas, 12.5, -34, 10);
    });
    canvas.path("M-7-48H7L3-41H-3Z").fill(darker(gold, 0.7));
    canvas.path("M-20-38C-10-33 10-33 20-38M0-41V-36").stroke(darker(gold, 0.65), 2.2);
}

// Around the topknot, held by a pin.
void crown(Canvas& canvas, const Person& p, bool back)
{
    const Colour& gold = p.second;
    // The pin goes first, so that the crown covers its middle and it seems to run through. The
    // lighter stroke leaves a dark rim of 1.2 on each side.
    canvas.path("M-30-66H30").stroke(style::ink(gold), 5);
    canvas.path("M-30-66H30").stroke(lighter(gold, 0.3), 2.6);
    onBothSides(canvas, [&] { canvas.circle(31, -66, 3.6).paint(plate(gold)); });
    canvas
        .path(
            "M-15-52C-18-62-21-70-24-79-15-77-9-82 0-94 9-82 15-77 24-79 21-70 18-62 15-52 6-55-6-55-15-52Z")
        .paint(plate(gold));
    if (!back)
        canvas.ellipse(0, -68, 4.6, 6).paint(style::solid(p.main, 0.8));
}

// Worn together with crown by the pheasant hat. The jewel's top at -47 stays below the foot of the
// crown, which starts at -52, so the two do not touch.
void browBand(Canvas& canvas, const Person& p, bool back)
{
    canvas.path("M-37-24C-20-38 20-38 37-24L37-33C20-46-20-46-37-33Z").paint(plate(p.second));
    if (!back)
        canvas.path("M0-47L7-38 0-27-7-38Z").paint(style::solid(p.main, 0.8));
}

// Of a pheasant: they rise from the crown and bow to the shoulders.
void longFeathers(Canvas& canvas)
{
    constexpr std::string_view quill = "M8-78C20-112 62-118 80-88 92-66 92-30 84 6";
    const Colour dark = colours::fromHex("#5a2412"), bright = colours::fromHex("#f0b050");
    onBothSides(canvas, [&] {
        // One path is stroked three times: a dark outline of 10, the bright feather of 7, and dark
        // bars of the same width across it.
        canvas.path(quill).stroke(style::ink(dark), 10);
        canvas.path(quill).stroke(bright, 7);
        // Bars of 3 with gaps of 6, measured along the quill in the canvas's own units.
        constexpr double bands[]{3, 6};
        cairo_set_dash(canvas.pen(), bands, 2, 0);
        canvas.path(quill).stroke(dark, 7, false);
        // No dashes at all means whole lines again in cairo. The dash belongs to the pen and not
        // to the path, so it would otherwise stay for the strokes that follow.
        cairo_set_dash(canvas.pen(), nullptr, 0, 0);
    });
}

void beads(Canvas& canvas, const Person& p, bool back)
{
    const Colour cap = colours::fromHex("#23222f");
    canvas.path("M-33-28L-29-74H29L33-28C16-40-16-40-33-28Z").paint(style::solid(cap, 1.3));
    canvas.path("M-34-26L-33-36C-14-48 14-48 33-36L34-26C16-38-16-38-34-26Z").paint(plate(p.second));
    canvas.path("M-42-92H42L52-78H-52Z").paint(style::solid(darker(p.main, 0.25), 1.3));
    // The rim's lower edge lies at -79 + 7 = -72, which is where the strings of beads begin.
    canvas.box(-53, -79, 106, 7, 2).paint(plate(p.second));
    if (back)
        return;
    onBothSides(canvas, [&] {
        // Three strings a side, six in all. The x needs no blank behind it in the path, because
        // the minus of -72 starts a new number.
        for (const double x : {16.0, 28.0, 40.0}) {
            canvas.path("M" + std::to_string(x) + "-72V-38").stroke(p.second, 1);
            // Beads at -66, -57, -48 and -39, by turns jade and red. The last one hides the end of
            // its string at -38.
            for (int n = 0; n < 4; ++n)
                canvas.circle(x, -66 + n * 9, 2.7)
                    .paint({.fill = gradient(n % 2 ? style::colour("red") : jade),
                        .line = black.alpha(0.6),
                        .lineWidth = 0.7});
        }
    });
}

// A soft cap with folds, as the great strategist wears it.
void scholar(Canvas& canvas, const Person& p)
{
    const Colour& cloth = p.main;
    canvas
        .path("M-36-24C-38-52-36-74-24-88-12-94-6-86 0-86 6-86 12-94 24-88 36-74 38-52 36-24 "
              "20-38-20-38-36-24Z")
        .paint(style::solid(cloth, 1.4));
    canvas
        .path("M-20-84C-24-68-25-54-24-40M-7-84C-9-70-9-56-8-42M7-84C9-70 9-56 8-42M20-84C24-68 25-54 24-40")
        .stroke(darker(cloth, 0.35).alpha(0.65), 1.8);
    // This band covers the lower ends of the folds and the edge of the cap. The cap's ribbons are
    // not drawn here but in drawBehindHat.
    canvas.path("M-36-23L-36-35C-18-50 18-50 36-35L36-23C20-38-20-38-36-23Z")
        .paint(style::solid(darker(p.second, 0.05), 1.1));
}

void official(Canvas& canvas, const Person& p)
{
    const Colour black_ = colours::fromHex("#2a2836");
    // The tall rear part and its stripes come before the low front part, which reaches up to -70
    // in the middle and so covers their lower ends at -60 and -62.
    canvas.path("M-20-60L-16-92C-6-96 6-96 16-92L20-60Z").paint(style::solid(black_, 1.2));
    canvas.path("M-7-92V-62M7-92V-62").stroke(p.second, 2);
    canvas.path("M-36-24C-38-44-34-58-27-64-10-72 10-72 27-64 34-58 38-44 36-24 20-38-20-38-36-24Z")
        .paint(style::solid(black_, 1.3));
    canvas.path("M-36-23L-36-32C-18-46 18-46 36-32L36-23C20-37-20-37-36-23Z").paint(plate(p.second));
    // Its lower edge at -43 meets the top of the band, which is at -42.5 in the middle.
    canvas.box(-7, -54, 14, 11, 3).paint(style::solid(p.main, 0.9));
}

void turban(Canvas& canvas, const Person& p, bool back)
{
    const Colour& cloth = p.main;
    canvas.path("M-39-20C-46-54-34-78-12-86-2-92 14-92 24-82 42-68 45-46 39-20 22-36-22-36-39-20Z")
        .paint(style::solid(cloth, 1.4));
    canvas.path("M-30-44C-22-62-8-74 12-82M-18-42C-10-58 6-70 26-74M2-42C10-54 22-60 36-60")
        .stroke(darker(cloth, 0.4).alpha(0.6), 2);
    // After the folds, whose lower ends it covers at the sides.
    canvas.path("M-39-20L-39-32C-20-48 20-48 39-32L39-20C22-36-22-36-39-20Z").paint(plate(p.second));
    if (back)
        return;
    canvas.circle(0, -42, 7.5).paint(plate(p.second));
    canvas.circle(0, -42, 3.6).paint(style::solid(style::colour("red"), 0.6));
}

void wrap(Canvas& canvas, const Person& p)
{
    const Colour& cloth = p.main;
    // The ends of the knot stick out on one side only. They come first, so that the cloth hides
    // where they are tied.
    canvas.path("M36-28L58-40 52-24 62-12 40-20Z").paint(style::solid(cloth, 1));
    canvas.path("M-37-20C-40-52-22-68 0-68 22-68 40-52 37-20 22-36-22-36-37-20Z")
        .paint(style::solid(cloth, 1.3));
    canvas.path("M-37-22C-20-38 20-38 37-22L37-32C20-48-20-48-37-32Z")
        .paint(style::solid(lighter(cloth, 0.25), 1.1));
}

// Its quill at x, y; `lean` turns it to the right.
void feather(Canvas& canvas, double x, double y, double lean, const Colour& colour)
{
    const Canvas::Keep state = canvas.keep();
    // Move first, then turn: the feather swings around its foot at x, y. The other way round the
    // foot itself would wander off.
    canvas.move(x, y);
    canvas.turn(lean);
    canvas.path("M-4 0C-12-26-11-48 0-66 11-48 12-26 4 0Z").paint(style::solid(colour, 1));
    canvas.path("M0-4V-54").stroke(darker(colour, 0.45).alpha(0.7), 1.4);
}

// Leather with an animal's teeth, as in the wild south.
void toothedBand(Canvas& canvas, bool back)
{
    canvas.path("M-38-20C-20-35 20-35 38-20L37-33C20-47-20-47-37-33Z")
        .paint(style::solid(colours::fromHex("#7a4a26"), 1.1));
    // The teeth start on the leather at -40 and end at -25, below its edge but clear of the brows.
    if (!back)
        for (const double x : {-19.0, -6.0, 6.0, 19.0})
            garb::tooth(canvas, x, -40, 15);
}

void feathers(Canvas& canvas, const Person& p, bool back)
{
    // The side only changes the sign of the lean. Outer feathers come before inner ones, and the
    // upright one follows last and reaches -34 - 66 = -100. All feet meet at 0, -34, where the
    // band then covers them.
    for (const double side : {-1.0, 1.0}) {
        feather(canvas, 0, -34, side * 52, darker(p.main, 0.25));
        feather(canvas, 0, -34, side * 28, p.main);
    }
    feather(canvas, 0, -34, 0, p.second);
    toothedBand(canvas, back);
}

void horns(Canvas& canvas, bool back)
{
    const Colour horn = colours::fromHex("#d9c9a0");
    // The roots lie where toothedBand passes, so the band has to be drawn after the horns.
    onBothSides(canvas, [&] {
        canvas.path("M24-48C40-46 58-56 62-96 74-78 74-48 56-34 46-26 34-28 28-32Z")
            .paint(style::solid(horn, 1.2));
        canvas.path("M36-47L40-32M47-51L54-38M55-59L66-50").stroke(darker(horn, 0.45).alpha(0.7), 2);
    });
    toothedBand(canvas, back);
}

void blossom(Canvas& canvas, double x, double y, double size, const Colour& colour)
{
    // All parts grow with size: 10 gives 6.2 for the notches between the petals and 2.8 for the
    // heart.
    canvas.star(x, y, size, size * 0.62, 5).paint(style::solid(colour, 0.7));
    canvas.circle(x, y, size * 0.28).fill(style::colour("gold"));
}

// A pin with drops that swing at each step.
void dangling(Canvas& canvas, double x, double y, const Colour& metal)
{
    canvas.circle(x, y, 3.6).paint(plate(metal));
    // Drops hang 7, 14 and 21 below the pin's head; the last is red, the others jade.
    for (int n = 1; n <= 3; ++n)
        canvas.circle(x, y + n * 7, 2.3)
            .paint({.fill = gradient(n == 3 ? style::colour("red") : jade),
                .line = black.alpha(0.6),
                .lineWidth = 0.7});
}

void loops(Canvas& canvas, const Person& p)
{
    const Colour& hair = p.hairColour;
    onBothSides(canvas, [&] {
        // Dark hair of 13 under the real colour of 10 leaves a rim of 1.5. The first entry has to
        // spell out std::pair, since the type of the list is taken from it.
        for (const auto& [colour, width] : {std::pair{colours::fromHex("#0d0a18"), 13.0}, {hair, 10.0}})
            canvas.path("M12-54C6-84 26-100 38-88 48-76 38-56 20-52").stroke(colour, width);
        canvas.path("M14-66C14-82 26-92 35-85").stroke(lighter(hair, 0.4).alpha(0.6), 1.6);
        canvas.path("M12-60L24-52 20-44 9-52Z").paint(style::solid(p.main, 0.8));
    });
    // Once and after both sides, so that it sits in the middle over the feet of the loops.
    blossom(canvas, 0, -56, 9, p.second);
}

void cloud(Canvas& canvas, const Person& p, bool back)
{
    canvas.path("M-22-48C-38-62-30-84-14-82-12-98 14-98 16-82 32-84 38-62 22-48 8-56-8-56-22-48Z")
        .paint(hairLook(p.hairColour));
    canvas.path("M-16-58C-20-68-14-76-6-76M2-60C0-74 6-84 14-80M12-56C22-58 26-66 24-74")
        .stroke(lighter(p.hairColour, 0.4).alpha(0.6), 1.5);
    if (back)
        return;
    const Colour gold = style::colour("gold");
    canvas.path("M-18-50C-10-60-6-62 0-70 6-62 10-60 18-50 8-55-8-55-18-50Z").paint(plate(gold));
    canvas.circle(0, -57, 3.6).paint(style::solid(style::colour("red"), 0.6));
    // Blossom and pin are not mirrored: one sits on the left, the other on the right.
    blossom(canvas, -27, -62, 10, p.main);
    dangling(canvas, 33, -58, gold);
}

void knot(Canvas& canvas, const Person& p)
{
    canvas.path("M-12-54C-8-80 18-94 36-82 48-72 42-52 26-46 12-50 0-54-12-54Z")
        .paint(hairLook(p.hairColour));
    canvas.path("M0-58C4-74 18-82 30-76M12-54C16-66 26-70 34-66")
        .stroke(lighter(p.hairColour, 0.4).alpha(0.6), 1.5);
    const Colour gold = style::colour("gold");
    canvas.path("M-14-66L46-58").stroke(style::ink(gold), 4.6);
    canvas.path("M-14-66L46-58").stroke(gold, 2.4);
    // Fixed to the right end of the pin at 46, -58, so it has to move along if the pin does.
    dangling(canvas, 47, -57, gold);
    blossom(canvas, -16, -57, 9.5, p.main);
    blossom(canvas, -29, -46, 7, p.second);
}

}

void drawBehindHat(Canvas& canvas, const Person& p)
{
    // Takes the outline of the right ribbon only; the left one is its mirror image.
    const auto ribbons = [&](std::string_view right, const Colour& colour) {
        onBothSides(canvas, [&] { canvas.path(right).paint(style::solid(colour, 1.1)); });
    };
    // Hats not named here have nothing behind them. For the scholar the main colour is used,
    // darkened, if it is the darker of the two; otherwise, also when both are equally light, the
    // second colour stays as it is.
    if (p.hat == Hat::turban)
        ribbons("M26-40C44-30 48 0 46 30 46 46 50 58 56 66L34 70C30 40 28 0 26-40Z", darker(p.main, 0.22));
    else if (p.hat == Hat::scholar) // of the darker cloth, so that nobody takes them for white hair
        ribbons("M28-34C42-26 44 4 42 30L46 60 32 62C30 30 29 0 28-34Z",
            colours::lightness(p.main) < colours::lightness(p.second) ? darker(p.main, 0.25) : p.second);
    else if (p.hat == Hat::pheasant)
        longFeathers(canvas);
    else if (p.hat == Hat::quills) {
        // Both quills stand on the left, away from the knot of the cloth. Their feet lie inside
        // the outline that wrap paints later.
        feather(canvas, -28, -34, -40, darker(p.main, 0.2));
        feather(canvas, -23, -38, -18, p.second);
    }
}

void drawHat(Canvas& canvas, const Person& p, bool back)
{
    // Each hat has its own case and there is no default, so a new hat without a case would simply
    // not be drawn.
    switch (p.hat) {
    case Hat::none:
        return;
    case Hat::helmet:
        return helmet(canvas, p, back);
    case Hat::plume:
        helmet(canvas, p, back);
        return tassel(canvas);
    case Hat::wings:
        wings(canvas, p);
        return helmet(canvas, p, back);
    case Hat::lion:
        return lion(canvas, p, back);
    case Hat::crown:
        return crown(canvas, p, back);
    case Hat::pheasant:
        browBand(canvas, p, back);
        return crown(canvas, p, back);
    case Hat::beads:
        return beads(canvas, p, back);
    case Hat::scholar:
        return scholar(canvas, p);
    case Hat::official:
        return official(canvas, p);
    case Hat::turban:
        return turban(canvas, p, back);
    // Both wear the same cloth; the feathers that set quills apart come from drawBehindHat.
    case Hat::wrap:
    case Hat::quills:
        return wrap(canvas, p);
    case Hat::horns:
        return horns(canvas, back);
    case Hat::feathers:
        return feathers(canvas, p, back);
    case Hat::loops:
        return loops(canvas, p);
    case Hat::cloud:
        return cloud(canvas, p, back);
    case Hat::knot:
        return knot(canvas, p);
    }
}
