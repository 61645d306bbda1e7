/*
 * Shows the fund with its price and VIP condition, and a list of rows that pay it back as the
 * user's level rises. What he has bought and claimed lives in window.activities, and stateOf
 * derives the state of a payment from there, both for the rows and for the red dot. Buying and
 * claiming run alike: the server is asked, a refusal ends the matter, then the shared record is
 * changed and the widgets are drawn from it. The record has to change before the drawing, since
 * the widgets keep no state of their own.
 */
#include "events/activity/recharge/fund_page.h"

#include <algorithm>

#include "engine/layouts/layout.h"
#include "engine/widgets/scroll_view.h"
#include "events/activity/activitie_main_layer.h"
#include "events/lines.h"
#include "foundation/data/global_data.h"
#include "foundation/data/table_cells.h"
#include "foundation/popups/ui_property.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/screens/mylib.h"
#include "foundation/tips/tips_layer.h"
#include "foundation/user/user_data.h"
#include "protocol/actions/events.h"
#include "protocol/actions/user.h"

namespace {

constexpr int payments = 5; // as many are remembered
constexpr double rowGap = 6;

Value fund(std::string_view column)
{
    return global_data::operations_foundation[1][column];
}

// Lists of the table hold "9" or "9,500".
std::string first(const Value& cell)
{
    return global_data::cells(cell).at(1).text();
}

}

FundPage::FundPage(ActivitieMainLayer& shownIn)
    : ActivityPage(shownIn, "Activitie_ServerStart_Gift.json")
{
    get<Widget>("Panel_Buy/Button_Receive").onTap([this] { buy(); });
    get<Widget>("Label_People_count").setText(window.activities["fund_total_num"].text());
    get<Widget>("Label_14").setText(std::to_string(window.vipLevel));
    get<Widget>("Label_Price").setText(fund("cost").text());
    get<Widget>("Label_Needed").setText("需要VIP" + fund("vip_level").text());
    showBuying();
    showPayments();
}

bool FundPage::isBought() const
{
    return window.activities["open_foundation"].number() > 0;
}

void FundPage::showBuying()
{
    auto& button = get<Widget>("Panel_Buy/Button_Receive");
    const bool needsVip = window.vipLevel < fund("vip_level").integer();
    const std::string_view bought = isBought() ? "已购买" : "购买";
    claims::show(button, isBought() ? claims::State::claimed : claims::State::claimable,
        needsVip ? "前往充值" : bought);
    get<Widget>("Panel_Price").setVisible(!isBought());
}

// --- what is paid back

claims::State FundPage::stateOf(int payment) const
{
    // A payment past the fifth stays out of reach at whatever level, so it never counts as news
    // either. Reaching the level exactly is enough: with 30 in the table, a user of level 30
    // passes and one of 29 doesn't.
    if (!isBought() || payment > payments
        || window.userLevel < fund("level").at(std::size_t(payment)).integer())
        return claims::State::outOfReach;
    return claims::isTaken(window.activities["fund_get_status"], payment) ? claims::State::claimed
                                                                          : claims::State::claimable;
}

// Before the purchase stateOf answers outOfReach for each row, so an unbought fund gives no news.
bool FundPage::hasNews() const
{
    for (int payment = 1; payment <= int(fund("id2").size()); ++payment)
        if (stateOf(payment) == claims::State::claimable)
            return true;
    return false;
}

// Runs again after the purchase, so the old rows go first; otherwise the list would hold them
// twice.
void FundPage::showPayments()
{
    auto& list = get<ScrollView>("ScrollView_Level_Up");
    list.removeChildren();
    for (int payment = 1; payment <= int(fund("id2").size()); ++payment) {
        const auto n = std::size_t(payment);
        const auto row = layouts::get("Activitie_ServerStart_Gift_Unit.json");
        claims::showReward(row->get<Widget>("Background_Icon_1"), first(fund("item").at(n)));
        auto& amount = row->get<Widget>("Label_Diamond");
        amount.setText(first(fund("num").at(n)));
        follow(amount, row->get<Widget>("Label_Diamond_0"));
        row->get<Widget>("Label_Level").setText(fund("level").at(n).text() + "级");
        auto& button = row->get<Widget>("Button_Receive");
        // The handler takes the button by reference. Capturing the row's shared pointer in a
        // handler that the row itself holds would make a cycle and keep the row alive.
        button.onTap([this, payment, &button] { claim(payment, button); });
        const claims::State state = stateOf(payment);
        claims::show(button, state, state == claims::State::outOfReach ? "领取" : "");
        list.add(row);
    }
    list.lineUp(rowGap);
}

void FundPage::claim(int payment, Widget& button)
{
    // The request counts from 0 while the page counts from 1: the first payment is sent as 0 but
    // marked as 1 in the status below.
    if (!Actions::GetFoundationRewardReq(payment - 1))
        return;
    // set works through a const reference, so this writes into the window's own record, which
    // hasNews reads.
    const Value& known = window.activities;
    known.set("fund_get_status", claims::withTaken(known["fund_get_status"], payment));
    // Redrawing this one button is enough and leaves the row being tapped in place; showPayments
    // would remove it.
    claims::show(button, claims::State::claimed);
    tips_layer::createFadeTips("领取成功", mylib::greenColor);
    Actions::currencyReq(Value::list());
    window.markNews();
}

// --- buying it

void FundPage::buy()
{
    // Tested before the diamonds, so a user who lacks both is sent to recharge instead of being
    // told about the price.
    if (window.vipLevel < fund("vip_level").integer()) {
        cUIProperty::openChargeLayer();
        return window.removeSelf();
    }
    if (cUserData::diamonds() < fund("cost").number())
        return tips_layer::createFadeTips("钻石不足，赶紧去购买吧");
    if (!Actions::BuyFoundationReq())
        return;
    const Value& known = window.activities;
    known.set("open_foundation", 1);
    // The claim status comes from the reply, while the number of buyers is raised here by one, say
    // from 120 to 121.
    known.set("fund_get_status", SceneManager::getKeepData("BuyFoundationRes")["fund_get_status"]);
    known.set("fund_total_num", known["fund_total_num"].integer() + 1);
    get<Widget>("Label_People_count").setText(known["fund_total_num"].text());
    Actions::currencyReq(Value::list());
    // Both read open_foundation and the claim status, so they have to follow the changes above.
    showBuying();
    showPayments();
}
