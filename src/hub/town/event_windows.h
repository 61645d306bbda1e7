// The ways into the windows of events and shops. What they show is asked for first; when the server refuses
// any of it, the user has been told why and nothing opens.
#pragma once

#include <memory>

#include "core/value.h"
#include "engine/stage/node.h"

namespace eventWindows {

bool hasTotalPay(); // there are rewards for what has been paid in all

void openCheckIn();
void openDiamondShop();
// Rewards for what has been paid count as an activity of their own while there are any.
inline constexpr int totalPayActivity = 50000;
bool isActivityOpen(int id); // it has a page in the activity window

void showActivityList(); // when there are any
// These answer the window. When its events are over, the user is told.
std::shared_ptr<Node> openActivities();
// The activity window at one of them. When that is over he sees the list of the others.
std::shared_ptr<Node> jump_activitie_main_layer(int activity);
bool isNewYearOn();
std::shared_ptr<Node> openNewYear(const Value& activity = {}); // at a certain one
std::shared_ptr<Node> openChristmas(const Value& activity = {});

}
