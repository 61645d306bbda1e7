// What a player of the roster can gain right now. Each of these puts a red point on his card.
#pragma once

#include <set>
#include <string>

#include "core/value.h"

namespace growth {

// The positions ("PG") for which the user has an active skill that nobody carries.
using FreeSkills = std::set<std::string>;
FreeSkills freeSkills();

bool lacksSkill(const Value& role, const FreeSkills& free); // he could carry one of them
bool canRaiseTalent(const Value& role);                     // whatever gold that takes
bool canGainStar(const Value& role);                        // the same

// How many fragments sign him, or bring his next star; nothing when he has them all.
Value fragmentsNeeded(const Value& role);

}
