// A row of a list from which a player gets something that only one of them can have, as a piece of equipment.
#pragma once

#include "core/value.h"
#include "engine/widgets/widget.h"

namespace players {

// Says who has it now, if anybody, and shows the button that takes it from this player or gives it to him.
void showHolder(const Widget& row, const Value& holder, const Value& player);

}
