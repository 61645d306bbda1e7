// Heads and busts of players.
#include <algorithm>
#include <array>
#include <cmath>
#include <string_view>

#include "person.h"

using colours::black;
using colours::darker;
using colours::lighter;
using colours::mix;
using colours::white;

namespace {

// The rim light shared by skin, hair, loose beards, headband and sleeves; changing it here keeps
// them all lit alike.
const Colour coolLight = colours::fromHex("#9fd0ff");

// Soft volume: light from the upper left, shade on the right, and the arena's blue on the far edge.
Look body(const Colour& colour, double unit = 1)
{
    // `unit` scales the outline and the inner shadows together, so that small parts don't drown in
    // them: an ear at 0.7 gets a line of 1.05 instead of 1.5, and its dark inner shadow is moved
    // by 6.3 instead of 9.
    return {.fill = {{0, lighter(colour, 0.1)}, {1, darker(colour, 0.07)}},
        .line = mix(darker(colour, 0.62), colours::fromHex("#120d24"), 0.4),
        .lineWidth = 1.5 * unit,
        .inside = {{darker(colour, 0.3).alpha(0.75), -9 * unit, -3 * unit, 12 * unit},
            {lighter(colour, 0.35).alpha(0.55), 5 * unit, 4 * unit, 8 * unit},
            {coolLight.alpha(0.6), -1.8 * unit, 0.4 * unit, 1.6 * unit}}};
}

// Half widths of the face at its heights.
struct Skull {
    // `low` is no width but the height at which the chin ends, measured downwards from the middle
    // of the face.
    double temple, cheek, jaw, chin, low;
};

Skull skullOf(const Person& p)
{
    if (p.woman)
        return {32.6, 33.4, 23.5 + p.jaw, 8.5, 47.5};
    return {33.8, 35.8 + p.jaw * 0.8, 28.2 + p.jaw * 2.2, 11.5 + p.chin * 1.8, 53.5 + p.chin * 2};
}

// Only lays the path; the caller paints it or clips with it, and has to lay it again for a second
// use. It runs from the crown down the right side and up the left one. The left half repeats the
// points of the right with negated x in reverse order, so a change to one half needs the same
// change in the other, or the face goes lopsided.
void facePath(Canvas& canvas, const Person& p)
{
    const Skull s = skullOf(p);
    cairo_t* pen = canvas.pen();
    cairo_move_to(pen, 0, -53);
    cairo_curve_to(pen, 22, -53, s.temple + 1, -40, s.temple + 1, -14);
    cairo_curve_to(pen, s.cheek + 0.5, -4, s.cheek - 0.5, 8, s.jaw + 2, 24);
    cairo_curve_to(pen, s.jaw + 0.5, 31, s.jaw - 3, 34, s.chin + 7, s.low - 5);
    cairo_curve_to(pen, s.chin + 3, s.low - 1.5, s.chin * 0.6, s.low + 0.5, 0, s.low + 0.5);
    cairo_curve_to(pen, -s.chin * 0.6, s.low + 0.5, -s.chin - 3, s.low - 1.5, -s.chin - 7, s.low - 5);
    cairo_curve_to(pen, -s.jaw + 3, 34, -s.jaw - 0.5, 31, -s.jaw - 2, 24);
    cairo_curve_to(pen, -s.cheek + 0.5, 8, -s.cheek - 0.5, -4, -s.temple - 1, -14);
    cairo_curve_to(pen, -s.temple - 1, -40, -22, -53, 0, -53);
    cairo_close_path(pen);
}

// Comes before the face in drawHead, so that the face covers the inner edge of each ear.
void ears(Canvas& canvas, const Person& p)
{
    for (const double side : {-1.0, 1.0}) {
        // Kept for each ear, so that the move and the mirroring of one side don't carry over to
        // the next. With a turn of 1 the left ear sits at -35.5 and the right one at 32.
        const Canvas::Keep state = canvas.keep();
        // The ear on the side to which he turns is half hidden.
        canvas.move(side * (35.5 - (side == p.turn ? 3.5 : 0)), 2);
        canvas.scale(side, 1);
        canvas.path("M-3-11C4-17 10-12 8.5-3 7.5 4 6 12-1 13Z").paint(body(p.skin, 0.7));
        canvas.path("M1-8C5-10 6-6 4.5-1 3 2 3 5 0 7 2 2 0-2 1-8Z").fill(darker(p.skin, 0.32).alpha(0.8));
    }
}

// Drawn as the eye on the right and mirrored by `side` for the other. In these coordinates -8 is
// the corner beside the nose and 8.2 the outer one, which lies a little higher. The order runs
// from the hollow through the eyeball to the lashes, each lying on the one before.
void eye(Canvas& canvas, const Person& p, double x, double side)
{
    const Canvas::Keep state = canvas.keep();
    canvas.move(x, 0.5);
    canvas.scale(side * 1.28, p.woman ? 1.56 : 1.38);
    // Half the height of the opening before scaling: 3.5 for a calm face with eyeSize 0, 2.8 when
    // it smiles and 3 when it is fierce. An eyeSize of 1 adds 0.5.
    const double open = 3.5 + p.eyeSize * 0.5
        - (p.mood == Mood::smile         ? 0.7
                : p.mood == Mood::fierce ? 0.5
                                         : 0);
    // The hollow around the eye.
    canvas.glow(0, -2, 13, 9, darker(p.skin, 0.4).alpha(p.woman ? 0.3 : 0.6), 2);
    {
        // The lids become a clip, so that the white, the iris and the lid's shadow can be plain
        // circles and boxes and still end at the edge of the eye. It closes before the lashes,
        // which reach out beyond the lids.
        const Canvas::Keep inner = canvas.keep();
        cairo_t* pen = canvas.pen();
        cairo_move_to(pen, -8, 1);
        cairo_curve_to(pen, -5, -open - 1.2, 3, -open - 1.8, 8.2, -1.2);
        cairo_curve_to(pen, 5, open - 0.4, -4, open, -8, 1);
        cairo_close_path(pen);
        canvas.clip();
        canvas.box(-10, -8, 20, 16).fill(colours::fromHex("#f4efe9"));
        // `side` cancels the mirroring, so both irises move the same way. With a turn of 1 that is
        // 0.9 in the right eye and -0.9 in the mirrored left one, about 1.15 to the right on the
        // picture for both.
        const double look = side * p.turn * 0.9;
        canvas.circle(look, -0.8, 3.9).fill(darker(p.eyes, 0.35));
        canvas.circle(look, -0.3, 3.1)
            .fill({{0, darker(p.eyes, 0.2)}, {1, lighter(p.eyes, 0.3)}}, 0, -4, 0, 3);
        canvas.circle(look, -0.8, 1.7).fill(colours::fromHex("#0b0810"));
        // The shadow of the upper lid. It starts above the opening and ends at -0.45 times `open`,
        // so at about -1.6 for an opening of 3.5.
        canvas.box(-10, -8, 20, 8 - open * 0.45).fill(black.alpha(0.28));
        // Multiplied by `side` for the same reason as the look: the glint then sits at the upper
        // left of both pupils, where the light comes from.
        canvas.circle(look - 1.4 * side, -2.1, 0.95).fill(white);
    }
    const Colour lash = mix(darker(p.skin, 0.75), black, 0.6);
    cairo_t* pen = canvas.pen();
    cairo_move_to(pen, -8.4, 1.4);
    cairo_curve_to(pen, -5, -open - 1.7, 3, -open - 2.3, 9.2, -1.4);
    cairo_curve_to(pen, 3, -open - 0.2, -4.4, -open + 0.4, -8.4, 1.4);
    canvas.fill(lash);
    if (p.woman)
        canvas.path("M5-3.4C8-3 10-3.6 12-5.6 11-2.6 9.6-1 7.4-0.4Z").fill(lash);
    else
        canvas.path("M-6 3.4C-2 5 3 4.4 7 1.2").stroke(darker(p.skin, 0.45).alpha(0.6), 0.9);
}

void brow(Canvas& canvas, const Person& p, double x, double side)
{
    const Canvas::Keep state = canvas.keep();
    // The smirk lifts one brow only: the one on the side he turns to gets -9, the other stays at
    // the usual -3. The slant is applied after the mirroring, so equal numbers give both brows the
    // same tilt as seen from the nose.
    const double slant = p.mood == Mood::fierce   ? -12
        : p.mood == Mood::smile                   ? 1
        : p.mood == Mood::smirk && side == p.turn ? -9
                                                  : -3;
    // The height above the eye depends on the mood too: -12.5 for a smile, -9.8 for a fierce look
    // and -11 for the rest.
    canvas.move(x, -11 - (p.mood == Mood::smile ? 1.5 : 0) + (p.mood == Mood::fierce ? 1.2 : 0));
    canvas.scale(side, 1);
    canvas.turn(slant);
    // From 2.6 to 4 for a man whose brow is between -1 and 1; a woman's is fixed. The curves below
    // multiply it, so the thickness also bends the brow.
    const double thick = p.woman ? 1.8 : 3.3 + p.brow * 0.7;
    cairo_t* pen = canvas.pen();
    cairo_move_to(pen, -9.5, thick * 0.6);
    cairo_curve_to(pen, -5, -thick * 0.7, 4, -thick * 1.3, 13.5, 2.4);
    cairo_curve_to(pen, 5, 0.4, -2, thick * 0.6, -9, thick * 1.3);
    cairo_close_path(pen);
    canvas.fill(mix(darker(p.beardColour, 0.1), darker(p.skin, 0.7), 0.3));
}

void nose(Canvas& canvas, const Person& p)
{
    const Canvas::Keep state = canvas.keep();
    // Mirrored, so that the shaded side follows the way he looks. The shade is stronger when he
    // looks to the right, 0.55 against 0.32, since that side then lies away from the light at the
    // upper left.
    canvas.scale(p.turn, 1);
    // Half the width at the wings, 7 to 10.2 for a man. It shapes only the dark underside below;
    // the shade and the highlights on the ridge keep their size.
    const double wide = p.woman ? 5.6 : 8.6 + p.nose * 1.6;
    const Colour shade = darker(p.skin, p.woman ? 0.16 : 0.3);
    // The shaded side runs from the brow to the wing.
    canvas.path("M5-9C3.5-2 5 8 8 15 5 19 1 18 0 17 3 10 1-2 5-9Z")
        .fill(shade.alpha(p.turn > 0 ? 0.55 : 0.32));
    canvas.glow(0.5, 12, 4.5, 5.5, lighter(p.skin, 0.55).alpha(0.75), 2);
    canvas.glow(0, 0, 2.8, 11, lighter(p.skin, 0.5).alpha(0.5), 2);
    cairo_t* pen = canvas.pen();
    cairo_move_to(pen, -wide, 15);
    cairo_curve_to(pen, -wide + 1, 19.5, -3.5, 17.5, 0, 20);
    cairo_curve_to(pen, 3.5, 17.5, wide - 1, 19.5, wide, 15);
    cairo_curve_to(pen, wide - 1, 17.5, 3.5, 15.8, 0, 17.6);
    cairo_curve_to(pen, -3.5, 15.8, -wide + 1, 17.5, -wide, 15);
    canvas.fill(darker(p.skin, p.woman ? 0.4 : 0.62).alpha(0.85));
    if (!p.woman)
        canvas.glow(0, 23, 10, 4, darker(p.skin, 0.4).alpha(0.5), 2);
}

void mouth(Canvas& canvas, const Person& p)
{
    const Canvas::Keep state = canvas.keep();
    canvas.move(0, p.woman ? 29.5 : 31.5);
    // Mirrored by the turn, so that the lifted corner of a smirk is on the side he looks to.
    canvas.scale(p.turn * (p.woman ? 0.76 : 1), 1);
    const Colour lip
        = p.woman ? colours::fromHex("#cf3145") : mix(darker(p.skin, 0.2), colours::fromHex("#a23a3f"), 0.38);
    // Goes from 0.75 to 1.25 for lips between -1 and 1, and stretches the heights of the closed
    // lips. The open smile below doesn't use it.
    const double full = 1 + p.lips * 0.25;
    // Only a man's smile shows teeth, and it ends here. A smiling woman goes on to the closed
    // lips, whose corners `gentle` lifts by 4.5.
    if (p.mood == Mood::smile && !p.woman) {
        canvas.path("M-14-3C-6-1.5 6-1.5 14-3 12 5 6 8 0 8-6 8-12 5-14-3Z")
            .paint(
                {.fill = gradient(colours::fromHex("#4a1420")), .line = darker(lip, 0.45), .lineWidth = 0.9});
        canvas.path("M-12-2C-6-0.8 6-0.8 12-2 10.5 3 6 4-0 4-6 4-10.5 3-12-2Z")
            .fill(colours::fromHex("#fbfaf6"));
        canvas.path("M-8 8.6C-4 11 4 11 8 8.6 4 9.4-4 9.4-8 8.6Z").fill(lip);
        canvas.path("M-16-5C-16.5-3.5-16-2-15-1M16-5C16.5-3.5 16-2 15-1")
            .stroke(darker(p.skin, 0.45).alpha(0.7), 1.2);
        return;
    }
    const double gentle = !p.woman ? 0 : p.mood == Mood::smile ? -4.5 : -2.2;
    // `up` and `down` are the heights of the two corners, and a negative one is higher. A man's
    // smirk has -2.8 and 0.3, his fierce mouth 1.5 on both sides; a smiling woman has -4.5 and
    // -4.2.
    const double up = gentle + (p.mood == Mood::smirk ? -2.8 : p.mood == Mood::fierce ? 1.5 : 0);
    const double down = gentle + (p.mood == Mood::fierce ? 1.5 : 0.3);
    cairo_t* pen = canvas.pen();
    cairo_move_to(pen, -12, down);
    cairo_curve_to(pen, -7, -2.6 * full, -3, -3.4 * full, 0, -2 * full);
    cairo_curve_to(pen, 3, -3.4 * full, 7, -2.6 * full, 12.5, up);
    cairo_curve_to(pen, 6, 1, -6, 1, -12, down);
    canvas.fill(darker(lip, 0.14));
    cairo_move_to(pen, -10, down + 0.4);
    cairo_curve_to(pen, -5, 1, 5, 1, 10.5, up + 0.8);
    cairo_curve_to(pen, 7, 5.8 * full, -6, 6 * full, -10, down + 0.4);
    canvas.fill({{0, lip}, {1, lighter(lip, 0.18)}}, 0, 0, 0, 5);
    // The line between the lips comes after both of them, since it covers the seam where their
    // fills meet.
    cairo_move_to(pen, -12.5, down);
    cairo_curve_to(pen, -6, 0.6, 6, 0.8, 13, up);
    canvas.stroke(darker(lip, 0.65), 1.5);
    if (p.mood == Mood::smirk)
        canvas.path("M14.5-6C16-4.5 16-2 15-0.5").stroke(darker(p.skin, 0.42).alpha(0.7), 1.1);
    canvas.glow(0, 8.5, 8, 3, darker(p.skin, 0.35).alpha(0.6), 2);
}

// Handles the beards that lie on the skin. For the hanging ones none of the branches matches, and
// looseBeard draws them afterwards.
void beard(Canvas& canvas, const Person& p)
{
    const Skull s = skullOf(p);
    const Colour hair = mix(p.beardColour, darker(p.skin, 0.6), 0.25);
    const Canvas::Keep state = canvas.keep();
    // The face is the clip, so the shapes below may run past the jaw and still end exactly at its
    // edge, whatever the width of the skull.
    facePath(canvas, p);
    canvas.clip();
    // Lays the area of a beard from the cheeks to below the chin. `inner` is the half width at
    // which its upper edge reaches the height of the mouth. That edge passes above the mouth, so
    // the beard covers the mouth's place too, and drawHead has to draw the mouth later.
    const auto cheeks = [&](double inner) {
        cairo_t* pen = canvas.pen();
        cairo_move_to(pen, -s.cheek - 2, 2);
        cairo_curve_to(pen, -s.cheek + 5, 12, -inner - 4, 20, -inner, 24);
        cairo_curve_to(pen, -10, 21, -6, 22.6, 0, 23.5);
        cairo_curve_to(pen, 6, 22.6, 10, 21, inner, 24);
        cairo_curve_to(pen, inner + 4, 20, s.cheek - 5, 12, s.cheek + 2, 2);
        cairo_line_to(pen, s.cheek + 4, s.low + 8);
        cairo_line_to(pen, -s.cheek - 4, s.low + 8);
        cairo_close_path(pen);
    };
    // Starts invisible at 8 and grows to an alpha of 0.36 at 40, so the stubble has no upper
    // border.
    if (p.beard == Beard::stubble) {
        cheeks(18);
        canvas.fill({{0, hair.alpha(0)}, {0.5, hair.alpha(0.3)}, {1, hair.alpha(0.36)}}, 0, 8, 0, 40);
    } else if (p.beard == Beard::full) {
        cheeks(17);
        canvas.paint(
            {.fill = {{0, hair.alpha(0)}, {0.3, hair.alpha(0.92)}, {0.5, hair}, {1, darker(hair, 0.2)}}});
    } else if (p.beard == Beard::strap) {
        cairo_t* pen = canvas.pen();
        cairo_move_to(pen, -s.cheek, 0);
        cairo_curve_to(pen, -s.jaw + 1, 30, -s.chin - 4, s.low - 8, 0, s.low - 5);
        cairo_curve_to(pen, s.chin + 4, s.low - 8, s.jaw - 1, 30, s.cheek, 0);
        canvas.stroke(hair.alpha(0.9), 9);
        canvas.path("M-13 26C-8 21 8 21 13 26 8 24.5-8 24.5-13 26Z").fill(hair.alpha(0.8));
    } else if (p.beard == Beard::goatee) {
        canvas.path("M-15 25C-9 20 9 20 15 25 17 33 14 46 9 51 4 55-4 55-9 51-14 46-17 33-15 25Z M-12.5 "
                    "27C-14 34-12 40-8 41-4 39 4 39 8 41 12 40 14 34 12.5 27 7 24.6-7 24.6-12.5 27Z");
        // The second outline lies inside the first, around the mouth; with the even-odd rule it
        // becomes a hole where the skin stays bare.
        cairo_set_fill_rule(canvas.pen(), CAIRO_FILL_RULE_EVEN_ODD);
        canvas.fill(hair.alpha(0.92));
    } else if (p.beard == Beard::moustache) {
        canvas
            .path(
                "M0 22.5C5 20.5 12 22 16 28 10 27.6 4 27.4 0 26.4-4 27.4-10 27.6-16 28-12 22-5 20.5 0 22.5Z")
            .fill(hair.alpha(0.95));
    }
}

// The beards that hang or stand off, each of one piece and one colour; and the lines in them.
struct LooseBeard {
    // `kind` is the key by which looseBeard finds the entry, so the order of the table doesn't
    // matter. `shape` is the outline to be filled, `strands` are open lines to be stroked over it.
    Beard kind;
    std::string_view shape, strands;
};
constexpr std::array<LooseBeard, 3> looseBeards{{
    {Beard::locks,
        "M0 23C-6 20-13 21-17 27-21 38-22 50-19 68-14 54-14 40-12 31-8 27-4 26.4 0 26.4 4 26.4 8 27 12 31 14 "
        "40 14 54 19 68 22 50 21 38 17 27 13 21 6 20 0 23ZM-7 44C-9 58-5 76 1 90 6 76 9 58 7 44 3 46-3 46-7 "
        "44Z",
        "M-2 52C-2 62 0 70 1 78M-17 36C-18 46-18 52-18 58M17 36C18 46 18 52 18 58"},
    {Beard::long_,
        "M-34-4C-32 12-26 20-18 24-12 20-5 20 0 22.5 5 20 12 20 18 24 26 20 32 12 34-4 37 20 34 44 25 62 18 "
        "78 10 92 1 100-8 92-18 78-25 62-34 44-37 20-34-4Z",
        "M-26 26C-24 42-18 56-12 70M-14 42C-13 54-9 66-5 76M0 46V82M14 42C13 54 9 66 5 76M26 26C24 42 18 56 "
        "12 70"},
    {Beard::bristles,
        "M-35-2C-32 12-25 21-18 25-12 20-5 20 0 22.5 5 20 12 20 18 25 25 21 32 12 35-2L42 6 38 14 47 22 39 "
        "29 46 40 36 43 40 55 29 55 30 67 19 63 17 74 8 67 0 77-8 67-17 74-19 63-30 67-29 55-40 55-36 43-46 "
        "40-39 29-47 22-38 14-42 6Z",
        "M-28 22L-34 34M-22 34L-28 48M-12 42L-16 58M0 44V62M12 42L16 58M22 34L28 48M28 22L34 34"},
}};

// Not clipped to the face, unlike beard, because these reach beyond it: the long one hangs down to
// 100, while a chin ends near 54. A kind that isn't in the table draws nothing, so it can be
// called for everybody.
void looseBeard(Canvas& canvas, const Person& p)
{
    const auto found = std::ranges::find(looseBeards, p.beard, &LooseBeard::kind);
    if (found == looseBeards.end())
        return;
    const Colour& hair = p.beardColour;
    canvas.path(found->shape)
        .paint({.fill = gradient(lighter(hair, 0.05), hair),
            .line = style::ink(hair),
            .lineWidth = 1.2,
            .below = {{black.alpha(0.3), 0, 2, 3}},
            .inside = {{coolLight.alpha(0.35), -1.4, 0.4, 1.4}}});
    canvas.path(found->strands).stroke(lighter(hair, 0.4).alpha(0.45), 1.3);
}

// What a fight has left, an eye lost or scars; or a red petal on the brow.
void mark(Canvas& canvas, const Person& p)
{
    // The strap comes first, so that the patch hides its middle. The patch isn't mirrored: it
    // covers the eye on the right of the picture, whichever way he looks.
    if (p.mark == Mark::patch) {
        const Colour leather = colours::fromHex("#1d1820");
        canvas.path("M-34-34L34 12").stroke(leather, 3);
        canvas.path("M6-8C12-12 24-11 29-6 30 4 25 13 18 14 10 13 6 4 6-8Z")
            .paint(style::solid(leather, 0.8));
    } else if (p.mark == Mark::scars)
        for (const auto& [colour, width] :
            {std::pair{darker(p.skin, 0.5), 3.4}, {lighter(p.skin, 0.45), 1.5}})
            canvas.path("M-28-30L-12-18M16 12L30 26M-29 10L-20 25M-30 19L-19 15").stroke(colour, width);
    else if (p.mark == Mark::petal)
        canvas.path("M0-32C4-27 4-23 0-21-4-23-4-27 0-32Z").fill(style::colour("red"));
}

// A round mass made of many curls: a cloud whose border shows them.
void curlyMass(Canvas& canvas, double rx, double ry, double cy, double curl, double from, double to)
{
    // The number of steps that puts the curls 1.15 radii apart, close enough to overlap. The afro,
    // 57 by 52 with curls of 8 over 280 degrees, gets 28 steps and so 29 curls. The arc has to be
    // long enough for one step, as `count` is a divisor below. Nothing is painted here: ellipse
    // and curls stay one path, for the caller to paint in one go.
    const int count = static_cast<int>((to - from) / 360 * 2 * M_PI * (rx + ry) / 2 / (curl * 1.15));
    canvas.ellipse(0, cy, rx - curl * 0.4, ry - curl * 0.4);
    for (int n = 0; n <= count; ++n) {
        const double angle = (from + (to - from) * n / count) * M_PI / 180;
        canvas.circle(std::cos(angle) * (rx - curl * 0.5), cy + std::sin(angle) * (ry - curl * 0.5), curl);
    }
}

// Strokes short arcs, as light caught by single curls, over the upper part of the mass; they are
// brighter on the left, where the light is.
void curlLights(Canvas& canvas, const Colour& colour, double rx, double ry, double cy, int count)
{
    // Seeded with the count, so a hairstyle has its lights in the same places on each drawing.
    // Another count moves all of them, besides adding or removing some.
    Dice dice(count);
    for (int n = 0; n < count; ++n) {
        const double angle = dice.between(180, 350) * M_PI / 180, far = dice.between(0.45, 0.9);
        const double x = std::cos(angle) * rx * far, y = cy + std::sin(angle) * ry * far;
        // Without a new sub-path cairo would join the arc to a current point by a straight line.
        cairo_new_sub_path(canvas.pen());
        cairo_arc(canvas.pen(), x, y, 2.6, M_PI * 0.9, M_PI * 1.7);
        canvas.stroke(lighter(colour, x < 0 ? 0.42 : 0.22).alpha(0.8), 1.4);
    }
}

// The hair that hangs behind head and neck. From the front it has to come before them; backOfHead
// calls it after the head instead. It is a bit darker than the hair in front, which sets the two
// apart.
void hairBehind(Canvas& canvas, const Person& p)
{
    const Look look = hairLook(darker(p.hairColour, 0.15));
    switch (p.hair) {
    case Hair::afro:
        curlyMass(canvas, 57, 52, -24, 8, 130, 410);
        canvas.paint(look);
        break;
    case Hair::dreads:
        // Eleven strands 9 wide at steps of 7.6, so that they overlap. In C++ n % 2 keeps the sign
        // of n, so odd strands are longer on the right and shorter on the left: 76.5 for 1, but
        // 64.5 for -1. That makes the ends uneven.
        for (int n = -5; n <= 5; ++n)
            canvas.box(n * 7.6 - 4.5, -30, 9, 72 - std::abs(n) * 1.5 + (n % 2) * 6, 4.5).paint(look);
        break;
    case Hair::long_:
        canvas.path("M-38-20C-46 10-48 36-40 60L-20 54H20L40 60C48 36 46 10 38-20Z").paint(look);
        break;
    case Hair::lady:
        // It leaves the neck free, since on a court the whole head lies over the shoulders.
        canvas
            .path("M0-56C-30-56-42-34-42-4-42 26-45 48-41 68-33 74-22 72-15 64-12 56-11 48-11 40H11C11 48 12 "
                  "56 15 64 22 72 33 74 41 68 45 48 42 26 42-4 42-34 30-56 0-56Z")
            .paint(look);
        break;
    case Hair::bun:
        canvas.ellipse(0, -61, 15, 13).paint(look);
        canvas.path("M-8-66C-2-70 6-68 9-62M-9-58C-2-63 6-61 10-56")
            .stroke(lighter(p.hairColour, 0.35).alpha(0.7), 1.3);
        break;
    // The other styles end at the skull and are drawn by hairFront alone.
    default:
        break;
    }
}

// The scalp from ear to ear; `line` is the height of the hair line, `rise` how far it stands off the skull.
void capPath(Canvas& canvas, double line, double rise, double sides = 0)
{
    // Goes from the left ear over the crown to the right one and back along the hair line. `sides`
    // is the height at which the hair ends beside the ears. With a rise of 0.5 the top is at
    // -55.5, a little outside the skull's -53, so no skin shows above it.
    cairo_t* pen = canvas.pen();
    const double out = 35.5 + rise * 0.45;
    cairo_move_to(pen, -out, sides);
    cairo_curve_to(pen, -out - 1.5, -38 - rise, -22, -55 - rise, 0, -55 - rise);
    cairo_curve_to(pen, 22, -55 - rise, out + 1.5, -38 - rise, out, sides);
    cairo_curve_to(pen, 32.5, -6, 32, -14, 30, -20);
    cairo_curve_to(pen, 28, line + 3, 24, line, 18, line - 0.5);
    cairo_curve_to(pen, 8, line - 2, -8, line - 2, -18, line - 0.5);
    cairo_curve_to(pen, -24, line, -28, line + 3, -30, -20);
    cairo_curve_to(pen, -32, -14, -32.5, -6, -out, sides);
    cairo_close_path(pen);
}

// Cropped sides through which the skin shines.
void fadedSides(Canvas& canvas, const Person& p, double strength)
{
    // A gradient from the crown at -55 to the ears at 0: nearly full strength down to -22, then
    // fading to 0.08. The styles with a mass on top call it first and lay the mass over its upper
    // part.
    capPath(canvas, -31, 0.5, -4);
    canvas.fill({{0, p.hairColour.alpha(strength)}, {0.6, p.hairColour.alpha(strength * 0.9)},
                    {1, p.hairColour.alpha(0.08)}},
        0, -55, 0, 0);
}

struct Curl {
    double x, y, radius;
};
// Centres and radii in the head's coordinates. The circles overlap and are painted as one path;
// the big ones in the middle fill the gaps between those at the border.
constexpr Curl curls[]{{-27, -38, 8}, {27, -38, 8}, {-21, -50, 9}, {21, -50, 9}, {-9, -57, 9.5},
    {9, -57, 9.5}, {-17, -36, 7}, {-5, -37, 7.5}, {7, -36, 7}, {18, -37, 7}, {0, -47, 13}, {-13, -45, 10},
    {13, -45, 10}};

// Drawn after the face, so it covers the forehead down to the hair line, and before headband and
// hat. Most styles go from the cropped base or cap to the mass of hair and then to its light
// strands; another order would hide the strands.
void hairFront(Canvas& canvas, const Person& p)
{
    const Colour colour = p.hairColour;
    const Look look = hairLook(colour);
    // Each style has its case and there is no default, so a compiler can warn when a new one in
    // the enum is missing here.
    switch (p.hair) {
    case Hair::bald:
        canvas.glow(-12, -41, 13, 7, white.alpha(0.5), 2);
        break;
    case Hair::buzz:
        fadedSides(canvas, p, 0.82);
        canvas.glow(-12, -44, 17, 8, white.alpha(0.2), 2);
        break;
    case Hair::fade:
        fadedSides(canvas, p, 0.7);
        canvas.path("M-30-28C-33-46-24-62 0-62 24-62 33-46 30-28 27-33 22-34 17-34H-17C-22-34-27-33-30-28Z")
            .paint(look);
        curlLights(canvas, colour, 29, 26, -34, 22);
        break;
    case Hair::curls:
        fadedSides(canvas, p, 0.7);
        for (const Curl& curl : curls)
            canvas.circle(curl.x, curl.y, curl.radius);
        canvas.paint(look);
        curlLights(canvas, colour, 30, 28, -36, 30);
        break;
    case Hair::afro:
        // Just the scalp, in one flat colour; the round mass itself comes from hairBehind. The
        // lights spread over 54 by 48 and so fall on that mass as well, which has to be there
        // already.
        capPath(canvas, -33, 3, -6);
        canvas.fill(colour);
        curlLights(canvas, colour, 54, 48, -26, 60);
        break;
    case Hair::flatTop:
        fadedSides(canvas, p, 0.75);
        canvas
            .path("M-31-26C-34-40-35-52-34-61-34-66-31-68-27-69-10-72 10-72 27-69 31-68 34-66 34-61 35-52 "
                  "34-40 31-26 27-32 22-33 17-33H-17C-22-33-27-32-31-26Z")
            .paint(look);
        curlLights(canvas, colour, 30, 28, -38, 26);
        break;
    case Hair::cornrows:
        capPath(canvas, -33, 2, -5);
        canvas.paint(look);
        // The partings between the braids: seven lines in a colour between skin and hair, 7.5
        // apart at the hair line and drawing together to 4.4 at the crown.
        for (int n = -3; n <= 3; ++n) {
            cairo_move_to(canvas.pen(), n * 7.5, -34 + std::abs(n));
            cairo_curve_to(canvas.pen(), n * 8.6, -44, n * 7.0, -53, n * 4.4, -57 + std::abs(n) * 0.8);
            canvas.stroke(mix(p.skin, colour, 0.45), 1.7);
        }
        break;
    case Hair::dreads:
        for (const double side : {-1.0, 1.0})
            for (int n = 3; n >= 0; --n) {
                // Counts down from 3, so that the shorter inner strands lie over the longer outer
                // ones. Each starts at the crown and is mirrored for the left side.
                const Canvas::Keep state = canvas.keep();
                canvas.move(side * 3, -56);
                canvas.scale(side, 1);
                // `low` is a height on the head, hence the + 56 below, which undoes the move to
                // the crown. The innermost strand ends at -28, the outermost at 19.
                const double out = 12 + n * 9.0, low = -28 + n * 17.0 - (n == 3 ? 4 : 0);
                cairo_move_to(canvas.pen(), 0, 0);
                cairo_curve_to(canvas.pen(), out * 0.7, -6, out, 4, out + (n > 1 ? 3 : 0), low + 56);
                // The same curve is stroked three times, dark and wide, then in the hair's colour,
                // then as a thin light, and a stroke uses the path up. The copy belongs to us and
                // has to be destroyed after its last use.
                cairo_path_t* strand = cairo_copy_path(canvas.pen());
                canvas.stroke(colours::fromHex("#0d0a18"), 11.5);
                cairo_append_path(canvas.pen(), strand);
                canvas.stroke(colour, 8.8);
                cairo_append_path(canvas.pen(), strand);
                cairo_path_destroy(strand);
                canvas.move(-1.4, 0);
                canvas.stroke(lighter(colour, 0.3).alpha(0.75), 1.8);
            }
        break;
    case Hair::swept:
        fadedSides(canvas, p, 0.85);
        canvas
            .path("M-31-22C-38-46-28-66-2-67 26-68 38-48 32-22 30-32 27-37 22-40 "
                  "10-36-8-36-20-41-26-36-29-30-31-22Z")
            .paint(look);
        canvas.path("M-22-43C-18-56-6-62 6-62M-12-41C-8-52 2-58 14-58M2-39C6-48 14-53 22-53")
            .stroke(lighter(colour, 0.42).alpha(0.6), 1.6);
        break;
    case Hair::parted:
        fadedSides(canvas, p, 0.9);
        canvas
            .path("M-33-14C-41-44-28-64-4-64 28-66 40-42 33-14 32-26 29-32 25-35 "
                  "6-32-10-38-17-50-20-40-30-32-33-14Z")
            .paint(look);
        canvas.path("M-14-50C0-40 14-38 26-39M-10-54C4-47 18-45 28-44")
            .stroke(lighter(colour, 0.42).alpha(0.6), 1.5);
        break;
    case Hair::spiky:
        fadedSides(canvas, p, 0.9);
        canvas
            .path("M-33-15C-38-28-40-40-37-52L-29-47C-31-56-29-64-23-70L-16-61C-14-69-8-75 0-77L3-67C9-73 "
                  "17-74 23-71L22-61C29-63 34-61 38-56L33-48C38-40 37-28 33-15 32-25 30-30 27-33L19-30 "
                  "12-37 4-31-4-38-12-31-20-37-27-32C-30-29-32-24-33-15Z")
            .paint(look);
        canvas
            .path("M-24-42C-25-50-23-57-19-62M-9-43C-10-53-7-62-1-68M8-42C8-51 12-59 18-64M23-41C26-46 "
                  "29-50 33-52")
            .stroke(lighter(colour, 0.4).alpha(0.6), 1.7);
        break;
    case Hair::bun:
        capPath(canvas, -36, 2.5, -3);
        canvas.paint(look);
        canvas
            .path("M-24-36C-20-48-10-55-3-57M-10-39C-8-48-4-54-1-57M24-36C20-48 10-55 3-57M10-39C8-48 4-54 "
                  "1-57")
            .stroke(lighter(colour, 0.35).alpha(0.6), 1.3);
        break;
    case Hair::lady:
        canvas
            .path("M0-58C-28-58-40-38-39-10-38 6-36 18-32 28-32 12-33-2-30-12-27-24-14-30 0-37 14-30 27-24 "
                  "30-12 33-2 32 12 32 28 36 18 38 6 39-10 40-38 28-58 0-58Z")
            .paint(look);
        canvas
            .path("M-4-46C-20-40-32-28-35-6M-2-52C-22-48-34-34-37-12M4-46C20-40 32-28 35-6M2-52C22-48 34-34 "
                  "37-12")
            .stroke(lighter(colour, 0.38).alpha(0.5), 1.4);
        break;
    case Hair::mohawk:
        fadedSides(canvas, p, 0.5);
        canvas.path("M-22-31C-29-46-29-60-19-67-9-73 9-73 19-67 29-60 29-46 22-31 9-35-9-35-22-31Z")
            .paint(look);
        curlLights(canvas, colour, 23, 28, -40, 22);
        break;
    case Hair::long_:
        canvas
            .path("M-37 24C-45-28-34-63 0-63 34-63 45-28 37 24 35 4 32-14 27-24 20-35 8-37 0-46-8-37-"
                  "20-35-27-24-32-14-35 4-37 24Z")
            .paint(look);
        canvas.path("M-8-50C-22-44-33-30-36-4M0-55C18-50 32-34 36-6M-10-56C-22-52-32-42-36-26")
            .stroke(lighter(colour, 0.38).alpha(0.6), 1.6);
        break;
    }
}

void headband(Canvas& canvas, const Person& p)
{
    // A main colour with a lightness of 0.35 or less gives way to the second, whatever that one's
    // lightness is.
    const Colour colour = colours::lightness(p.main) > 0.35 ? p.main : p.second;
    canvas.path("M-36.5-21C-20-32 20-32 36.5-21L36-32C20-43-20-43-36-32Z")
        .paint({.fill = {{0, lighter(colour, 0.25)}, {1, darker(colour, 0.1)}},
            .line = style::ink(colour),
            .lineWidth = 1.3,
            .inside = {{darker(colour, 0.4).alpha(0.6), -8, 0, 9},
                {lighter(colour, 0.6).alpha(0.8), 0, 1.4, 1}, {coolLight.alpha(0.5), -1.5, 0, 1.4}}});
}

void jersey(Canvas& canvas, const Person& p)
{
    // Half the width at the shoulders, 78 to 90 for a bulk between -1 and 1. Only the skin follows
    // it; the vest keeps its size, so a heavier player shows more shoulder beside it.
    const double wide = 84 + p.bulk * 6;
    cairo_t* pen = canvas.pen();
    // Shoulders and arms.
    cairo_move_to(pen, -20, 52);
    cairo_curve_to(pen, -32, 62, -wide + 16, 58, -wide + 2, 80);
    cairo_curve_to(pen, -wide - 4, 98, -wide - 6, 120, -wide - 6, 150);
    cairo_line_to(pen, wide + 6, 150);
    cairo_curve_to(pen, wide + 6, 120, wide + 4, 98, wide - 2, 80);
    cairo_curve_to(pen, wide - 16, 58, 32, 62, 20, 52);
    cairo_close_path(pen);
    canvas.paint(body(p.skin, 1.2));
    // The collar bones.
    canvas.path("M-12 78C-24 72-38 72-50 76M12 78C24 72 38 72 50 76")
        .stroke(darker(p.skin, 0.3).alpha(0.6), 2);
    // The vest's outline, needed twice: to paint the cloth and then to clip the trims.
    const auto vest = [&](double inset) {
        cairo_move_to(pen, -43 + inset, 64);
        cairo_curve_to(pen, -40, 84, -22, 97 - inset, 0, 97 - inset);
        cairo_curve_to(pen, 22, 97 - inset, 40, 84, 43 - inset, 64);
        cairo_line_to(pen, 62 + inset, 68);
        cairo_curve_to(pen, 60 + inset, 92, 66, 108, 74, 118);
        cairo_line_to(pen, 76, 150);
        cairo_line_to(pen, -76, 150);
        cairo_line_to(pen, -74, 118);
        cairo_curve_to(pen, -66, 108, -60 - inset, 92, -62 - inset, 68);
        cairo_close_path(pen);
    };
    vest(0);
    canvas.paint({.fill = gradient(lighter(p.main, 0.12), darker(p.main, 0.12)),
        .line = style::ink(p.main),
        .lineWidth = 1.6,
        .below = {{darker(p.skin, 0.6).alpha(0.6), 0, 2, 4}},
        .inside = {{darker(p.main, 0.4).alpha(0.6), -10, 0, 16}, {p.second, 0, 0, 0}}});
    {
        // Within this clip the trims can be thick strokes along the edges of neck and arms. The
        // half outside the cloth is cut off, so of the 10 at the neck about 5 remain, flush with
        // the edge. The strokes start a little beyond the corners, so that they leave no gap
        // there.
        const Canvas::Keep state = canvas.keep();
        vest(0);
        canvas.clip();
        cairo_move_to(pen, -44, 62);
        cairo_curve_to(pen, -40, 84, -22, 97, 0, 97);
        cairo_curve_to(pen, 22, 97, 40, 84, 44, 62);
        canvas.stroke(p.second, 10, false);
        cairo_move_to(pen, -62, 66);
        cairo_curve_to(pen, -60, 92, -66, 108, -76, 120);
        cairo_move_to(pen, 62, 66);
        cairo_curve_to(pen, 60, 92, 66, 108, 76, 120);
        canvas.stroke(p.second, 9, false);
    }
    // Takes its colour from numberColour, since the second colour alone may be too close to the
    // main one to be read.
    canvas.text(p.number, 0, 124, {.size = 34})
        .paint({.fill = gradient(numberColour(p)), .line = style::ink(p.main).alpha(0.6), .lineWidth = 1.4});
}

// Shoulders in sleeves, down to where a large portrait ends; the arms hang at their sides.
void sleeves(Canvas& canvas, const Person& p, const Colour& colour)
{
    canvas
        .path(
            "M-22 52C-32 62-60 64-71 80-82 97-84 140-86 200H86C84 140 82 97 71 80 60 64 32 62 22 52 12 66-12 "
            "66-22 52Z")
        .paint({.fill = gradient(lighter(colour, 0.14), darker(colour, 0.16)),
            .line = style::ink(colour),
            .lineWidth = 1.8,
            .inside = {{darker(colour, 0.4).alpha(0.6), -9, 0, 14},
                {lighter(colour, 0.6).alpha(0.6), 3, 3, 5}, {coolLight.alpha(0.55), -1.6, 0.4, 1.6}}});
    canvas.path("M-56 200C-55 160-55 138-58 116M56 200C55 160 55 138 58 116")
        .stroke(darker(colour, 0.45).alpha(0.7), 2.2);
    // The skin in the opening of the shirt, darker towards the top, where the head's shadow falls.
    // It lies on the cloth, and the collars drawn later cover its edges.
    canvas.path("M-22 40H22L28 66 0 100-28 66Z")
        .fill({{0, darker(p.skin, 0.34)}, {1, darker(p.skin, 0.08)}}, 0, 56, 0, 96);
}

// A collar's two wings, which lie on the cloth beside the neck.
void collar(Canvas& canvas, const Colour& colour, std::string_view wing)
{
    // `wing` describes the right one; the left is its mirror image, so a wing has to be drawn at
    // positive x.
    for (const double side : {-1.0, 1.0}) {
        const Canvas::Keep state = canvas.keep();
        canvas.scale(side, 1);
        canvas.path(wing).paint({.fill = gradient(lighter(colour, 0.2), darker(colour, 0.1)),
            .line = style::ink(colour),
            .lineWidth = 1.5,
            .below = {{black.alpha(0.4), 0, 2, 4}}});
    }
}

void whistle(Canvas& canvas)
{
    const Colour cord = style::colour("red"), metal = style::colour("gold");
    // Two strokes on the same curve: the wide dark one leaves an edge of 1.2 on both sides of the
    // red one.
    for (const auto& [colour, width] : {std::pair{style::ink(cord), 5.2}, {cord, 2.8}})
        canvas.path("M-27 72C-22 90-10 101 0 106 10 101 22 90 27 72").stroke(colour, width);
    canvas.path("M-3 106H16V113H7C8 122 3 128-5 127-13 126-16 118-12 111-10 108-7 106-3 106Z")
        .paint(style::metal(metal, 0.9));
    canvas.circle(-4, 117.5, 3.1).fill(style::ink(metal));
}

// A polo shirt in the club's colours, and the whistle.
void coachShirt(Canvas& canvas, const Person& p)
{
    // The order is that of the clothes: the cloth with its open throat, the trims, the collar and
    // last the whistle, whose cord runs over the collar.
    sleeves(canvas, p, p.main);
    canvas.path("M-72 86C-63 96-60 106-59 118M72 86C63 96 60 106 59 118").stroke(p.second, 4.5, false);
    canvas.path("M-6 96H6V134H-6Z").fill(darker(p.main, 0.14));
    collar(canvas, p.second, "M20 50C26 54 31 60 34 68L22 98 1 92C12 82 20 68 20 50Z");
    whistle(canvas);
}

// Jacket, shirt and tie.
void reporterSuit(Canvas& canvas, const Person& p)
{
    // From the inside out: jacket, shirt, tie, shirt collar and lapels. The lapels come last,
    // because they have to cover the edges of the white shirt front. The jacket takes the main
    // colour and the tie the second.
    sleeves(canvas, p, p.main);
    canvas.path("M-26 62L0 168 26 62 0 86Z")
        .fill({{0, white}, {1, colours::fromHex("#cfd8ee")}}, 0, 60, 0, 160);
    canvas.path("M-6 90H6L9 98 12 150 0 166-12 150-9 98Z").paint(style::solid(p.second, 0.9));
    collar(canvas, white, "M20 50C25 54 28 60 29 66L14 94 0 86C12 78 20 66 20 50Z");
    collar(canvas, lighter(p.main, 0.1), "M30 62L40 70 50 104 38 108 44 116 2 172C10 140 22 104 30 62Z");
}

// Starts at 24, well above the chin, so that no gap opens below the jaw; the head is drawn over it
// later. The gradient is darkest under the chin and almost reaches the colour of the skin at 80.
// Half the width goes from 19.5 to 24.5 with the bulk.
void neck(Canvas& canvas, const Person& p)
{
    const double wide = 22 + p.bulk * 2.5;
    cairo_t* pen = canvas.pen();
    cairo_move_to(pen, -wide, 24);
    cairo_line_to(pen, -wide, 56);
    cairo_curve_to(pen, -wide - 2, 66, -wide - 12, 70, -wide - 18, 72);
    cairo_curve_to(pen, -10, 86, 10, 86, wide + 18, 72);
    cairo_curve_to(pen, wide + 12, 70, wide + 2, 66, wide, 56);
    cairo_line_to(pen, wide, 24);
    canvas.fill(
        {{0, darker(p.skin, 0.34)}, {0.55, darker(p.skin, 0.26)}, {1, darker(p.skin, 0.02)}}, 0, 40, 0, 80);
}

// "down" is how far below the middle of his face the picture ends.
void portrait(Canvas& canvas, const Wish& wish)
{
    const Person p = person(wish);
    // The shorter side holds 162 units: 84 below the middle of the face and 78 above it. At 130 by
    // 130 a unit is about 0.8 and the middle lies at 62.6. A zoom enlarges the player but leaves
    // the lower border at the same place of his body.
    const double size = std::min(wish.width, wish.height) / 162.0 * wish.number("zoom", 1);
    canvas.move(wish.width / 2, wish.height - wish.number("down", 84) * size);
    canvas.scale(size, size);
    drawBust(canvas, p);
}

void head(Canvas& canvas, const Wish& wish)
{
    const Person p = person(wish);
    // Room for 120 by 145 units, and the smaller scale wins, so the head isn't distorted. With the
    // middle at 0.58 of the height, 84 units remain above it for hair and hats and 61 below, where
    // the chin needs about 56.
    const double size = std::min(wish.width / 120, wish.height / 145) * wish.number("zoom", 1);
    canvas.move(wish.width / 2, wish.height * 0.58);
    canvas.scale(size, size);
    // Any other view than "back" gives the front.
    wish.text("view") == "back" ? drawHeadFromBehind(canvas, p) : drawWholeHead(canvas, p);
}

}

