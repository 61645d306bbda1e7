// Chance outside of matches: loading tips, draws that only look random, shuffled lists. The match
// simulation has a generator of its own, which nothing here touches.
#pragma once

#include <cstdint>
#include <optional>

namespace chance {

// What CLUB_CHANCE says in the environment: with it every draw comes again, as the tests need it.
std::optional<std::uint64_t> given();
std::uint64_t now(); // that, or else the time in seconds: a seed for whatever is to differ each time

void seed(std::uint64_t seed);        // equal seeds give equal rows of numbers; the first one is now()
int integer(int lowest, int highest); // both included
double fraction();                    // from 0 to below 1

}
