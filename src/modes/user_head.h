// How other users show themselves: as one of their players, or as their club.
#pragma once

#include "core/value.h"
#include "engine/image.h"

namespace modes {
void showUserHead(Image& image, const Value& head); // the portrait's id; who has none gets the usual one
}
