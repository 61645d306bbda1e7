// Tells the user that his lineup costs more than the salary cap allows, and leads to where he can raise it.
#pragma once

#include <functional>

#include "foundation/screens/basic_layer.h"

class TeamGongZiMaoAlert : public BasicLayer {
public:
    explicit TeamGongZiMaoAlert(const std::function<void()>& raised); // called after a purchase
};
