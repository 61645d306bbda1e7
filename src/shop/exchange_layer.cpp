/*
 * Sells gold and action points for diamonds. showExchange opens a dialog for gold or goes straight
 * to a price question for action points, and marks the running scene so that no second popup opens
 * meanwhile. An answer to a question or the closing of the dialog removes the mark. After a yes,
 * the purchases left and the gems are checked, and then the request goes out. How many purchases
 * were made is read from the kept user record, which the reply updates, so no count of its own has
 * to be corrected here.
 */
#include "shop/exchange_layer.h"

#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "core/text.h"
#include "engine/stage/stage.h"
#include "engine/widgets/text_label.h"
#include "foundation/data/global_data.h"
#include "foundation/data/gold_exchange.h"
#include "foundation/effects/effects.h"
#include "foundation/scenes/price_question.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/screens/alert_layer.h"
#include "foundation/screens/basic_layer.h"
#include "foundation/screens/game_common.h"
#include "foundation/screens/heights.h"
#include "foundation/screens/mylib.h"
#include "foundation/tips/tips_layer.h"
#include "foundation/user/game_texts.h"
#include "foundation/user/kept.h"
#include "foundation/user/user_data.h"
#include "protocol/actions/user.h"

namespace {

using game_common::allowedToday;
using Global_Config::gameText;

constexpr std::string_view isOpening = "isExchangeLayerOpening"; // a value of the scene

// The scene is free for the next popup as soon as he has answered, whatever the answer. `buy` is for the
// screen that asks: when that has gone, nothing is bought.
void ask(const price_question::Terms& question, const std::function<void()>& buy)
{
    // Holds the scene in which the question was asked, not the one running when the answer comes.
    // It is held weakly, so that an open question doesn't keep a scene alive that has ended.
    const auto answered = [scene = std::weak_ptr(stage::runningScene())] {
        if (const auto open = scene.lock())
            open->values().set(isOpening, false);
    };
    // The mark is removed before the purchase starts, so it doesn't depend on how that ends.
    const auto pay = [answered, buy] {
        answered();
        buy();
    };
    price_question::ask(question, pay, answered);
}

// --- gold

class GoldDialog : public BasicLayer {
public:
    GoldDialog();

private:
    int made() const { return kept::userInfo()["buy_coin_count"].integer(); }
    int left() const { return allowed - made(); }
    double price(int times) const; // of the next purchases together

    void showOffer();
    void close();
    void buyAll();
    void offer(bool all);
    // Worked out at the moment of the call: if a purchase is made or the day changes, "all" means
    // another number.
    int timesOf(bool all) const { return all ? left() : 1; }
    void buy(bool all);
    void showGained(double gained) const;

