// Lists of what has happened grow upwards: the oldest stands at the bottom and the newest on top.
#pragma once

#include <string_view>

#include "core/value.h"
#include "engine/widgets/scroll_view.h"

namespace guild {

Value oldestFirst(const Value& entries, std::string_view timeField);
void stackRows(ScrollView& list, double gap); // each on the one before; with a gap below 0 they overlap

}
