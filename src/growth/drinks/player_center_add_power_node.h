// A player who is given sports drinks, which bring back the energy that matches have taken.
#pragma once

#include "growth/drinks/drinking_player.h"

class PlayerCenterAddPowerNode : public DrinkingPlayer {
public:
    PlayerCenterAddPowerNode(PlayerCenterNodeLayer& card, Drinks& drinks);

private:
    bool accepts(const Drink& drink) const override;
    void take(double gained) override;
    bool tell(const Value& amounts) override;
    void show();

    const double full;
    double energy;
};
