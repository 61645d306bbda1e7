/*
 * Turns attributes, skills and tiredness into the figures that a match uses: battle power and the
 * leaning towards the bolder shot. recalcPowers refreshes them for both teams, the players' powers
 * first, as the team sums are made of them.
 */
#include "match/simulation/player_values.h"

#include <cmath>

namespace simulation {

namespace {

std::array<double, 101> computeEnergyFactors()
{
    std::array<double, 101> factors{};
    // 0 percent gives 0, 50 gives about 0.77 and 100 gives 1.
    for (std::size_t percent = 0; percent < factors.size(); ++percent)
        factors[percent] = std::pow(1 - std::pow(1 - double(percent) / 100, 1.3), 0.5);
    return factors;
}

// How often a player takes the bolder shot of two.
double preference(double plain, double bold, double weight)
{
    // Equal values at weight 1 give 0.5; plain 50 against bold 100 gives 1 - (0.333 - 0.167) =
    // 0.833. The result can leave the range from 0 to 1: plain 300 against bold 100 gives -0.417.
    return 1 - (plain / (plain + bold * weight) + (plain / bold - 1) / 3);
}

}

const std::array<double, 101> energyFactors = computeEnergyFactors();

double attributePower(const AttributeValues& values, const PowerWeights& weights)
{
    double power = 0;
    for (std::size_t key = 0; key < baseAttributeCount; ++key)
        power += values[key] * weights[key];
    return power;
}

double passiveSkillPower(double level, const Tables& tables)
{
    return level * needed(tables.passiveSkillPower, "initail.txt", "passive_skill_combat_power");
}

void recalcPowers(std::array<Team, 2>& teams, int quarter)
{
    for (Team& team : teams)
        for (Player& player : team.roster) {
            player.power = attributePower(player.values, *player.powerWeights);
            for (const LearntSkill& skill : player.passiveSkills)
                player.power += skill.power;
        }

    for (Team& team : teams) {
        // Adds to what is there, so quarter 0 may come once per match; bench players count half.
        if (quarter == 0)
            for (std::size_t i = 0; i < team.players.size(); ++i)
                team.power += i < 5 ? team.players[i]->power : team.players[i]->power / 2;
        for (std::size_t i = 0; i < 5; ++i) {
            Player& player = *team.players[i];
            const double point2 = effectiveValue(player, Attribute::point2);
            player.insideAttackDunkProb
                = preference(point2, effectiveValue(player, Attribute::dunk), player.shift2);
            player.outsideAttack3PointProb
                = preference(point2, effectiveValue(player, Attribute::point3), player.shift3);
        }
    }
}

}
