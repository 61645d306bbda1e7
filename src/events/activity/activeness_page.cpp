/*
 * Shows how many activity points the user has, the boxes he can open with them and the tasks that
 * bring more. The constructor asks the server first and leaves the page empty if that fails.
 * Points and tables decide whether a box is reached, while the member `boxes` remembers which are
 * taken. Tapping a box opens a popup with its contents; claiming there updates `boxes`, and the
 * box and the window's news marks are then drawn from it.
 */
#include "events/activity/activeness_page.h"

#include <algorithm>
#include <iterator>

#include "core/text.h"
#include "engine/layouts/layout.h"
#include "engine/widgets/bars.h"
#include "engine/widgets/scroll_view.h"
#include "events/activity/activitie_main_layer.h"
#include "events/claims.h"
#include "foundation/data/event_ids.h"
#include "foundation/data/global_data.h"
#include "foundation/data/table_cells.h"
#include "foundation/effects/effects.h"
#include "foundation/icons/icon_manager.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/screens/controls.h"
#include "foundation/tips/tips_layer.h"
#include "foundation/user/kept.h"
#include "foundation/user/lists.h"
#include "protocol/actions/events.h"
#include "protocol/actions/shops.h"
#include "protocol/actions/user.h"
#include "protocol/mode_entries.h"

namespace {

constexpr int taken = 2;  // the state of a box
constexpr int light = 1;  // the tag of the effect on a box
constexpr int places = 3; // for what a box holds
constexpr double rowGap = 6;

// --- where tasks are done, by their column `goto`

struct Way {
    int code;
    void (*go)(ActivitieMainLayer& window);
};
// Codes are looked up one by one, so their order doesn't matter. A task whose code isn't here gets
// a button that does nothing.
constexpr Way ways[]{
    {2, [](ActivitieMainLayer&) { SceneManager::tranforScene(scene_mode::player_cover); }},
    {3, [](ActivitieMainLayer& window) { window.removeSelf(); }},
    {5, [](ActivitieMainLayer&) { sceneMainMenu::openPVEMap(); }},
    {6, [](ActivitieMainLayer&) { Actions::ScoutInfoReq(); }}, // the reply opens the scouts' screen
    {7, [](ActivitieMainLayer&) { sceneMainMenu::openSanGuo(); }},
    {8, [](ActivitieMainLayer&) { sceneMainMenu::pvpRequest(); }},
    {9, [](ActivitieMainLayer&) { sceneMainMenu::openEquip(); }},
    {10, [](ActivitieMainLayer&) { sceneMainMenu::openSkills(); }},
    {12, [](ActivitieMainLayer&) { sceneMainMenu::openDrinkFactory(); }},
    {16, [](ActivitieMainLayer&) { sceneMainMenu::openJRVStore(); }},
    {19, [](ActivitieMainLayer&) { sceneMainMenu::openTrials(); }},
    {20, [](ActivitieMainLayer&) { sceneMainMenu::openBackToBack(); }},
};

// --- the tables

double pointsFor(const Value& task)
{
    return global_data::cells(task["item_num"]).at(1).number();
}

double pointsNow()
{
    return kept::userInfo()["active_point"].number();
}

double pointsInAll()
{
    double sum = 0;
    for (const Value& task : global_data::vitality)
        sum += pointsFor(task);
    return sum;
}

// Takes the maximum, so the rows of the table may stand in any order. It is 0 for an empty table.
double pointsForLastBox()
{
    double most = 0;
    for (const Value& box : global_data::vitality_shop)
        most = std::max(most, box["total_price"].number());
    return most;
}

}

ActivenessPage::ActivenessPage(ActivitieMainLayer& shownIn)
    : ActivityPage(shownIn, "Activitie_Active.json")
{
    // On failure `boxes` stays nothing, and hasNews then reports no news.
    if (!Actions::OptActivityInfoReq(event_ids::activeness))
        return;
    // A list of its own, since claim may append to it.
    boxes = Value::list();
    for (const Value& box : SceneManager::getKeepData("OptActivityInfoRes")["activity_info"]["item_list"])
        boxes.push(box);
    showPoints();
    for (const auto& [id, box] : global_data::vitality_shop.fields())
        addBox(id, box);
    showTasks();
}

