// Questions that name a price. While one stands there the price may change, as when a new day begins or an
// answer comes late. Who says yes pays what he has read, or is asked again.
#pragma once

#include <functional>

#include "core/value.h"

namespace price_question {

using Action = std::function<void()>;
// What the user reads of the price, as it is now. Nothing when there is nothing to ask any more, which counts
// as a no.
using Terms = std::function<Value()>;
void ask(const Terms& text, const Action& pay, const Action& decline = {}); // by an alert

// By a popup with a layout of its own.
using Popup = std::function<void(const Value& terms, const Action& yes)>;
void askBy(const Popup& open, const Terms& terms, const Action& pay, const Action& decline = {});

}
