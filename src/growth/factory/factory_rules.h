// What the drink factory's screens have in common: the user's factory as the server has last told of it, its
// machines, and the prices of not waiting.
#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "core/value.h"
#include "engine/widgets/widget.h"

namespace factory {

Value info(); // the healthcenter_info of the last reply about it
Value base(); // the factory's row in the tables, for what its level doesn't change
int secondsUntil(const Value& serverTime); // 0 when it has passed or nobody has told of one
std::string searchPrice();                 // for the next search for others to rob

// What it costs to end the wait between two robberies now.
int cooldownPrice(int seconds);

// A machine's place: what it makes and what its next level costs, or what it costs to unlock it. The user
// taps "Button_add" or "Button_add_0".
Value modelOf(const Value& machine); // its row in the table of machines
std::shared_ptr<Widget> machine(std::string_view layout, std::string_view levelLabel, const Value& machine);
std::shared_ptr<Widget> lockedMachine(std::string_view layout, int slot);
int unlockPrice(int slot);

}
