// Asks whether the ladder is to begin anew, and celebrates when it does.
#pragma once

#include <functional>

#include "foundation/basic_layer.h"

class NewGameScheduleLayer : public BasicLayer {
public:
    // After `start` it stays until the new schedule is shown.
    NewGameScheduleLayer(std::function<void()> start, std::function<void()> cancel);
};
