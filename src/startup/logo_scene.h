// The logo, shown for a moment before the game is launched.
#pragma once

#include "engine/stage/stage.h"

class sceneLogo : public Scene {
public:
    sceneLogo();
    static bool& shown(); // in this run
};
