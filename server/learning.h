// What a club learns by itself, since no screen trains it: tactics, and the strategist's skill.
#pragma once

#include "server/user.h"

namespace server {

// The tactics that are open at his level, each better the longer it has been.
void learnTactics(const User& user);

// Fragments teach a strategist's skill and raise it. The best one leads all lineups that have none as good.
void learnStrategistSkills(const User& user);

}
