/*
 * Paints spectators and light onto a canvas that is handed in. A full stand is built row by row on
 * a canvas of its own, blurred and then laid over the picture, while a single row goes straight
 * onto the picture; both build their people from the same figure. Their chances come from the
 * caller's Dice, so each draw here moves on what the caller gets afterwards. The beam and the dark
 * border use no chance at all.
 */
#include "scenery.h"

#include <algorithm>
#include <array>
#include <cmath>

using colours::darker;
using colours::lighter;
using colours::mix;
using colours::white;

namespace {

constexpr std::array shirts{
    "#e9edf7", "#c8453f", "#3d63b8", "#d9a441", "#5b4a8a", "#2e3350", "#4d8f8a", "#8c94ad"};
constexpr std::array skins{"#f0c4a0", "#d29a70", "#9a6544", "#6a4330"};

}

namespace scenery {

// Every measure is a multiple of the head, so one figure serves all distances. It is painted from
// back to front: the shirt hides the lower ends of the arms, and the hair lies over the face.
void fan(Canvas& canvas, double x, double y, double head, const Colour& shirt, const Colour& skin,
    const Colour& hair, bool armsUp)
{
    if (armsUp) {
        cairo_move_to(canvas.pen(), x - head * 0.9, y + head * 1.4);
        cairo_line_to(canvas.pen(), x - head * 1.2, y - head * 0.8);
        cairo_move_to(canvas.pen(), x + head * 0.9, y + head * 1.4);
        cairo_line_to(canvas.pen(), x + head * 1.2, y - head * 0.8);
        canvas.stroke(skin, head * 0.42);
    }
    canvas.box(x - head, y + head * 0.75, head * 2, head * 2.6, head * 0.8).fill(shirt);
    canvas.ellipse(x, y, head * 0.56, head * 0.7).fill(skin);
    // With y pointing down, the arc from pi to two pi is the upper half, a cap on the head.
    cairo_arc(canvas.pen(), x, y - head * 0.12, head * 0.6, M_PI, 2 * M_PI);
    canvas.fill(hair);
}

void crowd(Canvas& canvas, const Stand& stand, const Colour& night, const Colour& club, Dice& dice)
{
    // A canvas of its own, so that the blur softens the people and leaves alone what is already in
    // the picture.
    Canvas people(canvas.width(), canvas.height());
    people.box(stand.left, stand.top, stand.right - stand.left, stand.bottom - stand.top)
        .fill(
            {{0, mix(night, colours::black, 0.35)}, {1, darker(night, 0.1)}}, 0, stand.top, 0, stand.bottom);
    // Rows go from the far end to the near one, so nearer people cover those behind. Each step is
    // 1.9 heads, which is why both head sizes must be above zero for the loop to end.
    for (double y = stand.top; y < stand.bottom;) {
        const double depth = (y - stand.top) / (stand.bottom - stand.top);
        const double head = stand.farSize + (stand.nearSize - stand.farSize) * depth;
        // The share of its own colour that each person keeps; the rest is the dark of the night.
        const double light = stand.farLight + (stand.nearLight - stand.farLight) * depth;
        const Colour dark = darker(night, 0.15);
        for (double x = stand.left + dice.between(0, head); x < stand.right;
             x += head * dice.between(2.0, 2.5)) {
            if (dice.chance(0.05))
                continue;
            // About one in eight jumps up by 0.8 of a head, the others vary by a quarter at most.
            // The limit of half a head below thus picks out the jumpers, and 0.12 * 0.7, some 8 in
            // 100, raise their arms.
            const double up = dice.chance(0.12) ? -head * 0.8 : dice.between(-0.25, 0.25) * head;
            const Colour shirt = mix(dark,
                dice.chance(0.5) ? lighter(club, dice.between(0, 0.25))
                                 : colours::fromHex(shirts[dice.pick(shirts.size())]),
                light);
            const Colour skin = mix(dark, colours::fromHex(skins[dice.pick(skins.size())]), light);
            fan(people, x, y + up, head, shirt, skin, mix(dark, colours::fromHex("#241a1c"), light),
                up < -head * 0.5 && dice.chance(0.7));
        }
        y += head * 1.9;
    }
    people.blur(std::max(0.8, stand.nearSize * 0.16) * stand.blur);
    canvas.draw(people, 0, 0);
    // One flash to 7000 square units, so 700 by 200 gives 20. They come after the blur and stay
    // crisp.
    const int flashes = static_cast<int>((stand.right - stand.left) * (stand.bottom - stand.top) / 7000);
    for (int n = 0; n < flashes; ++n) {
        const double x = dice.between(stand.left, stand.right), y = dice.between(stand.top, stand.bottom),
                     r = dice.between(3, 9);
        canvas.glow(x, y, r, r,
            mix(white, colours::fromHex("#8fd0ff"), dice.roll()).alpha(dice.between(0.3, 0.9)), 4,
            CAIRO_OPERATOR_ADD);
    }
}

void fans(Canvas& canvas, double head, bool armsUp, Dice& dice)
{
    const Colour night = style::colour("night");
    // A body is 2 heads wide and the steps are 4.2 to 5, which leaves gaps of 2.2 to 3 heads.
    for (double x = dice.between(0, 2) * head; x < canvas.width() + head; x += head * dice.between(4.2, 5)) {
        const Colour shirt = colours::fromHex(shirts[dice.pick(shirts.size())]),
                     skin = colours::fromHex(skins[dice.pick(skins.size())]);
        fan(canvas, x, head * dice.between(1.9, 2.3), head, mix(night, shirt, 0.82), mix(night, skin, 0.86),
            colours::fromHex("#1c1418"), armsUp && dice.chance(0.8));
    }
}

void beam(Canvas& canvas, double x, double y, double lean, double length, double width, const Colour& colour)
{
    // How bright a point is, from 0 to 1. The first test returns early outside the length and so
    // keeps the base of the power positive.
    const auto strength = [&](double px, double py) {
        const double at = (py - y) / length;
        if (at <= 0 || at >= 1)
            return 0.0;
        const double across = std::abs(px - x - lean * at) / (6 + width * at);
        // Full up to 0.75 of the half width, gone at 1.25; the next line rounds this slope, fades
        // it towards the end and lets it rise over the first twelfth.
        const double edge = std::clamp(1.25 - across, 0.0, 0.5) * 2;
        return edge * edge * (3 - 2 * edge) * std::pow(1 - at, 1.3) * std::min(1.0, at * 12);
    };
    const double left = std::min(x, x + lean) - width * 1.3, right = std::max(x, x + lean) + width * 1.3;
    canvas.shine({left, y, right - left, length}, strength, colour);
}

// An inner shadow without offset: strength is its opacity at the border and reach how far it
// spreads inwards.
void vignette(Canvas& canvas, const Colour& colour, double strength, double reach)
{
    canvas.box(0, 0, canvas.width(), canvas.height())
        .paint({.inside = {{colour.alpha(strength), 0, 0, reach}}});
}

}
