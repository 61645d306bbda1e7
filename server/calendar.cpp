/*
 * Works out when each timed event runs now, taking only lengths from the dates in `limit_time`. An
 * event of the season counts from the season's first day, another one from the beginning of the
 * current month or year, and two kinds have no period here. The world's first day and its present
 * season are kept in the "activity" package, and all numbering starts from them. Beginning a new
 * season moves that day on and clears what users did in the old one.
 */
#include "server/calendar.h"

#include <algorithm>
#include <cmath>

#include "server/tables.h"
#include "server/user.h"

namespace server {

namespace {

constexpr int longestMonth = 31;                                                 // days
constexpr int ofChristmas = 2, ofNewYear = 3, ofNewServers = 5, ofStarCards = 6; // kinds of events

// What a user has done in a season, beside his payments, whose records have periods of their own.
constexpr struct {
    std::string_view package, field;
} doneInSeason[]{
    {"activity", "shop"},
    {"activity", "spring_award_status"},
    {"activity", "chapters"},
    {"pvp", "has_prize"},
};

int kindOf(int event)
{
    return table("limit_time")[event]["type"].integer();
}

bool isOfSeason(int event)
{
    return kindOf(event) == ofChristmas || kindOf(event) == ofNewYear;
}

int daysUntil(const Value& event, std::string_view until)
{
    constexpr double secondsInDay = 86'400;
    // Rounds, because an event may end in the last second of a day: 604,799 seconds after its
    // start are still 7 days.
    return int(std::lround((event[until].number() - event["start"].number()) / secondsInDay));
}

// The world's, by its first second.
clocks::Date firstDay(World& world)
{
    // The first call fixes the day for good, and later ones read it. That is why beginNextSeason()
    // looks whether it is there before it asks for any period.
    const Value first = begun(world["activity"], "first_day", Clock::timeOn(world.clock.today()));
    return clocks::date(std::int64_t(first.number()), Clock::zone);
}

// The first one begins with the world.
Value season(World& world)
{
    // A later season is stored as a whole. The first is worked out at each call and not written.
    if (const Value later = world["activity"]["season"])
        return later;
    const auto first = double(clocks::seconds(firstDay(world), Clock::zone));
    return {{"number", 1}, {"first_day", Clock::dayOf(first)}};
}

Period bySeason(World& world, const Value& event)
{
    const Value now = season(world);
    const int first = now["first_day"].integer();
    const auto lastSecond
        = [&](std::string_view until) { return Clock::timeOn(first + daysUntil(event, until)) - 1; };
    return {now["number"].integer(), Clock::timeOn(first), lastSecond("end"), lastSecond("display_end")};
}

// A month or, when it lasts longer, a year. Some days before the next one begins only rewards are left.
Period byCalendar(World& world, const Value& event)
{
    const clocks::Date today = world.clock.date(), first = firstDay(world);
    const bool isYear = daysUntil(event, "end") > longestMonth;
    const int years = today.year - first.year, month = isYear ? 1 : today.month;
    // In December the month after is 13 for a monthly event, which clocks::seconds has to carry
    // over into January.
    const clocks::Date begin{today.year, month, 1}, next{today.year + isYear, isYear ? 1 : month + 1, 1};
    const int onlyRewards = daysUntil(event, "display_end") - daysUntil(event, "end");
    const auto nextBegins = double(clocks::seconds(next, Clock::zone));
    // Months are counted across years: for a world begun in November, the next February is 1 + 12
    // + 2 - 11 = 4. With three days for rewards, an event of April ends with the 27th and closes
    // with the 30th.
    return {1 + (isYear ? years : 12 * years + today.month - first.month),
        double(clocks::seconds(begin, Clock::zone)),
        Clock::timeOn(Clock::dayOf(nextBegins) - onlyRewards) - 1, nextBegins - 1};
}

}

int Period::dayOf(double time) const
{
    // Counts calendar days and not spans of 24 hours, so the day changes at the same moment for
    // everybody. startOf() is the way back.
    return Clock::dayOf(time) - Clock::dayOf(start) + 1;
}

double Period::startOf(int day) const
{
    return Clock::timeOn(Clock::dayOf(start) + day - 1);
}

std::optional<Period> periodOf(World& world, int event)
{
    const int kind = kindOf(event);
    if (kind == ofNewServers || kind == ofStarCards)
        return std::nullopt;
    const Value row = table("limit_time")[event];
    return isOfSeason(event) ? bySeason(world, row) : byCalendar(world, row);
}

Value datedEvents(World& world)
{
    // The dates go into a copy, since the lengths of later periods are still worked out from those
    // in the table. Events without a period keep the dates they have there.
    const Value events = table("limit_time").copy();
    for (const auto& [id, event] : events.fields())
        if (const auto period = periodOf(world, Value(id).integer())) {
            event.set("start", period->start);
            event.set("end", period->end);
            event.set("display_end", period->close);
        }
    return events;
}

void beginNextSeason(World& world)
{
    const Value activity = world["activity"];
    if (!activity.has("first_day"))
        return; // nobody has seen the first one yet
    double over = 0;
    // The latest close counts, not the latest end, so that no season is replaced while rewards can
    // still be taken. Without any event of a season it stays 0 and nothing begins.
    for (const Value& event : activity["activity_list"])
        if (isOfSeason(event.integer()))
            over = std::max(over, periodOf(world, event.integer())->close);
    if (over == 0 || double(world.clock.now()) <= over)
        return;
    const int number = season(world)["number"].integer() + 1;
    activity.set("season", {{"number", number}, {"first_day", world.clock.today()}});
    for (const User& user : world.users())
        for (const auto& [package, field] : doneInSeason)
            user[package].set(field, {});
}

}
