// The new server's carnival: its seven days, what each gives and sells, its tasks, and how it ends.
#include "engine/widgets/scroll_view.h"
#include "foundation/data/event_ids.h"
#include "foundation/data/global_data.h"
#include "foundation/user/kept.h"
#include "hub/mode_open_manager.h"
#include "hub/town/support.h"
#include "protocol/actions/events.h"
#include "protocol/actions/items.h"
#include "protocol/actions/user.h"
#include "server/tables.h"

namespace {

// Checks the carnival of a new server from its first day to its end: gifts, the limited sale,
// tasks, red dots and the button in town. openCarnival() moves the opening time so that today is
// the wanted day, and puts up the window with the seven days; openDay() goes from there to the
// page of one day. row(), caption() and claim() act on the list of the open page, so a day must be
// opened first. Expected values come from the server's tables and the user's counts, or from a
// reply that the test sets.
class CarnivalTest : public InTownTest {
protected:
    // On this of its days.
    void openCarnival(int day)
    {
        // Day 1 means that the server opened just now; for day 7 the opening is moved 6 * 86400
        // seconds back.
        records().set("open_server_time", double(server.world()->clock.now()) - (day - 1) * 86400);
        ModeOpenManager::createRollActivitie();
        pass(0.2);
        server.requests();
    }
    Value records() { return (*server.world())["opt_open_server"]; }

    void openDay(int day)
    {
        tapOn("Image_Day" + std::to_string(day));
        pass(0.1);
    }
    static Widget& row(std::size_t place) // counted from 0
    {
        // A missing row makes at() throw and a child that is no Widget makes the cast throw, so a
        // wrong place never goes unnoticed.
        return dynamic_cast<Widget&>(*widget("ScrollView_Check_In").children().at(place));
    }
    static std::string caption(std::size_t place) { return row(place).get<Widget>("Get_Label").text(); }
    static void claim(std::size_t place)
    {
        tapOn(row(place).get<Widget>("Button_Receive"));
        pass(0.2);
    }
    static bool hasRedDot(int day) { return isShown("Image_Day" + std::to_string(day) + "/Tips"); }
};

}

TEST_F(CarnivalTest, EachDayGivesItsGiftsAndSellsOneThing)
{
    server.user("1")->give(server::id::diamonds, 5000);
    server.user("1")->info().set("pay_info", 60);
    Actions::currencyReq(Value::list());
    openCarnival(2);
    look("carnival");
    tapOn("Image_Day3");
    EXPECT_FALSE(stage::runningScene()->findNode("Scroll_Activitie_Frame")) << "that day is still to come";

    openDay(1);
    look("carnival-day");
    EXPECT_FALSE(isShown("Scroll_Activitie_Start"));
    const Value offer = server::table("newsever_daily_gift")[1];
    // Taken before the purchase, hence the further 1 subtracted below: with a limit of 100 and 40
    // sold, 59 must be left.
    const int sold = records()["sold"][1].integer(), limit = offer["limit_num"].integer();
    const int owned = server.user("1")->count(offer["id_sale"].integer());
    claim(0);
    EXPECT_EQ(server.user("1")->count(offer["id_sale"].integer()), owned + offer["num_sale"].integer());
    EXPECT_EQ(row(0).get<Widget>("Text").text(),
        "仅限前" + std::to_string(limit) + "人购买(剩余" + std::to_string(limit - sold - 1) + "件)");
    EXPECT_EQ(caption(0), "已购买");
    claim(1);
    EXPECT_EQ(caption(1), "已领取");
    EXPECT_EQ(row(2).get<Widget>("Text_Title").text(), "累计充值6元");
    claim(2);
    EXPECT_EQ(caption(2), "已领取");
    look("carnival-day-claimed");

    tapOn("Scroll_Activitie_Frame/Button_close");
    EXPECT_TRUE(isShown("Scroll_Activitie_Start"));
    openDay(2);
    // What he has paid is enough for the first day's gift but not for the second's. There the same
    // button leads to the payment, and the carnival's window closes for it.
    EXPECT_EQ(caption(2), "前往充值");
    claim(2);
    EXPECT_FALSE(stage::runningScene()->findNode("Scroll_Activitie_Start"));
}

TEST_F(CarnivalTest, WhoIsShortOfDiamondsBuysNothing)
{
    // He pays exactly what he has, which leaves him with none.
    server.user("1")->pay(server::id::diamonds, server.user("1")->count(server::id::diamonds));
    Actions::currencyReq(Value::list());
    openCarnival(1);
    openDay(1);
    claim(0);
    EXPECT_EQ(toast(), "钻石不足");
    // The client refuses by itself: nothing was sent to the server since the carnival was opened.
    EXPECT_TRUE(asked().empty());
}

TEST_F(CarnivalTest, TheOpenDayShowsWhatTheServerTellsAnew)
{
    openCarnival(2);
    openDay(1);
    tapOn(*widget("Scroll_Activitie_Frame/ScrollView_Menu").child(2));
    pass(0.1);
    // The gift of the second day is taken behind the window's back, and the kept record is then
    // set back to unclaimed. So the server knows of the claim and the client doesn't, until it
    // asks again.
    Actions::TakeRewardReq(2, 0); // whose answer is lost
    SceneManager::getKeepData("OptOpenServerInfoRes")["data_list"].at(2).set("daily_gift", 0);
    tellAnew(Actions::OptOpenServerInfoReq);
    // The new data must be shown without jumping to another day, so the caption is that of the
    // second day's gift.
    EXPECT_EQ(caption(1), "已领取") << "still on the second day";
    tapOn("Scroll_Activitie_Frame/Button_close");
    pass(0.1);
    EXPECT_TRUE(isShown("Scroll_Activitie_Start"));
}

