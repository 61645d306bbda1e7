// Reads a match that the game server has decided.
#pragma once

#include <string_view>

#include "match/simulation/records.h"

// From the deflated JSON that it sends. Throws std::runtime_error, with a text for the log, when that
// describes no match between two teams whose starters are known.
simulation::MatchReport readServerReport(std::string_view stream);
