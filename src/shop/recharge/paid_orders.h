// The orders that the user has paid for and the game server hasn't acknowledged yet: the only trace of his
// money. Each is a line that begins with its number and holds his access to the payment channel, so they lie
// encrypted and are never logged.
#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace paidOrders {

std::string numberOf(std::string_view order);

// The oldest first. Those that the server has refused wait apart, so that they don't hold up the others.
std::vector<std::string> waiting();
std::vector<std::string> refused();

bool add(const std::string& order); // only once; false when the disk refuses it
void setAside(const std::string& number);
void remove(const std::string& number);

}
