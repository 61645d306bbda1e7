// What the town remembers from one visit to the next, whoever plays. Where he has left the map is forgotten
// with the user.
#pragma once

#include "hub/town/notices.h"

struct TownMemory {
    bool isButtonScroll = true; // the menus are out
    bool isFirstVisit = true;   // until the user has read what is new, which takes a visit without tutorial
    bool canPower = false;      // it is time for a meal
    Notices notices;
};

TownMemory& townMemory();
