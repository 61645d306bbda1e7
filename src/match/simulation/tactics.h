// What the coaches' tactics and the players' standing talents make of the teams.
#pragma once

#include "match/simulation/match.h"

namespace simulation {

// Every value anew: base and equipment, then auras, then tactics, then powers and preferences. Due at
// the start of a quarter and after substitutions.
void calcAll(Match& match, int quarter);

// The set of auras that hold without regard to the quarter, or those of one quarter.
void applyAura(std::array<Team, 2>& teams, std::optional<int> quarter);

// Half 1 is quarters 1 and 2.
void applyTactics(std::array<Team, 2>& teams, int half, const Tables& tables);

}
