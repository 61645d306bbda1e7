// Which skill belongs to a player, and which items evolve him.
#pragma once

#include "core/value.h"

namespace UserTableManager {

// The row of each player's skill, by player id. The skill's id stands in the field "id".
const Value& getPlayerToSkill();
void PlayerToSkill();

// Lists of rows of gp_player_data, by player id. Each row's item id stands in the field "key".
Value getPlayerToGP();

}
