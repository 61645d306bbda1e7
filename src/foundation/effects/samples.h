// Every effect of the catalogue once, for showing them side by side. Where pictures are put in that screens
// make shortly before, packaged ones are seen.
#pragma once

#include <functional>
#include <string_view>
#include <vector>

#include "foundation/effects/effect.h"

namespace cFX {

struct Sample {
    std::string_view creator, caption;
    bool loops;                                   // shown all the time, others when they are asked for
    std::function<std::vector<EffectPtr>()> make; // one of each kind
    bool together = false;                        // they are one effect
};
const std::vector<Sample>& samples();

}
