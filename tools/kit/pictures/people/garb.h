// What the clothes and hats of the Three Kingdoms are made of.
#pragma once

#include "canvas.h"
#include "style.h"

namespace garb {

inline const Colour bone = colours::fromHex("#f6ecd2");

inline Look plate(const Colour& metal)
{
    Look look = style::metal(metal, 1.1);
    look.line = style::ink(metal);
    look.lineWidth = 1.6;
    return look;
}

// Draws on the right what is written down, and its mirror image on the left.
template <class Drawing> void onBothSides(Canvas& canvas, Drawing draw)
{
    for (const double side : {-1.0, 1.0}) {
        const Canvas::Keep state = canvas.keep();
        canvas.scale(side, 1);
        draw();
    }
}

// An animal's tooth that hangs from x, y.
inline void tooth(Canvas& canvas, double x, double y, double length)
{
    canvas.polygon({x - 4, y, x + 4, y, x, y + length})
        .paint({.fill = gradient(bone), .line = colours::black.alpha(0.7), .lineWidth = 1});
}

}
