/*
 * Two pages of the Christmas window: a plain notice about the shirt, and a list of tiers that
 * reward what the user has paid. Each tier's row comes from the total_recharge table, while the
 * state of its button comes from the kept TotalPayRewardInfoRes reply. A claim goes to the server
 * first, and after it succeeds the button, the quiz tickets and the currencies are brought up to
 * date.
 */
#include "events/seasons/christmas_pages.h"

#include <string>

#include "core/text.h"
#include "engine/layouts/layout.h"
#include "events/claims.h"
#include "events/seasons/rewards.h"
#include "foundation/data/event_ids.h"
#include "foundation/data/global_data.h"
#include "foundation/data/table_cells.h"
#include "foundation/data/thing_ids.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/screens/controls.h"
#include "foundation/tips/tips_layer.h"
#include "foundation/user/lists.h"
#include "protocol/actions/events.h"
#include "protocol/actions/user.h"

namespace {

using claims::State;

constexpr double rowGap = 6;
constexpr std::string_view things[]{"item", "item2", "item3", "item4"}; // columns behind the gold

std::string countText(double count)
{
    // From 10000 on, amounts are counted in 万: 30000 reads "x3万", while 9999 stays "x9999".
    constexpr double wan = 10000;
    return "x" + (count >= wan ? text::number(count / wan) + "万" : text::number(count));
}

void showRewards(const Widget& row, const Value& tier)
{
    auto& gold = row.get<Widget>("Icon_Background_1");
    seasons::showCurrency(gold, Actions::CURRENCY_ID::gold, "Icon-Recharge-Diamond-8-ip.png");
    gold.get<Widget>("Label").setText(countText(tier["gold"].number()));
    int place = 1;
    for (const std::string_view column : things) {
        const Value thing = global_data::cells(tier[column]); // "406014,10"
        // Place 1 belongs to the gold, and the counter goes up before use, so the four columns
        // fill places 2 to 5.
        auto& icon = row.get<Widget>("Icon_Background_" + std::to_string(++place));
        // A cell that isn't a pair of id and count hands over an empty Value instead of an id.
        claims::showReward(icon, thing.size() == 2 ? thing.at(1) : Value());
        icon.get<Widget>("Label").setText(countText(thing.at(2).number()));
    }
}

}

// The window isn't used, but the parameter has to be there because pageOf passes it to every page.
ShirtPage::ShirtPage(ChristmasLayer&)
    : EventPage("Activitie_Fight_For_Shirt.json")
{
    get<Widget>("Label_1").setText("截止" + moment(global_data::activitie_mode[event_ids::shirts]["end"])
        + "，排位赛排名第一的玩家将可获得价值599人民币的实物奖励：“限量版圣诞大战球衣”");
    get<Widget>("Label_2").setText(
        "排名结束后，游戏将以邮件形式告知第一名玩家领取奖励方式，届时请该玩家注意查收邮件。");
}

CumulativeRechargePage::CumulativeRechargePage(ChristmasLayer& shownIn)
    : EventPage("Activitie_Recharge_Cumulation.json")
    , window(shownIn)
{
    auto& toQuiz = get<Widget>("Button_Examine");
    toQuiz.onTap([this] { window.jumpTo(event_ids::quiz); });
    // The button leads to another tab, which exists only while the quiz is on.
    setAvailable(toQuiz, window.isOpen(event_ids::quiz));
    for (const auto& [id, tier] : global_data::inOrder(global_data::total_recharge))
        addTier(id, tier);
    // Done once, after all the rows are in.
    get<ScrollView>("ScrollView_Reward").lineUp(rowGap);
}

void CumulativeRechargePage::addTier(int id, const Value& tier)
{
    const auto row = layouts::get("Activitie_Recharge_Cumulation_Unit.json");
    row->get<Widget>("Text").setText(text::format("累计充值%d钻石奖励", {tier["money"]}));
    showRewards(*row, tier);
    auto& button = row->get<Widget>("Button_Receive");
    // The reference to the button is held by the button's own handler, so it lasts as long as the
    // handler can be called by a tap.
    button.onTap([this, id, &button] { claim(id, button); });
    const Value record
        = Global_Config::getTableCell(SceneManager::getKeepData("TotalPayRewardInfoRes"), "key", id);
    claims::showTier(button, record);
    get<ScrollView>("ScrollView_Reward").add(row);
}

void CumulativeRechargePage::claim(int tier, Widget& button)
{
    // A failed request leaves the tier claimable, so the user can try again.
    if (!Actions::GetTotalPayRewardReq(tier))
        return;
    const Value rewards = SceneManager::getKeepData("GetTotalPayRewardRes");
    tips_layer::createGetCodeTips(rewards);
    claims::show(button, State::claimed);
    // A reward may include quiz tickets. With 2 in hand and a res_val of 3, the window goes on to
    // show 5.
    if (const Value tickets = Global_Config::getTableCell(rewards, "res_id", thing_ids::christmasQuizTicket))
        window.upTicket(tickets["res_val"].number());
    // Asks for the currencies again, as the rewards may have changed them.
    Actions::currencyReq();
}
