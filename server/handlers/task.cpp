// The missions, and the meals: at noon and in the evening the user is given action points.
#include <algorithm>

#include "core/text.h"
#include "foundation/data/unlock_ids.h"
#include "server/deeds.h"
#include "server/handlers.h"
#include "server/tables.h"

namespace server {

namespace {

struct Meal {
    int id; // in the table `reward_task`
    // Key of the flag in user.today() that marks the meal as eaten.
    std::string_view taken;
};
constexpr Meal meals[]{{1501, "had_lunch"}, {1502, "had_dinner"}};

// The status knows only whether the meal was eaten today, not whether it is being served now.
Value told(const User& user, const Meal& meal)
{
    return {
        {"task_id", meal.id}, {"status", user.today()[meal.taken] ? "TaskStatusClose" : "TaskStatusDoing"}};
}

// Lists both meals at any hour, unlike servedMeals, which leaves out those eaten or not being
// served.
Value showMeals(const User& user, const Value&)
{
    const Value tasks = Value::list();
    for (const Meal& meal : meals)
        tasks.push(told(user, meal));
    return {{"reward_task_vec", tasks}};
}

bool isServed(const User& user, const Value& row)
{
    const clocks::Date now = user.world.clock.date();
    // Seconds since midnight, the unit of the table's window: half past twelve is 12 * 3600 + 30 *
    // 60 = 45000.
    const double seconds = now.hour * 3600 + now.minute * 60 + now.second;
    const auto window = text::split(row["Receive"].text(), ",");
    // The second and third parts are the start and the end, and both ends count as served. A
    // window of 43200 to 50400 includes 45000.
    return Value(window.at(1)).number() <= seconds && seconds <= Value(window.at(2)).number();
}

Value eat(const User& user, const Value& request)
{
    for (const Meal& meal : meals) {
        if (request["task_id"] != Value(meal.id))
            continue;
        const Value row = table("reward_task")[meal.id];
        // Asked before the hour, so whoever has eaten hears that and not that it is the wrong
        // time.
        require(!user.today()[meal.taken], Refusal::taskRewardIsTaken);
        require(isServed(user, row), Refusal::notMealTime);
        // Has to be set before the reply is built, since told reads this flag for the status.
        user.today().set(meal.taken, true);
        const Value points = user.give(Value::list({{{"res_id", id::actionPoints}, {"res_val", row["HP"]}}}));
        return {{"task_info", told(user, meal)}, {"items", points}};
    }
    // Reached only when the id matches neither meal.
    throw Refusal::noSuchTask;
}

// --- missions, each of which pays once: the main ones for ever, those of the day anew each day

struct Missions {
    std::string_view table;
    bool areOfToday;

    // Gives the stored record, not a copy, for payMission writes into it. Its keys are mission ids
    // as text; those of the day lie in user.today(), the others in the user's lasting `task`
    // record.
    Value paid(const User& user) const
    {
        return begun(areOfToday ? user.today() : user["task"], "missions_paid", Value::record());
    }
};
constexpr Missions mainMissions{"main_task", false}, dailyMissions{"daily_task", true};

// An edition that lacks the place for a mission names no conditions for it.
Value unpaid(const User& user, const Missions& missions)
{
    // Missions not yet reached are listed too; only paid ones and those without conditions are
    // left out.
    const Value all = Value::list();
    for (const auto& [id, mission] : table(missions.table).fields())
        if (!mission["Conditions"].text().empty() && !missions.paid(user).has(id))
            all.push(toldTask(user, id, mission, false));
    return all;
}

Value servedMeals(const User& user)
{
    const Value served = Value::list();
    for (const Meal& meal : meals)
        if (!user.today()[meal.taken] && isServed(user, table("reward_task")[meal.id]))
            served.push(told(user, meal));
    return served;
}

Value showMissions(const User& user, const Value&)
{
    return {{"main_task_vec", unpaid(user, mainMissions)}, {"daily_task_vec", unpaid(user, dailyMissions)},
        {"reward_task_vec", servedMeals(user)}};
}

Value rewardsOf(const Value& mission)
{
    const Value rewards = Value::list();
    // Columns with nothing or less in them give no entry, so the client is not told of empty
    // rewards.
    for (const auto& [column, id] : {std::pair("Team_EXP", id::userExperience), std::pair("Gold", id::gold),
             std::pair("Diamond", id::diamonds), std::pair("HP", id::actionPoints)})
        if (const int amount = mission[column].integer(); amount > 0)
            rewards.push({{"res_id", id}, {"res_val", amount}});
    // One thing at most, written as id and number. A text of "2001,3" gives three of 2001; a text
    // without exactly two parts gives nothing.
    const auto thing = text::split(mission["item"].text(), ",");
    if (thing.size() == 2)
        rewards.push({{"res_id", Value(thing[0]).number()}, {"res_val", Value(thing[1]).number()}});
    return rewards;
}

Value payMission(const User& user, const Missions& missions, const Value& id)
{
    const Value mission = require(table(missions.table)[id], Refusal::noSuchTask);
    user.needsUnlocked(unlock_ids::missions);
    // The paid mark is looked up before the goal, so a second request is refused as taken even
    // though the goal is still reached.
    require(!missions.paid(user).has(id.text()), Refusal::taskRewardIsTaken);
    require(Goal(mission["Conditions"]).isReached(user), Refusal::taskIsNotDone);
    // Marked before the reward is given, under the same text key that unpaid looks for.
    missions.paid(user).set(id.text(), true);
    // Braced lists are evaluated from left to right, so the reward is given before the mission is
    // told.
    return {{"items", user.give(rewardsOf(mission))}, {"task_info", toldTask(user, id, mission, true)}};
}

const Handlers handlers{
    {"task.TaskInfoReq", showMissions},
    {"task.GetTaskRewardReq",
        [](const User& user, const Value& request) {
            return payMission(user, mainMissions, request["task_id"]);
        }},
    {"task.GetDailyTaskRewardReq",
        [](const User& user, const Value& request) {
            return payMission(user, dailyMissions, request["task_id"]);
        }},
    {"task.RewardTaskInfoReq", showMeals},
    {"task.GetRewardTaskRewardReq", eat},
};

// Adds the meals that can be eaten now to the progress told for each unpaid mission of both kinds.
const News news{[](const User& user, const Value& summary) {
    int waiting = int(servedMeals(user).size());
    for (const Missions& missions : {mainMissions, dailyMissions})
        for (const Value& task : unpaid(user, missions))
            waiting += task["cur_idx"].integer();
    // Until missions are unlocked the count is told as 0, waiting meals included.
    const bool canSee = user.hasUnlocked(unlock_ids::missions);
    summary.set("new_task_finish", canSee ? waiting : 0);
}};

}

}
