// Who is active gets points for it, and boxes that open at certain points. Both begin anew each day.
#include <algorithm>

#include "foundation/data/event_ids.h"
#include "server/deeds.h"
#include "server/events.h"
#include "server/tables.h"

namespace server {

namespace {

// What has been taken stands in the record of the day, so the boxes can be taken again on the
// next. total_price is a mark that the day's points must reach; nothing is paid.
const RowRewards boxes{
    .table = "vitality_shop",
    .taken = [](const User& user) { return begun(user.today(), "active_boxes", Value::record()); },
    .isEarned
    = [](const User& user, const Value& box) { return activePoints(user) >= box["total_price"].integer(); },
    .tooEarly = Refusal::notEnoughActivity,
};

Value describe(const User& user)
{
    const Value tasks = Value::list();
    for (const auto& [id, task] : table("vitality").fields()) {
        const Goal goal(task["conditions"]);
        // Progress is capped at the goal: 5 of 3 is shown as 3.
        tasks.push({{"task_id", Value(id).number()}, {"value", std::min(goal.progress(user), goal.target)}});
    }
    return {{"item_list", boxes.states(user)}, {"task_list", tasks}};
}

// The reward mark, the list and the taking all go through `boxes`, so they agree on what is
// earned.
const Event event{{
    .id = event_ids::activeness,
    .hasReward = [](const User& user) { return boxes.canTakeAny(user); },
    .describe = describe,
    .take = [](const User& user, const Value& request) { return boxes.take(user, request["item_id"]); },
}};

}

}
