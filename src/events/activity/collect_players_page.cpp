/*
 * Builds a row for each entry of the player table, with the player, two items and a button. The
 * state of the button comes from the item_list of a kept reply, looked up by the key of the row. A
 * claim writes its result back into that list, which hasNews() reads.
 */
#include "events/activity/collect_players_page.h"

#include <algorithm>
#include <map>

#include "engine/layouts/layout.h"
#include "engine/widgets/scroll_view.h"
#include "events/activity/activitie_main_layer.h"
#include "events/claims.h"
#include "foundation/data/event_ids.h"
#include "foundation/data/global_data.h"
#include "foundation/data/table_cells.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/tips/tips_layer.h"
#include "foundation/user/lists.h"
#include "protocol/actions/events.h"
#include "protocol/actions/user.h"

namespace {

using claims::State;

constexpr double rowGap = 6;

}

CollectPlayersPage::CollectPlayersPage(ActivitieMainLayer& shownIn)
    : ActivityPage(shownIn, "Activitie_Brisco2.json")
    , states(SceneManager::getKeepData("OptActivityInfoRes")["activity_info"]["item_list"])
{
    // Both periods begin at the same start; the first runs to end, the second to display_end.
    const Value event = global_data::activitie_mode[event_ids::gathering];
    get<Widget>("Image/lb1").setText(period(event["start"], event["end"]));
    get<Widget>("Image/lb2").setText(period(event["start"], event["display_end"]));

    std::map<std::string, Value> rows; // by their keys as text: 1, 10, 2
    for (const auto& [id, row] : global_data::collect_player.fields())
        rows.emplace(id, row);
    for (const auto& [id, row] : rows)
        addPlayer(id, row);
    get<ScrollView>("ScrollView_Level_Up").lineUp(rowGap);
}

bool CollectPlayersPage::hasNews() const
{
    // Goes by the reply alone: an entry at 1 counts even if the table has no row for it.
    return std::ranges::any_of(states, [](const Value& state) { return state["value"] == Value(1); });
}

void CollectPlayersPage::addPlayer(const Value& id, const Value& row)
{
    const auto widgets = layouts::get("Activitie_Brisco2_Unit_0.json");
    auto& player = widgets->get<Widget>("Background_Icon_2");
    claims::showReward(player, row["player_id"]);
    player.get<Widget>("num").setVisible(false);
    player.get<Widget>("Icon_Fragment").setVisible(false);
    widgets->get<Widget>("Label_2").setText(global_data::player_data[row["player_id"]]["name"].text());
    // The two lists belong together by position: item 1 with count 1 goes into Background_Icon_3,
    // item 2 into Background_Icon_4, as Background_Icon_2 is the player.
    const Value items = global_data::cells(row["item_id"]), counts = global_data::cells(row["num"]);
    for (std::size_t n = 1; n <= 2; ++n) {
        auto& icon = widgets->get<Widget>("Background_Icon_" + std::to_string(n + 2));
        claims::showReward(icon, items.at(n));
        icon.get<Widget>("num").setText("x" + counts.at(n).text());
    }

    const int state = Global_Config::getTableCell(states, "key", id)["value"].integer();
    auto& button = widgets->get<Widget>("Button_Receive");
    button.onTap([this, id, &button] { claim(id, button); });
    // A state other than 1 or 2 is out of reach, but the text for "not reached" goes with 0 only.
    claims::show(button,
        state == 1       ? State::claimable
            : state == 2 ? State::claimed
                         : State::outOfReach,
        state == 0 ? "未达成" : "");
    get<ScrollView>("ScrollView_Level_Up").add(widgets);
}

void CollectPlayersPage::claim(const Value& id, Widget& button)
{
    if (!Actions::TakeOptActivityRewardReq(event_ids::gathering, id))
        return;
    claims::show(button, State::claimed);
    // Comes before markNews(), so that hasNews() no longer finds a 1 here. It counts on the cell
    // found being part of states and not a copy.
    Global_Config::getTableCell(states, "key", id).set("value", 2);
    tips_layer::createGetCodeTips(SceneManager::getKeepData("TakeOptActivityRewardRes"));
    window.markNews();
    Actions::currencyReq(Value::list());
}
