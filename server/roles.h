// The records of players, as role.RoleInfoRes tells of them.
#pragma once

#include "core/value.h"

namespace server {

// A player as his card describes him. Without a star he isn't signed yet.
Value newRole(int card);

// What level, stars, lessons and GP form make of the card's attributes; for after one of them has changed.
void updateAttributes(const Value& role);

// Up to the highest level that players of a user of this level may reach.
void addExperience(const Value& role, double experience, double userLevel);
bool canLearn(const Value& role, double userLevel); // isn't at its end yet

// A general's skill is for a position. The player to whom the general is bound can always carry it.
bool canCarry(const Value& player, const Value& skill);

}
