/*
 * Keeps the lists of buffs and debuffs that the court shows, without changing any values. A cast
 * is turned into one record per target of its first effect, and buff_fade counts the records down
 * turn by turn.
 */
#include "match/simulation/court_effects.h"

#include <algorithm>

#include "match/simulation/active_skills.h"
#include "match/simulation/player_values.h"

namespace simulation {

namespace {

// A repeated cast overwrites its record, so its duration starts afresh and isn't added to what was
// left.
void keep(std::vector<EffectRecord>& records, const EffectRecord& fresh)
{
    const auto sameCast = [&](const EffectRecord& record) {
        return record.team == fresh.team && record.casterId == fresh.casterId
            && record.skillId == fresh.skillId;
    };
    const auto old = std::ranges::find_if(records, sameCast);
    if (old == records.end())
        records.push_back(fresh);
    else
        *old = fresh;
}

}

void applyActiveSkillEffect(const CourtCast& cast, const CourtTargets& teams, const Tables& tables)
{
    // Team and slot count from 1 here and the lists from 0, so slot 1 is entry 0.
    const auto own = std::size_t(cast.team) - 1;
    const ActiveSkill& skill = tables.activeSkills.at(cast.skillId);
    const std::span<const SkillEffect> effects = skill.effects.at(cast.level);
    // Written this way round, the test also turns away a duration that is not a number.
    if (!(cast.duration > 0) || effects.empty())
        return;
    const int caster = teams.at(own).at(std::size_t(cast.slot) - 1)->playerId;
    const double bonus = skillBonus(skill, caster, tables);
    // As in the match, the first change alone leaves a record.
    const SkillEffect& effect = effects.front();
    for (SkillTarget* target :
        effectTargets(effect, skill.target, cast.slot, teams.at(own), teams.at(1 - own)))
        keep(effect.isHarm() ? target->debuffs : target->buffs,
            {cast.team, caster, cast.skillId, bonus, cast.duration, cast.level});
}

void buff_fade(SkillTarget& player)
{
    // Stops at 0, so 0.5 becomes 0 and never negative.
    for (std::vector<EffectRecord>* records : {&player.buffs, &player.debuffs})
        for (EffectRecord& record : *records)
            record.duration = std::max(0.0, record.duration - 1);
}

}
