// The missions window: what stands in it, what it pays, and where its missions are done.
#include "engine/widgets/button.h"
#include "engine/widgets/scroll_view.h"
#include "foundation/screens/game_common.h"
#include "foundation/user/kept.h"
#include "foundation/user/user_data.h"
#include "hub/town/support.h"
#include "protocol/actions/events.h"
#include "protocol/actions/matches.h"

using testing::ElementsAre;

namespace {

// Builds a mission the way the task replies list it. With cur_award_idx fixed at 0, reached 1
// leaves one reward to claim, as in task(1001, 1); value is only the progress shown against the
// goal.
Value task(int id, int reached = 0, int value = 0)
{
    return {{"task_id", id}, {"status", "TaskStatusDoing"}, {"cur_idx", reached}, {"cur_award_idx", 0},
        {"value", value}};
}

class TaskTest : public InTownTest {
protected:
    void open()
    {
        Actions::TaskInfoReq();
        SceneManager::addLayerClass("task_layer");
        pass(0.1);
        server.requests();
    }

    void tell(const Value& daily, const Value& main = Value::list(), const Value& rewards = Value::list())
    {
        server.setReply("task.TaskInfoRes",
            {{"daily_task_vec", daily}, {"main_task_vec", main}, {"reward_task_vec", rewards}});
    }
    void open(const Value& daily, const Value& main = Value::list(), const Value& rewards = Value::list())
    {
        tell(daily, main, rewards);
        open();
    }

