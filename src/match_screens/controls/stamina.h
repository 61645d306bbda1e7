// How tired a player is: five blocks or a bar, and a light beside them, in green, yellow or red.
#pragma once

#include "engine/widgets/widget.h"
#include "foundation/effects/effect.h"
#include "match/court/player.h"

inline constexpr double freshAbove = 60; // percent of energy: whoever has less isn't green any more

EffectPtr staminaLight(); // to stand beside the blocks

// `power` is the widget of that name in a layout: it has the blocks, or the bar of the Three-Kingdoms
// campaign.
void showStamina(const Widget& power, Effect& light, const court::Player& player);
