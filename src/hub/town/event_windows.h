// The ways into the windows of events and shops. What they show is asked for first; when the server refuses
// any of it, the user has been told why and nothing opens.
#pragma once

#include "core/value.h"

namespace eventWindows {

bool hasTotalPay(); // there are rewards for what has been paid in all

void openCheckIn();
void openDiamondShop();
// Rewards for what has been paid count as an activity of their own while there are any.
inline constexpr int totalPayActivity = 50000;
bool isActivityOpen(int id); // it has a page in the activity window

void showActivityList(); // when there are any
void openActivities();
// The activity window at one of them. When that is over the user is told, and sees the list of the others.
void jump_activitie_main_layer(int activity);
bool openNewYear(const Value& activity = {}); // at a certain one; false when it is over
void openChristmas();

}
