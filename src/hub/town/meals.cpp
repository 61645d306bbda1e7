/*
 * Tells whether a meal can be fetched now, by joining the task status that the server sent with
 * the hours in the reward table.
 */
#include "hub/town/meals.h"

#include "core/clock.h"
#include "foundation/data/global_data.h"
#include "foundation/data/table_cells.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/user/lists.h"

namespace meals {

namespace {

constexpr std::string_view offered = "TaskStatusDoing", taken = "TaskStatusClose";

Value taskOf(int meal)
{
    return Global_Config::getTableCell(SceneManager::getKeepData("RewardTaskInfoRes"), "task_id", meal);
}

}

bool Times::hold(double serverTime) const
{
    // The server's moment is read in the device's time zone, so the window follows the user's
    // local day.
    const clocks::Date now = clocks::date(std::int64_t(serverTime), clocks::Zone::device);
    const int seconds = now.hour * 3600 + now.minute * 60 + now.second;
    // With 720 to 840 this holds from 12:00:00 to 14:00:00, and no longer at 14:00:01.
    return 60 * from <= seconds && seconds <= 60 * to;
}

// The table tells them in seconds.
Times timesOf(int meal)
{
    const Value window = global_data::cells(global_data::reward_task[meal]["Receive"]);
    if (window.size() < 3)
        return {0, -1}; // never
    // Whole minutes are kept: 43200 becomes 720.
    return {window.at(2).integer() / 60, window.at(3).integer() / 60};
}

bool isTaken(int meal)
{
    return taskOf(meal)["status"] == Value(taken);
}

}

bool isMealTime(double serverTime)
{
    // Status and hours have to agree for the same meal; one is enough.
    for (const int meal : {meals::lunch, meals::supper})
        if (meals::taskOf(meal)["status"] == Value(meals::offered) && meals::timesOf(meal).hold(serverTime))
            return true;
    return false;
}
