// Who rises quickly in his first month is given something at certain levels, one gift after the other.
#include "foundation/data/event_ids.h"
#include "server/events.h"
#include "server/handlers.h"
#include "server/tables.h"

namespace server {

namespace {

constexpr int days = 30;
// The number of gifts taken, and so also the row of the last one. Gifts can't be skipped.
constexpr std::string_view taken = "cur_level_award";

// With 2 gifts taken this is row 3. After the last row there is none, which isReached and isDone
// take as the end.
Value next(const User& user)
{
    return table("level_package")[user["activity"][taken].integer() + 1];
}

// Without a gift it is false, so asking again after the last one is refused like a level not yet
// reached.
bool isReached(const User& user, const Value& gift)
{
    return gift && user.info()["level"].integer() >= gift["level"].integer();
}

Value takeGift(const User& user, const Value&)
{
    needsEvent(user, event_ids::levelGifts);
    const Value gift = next(user);
    require(isReached(user, gift), Refusal::taskIsNotDone);
    user.give(amounts(gift["normal_id"], gift["normal_num"]));
    // Moves next() on to the following row, so it must come after the gift has been read, and
    // before tellRewards looks for another.
    user["activity"].set(taken, user["activity"][taken].integer() + 1);
    tellRewards(user);
    return {{taken, user["activity"][taken]}};
}

const Handlers handlers{{"activity.GetLevelAwardReq", takeGift}};

// The event ends for a user in two ways: by time, where 30 days since creation are still in and 31
// are out, or when no row is left.
const Event event{{.id = event_ids::levelGifts,
    .tell = [](const User& user, const Value& info) { info.set(taken, user["activity"][taken].integer()); },
    .hasReward = [](const User& user) { return isReached(user, next(user)); },
    .isOver = [](const User& user) { return daysSinceCreation(user) > days; },
    .isDone = [](const User& user) { return !next(user); }}};

}

}
