// What both pages of signing in are made of: a cell for each day with what it gives, six abreast.
#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/widgets/panel.h"
#include "engine/widgets/scroll_view.h"

namespace rewardCells {

// Fills an empty list with that many cells.
std::vector<Widget*> addTo(ScrollView& list, int count);

void showReward(Widget& cell, const Value& id, double count);
void showCount(Widget& cell, double count);
void markDone(Widget& cell); // the reward has been taken

// A tooltip in the middle of the screen, until the user taps. It is made for the sheet that takes his tap.
void explain(const std::function<std::shared_ptr<Panel>(const Widget& sheet)>& makeTip);

}
