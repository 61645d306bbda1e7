// What a stage may bring, shown beside it in every mode.
#pragma once

#include <vector>

#include "core/value.h"
#include "engine/stage/node.h"

namespace modes {

// Fills the layout's icons "Equipment-Icon-level-01" to "-05" without gaps, and hides those that are left
// over.
void showRewards(const Node& layout, std::vector<Value> things);

Value iconOf(const Value& package); // it shows one thing of what may be in it

}
