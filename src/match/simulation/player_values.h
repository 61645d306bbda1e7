// How good a player is right now: energy, effective values, shot preferences and battle power.
#pragma once

#include <algorithm>
#include <array>
#include <cstddef>

#include "match/simulation/records.h"

namespace simulation {

// What tired players keep of their base values, by percent of energy.
extern const std::array<double, 101> energyFactors;

// Below a quarter of the energy it falls no further.
inline double energyFactor(double energy)
{
    constexpr double least = 25;
    return energyFactors[std::size_t(energy > least ? std::min(100.0, energy) : least)];
}

// What counts in every duel: never less than 1 for the nine base attributes.
inline double effectiveValue(const Player& player, Attribute key)
{
    const double value = player.values[key] + player.tmpProperty[key];
    return std::size_t(key) < baseAttributeCount ? std::max(1.0, value * player.energyFactor) : value;
}

inline double effectOn(const Player& player, const SkillEffect& effect)
{
    return effect.absolute + player.baseProperty[effect.key] * effect.share;
}

// The two parts of battle power.
double attributePower(const AttributeValues& values, const PowerWeights& weights);
double passiveSkillPower(double level, const Tables& tables);

// Quarter 0 is the time before the match: only then the teams' powers are summed up.
void recalcPowers(std::array<Team, 2>& teams, int quarter);

// Whom an effect reaches. Harm is meant for opponents, and a whole team includes its bench.
template <class Target>
std::span<Target* const> effectTargets(const SkillEffect& effect, Aim aim, int slot,
    const std::vector<Target*>& own, const std::vector<Target*>& opposing)
{
    const auto holder = [slot](const std::vector<Target*>& side) {
        const auto place = std::size_t(slot);
        return place <= side.size() ? std::span(side).subspan(place - 1, 1) : std::span<Target* const>();
    };
    if (effect.isHarm())
        return aim == Aim::opposite ? holder(opposing) : std::span(opposing);
    return aim == Aim::wholeTeam ? std::span(own) : holder(own);
}

}
