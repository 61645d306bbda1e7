/*
 * Offers rewards for payments on three pages and a way to recharge on a fourth. The first
 * payment's gift is judged by the window's shared data, the tiers and rounds by records that
 * claims::payRecords hands over when their page is built. A claim goes to the server first and
 * stops there if it is refused; then the record is marked as taken, the button changes and the
 * window is told to mark its news. Since hasNews reads those same records, the marking has to come
 * before markNews.
 */
#include "events/activity/recharge/recharge_pages.h"

#include <algorithm>

#include "core/text.h"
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

constexpr int firstGifts = 4;
constexpr double rowGap = 6;

// Gathers one column of the four gifts into a list. claim pairs two such lists by position, so the
// third id belongs with the third amount.
Value firstGift(std::string_view column)
{
    const Value list = Value::list();
    for (int n = 1; n <= firstGifts; ++n)
        list.push(global_data::first_recharge[n][column]);
    return list;
}

// Reads the reply that GetTotalPayRewardReq has left, so it may be called only after that request
// has succeeded.
void tellRewards()
{
    tips_layer::createGetCodeTips(SceneManager::getKeepData("GetTotalPayRewardRes"));
}

}

// --- the first payment

FirstRechargePage::FirstRechargePage(ActivitieMainLayer& shownIn)
    : ActivityPage(shownIn, "Activitie_First_Recharge.json")
{
    for (int n = 1; n <= firstGifts; ++n) {
        const Value gift = global_data::first_recharge[n];
        auto& icon = get<Widget>("Background_Icon_" + std::to_string(n));
        claims::showReward(icon, gift["normal_id"]);
        icon.get<Widget>("num").setText("x" + gift["normal_num"].text());
    }
    // Whether he has paid is looked up at the tap, not when the page is built.
    get<Widget>("Button_Receive").onTap([this] { window.hasPaid ? claim() : goRecharging(); });
    showButton();
}

bool FirstRechargePage::hasNews() const
{
    return window.hasPaid && window.activities["pay_award"].integer() == 0;
}

// There are three cases: taken, paid but not taken, and not paid. The last is shown as claimable
// too, because the button then leads to recharging.
void FirstRechargePage::showButton()
{
    const bool isTaken = window.activities["pay_award"].integer() != 0;
    const std::string_view offer = window.hasPaid ? "领取" : "前往充值";
    claims::show(get<Widget>("Button_Receive"), isTaken ? State::claimed : State::claimable,
        isTaken ? "领取完毕" : offer);
}

void FirstRechargePage::claim()
{
    if (!Actions::GetPayAwardReq())
        return;
    // Taken from the reply and stored before showButton, which would otherwise still offer the
    // gift.
    window.activities.set("pay_award", SceneManager::getKeepData("GetPayAwardRes")["pay_award"]);
    showButton();
    claims::receive(claims::rewards(firstGift("normal_id"), firstGift("normal_num")));
    window.markNews();
    Actions::currencyReq(Value::list());
}

RechargePage::RechargePage(ActivitieMainLayer& shownIn)
    : ActivityPage(shownIn, "Activitie_Recharge.json")
{
    get<Widget>("Button_Recharge").onTap([this] { goRecharging(); });
}

// --- tiers

RebatePage::RebatePage(ActivitieMainLayer& shownIn)
    : ActivityPage(shownIn, "Activitie_Putaway.json")
    , records(claims::payRecords(false))
{
    const Value event = global_data::activitie_mode[event_ids::rebate];
    // Both periods begin at the same time, but claiming runs until display_end while payments
    // count until end.
    get<Widget>("Label_5").setText(
        text::format("活动时间：%s\n活动期间累计充值达到以下金额，即可领取对应的奖励。\n领奖时间：%s",
            {period(event["start"], event["end"]), period(event["start"], event["display_end"])}));
    for (const auto& [id, tier] : global_data::inOrder(global_data::recharge_payback))
        addTier(id, tier);
    get<ScrollView>("ScrollView_Level_Up").lineUp(rowGap);
}

