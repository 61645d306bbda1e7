// What the town tells by the second: red dots, meals and scrolling notices; and what it tells once.
#include "foundation/data/global_data.h"
#include "hub/town/meals.h"
#include "hub/town/notices.h"
#include "hub/town/support.h"
#include "hub/town/town_memory.h"
#include "protocol/actions/events.h"
#include "protocol/actions/user.h"
#include "protocol/mode_entries.h"

using testing::AllOf;
using testing::Contains;
using testing::HasSubstr;
using testing::Not;

namespace {

using TownNewsTest = InTownTest;

TEST_F(TownNewsTest, RedDotsFollowWhatTheServerTells)
{
    // Times in the news are on the server's clock: a time that has passed lights the dot, one
    // still to come puts it out.
    const std::int64_t now = server.world()->clock.now();
    const auto tell = [&](const Value& news) {
        // The wait is longer than a second because the town looks at the news by the second.
        server.push("notify.GameInfoNotify", news);
        pass(1.2);
    };
    EXPECT_TRUE(isShown("Panel_scout_center/Icon_Prompt_Point")) << "nobody has told of the next free draw";
    EXPECT_TRUE(isShown("Panel_drink_factory/Icon_Prompt_Point")) << "some drinks are ready";
    tell({{"new_mail", true}, {"new_task_finish", 2}, {"new_achievement_finish", 1},
        {"drink_receive_time", now - 5}, {"next_free_draw_card_time", now + 1000}});
    look("red-dots");
    for (const std::string_view place : {"Panel_team", "Mission", "Achievement", "Panel_drink_factory"})
        EXPECT_TRUE(isShown(std::string(place) + "/Icon_Prompt_Point")) << place;
    EXPECT_FALSE(isShown("Panel_scout_center/Icon_Prompt_Point"));
    tell({{"new_mail", false}, {"new_task_finish", 0}, {"new_achievement_finish", 0},
        {"drink_receive_time", now + 1000}});
    for (const std::string_view place : {"Panel_team", "Mission", "Achievement", "Panel_drink_factory"})
        EXPECT_FALSE(isShown(std::string(place) + "/Icon_Prompt_Point")) << place;

    // The lights of the round buttons, which come with the next town, too.
    const auto shines = [](std::string_view button) { return widget(button).children().back()->visible(); };
    // The light is taken to be the button's last child, so whatever is added after it would break
    // shines(). Telling false first makes sure that true really switches it on.
    tell({{"sign_flag", false}});
    EXPECT_FALSE(shines("Button_comment"));
    tell({{"sign_flag", true}});
    EXPECT_TRUE(shines("Button_comment"));
}

TEST_F(TownNewsTest, WhatIsToldAnewShowsInTheTownAsItStandsThere)
{
    // Kept for comparison at the end: the news must change this very scene and not replace it by a
    // new one.
    const auto town = stage::runningScene();
    const auto captions = [] {
        std::vector<std::string> all;
        for (const auto& button : widget("sign_charge_interface").children())
            all.push_back(button->get<Widget>("Text_Name").text());
        return all;
    };
    ASSERT_THAT(captions(), Contains("狂欢"));
    // Away from where the map stands after a login, so that a town which jumped back while it was
    // refreshed would be noticed.
    swipe(-300);
    const double place = widget("Panel_qualifying").screenPoint({}).x;
    // These change only the server's records. The client learns of them through the two requests
    // below.
    server.user("1")->info().set("level", 5);
    (*server.world())["activity"].set("activity_list", Value::list({10009, 10003}));
    tellAnew([] {
        Actions::UserInfoReq();
        Actions::ActivityInfoReq();
    });
    EXPECT_THAT(captions(), AllOf(Not(Contains("狂欢")), Contains("竞猜")));
    EXPECT_EQ(text("Label_userlevel"), "5");
    EXPECT_TRUE(isShown("Panel_qualifying/Level_BG"));
    EXPECT_EQ(widget("Panel_qualifying").screenPoint({}).x, place);
    EXPECT_EQ(stage::runningScene(), town);
    EXPECT_EQ(alert(), "") << "he didn't ask for the carnival";
}

TEST_F(TownNewsTest, MealsAreServedFromOneMinuteToTheOther)
{
    // Takes a time of day on the device's clock. Both ends belong to the meal: 12:00:00 and
    // 14:00:00 are open, a second before or after is not.
    const auto isOpen = [](int hour, int minute, int second) {
        return isMealTime(double(clocks::seconds({2026, 5, 4, hour, minute, second}, clocks::Zone::device)));
    };
    EXPECT_FALSE(isOpen(11, 59, 59));
    EXPECT_TRUE(isOpen(12, 0, 0));
    EXPECT_TRUE(isOpen(14, 0, 0));
    EXPECT_FALSE(isOpen(14, 0, 1));
    EXPECT_TRUE(isOpen(18, 30, 0));

    // Lunch that was eaten closes noon but leaves the evening meal open.
    server.user("1")->today().set("had_lunch", true);
    enter();
    EXPECT_FALSE(isOpen(12, 0, 0));
    EXPECT_TRUE(isOpen(18, 30, 0));
    // Without any reward tasks there is no meal to fetch, whatever the hour.
    SceneManager::keepData("RewardTaskInfoRes", Value::list());
    EXPECT_FALSE(isOpen(18, 30, 0));
}

TEST_F(TownNewsTest, AMealThatWasEatenAmongTheMissionsIsNoNewsAnyMore)
{
    server.world()->clock.hold({2015, 6, 10, 12, 30});
    const double noon = double(clocks::seconds({2015, 6, 10, 12, 30}, clocks::Zone::device));
    ASSERT_TRUE(isMealTime(noon));
    // The request alone must close the meal, since the town isn't entered again before the next
    // check.
    ASSERT_TRUE(Actions::GetRewardTaskRewardReq(meals::lunch));
    EXPECT_FALSE(isMealTime(noon));
}

// A list with one notice, as the server sends it. Both times are in seconds, and the end is
// counted from the moment of arrival.
Value notice(int format, std::string_view context, double interval, double end = 600)
{
    return Value::list(
        {{{"format_id", format}, {"context", context}, {"interval", interval}, {"end_time", end}}});
}

TEST_F(TownNewsTest, NoticesAreRepeatedFromTheMomentTheyCame)
{
    Notices notices;
    // Came at 1000 and repeats every 300 for 600 seconds: it is due at 1000 and 1300, and 1600 no
    // longer counts.
    notices.plan(notice(0, "开服啦", 300), 1000);
    EXPECT_EQ(notices.next(1000), "开服啦");
    EXPECT_EQ(notices.next(1299), std::nullopt);
    EXPECT_EQ(notices.next(1300), "开服啦");
    EXPECT_EQ(notices.next(9000), std::nullopt) << "600 seconds hold two";

    notices.plan(notice(0, "慢", 200), 1000);
    notices.plan(notice(0, "快", 100), 1000);
    // What was due up to 1150 is dropped and not made up for. Both notices are next due at 1200,
    // so at 1250 each comes once, in the order in which they were planned; the quick one's next
    // turn is 1300.
    notices.skipUntil(1150); // in a match, say
    EXPECT_EQ(notices.next(1150), std::nullopt);
    EXPECT_EQ(notices.next(1250), "慢");
    EXPECT_EQ(notices.next(1250), "快");
    EXPECT_EQ(notices.next(1250), std::nullopt);

    // An interval that isn't positive gives nothing to repeat by, and 601 doesn't fit into the 600
    // seconds even once. Such a notice never shows, not even at its arrival.
    for (const double interval : {0.0, -5.0, 601.0}) {
        Notices none;
        none.plan(notice(0, "无", interval), 0);
        EXPECT_EQ(none.next(1e9), std::nullopt) << interval;
    }
}

TEST_F(TownNewsTest, NoticesNameManagersAndPlayers)
{
    // Plans a single notice at 0 and takes it at once, so that the result is just the finished
    // sentence.
    const auto text = [](int format, std::string_view context) {
        Notices notices;
        notices.plan(notice(format, context, 300), 0);
        return notices.next(0).value_or("");
    };
    const std::string player = global_data::player_data[100001]["name"].text();
    // Format 1 expects a manager's name and a player's id, parted by the last comma. The id
    // becomes the player's name from the table; an unknown one, such as 7 below, stays as it is.
    EXPECT_EQ(text(1, "老王,100001"), "恭喜经理老王在球探中心招募到S级球员[fdc300]" + player + "[-]！");
    EXPECT_THAT(text(1, "王,二,100001"), HasSubstr("经理王,二在")) << "a comma in his name";
    EXPECT_THAT(text(1, "$2,100001"), HasSubstr("经理$2在")) << "what a user calls himself";
    EXPECT_THAT(text(1, "[ff0000]王,100001"), Not(HasSubstr("[ff0000]"))) << "and colours nothing";
    EXPECT_THAT(text(1, "老王,7"), HasSubstr("S级球员7！"));
    // A format that isn't known shows its context unchanged.
    EXPECT_EQ(text(99, "甲,乙"), "甲,乙");
}

// Finds the notice on the screen by its z of 10000 among the scene's own children, or gives null.
// Nothing else may be put there at that z, or these tests would take it for a notice.
std::shared_ptr<Node> banner()
{
    for (const auto& child : stage::runningScene()->children())
        if (child->z() == 10000)
            return child;
    return nullptr;
}

TEST_F(TownNewsTest, BannersFollowEachOther)
{
    townMemory().notices = {}; // the server's own
    enter();
    EXPECT_FALSE(banner());
    // The interval is as long as the whole time, so each of the two scrolls just once.
    server.push("notify.NewNoticeNotify", {{"notice", notice(1, "老王,100001", 600)}});
    server.push("notify.NewNoticeNotify", {{"notice", notice(1, "老李,100002", 600)}});
    pass(5);
    look("notice");
    // Holding on to the first banner keeps its address from being used again, so the comparison
    // below can't mistake the second for it.
    const std::shared_ptr<Node> first = banner();
    ASSERT_TRUE(first);
    pass(14);
    ASSERT_TRUE(banner());
    EXPECT_NE(banner(), first);
    pass(14);
    EXPECT_FALSE(banner());
}

TEST_F(TownNewsTest, NoticesThatCameElsewhereAreRepeatedInTheTown)
{
    townMemory().notices = {};
    sceneMainMenu::openBag();
    pass(1);
    // Due on arrival and then 20 and 40 seconds later. About 14 seconds have gone by at the first
    // check and 22 at the second.
    server.push("notify.NewNoticeNotify", {{"notice", notice(0, "开服啦", 20, 60)}});
    pass(3);
    enter();
    pass(10);
    EXPECT_FALSE(banner()) << "the first time has gone by";
    pass(8);
    EXPECT_TRUE(banner());
}

TEST_F(TownNewsTest, NoNoticeScrollsOnTheDarkWayFromAMatch)
{
    // Only the scene's name makes it a match here; no game has to be played for the way back.
    stage::replaceAll(std::make_shared<Scene>(SceneManager::matchScene));
    pass(0.1);
    SceneManager::tranforScene(scene_mode::main);
    townMemory().notices = {};
    // Due at this very moment, so only the change of scenes can hold it back when the time is
    // updated below.
    townMemory().notices.plan(notice(0, "开服啦", 20, 60), cUserData::serverNow());
    ASSERT_NE(stage::runningScene()->name(), "MainScene");
    SceneManager::updateTime();
    EXPECT_FALSE(banner());
}

TEST_F(TownNewsTest, EachLoginBringsTheNoticesOnceAndNoDeviceClockDelaysThem)
{
    // Counts on a copy, so that the town's own notices aren't used up. The first loop takes what
    // is due within ten seconds, the second counts the repeats after that.
    const auto due = [](double within) {
        Notices notices = townMemory().notices;
        while (notices.next(cUserData::serverNow() + 10)) { } // what has just come may be due at once
        int count = 0;
        while (notices.next(cUserData::serverNow() + within))
            ++count;
        return count;
    };
    server.world()->clock.hold({2026, 5, 4, 10, 0, 0}); // months behind the device
    logInAnew();
    const int notices = due(1000);
    EXPECT_GT(notices, 0);
    // A second login has to replace the notices of the first; if it added to them, the count would
    // grow.
    logInAnew();
    EXPECT_EQ(due(1000), notices);
}

TEST_F(TownNewsTest, NoneScrollsOnTheDarkWayFromAMatch)
{
    townMemory().notices = {};
    server.push("notify.NewNoticeNotify", {{"notice", notice(0, "开服啦", 5, 600)}});
    pass(1.5);
    // The name is what tranforScene() finds when it leaves, so this town passes for a match.
    stage::runningScene()->setName("sceneGame");
    SceneManager::tranforScene(scene_mode::main);
    pass(0.1);
    ASSERT_NE(stage::runningScene()->name(), "MainScene");
    // Comes in the middle of the change. The frame lets it arrive before the time is updated.
    server.push("notify.NewNoticeNotify", {{"notice", notice(0, "开服啦", 5, 600)}});
    frames(1);
    SceneManager::updateTime(); // a second is over just then
    EXPECT_FALSE(banner());
    // Longer than the interval of 5 seconds, so a repeat falls due once the town is there.
    pass(8);
    EXPECT_TRUE(banner());
}

// Their titles and close buttons lie where notices scroll.
TEST_F(TownNewsTest, PopupsAreNotCoveredByNotices)
{
    townMemory().notices = {};
    enter();
    // Holds two showings, on arrival and 5 seconds later.
    server.push("notify.NewNoticeNotify", {{"notice", notice(0, "开服啦", 5, 10)}});
    pass(3);
    ASSERT_TRUE(banner());
    EXPECT_TRUE(banner()->visible());
    tapOn("ImageView_user_touxiang");
    pass(0.5);
    // The banner is still among the children and merely hidden, so it scrolls to its end unseen.
    EXPECT_FALSE(banner()->visible());
    // The second showing has been due for some seconds by now, but it starts only after the popup
    // is closed.
    pass(8);
    EXPECT_FALSE(banner()) << "the next one waits";
    tapOn("Button_39");
    pass(2);
    ASSERT_TRUE(banner());
    EXPECT_TRUE(banner()->visible());
}

}
