// The days of the New Year, each with red envelopes. What a user has missed he can still take later.
#include <algorithm>

#include "foundation/data/event_ids.h"
#include "server/calendar.h"
#include "server/events.h"
#include "server/handlers.h"
#include "server/tables.h"

namespace server {

namespace {

constexpr std::string_view taken = "spring_award_status";

// Counted from 1; the last one stays while the event goes on.
int today(const User& user)
{
    return std::clamp(
        periodOf(user.world, event_ids::springDays)->dayOf(user.now()), 1, int(table("newyear").size()));
}

Value takeDay(const User& user, const Value& request)
{
    needsEvent(user, event_ids::springDays);
    const int day = fromOne(request["index"]);
    const Value gift = require(table("newyear")[day], Refusal::noSuchTask);
    require(day <= today(user), Refusal::taskIsNotDone);
    markTaken(user["activity"], taken, day);
    user.give(amounts(gift["item"], gift["num"]));
    return {{"award_status", user["activity"][taken]}};
}

void tell(const User& user, const Value& info)
{
    if (!isOn(user, event_ids::springDays))
        return;
    info.set(taken, user["activity"][taken].integer());
    info.set("spring_cur_index", today(user) - 1);
}

const Handlers handlers{{"activity.GetSpringGiftReq", takeDay}};

const Event event{{.id = event_ids::springDays, .tell = tell}};

}

}
