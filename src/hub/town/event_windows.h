// The ways into the windows of events and shops. What they show is asked for first; when the server refuses
// any of it, the user has been told why and nothing opens.
#pragma once

#include "core/value.h"

namespace eventWindows {

bool hasTotalPay(); // there are rewards for what has been paid in all

void openCheckIn();
void openDiamondShop();
void openActivities(const Value& activity = {}); // at a certain one, by its id
bool openNewYear();                              // false when it is over
void openChristmas();

}
