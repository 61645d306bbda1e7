// Tasks, mail, and the summary by which the town learns what is new.
#include "core/clock.h"
#include "core/json.h"
#include "protocol/support.h"

using testing::AnyOf;
using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Not;

namespace {

// Feeds pushes and replies to the client with arrive() and checks where their contents end up: in
// the user's flags and timers, in the kept data, in events for the screens, or in toasts. The
// summary takes the longest way, as the client first asks for the server's time and passes the
// events on only in a later frame. The tests on rewards are about the order in which screens,
// offers and toasts get their turn.
struct EventTest : ServerTest {
    EventTest()
    {
        logIn();
        nameRewards();
    }

    // A reference to the live record, so each check sees what the last message has changed.
    const cUserData::User& user = cUserData::user();
};

}

TEST_F(EventTest, TheSummaryUpdatesRedDotsAndTimers)
{
    clocks::hold(1000);
    // The summary makes the client ask for this time. With the clock held at 1000, the server's
    // time is from then on 500 seconds ahead.
    server.setReply("server_time.ServerTimeRes", {{"server_timestamp", 1500}});
    arrive("notify.GameInfoNotify", R"({"new_level": 7, "new_task_finish": 2, "new_mail": true,
        "next_free_draw_card_time": 1800, "drink_receive_time": 1900, "sign_flag": true, "diamond_shop": false})");
    EXPECT_THAT(heard, IsEmpty()) << "not inside the wait in which it may have come";
    pass(0.1);
    EXPECT_THAT(heard,
        ElementsAre("new_level_event 7", "new_task_event 2", "new_mail_event true", "signPoint true",
            "diamondShopPoint false"));
    EXPECT_TRUE(user.task_flag && user.mail_flag);
    EXPECT_FALSE(user.achievement_flag);
    EXPECT_EQ(user.draw_card_time, 1800);
    EXPECT_EQ(user.drink_recv_time, 1900);
    EXPECT_NEAR(cUserData::serverNow(), 1500, 1);
    // The summary had no such field, so the timer stays as it was.
    EXPECT_EQ(user.limit_card_time, 0);
    EXPECT_TRUE(SceneManager::getKeepData("signPoint"));

    // A field that is missing differs from one that is zero: the task flag is cleared, the mail
    // flag keeps its value.
    arrive("notify.GameInfoNotify", R"({"new_task_finish": 0})");
    pass(0.1);
    EXPECT_FALSE(user.task_flag);
    EXPECT_TRUE(user.mail_flag);
}

TEST_F(EventTest, WithoutTheServersTimeTheSummaryIsDropped)
{
    // Refuses the question about the time that the summary sets off. Without an answer neither
    // events nor flags nor kept data may come of it.
    server.next({.fail = 1});
    arrive("notify.GameInfoNotify", R"({"new_mail": true, "sign_flag": true})");
    pass(0.1);
    EXPECT_THAT(heard, Not(AnyOf(Contains("new_mail_event true"), Contains("signPoint true"))));
    EXPECT_FALSE(user.mail_flag);
    EXPECT_FALSE(SceneManager::getKeepData("signPoint"));
    alerts();
}

TEST_F(EventTest, AttachmentsAreShownAfterTheMailboxHasHeard)
{
    // Runs when the screen hears the news and ends all actions of the scene. Toasts started
    // earlier would be lost here, so finding both below proves that they come afterwards.
    onNews = [] { stage::runningScene()->stopActions(); }; // toasts to come among them
    arrive("mail.GetMailAttachRes",
        R"({"mail_id": 4, "attach_list": [{"item_id": 1, "item_num": 0}, {"item_id": 403001, "item_num": 2}]})");
    ASSERT_EQ(heard.size(), 1u);
    EXPECT_TRUE(heard[0].starts_with("mail.GetMailAttachRes {"));
    EXPECT_THAT(toasts(), ElementsAre("获得 金币 x 0", "获得 球票 x 2"));
}

TEST_F(EventTest, AnAchievementOffersAllItsNewCards)
{
    cNetwork::hooks().NewGuideManager.isFinish = [](int) { return false; };
    // Turns down the second of the three cards. It gets its toast but no offer, so heard holds two
    // cards and then the reply itself: 2 + 1 = 3.
    cNetwork::hooks().NewGuideManager.canGuidePlayer
        = [](const Value& card) { return card.number() != 100002; };
    cNetwork::hooks().NewGuideManager.open = [this](int, const Value& card) { heard.push_back(card.text()); };
    arrive("task.GetAchievementRewardRes", R"({"items": [{"res_id": 100001, "res_val": 1},
        {"res_id": 100002, "res_val": 1}, {"res_id": 100003, "res_val": 1}, {"res_id": 1, "res_val": 0}]})");
    ASSERT_EQ(heard.size(), 3u);
    EXPECT_EQ(heard[0], "100001");
    EXPECT_EQ(heard[1], "100003");
    EXPECT_TRUE(heard[2].starts_with("task.GetAchievementRewardRes {"));
    // The last item, with a value of 0, gets no toast here, whereas the mail above announces even
    // an amount of 0.
    EXPECT_THAT(
        toasts(), ElementsAre("获得 甲 球员碎片 x 1", "获得 乙 球员碎片 x 1", "获得 丙 球员碎片 x 1"));
}

TEST_F(EventTest, SynchronisedItemsComeWithoutAName)
{
    arrive("notify.SyncItemInfoRes", R"({"max_item_count": 200})");
    // The event carries neither name nor value; whoever hears it finds the contents in the kept
    // data.
    EXPECT_THAT(heard, ElementsAre(" null"));
    EXPECT_EQ(SceneManager::getKeepData("SyncItemInfoRes")["max_item_count"], Value(200));
}
