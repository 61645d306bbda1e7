// Who owns certain players is given something for each.
#include "foundation/data/event_ids.h"
#include "server/events.h"
#include "server/tables.h"

namespace server {

namespace {

// A row counts as earned while user.owns confirms its player_id at the time of asking.
const RowRewards rewards{
    .table = "collect_player",
    .taken = [](const User& user) { return begun(user["activity"], "players_rewarded", Value::record()); },
    .isEarned = [](const User& user, const Value& row) { return user.owns(row["player_id"].integer()); },
    .tooEarly = Refusal::taskIsNotDone,
};

// Done means that the record of taken rewards has at least as many entries as the table has rows,
// so a row added later opens the event again for whoever had them all.
const Event event{{
    .id = event_ids::gathering,
    .hasReward = [](const User& user) { return rewards.canTakeAny(user); },
    .isDone = [](const User& user) { return rewards.taken(user).size() >= table(rewards.table).size(); },
    .describe = [](const User& user) -> Value {
        return {{"item_list", rewards.states(user)}};
    },
    .take = [](const User& user, const Value& request) { return rewards.take(user, request["item_id"]); },
}};

}

}
