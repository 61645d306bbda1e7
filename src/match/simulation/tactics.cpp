/*
 * Works out the attribute values that a quarter is played with. Everyone in the roster is reset,
 * then auras add to the values, then each side's offence and defence tactics, and the powers are
 * recalculated last. Auras and tactics add to whatever the values hold, so they rely on the reset
 * that calcAll makes first; applying either twice would count it twice.
 */
#include "match/simulation/tactics.h"

#include "match/simulation/player_values.h"

namespace simulation {

namespace {

constexpr std::array shooting{Attribute::dunk, Attribute::point2, Attribute::point3};
constexpr std::array defending{Attribute::disturb, Attribute::steal, Attribute::block};

constexpr FiveNumbers growth{0.01, 0.01, 0.02, 0.02, 0.02}; // of the effects, per level

struct Played {
    int id;
    const Tactic& row;
};

// What a tactic gains by countering the other side's, or loses by being countered.
double advantage(const Played& own, const Played& other, double restraint)
{
    // When each tactic restrains the other, the two cancel out and the gain is 0.
    double gain = 0;
    if (own.row.restrains(other.id))
        gain += restraint;
    if (other.row.restrains(own.id))
        gain -= restraint;
    return gain;
}

// The smallest effect always goes to the centre and the largest to the point guard, whatever positions
// the tactic names. The game server does the same.
FiveNumbers factors(const Tactic& tactic, double level, double gain, const FiveNumbers& positionBufs)
{
    FiveNumbers bySlot{};
    for (std::size_t i = 0; i < 5; ++i) {
        const double factor = (tactic.ascending[i] + level * growth[i]) - 1;
        // An effect of 1.05 at level 3 with growth 0.01 gives 0.08, and a position buff of 2 makes
        // it 0.10. Only the tactic's own share is kept from falling below 0, so a countered tactic
        // can still lower the values.
        bySlot[i] = (factor < 0 ? 0 : factor) + gain + positionBufs[i] / 100;
    }
    return bySlot;
}

// The share is taken of the base property, not of the current value, so what auras have added
// isn't multiplied. The first five players must be there.
void grow(Team& team, const std::array<Attribute, 3>& keys, const FiveNumbers& bySlot)
{
    for (std::size_t i = 0; i < 5; ++i)
        for (const Attribute key : keys)
            team.players[i]->values[key] += team.players[i]->baseProperty[key] * bySlot[i];
}

bool holds(const PassiveSkill::Rule& rule, int slot, std::optional<int> quarter)
{
    // Requirements 3 to 6 stand for quarters 1 to 4. The numbers 0 to 2 belong to the pass without
    // a quarter, so no aura is added in both.
    if (quarter)
        return rule.requirement == *quarter + 2;
    return rule.requirement == 0 || (rule.requirement == 1 && slot <= 5)
        || (rule.requirement == 2 && slot > 5);
}

void handleAura(const LearntSkill& skill, int slot, const Team& own, const Team& opposing)
{
    for (const SkillEffect& effect : skill.effects)
        for (Player* target : effectTargets(effect, skill.rule.target, slot, own.players, opposing.players))
            target->values[effect.key] += effectOn(*target, effect);
}

}

void applyAura(std::array<Team, 2>& teams, std::optional<int> quarter)
{
    constexpr int standing = 1;
    for (std::size_t t = 0; t < 2; ++t) {
        int slot = 0;
        for (const Player* player : teams[t].players) {
            ++slot;
            for (const LearntSkill& skill : player->passiveSkills)
                if (skill.rule.aura == standing && holds(skill.rule, slot, quarter))
                    handleAura(skill, slot, teams[t], teams[1 - t]);
        }
    }
}

void applyTactics(std::array<Team, 2>& teams, int half, const Tables& tables)
{
    const double restraint = needed(tables.restraint, "initail.txt", "tacitic_restraint");
    const auto choice = [&](std::size_t team) { return teams[team].tactics[std::size_t(half) - 1]; };
    const auto played = [&](int id) { return Played{id, tables.tactics.at(id)}; };
    for (std::size_t t = 0; t < 2; ++t) {
        const Played offence = played(choice(t).offence);
        const Played defence = played(choice(t).defence);
        const double offenceGain = advantage(offence, played(choice(1 - t).defence), restraint);
        const double defenceGain = advantage(defence, played(choice(1 - t).offence), restraint);
        // The defence tactic goes by the level of the offence tactic; the game server does the same.
        const double level = choice(t).offenceLevel;
        grow(teams[t], shooting, factors(offence.row, level, offenceGain, teams[t].positionBufs));
        grow(teams[t], defending, factors(defence.row, level, defenceGain, teams[t].positionBufs));
    }
}

void calcAll(Match& match, int quarter)
{
    for (Team& team : match.teams)
        for (Player& player : team.roster)
            player.resetValues();
    applyAura(match.teams, std::nullopt);
    applyAura(match.teams, quarter);
    // Integer division: quarter 2 gives 1 / 2 + 1 = 1, and quarter 3 gives 2 / 2 + 1 = 2.
    applyTactics(match.teams, (quarter - 1) / 2 + 1, *match.tables);
    recalcPowers(match.teams, quarter);
}

}
