// A player who is given potions: each brings him experience, and with enough of it the next level.
#pragma once

#include "growth/drinks/drinking_player.h"

class PlayerCenterAddExpNode : public DrinkingPlayer {
public:
    PlayerCenterAddExpNode(PlayerCenterNodeLayer& card, Drinks& drinks);

private:
    bool accepts(const Drink& potion) const override;
    void take(double experience) override;
    void read(const Role& role) override;
    bool tell(const Value& amounts) override;
    void grow(double gained) override;
    void show() override;

    const double highest; // level that players may reach at the user's
    double level = 1, experience = 0;
    double headroom = 0; // what he can still gain
};
