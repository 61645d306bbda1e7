// What other screens need of matches: how the last one has gone, the way to its result and out of it.
#pragma once

#include <string>

#include "core/value.h"
#include "match/court/kinds.h"
#include "match/simulation/records.h"

namespace sceneGame {

struct Played {
    court::MATCH_MODE match_mode = court::MATCH_MODE::JRV;
    simulation::MatchReport report;           // whole
    std::string input_data_for_battle_report; // both teams as they were described to the simulation, in JSON
};
Played& played(); // before the result screen is opened it is filled in

// Over the match that is on the stage. Matches that the server has decided have no settlement.
void openMatchResultLayer(const Value& settlement = {});
// To the screen from which matches of this mode are started, or at least to the town.
void leave(court::MATCH_MODE mode);

}
