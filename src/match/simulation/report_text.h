// The match report as JSON, as the game stores, stages and submits it.
#pragma once

#include <string>

#include "core/value.h"
#include "match/simulation/records.h"

namespace simulation {

// Its fields, and those of each turn, always stand in the same order.
std::string writeReport(const MatchReport& report);

// A report that came whole from the game server. Fields that it lacks are as in an empty one.
MatchReport readReport(const Value& report);

}
