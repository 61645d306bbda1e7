// The orders that the user has paid for and the game server hasn't acknowledged yet: the only trace of his
// money. Each is a line that holds his access to the payment channel, so they lie encrypted and are never
// logged.
#pragma once

#include <string>

namespace paidOrders {

std::string first(); // whose turn it is to be acknowledged; "" when there is none
void removeFirst();
bool add(const std::string& order); // behind the others, and only once; false when the disk refuses it

}
