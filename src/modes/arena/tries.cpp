/*
 * Keeps the user's tries, cooldown and prices, and shows them on one of three panels that share a
 * place. The server's figures come in through take, setTries and setCooldown, and pass counts the
 * cooldown down in between. The panels' buttons all lead to act, which decides by the same figures
 * whether to offer tries, offer an end to the wait, or ask for a refresh. A purchase only sends
 * requests: the figures here change when the answers are handed in.
 */
#include "modes/arena/tries.h"

#include <algorithm>
#include <cmath>

#include "core/text.h"
#include "engine/layouts/layout.h"
#include "foundation/data/global_data.h"
#include "foundation/scenes/price_question.h"
#include "foundation/screens/game_common.h"
#include "foundation/screens/mylib.h"
#include "foundation/user/game_texts.h"
#include "foundation/user/kept.h"
#include "protocol/actions/rivals.h"
#include "protocol/actions/user.h"

namespace arena {

namespace {

// After so many whole seconds of the cooldown the server is asked how long it really is.
constexpr int stepsBetweenQuestions = 60;
constexpr int secondsInMinute = 60;

int purchasesAllowed()
{
    return game_common::allowedToday("PVP_reset");
}

void askForBalances()
{
    Actions::currencyReq(Value::list({Actions::CURRENCY_ID::honor}));
}

}

// The panels are kept as bare pointers, valid while the place holds them, and their buttons hold
// this object's address. So it must stay where it was built for as long as they can be tapped.
Tries::Tries(Widget& place)
{
    for (std::size_t n = 0; n < panels.size(); ++n) {
        // The layouts 01, 02 and 03 must follow the order of Panel, whose values are the indices
        // into this array.
        const auto layout
            = layouts::get(text::format("PVP_Qualifying_Interface_Paiwei_%02d.json", {double(n + 1)}));
        layout->setAnchor({0, 0});
        layout->setPosition(0, 0);
        layout->get<Widget>("Button-Adjustment").onTap([this] { act(); });
        mylib::addFX2Widget(*layout);
        place.add(layout);
        panels[n] = layout.get();
    }
}

const Widget& Tries::panel(Panel which) const
{
    return *panels[std::size_t(which)];
}

void Tries::take(const Value& arena)
{
    if (arena["self_rank"].number() >= 0)
        for (const Widget* const each : panels)
            each->get<Widget>("Number-PVP-Qualifying-Rank-paiwei").setText(arena["self_rank"].text());
    cooldown = arena["fight_cooling_time"].number();
    left = arena["surplus_num"].integer();
    most = arena["max_num"].integer();
    resetPrice = arena["cd_consume"].number();
    purchasesLeft = arena["remain_buy_count"].integer();
    // The price goes by the number of the purchase: with 5 allowed today and 3 left, the next is 5
    // - 3 + 1, the third.
    purchasePrice = global_data::diamondBuyingCost(
        purchasesAllowed() - purchasesLeft + 1, global_data::diamond_buying_pvp_buying);
    show();
}

void Tries::setCooldown(double seconds)
{
    cooldown = seconds;
    show();
}

void Tries::setTries(int nowLeft, int nowMost)
{
    left = nowLeft;
    most = nowMost;
    show();
}

void Tries::pass(double seconds)
{
    const double before = cooldown;
    // The wait ends at exactly 0, on which the comparisons with 0 in this class rely.
    cooldown = std::max(0.0, cooldown - seconds);
    const bool isNextSecond = std::floor(before) != std::floor(cooldown);
    // From 12.3 to 11.8 the whole second changes and the clock is redrawn. From 0.4 to 0 it
    // doesn't, yet another panel may be due, hence the second condition.
    if (isNextSecond || (before > 0 && cooldown == 0))
        show();
    if (!isNextSecond || ++stepsSinceAsked < stepsBetweenQuestions)
        return;
    stepsSinceAsked = 0;
    Actions::PVPRankChallengeCDReq();
}

// --- what is shown

void Tries::show()
{
    for (const Panel each : {Panel::refresh, Panel::purchase}) {
        panel(each).get<Widget>("Text_01").setText(text::number(left));
        panel(each).get<Widget>("Text_03").setText(text::number(most));
    }
    const Widget& wait = panel(Panel::reset);
    const int seconds = int(cooldown);
    wait.get<Widget>("Text_01").setText(text::format("%02d", {seconds / secondsInMinute}));
    wait.get<Widget>("Text_03").setText(text::format("%02d", {seconds % secondsInMinute}));
    wait.get<Widget>("PVP_qualifying_interface_coin-number_0").setText(text::number(resetPrice));
    panel(Panel::purchase)
        .get<Widget>("PVP_qualifying_interface_coin-number_0_1")
        .setText(text::number(purchasePrice));
    // A running wait comes before missing tries: with none left and 90 seconds to go, the reset
    // panel shows 01 and 30, and the purchase is offered only when the wait is over.
    showOnly(left <= 0 && cooldown == 0 ? Panel::purchase : cooldown > 1 ? Panel::reset : Panel::refresh);
}

void Tries::showOnly(Panel which)
{
    for (std::size_t n = 0; n < panels.size(); ++n)
        panels[n]->setVisible(n == std::size_t(which));
}

// --- what can be done

bool Tries::allowChallenge() const
{
    if (cooldown == 0 && left > 0)
        return true;
    mylib::showAlert(left <= 0 ? "挑战次数已尽" : "挑战冷却中");
    return false;
}

// The three panels share their button.
void Tries::act()
{
    if (left <= 0 && cooldown == 0 && kept::userInfo())
        offerPurchase();
    else if (cooldown > 0)
        offerReset();
    else
        Actions::PVPRankRefreshReq();
}

void Tries::offerPurchase()
{
    const auto question = [this] {
        return Global_Config::gameText(
            "PURCHASE_CHALLENGE_TIME_ONCE", {purchasePrice, purchasesLeft, purchasesAllowed()});
    };
    price_question::ask(question, [this] { purchase(); });
}

void Tries::purchase()
{
    // The order picks the message: no allowance at all speaks of the VIP level, then the diamonds
    // are checked, and only then whether today's allowance is used up.
    if (purchasesAllowed() == 0)
        mylib::showAlert("升级您的VIP等级以获取额外的PVP挑战次数");
    else if (!game_common::checkGemSufficence(purchasePrice))
        return;
    else if (purchasesLeft == 0)
        mylib::showAlert("今日VIP购买次数已尽");
    else if (Actions::PVPRankBuyNumReq())
        askForBalances();
}

void Tries::offerReset()
{
    // Reads the cooldown at each call, as it may have run out since the tap; then there is nothing
    // left to ask and the result is empty.
    const auto question = [this]() -> Value {
        if (cooldown == 0)
            return {};
        return Global_Config::gameText("RESET_CHALLENGE_CD", {resetPrice});
    };
    price_question::ask(question, [this] {
        if (game_common::checkGemSufficence(resetPrice) && Actions::PVPRankResetTimeReq())
            askForBalances();
    });
}

}
