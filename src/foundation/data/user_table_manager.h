// Which skill belongs to a player.
#pragma once

#include "core/value.h"

namespace UserTableManager {

// The row of each player's skill, by player id. The skill's id stands in the field "id".
const Value& getPlayerToSkill();
void PlayerToSkill();

}
