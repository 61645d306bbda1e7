// How strong players and lineups are, how the roster is sorted, and what a level unlocks.
#include "foundation/global_config.h"

#include <algorithm>
#include <cmath>

#include "core/text.h"
#include "foundation/data/global_data.h"
#include "foundation/icon_manager.h"
#include "foundation/kept.h"
#include "foundation/mvp_badges.h"
#include "foundation/scene_manager.h"
#include "foundation/tips_layer.h"
#include "match/simulation/player_values.h"

namespace {

using global_data::atLevel;

constexpr std::size_t starters = 5;
constexpr int usualStarLevel = 101;    // of cards that name none
constexpr double fullTeamEnergy = 200; // of each player, when a whole lineup is refilled

// What attributes are worth to a player, by the weights of the position that he plays.
template <class ValueOf> double worth(const simulation::PowerWeights& weights, ValueOf valueOf)
{
    simulation::AttributeValues values;
    for (std::size_t key = 0; key < simulation::baseAttributeCount; ++key)
        values[key] = valueOf(simulation::attributeNames[key]);
    return simulation::attributePower(values, weights);
}

// Adds up what all badges give to an attribute, weighs the sums, and rounds down once at the end.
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

// An ordinary piece grows by a fixed amount per level: base 10 with 2 per level is 20 at level 5.
// A sacred one adds its strengthening and multiplies by its share: (10 + 5) * (1 + 0.2) = 18.
// Rounding happens once, on the weighted power of the whole piece.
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
        // Strengthening would otherwise give a sacred piece attributes that it doesn't have.
        if (base <= 0)
            return 0.0;
        if (!sacred)
            return base + row[name + "_value"].number() * level;
        // Refining replaces the share that the piece comes with.
        const double share = (refinement.isNone() ? row[name + "_percentage"] : refinement).number();
        return (base + strengthening) * (1 + share);
    }));
}

// Not rounded here, so the fraction still counts in the total of getPlayerZhanDouLi.
double ownPower(const Value& role, const simulation::PowerWeights& weights)
{
    double sum = worth(weights, [&](std::string_view attribute) { return role[attribute].number(); });
    for (const Value& talent : role["passive_skill_vec"])
        sum += simulation::passiveSkillPower(talent["level"].number(), *global_data::matchTables());
    return sum;
}

double superstarPercent(const Value& role)
{
    // A whole percentage: a value of 0.25 gives 125.
    return 100 + std::floor(100 * global_data::legend[role["superstar_level"].number()]["value"].number());
}

// The roster shows the greatest first.
struct RosterRank {
    // Several criteria in one number, the weightiest first: level, stars, recruitable, card rank.
    // Level 10 with 3 stars and rank 5 gives 655360 + 24576 + 2560 = 682496. A lower criterion
    // can't outweigh a higher one as long as stars stay at 7 or less and ranks between 0 and 15.
    double key;
    std::string id;

    explicit RosterRank(const Value& role)
        : id(role["role_template_id"].text())
    {
        const Value card = global_data::player_data[id];
        const double stars = role["stars"].number();
        // Only a player without stars can be recruitable, and only when enough pieces of him are
        // held.
        const bool recruitable = stars <= 0 && card.has("star_favor")
            && role["same_role_num"].number() >= card["star_favor"].number();
        // A smaller rank_id ranks higher. A card without one counts as 15 and adds nothing.
        key = role["level"].number() * 65536 + stars * 8192 + recruitable * 4096
            + (15 - card["rank_id"].number(15)) * 256;
    }
    // Compares the members in the order of their declaration, so key must stay before id. Equal
    // keys are decided by the id as text, where "9" is greater than "10".
    auto operator<=>(const RosterRank&) const = default;
};

Value attackSlots()
{
    return kept::teamOrFirst()["role_info_vec"];
}

}

