/*
 * Tries a player's talents against the events of a turn and adds the effects of those that fire to
 * the temporary values of whoever they reach.
 */
#include "match/simulation/passive_skills.h"

#include "match/simulation/player_values.h"

namespace simulation {

void triggerPassiveSkills(DrawStreams& streams, Player& player, int slot, Player& ally, Player& opponent,
    Events events, TurnRecord& record)
{
    constexpr int triggered = 2;
    for (const LearntSkill& skill : player.passiveSkills) {
        // The draw comes last in the condition, so talents that don't fit use up no random number.
        if (skill.rule.aura != triggered || !events.has(skill.rule.event)
            || !(streams.draw(Stream::passiveSkill) < skill.chance))
            continue;
        for (const SkillEffect& effect : skill.effects) {
            Player& helped = skill.rule.target == Aim::teamMate ? ally : player;
            Player& receiver = effect.isHarm() ? opponent : helped;
            // Worked out from the receiver's own base values, not the holder's.
            receiver.tmpProperty[effect.key] += effectOn(receiver, effect);
        }
        record.skillTriggered.push_back({skill.rule.event, player.teamIndex, slot, skill.id});
    }
}

}
