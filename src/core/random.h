// Chance outside of matches: loading tips, draws that only look random, shuffled lists. The match
// simulation has a generator of its own, which nothing here touches.
#pragma once

#include <cstdint>

namespace chance {

void seed(std::uint64_t seed);        // equal seeds give equal rows of numbers; the first seed is the time
int integer(int lowest, int highest); // both included
double fraction();                    // from 0 to below 1

}
