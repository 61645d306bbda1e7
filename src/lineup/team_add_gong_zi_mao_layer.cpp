/*
 * Sells raises of the salary cap for diamonds, either one at a time or as many as a needed cap
 * takes. Both buttons check the remaining purchases and the diamonds before they reach buy(),
 * which sends the request, copies the new values into the user's record, calls `raised` and closes
 * the popup. `cap` holds the value from the opening, while lacking() reads the current one.
 */
#include "lineup/team_add_gong_zi_mao_layer.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "core/text.h"
#include "foundation/data/global_data.h"
#include "foundation/scenes/price_question.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/screens/game_common.h"
#include "foundation/screens/mylib.h"
#include "foundation/tips/tips_layer.h"
#include "foundation/user/kept.h"
#include "foundation/user/user_data.h"
#include "lineup/team_record.h"
#include "protocol/actions/user.h"

namespace {

constexpr std::string_view tooFewDiamonds = "钻石不足";

}

TeamAddGongZiMaoLayer::TeamAddGongZiMaoLayer(std::function<void()> onRaised, double neededCap)
    : BasicLayer("team_gongzimao.json")
    , raised(std::move(onRaised))
    , needed(neededCap)
    , step(global_data::initial["once_salary_cap_buying"]["value"].number())
    , cap(lineup::salaryCap())
{
    get<Widget>("Button_close").onTap([this] { removeSelf(); });
    get<Widget>("Button_Blue_Normal_0").onTap([this] { buyOnce(); });
    get<Widget>("Button_Blue_Normal").onTap([this] { fillUp(); });
    showOffer();
    // Filling up is offered only for a goal above the cap. The test of the step also keeps
    // lacking() from dividing by zero.
    showFillUp(needed > cap && step > 0);
    // Since `cap` keeps its value from the opening, a higher current cap means that it has been
    // raised in the meantime.
    offers([this] { return lineup::salaryCap() > cap; },
        [this] {
            raised();
            removeSelf();
        });
}

// The diamonds may have been bought above it.
void TeamAddGongZiMaoLayer::updateUI(std::string_view event, const Value&)
{
    // The price is shown against the user's diamonds, so it is drawn again when they change.
    if (event == "currencyChanged")
        showOffer();
}

int TeamAddGongZiMaoLayer::made()
{
    return kept::userInfo()["promote_salary_cap_count"].integer();
}

// The limit depends on the user's level. Callers treat zero and less alike.
int TeamAddGongZiMaoLayer::left()
{
    return global_data::salary[kept::userLevel()]["num_limit"].integer() - made();
}

void TeamAddGongZiMaoLayer::showOffer()
{
    const auto show
        = [this](std::string_view label, double number) { get<Widget>(label).setText(text::number(number)); };
    show("Label_current_gzm", cap);
    show("Label_added_gzm", cap);
    get<Widget>("Label_added_gzm_num").setText("+" + text::number(step));
    show("Label_buy_times", left());
    game_common::showPrice(get<TextLabel>("Label_zuanshi_cost"), price(1), cUserData::diamonds());
}

// Without it, the button for a single purchase stands in the middle.
void TeamAddGongZiMaoLayer::showFillUp(bool on)
{
    auto &once = get<Widget>("Button_Blue_Normal_0"), &all = get<Widget>("Button_Blue_Normal");
    all.setVisible(on);
    // Halfway between the two buttons, as the other one is now hidden.
    if (!on)
        once.setPosition((once.position() + all.position()) / 2);
}

// Of the next purchases together: each costs more than the one before.
double TeamAddGongZiMaoLayer::price(int times)
{
    double sum = 0;
    // After 3 purchases, the price of 2 more is the cost of the 4th plus that of the 5th; for 0
    // times it is 0.
    for (int n = 1; n <= times; ++n)
        sum += global_data::diamondBuyingCost(made() + n, global_data::diamond_buying_salary_cap_buying);
    return sum;
}

// Not a mere test: it also shows the user a tip when no purchase is left.
bool TeamAddGongZiMaoLayer::isSoldOut()
{
    if (left() <= 0)
        tips_layer::createFadeTips("可购买次数不足");
    return left() <= 0;
}

void TeamAddGongZiMaoLayer::buyOnce()
{
    if (isSoldOut())
        return;
    if (cUserData::diamonds() < price(1))
        mylib::showAlert(tooFewDiamonds);
    else
        buy(1);
}

void TeamAddGongZiMaoLayer::fillUp()
{
    if (needed <= cap || isSoldOut())
        return;
    // Times and price are worked out again once the user agrees, not carried over from the
    // question, so they fit the cap and the diamonds of that moment.
    price_question::ask([this] { return fillUpQuestion(); },
        [this] {
            if (cUserData::diamonds() < price(timesToFillUp()))
                tips_layer::createFadeTips(tooFewDiamonds);
            else
                buy(timesToFillUp());
        });
}

// Purchases needed to reach the goal, rounded up: from 100 to 130 in steps of 20 takes 1.5, so 2.
// It is zero or less once the cap is high enough.
double TeamAddGongZiMaoLayer::lacking() const
{
    return std::ceil((needed - lineup::salaryCap()) / step);
}

int TeamAddGongZiMaoLayer::timesToFillUp() const
{
    // If 5 are lacking and 3 are left, 3 are bought. The inner max keeps the upper limit from
    // falling below 0, and the clamp comes before the conversion to int.
    return int(std::clamp<double>(lacking(), 0, std::max(left(), 0)));
}

Value TeamAddGongZiMaoLayer::fillUpQuestion() const
{
    const int times = timesToFillUp();
    // Nothing to buy, so there is no question to put: the value is empty.
    if (times == 0)
        return {};
    // When the purchases left don't reach the goal, the text names both numbers, and the price
    // covers only those that can be made.
    return lacking() > left()
        ? text::format("[ff0000]次数不足[-],需要购买[fdc300]%d[-]次,\n本次仅能提升[fdc300]%d[-]次。\n"
                       "花费[fdc300]%d[-]钻石,\n是否确定购买?",
            {lacking(), left(), price(times)})
        : text::format(
            "需要购买[fdc300]%d[-]次,\n花费[fdc300]%d[-]钻石,\n是否确定购买?", {lacking(), price(times)});
}

// The reply tells the new cap. After it the user's whole record is asked for, which may fail.
void TeamAddGongZiMaoLayer::buy(int times)
{
    // After a failed request the popup stays open and the record unchanged.
    if (!Actions::PromoteSalaryCapReq(times))
        return;
    const Value told = SceneManager::getKeepData("PromoteSalaryCapRes")["user_info"];
    // A field that the reply leaves out keeps its old value.
    for (const std::string_view field : {"salary_cap", "promote_salary_cap_count"})
        if (told.has(field))
            kept::userInfo().set(field, told[field]);
    // Called after the record is updated, so that the owner already finds the new cap, and before
    // the popup that holds the callback is removed.
    raised();
    removeSelf();
}
