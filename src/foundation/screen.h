// What every screen hears of while it is shown: replies that have arrived, and the passing seconds.
#pragma once

#include <string_view>

#include "core/value.h"

class Screen {
public:
    virtual ~Screen() = default;

    // As a rule the event is the name of the reply that has just arrived, and the data the reply.
    virtual void updateUI(std::string_view /*event*/, const Value& /*data*/) { }
    virtual void updateTime() { } // once a second
};
