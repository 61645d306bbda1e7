// Which of the user's sports drinks a tired lineup needs.
#pragma once

#include <array>
#include <vector>

#include "core/value.h"

namespace lineup {

double missingEnergy(const std::vector<Value>& players); // of all of them together

struct Drink {
    double energy; // that one bottle gives
    double held;
};
using Drinks = std::array<Drink, 3>; // small, middle and large bottles
Drinks heldDrinks();
double energyOf(const Drinks& drinks); // all that is held

// How many of each will be drunk, as far as can be told: the server decides.
using Portions = std::array<double, 3>;
Portions portionsFor(double energy, const Drinks& drinks);

}
