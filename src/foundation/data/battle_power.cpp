/*
 * Reckons a player's power from his badges, equipment, own attributes and talents, and adds
 * players up to a team. Attributes, wherever they come from, go through one template, which asks a
 * callback for the amount of every base attribute and weighs them for the player's position.
 * Badges and each piece are rounded down separately, his own part is not, and the total is rounded
 * down again after the superstar percentage. These roundings must stay where they are, or the
 * number no longer agrees with the server's.
 */
#include "foundation/data/battle_power.h"

#include <cmath>
#include <string>
#include <string_view>

#include "foundation/data/global_data.h"
#include "foundation/data/match_teams.h"
#include "match/simulation/player_values.h"

namespace battle_power {

namespace {

using global_data::atLevel;

constexpr std::size_t starters = 5;

// What attributes are worth to a player, by the weights of the position that he plays.
template <class ValueOf> double worth(const simulation::PowerWeights& weights, ValueOf valueOf)
{
    simulation::AttributeValues values;
    for (std::size_t key = 0; key < simulation::baseAttributeCount; ++key)
        values[key] = valueOf(simulation::attributeNames[key]);
    return simulation::attributePower(values, weights);
}

double ofBadges(const Value& player, const simulation::PowerWeights& weights, const Source& source)
{
    const std::vector<int> badges = match_teams::badges(player, source.badgeHolders);
    return std::floor(worth(weights, [&](std::string_view attribute) {
        double sum = 0;
        for (const int badge : badges)
            sum += source.badgeBonuses[badge][attribute].number();
        return sum;
    }));
}

// An attribute that the piece lacks stays at 0, so that strengthening, one amount for the whole
// piece, raises only what it has. Ordinary: base 20 with 3 per level at level 4 gives 32. Sacred:
// base 20, strengthening 10 and a share of 0.5 give 45.
double ofEquipment(const Value& piece, const simulation::PowerWeights& weights, const Source& source)
{
    const Value row = source.equipment[piece["equip_template_id"]];
    const double level = piece["level"].number();
    const bool sacred = match_teams::isGodEquipment(row);
    double strengthening = 0;
    Value refinement;
    if (sacred) {
        const std::string grade = row["grade"].text();
        strengthening = atLevel(source.godStrength[grade], "strength_value_total", level).number();
        refinement = atLevel(source.godRefine[grade], "refine_value_total", piece["refine_level"].number());
    }
    return std::floor(worth(weights, [&](std::string_view attribute) {
        const double base = row[attribute].number();
        const std::string name(attribute);
        if (base <= 0)
            return 0.0;
        if (!sacred)
            return base + row[name + "_value"].number() * level;
        // Refining replaces the share that the piece comes with.
        const double share = (refinement.isNone() ? row[name + "_percentage"] : refinement).number();
        return (base + strengthening) * (1 + share);
    }));
}

double ofHimself(const Value& role, const simulation::PowerWeights& weights, const Source& source)
{
    double sum = worth(weights, [&](std::string_view attribute) { return role[attribute].number(); });
    for (const Value& talent : role["passive_skill_vec"])
        sum += simulation::passiveSkillPower(talent["level"].number(), source.rules);
    return sum;
}

// A table value of 0.25 makes 125; without one it stays at 100.
double superstarPercent(const Value& role, const Source& source)
{
    return 100 + std::floor(100 * source.superstarLevels[role["superstar_level"].number()]["value"].number());
}

}

double ofPlayer(const Value& id, const Value& role, const Source& source)
{
    // Without a role or a position he is worth 0, which is settled before the weights are looked
    // up by position.
    const int position = source.players[id]["pos_1"].integer();
    if (id.number() <= 0 || !role || position == 0)
        return 0;
    const simulation::PowerWeights& weights = source.rules.powerWeights.at(position);
    double extra = ofBadges(id, weights, source);
    for (const Value& piece : role["equipped_info_vec"])
        extra += ofEquipment(piece, weights, source);
    return std::floor((extra + ofHimself(role, weights, source)) * superstarPercent(role, source) / 100);
}

// Every role takes up a place, even one worth 0. From the sixth on, half is rounded down for each
// player: 1001 gives 500.
double ofTeam(const std::vector<Value>& roles, const Source& source)
{
    double sum = 0;
    std::size_t place = 0;
    for (const Value& role : roles) {
        const double power = ofPlayer(role["role_template_id"], role, source);
        sum += ++place <= starters ? power : std::floor(power / 2);
    }
    return sum;
}

}