TEST_F(CarnivalTest, TasksPayOnceAndThenTheRedDotGoes)
{
    const Value mine = (*server.user("1"))["opt_open_server"], paid = Value::record();
    for (const std::string_view claimed : {"daily_gift", "pay_info", "sale_item_state"})
        mine.set(claimed, 1); // on the first day
    // All of these but 5014 are paid, and the gifts above are taken, so 5014 alone keeps the first
    // day's dot on.
    for (const int task : {5011, 5012, 5013, 5015, 5016, 5017, 5018})
        paid.set(task, true);
    mine.set("tasks_paid", paid);

    openCarnival(2);
    EXPECT_TRUE(hasRedDot(1));
    openDay(1);
    tapOn("Button_14");
    pass(0.1);
    look("carnival-tasks");
    // The client needs its own count of the items first, so that the 10 tickets of the reward can
    // be added to it.
    Actions::ItemInfoReq();
    const int tickets = server.user("1")->count(406014);
    claim(0);
    EXPECT_EQ(server.user("1")->count(406014), tickets + 10);
    EXPECT_EQ(kept::itemCount(406014), tickets + 10);
    EXPECT_EQ(caption(0), "已领取");
    tapOn("Scroll_Activitie_Frame/Button_close");
    // The last open thing of the first day is paid, so its dot goes, while the second day keeps
    // its own.
    EXPECT_FALSE(hasRedDot(1));
    EXPECT_TRUE(hasRedDot(2));
}

TEST_F(CarnivalTest, ATaskSaysHowFarTheUserIs)
{
    // What a row says depends on the status and on stages reached against paid: closed is claimed,
    // doing with 1 and 1 isn't reached yet, doing with 2 and 1 can be claimed.
    const auto task = [](int id, std::string_view status, int reached, int paid) {
        return Value{{"task_id", id}, {"status", status}, {"cur_idx", reached}, {"cur_award_idx", paid}};
    };
    server.setReply("opt_open_server.OptOpenServerInfoRes",
        {{"data_list", Value::list({Value{{"day_index", 1}}})},
            {"day_task_info",
                Value::list({task(5011, "TaskStatusClose", 1, 1), task(5012, "TaskStatusDoing", 1, 1),
                    task(5013, "TaskStatusDoing", 2, 1)})}});
    openCarnival(1);
    openDay(1);
    tapOn("Button_17");
    pass(0.1);
    for (const auto& [place, said, canTap] :
        {std::tuple(0, "已领取", false), std::tuple(1, "未达成", false), std::tuple(2, "领取", true)}) {
        EXPECT_EQ(caption(std::size_t(place)), said);
        EXPECT_EQ(row(std::size_t(place)).get<Widget>("Button_Receive").touchable(), canTap) << said;
    }
    // The reply has records only for the three tasks seen above, so the one behind this button
    // counts as expired.
    tapOn("Button_14");
    pass(0.1);
    EXPECT_EQ(caption(0), "已过期");
}

TEST_F(CarnivalTest, TheBarLeadsToOtherDays)
{
    openCarnival(7);
    look("carnival-all");
    openDay(7);
    look("carnival-last-day");
    EXPECT_FALSE(isShown("Button_14"));
    // The bar has moved to its end, or the tab of the seventh day would be out of sight.
    EXPECT_EQ(widget("Scroll_Activitie_Frame").get<ScrollView>("ScrollView_Menu").percentX(), 100);
    const auto& days = widget("Scroll_Activitie_Frame/ScrollView_Menu").children();
    // Counted from the end, where the last three are days 5, 6 and 7, so other children at the
    // front of the bar don't matter.
    tapOn(*days.at(days.size() - 3)); // the fifth
    EXPECT_EQ(text("Button_14/Text"), "战术进修");
    tapOn("Button_14");
    pass(0.1);
    EXPECT_EQ(widget("ScrollView_Check_In").children().size(), 3u);
}

TEST_F(CarnivalTest, ItsButtonGoesWithIt)
{
    const auto buttons = [] { return widget("sign_charge_interface").children().size(); };
    const std::size_t before = buttons();
    const Value times = server::table("limit_time")[event_ids::carnival];
    const double lasts = times["display_end"].number() - times["start"].number();
    for (const int secondsLeft : {100, 3}) {
        // The opening is placed so that opening plus duration falls secondsLeft from now: once 100
        // seconds ahead, once 3.
        records().set("open_server_time", double(server.world()->clock.now()) + secondsLeft - lasts);
        ModeOpenManager::createRollActivitie();
        EXPECT_EQ(text("EndTime/EndTime_Value"), "已结束");
        EXPECT_EQ(text("EndTime_Gift/EndTime_Value"), secondsLeft == 3 ? "0天00:00:03" : "0天00:01:40");
        // Slightly more than three seconds, so the countdown has surely made three steps: 1:40
        // becomes 1:37, and 0:03 reaches zero.
        pass(3.1);
        look("carnival-over");
        EXPECT_EQ(text("EndTime_Gift/EndTime_Value"), secondsLeft == 3 ? "0天00:00:00" : "0天00:01:37");
        tapOn("Scroll_Activitie_Start/Button_close");
        // Closing the window takes the button out of the town only when the time for the gifts has
        // run out too; with 97 seconds left it stays.
        EXPECT_EQ(buttons(), secondsLeft == 3 ? before - 1 : before);
    }
}
