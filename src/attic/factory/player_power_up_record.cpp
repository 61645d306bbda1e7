/*
 * Lists robberies on two tabs, those that the user suffered and those that he began. The reply is
 * fetched once, when the screen is made; a tab only picks one of its two lists and builds the rows
 * again, so changing tabs sends no request.
 */
#include "attic/factory/player_power_up_record.h"

#include <array>

#include "engine/layouts/layout.h"
#include "foundation/scenes/scene_manager.h"
#include "protocol/actions/rivals.h"

namespace {

constexpr double rowGap = 10;

Value askForRecords()
{
    return Actions::RobBattleRecordReq() ? SceneManager::getKeepData("RobBattleRecordRes") : Value();
}

// Only who has lost sees how many drinks it was about.
std::shared_ptr<Widget> rowOf(const Value& record)
{
    const Value match = record["battle_record_info"];
    const bool won = match["win_flag"].truth();
    const auto row = layouts::get(
        won ? "player_power_up_record_success_node.json" : "player_power_up_record_fail_node.json");
    row->get<Widget>("Label_userlevel").setText(match["user_level"].text("1"));
    row->get<Widget>("Label_player_name").setText(match["user_name"].text());
    row->get<Widget>("Label_time").setText(BasicLayer::getTimeDurationInHours(match["begin_time"].number()));
    if (!won)
        row->get<Widget>("AtlasLabel_num").setText(record["rob_num"].text("0"));
    return row;
}

}

// Members are initialised in the order of the header, so records and list exist before tabs takes
// a callback that reads both.
PlayerPowerUpRecord::PlayerPowerUpRecord()
    : BasicLayer("player_power_up_record.json")
    , records(askForRecords())
    , list(get<ScrollView>("ScrollView_record"))
    , tabs({&get<Widget>("Button_fangshou"), &get<Widget>("Button_jingong")},
          [this](int kind) { showScrollViewWithkind(kind); })
{
    get<Widget>("Equipment_Button_Close").onTap([this] { removeSelf(); });
    tabs.choose(1);
}

void PlayerPowerUpRecord::showScrollViewWithkind(int kind)
{
    // The rows of the other tab go first, or both kinds would stand in one list.
    list.removeChildren();
    for (const Value& record : records[kind == 1 ? "defend_record_vec" : "attack_record_vec"])
        list.add(rowOf(record));
    list.lineUp(rowGap);
    list.jumpTo({.y = 0});
}
