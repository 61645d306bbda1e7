// The drinks that give players their energy back.
#pragma once

#include <array>

namespace sports_drinks {

struct Drink {
    double energy; // that one bottle gives
    double held;
};
using Drinks = std::array<Drink, 3>; // small, middle and large bottles

Drinks held();
double energyOf(const Drinks& drinks); // of all that are held

}
