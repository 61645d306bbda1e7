// Shops, card draws, and what is paid for with money.
#include "foundation/screens/mylib.h"
#include "foundation/user/kept.h"
#include "protocol/actions/shops.h"
#include "protocol/actions/user.h"
#include "protocol/dispatcher.h"
#include "protocol/hooks.h"

namespace dispatcher {

namespace {

// The price in the reply is multiplied by this on its way to RechargeManager: a price of 6 is
// passed on as 600.
constexpr int fenPerYuan = 100;

void tellBought(const Reply&)
{
    mylib::showAlert("购买成功");
}

// Whole players come in a list of their own.
void receiveDrawn(const Reply& reply)
{
    // Of role_card_vec it matters here just whether it is empty; its entries are not read. The
    // items go through rewardList, the players are represented by the flag.
    kept::receive(
        rewardList(reply["item_template_vec"], Amounts::positive, asItems), !reply["role_card_vec"].empty());
}

// The channel's order was kept until the server had heard of it.
void confirmOrder(const Reply& reply)
{
    cNetwork::hooks().RechargeManager.hearAcknowledgement(reply["order_id"].text());
}

// A result other than 0 ends in an alert, and neither RechargeManager nor the screens hear of it.
// After a success the data that a purchase changes is asked anew, since this message doesn't carry
// it.
void takePayment(const Reply& reply)
{
    const Value result = reply["commodity_buy_result"];
    if (result != Value(0)) {
        mylib::showAlert("服务器处理数据失败");
        return;
    }
    mylib::showAlert("充值成功");
    cNetwork::hooks().RechargeManager.onPaySuccess(
        reply["order_id"], reply["price"].number() * fenPerYuan, "CNY", "AppStore");
    Actions::currencyReq(Value::list());
    // The && chain sends these one after another and stops at the first that fails, so
    // "purchasesChanged" goes out when all three have succeeded. The "new_vip_event" below doesn't
    // depend on them.
    if (Actions::UserInfoReq() && Actions::CommodityBuyInfoReq() && Actions::ServerTimeReq())
        SceneManager::notifyUpdateUI("purchasesChanged");
    SceneManager::notifyUpdateUI("new_vip_event", result);
}

}

// Two messages can share a short name, as shop.BuyItemRes and diamond_shop.BuyItemRes do, so check
// for that before keeping one under shortName. A limited draw is kept under the name of
// limitcard.CardInfoRes and thus takes the place of what that reply left.
Branches shopBranches()
{
    return {
        {"shop.ShopInfoRes", {keep()}},
        {"shop.RefreshListRes", {keep(), shopBalances()}},
        {"shop.BuyItemRes", {tellBought, shopBalances()}},
        {"vip_shop.VipShopInfoRes", {keep(shortName, "data_list")}},
        {"vip_shop.TakeShopItemRes", {keep(shortName, "res_value_list"), receive("res_value_list")}},
        {"diamond_shop.DiamondShopInfoRes", {keep()}},
        {"diamond_shop.BuyItemRes", {keep(fullName, "res_value_list"), receive("res_value_list")}},
        {"exchange.ExchangeCodeActiveRes", {keep(shortName, "res_value_list"), receive("res_value_list")}},

        // The screen takes a list when the server tells of it unasked, and one kind after a draw.
        {"card.CardInfoRes",
            {scene(scene_mode::scout, "card_info_vec"), event("SyncCardInfoRes", "card_info_vec")}},
        {"card.DrawCardRes",
            {receiveDrawn, receive("operation_item_vec", asItems), event("SyncCardInfoRes", "card_info"),
                event(shortName)}},
        {"notify.SyncCardInfoRes", {event("SyncCardInfoRes", "card_info_vec")}},
        {"limitcard.CardInfoRes", {keep(fullName)}},
        {"limitcard.DrawCardRes", {keep("limitcard.CardInfoRes"), receiveDrawn}},

        {"pay.CommodityBuyInfoRes", {keep(shortName, "data_list")}},
        {"pay.PayBackNotify", {keep("PayBackRes")}},
        {"pay.ReceivePayBackRes", {keep()}},
        {"pay.OrderPaidRes", {confirmOrder}},
        {"notify.PayResultNotify", {later(takePayment)}},
    };
}

}
