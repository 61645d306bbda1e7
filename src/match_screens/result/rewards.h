// What a match brings to the user: experience, gold and things, or what he has taken from somebody else.
#pragma once

#include "match_screens/result/match_outcome.h"

void showSettlement(const Node& page, const MatchOutcome& match);
void showRobbed(const Node& page, const MatchOutcome& match); // or that nobody has robbed him
void showSnatched(const Node& page, const Value& items);      // a list of {res_id, res_val}

// Kinds of things that the user has won for the first time wait from now on to be explained. Asks the server.
void queueNewThings(const MatchOutcome& match);
