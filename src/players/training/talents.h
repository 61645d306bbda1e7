// A player's talents rise for gold, as far as he himself has grown.
#pragma once

#include <functional>

#include "core/value.h"
#include "foundation/user/role.h"

namespace talents {

inline constexpr int most = 3; // a player has no more

// What leads from a talent's level to the next one.
struct Step {
    double gold, playerLevel, stars;
    bool exists; // else the level is the highest
};
Step stepFrom(const Value& talent);
bool canRise(const Value& talent, const Role& role); // whatever gold that takes

// Asks the server for the next level, which is in the player's record then. When the reply spoke of another
// player, everybody has been asked for anew, and `renewed` is called.
bool raise(const Value& player, const Value& talent, const std::function<void()>& renewed);

void teachNext(); // the tutorial asks for one step, and speaks of it when it has been tried

}
