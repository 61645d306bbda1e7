// When events run stands in the table `limit_time`. Each start brings it with the update; who plays on over
// midnight gets the new one by itself, without any other of the update's files.
#pragma once

#include <functional>

namespace eventDates {

// Calls back when they are here, and soon in any case: without them the game goes on with those that it has.
void readAnew(std::function<void()> then);

}
