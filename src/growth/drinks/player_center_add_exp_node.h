// A player who is given potions: each brings him experience, and with enough of it the next level.
#pragma once

#include "growth/drinks/drinking_player.h"

class PlayerCenterAddExpNode : public DrinkingPlayer {
public:
    PlayerCenterAddExpNode(PlayerCenterNodeLayer& card, Drinks& drinks);

private:
    bool accepts(const Drink& potion) const override;
    void take(double experience) override;
    bool tell(const Value& amounts) override;
    void show();

    const double highest; // level that players may reach at the user's
    double level, experience;
    double headroom = 0; // what he can still gain
};
