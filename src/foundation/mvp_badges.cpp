/*
 * Lists the MVP honours that a player holds, numbered by their order in `honours`: 1 and 2 are
 * weekly, 3 and 4 monthly, which is how createMVPTagTips reads them.
 */
#include "foundation/mvp_badges.h"

#include <array>
#include <string_view>

#include "foundation/scene_manager.h"

std::vector<int> getMVPInfo(const Value& player)
{
    constexpr std::array<std::string_view, 4> honours{
        "west_weekly_mvp", "east_weekly_mvp", "west_monthly_mvp", "east_monthly_mvp"};
    const Value holders = SceneManager::getKeepData("user.GetEastWestMvpInfoRes");
    std::vector<int> badges;
    for (std::size_t i = 0; i < honours.size(); ++i) {
        // An honour without a holder is skipped before any numbers are compared.
        const Value holder = holders[honours[i]]["mvp_id"];
        if (!holder.isNone() && holder.number() == player.number())
            badges.push_back(int(i) + 1);
    }
    return badges;
}