    // Reads the rows in child order, which the order tests rely on. Both tabs fill the same
    // ScrollView, so the result belongs to whichever tab is open.
    static std::vector<std::string> titles()
    {
        std::vector<std::string> titles;
        for (const auto& row : widget("Mission_Information/ScrollView").children())
            titles.push_back(row->get<Widget>("Label_Mission_Title").text());
        return titles;
    }
    // Counts from 0. The reference points into the live window and a claim changes the rows, so
    // tests look a row up again after each tap.
    static Node& row(std::size_t place)
    {
        return *widget("Mission_Information/ScrollView").children().at(place);
    }
    static bool isShownIn(const Node& row, std::string_view name) { return row.get<Widget>(name).visible(); }
};

TEST_F(TaskTest, MissionsArePaidAndLeave)
{
    open();
    look("missions-daily");
    EXPECT_EQ(titles().at(0), "午间加餐");
    EXPECT_EQ(titles().at(1), "每日登录");
    EXPECT_TRUE(cUserData::user().task_flag);
    const double gold = cUserData::user().gold, points = cUserData::getActionPoint();
    tapOn(row(0).get<Widget>("Button_Receive"));
    EXPECT_EQ(cUserData::getActionPoint(), points + 60);

    // Only one reply fails: the refused claim raises an alert and keeps its row, and the same tap
    // repeated afterwards pays the 5000 gold.
    server.next({.fail = 1});
    tapOn(row(0).get<Widget>("Button_Receive"));
    EXPECT_NE(alert(), "");
    EXPECT_EQ(titles().front(), "每日登录") << "refused";
    tapOn(row(0).get<Widget>("Button_Receive"));
    EXPECT_EQ(cUserData::user().gold, gold + 5000);
    EXPECT_NE(titles().front(), "每日登录");
    EXPECT_TRUE(cUserData::user().task_flag) << "a main mission waits on the other tab";

    tapOn("Tab_Main_Mission");
    pass(0.1);
    look("missions-main");
    const std::string first = titles().front();
    tapOn(row(0).get<Widget>("Button_Receive"));
    EXPECT_NE(titles().front(), first);

    // The deeds change at the server before the push, which is what tells the open window to look
    // again. Five is exactly the goal of 联赛日, so it becomes claimable and moves to the front.
    server.user("1")->today().set("deeds", {{"23", 5}});
    server.push("notify.GameInfoNotify", {{"new_task_finish", 1}});
    pass(0.2);
    tapOn("Tab_Daily_Mission");
    EXPECT_EQ(titles().front(), "联赛日");
    tapOn("Mission_Information/Button_Close");
    pass(0.1);
    EXPECT_TRUE(isShown("Mission/Icon_Prompt_Point"));
}

TEST_F(TaskTest, ClaimableOnesComeFirstAndShowTwoRewards)
{
    constexpr int generous = 99;
    // Values share their content, so without copy() the set() calls below would change mission 1
    // itself.
    const Value mission = global_data::main_task["1"].copy();
    for (const auto& [column, amount] : {std::pair("Gold", "5000"), {"Diamond", "20"}, {"item", "406014,5"}})
        mission.set(column, amount);
    global_data::main_task.set(generous, mission);
    // Claimable missions come first, and ids ascend within each group: 1007 is sent before 1003
    // but shown after it, then 1001 and 1013 follow.
    open(Value::list({task(1001), task(1007, 1, 1), task(1003, 1, 7), task(1013)}),
        Value::list({task(generous)}));
    look("missions-mixed");
    EXPECT_THAT(titles(), ElementsAre("联赛日", "全明星之夜", "每日登录", "点石成金"));
    EXPECT_TRUE(isShownIn(row(0), "Button_Receive") && !isShownIn(row(0), "Button_Go"));
    EXPECT_TRUE(isShownIn(row(2), "Button_Go") && !isShownIn(row(2), "Button_Receive"));
    EXPECT_EQ(row(0).get<Widget>("Label_Detail_0").text(), "7/5");
    EXPECT_EQ(row(0).get<Widget>("Label_Exp_Number").text(), "30");
    EXPECT_EQ(row(0).get<Widget>("Label_Gold_Number").text(), "10000");
    EXPECT_TRUE(isShownIn(row(0), "Image_Icon"));
    // A mission that pays a thing reuses the gold label for the count and hides the icon.
    EXPECT_EQ(row(3).get<Widget>("Label_Gold_Number").text(), "3") << "the thing";
    EXPECT_FALSE(isShownIn(row(3), "Image_Icon"));

    // Both replies must be in place before the tap. The claim uses up 5 of the 7, so 1003 comes
    // back with value 2 and nothing to claim; the new list also has 1001 reached once, which puts
    // it in front.
    server.setReply("task.GetDailyTaskRewardRes", {{"task_info", task(1003, 0, 2)}});
    tell(Value::list({task(1001, 1), task(1007, 1, 1), task(1003, 0, 2), task(1013)}),
        Value::list({task(generous)}));
    tapOn(row(0).get<Widget>("Button_Receive"));
    EXPECT_THAT(titles(), ElementsAre("每日登录", "全明星之夜", "联赛日", "点石成金"))
        << "it begins anew, and counts for another";

    tapOn("Tab_Main_Mission");
    EXPECT_EQ(row(0).get<Widget>("Label_Gold_Number").text(), "5") << "replaces gold and diamonds";
    open(Value::list());
    look("missions-none");
    EXPECT_TRUE(isShown("Main_Panel_Complete"));
    EXPECT_FALSE(cUserData::user().task_flag);
}

TEST_F(TaskTest, OpensWhereSomethingCanBeTaken)
{
    // The meal comes in the reward list and counts as claimable although its reached is 0.
    const Value none = Value::list(), meal = Value::list({task(1501)});
    const struct {
        int daily, main; // how often each was done
        Value rewards;
        // The main tab opens only if it alone has something to claim; a claimable daily mission, a
        // meal or nothing at all leads to the daily tab.
        std::string opens;
    } rows[]{{0, 1, none, "main"}, {1, 0, none, "daily"}, {1, 1, none, "daily"}, {0, 0, none, "daily"},
        {0, 1, meal, "daily"}};
    for (const auto& [daily, main, rewards, opens] : rows) {
        open(Value::list({task(1001, daily)}), Value::list({task(1, main)}), rewards);
        // The last title is compared because a meal would stand before 1001 on the daily tab.
        EXPECT_EQ(titles().back() == "每日登录" ? "daily" : "main", opens) << daily << main << rewards.size();
    }
}

TEST_F(TaskTest, EachMissionLeadsToWhereItIsDone)
{
    using enum scene_mode;
    for (const scene_mode mode :
        {pve_JRV, pve_SANGUO, scout, east_west, pvp, player_cover, equip, power_up, shop})
        SceneManager::registerScene(mode, [mode](const Value&, const Value& second) {
            // The stub's name records the target as mode number, space and parameter text, so an
            // expected "7 " means mode 7 with an empty text.
            return std::make_shared<BasicScene>(std::to_string(int(mode)) + " " + second.text());
        });
    std::vector<int> bought;
    game_common::hooks().exchangeLayer.showExchange = [&](int what) { bought.push_back(what); };
    // at() counts from 1, so at(size()) is the last stage of the list, the one that 1003 and 1004
    // must open; the list may not be empty.
    const auto newest = [&](const char* list) {
        Actions::JRVStageMapReq();
        const Value stages = SceneManager::getKeepData("JRVStageMapRes")[list];
        return "5 " + stages.at(stages.size())["stage_id"].text();
    };
    const std::string town = "MainScene";
    const std::pair<int, std::string> cases[]{{1, "5 "}, {4, "6 "}, {5, "7 "},
        {1003, newest("normal_stage_info_vec")}, {1004, newest("elite_stage_info_vec")}, {1005, "7 "},
        {1006, town}, {1007, "4 "}, {1008, "8 "}, {1010, "2 "}, {1011, "6 "}, {1012, "9 "}, {1013, town},
        {1014, town}, {1015, "12 "}, {1016, "8 "}, {1017, "16 "}, {1018, "12 "}};
    for (const auto& [id, leadsTo] : cases) {
        const bool isMain = id < 1000;
        const Value tasks = Value::list({task(id)}), none = Value::list();
        open(isMain ? none : tasks, isMain ? tasks : none);
        // Nothing here is claimable, so the window opens on the daily tab and a main mission needs
        // the switch.
        if (isMain)
            tapOn("Tab_Main_Mission");
        tapOn(row(0).get<Widget>("Button_Go"));
        pass(1);
        EXPECT_EQ(stage::runningScene()->name(), leadsTo) << id;
        // Missions done in town leave its scene running; after the others it has to be entered
        // again for the next round.
        if (leadsTo != town)
            enter();
    }
    EXPECT_THAT(bought, ElementsAre(1, 2));
}

TEST_F(TaskTest, ANewLevelIsCelebratedOnce)
{
    open();
    const auto popups = [] { return stage::runningScene()->children().size(); };
    const std::size_t before = popups();
    // With the user at level 10 the events carry 11, 11 and 12. The repeat adds no second popup,
    // and the last event updates the open one to read 10 and 12.
    const int level = kept::userLevel() + 1;
    SceneManager::notifyUpdateUI("new_level_event", level);
    SceneManager::notifyUpdateUI("new_level_event", level);
    EXPECT_EQ(popups(), before + 1);
    SceneManager::notifyUpdateUI("new_level_event", level + 1); // two missions were claimed at once
    EXPECT_EQ(popups(), before + 1);
    EXPECT_EQ(text("Text_Level1_Old"), std::to_string(level - 1));
    EXPECT_EQ(text("Text_Level1_New"), std::to_string(level + 1));
    SceneManager::notifyUpdateUI("closeLevelUp");
    EXPECT_EQ(popups(), before);
}

TEST_F(TaskTest, TheTutorialShowsOneMission)
{
    // The state is set before the window opens, which must already find the guide running: it then
    // leaves out the meal and locks the list against touches.
    GuideManager::state() = {.modeSection = GuideManager::mode::daily_task};
    open(Value::list({task(1001), task(1005)}), Value::list({task(1, 1)}), Value::list({task(1501)}));
    look("missions-guide");
    EXPECT_THAT(titles(), ElementsAre("每日登录", "出征三国")) << "without the meal";
    EXPECT_FALSE(widget("Mission_Information/ScrollView").touchable());
    EXPECT_FALSE(GuideManager::state().guideLayer.expired());
    GuideManager::removeGuide();
    tapOn("Mission_Information/Button_Close");
    pass(1);
    EXPECT_FALSE(stage::runningScene()->findNode("Mission_Information"));
}

}
