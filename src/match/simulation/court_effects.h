// What acts on the court's own players: they have no values of their own, and only show it.
#pragma once

#include <array>
#include <vector>

#include "match/simulation/tables.h"

namespace simulation {

struct EffectRecord {
    int team = 0; // the caster's
    int casterId = 0;
    int skillId = 0;
    double bonus = 1;
    double duration = 0; // turns left; the record stays when none is
    double level = 0;
};

struct SkillTarget {
    int playerId = 0;
    std::vector<EffectRecord> buffs;
    std::vector<EffectRecord> debuffs;
};
using CourtTargets = std::array<std::vector<SkillTarget*>, 2>; // by team and slot

struct CourtCast {
    int skillId = 0;
    double level = 0;
    double duration = 0;
    int team = 1;
    int slot = 0;
};
void applyActiveSkillEffect(const CourtCast& cast, const CourtTargets& teams, const Tables& tables);

// One turn less for everything that acts on the player.
void buff_fade(SkillTarget& player);

}
