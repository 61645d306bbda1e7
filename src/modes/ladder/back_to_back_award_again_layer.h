// Offers a second draw from the chest of a round, for diamonds.
#pragma once

#include "foundation/screens/basic_layer.h"

class BackToBackAwardAgainLayer : public BasicLayer {
public:
    explicit BackToBackAwardAgainLayer(int round);
};
