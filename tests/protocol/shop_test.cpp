// Shops, card draws and payments.
#include "core/json.h"
#include "protocol/support.h"

using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::IsSupersetOf;
using testing::Not;

namespace {

struct ShopTest : ServerTest {
    ShopTest() { logIn(); }
};

}

TEST_F(ShopTest, AfterAPurchaseTheBalancesAreAskedFor)
{
    SceneManager::sendMessage("shop.ShopInfoReq");
    // Throws away the request for the shop, so that `received` holds just the purchase and what
    // the client asks after it by itself.
    server.requests();
    EXPECT_TRUE(SceneManager::sendMessage("shop.BuyItemReq", {{"cell_id", 1}, {"shop_type", 0}}));
    const std::vector<GameServer::Request> received = server.requests();
    ASSERT_EQ(received.size(), 2u);
    // The second request asks for the balances, in this order of ids. The caller sent only the
    // purchase.
    EXPECT_EQ(json::write(received[1].fields), R"({"res_id_list":[3,10,17,18,1,2,5,9,14,15]})");
    EXPECT_THAT(alerts(), ElementsAre("购买成功"));
}

TEST_F(ShopTest, DrawsTellOneKindAndPushesAList)
{
    // A draw is told twice: first as card info with the one record, then under the name of the
    // reply.
    arrive("card.DrawCardRes", R"({"card_info": {"free_count": 1}})");
    arrive("notify.SyncCardInfoRes", R"({"card_info_vec": [{"draw_card_type": 3}]})");
    ASSERT_EQ(heard.size(), 3u);
    EXPECT_EQ(heard[0], R"(SyncCardInfoRes {"free_count":1})");
    EXPECT_TRUE(heard[1].starts_with("DrawCardRes {"));
    // The pushed message goes by the same event name but hands over a list, so a screen has to
    // cope with both forms.
    EXPECT_EQ(heard[2], R"(SyncCardInfoRes [{"draw_card_type":3}])");
}

TEST_F(ShopTest, WhoSendsAPaidOrderMayTellOfItsRefusalHimself)
{
    // What the hook returns decides about the alert: true shows it, false leaves the telling to
    // whoever sent the order.
    bool isTold = true;
    cNetwork::hooks().RechargeManager.hearRefusal = [&] { return isTold; };
    // Returns the number of alerts that the refusal opened. Reading them closes them, so each call
    // counts only its own.
    const auto refuse = [this](const char* request) {
        server.next({.fail = 1});
        EXPECT_FALSE(SceneManager::sendMessage(request));
        return alerts().size();
    };
    EXPECT_EQ(refuse("pay.OrderPaidReq"), 1u);
    isTold = false;
    EXPECT_EQ(refuse("pay.OrderPaidReq"), 0u);
    // The hook still says false here, yet the alert is shown, since it is heeded for the paid
    // order only.
    EXPECT_EQ(refuse("pay.CommodityBuyInfoReq"), 1u);
}

TEST_F(ShopTest, APaymentIsTakenUpAfterTheWait)
{
    std::vector<std::string> reported;
    cNetwork::hooks().RechargeManager.onPaySuccess
        = [&](const Value& order, double amount, const std::string& currency, const std::string&) {
              // The amount is reported as a hundred times the price: a price of 6 gives 600.
              reported.push_back(order.text() + " " + std::to_string(int(amount)) + currency);
          };
    const std::string paid = server.frame(
        "notify.PayResultNotify", {{"commodity_buy_result", 0}, {"order_id", "7"}, {"price", 6}});

    // The notification comes in ahead of the awaited answer, in the middle of a request. It must
    // not be acted upon there, as it leads to an alert and further requests; so nothing is shown
    // until time passes.
    server.next({.before = paid});
    EXPECT_TRUE(SceneManager::sendMessage("sign.SignInfoReq"));
    EXPECT_THAT(alerts(), IsEmpty());
    // Forgets the sign-in request, which leaves the four that follow the payment for the
    // comparison below.
    asked();
    pass(0.1);
    EXPECT_THAT(alerts(), ElementsAre("充值成功"));
    EXPECT_THAT(reported, ElementsAre("7 600CNY"));
    EXPECT_THAT(asked(),
        ElementsAre("user.UserResValueReq", "user.UserInfoReq", "pay.CommodityBuyInfoReq",
            "server_time.ServerTimeReq"));
    EXPECT_THAT(heard, IsSupersetOf({"purchasesChanged null", "new_vip_event 0"}));

    // Without the user's record the shop isn't refreshed, but all screens hear of the payment.
    heard.clear();
    arrive("notify.PayResultNotify", R"({"commodity_buy_result": 0})");
    // The first of the requests after the payment is answered, and the second, which fetches the
    // user's record, is refused.
    server.next({});
    server.next({.fail = 1});
    pass(0.1);
    EXPECT_THAT(heard, Not(Contains("purchasesChanged null")));
    EXPECT_THAT(heard, Contains("new_vip_event 0"));
    // Closes the success alert of this payment, which would otherwise be counted with the refusals
    // below.
    alerts();

    // Both a code other than 0 and a missing code are refusals; a payment counts only if the
    // server has sent a 0.
    for (const char* refusal : {R"({"commodity_buy_result": 3})", "{}"}) {
        arrive("notify.PayResultNotify", refusal);
        pass(0.1);
        EXPECT_THAT(alerts(), ElementsAre("服务器处理数据失败")) << refusal;
    }
}
