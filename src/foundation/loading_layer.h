// What the user sees while a match or the town is being loaded: a tip, and his club's badge on the bounce.
#pragma once

#include <memory>

#include "foundation/basic_layer.h"

namespace mylib {

// Takes every touch. Who shows it adds and removes it.
std::shared_ptr<cUIBaseLayer> addLoadingInfoLayer();

}
