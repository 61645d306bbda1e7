// The ways on which users get to their screens: the server has told what a screen shows, and one about a
// player or a thing shows one that the user has. On the way he may found a guild or play a match.
#pragma once

#include <string_view>

#include "foundation/scenes/scene_manager.h"

namespace app {

// Whoever can't get in has been told why.
void enter(scene_mode scene);
bool openPopup(std::string_view name, const Value& argument); // false when nothing has opened

}
