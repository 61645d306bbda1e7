// What a draw costs and has brought, as the scouts show it.
#pragma once

#include <string>
#include <vector>

#include "core/value.h"

namespace scouting {

// A draw of a player whom the user has already brings as many fragments as recruit him: he is shown as a
// whole player, with a flag.
enum class Shown { thing, player, playerAgain }; // fragments of a player are things, too

struct Drawn {
    int id, count;
    Shown as;
    int stars = 0; // of players
};

// How many stars so many fragments pay for; 0 when they are too few for the first one.
int starsFor(const Value& player, int fragments);

// Of the reply to a draw.
std::vector<Drawn> drawnIn(const Value& reply);

// The user's tickets for draws of that kind, which are taken before diamonds are.
double ticketsFor(int kind);
std::string ticketsText(int kind); // "" when he has none

}
