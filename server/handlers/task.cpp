// The meals: at noon and in the evening the user is given action points.
#include "core/text.h"
#include "server/handlers.h"
#include "server/tables.h"

namespace server {

namespace {

struct Meal {
    int id; // in the table `reward_task`
    std::string_view taken;
};
constexpr Meal meals[]{{1501, "had_lunch"}, {1502, "had_dinner"}};

Value told(const User& user, const Meal& meal)
{
    return {
        {"task_id", meal.id}, {"status", user.today()[meal.taken] ? "TaskStatusClose" : "TaskStatusDoing"}};
}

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
    const double seconds = now.hour * 3600 + now.minute * 60 + now.second;
    const auto window = text::split(row["Receive"].text(), ",");
    return Value(window.at(1)).number() <= seconds && seconds <= Value(window.at(2)).number();
}

Value eat(const User& user, const Value& request)
{
    for (const Meal& meal : meals) {
        if (request["task_id"] != Value(meal.id))
            continue;
        const Value row = table("reward_task")[meal.id];
        require(!user.today()[meal.taken], Refusal::taskRewardIsTaken);
        require(isServed(user, row), Refusal::notMealTime);
        user.today().set(meal.taken, true);
        const Value points = user.give(Value::list({{{"res_id", id::actionPoints}, {"res_val", row["HP"]}}}));
        return {{"task_info", told(user, meal)}, {"items", points}};
    }
    throw Refusal::noSuchTask;
}

const Handlers handlers{
    {"task.RewardTaskInfoReq", showMeals},
    {"task.GetRewardTaskRewardReq", eat},
};

}

}
