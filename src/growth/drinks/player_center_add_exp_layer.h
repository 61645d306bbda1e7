// The user gives experience potions to his players.
#pragma once

#include "growth/drinks/drinks_layer.h"

class PlayerCenterAddExpLayer : public DrinksLayer {
public:
    PlayerCenterAddExpLayer();
    void onEnter() override;

private:
    void tabTapped() override;
    void cardReleased() override;
};
