// What a tactic learns while five players train it. The game and its server reckon alike, each from its own
// copy of the design tables.
#pragma once

#include "core/value.h"

namespace tactics_training {

// The experience that one player adds in an hour. `row` is that of his stars in the table
// tactics_player_exp: it names, for each rank, the highest level that still adds something.
inline double hourlyExperience(const Value& row, const Value& rank, double level)
{
    const Value ranks = row["rank"], levels = row["player_level"];
    for (std::size_t n = 1; n <= ranks.size(); ++n)
        if (ranks.at(n).number() == rank.number() && level <= levels.at(n).number())
            return row["exp_hour"].number();
    return 0;
}

}
