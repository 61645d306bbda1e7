// The list of running events, the window with a page for each, and what the pages give.
#include "engine/button.h"
#include "engine/scroll_view.h"
#include "events/activity/activitie_main_layer.h"
#include "hub/town/event_windows.h"
#include "hub/town/support.h"
#include "server/tables.h"

using testing::ElementsAre;

namespace {

class ActivityTest : public InTownTest {
protected:
    // Only these are on.
    void openWindow(const std::vector<Value>& events, int at = 0)
    {
        if (stage::runningScene()->findNode("Activitie_Frame"))
            tapOn("Activitie_Frame/Button_close");
        const Value list = Value::list();
        for (const Value& event : events)
            list.push(event);
        (*server.world())["activity"].set("activity_list", list);
        if (at > 0)
            eventWindows::jump_activitie_main_layer(at);
        else
            eventWindows::openActivities();
        pass(0.2);
        server.requests();
    }

    static std::string captionIn(std::string_view list, std::size_t row)
    {
        return widget(list).children().at(row)->get<Widget>("Button_Receive/Get_Label").text();
    }
    static void claim(std::string_view list, std::size_t row)
    {
        tapOn(widget(list).children().at(row)->get<Widget>("Button_Receive"));
        pass(0.2);
    }
    static bool hasRedDot(std::size_t tab) // counted from 0
    {
        std::vector<const Node*> tabs;
        for (const auto& child : widget("Activitie_Frame/ScrollView_Menu").children())
            if (const Node* const dot = child->child(10))
                tabs.push_back(dot);
        return tabs.at(tab)->visible();
    }
};

}

TEST_F(ActivityTest, ANewUserIsGivenSomethingOnEachOfHisFirstDays)
{
    const double now = double(server.world()->clock.now());
    server.user("1")->info().set("create_time", now - 86400 * 2); // this is his third day
    (*server.user("1"))["activity"].set("con_login_status", 1);
    openWindow({10008});
    look("activity-login-days");
    EXPECT_EQ(captionIn("ScrollView_Check_In", 0), "已领取");
    EXPECT_EQ(captionIn("ScrollView_Check_In", 1), "领取");
    EXPECT_EQ(captionIn("ScrollView_Check_In", 3), "待领取");
    EXPECT_TRUE(hasRedDot(0));

    const int tickets = server.user("1")->count(406014);
    claim("ScrollView_Check_In", 1);
    EXPECT_GT(server.user("1")->count(406014), tickets);
    EXPECT_EQ(captionIn("ScrollView_Check_In", 1), "已领取");
    EXPECT_TRUE(hasRedDot(0)) << "for the third day";
    claim("ScrollView_Check_In", 2);
    EXPECT_FALSE(hasRedDot(0));
}

TEST_F(ActivityTest, AnEventThatIsOverLeavesTheList)
{
    (*server.world())["activity"].set("activity_list", Value::list({10008, 10009}));
    Actions::ActivityInfoReq();
    eventWindows::showActivityList();
    pass(0.5);
    look("activity-list");
    EXPECT_EQ(widget("Image_Background/ScrollView").children().size(), 2u);

    (*server.world())["activity"].set("activity_list", Value::list({10009}));
    tapOn(widget("Image_Background/ScrollView").children().at(0)->get<Widget>("Image"));
    EXPECT_EQ(alert(), "该活动已经结束");
    EXPECT_EQ(widget("Image_Background/ScrollView").children().size(), 1u);
}

TEST_F(ActivityTest, EachMealIsEatenOnceWhileItIsServed)
{
    clocks::setDeviceZone(8);
    server.world()->clock.hold({2015, 6, 10, 12, 30});
    openWindow({10009});
    look("activity-meals");
    const int points = server.user("1")->count(server::id::actionPoints);
    tapOn("Button_Receive_Lunch");
    pass(0.1);
    EXPECT_GT(server.user("1")->count(server::id::actionPoints), points);
    EXPECT_EQ(text("Button_Receive_Lunch/Get_Label"), "已领取");
    EXPECT_FALSE(hasRedDot(0));
    EXPECT_FALSE(widget("Button_Receive_Supper").touchable()) << "not yet";
    clocks::setDeviceZone({});
}

// The server gives out the lowest, whichever the user taps.
TEST_F(ActivityTest, GiftsForLevelsComeInTheirOrder)
{
    server.user("1")->info().set("create_time", double(server.world()->clock.now()));
    server.user("1")->info().set("level", 12);
    (*server.user("1"))["activity"].set("cur_level_award", 0);
    Actions::UserInfoReq();
    openWindow({10010});
    look("activity-levels");
    claim("ScrollView_Level_Up", 1);
    EXPECT_EQ(captionIn("ScrollView_Level_Up", 0), "已领取");
    EXPECT_EQ(captionIn("ScrollView_Level_Up", 1), "领取");
    EXPECT_EQ(captionIn("ScrollView_Level_Up", 2), "待领取");
}

TEST_F(ActivityTest, PaymentsAreRewarded)
{
    (*server.user("1"))["activity"].set("paid_yuan", 300);
    (*server.user("1"))["activity"].set("paid_diamonds", 100);
    openWindow({10004, 50000, 10011, 10014}, 10004);
    look("activity-rebate");
    claim("ScrollView_Level_Up", 0);
    EXPECT_EQ(captionIn("ScrollView_Level_Up", 0), "已领取");
    EXPECT_TRUE(hasRedDot(0));
    EXPECT_FALSE(widget("Activitie_Putaway/ScrollView_Level_Up")
                     .children()
                     .at(2)
                     ->get<Widget>("Button_Receive")
                     .touchable());

    openWindow({50000, 10011}, 50000);
    look("activity-present");
    claim("Activitie_Brisco/ScrollView_Level_Up", 0);
    EXPECT_EQ(captionIn("Activitie_Brisco/ScrollView_Level_Up", 0), "已领取");

    server.user("1")->info().set("pay_info", 6);
    Actions::UserInfoReq();
    openWindow({10011});
    look("activity-first-payment");
    tapOn("Activitie_First_Recharge/Button_Receive");
    pass(0.1);
    EXPECT_EQ(text("Activitie_First_Recharge/Get_Label"), "领取完毕");
}

TEST_F(ActivityTest, TheFundPaysBackWhatWasPaid)
{
    server.user("1")->give(server::id::diamonds, 5000);
    Actions::currencyReq(Value::list());
    openWindow({10016});
    look("activity-fund");
    EXPECT_FALSE(hasRedDot(0));
    tapOn("Panel_Buy/Button_Receive");
    pass(0.1);
    EXPECT_EQ(text("Panel_Buy/Get_Label"), "已购买");
    const int diamonds = server.user("1")->count(server::id::diamonds);
    claim("ScrollView_Level_Up", 0);
    EXPECT_EQ(server.user("1")->count(server::id::diamonds), diamonds + 500);
    look("activity-fund-bought");
}

TEST_F(ActivityTest, OwnersOfCertainPlayersAreRewarded)
{
    const Value row = server::table("collect_player")[1];
    server.user("1")->sign(row["player_id"].integer());
    openWindow({20012, 10012, 10013});
    look("activity-players");
    EXPECT_EQ(captionIn("ScrollView_Level_Up", 0), "领取");
    claim("ScrollView_Level_Up", 0);
    EXPECT_EQ(captionIn("ScrollView_Level_Up", 0), "已领取");
    openWindow({20012, 10012, 10013}, 10012);
    look("activity-draws");
}
