// A finished match, played again from its report to see whether it comes out the same.
#pragma once

#include <array>
#include <optional>
#include <vector>

#include "core/value.h"
#include "match/simulation/records.h"

namespace simulation {

struct ReplayTurn {
    std::optional<ActiveCasts> casts; // a turn without them cannot be replayed
    Substitutions subs;
    std::vector<int> strategistCalls; // how many of the user's casts came before each
};

// What a report says about the decisions of its match; everything else follows from seed and input.
struct Replay {
    std::optional<double> seed;
    std::optional<std::array<double, 2>> scores;
    std::vector<ReplayTurn> turns;

    const ReplayTurn& turn(int number) const; // throws when the report has none
};

// Takes anything: what isn't as it should be is missing, or names a slot that nobody holds.
Replay readReplay(const Value& report);

}
