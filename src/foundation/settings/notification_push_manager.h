// Reminders that the phone shows while the game is closed: free action points at lunch and at dinner. Where
// there is no phone nothing is scheduled.
#pragma once

#include "foundation/device/game_config.h"

namespace NotificationPushManager {

using game_config::Platform;

// Schedules the reminders of today and tomorrow. Calling it again adds none twice.
void registeNotification_ACTIONPOINT_GAIN(Platform platform = game_config::targetPlatform);
// Schedules tonight's reminder, on the user's first day.
void registeNotification_DANVEL_GAIN(Platform platform = game_config::targetPlatform);

void reset(); // forgets which ones have been scheduled

}
