// Keeps apps out that are too old for the servers. Only phones know a version of their own.
#pragma once

#include "foundation/device/game_config.h"

namespace versionGate {

enum class Stage { update, launch }; // it is passed twice, and says some things a little differently

// Whether the start may go on. If not, an alert follows that says why and ends the game.
bool isPassed(Stage stage, game_config::Platform platform = game_config::targetPlatform);

}
