/*
 * Draws robbery records as rows from one pair of lists that every instance shares. setRecords
 * writes to those lists, and the tabs read whatever they hold at the moment of drawing. Opening
 * the layer empties both, sends the request and then chooses the first tab, so a reply has to be
 * stored before a tab is drawn for its rows to appear.
 */
#include "growth/factory/player_power_up_record.h"

#include <array>

#include "engine/layout.h"
#include "protocol/actions/rivals.h"

namespace {

constexpr double rowGap = 10;

struct Records {
    Value defendVec = Value::list(), attackVec = Value::list();
};

Records& records()
{
    // Never deleted, so the lists can be used until the process ends, whatever order other static
    // objects are destroyed in.
    static Records& records = *new Records;
    return records;
}

// Only who has lost sees how many drinks it was about.
std::shared_ptr<Widget> rowOf(const Value& record)
{
    const bool won = record["win_lose"].truth();
    const auto row = layouts::get(
        won ? "player_power_up_record_success_node.json" : "player_power_up_record_fail_node.json");
    row->get<Widget>("Label_userlevel").setText(record["user_level"].text("1"));
    row->get<Widget>("Label_player_name").setText(record["user_name"].text());
    row->get<Widget>("Label_time").setText(BasicLayer::getTimeDurationInHours(record["begin_time"].number()));
    if (!won)
        row->get<Widget>("AtlasLabel_num").setText(record["rob_num"].text("0"));
    return row;
}

}

PlayerPowerUpRecord::PlayerPowerUpRecord()
    : BasicLayer("player_power_up_record.json")
    , list(get<ScrollView>("ScrollView_record"))
    , tabs({&get<Widget>("Button_fangshou"), &get<Widget>("Button_jingong")},
          [this](int kind) { showScrollViewWithkind(kind); })
{
    get<Widget>("Equipment_Button_Close").onTap([this] { removeSelf(); });
    getDataFromServer();
    tabs.choose(1);
}

void PlayerPowerUpRecord::setRecords(cNetwork::RobRecord list, const Value& told)
{
    (list == cNetwork::RobRecord::defend ? records().defendVec : records().attackVec) = told;
}

void PlayerPowerUpRecord::getDataFromServer()
{
    // Cleared before the request, so that rows of an earlier visit don't pass for new ones.
    records() = {};
    Actions::RobBattleRecordReq();
}

void PlayerPowerUpRecord::showScrollViewWithkind(int kind)
{
    list.removeChildren();
    for (const Value& record : kind == 1 ? records().defendVec : records().attackVec)
        list.add(rowOf(record));
    list.lineUp(rowGap);
    list.jumpTo({.y = 0});
}
