// One turn: an attack, and how it ends.
#pragma once

#include "match/simulation/match.h"
#include "match/simulation/replay.h"

namespace simulation {

// Plays the turn set in `match.turn` and adds its points to the score. With a replayed turn, its casts
// take the place of automatic ones.
TurnRecord gen_turn_report(Match& match, const ReplayTurn* replayed);

// Whether a shot goes in. `value` is what it counts, as in TurnRecord::expScore. A putback is as easy as a
// dunk.
bool rollShot(Match& match, const Player& shooter, const Player& defender, int value,
    const TurnRecord& record, bool putback);

// The shot was missed: writes down who takes the rebound, and answers whether he is of the attacking team.
bool rebound(Match& match, TurnRecord& record);

// The slot of the player who takes a rebound.
int chooseRebounder(Match& match, bool offensive);

}
