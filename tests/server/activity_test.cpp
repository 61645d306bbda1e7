// The events that have rules of their own, where no screen shows them.
#include "foundation/data/event_ids.h"
#include "server/calendar.h"
#include "server/events.h"
#include "server/support.h"

using testing::Contains;
using testing::HasSubstr;

namespace {

// Tests act as a user of the fixture's world: ask() gives the reply of a request that should
// succeed, refusal() the number of its error, or 0 if it went through. State is prepared by
// writing into the user's records directly, and time passes only when a test moves the clock.
struct ActivityRulesTest : WorldTest {
    void sleep(int days)
    {
        // Moving the clock alone changes only what requests work out for themselves. letHappen()
        // then lets the world catch up, once for the whole stretch, however many days it has.
        world.clock.advance(days * std::int64_t(86'400));
        server::letHappen(world);
    }
    Value cards() { return ask("activity.LotteryCardInfoReq")["lottery_info"]["lottery_card_vec"]; }
};

}

TEST_F(ActivityRulesTest, LottoCardsHideTheirPrizesUntilTheyAreTurned)
{
    user().info().set("vip_level", 0);
    // The request counts cards from 0 and lists count from 1, so index 2 is the card at(3) below.
    const Value turnThird{{"index", 2}};
    EXPECT_EQ(cards().size(), 6u);
    EXPECT_EQ(refusal("activity.LotteryFlopReq", turnThird), int(Refusal::badRequest)) << "not shuffled yet";
    const Value hidden = ask("activity.LotteryShuffleReq")["lottery_info"]["lottery_card_vec"];
    // A shuffled card must not carry its prize in the reply, or the client would know it before
    // turning.
    EXPECT_FALSE(hidden.at(3).has("key"));
    EXPECT_EQ(refusal("activity.LotteryShuffleReq"), int(Refusal::badRequest));

    const Value prize = ask("activity.LotteryFlopReq", turnThird)["item_info"];
    EXPECT_EQ(cards().at(3)["key"], prize["item_template_id"]);
    EXPECT_EQ(refusal("activity.LotteryFlopReq", turnThird), int(Refusal::badRequest)) << "turned already";
    // Six cards have the indexes 0 to 5, so these are the nearest ones outside on either side.
    for (const int index : {-1, 6})
        EXPECT_EQ(refusal("activity.LotteryFlopReq", {{"index", index}}), int(Refusal::badRequest));
    // Takes all the diamonds that are left. Card 0 is still unturned, so the price is the only
    // thing that can stop the next request.
    user().pay(id::diamonds, user().count(id::diamonds));
    EXPECT_EQ(refusal("activity.LotteryFlopReq", {{"index", 0}}), int(Refusal::notEnoughDiamonds));

    world.clock.advance(86'400);
    EXPECT_EQ(cards().at(3)["status"], Value(0)) << "each day begins with new cards";
}

TEST_F(ActivityRulesTest, TheLottosShopHasEverythingAgainWhenTheEventRunsAgain)
{
    const Value jersey{{"id", 9}}; // one each time
    user().give(id::lottoSlips, 2000);
    EXPECT_EQ(refusal("activity.LotteryExchangeReq", jersey), 0);
    // A day later it is still the same run of the event, so the jersey stays used up. The limit is
    // for the run and not for the day.
    sleep(1);
    EXPECT_EQ(refusal("activity.LotteryExchangeReq", jersey), int(Refusal::noExchangesLeft));
    sleep(30);
    EXPECT_TRUE(ask("activity.LotteryCardInfoReq")["lottery_info"]["lottery_exchange_vec"].empty());
    EXPECT_EQ(refusal("activity.LotteryExchangeReq", jersey), 0);
    world["item"].set("jersey_codes", Value::list());
    // This run's one exchange has just been used as well, so noSuchGoods shows that the stock is
    // looked at before the user's own limit.
    EXPECT_EQ(refusal("activity.LotteryExchangeReq", jersey), int(Refusal::noSuchGoods)) << "none are left";
}

TEST_F(ActivityRulesTest, ActivityIsCountedByTheDay)
{
    const Value box{{"activity_id", 20011}, {"item_id", 1001}};
    EXPECT_EQ(refusal("activity.TakeOptActivityRewardReq", box), int(Refusal::notEnoughActivity));
    // The deeds are written into today's record, and these two kinds add up to 30 points, which is
    // enough for the box.
    user().today().set("deeds", {{"23", 9}, {"31", 1}});
    EXPECT_EQ(ask("user.UserInfoReq")["user_info"]["active_point"], Value(30));
    ask("activity.TakeOptActivityRewardReq", box);
    EXPECT_EQ(refusal("activity.TakeOptActivityRewardReq", box), int(Refusal::rewardIsTaken));
    world.clock.advance(86'400);
    // Yesterday's deeds and the mark on the box are both gone. Were the mark kept, the answer
    // could be rewardIsTaken instead.
    EXPECT_EQ(refusal("activity.TakeOptActivityRewardReq", box), int(Refusal::notEnoughActivity));
}

TEST_F(ActivityRulesTest, TheSponsorIsContactedOnceADay)
{
    EXPECT_EQ(ask("activity.ContactSponsorReq")["times"], Value(1));
    EXPECT_EQ(refusal("activity.ContactSponsorReq"), int(Refusal::rewardIsTaken));
    world.clock.advance(86'400);
    // The times add up over the days while the limit is for one day. After two contacts the event
    // is over, so the third day gets a different refusal from a second try on the same day.
    EXPECT_EQ(ask("activity.ContactSponsorReq")["times"], Value(2));
    EXPECT_EQ(refusal("activity.ContactSponsorReq"), int(Refusal::rewardIsTaken));
    world.clock.advance(86'400);
    EXPECT_EQ(refusal("activity.ContactSponsorReq"), int(Refusal::eventIsOver));
}

TEST_F(ActivityRulesTest, RingsAndRuneStonesAreGivenOnce)
{
    const Value forge{{"activity_id", 21001}, {"item_id", 1}}, stone{{"type", 1}, {"round", 1}, {"id", 1}};
    // Starts from none of the item, whatever a new user owns, so that the first refusal is certain
    // and the five given next are what makes the forging possible.
    user().pay(406026, user().count(406026));
    EXPECT_EQ(refusal("activity.TakeOptActivityRewardReq", forge), int(Refusal::notEnoughEventItems));
    user().give(406026, 5);
    ask("activity.TakeOptActivityRewardReq", forge);
    EXPECT_EQ(refusal("activity.TakeOptActivityRewardReq", forge), int(Refusal::noExchangesLeft));

    EXPECT_EQ(refusal("activity.GetTotalPayRewardReq", stone), int(Refusal::taskIsNotDone));
    user()["activity"].set("paid_diamonds", 60);
    // The first thing the stone's reward brings is the item that the forging above uses up.
    EXPECT_EQ(ask("activity.GetTotalPayRewardReq", stone)["data_list"].at(1)["res_id"], Value(406026));
    EXPECT_EQ(refusal("activity.GetTotalPayRewardReq", stone), int(Refusal::rewardIsTaken));
    const Value presents = ask("activity.TotalPayRewardInfoReq")["acmlated_pay_info"];
    EXPECT_FALSE(presents.at(1)) << "those are another event's, which isn't on";
}

TEST_F(ActivityRulesTest, OrdinaryEventsFollowEachOther)
{
    const Value forge{{"activity_id", event_ids::ring}, {"item_id", 1}}, stone{{"type", 1}, {"id", 1}};
    const auto date = [this](std::string_view column) {
        const Value dated = server::datedEvents(world)[event_ids::ring];
        // Event times are seconds, and the day they fall on depends on the time zone. The server's
        // own zone is used, so the result is the same wherever the tests run.
        const clocks::Date day = clocks::date(std::int64_t(dated[column].number()), server::Clock::zone);
        return std::pair(day.month, day.day);
    };
    const auto takeStone = [&](int round) {
        // const keeps the Value from being replaced, not its contents from being changed. The
        // round set here stays in the request until the next call.
        stone.set("round", round);
        return refusal("activity.GetTotalPayRewardReq", stone);
    };
    for (const int item : {id::luckStone, id::ringBlank, id::ringInscription})
        user().give(item, 100);
    ask("activity.TotalPayRewardInfoReq", {{"type", 1}});
    user()["activity"].set("paid_diamonds", 60);
    EXPECT_EQ(takeStone(1), 0);
    ask("activity.TakeOptActivityRewardReq", forge);
    EXPECT_EQ(date("start"), std::pair(6, 1));
    EXPECT_EQ(date("end"), std::pair(6, 28));
    EXPECT_EQ(date("display_end"), std::pair(6, 30));

    sleep(20);
    // Twenty days later June's run still counts, as the one forging is still used up.
    EXPECT_EQ(refusal("activity.TakeOptActivityRewardReq", forge), int(Refusal::noExchangesLeft));
    // The second reward is earned now but deliberately not taken, so that it is left over when the
    // next run begins.
    user()["activity"].set("paid_diamonds", 300); // for which there is a second stone
    sleep(1);
    // Lists count from 1, so the element at size() is the last one, here the newest mail. It
    // brings the reward that wasn't fetched in time.
    const Value mails = user().list("mail", "mail_list"), left = mails.at(mails.size());
    EXPECT_EQ(left["mail_title"], Value("10013|冠军指环"));
    EXPECT_EQ(left["attach_list"], Value::list({{{"item_id", id::luckStone}, {"item_num", 1}}}));
    EXPECT_EQ(date("start"), std::pair(7, 1));
    // The limit on forging begins again with the new run.
    ask("activity.TakeOptActivityRewardReq", forge);
    // Round 1 has passed for good, while round 2 is open but starts without the 300 diamonds that
    // were paid during round 1.
    EXPECT_EQ(takeStone(1), int(Refusal::eventIsOver));
    EXPECT_EQ(takeStone(2), int(Refusal::taskIsNotDone)) << "that was paid for the last ones";
    sleep(400);
    // Many runs have gone by in a single step, and both events must still have arrived at one that
    // is on.
    EXPECT_TRUE(server::isOn(user(), event_ids::ring) && server::isOn(user(), event_ids::meals));
}

TEST_F(ActivityRulesTest, TheTownsRedDotGoesOutWithTheLastPack)
{
    user().info().set("vip_level", 15);
    // This is the user's own list and not a copy, so the changes below decide what the server
    // takes for sold.
    const Value sold = user().list("vip_shop", "data_list");
    // Goes from the last position, numbered from 1, to the first, so that a removal doesn't shift
    // those still to come.
    for (int pack = int(sold.size()); pack > 0; --pack)
        sold.removeAt(std::size_t(pack));
    // Marks every pack from 3 on as sold, which leaves packs 1 and 2. Buying the first keeps the
    // dot on, buying the second puts it out.
    for (int pack = 3; pack <= int(table("shop_vip").size()); ++pack)
        sold.push({{"key", pack}, {"value", 1}});
    for (const auto& [pack, news] :
        {std::pair(1, R"("diamond_shop":true)"), std::pair(2, R"("diamond_shop":false)")}) {
        // Called only to empty the list of pushed messages, so that the next call returns just
        // what the purchase caused.
        pushed();
        ask("vip_shop.TakeShopItemReq", {{"id", pack}});
        EXPECT_THAT(pushed(), Contains(HasSubstr(news)));
    }
}
