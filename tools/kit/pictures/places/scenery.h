// What the arenas have in common: spectators, beams of light, boards.
#pragma once

#include "wish.h"

namespace scenery {

// Rows of spectators, growing towards the viewer; every second one wears the club's colour.
struct Stand {
    double left, right, top, bottom;
    double farSize, nearSize;   // of a head
    double farLight, nearLight; // 0 to 1
    double blur = 1;            // more of it for what only lies behind a screen
};
void crowd(Canvas& canvas, const Stand& stand, const Colour& night, const Colour& club, Dice& dice);

// One of them; x and y are the head's middle.
void fan(Canvas& canvas, double x, double y, double head, const Colour& shirt, const Colour& skin,
    const Colour& hair, bool armsUp);

// One row of them, with gaps through which the next one is seen, as high as the picture.
void fans(Canvas& canvas, double head, bool armsUp, Dice& dice);

void beam(Canvas& canvas, double x, double y, double lean, double length, double width, const Colour& colour);

// Darkens the corners, so that the eye stays in the middle.
void vignette(Canvas& canvas, const Colour& colour, double strength, double reach);

}