// Text and bar have different measures: the text compares with the points of all tasks, the bar
// with the dearest box. With 60 points, tasks worth 150 and a last box at 120, the text reads
// 60/150 and the bar stands at 50 percent.
void ActivenessPage::showPoints()
{
    get<Widget>("Label_5").setText(text::number(pointsNow()) + "/" + text::number(pointsInAll()));
    auto& place = get<Widget>("Box_Bar");
    const auto bar = inMiddle(place, std::make_shared<LoadingBar>("Today-Activeness-Avatar-Progress-ip.png"));
    const double last = pointsForLastBox();
    // Guards against dividing by zero when no box has a price.
    bar->setPercent(last > 0 ? pointsNow() * 100 / last : 0);
    place.setOpacity(0);
}

// --- the boxes

bool ActivenessPage::isReached(const Value& box)
{
    // Having exactly the price is enough.
    return box["total_price"].number() <= pointsNow();
}

// A box that has no entry counts as not taken.
bool ActivenessPage::isTaken(const Value& id) const
{
    return Global_Config::getTableCell(boxes, "key", id)["value"] == Value(taken);
}

bool ActivenessPage::hasNews() const
{
    for (const auto& [id, box] : global_data::vitality_shop.fields())
        if (boxes && isReached(box) && !isTaken(id))
            return true;
    return false;
}

void ActivenessPage::addBox(const Value& id, const Value& box)
{
    // The layout names its boxes by price: the one for 30 points is Box_30. A changed price in the
    // table therefore needs a matching name there.
    auto& picture = maybe<Image>("Box_" + box["total_price"].text());
    // Id and row are copied, because the tap comes long after the constructor's loop has ended.
    picture.onTap([this, id, box] { window.openPopup([this, id, box] { return offerOf(id, box); }); });
    showBox(id, box);
}

// A box that can be opened is drawn by its effect.
void ActivenessPage::showBox(const Value& id, const Value& box)
{
    auto& picture = maybe<Image>("Box_" + box["total_price"].text());
    // Three states: not reached shows the closed chest, reached and not taken shows the effect,
    // taken shows the open chest. A box not yet reached can still be tapped, so its contents can
    // be seen beforehand.
    const bool isOpen = isTaken(id), isReady = isReached(box) && !isOpen;
    const Value chests = global_data::cells(box["state"]); // closed and open
    picture.setPicture(chests.at(isOpen ? 2 : 1).text());
    picture.setOpacity(isReady ? 0 : 255);
    picture.setTouchable(!isOpen);
    // The box is drawn again after a claim, so an effect from before has to go first.
    picture.removeChild(light);
    if (isReady)
        if (const auto effect = inMiddle(picture, cFX::createBoxLighting(cFX::boxClip(chests.at(1).text()))))
            effect->setTag(light);
}

