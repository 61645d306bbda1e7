// Every effect of the catalogue once, for showing them side by side. Effects whose pictures are usually made
// by a screen show packaged ones here.
#pragma once

#include <functional>
#include <string_view>
#include <vector>

#include "foundation/effects/effect.h"

namespace cFX {

struct Sample {
    std::string_view creator, caption;
    bool loops; // it plays all the time; the others play when they are tapped
    std::function<std::vector<EffectPtr>()> make; // one of each kind
    bool together = false;                        // the kinds are parts of one effect
};
const std::vector<Sample>& samples();

}
