// Reading design tables whose cells list several things, or whose rows have an order.
#pragma once

#include <map>

#include "core/value.h"

namespace global_data {

// What a cell like "406014,406015" lists, each in its place; nothing for an empty cell.
Value cells(const Value& cell);

std::map<int, Value> inOrder(const Value& table); // its rows by their ids

}
