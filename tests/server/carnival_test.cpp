// The new server's carnival: what its days give and sell, and when it closes and ends.
#include "server/support.h"

using testing::Contains;
using testing::HasSubstr;

namespace {

constexpr int carnival = 20008;
constexpr int day = 86'400;

struct CarnivalServerTest : WorldTest {
    // On this of its days.
    void begin(int today)
    {
        // The opening is moved, not the clock: for day 2 the server has opened 86,400 seconds ago,
        // for day 1 just now.
        world["opt_open_server"].set("open_server_time", double(world.clock.now()) - (today - 1) * day);
    }
    // Type 0 is a day's free gift, type 1 the one for those who have paid; each is taken
    // separately.
    static Value gift(int number, int type) { return {{"day_index", number}, {"reward_type", type}}; }
};

}

TEST_F(CarnivalServerTest, GiftsAreTakenOnceFromTheirDayOn)
{
    begin(2);
    const int diamonds = user().count(id::diamonds);
    ask("opt_open_server.TakeRewardReq", gift(2, 0));
    EXPECT_EQ(user().count(id::diamonds), diamonds + 30);
    EXPECT_EQ(refusal("opt_open_server.TakeRewardReq", gift(2, 0)), int(Refusal::rewardIsTaken));
    // Day 3 is still ahead on day 2, while the gift of day 1 stays open and lacks only the
    // payment.
    EXPECT_EQ(refusal("opt_open_server.TakeRewardReq", gift(3, 0)), int(Refusal::eventNotStarted));
    EXPECT_EQ(refusal("opt_open_server.TakeRewardReq", gift(1, 1)), int(Refusal::taskIsNotDone));
    user().info().set("pay_info", 60);
    ask("opt_open_server.TakeRewardReq", gift(1, 1));
    // The first day shows its paid gift as taken and its free one as not, since only type 1 was
    // asked for there. Compared as text, the order of the fields counts too.
    EXPECT_EQ(json::write(ask("opt_open_server.OptOpenServerInfoReq")["data_list"].at(1)),
        R"({"day_index":1,"sale_item_has_buy":438,"daily_gift":0,"pay_info":1,"sale_item_state":0})");
}

TEST_F(CarnivalServerTest, OnlyTheFirstCanBuy)
{
    begin(1);
    const Value offer = table("newsever_daily_gift")[1], request{{"day_index", 1}};
    // Sets how many the whole server has sold on day 1, as if other users had bought them.
    const auto sell = [this](int count) { world["opt_open_server"]["sold"].set(1, count); };
    sell(offer["limit_num"].integer());
    EXPECT_EQ(refusal("opt_open_server.BuySaleItemReq", request), int(Refusal::goodsAreSoldOut));
    sell(offer["limit_num"].integer() - 1);
    const int diamonds = user().count(id::diamonds);
    EXPECT_EQ(ask("opt_open_server.BuySaleItemReq", request)["item_has_buy"], offer["limit_num"]);
    EXPECT_EQ(user().count(id::diamonds), diamonds - offer["price_sale"].integer());
    // His purchase was the last one in stock, yet he hears of his own limit: that is looked at
    // before the stock.
    EXPECT_EQ(refusal("opt_open_server.BuySaleItemReq", request), int(Refusal::goodsLimitReached));
}

TEST_F(CarnivalServerTest, GiftsCanBeTakenForSomeTimeAfterItHasClosed)
{
    begin(1);
    // The seconds left are asked from the server, so that the clock can be moved to the very
    // second of closing, which already counts as closed.
    const double left
        = ask("opt_open_server.OptOpenServerInfoReq")["close_time"].number() - double(world.clock.now());
    const Value task{{"task_id", 5014}}; // six players, which he has
    ask("task.GetNewserverRewardReq", task);
    EXPECT_EQ(refusal("task.GetNewserverRewardReq", task), int(Refusal::taskRewardIsTaken));
    world.clock.advance(std::int64_t(left));
    // Another task than the one rewarded above, or the answer could be that its reward is taken.
    EXPECT_EQ(refusal("task.GetNewserverRewardReq", {{"task_id", 5015}}), int(Refusal::eventIsOver));
    EXPECT_EQ(refusal("opt_open_server.BuySaleItemReq", {{"day_index", 1}}), int(Refusal::eventIsOver));
    EXPECT_TRUE(ask("opt_open_server.OptOpenServerInfoReq")["day_task_info"].empty());
    // Drops what has been pushed so far, so that the next look shows the news of this gift alone.
    pushed();
    ask("opt_open_server.TakeRewardReq", gift(7, 0));
    EXPECT_THAT(pushed(), Contains(HasSubstr(R"("open_server_gift":true)"))) << "for the other days";

    // The payment entitles him to gifts that he then leaves untaken. Two days after the closing
    // the carnival is gone from the list of activities, and the last mail brings him those gifts.
    user().info().set("pay_info", 60);
    world.clock.advance(2 * day);
    server::letHappen(world);
    const Value mails = user().list("mail", "mail_list");
    EXPECT_EQ(mails.at(mails.size())["mail_title"], Value("10013|新服狂欢")) << "what he has paid for";
    EXPECT_THAT(json::write(world["activity"]["activity_list"]), Not(HasSubstr(std::to_string(carnival))));
    EXPECT_EQ(refusal("opt_open_server.TakeRewardReq", gift(1, 0)), int(Refusal::eventIsOver));
}
