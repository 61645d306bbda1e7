// Talents that fire for one turn when something happens in it.
#pragma once

#include <initializer_list>

#include "match/simulation/match.h"

namespace simulation {

// What can happen to a player in a turn. The court and the skill table use the same numbers.
enum class Event : int {
    shoot2 = 1,
    shoot3 = 2,
    dunk = 3,
    shoot23 = 4,
    shoot23Dunk = 5,
    scored = 6,
    cap = 7,
    steal = 8,
    def = 9,
    rebound = 10,
    pass = 11,
    dribble = 12,
};

// Several that happen at once.
class Events {
public:
    constexpr Events(std::initializer_list<Event> events)
    {
        for (const Event event : events)
            bits |= 1u << int(event);
    }
    constexpr bool has(int event) const { return (bits >> event & 1) != 0; }

private:
    unsigned bits = 0;
};

// Tries every talent of the player and notes in the record which ones fired. Help for team-mates goes to
// `ally`, harm to `opponent`.
void triggerPassiveSkills(DrawStreams& streams, Player& player, int slot, Player& ally, Player& opponent,
    Events events, TurnRecord& record);

}
