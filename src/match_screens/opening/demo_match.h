// The demo match, a new user's first: his team leads by two points, and the last minute and a half are as
// scripted.
#pragma once

#include "match/court/match.h"
#include "match/simulation/simulation.h"

// The match has just been decided up to its first turn. Now it is decided whole, and its end rewritten.
void writeDemo(simulation::Simulation& match);
// On to the scripted turns: the user's team throws in.
void beginDemo(court::Match& match);
