/*
 * Orders the user's players and answers questions about their evolution, training and energy.
 * Sorting gives each role a rank made of one number and his id, then writes the roles back into
 * the same list. The energy sums walk the slots of the attacking lineup and look up each role by
 * the slot's id.
 */
#include "foundation/user/roster.h"

#include <algorithm>
#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "foundation/data/global_data.h"
#include "foundation/user/kept.h"
#include "foundation/user/lists.h"

namespace {

constexpr double fullTeamEnergy = 200; // of each player, when a whole lineup is refilled

// The roster shows the greatest first.
struct RosterRank {
    // Must stay declared before id: the comparison goes by the order of the members, so the id
    // decides only between equal keys, and it does so as text.
    double key;
    std::string id;

    explicit RosterRank(const Value& role)
        : id(role["role_template_id"].text())
    {
        const Value card = global_data::player_data[id];
        const double stars = role["stars"].number();
        // Somebody not signed yet, of whom the user has enough fragments. He ranks above others
        // without stars at the same level.
        const bool recruitable = stars <= 0 && card.has("star_favor")
            && role["same_role_num"].number() >= card["star_favor"].number();
        // Each weight outdoes the smaller ones together while stars stay below 8 and rank_id is
        // between 0 and 15. Level 10 with 2 stars and rank_id 3 gives 655360 + 16384 + 12 * 256 =
        // 674816. A lower rank_id ranks higher, and a missing one counts as 15 and adds nothing.
        key = role["level"].number() * 65536 + stars * 8192 + recruitable * 4096
            + (15 - card["rank_id"].number(15)) * 256;
    }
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

void getUserPaixu(const Value& roles)
{
    // Ranks are worked out once for each role, and the roles are held here because the loop below
    // overwrites the list.
    std::vector<std::pair<RosterRank, Value>> sorted;
    for (const Value& role : roles)
        sorted.emplace_back(RosterRank(role), role);
    std::ranges::stable_sort(sorted, std::greater(), &std::pair<RosterRank, Value>::first);
    for (std::size_t i = 0; i < sorted.size(); ++i)
        roles.setAt(i + 1, sorted[i].second);
}

std::optional<GPCard> getIsUpGPPlayer(const Value& role)
{
    // Asks for the entry's key instead of the entry, as the same id also counts the item below.
    const Value id = getTableCell(global_data::gp_player_data, "relation_id", role["role_template_id"], true);
    if (id.isNone())
        return {};
    const double fragmentsNeeded = global_data::gp_player_data[id]["cost_favor"].number();
    const double held = kept::itemCount(id);
    return GPCard{role["same_role_num"].number() >= fragmentsNeeded && held >= 1, id.integer()};
}

// The server says it in words. Whoever sends players to training marks them with a number until it does.
bool isTraining(const Value& role)
{
    const Value status = role["role_status"];
    return status == Value("kUpdateTastics") || status == Value(1);
}

double getRoleEnergy()
{
    double missing = 0;
    // Slots without a known role, and those in training, add nothing. Energies of 150 and 180 make
    // 50 + 20 = 70.
    for (const Value& slot : attackSlots())
        if (const Value role = kept::role(slot["role_template_id"]); role && !isTraining(role))
            missing += fullTeamEnergy - role["energy"].number();
    return missing;
}

double getRoleMinEnergy()
{
    // Also the answer when no slot has a known role.
    double least = player_total_tili();
    for (const Value& slot : attackSlots())
        if (const Value role = kept::role(slot["role_template_id"]))
            least = std::min(least, role["energy"].number());
    return least;
}

}
