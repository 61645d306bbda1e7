// The list of running events, the window with a page for each, and what the pages give.
#include "engine/button.h"
#include "engine/scroll_view.h"
#include "events/activity/activitie_main_layer.h"
#include "hub/town/event_windows.h"
#include "hub/town/support.h"

using testing::ElementsAre;

namespace {

class ActivityTest : public InTownTest {
protected:
    // Only these are on.
    void openWindow(const std::vector<Value>& events, int at = 0)
    {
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
