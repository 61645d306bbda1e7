/*
 * Casts active skills and works out what they change. A cast sets the caster's cooldown and bonus,
 * is written into the turn's record and changes the targets' temporary values at once. The targets
 * also remember the caster by a bit and an end turn, from which reCalcActiveSkillEffect applies
 * the changes again in later turns. A user's cast comes after the turn was computed and can
 * therefore throw its shot again and correct the score. Strategist skills are kept apart, as one
 * state per team.
 */
#include "match/simulation/active_skills.h"

#include <algorithm>
#include <bit>
#include <cstdlib>

#include "match/simulation/player_values.h"
#include "match/simulation/possession.h"

namespace simulation {

namespace {

constexpr std::string_view skillFile = "skill.txt";

// The reduction counts only for the player the skill is bound to. The result never falls below 1:
// a cooldown of 3 less 5 is still 1.
double cooldownOf(const ActiveSkill& skill, bool exclusive)
{
    const double reduction = exclusive ? skill.exclusiveCooldown.value_or(0) : 0;
    return std::max(1.0, needed(skill.cooldown, skillFile, "CD") - reduction);
}

// A skill without a tag matches nobody, not even a player who has the tag 7, which otherwise fits
// every tag.
bool hasTag(const ActiveSkill& skill, const PlayerTags* tags)
{
    constexpr double everyTag = 7;
    return skill.skillTag && tags && std::ranges::any_of(*tags, [&](const Cell& tag) {
        return tag == skill.skillTag || tag == everyTag;
    });
}

// Adds to what other effects have left there, so several casts add up. Calling it twice for the
// same effect counts it twice.
void changeValue(Player& player, const SkillEffect& effect, double bonus)
{
    player.tmpProperty[effect.key] += effectOn(player, effect) * bonus;
}

// An earlier cast gives way, also one by another player of the same id.
void remember(const Player& caster, ActingSkills& acting, double end)
{
    // The bits of all holders are cleared before the caster's own is set, so his stays even if he
    // is among them. Casters 0110 with holders 0010 and number 3 become 1100.
    acting.casters = (acting.casters & ~caster.activeSkill.holders) | 1u << caster.number();
    acting.end[caster.number()] = end;
}

void applyCast(Match& match, const Player& caster, int slot, double duration)
{
    const ActiveSkillState& skill = caster.activeSkill;
    const std::vector<Player*>& own = match.team(caster.teamIndex).players;
    // Teams count from 1, so 3 less one team is the other.
    const std::vector<Player*>& opposing = match.team(3 - caster.teamIndex).players;
    // Only the first change is remembered for later turns, and there it brings all the others with it.
    bool remembered = false;
    for (const SkillEffect& effect : skill.effects) {
        for (Player* target : effectTargets(effect, skill.row->target, slot, own, opposing)) {
            changeValue(*target, effect, skill.bonus);
            if (!remembered)
                remember(caster, target->acting, match.turn.inMatch + duration);
        }
        // Set even if the first change found no target. The later changes then act in this turn
        // only.
        remembered = true;
    }
}

}

void failWithoutSkill()
{
    throw TableError(skillFile, "no row for a player without a skill");
}

double skillBonus(const ActiveSkill& skill, int playerId, const Tables& tables)
{
    if (skill.binding == playerId)
        return 1 + needed(skill.exclusiveAddition, skillFile, "exclusive_addition");
    if (skill.att == absent && !hasTag(skill, tables.playerTags.find(playerId)))
        return 1 + needed(skill.noTagEffect, skillFile, "no_tag_effect");
    return 1;
}

double remainingCooldown(const Match& match, const Player& player)
{
    return std::max(0.0, player.activeSkill.ready - match.turn.inMatch);
}

// Doesn't ask whether the skill is ready; tryCastActiveSkill does that. The bonus must be stored
// before applyCast, which reads it from the player's state, as later turns do.
void castActiveSkill(Match& match, Player& player, int slot, TurnRecord& record)
{
    ActiveSkillState& state = player.activeSkill;
    const ActiveSkill& skill = skillRow(state);
    state.ready = match.turn.inMatch + cooldownOf(skill, skill.binding == player.playerId);
    state.bonus = skillBonus(skill, player.playerId, *match.tables);
    record.activeSkillTriggered[std::size_t(player.teamIndex) - 1].push_back({slot, skill.id});
    // A cast lasts at least one turn. Cast in turn 10 with a duration of 1, it ends at 11 and
    // isn't applied again; with 2 it still acts in turn 11.
    applyCast(match, player, slot, std::max(1.0, skill.last.value_or(0)));
}

// Every change of the skill falls on whoever it still acts on, also those that were meant for others at
// the cast. The game server does the same.
void reCalcActiveSkillEffect(Match& match, Player& player)
{
    // `left` is a copy, so bits can be cleared in `casters` during the loop. Each step drops the
    // lowest bit: 0110 visits players 1 and 2.
    for (std::uint32_t left = player.acting.casters; left != 0; left &= left - 1) {
        const auto number = std::size_t(std::countr_zero(left));
        if (match.turn.inMatch >= player.acting.end[number]) {
            player.acting.casters &= ~(1u << number);
            continue;
        }
        // Effects and bonus are read from the caster's present state, not from a copy made at the
        // cast.
        const ActiveSkillState& skill = match.player(number).activeSkill;
        for (const SkillEffect& effect : skill.effects)
            changeValue(player, effect, skill.bonus);
    }
}

// The new state is built completely before it replaces the old one, so nothing of an earlier
// strategist skill remains.
void useJunshiSkill(Match& match, int team, int skillId, double level)
{
    const StrategistSkill& skill = match.tables->strategistSkills.at(skillId);
    StrategistState state;
    for (const SkillEffect& effect : skill.effects.at(level))
        state.values[effect.key] = effect.absolute + effect.share;
    state.duration = skill.last.value_or(1);
    state.cooldown = needed(skill.cooldown, "military.txt", "cooldown");
    match.strategists.at(std::size_t(team)) = state;
}

void replayJunshiSkill(Match& match)
{
    const Value skill = match.report.junshiSkills[0];
    if (!skill.at(1).isNone() && match.strategist(1).cooldown == 0)
        useJunshiSkill(match, 0, skill.at(1).integer(), skill.at(2).number());
}

namespace {

// The shot is thrown again; what became of it replaces the turn's outcome.
void writeOutcome(Match& match, TurnRecord& record, bool made)
{
    const int attacking = match.turn.attacking;
    // The recorded points are taken back before new ones are added: 50 with a recorded 2 becomes
    // 48, and a shot made for 3 then gives 51.
    match.score(attacking) -= std::abs(record.score);
    record.failRelPos2.reset();
    if (made) {
        record.score = record.expScore;
        record.failId = FailId::none;
        match.score(attacking) += std::abs(record.score);
        return;
    }

    record.score = 0;
    record.expScore2.reset();
    // The second shot below is taken by the player at failRelPos, so the rebound has to be settled
    // first. If it answers no, the turn stays without points.
    if (!rebound(match, record))
        return;
    record.expScore2 = 2;
    if (rollShot(match, match.team(attacking).at(record.failRelPos),
            match.team(3 - attacking).at(record.failRelPos), 2, record, true)) {
        record.score = 2;
        match.score(attacking) += 2;
    } else {
        record.failRelPos2 = chooseRebounder(match, false);
    }
}

// A shooting skill makes the caster the shooter and sets the points. Both must be in the record
// before rollShot reads them. Any other skill repeats the recorded shot with the values as the
// cast has changed them.
void reroll(Match& match, const ManualCast& cast, TurnRecord& record)
{
    const ActiveSkill& skill = skillRow(match.team(cast.team).at(cast.slot).activeSkill);
    const bool shooting = skill.isShoot == 1;
    if (shooting) {
        record.pos = cast.slot;
        record.expScore = shotValue(skill);
    }
    const int shootingTeam = shooting ? cast.team : match.turn.attacking;
    const bool made = rollShot(match, match.team(shootingTeam).at(record.pos),
        match.team(3 - shootingTeam).at(record.pos), record.expScore, record, false);
    // If another skill leads to the same result, the recorded turn stays as it was, including its
    // rebound and second shot.
    if (shooting || made != (record.failId == FailId::none))
        writeOutcome(match, record, made);
}

}

// A refused cast returns before the shot is thrown again. A replay skips the check of kind and
// cooldown.
bool manuelReleaseActiveSkill(Match& match, const ManualCast& cast, TurnRecord& record)
{
    Player& player = match.team(cast.team).at(cast.slot);
    if (cast.replay) {
        castActiveSkill(match, player, cast.slot, record);
    } else {
        if (!tryCastActiveSkill(match, cast.type, player, cast.slot, record))
            return false;
        // castActiveSkill has just added this entry, so the last one is the user's cast.
        record.activeSkillTriggered[std::size_t(cast.team) - 1].back().manuel = true;
    }
    if (!cast.noReroll)
        reroll(match, cast, record);
    return true;
}

// A dunk has fixed points and doesn't read pos_restrict. For other shots that column gives the
// points.
int shotValue(const ActiveSkill& skill)
{
    constexpr int dunk = 2;
    return skill.shootType == dunk ? dunkScore : needed(skill.posRestrict, skillFile, "pos_restrict");
}

}
