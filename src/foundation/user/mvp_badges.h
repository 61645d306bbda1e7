// The badges of the all-star challenge's most valuable players, which make them stronger.
#pragma once

#include <vector>

#include "core/value.h"

// Rows of the table `mvp_buff`: 1 west and 2 east player of the week, 3 west and 4 east player of the month.
std::vector<int> getMVPInfo(const Value& player);
