// What the screens on which a player gains a star have in common: what it takes, and what changes by it.
#pragma once

#include "engine/stage/node.h"
#include "foundation/user/role.h"
#include "players/stars/star_costs.h"

namespace players {

void showStarCost(const Node& screen, const StarCost& cost, double fragments, double materials);
void showStarGrowth(const Node& screen, const Role& before, const Role& after); // his records

// What the server has told of a player who has just gained it goes into his record.
void takeStar(const Value& player, const Value& told);

}
