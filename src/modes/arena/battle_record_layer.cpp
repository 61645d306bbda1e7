/*
 * Builds a row for each match in the kept reply of the server and puts them into a scrolling list.
 * A row shows the opponent, the day, the outcome and the change of rank. Its button asks for the
 * match by the row's position alone, so the rows must keep the order of the reply.
 */
#include "modes/arena/battle_record_layer.h"

#include "engine/layouts/layout.h"
#include "engine/widgets/scroll_view.h"
#include "foundation/icons/portraits.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/screens/controls.h"
#include "foundation/user/game_texts.h"
#include "protocol/actions/rivals.h"

namespace {

constexpr double rowGap = 5;

void showOutcome(const Widget& row, bool won, const Value& change)
{
    // The words are named for the opponent: "Fail_Text" says that he has lost.
    for (const char* const name : {"Fail_Text", "Icon_Arrows_Up", "Battle_Win_Rank_Text"})
        row.get<Widget>(name).setVisible(won);
    // The layout holds the parts for both outcomes, so both sets are switched, not only the one
    // that applies.
    for (const char* const name : {"Win_Text", "Icon_Arrows_Down", "Battle_Fail_Rank_Text"})
        row.get<Widget>(name).setVisible(!won);
    row.get<Widget>(won ? "Battle_Win_Rank_Text" : "Battle_Fail_Rank_Text").setText(change.text());
}

std::shared_ptr<Widget> rowOf(const Value& record, int index)
{
    const auto row = layouts::get("Battle_Record_Interface_Scrowview.json");
    const Value match = record["battle_record_info"];
    cUserData::showPortrait(
        row->get<Image>("MainInterface-HeadPortraits-Background-1/ImageView_user_touxiang-01"),
        match["head_id"]);
    row->get<Widget>("Plaayer_Name_Text").setText(match["user_name"].text());
    row->get<Widget>("Label_userlevel").setText(match["user_level"].text());
    row->get<Widget>("Battle_Time_Text").setText(Global_Config::dayOf(match["begin_time"]));
    showOutcome(*row, match["win_flag"].truth(), record["change_rank"]);
    // The index is copied into the handler: the third row sends 2, however far the loop has gone
    // by then.
    row->get<Widget>("Button-Battle-Record").onTap([index] { Actions::PVPRankReportReq(index); });
    return row;
}

}

BattleRecordLayer::BattleRecordLayer()
    : BasicLayer("Battle_Record_Interface.json")
{
    get<Widget>("Equipment-Button-Close").onTap([this] { removeSelf(); });
    auto& list = get<ScrollView>("ScrollView_6");
    int index = 0; // as the server counts them
    for (const Value& record : SceneManager::getKeepData("PVPRankRecordRes")["record_vec"])
        list.add(rowOf(record, index++));
    list.lineUp(rowGap);
    // Comes after the loop, for until then the list has no rows in any case.
    sayWhenEmpty(list, "还没有对战记录");
}
