// What the user sees while a match or the town is being loaded: a tip, and a bouncing ball with his club's
// badge.
#pragma once

#include <memory>

#include "foundation/screens/basic_layer.h"

namespace mylib {

// It keeps all touches from what lies below. The caller adds it to a scene and removes it.
std::shared_ptr<cUIBaseLayer> addLoadingInfoLayer();

}
