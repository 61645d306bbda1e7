// The user's settings: whether he wants to hear music and sound effects.
#pragma once

#include "foundation/screens/basic_layer.h"

class GameSetLayer : public BasicLayer {
public:
    GameSetLayer();
};