    // This and the gold per purchase are read once, when the dialog is made, while made() is read
    // anew at each call.
    const int allowed = allowedToday("gold_buy");
    const double each = gold_exchange::goldEach(kept::userLevel());
    std::shared_ptr<Node> timesLeft;
    int shown = 0; // purchases
};

GoldDialog::GoldDialog()
    : BasicLayer("Recharge.json")
{
    // The label from the layout stays hidden and serves showOffer as the pattern and the place for
    // the coloured text.
    get<Widget>("Panel_Text/Label_Text").setVisible(false);
    get<Widget>("Panel_Diamond_To_Gold/Label_Gold_Buy").setText(text::number(each));
    get<Widget>("Button_Close").onTap([this] { close(); });
    get<Widget>("Panel_Button/Button_Buy").onTap([this] { offer(false); });
    get<Widget>("Panel_Button/Button_Continuous_Buy").onTap([this] { buyAll(); });
    showOffer();
    everyFrame([this] {
        if (made() != shown) // another day has begun
            showOffer();
    });
}

// The cost depends on which purchase of the day it is, so they are added up singly. With 2 made
// and 3 wanted, it is the sum for the 3rd, 4th and 5th.
double GoldDialog::price(int times) const
{
    double sum = 0;
    for (int n = 1; n <= times; ++n)
        sum += global_data::diamondBuyingCost(made() + n, global_data::diamond_buying_gold_buying);
    return sum;
}

void GoldDialog::showOffer()
{
    shown = made();
    const auto& pattern = get<TextLabel>("Panel_Text/Label_Text");
    if (timesLeft)
        timesLeft->removeSelf();
    // The former text has to be taken off first, or the two would lie on top of each other.
    timesLeft = cAlertLayer::richLable(pattern, gameText("EXCHANGE_GOLD", {left(), allowed})).node;
    pattern.parent()->add(timesLeft);
    get<Widget>("Panel_Diamond_To_Gold/Label_Diamond_Pay").setText(text::number(price(1)));
}

// Without clearing the mark, showExchange would return at once for as long as this scene runs.
void GoldDialog::close()
{
    stage::runningScene()->values().set(isOpening, false);
    removeSelf();
}

void GoldDialog::buyAll()
{
    if (game_common::checkpurchaseTimes(left()))
        offer(true);
}

void GoldDialog::offer(bool all)
{
    // The terms are worked out when the question wants them, so they follow the current count. No
    // terms are given once the dialog has gone or nothing is left; self is tested before any
    // member is touched. For 3 purchases of 1000 each, the text names their joint price and 3000
    // gold.
    const auto question = [this, self = weak_from_this(), all]() -> Value {
        if (self.expired() || timesOf(all) <= 0)
            return {};
        return gameText("EXCHANGE_GOLD_ALL", {price(timesOf(all)), each * timesOf(all)});
    };
    ask(question, [this, all] { buy(all); });
}

void GoldDialog::buy(bool all)
{
    // Checked after the answer, too, because the count and the gems may have changed while the
    // question stood open.
    if (!game_common::checkpurchaseTimes(left()) || !game_common::checkGemSufficence(price(timesOf(all))))
        return;
    // Has to be read before the request, whose reply overwrites the gold. The difference is what
    // the user gained.
    const double before = cUserData::user().gold;
    if (!Actions::BuyUserAttrReq("kBuyCoin", all ? Value(true) : Value()))
        return;
    showOffer();
    showGained(cUserData::user().gold - before);
}

// Several purchases at once count as luck, too.
void GoldDialog::showGained(double gained) const
{
    tips_layer::createFadeTips(text::format("您获得了 %d 金币", {gained}), mylib::greenColor);
    // With 1000 gold per purchase, a gain of 3500 gives 3 - 1 = 2 and plays the effect; a plain
    // single purchase gives 0 and plays none.
    const int multiple = int(gained / each) - 1;
    if (multiple <= 0)
        return;
    cFX::playAlone(*stage::runningScene(), cFX::createGoldCritEffect(multiple), {}, heights::dialog + 1);
}

// --- action points

int actionPointsBought()
{
    return kept::userInfo()["buy_action_point_count"].integer();
}

int actionPointsLeft()
{
    return allowedToday("move_get") - actionPointsBought();
}

double actionPointsPrice()
{
    return global_data::diamondBuyingCost(actionPointsBought() + 1, global_data::diamond_buying_move_buying);
}

// The checks run from left to right, and the request is sent if both pass. The alert appears after
// the request has succeeded.
void buyActionPoints()
{
    if (game_common::checkpurchaseTimes(actionPointsLeft())
        && game_common::checkGemSufficence(actionPointsPrice()) && Actions::BuyUserAttrReq("kBuyActionPoint"))
        mylib::showAlert("购买成功");
}

}

namespace exchangeLayer {

void showExchange(int kind)
{
    const auto scene = stage::runningScene();
    if (scene->values()[isOpening])
        return;
    if (kind == gold)
        SceneManager::openLayer([] { return std::make_shared<GoldDialog>(); }, heights::dialog);
    else if (kind == actionPoints)
        purchaseAP();
    else
        return;
    // An unknown kind has returned above without setting the mark, since no popup would be there
    // to remove it.
    scene->values().set(isOpening, true);
}

void purchaseAP()
{
    // Asks even if no purchase is left today; buyActionPoints checks that after the answer.
    const auto question = [] {
        return gameText("EXCHANGE_AP",
            {actionPointsPrice(), global_data::diamond["action_cost"]["movement"], actionPointsLeft(),
                allowedToday("move_get")});
    };
    ask(question, buyActionPoints);
}

}
