// Sweeping: what has been won before is won again without a match.
#pragma once

#include <functional>

#include "server/matches.h"

namespace server {

inline constexpr int sweepsAtOnce = 10;

struct Sweep {
    int tries; // that are left
    int cost;  // of a match, in action points
    std::function<Winnings()> winnings;
    Value extra; // a drop package, from which he gets a thing at the end
};

// As often as tries and the energy of his lineup allow; diamonds take the place of tickets that he lacks. The
// answer is the reply, with a settlement for each match.
Value sweep(const User& user, const Sweep& stage);

// The campaigns have some requests in common. These parts are about the Three Kingdoms.
Value sweepCity(const User& user, const Value& request);
Value buyCityTries(const User& user, const Value& request);

}