namespace Global_Config {

double player_total_tili()
{
    return global_data::initial["INIT_PLAYER_HP"]["value"].number();
}

int player_max_level()
{
    return global_data::initial["MAX_USER_LEVEL"]["value"].integer();
}

// Uses the role that is given, or else the user's own one with this id. Badges, equipment,
// attributes and talents are added up by the weights of the card's first position, then scaled by
// the superstar percentage.
double getPlayerZhanDouLi(const Value& id, const Value& given)
{
    const Value role = given ? given : kept::role(id);
    const int position = global_data::player_data[id]["pos_1"].integer();
    // An empty slot, an unknown role or a card without a position is worth 0, so callers can pass
    // slots unchecked.
    if (id.number() <= 0 || !role || position == 0)
        return 0;
    const simulation::PowerWeights& weights = global_data::matchTables()->powerWeights.at(position);
    double extra = badgePower(id, weights);
    for (const Value& piece : role["equipped_info_vec"])
        extra += pieceOfEquipmentPower(piece, weights);
    // With 300 extra, 700.5 of his own and 110 percent this is 1100.55, rounded down to 1100.
    return std::floor((extra + ownPower(role, weights)) * superstarPercent(role) / 100);
}

double getTeamZhanDouLi(const std::vector<Value>& players)
{
    double sum = 0;
    std::size_t place = 0;
    for (const Value& player : players) {
        const double power = getPlayerZhanDouLi(player["role_template_id"], player);
        // The first five count in full, later ones half: five of 1000 and a sixth of 901 make
        // 5450. An entry worth 0 still takes its place, so nobody moves up into the first five.
        sum += ++place <= starters ? power : std::floor(power / 2);
    }
    return sum;
}

double getTeamZhanDouLi(std::string_view teamType)
{
    std::vector<Value> players;
    // The order of the slots must be kept, because it decides who counts as a starter.
    for (const Value& slot : kept::team(teamType)["role_info_vec"])
        players.push_back(kept::role(slot["role_template_id"]));
    return getTeamZhanDouLi(players);
}

// Level 1 has no growth yet, and stars 0 picks entry 1 of the factors. A base of 50 with growth 2
// at level 11 is 70; a factor of 1.5 makes it 105.
double getPlayerPopValue(const Value& card, std::string_view attribute, double level, int stars)
{
    const double growth = card[std::string(attribute) + "_up2"].number();
    const Value factors = global_data::star_level[card["star_level"].number(usualStarLevel)]["star_up"];
    return std::floor(
        (card[attribute].number() + growth * (level - 1)) * factors.at(std::size_t(stars) + 1).number());
}

double getAllUserPlayerSalary(const Value& teamType, const Value& backToBack)
{
    const std::string type = teamType.text(kept::attackTeam);
    // Only the back-to-back team with its data at hand is read from that data. Slots and roles
    // then both come from it; in the other case both come from the kept user data.
    const bool ownTeam = type == kept::backToBackTeam && backToBack;
    const Value slots = (ownTeam ? backToBack["my_team"] : kept::team(type))["role_info_vec"];
    double sum = 0;
    for (const Value& slot : slots) {
        const Value id = slot["role_template_id"];
        const Value role
            = ownTeam ? getTableCell(backToBack["my_role_vec"], "role_template_id", id) : kept::role(id);
        sum += role["salary"].number();
    }
    return sum;
}

// Sorts the list that is passed in, so the caller sees the new order. Each rank is computed once,
// before the sorting.
void getUserPaixu(const Value& roles)
{
    std::vector<std::pair<RosterRank, Value>> sorted;
    for (const Value& role : roles)
        sorted.emplace_back(RosterRank(role), role);
    std::ranges::stable_sort(sorted, std::greater(), &std::pair<RosterRank, Value>::first);
    // Written back only after the loop over roles is done. Positions in the list start at 1.
    for (std::size_t i = 0; i < sorted.size(); ++i)
        roles.setAt(i + 1, sorted[i].second);
}

std::optional<GPCard> getIsUpGPPlayer(const Value& role)
{
    // Answers the key of the row whose relation_id is this player; the key also serves as the
    // item's id below.
    const Value id = getTableCell(global_data::gp_player_data, "relation_id", role["role_template_id"], true);
    if (id.isNone())
        return {};
    const double fragmentsNeeded = global_data::gp_player_data[id]["cost_favor"].number();
    const double held = kept::itemCount(id);
    // The flag needs both enough copies of the player and at least one of the item. A player
    // without such a row gets no card at all.
    return GPCard{role["same_role_num"].number() >= fragmentsNeeded && held >= 1, id.integer()};
}

// The server says it in words. Whoever sends players to training marks them with a number until it does.
bool isTraining(const Value& role)
{
    const Value status = role["role_status"];
    return status == Value("kUpdateTastics") || status == Value(1);
}

// The energy that refilling the attack lineup would take: players at 150 and 180 lack 50 + 20 =
// 70. Slots without a role are skipped.
double getRoleEnergy()
{
    double missing = 0;
    for (const Value& slot : attackSlots())
        if (const Value role = kept::role(slot["role_template_id"]))
            missing += fullTeamEnergy - role["energy"].number();
    return missing;
}

double getRoleMinEnergy()
{
    // Starting from the full value makes an empty lineup count as fully rested.
    double least = player_total_tili();
    for (const Value& slot : attackSlots())
        if (const Value role = kept::role(slot["role_template_id"]))
            least = std::min(least, role["energy"].number());
    return least;
}

bool isModeUnLock(int id, bool showToast, bool generalText)
{
    const Value gate = global_data::unlock[id];
    const int level = kept::userLevel();
    const double needed = gate["level"].number();
    // Reaching the level exactly is enough.
    if (needed <= level)
        return true;
    // Either the general sentence or the gate's own text serves as the pattern, and the needed
    // level is filled in. The toast doesn't change the answer.
    if (showToast)
        tips_layer::createFadeTips(
            text::format(generalText ? "该功能模块需要%d级开启" : gate["dec"].text(), {needed}));
    return false;
}

}
