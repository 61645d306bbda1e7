// How strong players and teams are, in the whole numbers that users see. The game and its server reckon
// alike, each from its own copy of the design tables.
#pragma once

#include <vector>

#include "core/value.h"
#include "match/simulation/tables.h"

namespace battle_power {

struct Source {
    Value players, equipment, godStrength, godRefine, badgeBonuses, superstarLevels; // tables, by id
    Value badgeHolders;              // as user.GetEastWestMvpInfoRes tells of them
    const simulation::Tables& rules; // of matches
};

// The role is as role.RoleInfoRes tells of him, with what he wears.
double ofPlayer(const Value& id, const Value& role, const Source& source);
double ofTeam(const std::vector<Value>& roles, const Source& source); // starters first; the bench counts half

}