std::shared_ptr<Node> ActivenessPage::offerOf(const Value& id, const Value& box)
{
    const auto popup = std::make_shared<BasicLayer>("Activitie_Active_Gift.json");
    popup->get<Widget>("Image_Background/Button_close").onTap([&shown = *popup] { shown.removeSelf(); });
    popup->get<Widget>("Label_1_0").setText(box["total_price"].text());
    const Value things = global_data::cells(box["item_id"]), counts = global_data::cells(box["num"]);
    for (std::size_t n = 1; n <= places; ++n) {
        auto& place = popup->get<Widget>("Reward/Gift_" + std::to_string(n) + "_Plus");
        // Places beyond the number of things are hidden.
        place.setVisible(bool(things.at(n)));
        claims::showReward(place.get<Widget>("Icon_Goods"), things.at(n));
        place.get<Widget>("Icon_Gold").setVisible(false);
        place.get<Widget>("Text_Number").setText(counts.at(n).text());
    }
    // Fewer of them stand in the middle, too.
    auto& row = popup->get<Widget>("Reward");
    // The distance between neighbouring places. The things fill them from the left, so the row
    // moves right by half a step for each one missing: at a step of 100, two things shift it by 50
    // and one by 100.
    const double step
        = row.get<Widget>("Gift_2_Plus").position().x - row.get<Widget>("Gift_1_Plus").position().x;
    row.setPosition(row.position() + Vec2{step * (places - double(things.size())) / 2, 0});

    auto& button = popup->get<Widget>("Button_Receive_Lunch");
    // Captures the popup by reference: a shared pointer held by its own button would keep it alive
    // for good. The claim comes before the removal, which may destroy this handler together with
    // its copies of id and row.
    button.onTap([this, &shown = *popup, id, box] {
        claim(id, box);
        shown.removeSelf();
    });
    // The popup also opens for boxes out of reach, so the button depends on the points.
    setAvailable(button, isReached(box));
    return popup;
}

void ActivenessPage::claim(const Value& id, const Value& box)
{
    // If the request fails, nothing changes: the box stays closed and the popup's caller still
    // closes it.
    if (!Actions::TakeOptActivityRewardReq(event_ids::activeness, id))
        return;
    // The entry is changed, or added if there was none, before the box is redrawn and the news are
    // marked, as both ask isTaken.
    if (const Value known = Global_Config::getTableCell(boxes, "key", id))
        known.set("value", taken);
    else
        boxes.push({{"key", id.number()}, {"value", taken}});
    showBox(id, box);
    if (const Value rewards = SceneManager::getKeepData("TakeOptActivityRewardRes"))
        tips_layer::createGetCodeTips(rewards);
    window.markNews();
    Actions::currencyReq(Value::list());
}

// --- the tasks

// Those that are done come last.
void ActivenessPage::showTasks()
{
    const Value told = SceneManager::getKeepData("OptActivityInfoRes")["activity_info"]["task_list"];
    // Two passes over the table, first for open tasks and then for finished ones. A task the
    // server didn't mention is left out of both.
    for (const bool areDone : {false, true})
        for (const auto& [id, task] : global_data::vitality.fields()) {
            const Value known = Global_Config::getTableCell(told, "task_id", id);
            const double progress = known["value"].number();
            // The second cell of the conditions is the amount needed.
            const double target = global_data::cells(task["conditions"]).at(2).number();
            if (known && (progress >= target) == areDone)
                addTask(task, progress, target);
        }
    get<ScrollView>("ScrollView_Level_Up").lineUp(rowGap);
}

void ActivenessPage::addTask(const Value& task, double progress, double target)
{
    const auto row = layouts::get("Activitie_Active_Unit.json");
    row->get<Widget>("Label_Diamond").setText(task["details"].text());
    row->get<Widget>("Label_Level").setText(text::number(pointsFor(task)));
    row->get<Widget>("Label_28").setText(text::format("积分（已完成%s/%s）", {progress, target}));
    auto& icon = row->get<Widget>("Background_Icon_1");
    icon.get<Widget>("Icon_Add_Background").setVisible(false);
    icon.get<Widget>("Label_31").setVisible(false);
    icon.get<Image>("Icon_Quality_White").setPicture(task["icon"].text());
    auto& button = row->get<Widget>("Button_Receive");
    // Only the code is copied; the way is looked up when the button is tapped.
    button.onTap([this, code = task["goto"].integer()] {
        const auto* const way = std::ranges::find(ways, code, &Way::code);
        if (way != std::end(ways))
            way->go(window);
    });
    // A finished task shows a label of completion in place of the way to it.
    if (progress >= target)
        claims::show(button, claims::State::claimed, "已完成");
    get<ScrollView>("ScrollView_Level_Up").add(row);
}