// Stands outside the unnamed namespace because person.h declares it. The outline has a fixed dark
// colour and doesn't depend on the hair, so fair hair gets the same strong border as black.
Look hairLook(const Colour& colour)
{
    return {.fill = {{0, lighter(colour, 0.2)}, {1, colour}},
        .line = colours::fromHex("#0d0a18"),
        .lineWidth = 1.4,
        .inside = {{darker(colour, 0.5).alpha(0.7), -6, -4, 8},
            {lighter(colour, 0.45).alpha(0.55), 2, 3, 3.5}, {coolLight.alpha(0.5), -1.6, 0.8, 1.4}}};
}

// Builds the head from back to front: ears, face, shading, beard, features, hair, headband and
// hat. Each step relies on covering the one before. Hair that hangs behind the head is left to the
// caller, which may have to put neck and shoulders in between.
void drawHead(Canvas& canvas, const Person& p)
{
    if (!p.woman) // her hair covers them
        ears(canvas, p);
    facePath(canvas, p);
    canvas.paint(body(p.skin));
    if (p.woman)
        for (const double side : {-1.0, 1.0})
            canvas.glow(side * 20, 17, 11, 9, colours::fromHex("#f0506a").alpha(0.3), 2);
    else {
        // The face is laid again as a clip, because the shading below runs out to 60 and its soft
        // shadows would otherwise spill over the cheek.
        const Canvas::Keep state = canvas.keep();
        facePath(canvas, p);
        canvas.clip();
        canvas.glow(-11 * 1.0, -28, 20, 14, lighter(p.skin, 0.5).alpha(0.4), 2);
        canvas.glow(-21, 12, 10, 7, lighter(p.skin, 0.5).alpha(0.4), 2);
        // The side away from the light, and the hollow under each cheekbone.
        canvas.path("M25-50C31-30 22-14 29-4 33 6 22 14 21 26 20 36 12 44 10 58H60V-60Z")
            .paint({.fill = gradient(darker(p.skin, 0.24).alpha(0.5)),
                .below = {{darker(p.skin, 0.24).alpha(0.4), 0, 0, 4}}});
        canvas.path("M-36 8C-28 14-22 20-20 30-26 28-32 24-36 20Z")
            .paint({.below = {{darker(p.skin, 0.3).alpha(0.6), 0, 0, 5}}});
        canvas.glow(-22, 18, 12, 9, colours::fromHex("#d8453c").alpha(0.12), 2);
        canvas.glow(22, 18, 12, 9, colours::fromHex("#d8453c").alpha(0.12), 2);
    }
    // Both beards come before the mouth, which would vanish under a full one.
    beard(canvas, p);
    looseBeard(canvas, p);
    // The outline of the face stays where it is and only the features slide, by 3.2 towards the
    // side he looks to. That alone makes him seem turned.
    const double shift = p.turn * 3.2;
    {
        const Canvas::Keep state = canvas.keep();
        canvas.move(shift, 0);
        mouth(canvas, p);
        for (const double side : {-1.0, 1.0}) {
            eye(canvas, p, side * 16, side);
            brow(canvas, p, side * 16, side);
        }
        // The nose moves 1.2 further, 4.4 in all, because it stands out from the face. The mark
        // comes last, so that a patch covers the finished eye.
        canvas.move(p.turn * 1.2, 0);
        nose(canvas, p);
        mark(canvas, p);
    }
    hairFront(canvas, p);
    if (p.headband)
        headband(canvas, p);
    drawHat(canvas, p);
}

