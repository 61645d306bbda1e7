// A double or triple click is one click. Whoever clicks again before he can have taken in what his last click
// has done clicks in vain, if something else lies under his finger by now, or if that click has done what one
// click does: paid for something, used it up or switched it (stage::ignoreDoubleClick). All this counts from
// when he can see it, however late that is. Whoever clicks on and on means it: after half a second he is
// heard each time on the same thing, and on a new one as soon as he can have seen it; on what takes taps
// anywhere, as a speech does, from the start.
#pragma once

#include <string>

#include "engine/pictures/geometry.h"

class DoubleClick {
public:
    // Before each frame's events: on the screen is what all clicks so far have done.
    void look(double now);

    // The finger has come down since the look before. Does it press what lies there? The same thing can be
    // held, and a list be scrolled, even when a click is in vain.
    bool press(Vec2 point);
    bool lift(Vec2 point); // was it a click of its own?
    void ignoreRest() { isDone = !goesOn; }

private:
    std::string hit;      // what the last click of its own has found
    Vec2 pressed, lifted; // where that one began, and where the last of all ended
    double looked = 0, earliest = 0;
    // Since when he can see what has come of the last click, of the last one of its own, and of the first of
    // several quick ones.
    double seen = -1, seenHit = -1, seenFirst = -1; // before the first look
    bool isOwn = false, isFirst = false;            // the click under way
    bool isDone = false;                            // what one click does
    bool goesOn = false;                            // he wants it again and again
};
