/*
 * Decides when a player's active skill starts and has the view show passive skills, auras and
 * dizziness. The turn record says which casts and triggers belong to whom, and
 * team_turn_skill_index says which cast is next. Auras are derived from the effects that still
 * last.
 */
#include <algorithm>

#include "match/court/match.h"

namespace court {

namespace {

// The pictures of an effect are numbered 1 to 6, without a 5.
int effectOf(const Match& match, int skillId)
{
    const int effect = match.tables().passiveSkills[skillId]["effect"].integer();
    return effect < 1 || effect > 6 || effect == 5 ? 1 : effect;
}

bool acts(const std::vector<simulation::EffectRecord>& records)
{
    return std::ranges::any_of(
        records, [](const simulation::EffectRecord& record) { return record.duration > 0; });
}

}

void Player::tryReleaseActiveSkill()
{
    if (!skill)
        return;
    const auto& casts = match.turn().activeSkillTriggered[std::size_t(team_id)];
    // Without a planned cast, or with a skill not yet prepared, the decision is left to the skill.
    if (casts.empty() || !skill->isPrepared(true, true)) {
        skill->tryReleaseSkill();
        return;
    }
    // The index counts from 1. A 0 would wrap to a huge number, which the size test below turns
    // away.
    const auto next = std::size_t(team().team_turn_skill_index) - 1;
    if (next >= casts.size() || casts[next].pos != position_id + 1 || match.demo_tutorial_count > 0)
        return;
    match.demo_tutorial_count = 1; // before the tutorial is asked, which may have him cast at once
    match.playerSkill = &*skill;
    if (match.view().teachesSkill(*this))
        return;
    match.demo_tutorial_count = 0;
    match.playerSkill = nullptr;
    skill->useSkill();
}

void Player::showPassiveSkill(simulation::Event event)
{
    // Only the first matching trigger is shown.
    for (const simulation::PassiveTrigger& trigger : match.turn().skillTriggered)
        if (trigger.event == int(event) && trigger.team == team_id + 1 && trigger.slot == position_id + 1)
            return match.view().showPassiveSkill(*this, effectOf(match, trigger.skillId));
}

void Player::update_buff()
{
    simulation::buff_fade(effects);
    showAura(false, false);
}

void Player::update_buff(bool raising)
{
    showAura(raising, !raising);
}

void Player::showAura(bool raised, bool lowered)
{
    // A change in progress shows its side even if no such effect lasts.
    const bool buff = raised || acts(effects.buffs), debuff = lowered || acts(effects.debuffs);
    match.view().showAura(*this,
        buff && debuff ? Aura::both
            : buff     ? Aura::buff
            : debuff   ? Aura::debuff
                       : Aura::none);
}

void Player::stun(double seconds)
{
    // A shorter stun does not cut a longer one.
    stunTime = std::max(stunTime, seconds);
    setPlayerStatus(Status::stun);
    match.view().showDizzy(*this);
}

}
