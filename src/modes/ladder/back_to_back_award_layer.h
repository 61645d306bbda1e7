// What lies in the chest of a round. Once the round is won, the user draws his share of it here.
#pragma once

#include "foundation/screens/basic_layer.h"

class BackToBackAwardLayer : public BasicLayer {
public:
    BackToBackAwardLayer(int round, bool isClaimable);

private:
    void showRewards(int round);
};
