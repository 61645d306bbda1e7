/*
 * Shows the missions of the chosen tab with their progress, leads the user to where they are done
 * and claims their rewards. The lists live in the kept TaskInfoRes reply. The tabs, claims and
 * news all end in showList, which builds the rows anew from that reply and sets the flag for the
 * red dot. During the tutorial the list can't be scrolled, and the guide points first at the
 * guided mission's button and, after a level-up, at the close button.
 */
#include "events/task_layer.h"

#include <algorithm>
#include <iterator>
#include <vector>

#include "core/text.h"
#include "events/reward_rows.h"
#include "foundation/data/global_data.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/screens/controls.h"
#include "foundation/screens/game_common.h"
#include "foundation/screens/mylib.h"
#include "foundation/user/lists.h"
#include "foundation/user/user_data.h"
#include "protocol/actions/events.h"
#include "protocol/actions/matches.h"
#include "protocol/actions/shops.h"
#include "protocol/actions/user.h"
#include "protocol/mode_entries.h"
#include "tutorial/guide_manager.h"
#include "tutorial/level_up_layer.h"

namespace {

namespace currency = Actions::CURRENCY_ID;
using reward_rows::Reward;

constexpr int mainTab = 1, dailyTab = 2;
constexpr int guidedMission = 1005; // in the Three Kingdoms
constexpr double rowGap = 5;

constexpr reward_rows::Places rewardPlaces{
    {{"Icon_Background_0", "Reward/Label_Exp_Number"}, {"Icon_Background", "Reward/Label_Gold_Number"}}};

// --- where missions are done

// The reply opens the scouts' screen.
void openScouting()
{
    Actions::ScoutInfoReq();
}

void buy(int what)
{
    game_common::hooks().exchangeLayer.showExchange(what);
}

// Links a mission's id to the screen where it is done. The lambdas capture nothing, which lets
// them be stored as plain function pointers.
struct Way {
    int task;
    void (*go)();
};
constexpr Way ways[]{
    {1, [] { sceneMainMenu::openPVEMap(); }},
    {2, [] { sceneMainMenu::openPVEMap(); }},
    {3, [] { sceneMainMenu::openPVEMap(); }},
    {4, openScouting},
    {5, [] { sceneMainMenu::openSanGuoMap(); }},
    {1003, [] { sceneMainMenu::openPVEMap(1); }},
    {1004, [] { sceneMainMenu::openPVEMap(2); }},
    {guidedMission, sceneMainMenu::openSanGuo},
    {1007, [] { Actions::AllStarStageMapReq(); }}, // this reply opens its screen, too
    {1008, sceneMainMenu::pvpRequest},
    {1010, [] { SceneManager::tranforScene(scene_mode::player_cover); }},
    {1011, openScouting},
    {1012, sceneMainMenu::openEquip},
    {1013, [] { buy(1); }}, // gold
    {1014, [] { buy(2); }}, // action points
    {1015, sceneMainMenu::openDrinkFactory},
    {1016, sceneMainMenu::pvpRequest},
    {1017, sceneMainMenu::openJRVStore},
    {1018, sceneMainMenu::openDrinkFactory},
};

// None where the user has to find his own way.
void (*wayTo(const Value& task))()
{
    const auto* const way = std::ranges::find(ways, task.integer(), &Way::task);
    return way == std::end(ways) ? nullptr : way->go;
}

// --- the missions

bool isClaimable(const Value& task)
{
    // Compares the steps rewarded with the steps reached: 1 of 2 can be claimed, 2 of 2 has
    // nothing waiting.
    return task["cur_award_idx"].number() < task["cur_idx"].number();
}

// Claimable missions come first, then lower ids. A claimable 1004 stands above an unfinished 1003,
// and two claimable ones are in the order of their ids.
bool comesBefore(const Value& a, const Value& b)
{
    if (isClaimable(a) != isClaimable(b))
        return isClaimable(a);
    return a["task_id"].number() < b["task_id"].number();
}

std::vector<Reward> amountsOf(const Value& mission)
{
    std::vector<Reward> amounts;
    for (const auto& [column, id] : {std::pair("Team_EXP", currency::team_exp),
             std::pair("Gold", currency::gold), std::pair("Diamond", currency::gem)})
        if (mission[column].number() != 0)
            amounts.push_back({id, mission[column]});
    return amounts;
}

std::shared_ptr<Widget> rowOf(const Value& mission)
{
    const auto row = reward_rows::create("Mission_Information_Item.json", mission["icon"]);
    row->get<Widget>("Label_Mission_Title").setText(mission["Name"].text());
    row->get<Widget>("Label_Detail").setText(mission["Details"].text());
    return row;
}

// As the server has told them. Rewards of the moment, as meals, stand above the missions.
constexpr std::string_view mainTasks = "main_task_vec", dailyTasks = "daily_task_vec",
                           rewardTasks = "reward_task_vec";

Value tasksIn(std::string_view list)
{
    return SceneManager::getKeepData("TaskInfoRes")[list];
}

// What the town's red dot has told of is to be seen at once. The tutorial's mission is one of the day.
int firstTab()
{
    // Rewards of the moment count as well, since they stand above the missions on both tabs.
    const bool paysToday
        = !tasksIn(rewardTasks).empty() || std::ranges::any_of(tasksIn(dailyTasks), isClaimable);
    const bool isElsewhere = !paysToday && std::ranges::any_of(tasksIn(mainTasks), isClaimable);
    // The main tab opens when something can be claimed there and nothing on the daily side. With
    // claims on both, with none at all or during the tutorial it is the daily tab.
    return isElsewhere && !GuideManager::isGuide() ? mainTab : dailyTab;
}

// A finished mission leaves the list.
void replaceTask(const Value& tasks, const Value& task)
{
    // Works on the list it is given, so that the next showList finds the change there. A mission
    // that isn't in the list is not added, because its place is then 0.
    if (task["status"] == Value("TaskStatusClose"))
        lists::remove(tasks, "task_id", task["task_id"]);
    else if (const std::size_t place = lists::placeOf(tasks, "task_id", task["task_id"]))
        tasks.setAt(place, task);
}

}

