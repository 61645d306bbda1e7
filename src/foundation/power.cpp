/*
 * Reduces players and teams to one number for their strength. A player's power adds up badges,
 * equipment, attributes and talents, and is then raised by a percentage for the superstar level.
 * Attributes count by the weights of the player's position. Several parts are rounded down on the
 * way, so moving a floor changes the results.
 */
#include "foundation/power.h"

#include <cmath>
#include <string>

#include "foundation/data/global_data.h"
#include "foundation/icon_manager.h"
#include "foundation/kept.h"
#include "foundation/mvp_badges.h"
#include "match/simulation/player_values.h"

namespace {

using global_data::atLevel;

constexpr std::size_t starters = 5;
constexpr int usualStarLevel = 101; // of cards that name none

// What attributes are worth to a player, by the weights of the position that he plays.
template <class ValueOf> double worth(const simulation::PowerWeights& weights, ValueOf valueOf)
{
    simulation::AttributeValues values;
    for (std::size_t key = 0; key < simulation::baseAttributeCount; ++key)
        values[key] = valueOf(simulation::attributeNames[key]);
    return simulation::attributePower(values, weights);
}

// `player` is the id here, not the record. The badges are summed for an attribute before it is
// weighed, and the result is rounded once, not for each badge.
double badgePower(const Value& player, const simulation::PowerWeights& weights)
{
    const std::vector<int> badges = getMVPInfo(player);
    return std::floor(worth(weights, [&](std::string_view attribute) {
        double sum = 0;
        for (const int badge : badges)
            sum += global_data::mvp_buff[badge][attribute].number();
        return sum;
    }));
}

// An ordinary piece grows with its level: base 20, 3 a level and level 10 give 50. A sacred one
// adds strengthening and then a share: base 20, strengthening 10 and share 0.5 give 45.
double pieceOfEquipmentPower(const Value& piece, const simulation::PowerWeights& weights)
{
    const Value row = global_data::equip[piece["equip_template_id"]];
    const double level = piece["level"].number();
    const bool sacred = IconManager::isGodMysical(row);
    double strengthening = 0;
    Value refinement;
    if (sacred) {
        const std::string grade = row["grade"].text();
        strengthening = atLevel(global_data::god_strength[grade], "strength_value_total", level).number();
        refinement
            = atLevel(global_data::god_refine[grade], "refine_value_total", piece["refine_level"].number());
    }
    return std::floor(worth(weights, [&](std::string_view attribute) {
        const double base = row[attribute].number();
        const std::string name(attribute);
        // Strengthening is the same for all attributes. Without this check a sacred piece would
        // also raise those it lacks, by (0 + 10) * 1.5 = 15.
        if (base <= 0)
            return 0.0;
        if (!sacred)
            return base + row[name + "_value"].number() * level;
        // Refining replaces the share that the piece comes with.
        const double share = (refinement.isNone() ? row[name + "_percentage"] : refinement).number();
        return (base + strengthening) * (1 + share);
    }));
}

// Talents are added outside of the position's weights. The sum keeps its fraction, which is cut
// only in the total.
double ownPower(const Value& role, const simulation::PowerWeights& weights)
{
    double sum = worth(weights, [&](std::string_view attribute) { return role[attribute].number(); });
    for (const Value& talent : role["passive_skill_vec"])
        sum += simulation::passiveSkillPower(talent["level"].number(), *global_data::matchTables());
    return sum;
}

// Whole percents: a value of 0.125 gives 100 + 12 = 112.
double superstarPercent(const Value& role)
{
    return 100 + std::floor(100 * global_data::legend[role["superstar_level"].number()]["value"].number());
}

}

namespace Global_Config {

// Uses the given record, or else the one kept for the id. The position is checked before the
// weights are looked up by it. With 120 from badges and equipment, 800.5 of his own and 112
// percent, 1030.96 becomes 1030.
double getPlayerZhanDouLi(const Value& id, const Value& given)
{
    const Value role = given ? given : kept::role(id);
    const int position = global_data::player_data[id]["pos_1"].integer();
    if (id.number() <= 0 || !role || position == 0)
        return 0;
    const simulation::PowerWeights& weights = global_data::matchTables()->powerWeights.at(position);
    double extra = badgePower(id, weights);
    for (const Value& piece : role["equipped_info_vec"])
        extra += pieceOfEquipmentPower(piece, weights);
    return std::floor((extra + ownPower(role, weights)) * superstarPercent(role) / 100);
}

double getTeamZhanDouLi(const std::vector<Value>& players)
{
    double sum = 0;
    std::size_t place = 0;
    for (const Value& player : players) {
        const double power = getPlayerZhanDouLi(player["role_template_id"], player);
        // From the sixth on, players count half: 101 gives 50. One without power still takes up a
        // place, so the order of the list matters.
        sum += ++place <= starters ? power : std::floor(power / 2);
    }
    return sum;
}

double getTeamZhanDouLi(std::string_view teamType)
{
    std::vector<Value> players;
    for (const Value& slot : kept::team(teamType)["role_info_vec"])
        players.push_back(kept::role(slot["role_template_id"]));
    return getTeamZhanDouLi(players);
}

double getPlayerPopValue(const Value& card, std::string_view attribute, double level, int stars)
{
    const double growth = card[std::string(attribute) + "_up2"].number();
    const Value factors = global_data::star_level[card["star_level"].number(usualStarLevel)]["star_up"];
    return std::floor(
        (card[attribute].number() + growth * (level - 1)) * factors.at(std::size_t(stars) + 1).number());
}

}
