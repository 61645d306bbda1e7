// What a day of the carnival gives: something cheap for the first who buy it, a gift for coming, and one for
// what the user has paid so far.
#pragma once

#include <functional>

#include "engine/widgets/scroll_view.h"
#include "events/carnival/carnival.h"

// `leave` is called when he has gone to pay.
void showDailyGifts(ScrollView& list, const Carnival& carnival, int day, std::function<void()> leave);