bool TaskLayer::isAnyClaimable(const Value& tasks)
{
    // Rewards of the moment have no progress to compare; being in the list is enough.
    return std::ranges::any_of(tasks[mainTasks], isClaimable)
        || std::ranges::any_of(tasks[dailyTasks], isClaimable) || !tasks[rewardTasks].empty();
}

TaskLayer::TaskLayer()
    : BasicLayer("Mission_Information.json")
    , list(get<ScrollView>("ScrollView"))
    , closeButton(get<Widget>("Button_Close"))
    , tabs({&get<Widget>("Tab_Main_Mission"), &get<Widget>("Tab_Daily_Mission")}, [this](int) {
        showList();
        // The new tab may have fewer rows, so the list goes back to its top instead of keeping the
        // old position.
        list.jumpTo({.y = 0});
    })
{
    cUserData::user().action_point = 0; // no match is about to begin
    // They change as soon as the finger is on them.
    for (const auto& [name, tab] :
        {std::pair("Tab_Main_Mission", mainTab), std::pair("Tab_Daily_Mission", dailyTab)})
        get<Widget>(name).onTouch([this, tab](TouchEvent event, const Touch&) {
            if (event == TouchEvent::began)
                tabs.choose(tab);
        });
    closeButton.onTap([this] { close(); });
    // Comes last, when the tabs and the close button have their handlers. The choice fills the
    // list through the callback given to tabs.
    tabs.choose(firstTab());
}

void TaskLayer::onEnter()
{
    BasicLayer::onEnter();
    // addMission has noted this row if the guided mission was among those shown. Without it, or
    // outside the tutorial, there is nothing to point at.
    const auto row = guidedMissionRow.lock();
    if (!row || !GuideManager::isGuide())
        return;
    list.reveal(*row); // the user can't scroll there
    GuideManager::guideMainScene(row->get<Widget>("Button_Go"));
}

void TaskLayer::close() const
{
    SceneManager::removeCurLayer();
    SceneManager::notifyUpdateUI("closeLayer");
    // The tutorial goes on in the main scene, so closing the window leads there.
    if (GuideManager::isGuide())
        SceneManager::tranforScene(scene_mode::main);
}

// --- the list

void TaskLayer::showList()
{
    const bool isGuide = GuideManager::isGuide();
    // During the tutorial rewards of the moment are left out, from the rows as well as from the
    // red dot.
    const Value missions = tasksIn(tabs.chosen() == mainTab ? mainTasks : dailyTasks),
                rewards = isGuide ? Value() : tasksIn(rewardTasks);
    // The town's red dot stays on for what waits on the other tab.
    cUserData::user().task_flag = isAnyClaimable(
        {{mainTasks, tasksIn(mainTasks)}, {dailyTasks, tasksIn(dailyTasks)}, {rewardTasks, rewards}});
    // The rows are made anew each time, so pointers to earlier ones must not be kept. The guided
    // mission's row is therefore held weakly.
    list.removeChildren();
    for (const Value& task : rewards)
        addRewardTask(task);
    for (const Value& task : mylib::sorted(missions, comesBefore))
        addMission(task);
    list.lineUp(rowGap);
    list.setTouchable(!isGuide);
    auto& complete = get<Widget>("Main_Panel/Main_Panel_Complete");
    complete.setText(tabs.chosen() == mainTab ? "主线任务都完成了" : "任务都完成了，明天再来吧");
    complete.setVisible(missions.empty() && tasksIn(rewardTasks).empty());
}

