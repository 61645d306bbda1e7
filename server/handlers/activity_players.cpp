// Who owns certain players is given something for each.
#include "server/events.h"
#include "server/tables.h"

namespace server {

namespace {

constexpr int gathering = 20012;
constexpr int ready = 1, taken = 2; // states of a reward; nothing is said of others

Value takenRewards(const User& user)
{
    return begun(user["activity"], "players_rewarded", Value::record());
}

int stateOf(const User& user, const Value& key, const Value& row)
{
    if (takenRewards(user)[key])
        return taken;
    return user.owns(row["player_id"].integer()) ? ready : 0;
}

Value describe(const User& user)
{
    const Value states = Value::list();
    for (const auto& [key, row] : table("collect_player").fields())
        if (const int state = stateOf(user, key, row); state != 0)
            states.push({{"key", Value(key).number()}, {"value", state}});
    return {{"item_list", states}};
}

Value take(const User& user, const Value& request)
{
    const Value key = request["item_id"];
    const Value row = require(table("collect_player")[key], Refusal::noSuchTask);
    const int state = stateOf(user, key, row);
    require(state != taken, Refusal::rewardIsTaken);
    require(state == ready, Refusal::taskIsNotDone);
    takenRewards(user).set(key.number(), true);
    return user.give(amounts(row["item_id"], row["num"]));
}

bool hasReward(const User& user)
{
    for (const auto& [key, row] : table("collect_player").fields())
        if (stateOf(user, key, row) == ready)
            return true;
    return false;
}

const Event event{{.id = gathering, .hasReward = hasReward, .describe = describe, .take = take}};

}

}
