// What the server gives for money, and for what it doesn't.
#include "core/codecs.h"
#include "core/text.h"
#include "server/payments.h"
#include "server/support.h"

namespace {

struct PayTest : WorldTest {
    static constexpr int days30 = 30 * 86'400;

    Value service(std::string_view path, const Value& parameters)
    {
        return server::payments::answer(world, path, parameters);
    }

    // The order's number, or "".
    std::string order(const std::string& package, const std::string& channel = "velmor")
    {
        const std::string user = codecs::toBase64(text::number(field("user_id")));
        return service("/pay/order",
            {{"payment", channel + "_" + package}, {"user", user}, {"channel", channel}})["order_id"]
            .text();
    }

    Value claim(const std::string& id)
    {
        const std::string paid = id + "|1101|1|7|" + server::payments::key(world);
        return {{"order_id", id}, {"commodity_id", "1101"}, {"user_id", "1"}, {"time", "7"},
            {"sign", codecs::md5(paid)}};
    }

    int bought(int package)
    {
        return server::find(ask("pay.CommodityBuyInfoReq")["data_list"], "key", package)["value"].integer();
    }
};

}

TEST_F(PayTest, APaidOrderIsGivenOnceToWhomItBelongs)
{
    const int diamonds = user().count(id::diamonds);
    const std::string id = order("006");
    EXPECT_EQ(refusal("pay.OrderPaidReq", claim(id)), int(Refusal::orderIsPending));
    const Value paid = service("/pay/charge", {{"order", id}});
    EXPECT_EQ(paid["payment"], Value("velmor_006"));
    EXPECT_EQ(user().count(id::diamonds), diamonds) << "the game has to tell of it";

    Value forged = claim(id);
    forged.set("order_id", order("648"));
    EXPECT_EQ(refusal("pay.OrderPaidReq", forged), int(Refusal::badRequest));
    EXPECT_EQ(refusal("pay.OrderPaidReq", claim("7")), int(Refusal::noSuchOrder));
    pushed();
    account = "2"; // plays on the same phone now
    for (int n = 0; n < 3; ++n)
        EXPECT_EQ(ask("pay.OrderPaidReq", claim(id))["order_id"], Value(id));
    account = "1";
    EXPECT_EQ(user().count(id::diamonds), diamonds + 120);
    EXPECT_EQ(bought(1101), 1);
    EXPECT_THAT(pushed(),
        testing::ElementsAre(testing::StartsWith("1 notify.PayResultNotify"),
            testing::HasSubstr(R"("activity_reward_flag":true)")));
}

TEST_F(PayTest, OtherChannelsTellTheServerThemselves)
{
    user().info().set("vip_exp", 0);
    user().info().set("vip_level", 0);
    const int diamonds = user().count(id::diamonds);
    for (const int more : {2 * 680, 680 + 30}) {
        const int before = user().count(id::diamonds);
        const std::string id = order("068", "appstore");
        service("/pay/charge", {{"order", id}});
        service("/pay/charge", {{"order", id}});
        EXPECT_EQ(user().count(id::diamonds), before + more);
    }
    EXPECT_GT(user().count(id::diamonds), diamonds);
    EXPECT_EQ(field("vip_exp"), 1360);
    EXPECT_EQ(field("vip_level"), 5);
    EXPECT_EQ(field("pay_info"), 1360);
    EXPECT_EQ(user()["activity"]["paid_yuan"], Value(136));
    EXPECT_EQ(user().today()["paid"], Value(1360));
    EXPECT_EQ(order("068", "nobody"), "");
}

TEST_F(PayTest, AMonthlyCardThatStillRunsIsProlonged)
{
    for (const int months : {1, 2}) {
        service("/pay/charge", {{"order", order("025", "plon")}});
        EXPECT_EQ(field("vip_valid_end"), double(world.clock.now()) + months * days30);
    }
    EXPECT_EQ(refusal("task.GetDailyTaskRewardReq", {{"task_id", 1002}}), 0) << "diamonds, every day";
    world.clock.advance(2 * days30);
    EXPECT_NE(refusal("task.GetDailyTaskRewardReq", {{"task_id", 1002}}), 0);
}

TEST_F(PayTest, WhatWasPaidBeforeTheOpeningComesBackOnce)
{
    EXPECT_EQ(refusal("pay.ReceivePayBackReq"), int(Refusal::rewardIsTaken));
    user()["pay"].set(
        "pay_back", {{"pay_money", 30}, {"vip_level", 2}, {"pay_back_diamond", 1500}, {"vip_exp", 300}});
    ask("login.LoginGameReq");
    EXPECT_THAT(pushed(), testing::ElementsAre(testing::HasSubstr("pay.PayBackNotify")));
    const int diamonds = user().count(id::diamonds);
    const double experience = field("vip_exp");
    EXPECT_TRUE(ask("pay.ReceivePayBackReq")["user_info"]);
    EXPECT_EQ(user().count(id::diamonds), diamonds + 1500);
    EXPECT_EQ(field("vip_exp"), experience + 300);
    EXPECT_EQ(refusal("pay.ReceivePayBackReq"), int(Refusal::rewardIsTaken));
}
