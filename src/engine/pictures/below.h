// What lies below a popup or a whole screen and need not be drawn, which without a graphics card takes half
// of a frame's time: nobody sees what an opaque picture covers, and while a list in a popup scrolls, all
// below the popup's dark sheet stands still as one picture. Only the drawing modules include this.
#pragma once

#include "engine/pictures/graphics.h"

class Below {
public:
    // For each frame of the window. That it looks like the last one is a guess: when a frame has been drawn
    // and still hides, what it waits for has gone, and it is to be drawn once more.
    void begin(const graphics::Target& window);
    bool isHiding() const { return waitsFor != Kind::none; } // what is drawn now

    // These are drawn next.
    void cover();    // an opaque picture that fills the window
    void sheet();    // a dark one through which the rest is seen
    void scrolled(); // a view that has moved since the last frame

private:
    enum class Kind { none, cover, sheet };
    void keep();
    void show();

    graphics::Target target;
    Kind waitsFor = Kind::none;
    int covers = 0, sheets = 0, scrollsOver = 0; // so far in this frame; the last is a sheet's number
    int lastCover = 0, movedOver = 0;            // the same of the last frame; 0: none
    int stillBelow = 0;                          // which sheet all stands still below; 0: none

    // The picture.
    GLuint texture = 0;
    int madeIn = 0;
    int keptBelow = 0; // which sheet; 0: there is no picture
    double keptAt = 0;
};

Below& belowPopup();
