// Asks whether the ladder is to begin anew, and celebrates when it does.
#pragma once

#include <functional>

#include "foundation/screens/basic_layer.h"

class NewGameScheduleLayer : public BasicLayer {
public:
    // `start` says whether the ladder has begun anew, which opens its screen again. If not, the question
    // stays.
    NewGameScheduleLayer(std::function<bool()> start, std::function<void()> cancel);

    bool showAnew() override;

private:
    void celebrate();

    const std::function<bool()> start;
};