// The hanging hair goes first and the head last, with the body between them: long hair falls
// behind the shoulders, and the chin hides the upper end of the neck.
void drawBust(Canvas& canvas, const Person& p)
{
    hairBehind(canvas, p);
    {
        const Canvas::Keep state = canvas.keep();
        // Lifts the shoulders towards the head. The clothes reach down to 140 or 190 even so, past
        // the 84 where a portrait normally ends, so a larger "down" still finds cloth.
        canvas.move(0, -10);
        // The neck lies on the edge of a jersey but under a shirt, whose throat and collar have to
        // cover it.
        if (p.dress == Dress::jersey) {
            jersey(canvas, p);
            neck(canvas, p);
        } else {
            neck(canvas, p);
            p.dress == Dress::coach ? coachShirt(canvas, p) : reporterSuit(canvas, p);
        }
    }
    drawHead(canvas, p);
}

// Gives code outside this file the hanging hair on its own, so that it can put a body between that
// and drawHead.
void drawHairBehind(Canvas& canvas, const Person& p)
{
    hairBehind(canvas, p);
}

// For a head without a body: ribbons and feathers first, then the hanging hair, then the head over
// both.
void drawWholeHead(Canvas& canvas, const Person& p)
{
    drawBehindHat(canvas, p);
    hairBehind(canvas, p);
    drawHead(canvas, p);
}