// A record with any value other than 1 is a tier still to be claimed. With {3, 1} and {4, 0} the
// fourth tier gives news; without records there is none.
bool RebatePage::hasNews() const
{
    return std::ranges::any_of(records, [](const Value& record) { return record["value"] != Value(1); });
}

void RebatePage::addTier(const Value& id, const Value& tier)
{
    const auto row = layouts::get("Activitie_Putaway_Unit.json");
    row->get<Widget>("Label_Level").setText(tier["money"].text());
    claims::showGifts(*row, global_data::cells(tier["item"]), global_data::cells(tier["num"]), "Label");
    auto& button = row->get<Widget>("Button_Receive");
    // The id is copied since the tap comes long after the constructor's loop has ended.
    button.onTap([this, id, &button] { claim(id, button); });
    const Value record = Global_Config::getTableCell(records, "key", id);
    claims::showTier(button, record);
    get<ScrollView>("ScrollView_Level_Up").add(row);
}

void RebatePage::claim(const Value& tier, Widget& button)
{
    if (!Actions::GetTotalPayRewardReq(tier))
        return;
    tellRewards();
    claims::show(button, State::claimed);
    // Changes the entry within records itself, because the Value found shares its contents with
    // the list. hasNews depends on that.
    Global_Config::getTableCell(records, "key", tier).set("value", 1);
    window.markNews();
    Actions::currencyReq();
}

// --- rounds

RechargePresentPage::RechargePresentPage(ActivitieMainLayer& shownIn)
    : ActivityPage(shownIn, "Activitie_Brisco.json")
    , round(claims::payRecords(true).at(1))
{
    // Without a round there are no periods and no rewards, so the page stays as its layout has it.
    if (!round)
        return;
    get<Widget>("Image/lb1").setText(period(round["start"], round["end"]));
    get<Widget>("Image/lb2").setText(period(round["start"], round["close"]));
    for (const Value& reward : round["reward_list"])
        addRow(reward);
    get<ScrollView>("ScrollView_Level_Up").lineUp(rowGap);
}

// State 1 means ready to be claimed. claim sets 2, after which the reward no longer counts.
bool RechargePresentPage::hasNews() const
{
    return std::ranges::any_of(
        round["reward_list"], [](const Value& reward) { return reward["state"] == Value(1); });
}

void RechargePresentPage::addRow(const Value& reward)
{
    const auto row = layouts::get("Activitie_Brisco_Unit.json");
    row->get<Widget>("Label_Day_0").setText(text::format("满%s钻", {reward["money"].text()}));
    for (std::size_t n = 1; n <= 3; ++n) {
        const Value item = reward["item_list"].at(n);
        // The icons are numbered one higher than the items: item 1 goes to Background_Icon_2 and
        // item 3 to Background_Icon_4.
        auto& icon = row->get<Widget>("Background_Icon_" + std::to_string(n + 1));
        claims::showReward(icon, item["res_id"]);
        // The amount is shown from 2 upwards; a single item goes without "x1".
        icon.get<Widget>("num").setVisible(item["res_val"].number() > 1);
        icon.get<Widget>("num").setText("x" + item["res_val"].text());
    }
    auto& button = row->get<Widget>("Button_Receive");
    // The copied reward still shares its contents with the round's list, so the state that claim
    // sets is seen by hasNews.
    button.onTap([this, reward, &button] { claim(reward, button); });
    claims::showTold(button, reward["state"]);
    get<ScrollView>("ScrollView_Level_Up").add(row);
}

void RechargePresentPage::claim(const Value& reward, Widget& button)
{
    // The id is sent together with the number of the round, unlike in the rebate, where the tier
    // alone is enough.
    if (!Actions::GetTotalPayRewardReq(reward["id"], round["round"]))
        return;
    claims::show(button, State::claimed);
    reward.set("state", 2);
    tellRewards();
    window.markNews();
    Actions::currencyReq(Value::list());
}
