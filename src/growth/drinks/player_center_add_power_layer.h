// The user gives sports drinks to his players.
#pragma once

#include "growth/drinks/drinks_layer.h"

class PlayerCenterAddPowerLayer : public DrinksLayer {
public:
    PlayerCenterAddPowerLayer();
    void onEnter() override;

private:
    void holdEnded() override;
    void closing() override;
};
