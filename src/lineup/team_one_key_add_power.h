// The popup in which the user lets a whole lineup drink: how much energy it lacks, and what that takes.
#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "foundation/screens/basic_layer.h"

class TeamOneKeyAddPower : public BasicLayer {
public:
    TeamOneKeyAddPower(std::string_view teamType, std::function<void()> refreshed);

private:
    void showShortage();
    void drink();

    const std::string teamType;
    const std::function<void()> refreshed;
};