void TaskLayer::addRewardTask(const Value& task)
{
    const Value id = task["task_id"];
    const auto row = rowOf(global_data::reward_task[id]);
    // These rewards have no progress, amounts or place to go to, so the parts of a mission's row
    // that show them are hidden.
    for (const std::string_view part : {"Reward", "Label_Detail_0", "Icon_Background_0", "Button_Go"})
        row->get<Widget>(part).setVisible(false);
    auto& receive = row->get<Widget>("Button_Receive");
    receive.setVisible(true);
    receive.onTap([this, id] { claim(Actions::GetRewardTaskRewardReq, id); });
    list.add(row);
}

void TaskLayer::addMission(const Value& task)
{
    const Value id = task["task_id"];
    const Value mission = (tabs.chosen() == mainTab ? global_data::main_task : global_data::daily_task)[id];
    const auto row = rowOf(mission);
    // A mission with 3 of 5 done shows 3/5. Without a target in its conditions, the second number
    // is 0.
    row->get<Widget>("Label_Detail_0")
        .setText(text::format(
            "%d/%s", {task["value"].number(), reward_rows::target(mission["Conditions"]).value_or(0)}));

    // The amounts come first and a thing after them; that is the order in which the places are
    // given out.
    std::vector<Reward> rewards = amountsOf(mission);
    if (const auto thing = reward_rows::thing(mission["item"])) {
        rewards.push_back(*thing);
        reward_rows::showThing(*row, thing->id);
        // The thing's own icon takes the place of the mission's picture, which would otherwise
        // show along with it.
        row->get<Widget>("Image_Icon").setVisible(false);
    }
    reward_rows::showRewards(*row, rewardPlaces, rewards);

    auto& go = row->get<Widget>("Button_Go");
    auto& receive = row->get<Widget>("Button_Receive");
    // Go and Receive exclude each other: a claimable mission offers its reward, any other the way
    // there.
    go.setVisible(!isClaimable(task));
    if (const auto way = wayTo(id))
        go.onTap(way);
    else
        setAvailable(go, false);
    receive.setVisible(isClaimable(task));
    receive.onTap([this, id] {
        // The tab is read at the time of the tap. It still fits the row, since changing the tab
        // replaces all rows.
        claim(tabs.chosen() == mainTab ? Actions::GetTaskRewardReq : Actions::GetDailyTaskRewardReq, id);
    });
    if (id == Value(guidedMission))
        guidedMissionRow = row;
    list.add(row);
}

// What he has been given may count for other missions.
void TaskLayer::claim(const Actions::Request& request, const Value& task)
{
    if (!request(task))
        return;
    // task refers to the value held by the tapped button's handler, and showList takes that row
    // off the list. Nothing after this may read task.
    if (Actions::TaskInfoReq())
        showList();
    Actions::currencyReq(Value::list({currency::team_exp}));
}

// --- news

void TaskLayer::updateUI(std::string_view event, const Value& data)
{
    // The first three replies change the kept lists directly, without asking for them again.
    // Events not named here return before the list is rebuilt.
    if (event == "task.GetTaskRewardRes")
        replaceTask(tasksIn(mainTasks), data["task_info"]);
    else if (event == "task.GetDailyTaskRewardRes")
        replaceTask(tasksIn(dailyTasks), data["task_info"]);
    else if (event == "task.GetRewardTaskRewardRes")
        lists::remove(tasksIn(rewardTasks), "task_id", data["task_info"]["task_id"]);
    else if (event == "new_task_event")
        Actions::TaskInfoReq();
    else if (event == "new_level_event")
        levelUp = LevelUpLayer::celebrate(data.integer(), levelUp.lock());
    else if (event == "closeLevelUp")
        endCelebration();
    else
        return;
    showList();
}

void TaskLayer::endCelebration()
{
    // The popup may already be gone, as it is held weakly. The guide moves to the close button
    // afterwards, when the popup no longer covers it.
    if (const auto popup = levelUp.lock())
        popup->removeSelf();
    levelUp.reset();
    if (GuideManager::isGuide())
        GuideManager::guideMainScene(closeButton);
}
