// Which skill belongs to a player, and which items evolve him.
#pragma once

#include "core/value.h"

namespace UserTableManager {

// By player id; the skill's own row, with its id in the field "id". Made when first asked for, then kept.
const Value& getPlayerToSkill();
void PlayerToSkill();

// By player id: a list of rows of gp_player_data, with their item id in the field "key". Made anew each time.
Value getPlayerToGP();

void reset();

}
