/*
 * Reads the match input and writes power, stars, level, rank and training into the court's own
 * player objects. Places without a description or a real player keep what they had.
 */
#include "match_screens/player_strength.h"

#include <cmath>

#include "core/json.h"
#include "match/simulation/attributes.h"
#include "match/simulation/match_report.h"

namespace {

// A record as the battle power is counted from; what it lacks is 0.
Value countable(const Value& described, int position)
{
    const Value record{{"pos_1", position}, {"passiveSkills", described["passiveSkills"]}};
    for (std::size_t key = 0; key < simulation::baseAttributeCount; ++key) {
        const std::string_view name = simulation::attributeNames[key];
        record.set(name, described[name].number());
    }
    return record;
}

double powerOf(const Value& described, int position)
{
    const double equipment
        = match_report::preCalcPlayer(countable(described["equip_plus"], position), true, true);
    const double own = match_report::preCalcPlayer(countable(described, position), true);
    // Both parts are rounded down before they are added, and the product again: 81.6 and 120.9
    // with a star_buff of 110 give 201 * 110 / 100 = 221.1, so 221.
    return std::floor((std::floor(equipment) + std::floor(own)) * described["star_buff"].number(100) / 100);
}

}

void describePlayers(const court::Match& match, const std::string& input)
{
    const Value teams = json::parse(input).value.value_or(Value());
    for (int id = 0; id < 2; ++id) {
        std::size_t slot = 0;
        for (court::Player& player : match.team(id).team_players_raw) {
            // Lists in the input count from 1, so team 0 is at 1. The slot moves on even when the
            // player is skipped, which keeps both lists in step.
            const Value described = teams.at(std::size_t(id) + 1)["players"].at(++slot);
            if (!described || !player.isReal())
                continue;
            player.power = powerOf(described, described["pos_1"].integer(player.position_id + 1));
            player.star = described["star"].integer(1);
            player.level = described["level"].integer(1);
            player.rank_id = described["rank_id"].integer(1);
            player.train_lv = described["train_lv"].integer(10);
        }
    }
}
