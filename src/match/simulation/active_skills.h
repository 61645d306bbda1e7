// Active skills: casting them, what they do in the turns that follow, and how a user's cast changes the
// turn that was just played. Also the strategist's skill.
#pragma once

#include "match/simulation/match.h"

namespace simulation {

inline constexpr int attackSkill = 1;
inline constexpr int defenceSkill = 2;

[[noreturn]] void failWithoutSkill();
inline const ActiveSkill& skillRow(const ActiveSkillState& skill)
{
    if (!skill.row)
        failWithoutSkill();
    return *skill.row;
}

void castActiveSkill(Match& match, Player& player, int slot, TurnRecord& record);

// Casts the player's skill for the current turn if its kind fits and it is ready; answers whether it did.
inline bool tryCastActiveSkill(Match& match, int type, Player& player, int slot, TurnRecord& record)
{
    const ActiveSkillState& skill = player.activeSkill;
    if (!skill.id || type != skillRow(skill).att || skill.ready > match.turn.inMatch)
        return false;
    castActiveSkill(match, player, slot, record);
    return true;
}

// What earlier casts still do to the player in this turn.
void reCalcActiveSkillEffect(Match& match, Player& player);

// The turns until the player can cast again.
double remainingCooldown(const Match& match, const Player& player);

// `team` counts from 0 here, as the court does.
void useJunshiSkill(Match& match, int team, int skillId, double level);
// A call by the user that a report tells of. Nothing happens when his lineup has no strategist, or one who
// isn't ready.
void replayJunshiSkill(Match& match);

// A cast made by the user after the turn was computed, or its replay. Unless told not to, it throws the
// turn's shot again.
struct ManualCast {
    int type = absent;
    int team = 1;
    int slot = 0;
    bool noReroll = false;
    bool replay = false; // cast in any case: it was allowed once
};
bool manuelReleaseActiveSkill(Match& match, const ManualCast& cast, TurnRecord& record);

// What a cast's changes are multiplied with: more for the player whose own skill it is.
double skillBonus(const ActiveSkill& skill, int playerId, const Tables& tables);

// The points that a shooting skill plays for, as in TurnRecord::expScore.
int shotValue(const ActiveSkill& skill);

}
