// Who is active gets points for it, and boxes that open at certain points. Both begin anew each day.
#include <algorithm>

#include "server/deeds.h"
#include "server/events.h"
#include "server/tables.h"

namespace server {

namespace {

constexpr int activeness = 20011;
constexpr int ready = 1, taken = 2; // states of a box; nothing is said of others

Value takenBoxes(const User& user)
{
    return begun(user.today(), "active_boxes", Value::record());
}

int stateOf(const User& user, const Value& id, const Value& box)
{
    if (takenBoxes(user)[id])
        return taken;
    return activePoints(user) >= box["total_price"].integer() ? ready : 0;
}

Value describe(const User& user)
{
    const Value boxes = Value::list(), tasks = Value::list();
    for (const auto& [id, box] : table("vitality_shop").fields())
        if (const int state = stateOf(user, id, box); state != 0)
            boxes.push({{"key", Value(id).number()}, {"value", state}});
    for (const auto& [id, task] : table("vitality").fields()) {
        const Goal goal(task["conditions"]);
        tasks.push({{"task_id", Value(id).number()}, {"value", std::min(goal.progress(user), goal.target)}});
    }
    return {{"item_list", boxes}, {"task_list", tasks}};
}

Value take(const User& user, const Value& request)
{
    const Value id = request["item_id"];
    const Value box = require(table("vitality_shop")[id], Refusal::noSuchTask);
    const int state = stateOf(user, id, box);
    require(state != taken, Refusal::rewardIsTaken);
    require(state == ready, Refusal::notEnoughActivity);
    takenBoxes(user).set(id.number(), true);
    return user.give(amounts(box["item_id"], box["num"]));
}

bool hasReward(const User& user)
{
    for (const auto& [id, box] : table("vitality_shop").fields())
        if (stateOf(user, id, box) == ready)
            return true;
    return false;
}

const Event event{{.id = activeness, .hasReward = hasReward, .describe = describe, .take = take}};

}

}
