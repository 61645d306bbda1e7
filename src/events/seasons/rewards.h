// What the pages of the seasons' events show of their tables and rewards.
#pragma once

#include <string_view>

#include "core/value.h"
#include "engine/widgets/widget.h"

namespace seasons {

// A currency with a picture of its own, without the frame that things have. Pressing it explains the
// currency.
void showCurrency(Widget& icon, int currency, std::string_view picture);

// A list of {res_id, res_val} in the places "Background_Icon_1" to 4, with the counts in "num".
void showRewards(const Widget& row, const Value& rewards);

}
