// One of the ten places on the lineup screen: the player's card, and his energy below it.
#pragma once

#include "core/value.h"
#include "engine/widgets/bars.h"
#include "foundation/effects/effect.h"
#include "foundation/user/role.h"

class PlayerPlace {
public:
    // Without a player it is shown as a gap. Who is too tired is out of the back-to-back ladder.
    PlayerPlace(Widget& card, LoadingBar& bar, Node& heartPlace, const Role& player, bool inLadder);

    void showFresh() const; // unless he trains and may not drink

private:
    void showCard(const Role& player) const;
    void addMarks(const Role& player, bool inLadder) const;
    void showEnergy(double share) const;

    Widget& card;
    LoadingBar& bar;
    EffectPtr heart; // none while nobody is there
    bool trains = false;
};
