// A match of the league campaign in a list of those that drop something.
#pragma once

#include <string_view>

#include "engine/widgets/widget.h"
#include "modes/league/stage_map.h"

namespace players {

// Its name, the opponent, and how often it can still be played today. A tap anywhere on it leads there.
// `lock` is the layout that covers a match which isn't open yet.
void showStage(Widget& row, const league::Stage& stage, std::string_view logo, std::string_view lock);

}
