/*
 * Keeps a register of event rules by id and answers the requests about events from it. An Event
 * object enters its rules when it is constructed; the handlers and the news then look them up, and
 * test each optional function before they call it. isOn decides whether an event is open to a
 * user, and showing, claiming and the red dot all go by it. What a user has finished, and on which
 * day, stands in his "activity" record.
 */
#include "server/events.h"

#include <algorithm>
#include <map>
#include <string>

#include "foundation/data/event_ids.h"
#include "server/calendar.h"
#include "server/handlers.h"
#include "server/tables.h"

namespace server {

namespace {

std::map<int, EventRules>& events()
{
    // Event objects of other source files are constructed before main, in no fixed order between
    // files. A static inside the function exists from the first call on, whoever is first.
    static std::map<int, EventRules> events;
    return events;
}

// Remembers the day on which that was first seen.
void noteDone(const User& user)
{
    const Value days = begun(user["activity"], "done", Value::record());
    for (const auto& [id, rules] : events())
        if (rules.isDone && rules.isDone(user))
            begun(days, std::to_string(id), user.world.clock.today());
}

bool isOverFor(const User& user, int event, const EventRules& rules)
{
    if (rules.isOver && rules.isOver(user))
        return true;
    const int today = user.world.clock.today();
    // Done on day 100, the event is still on that day, since 100 < 100 is false, and over on day
    // 101. A day that isn't noted yet counts as today, which keeps it open.
    return rules.isDone && rules.isDone(user) && user["activity"]["done"][event].integer(today) < today;
}

Value showEvents(const User& user, const Value&)
{
    // An event can be done without a claim. Then this look at the list is what notes the day, and
    // so lets the event end on the next.
    noteDone(user);
    const Value info = Value::record();
    const Value open = Value::list();
    for (const Value& id : user.world["activity"]["activity_list"])
        if (isOn(user, id.integer()))
            open.push(id);
    info.set("activity_list", open);
    info.set("create_day_count", daysSinceCreation(user));
    for (const auto& [id, rules] : events())
        if (rules.tell)
            rules.tell(user, info);
    return info;
}

Value describe(const User& user, const Value& request)
{
    const auto event = events().find(request["activity_id"].integer());
    if (event == events().end() || !event->second.describe)
        return {}; // there is nothing more to tell
    return {{"activity_info", event->second.describe(user)}};
}

Value take(const User& user, const Value& request)
{
    const auto event = events().find(request["activity_id"].integer());
    require(event != events().end() && event->second.take, Refusal::noSuchEvent);
    needsEvent(user, event->first);
    // The reward is taken before tellRewards, which works out the red dot from what is left.
    const Value rewards = event->second.take(user, request);
    tellRewards(user);
    return {{"data_list", rewards}};
}

const Handlers handlers{
    {"activity.ActivityInfoReq", showEvents},
    {"activity.OptActivityInfoReq", describe},
    {"activity.TakeOptActivityRewardReq", take},
};

bool hasReward(const User& user)
{
    return std::ranges::any_of(events(), [&user](const auto& event) {
        const auto& [id, rules] = event;
        return rules.hasReward && isOn(user, id) && rules.hasReward(user);
    });
}

const News news{
    [](const User& user, const Value& told) { told.set("activity_reward_flag", hasReward(user)); }};

}

Event::Event(const EventRules& rules)
{
    events().emplace(rules.id, rules);
}

bool isOn(const User& user, int event)
{
    const auto known = events().find(event);
    if (known != events().end() && isOverFor(user, event, known->second))
        return false;
    // At the closing second itself the event is still on. One that has no period isn't ended by
    // the clock, but it must be planned all the same.
    if (const auto period = periodOf(user.world, event); period && user.now() > period->close)
        return false;
    return isPlanned(user, event);
}

bool isPlanned(const User& user, int event)
{
    return std::ranges::any_of(
        user.world["activity"]["activity_list"], [event](const Value& id) { return id == Value(event); });
}

void needsEvent(const User& user, int event)
{
    require(isOn(user, event), Refusal::eventIsOver);
}

Value seasonsThing(const User& user, std::string_view from)
{
    return isOn(user, event_ids::shopForItems) ? user.world["activity"]["drops"][from] : Value();
}

void tellRewards(const User& user)
{
    noteDone(user);
    user.push("notify.GameInfoNotify", {{"activity_reward_flag", hasReward(user)}});
}

bool hasTaken(const Value& records, std::string_view field, int gift)
{
    return ((unsigned(records[field].integer()) >> (gift - 1)) & 1U) != 0;
}

void markTaken(const Value& records, std::string_view field, int gift)
{
    require(!hasTaken(records, field, gift), Refusal::rewardIsTaken);
    // Gift 3 is the bit with the value 4, so a field with gifts 1 and 3 taken holds 5.
    records.set(field, unsigned(records[field].integer()) | 1U << (gift - 1));
}

Value RowRewards::states(const User& user) const
{
    const Value states = Value::list(), past = taken(user);
    // What has been taken stays in the list as 2 even if the row no longer counts as earned.
    for (const auto& [id, row] : server::table(table).fields())
        if (past[id] || isEarned(user, row))
            states.push({{"key", Value(id).number()}, {"value", past[id] ? 2 : 1}});
    return states;
}

bool RowRewards::canTakeAny(const User& user) const
{
    return std::ranges::any_of(states(user), [](const Value& state) { return state["value"] == Value(1); });
}

Value RowRewards::take(const User& user, const Value& id) const
{
    const Value row = require(server::table(table)[id], Refusal::noSuchTask);
    require(!taken(user)[id], Refusal::rewardIsTaken);
    require(isEarned(user, row), tooEarly);
    // This writes into what `taken` returns, so that function has to hand out the user's own
    // record and not a copy.
    taken(user).set(id.number(), true);
    return user.give(amounts(row["item_id"], row["num"]));
}

int daysSince(const User& user, const Value& time)
{
    return user.world.clock.today() - Clock::dayOf(time.number());
}

int daysSinceCreation(const User& user)
{
    return daysSince(user, user.info()["create_time"]);
}

}
