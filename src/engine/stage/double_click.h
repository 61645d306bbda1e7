// A double click never hits two things: its second press isn't meant for what the first one has brought
// there. Who goes on clicking is never locked out: soon he means what he sees.
#pragma once

#include <string>

#include "engine/pictures/geometry.h"

class DoubleClick {
public:
    void look(double now); // at the window for events, while the game isn't busy
    double lastLook() const { return looked; }

    // A press that came at the earliest then: is it for what lies there now?
    bool isMeant(Vec2 point, double earliest);
    // Was the last one that was meant the second of a double click on the same thing?
    bool isSecond() const { return second; }
    void drop(); // one that nobody hears of, since the game is waiting or another scene comes
    void lift(Vec2 point, bool wasHeard); // most things happen only then

private:
    std::string hit;      // what the last press that was meant has found
    Vec2 pressed, lifted; // where that one began, and where the last of all ended
    double looked = 0;
    // Since when he can see what has come of the last click, of the last one that was meant, and of the last
    // one that began a double click.
    double seen = 0, seenHit = 0, seenFirst = 0;
    bool second = false;
};
