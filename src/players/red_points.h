// What a player can gain right now, and how many fragments he lacks for it. Each gain puts a red point on his
// card.
#pragma once

#include <set>
#include <string>

#include "core/value.h"
#include "engine/widgets/bars.h"
#include "foundation/user/role.h"

namespace players {

// The positions ("PG") for which the user has an active skill that nobody carries.
using FreeSkills = std::set<std::string>;
FreeSkills freeSkills();

bool lacksSkill(const Role& role, const FreeSkills& free); // he could carry one of them
bool canRaiseTalent(const Role& role);                     // whatever gold that takes
bool canGainStar(const Role& role);                        // the same
bool hasNextStar(const Role& role); // he has all that it takes, even if the user may not raise stars yet

// How many fragments sign him, or bring his next star; nothing when he has all stars.
Value fragmentsNeeded(const Role& role);
// Shows "12/80", or "12/MAX" and a full bar when none are needed any more.
void showFragments(Widget& figures, LoadingBar& bar, double held, const Value& needed);

}
