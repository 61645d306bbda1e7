/*
 * Rates players and lineups by gathering the design tables and the kept badge reply into one
 * source and handing that to battle_power. The source is put together anew for each call, so a
 * badge reply that has just been kept counts from the next call on. Only the value of a single
 * attribute is worked out here.
 */
#include "foundation/user/power.h"

#include <cmath>
#include <string>

#include "foundation/data/battle_power.h"
#include "foundation/data/global_data.h"
#include "foundation/user/kept.h"
#include "foundation/user/replies.h"

namespace {

constexpr int usualStarLevel = 101; // of cards that name none

battle_power::Source source()
{
    return {.players = global_data::player_data,
        .equipment = global_data::equip,
        .godStrength = global_data::god_strength,
        .godRefine = global_data::god_refine,
        .badgeBonuses = global_data::mvp_buff,
        .superstarLevels = global_data::legend,
        .badgeHolders = SceneManager::getKeepData("user.GetEastWestMvpInfoRes"),
        .rules = *global_data::matchTables()};
}

}

namespace Global_Config {

double getPlayerZhanDouLi(const Value& id, const Value& role)
{
    return battle_power::ofPlayer(id, role ? role : kept::role(id), source());
}

double getTeamZhanDouLi(const std::vector<Value>& players)
{
    return battle_power::ofTeam(players, source());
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
    // The level adds growth from 2 on, and at() counts from 1, so no stars means the first factor.
    // With a base of 50, growth of 2, level 11 and a factor of 1.5 the result is (50 + 2 * 10) *
    // 1.5 = 105.
    const Value factors = global_data::star_level[card["star_level"].number(usualStarLevel)]["star_up"];
    return std::floor(
        (card[attribute].number() + growth * (level - 1)) * factors.at(std::size_t(stars) + 1).number());
}

}
