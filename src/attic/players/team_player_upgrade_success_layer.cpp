/*
 * Sets a player before and after his new star side by side, and writes the server's reply down.
 * All of it happens in the constructor: the old record is copied, takeStar() enters the new
 * values, both states are shown, and takeItems() updates the counts of the items named in the
 * reply. Either button tells the roster of the change and leads back.
 */
#include "attic/players/team_player_upgrade_success_layer.h"

#include <algorithm>
#include <utility>

#include "attic/players/ground.h"
#include "core/text.h"
#include "engine/widgets/image.h"
#include "foundation/data/global_data.h"
#include "foundation/icons/icon_manager.h"
#include "foundation/icons/star_row.h"
#include "foundation/screens/game_common.h"
#include "players/stars/star_panels.h"

namespace {

constexpr std::size_t countedItems = 2; // a third one waits for the next list of items

// How far talents can rise with so many stars.
double talentLimit(const Value& role)
{
    // Several rows can belong to one number of stars, and the highest level among them counts: 4,
    // 6 and 5 give 6. Without a row it is 0.
    double limit = 0;
    for (const auto& [level, row] : global_data::passiveSkill_upgrade_data.fields())
        if (row["star"].number() == role["stars"].number())
            limit = std::max(limit, row["skill_lev"].number());
    return limit;
}

void takeItems(const Value& reply)
{
    for (std::size_t place = 1; place <= countedItems; ++place) {
        const Value item = reply["item_vec"].at(place), count = reply["num_vec"].at(place);
        // The two lists belong together place by place, from 1; a pair that lacks either half is
        // skipped.
        if (item && count)
            game_common::updateItemInfoRes(
                Value::list({{{"item_template_id", item}, {"item_count", count}}}));
    }
}

}

TeamPlayerUpgradeSuccessLayer::TeamPlayerUpgradeSuccessLayer(
    const Value& argument, SceneManager::Answer roster)
    : PlayerScreen("JRV_Player_Update_Success.json", argument, std::move(roster))
{
    players::showGround(*this);
    // Copied before takeStar() changes the record, or the old side could show the new values.
    const Value before = players::ownedRole(player).copy(),
                reply = SceneManager::getKeepData("UpgradeRoleQualityRes");
    if (reply["role_info"])
        players::takeStar(player, reply["role_info"]);
    // Read only now, so that it holds what takeStar() has entered.
    const Value after = myinfo();
    showHeads(before, after);
    players::showStarGrowth(*this, before, after);
    get<Widget>("Success_Inbron_Limit_Before").setText(text::number(talentLimit(before)));
    get<Widget>("Success_Inbron_Limit_After").setText(text::number(talentLimit(after)));
    takeItems(reply);

    for (const std::string_view button : {"Button_Close", "Button_Sure"})
        get<Widget>(button).onTap([this] {
            tellRoster("changed");
            leave("TeamPlayerInformation");
        });
}

void TeamPlayerUpgradeSuccessLayer::showHeads(const Value& before, const Value& after)
{
    // The portrait is the same on both sides; only the stars below tell them apart.
    for (const std::string_view head :
        {"Player_Head_Before/JRVhead_18_01", "Player_Head_After/JRVhead_18_02"})
        IconManager::show(get<Image>(head), IconManager::playerPortrait(player));
    star_row::show(get<Widget>("Player_Head_Before/Player_Stars"), before["stars"], star_row::icons);
    star_row::show(get<Widget>("Player_Head_After/Player_Stars"), after["stars"], star_row::secondIcons);
}
