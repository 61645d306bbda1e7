// What a VIP trial brings, and for which result. From here the user goes to his lineup.
#pragma once

#include <functional>
#include <string_view>

#include "core/value.h"
#include "foundation/screens/basic_layer.h"

class VipTrialStartLayer : public BasicLayer {
public:
    // `rewards` has two lists of texts: the conditions `desc`, and what each of them adds, `extra`.
    VipTrialStartLayer(
        std::string_view trial, std::string_view reward, const Value& rewards, std::function<void()> start);
};
