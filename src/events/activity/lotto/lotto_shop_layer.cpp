/*
 * Sells items for lotto slips, with the offers and the state of the game taken from the kept
 * LotteryCardInfoRes. An exchange writes the new number of slips and the exchange counts into that
 * state, then refreshes the labels here and calls back, so that whoever opened the shop can do the
 * same.
 */
#include "events/activity/lotto/lotto_shop_layer.h"

#include <algorithm>
#include <utility>

#include "core/text.h"
#include "engine/layouts/layout.h"
#include "engine/widgets/scroll_view.h"
#include "events/claims.h"
#include "foundation/popups/get_gift_layer.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/screens/controls.h"
#include "foundation/screens/mylib.h"
#include "foundation/user/lists.h"
#include "protocol/actions/events.h"

namespace {

constexpr int slip = 20;
constexpr double gap = 8;

Value info()
{
    return SceneManager::getKeepData("activity.LotteryCardInfoRes");
}

}

LottoShopLayer::LottoShopLayer(std::function<void()> whenChanged)
    : BasicLayer("Activitie_LeTou.json")
    , slips(get<Widget>("Label_02"))
    , game(info()["lottery_info"])
    , changed(std::move(whenChanged))
{
    get<Widget>("Button_close").onTap([this] { removeSelf(); });
    claims::showReward(get<Widget>("Equipment1_bg"), slip);
    showSlips();
    auto& list = get<ScrollView>("ScrollView");
    for (const Value& offer : info()["shop_item_vec"]) {
        const auto cell = layouts::get("Activitie_LeTou_ScrollView.json");
        auto& icon = cell->get<Widget>("Equipment1_bg");
        claims::showReward(icon, offer["item_id"]);
        icon.get<Widget>("Account").setText(text::format("x%d", {offer["num"]}));
        cell->get<Widget>("Label_02").setText(offer["total_price"].text());
        // The offer is captured by value, the cell by reference: a shared pointer in the handler
        // of its own button would keep the cell alive for good.
        cell->get<Widget>("Button_01").onTap([this, &shown = *cell, offer] { exchange(shown, offer); });
        showLeft(*cell, offer);
        list.add(cell);
    }
    list.lineUp(gap, 2);
}

int LottoShopLayer::timesLeft(const Value& offer) const
{
    // The counts are kept by offer id. Of 5 times allowed, 2 taken leave 3; should more be taken
    // than allowed, the result is 0.
    const Value taken = Global_Config::getTableCell(game["lottery_exchange_vec"], "key", offer["id"]);
    return std::max(offer["times"].integer() - taken["value"].integer(), 0);
}

void LottoShopLayer::showSlips()
{
    slips.setText(std::to_string(game["lottery_num"].integer()));
}

void LottoShopLayer::showLeft(const Widget& cell, const Value& offer)
{
    cell.get<Widget>("Label_02_2").setText(std::to_string(timesLeft(offer)));
    setAvailable(cell.get<Widget>("Button_01"), timesLeft(offer) > 0);
}

void LottoShopLayer::exchange(const Widget& cell, const Value& offer)
{
    const double held = game["lottery_num"].number(), price = offer["total_price"].number();
    // Exactly enough slips will do. A user who is short of them gets the message without a request
    // being sent.
    if (price > held)
        return mylib::showAlert("乐透签不足");
    if (!Actions::LotteryExchangeReq(offer["id"]))
        return;
    const Value reply = SceneManager::getKeepData("activity.LotteryExchangeRes"), now = reply["lottery_info"];
    if (!now || reply["items"].empty())
        return;
    game.set("lottery_exchange_vec", now["lottery_exchange_vec"]);
    // With 12 slips held and a price of 5, number() is given 7 to fall back on, reckoned from what
    // was held before the request.
    game.set("lottery_num", now["lottery_num"].number(held - price));
    // This and the next two calls read the state just written, so they must come after both set()
    // calls.
    showSlips();
    showLeft(cell, offer);
    changed();
    stage::runningScene()->add(get_gift_layer::create({{"items", reply["items"]}}), heights::window);
}
