// Reminders that the phone shows while the game is closed: free action points at lunch and at dinner. Where
// there is no phone nothing is scheduled.
#pragma once

#include <set>
#include <string>

#include "foundation/game_config.h"

namespace NotificationPushManager {

using game_config::Platform;

// Those of today and tomorrow, each once.
void registeNotification_ACTIONPOINT_GAIN(Platform platform = game_config::targetPlatform);
// Tonight's, for who plays his first day.
void registeNotification_DANVEL_GAIN(Platform platform = game_config::targetPlatform);

struct State {
    std::set<std::string, std::less<>> registered; // for as long as the game runs
};
void reset();

}
