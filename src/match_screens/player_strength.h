// What the screens around the court tell of its players: how strong they are, their stars and levels.
#pragma once

#include <string>

#include "match/court/match.h"

// From the match input, as the simulation reads it.
void describePlayers(const court::Match& match, const std::string& input);
