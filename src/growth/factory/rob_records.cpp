/*
 * One reply fills both lists, and the chosen tab decides which of them becomes rows. open stores
 * the lists before it chooses a tab, because choosing draws from them. Tabs count from 1 but the
 * array and the report request from 0, hence the tab - 1. A row knows its record by its position
 * alone, and that position is what the requests send.
 */
#include "growth/factory/rob_records.h"

#include "core/text.h"
#include "engine/layouts/layout.h"
#include "engine/widgets/image.h"
#include "foundation/icons/portraits.h"
#include "foundation/user/game_texts.h"
#include "protocol/actions/rivals.h"

namespace {

constexpr double rowGap = 5;

// Writes both amounts and then shows the pair that fits: for 12 drinks a win shows "+12" and a
// loss "-12". Despite its name, Fail_Text_0 belongs to the win.
void showOutcome(const Widget& row, bool won, const Value& drinks)
{
    row.get<Widget>("Battle_Text_03").setText(text::format("+%d", {drinks.number()}));
    row.get<Widget>("Battle_Text_03_0").setText(text::format("-%d", {drinks.number()}));
    for (const char* const name : {"Fail_Text_0", "Battle_Text_03"})
        row.get<Widget>(name).setVisible(won);
    for (const char* const name : {"Fail_Text", "Battle_Text_03_0"})
        row.get<Widget>(name).setVisible(!won);
}

}

RobRecords::RobRecords()
    : BasicLayer("Physical_Power_Factory_Battle_Record_Interface.json")
    , list(get<ScrollView>("ScrollView_6"))
    , tabs({&get<Widget>("Button_Attack"), &get<Widget>("Button_Defends")},
          [this](int tab) { showBattleRecord(tab); })
{
    setVisible(false);
    get<Widget>("Equipment-Button-Close").onTap([this] { setVisible(false); });
}

void RobRecords::open(const Value& reply)
{
    records = {reply["attack_record_vec"], reply["defend_record_vec"]};
    setVisible(true);
    tabs.choose(attacks);
}

void RobRecords::showBattleRecord(int tab)
{
    list.removeChildren();
    // Counts from 0 in the order of the reply. Sorting or leaving out rows would make the requests
    // name the wrong record.
    int index = 0;
    for (const Value& record : records.at(std::size_t(tab) - 1))
        list.add(rowOf(tab, record, index++));
    list.lineUp(rowGap);
    sayWhenEmpty(list, tab == attacks ? "还没有抢夺过别人" : "还没有被人抢夺过");
    list.jumpTo({.y = 0});
}

std::shared_ptr<Widget> RobRecords::rowOf(int tab, const Value& record, int index) const
{
    const auto row = layouts::get("Physical_Power_Factory_Battle_Record_Interface_Scrowview.json");
    const Value match = record["battle_record_info"];
    cUserData::showPortrait(row->get<Image>("ImageView_user_touxiang-01"), match["head_id"]);
    row->get<Widget>("Plaayer_Name_Text").setText(match["user_name"].text());
    row->get<Widget>("Battle_Time").setText(Global_Config::dayOf(match["begin_time"]));
    row->get<Widget>("Label_userlevel-01").setText(match["user_level"].text("1"));
    showOutcome(*row, match["win_flag"].truth(), record["rob_num"]);
    row->get<Widget>("Button-Battle-Record").onTap([tab, index] {
        Actions::RobBattleReportReq(tab - 1, index);
    });
    auto& revenge = row->get<Widget>("Button_Revenge");
    // The handler is set on attacks too, but the button shows only for defences with avenge_flag,
    // so a tapped index counts in the defence list.
    revenge.setVisible(tab == defences && record["avenge_flag"].truth());
    revenge.onTap([index] { Actions::AvengeReq(index); });
    return row;
}
