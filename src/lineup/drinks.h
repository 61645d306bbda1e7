// Which of the user's sports drinks a tired lineup needs.
#pragma once

#include <array>
#include <vector>

#include "core/value.h"
#include "foundation/user/sports_drinks.h"

namespace lineup {

double missingEnergy(const std::vector<Value>& players); // of all together who may drink

// How many of each will be drunk, as far as can be told: the server decides.
using Portions = std::array<double, 3>;
Portions portionsFor(double energy, const sports_drinks::Drinks& drinks);

}
