// Puts into force what the update has brought, after checking it, and leads to the login.
#pragma once

#include <memory>

#include "engine/stage/stage.h"

namespace sceneLaunchLoaing {

// The scene that is seen meanwhile: an empty one when files are damaged, which an alert then tells, and the
// logo when it hasn't been shown yet.
std::shared_ptr<Scene> create();

}
