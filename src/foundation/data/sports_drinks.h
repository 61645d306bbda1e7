// Which drinks give players their energy back. The game shows what its server takes, each by its own copy of
// the design tables.
#pragma once

#include <array>
#include <functional>
#include <optional>

#include "core/value.h"
#include "foundation/data/thing_ids.h"

namespace sports_drinks {

using Counts = std::array<int, thing_ids::energyDrinks.size()>; // small, middle and large ones

// Large ones first, as many as fit; one more of a size only where all the smaller ones don't suffice for the
// rest. `held` tells how many the user has of one. Nothing when all together are too few.
std::optional<Counts> needed(double energy, const Value& items, const std::function<double(int)>& held);

}