void drawHeadFromSide(Canvas& canvas, const Person& p)
{
    // Long hair falls only behind a face that looks to the right.
    const auto draw = [&](void (*hair)(Canvas&, const Person&)) {
        // Hair::lady is cut to the full width above -24 and to what lies left of 10 below it. The
        // clip ends with each call, so it touches nothing but the hair.
        const Canvas::Keep state = canvas.keep();
        if (p.hair == Hair::lady)
            canvas.polygon({-60, -70, 60, -70, 60, -24, 10, -24, 10, 90, -60, 90}).clip();
        hair(canvas, p);
    };
    drawBehindHat(canvas, p);
    draw(hairBehind);
    facePath(canvas, p);
    canvas.paint(body(p.skin));
    beard(canvas, p);
    {
        // A loose beard belongs to the front of the face, so it is moved to the right and
        // squeezed: its middle goes to 12 and a point at 20 to 26.8.
        const Canvas::Keep state = canvas.keep();
        canvas.move(12, 0);
        canvas.scale(0.74, 1);
        looseBeard(canvas, p);
    }
    {
        // The features of the front view, squeezed to 0.62 around 17, serve for the side as well.
        // The eyes, at 17 on either side, end up at about 6.5 and 27.5. The nose isn't among them,
        // as it has to stand out of the outline; the path after this block draws it.
        const Canvas::Keep state = canvas.keep();
        canvas.move(17, 0);
        canvas.scale(0.62, 1);
        mouth(canvas, p);
        for (const double side : {-1.0, 1.0}) {
            eye(canvas, p, side * 17, side);
            brow(canvas, p, side * 17, side);
        }
    }
    canvas.path("M34-4C38 3 45 10 44 14 42 18 36 18 33 17Z").paint(body(p.skin, 0.6));
    draw(hairFront);
    // Hair on the side of the head, which the front view doesn't have: it fills the space between
    // the hair line and the back. On cropped styles it is partly transparent, so that the skin
    // shines through.
    if (p.hair != Hair::bald) {
        const bool cropped = p.hair == Hair::buzz || p.hair == Hair::fade || p.hair == Hair::flatTop
            || p.hair == Hair::mohawk || p.hair == Hair::curls;
        canvas.path("M2-50C8-36 4-22 2-12-2-8-6-8-9-4-11 6-12 14-16 22-24 26-30 22-33 14-40-14-36-52 2-50Z");
        cropped ? canvas.fill(p.hairColour.alpha(0.8)) : canvas.fill(p.hairColour);
    }
    if (p.headband)
        headband(canvas, p);
    // Seen from the side the ear sits near the middle of the head, so it comes after the hair and
    // lies on it.
    if (!p.woman) {
        const Canvas::Keep state = canvas.keep();
        canvas.move(-6, 3);
        canvas.path("M-6-12C2-17 9-11 7-3 6 4 3 13-3 13-8 11-8-6-6-12Z").paint(body(p.skin, 0.7));
    }
    drawHat(canvas, p);
}

