// What a player's equipment, his titles and his superstar level add to his own attributes.
#pragma once

#include <array>

#include "core/value.h"
#include "foundation/user/role.h"
#include "players/role_update.h"

namespace players {

using Bonuses = std::array<double, role_update::attributes.size()>; // in the order of role_update::attributes
Bonuses bonusesOf(const Role& role);

}
