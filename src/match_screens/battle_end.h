// Tells the server how a match has gone that was decided here. It plays the match again from what it is told,
// and its reply opens the result.
#pragma once

#include <string>

#include "match/simulation/records.h"
#include "match_screens/match_entry.h"

// What the server needs to know: the input, the seed, what the two teams have decided in each turn, and when
// the user has called on his strategist. In JSON.
std::string submittedReport(const simulation::MatchReport& report, const std::string& input);

// False when the server hasn't taken it; the user has been told why.
bool submitMatch(const MatchEntry& entry, const simulation::MatchReport& report, const std::string& input);

// For builds that don't trust their own simulation: replays the match by the submitted input. When it has
// another winner the user hears of it, and the report is kept as "tmp/battle_report.bin".
void verifyMatch(const simulation::MatchReport& report, const std::string& input);
