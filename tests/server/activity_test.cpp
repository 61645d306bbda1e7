// The events that have rules of their own, where no screen shows them.
#include "server/support.h"

namespace {

struct ActivityRulesTest : WorldTest {
    Value cards() { return ask("activity.LotteryCardInfoReq")["lottery_info"]["lottery_card_vec"]; }
};

}

TEST_F(ActivityRulesTest, LottoCardsHideTheirPrizesUntilTheyAreTurned)
{
    user().info().set("vip_level", 0);
    const Value turnThird{{"index", 2}};
    EXPECT_EQ(cards().size(), 6u);
    EXPECT_EQ(refusal("activity.LotteryFlopReq", turnThird), int(Refusal::badRequest)) << "not shuffled yet";
    const Value hidden = ask("activity.LotteryShuffleReq")["lottery_info"]["lottery_card_vec"];
    EXPECT_FALSE(hidden.at(3).has("key"));
    EXPECT_EQ(refusal("activity.LotteryShuffleReq"), int(Refusal::badRequest));

    const Value prize = ask("activity.LotteryFlopReq", turnThird)["item_info"];
    EXPECT_EQ(cards().at(3)["key"], prize["item_template_id"]);
    EXPECT_EQ(refusal("activity.LotteryFlopReq", turnThird), int(Refusal::badRequest)) << "turned already";
    for (const int index : {-1, 6})
        EXPECT_EQ(refusal("activity.LotteryFlopReq", {{"index", index}}), int(Refusal::badRequest));
    user().pay(id::diamonds, user().count(id::diamonds));
    EXPECT_EQ(refusal("activity.LotteryFlopReq", {{"index", 0}}), int(Refusal::notEnoughDiamonds));

    world.clock.advance(86'400);
    EXPECT_EQ(cards().at(3)["status"], Value(0)) << "each day begins with new cards";
}

TEST_F(ActivityRulesTest, ActivityIsCountedByTheDay)
{
    const Value box{{"activity_id", 20011}, {"item_id", 1001}};
    EXPECT_EQ(refusal("activity.TakeOptActivityRewardReq", box), int(Refusal::notEnoughActivity));
    user().today().set("deeds", {{"23", 9}, {"31", 1}});
    EXPECT_EQ(ask("user.UserInfoReq")["user_info"]["active_point"], Value(30));
    ask("activity.TakeOptActivityRewardReq", box);
    EXPECT_EQ(refusal("activity.TakeOptActivityRewardReq", box), int(Refusal::rewardIsTaken));
    world.clock.advance(86'400);
    EXPECT_EQ(refusal("activity.TakeOptActivityRewardReq", box), int(Refusal::notEnoughActivity));
}

TEST_F(ActivityRulesTest, TheSponsorIsContactedOnceADay)
{
    EXPECT_EQ(ask("activity.ContactSponsorReq")["times"], Value(1));
    EXPECT_EQ(refusal("activity.ContactSponsorReq"), int(Refusal::rewardIsTaken));
    world.clock.advance(86'400);
    EXPECT_EQ(ask("activity.ContactSponsorReq")["times"], Value(2));
    world.clock.advance(86'400);
    EXPECT_EQ(refusal("activity.ContactSponsorReq"), int(Refusal::rewardIsTaken));
}

TEST_F(ActivityRulesTest, RingsAndRuneStonesAreGivenOnce)
{
    const Value forge{{"activity_id", 21001}, {"item_id", 1}}, stone{{"type", 1}, {"round", 1}, {"id", 1}};
    user().pay(406026, user().count(406026));
    EXPECT_EQ(refusal("activity.TakeOptActivityRewardReq", forge), int(Refusal::notEnoughEventItems));
    user().give(406026, 5);
    ask("activity.TakeOptActivityRewardReq", forge);
    EXPECT_EQ(refusal("activity.TakeOptActivityRewardReq", forge), int(Refusal::noExchangesLeft));

    EXPECT_EQ(refusal("activity.GetTotalPayRewardReq", stone), int(Refusal::taskIsNotDone));
    user()["activity"].set("paid_diamonds", 60);
    EXPECT_EQ(ask("activity.GetTotalPayRewardReq", stone)["data_list"].at(1)["res_id"], Value(406026));
    EXPECT_EQ(refusal("activity.GetTotalPayRewardReq", stone), int(Refusal::rewardIsTaken));
    const Value presents = ask("activity.TotalPayRewardInfoReq")["acmlated_pay_info"];
    EXPECT_FALSE(presents.at(1)) << "those are another event's, which isn't on";
}
