// What the town remembers from one visit to the next.
#pragma once

#include "hub/town/notices.h"

struct TownMemory {
    static constexpr double INIT_SCROLL_X = -138; // after each login

    double ui_scroll_x = INIT_SCROLL_X; // the map's offset: 0 at its left end, negative to the right of that
    bool isButtonScroll = true;         // the menus are out
    bool isFirstVisit = true; // until the user has read what is new, which takes a visit without tutorial
    bool canPower = false;    // it is time for a meal
    Notices notices;
};

TownMemory& townMemory();
