// What a club learns by itself: the strategist's skill, which no screen trains, and tactics, which only the
// edition for reviews has a hall for.
#pragma once

#include "server/user.h"

namespace server {

// The tactics that are open at his level, each better the longer it has been, unless he can train them.
void learnTactics(const User& user);

// Fragments teach a strategist's skill and raise it. The best one leads all lineups that have none as good.
void learnStrategistSkills(const User& user);

}