namespace {

// `turn` moves the hair to the left, so that some of the right cheek is seen.
void backOfHead(Canvas& canvas, const Person& p, double turn)
{
    // Ears and skull stay in place, and only what follows the move below is shifted: hair,
    // headband and hat. So they slide together over a skull that shows its cheek on the right.
    if (!p.woman)
        ears(canvas, p);
    facePath(canvas, p);
    canvas.paint(body(darker(p.skin, 0.08)));
    const Canvas::Keep state = canvas.keep();
    canvas.move(-turn, 0);
    if (p.hair != Hair::bald) {
        const bool cropped = p.hair == Hair::buzz || p.hair == Hair::fade || p.hair == Hair::flatTop
            || p.hair == Hair::mohawk;
        canvas.path(
            "M-35-8C-38-40-24-56 0-56 24-56 38-40 35-8 34 8 29 22 24 28 10 33-10 33-24 28-29 22-34 8-35-8Z");
        cropped ? canvas.fill(p.hairColour.alpha(0.75)) : canvas.paint(hairLook(p.hairColour));
        curlLights(canvas, p.hairColour, 30, 34, -14, 24);
    }
    // Here the hanging hair comes after the head, because from behind it is the part nearest to
    // us. Hair::lady has its own shape below, since the one in hairBehind leaves the neck free.
    if (p.hair == Hair::afro || p.hair == Hair::bun || p.hair == Hair::dreads || p.hair == Hair::long_)
        hairBehind(canvas, p);
    if (p.hair == Hair::lady)
        canvas
            .path("M0-56C-30-56-42-34-42-4-42 26-42 52-34 78-14 84 14 84 34 78 42 52 42 26 42-4 42-34 30-56 "
                  "0-56Z")
            .paint(hairLook(p.hairColour));
    if (p.headband)
        headband(canvas, p);
    // The reverse of the order in front: ribbons and feathers now hang on our side of the hat and
    // have to cover it.
    drawHat(canvas, p, true);
    drawBehindHat(canvas, p);
}

}

void drawHeadFromBehind(Canvas& canvas, const Person& p)
{
    backOfHead(canvas, p, 0);
}

void drawHeadFromBehindLeft(Canvas& canvas, const Person& p)
{
    // Seven units to the left bare a strip of the cheek on the right, which is where he faces.
    backOfHead(canvas, p, 7);
}

// Makes the two painters, which are local to this file, known by name. At 96 by 116 both sides of
// a head give the same scale of 0.8, so it fills its picture without a spare margin.
std::vector<Kind> kinds::people()
{
    return {{"portrait", 130, 130, portrait}, {"head", 96, 116, head}};
}
