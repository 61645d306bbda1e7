/*
 * Shows the paid rounds as cells and lets the user take the current one. The round and its state
 * are read once from the kept reply, and from them each cell gets its look and its tap. Taking a
 * round marks its cell, tells the owner, and books the things received.
 */
#include "events/check_in/luxury_rounds.h"

#include "core/text.h"
#include "events/check_in/reward_cells.h"
#include "events/claims.h"
#include "foundation/data/global_data.h"
#include "foundation/data/table_cells.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/tips/tips_layer.h"
#include "foundation/user/kept.h"
#include "protocol/actions/events.h"
#include "protocol/actions/user.h"

namespace {

// Rounds count from 0, so the last is 24.
constexpr int rounds = 25;
constexpr int notPaid = 0, ready = 1, hasTaken = 2; // states of the day's round
constexpr int pack = 15;                            // as a thing with an icon

Value gift() // the same in each round
{
    return global_data::luxury_signin[1];
}

}

LuxuryRounds::LuxuryRounds(ScrollView& ownList, std::function<void()> onTaken)
    : current(SceneManager::getKeepData("MoneySignInfoRes")["round"].integer())
    , state(SceneManager::getKeepData("MoneySignInfoRes")["nstate"].integer())
    , taken(std::move(onTaken))
{
    int round = 0;
    for (Widget* const cell : rewardCells::addTo(ownList, rounds))
        addRound(round++, *cell);
}

// A current round of 25 or more has no cell, so there is nothing to take.
bool LuxuryRounds::canTake() const
{
    return state == ready && current < rounds;
}

double LuxuryRounds::price()
{
    // A value of 300 in the table makes 30 yuan.
    return gift()["money"].number() / 10;
}

void LuxuryRounds::addRound(int round, Widget& cell) const
{
    rewardCells::showReward(cell, pack, 1);
    cell.get<Widget>("Panel_Red_Flag").setVisible(false);
    // With current at 7, rounds 0 to 6 are done, 8 and later explain the gift, and 7 depends on
    // the state.
    if (round > current)
        cell.onTap([] {
            rewardCells::explain([](const Widget& sheet) {
                return tips_layer::createSuperSigninTips(
                    sheet, gift()["name_bag"].text(), gift()["remark"].text());
            });
        });
    else if (round == current && state == notPaid)
        cell.onTap([] { tips_layer::createFadeTips("对不起，你的充值金额未达到领奖要求"); });
    else if (round == current && state == ready)
        cell.onTap([this, round, &cell] { take(round, cell); });
    else
        rewardCells::markDone(cell);
}

void LuxuryRounds::take(int round, Widget& cell) const
{
    if (!Actions::MoneySignReq(round))
        return;
    // The member state is fixed, so the kept reply is changed for the next time the window is
    // built, and the cell stops taking taps for now.
    SceneManager::getKeepData("MoneySignInfoRes").set("nstate", hasTaken);
    cell.setTouchable(false);
    rewardCells::markDone(cell);
    taken();
    const Value counts = global_data::cells(gift()["num"]), names = global_data::cells(gift()["name"]);
    // The message names the first two things of the gift, one on each line.
    tips_layer::createFadeTips(
        text::format("+%d%s\n+%d%s", {counts.at(1), names.at(1), counts.at(2), names.at(2)}),
        mylib::greenColor);
    kept::receive(claims::rewards(global_data::cells(gift()["item"]), counts));
    Actions::currencyReq(Value::list());
}
