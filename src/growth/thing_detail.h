// Tells about the chosen one of the things that lie in a grid: what it is, how many the user has, and its
// price.
#pragma once

#include "core/value.h"
#include "engine/widgets/widget.h"

// The entry is {item_template_id, item_count}. What isn't there, or is in no table, leaves the panel empty.
void showThing(const Widget& panel, const Value& entry);
