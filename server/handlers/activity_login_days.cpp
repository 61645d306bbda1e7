// A new user gets something on each of his first days. What he has missed he can still take later.
#include "foundation/data/event_ids.h"
#include "server/events.h"
#include "server/handlers.h"
#include "server/tables.h"

namespace server {

namespace {

constexpr std::string_view taken = "con_login_status";

// The first day has 0 days behind it, so day 1 is open at once; after 2 days, days 1 to 3 are.
// There is no lower end, which is why missed days stay open.
bool canTake(const User& user, int day)
{
    return day <= daysSinceCreation(user) + 1 && !hasTaken(user["activity"], taken, day);
}

Value takeDay(const User& user, const Value& request)
{
    needsEvent(user, event_ids::loginDays);
    const int day = fromOne(request["index"]);
    // A day that isn't in the table is refused here, before anything is marked.
    const Value gift = require(table("activitie_check_in")[day], Refusal::noSuchTask);
    require(day <= daysSinceCreation(user) + 1, Refusal::taskIsNotDone);
    markTaken(user["activity"], taken, day);
    user.give(amounts(gift["normal_id"], gift["normal_num"]));
    const Value records = user["activity"];
    // Counts the gifts taken, not the days on which he logged in. It goes up once with each day
    // marked, and isDone relies on that.
    records.set("con_login_count", records["con_login_count"].integer() + 1);
    tellRewards(user);
    return {{"con_login_count", records["con_login_count"]}};
}

void tell(const User& user, const Value& info)
{
    info.set("con_login_status", user["activity"][taken].integer());
    info.set("con_login_count", user["activity"]["con_login_count"].integer());
}

// Looks at all days of the table, since a gap may lie before days already taken.
bool hasReward(const User& user)
{
    for (int day = 1; day <= int(table("activitie_check_in").size()); ++day)
        if (canTake(user, day))
            return true;
    return false;
}

// Done when as many gifts are taken as the table has rows, in whatever order he took them.
bool isDone(const User& user)
{
    const int days = int(table("activitie_check_in").size());
    return user["activity"]["con_login_count"].integer() >= days;
}

const Handlers handlers{{"activity.GetConLoginAwardReq", takeDay}};

const Event event{{.id = event_ids::loginDays, .tell = tell, .hasReward = hasReward, .isDone = isDone}};

}

}
