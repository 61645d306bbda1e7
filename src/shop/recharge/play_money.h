// Stands in for a payment channel, which only phones have: asks the user whether he wants to pay, and tells
// the game of it as the channel would. The orders are those of the server that runs on the user's own
// machine.
#pragma once

#include <string>

namespace playMoney {

// For one of the channels that the recharge screen has packages for: "velmor" or "appstore", or "itools" and
// the like. The services' settings have to be there.
void install(const std::string& channel);

}
