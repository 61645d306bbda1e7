// What a player's stars cost.
#pragma once

#include "core/value.h"

namespace players {

inline constexpr int mostStars = 5;

struct StarCost {
    double fragments = 0, gold = 0;
    Value material; // its id, another one for each position; none when the table names none
    double materials = 0;
    Value substitute; // an item that stands in for fragments, and how many of it do; none when there is none
    double substitutes = 0;
};
// Of reaching so many stars, from 1 to 5.
StarCost starCost(const Value& player, int stars);

}
