/*
 * Offers two meals, each in its own hours, from a small table that ties a task to its widgets. The
 * server's time decides whether a meal is open. The look of a button is settled when the page is
 * made, so eat() checks the hours again before it asks for the reward, and then updates button,
 * currency and news.
 */
#include "events/activity/meal_page.h"

#include <algorithm>

#include "core/text.h"
#include "events/activity/activitie_main_layer.h"
#include "events/claims.h"
#include "events/task_layer.h"
#include "foundation/data/global_data.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/tips/tips_layer.h"
#include "foundation/user/user_data.h"
#include "hub/town/meals.h"
#include "protocol/actions/events.h"
#include "protocol/actions/user.h"

namespace {

std::string clockTime(int minute)
{
    const std::string minutes = minute % 60 == 0 ? "00" : std::to_string(minute % 60);
    return std::to_string(minute / 60) + ":" + minutes;
}

}

struct MealPage::Meal {
    int task;
    std::string_view times, power, button;
};
const MealPage::Meal MealPage::meals[2]{
    {meals::lunch, "Label_Lunch_3", "Label_Power_Lunch", "Button_Receive_Lunch"},
    {meals::supper, "Label_Supper_3", "Label_Power_Supper", "Button_Receive_Supper"},
};

MealPage::MealPage(ActivitieMainLayer& shownIn)
    : ActivityPage(shownIn, "Activitie_Meal.json")
{
    for (const Meal& meal : meals) {
        const meals::Times times = meals::timesOf(meal.task);
        get<Widget>(meal.times).setText(clockTime(times.from) + " - " + clockTime(times.to));
        get<Widget>(meal.power).setText(global_data::reward_task[meal.task]["HP"].text());
        // The reference stays good after the loop because meals is a static array.
        get<Widget>(meal.button).onTap([this, &meal] { eat(meal); });
        show(meal);
    }
}

void MealPage::show(const Meal& meal)
{
    // If the time can't be had, only a taken meal is marked. Otherwise the button keeps the look
    // of the layout, and a tap is left to eat() to judge.
    const bool knowsTime = Actions::ServerTimeReq();
    auto& button = get<Widget>(meal.button);
    if (meals::isTaken(meal.task))
        claims::show(button, claims::State::claimed);
    else if (knowsTime && !meals::timesOf(meal.task).hold(cUserData::serverNow()))
        claims::show(button, claims::State::outOfReach, "领取");
}

bool MealPage::hasNews() const
{
    return std::ranges::any_of(meals, [](const Meal& meal) {
        return !meals::isTaken(meal.task) && meals::timesOf(meal.task).hold(cUserData::serverNow());
    });
}

void MealPage::eat(const Meal& meal)
{
    if (!meals::timesOf(meal.task).hold(cUserData::serverNow()))
        return tips_layer::createFadeTips("领取时间已经过期");
    if (!Actions::GetRewardTaskRewardReq(meal.task))
        return;
    claims::show(get<Widget>(meal.button), claims::State::claimed);
    Actions::currencyReq(Value::list({Actions::CURRENCY_ID::team_exp}));
    window.markNews();
    // hasNews refers to the user's own task_flag, so the assignment changes that flag. If it is
    // already off nothing is asked, and if the request fails it stays on.
    if (bool& hasNews = cUserData::user().task_flag; hasNews && Actions::TaskInfoReq()) // it stood there, too
        hasNews = TaskLayer::isAnyClaimable(SceneManager::getKeepData("TaskInfoRes"));
}
