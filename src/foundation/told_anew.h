// Compares what the server tells anew with what was known before.
#pragma once

#include "core/value.h"
#include "foundation/open_screens.h"

namespace told_anew {

// But for what passes by itself: clocks go on, and balances are told apart.
bool saysTheSame(const Value& before, const Value& now);
void takePassing(const Value& known, const Value& told); // where they say the same otherwise

bool isReply(std::string_view key); // in the reply cache, where screens keep things for each other, too

// What is known now of the user.
struct Known {
    Value replies, balances;
};
Known known();

struct Difference {
    open_screens::Keys replies; // that say something else now
    bool isRicherOrPoorer = false;
};
Difference since(const Known& before);

}
