// A player who is given sports drinks, which bring back the energy that matches have taken.
#pragma once

#include "growth/drinks/drinking_player.h"

class PlayerCenterAddPowerNode : public DrinkingPlayer {
public:
    PlayerCenterAddPowerNode(PlayerCenterNodeLayer& card, Drinks& drinks);
    ~PlayerCenterAddPowerNode() override;

private:
    bool accepts(const Drink& drink) const override;
    void take(double gained) override;
    void read(const Role& role) override;
    void grow(double gained) override;
    bool tell(const Value& amounts) override;
    void cover(bool on);
    void show() override;

    const double full;
    double energy = 0;
    const Vec2 barPlace; // in the roster
    const Size barSize;
};
