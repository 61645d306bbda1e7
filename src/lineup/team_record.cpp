/*
 * Answers questions about the user's lineups from kept records. The back-to-back ladder has its
 * team and players in a reply of its own, while the other types share the common records; team(),
 * players() and player() hide that difference. lineUp() turns ids into players and keeps a gap for
 * each empty place, and the sums work on such lists.
 */
#include "lineup/team_record.h"

#include <algorithm>
#include <functional>
#include <iterator>
#include <utility>

#include "foundation/data/global_data.h"
#include "foundation/device/game_config.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/user/lists.h"
#include "foundation/user/power.h"
#include "foundation/user/roster.h"

namespace {

struct Type {
    std::string_view name, title;
};
constexpr Type types[]{
    {kept::attackTeam, "进攻阵容"},
    {kept::defenceTeam, "防守阵容"},
    {kept::backToBackTeam, "背靠背阵容"},
    {kept::innerTrialTeam, "内线试炼阵容"},
    {kept::outerTrialTeam, "外线试炼阵容"},
};

bool ofLadder(std::string_view type)
{
    return type == kept::backToBackTeam;
}

Value ladder()
{
    return SceneManager::getKeepData("pve.BackToBackInfoRes");
}

}

namespace lineup {

std::string_view title(std::string_view type)
{
    // Only the names are compared, and an unknown type gets an empty title.
    const auto* const known = std::ranges::find(types, type, &Type::name);
    return known == std::end(types) ? "" : known->title;
}

Value team(std::string_view type)
{
    return ofLadder(type) ? ladder()["my_team"] : kept::team(type);
}

Value players(std::string_view type)
{
    return ofLadder(type) ? ladder()["my_role_vec"] : kept::roles();
}

Value player(std::string_view type, const Value& id)
{
    // In the ladder his copy goes first, as its energy differs from that of the ordinary record.
    // Where there is no copy, or for another type, the ordinary record serves.
    const Value copy
        = ofLadder(type) ? Global_Config::getTableCell(players(type), "role_template_id", id) : Value();
    return copy ? copy : kept::role(id);
}

std::vector<Value> lineUp(std::string_view type)
{
    std::vector<Value> players;
    const Value slots = team(type)["role_info_vec"];
    // Places 1 to 10 land on elements 0 to 9. Empty ones aren't left out, so that an index still
    // tells the place.
    for (std::size_t place = 1; place <= places; ++place)
        players.push_back(player(type, slots.at(place)["role_template_id"]));
    return players;
}

std::vector<Value> strongestFirst(const Value& players)
{
    std::vector<std::pair<double, Value>> byPower;
    for (const Role player : players)
        if (player.isSigned())
            byPower.emplace_back(player.power(), player);
    // Only the powers are compared, and equal ones keep their order: 50, 70, 50 becomes 70, the
    // first 50, the second 50.
    std::ranges::stable_sort(byPower, std::greater(), &std::pair<double, Value>::first);
    std::vector<Value> sorted;
    for (const auto& [power, player] : byPower)
        sorted.push_back(player);
    return sorted;
}

bool plays(const Role& player, std::size_t place)
{
    // The bench repeats the starters' positions: place 7 gives 7 % 5 = 2, which is SF like place
    // 2.
    const Value row = player.card(), position = game_config::ALL_POSITION[place % starters].name;
    return row["position"] == position || row["position2"] == position;
}

double power(const std::vector<Value>& players)
{
    return Global_Config::getTeamZhanDouLi(players);
}

double salaries(const std::vector<Value>& players)
{
    double sum = 0;
    // Substitutes cost their full salary, though they count only half in power().
    for (const Role player : players)
        sum += player.salary();
    return sum;
}

double missingEnergy(const std::vector<Value>& players)
{
    double missing = 0;
    // If full energy were 100, players at 70 and 80 and one in training at 10 would lack 30 + 20 =
    // 50.
    for (const Role player : players)
        if (player && !Global_Config::isTraining(player))
            missing += Global_Config::player_total_tili() - player.energy();
    return missing;
}

double salaryCap()
{
    return kept::userInfo()["salary_cap"].number();
}

}
