/*
 * Shows how much has to be paid for the next lucky stone and hands out the stones already earned,
 * one per tap. The constructor takes the round from the kept reply and sorts its rewards by id;
 * next and showState walk them in that order and rely on it. After a claim the reward's state is
 * changed in place and the labels are worked out anew.
 */
#include "events/activity/recharge/rune_stones_layer.h"

#include <algorithm>

#include "core/text.h"
#include "events/claims.h"
#include "foundation/data/thing_ids.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/screens/mylib.h"
#include "foundation/tips/tips_layer.h"
#include "protocol/actions/events.h"

namespace {

constexpr int outOfReach = 0, ready = 1, taken = 2; // states of a reward
// Payments are kept in diamonds and shown in yuan, so 980 diamonds appear as 98.
constexpr double diamondsPerYuan = 10;

// A reward without a state counts as out of reach.
int stateOf(const Value& reward)
{
    return reward["state"].integer(outOfReach);
}

}

RuneStonesLayer::RuneStonesLayer()
    : BasicLayer("Activitie_Ring_Explain.json")
    , round(SceneManager::getKeepData("TotalPayRewardInfoRes").at(1))
    , rewards(mylib::sorted(round["reward_list"],
          [](const Value& a, const Value& b) { return a["id"].number() < b["id"].number(); }))
{
    for (const auto& [place, material] : {std::pair("Ring_Kings_Background_01", thing_ids::ringBlank),
             std::pair("Ring_Kings_Background_02", thing_ids::ringInscription),
             std::pair("Ring_Kings_Background_02_2", thing_ids::luckStone)})
        claims::showReward(get<Widget>(place).get<Widget>("Equipment1_bg"), material);
    get<Widget>("Ring_Kings_Background/Label_02")
        .setText(text::number(round["paid"].number() / diamondsPerYuan));
    get<Widget>("Button_0").onTap([this] { claim(); });
    get<Widget>("Button_close").onTap([this] { removeSelf(); });
    showState();
}

// The reward found may still be out of reach, so claim has to test its state. With an empty list
// the answer is nothing, too.
Value RuneStonesLayer::next() const
{
    for (const Value& reward : rewards)
        if (stateOf(reward) != taken)
            return reward;
    return {};
}

std::string RuneStonesLayer::summary() const
{
    const auto count
        = std::ranges::count_if(rewards, [](const Value& reward) { return stateOf(reward) == taken; });
    return text::format("您已经通过累充获得了%d个幸运符石", {double(count)});
}

// What is still to be paid for the next one, or how many he has got when he has paid for all of them.
void RuneStonesLayer::showState()
{
    int claimable = 0;
    Value ahead;
    // Counting stops at the first reward out of reach. States 2, 1, 1, 0, 0 give two claimable
    // ones and the fourth as the one ahead.
    for (const Value& reward : rewards) {
        if (stateOf(reward) == outOfReach) {
            ahead = reward;
            break;
        }
        claimable += int(stateOf(reward) == ready);
    }
    get<Widget>("Label_08").setText(std::to_string(claimable));
    // If the one ahead costs 5000 diamonds and 3200 are paid, 1800 are missing and 180 yuan are
    // shown.
    const double missing = ahead ? ahead["money"].number() - round["paid"].number() : 0;
    get<Widget>("Label_05").setText(text::number(missing / diamondsPerYuan));
    // An empty list also has nothing ahead, but mustn't be taken for one that is paid off.
    const bool hasPaidForAll = !ahead && !rewards.empty();
    if (hasPaidForAll)
        get<Widget>("Label_04").setText(summary());
    get<Widget>("Label_05").setVisible(!hasPaidForAll);
    get<Widget>("Label_06").setVisible(!hasPaidForAll);
}

void RuneStonesLayer::claim()
{
    const Value reward = next();
    if (!reward)
        return mylib::showAlert(summary() + "，请下期再来");
    if (stateOf(reward) == outOfReach)
        return mylib::showAlert("没达到领取条件");
    if (!Actions::GetTotalPayRewardReq(reward["id"], round["round"], round["category"]))
        return;
    tips_layer::createGetCodeTips(SceneManager::getKeepData("GetTotalPayRewardRes"));
    // next returned a Value that shares its contents with rewards, so this makes the following tap
    // move on to the next reward.
    reward.set("state", taken);
    showState();
}
