// A picture behind a whole scene, as large as it takes to leave no edge.
#pragma once

#include <string_view>

#include "engine/stage/stage.h"

void addBackdrop(Scene& scene, std::string_view picture);
