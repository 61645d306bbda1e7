#include "server/calendar.h"

#include <cmath>

#include "server/tables.h"

namespace server {

namespace {

constexpr double day = 86'400, longestMonth = 31 * day;                          // seconds
constexpr int ofChristmas = 2, ofNewYear = 3, ofNewServers = 5, ofStarCards = 6; // kinds of events

double lasts(const Value& event, std::string_view until)
{
    return event[until].number() - event["start"].number();
}

// Its first second.
clocks::Date firstDay(World& world)
{
    const clocks::Date today = world.clock.date();
    const Value first = begun(world["activity"], "first_day",
        double(clocks::seconds({today.year, today.month, today.day}, Clock::zone)));
    return clocks::date(std::int64_t(first.number()), Clock::zone);
}

Period fromFirstDay(World& world, const Value& event)
{
    const auto start = double(clocks::seconds(firstDay(world), Clock::zone));
    return {1, start, start + lasts(event, "end") - 1, start + lasts(event, "display_end") - 1};
}

// A month or, when it lasts longer, a year. Some days before the next one begins only rewards are left.
Period byCalendar(World& world, const Value& event)
{
    const clocks::Date today = world.clock.date(), first = firstDay(world);
    const bool isYear = lasts(event, "end") > longestMonth;
    const int years = today.year - first.year, month = isYear ? 1 : today.month;
    const clocks::Date next{today.year + (isYear ? 1 : 0), isYear ? 1 : month + 1, 1};
    const auto close = double(clocks::seconds(next, Clock::zone)) - 1;
    return {1 + (isYear ? years : 12 * years + today.month - first.month),
        double(clocks::seconds({today.year, month, 1}, Clock::zone)),
        close - (lasts(event, "display_end") - lasts(event, "end")), close};
}

}

int Period::dayOf(double time) const
{
    return int(std::floor((time - start) / day)) + 1;
}

std::optional<Period> periodOf(World& world, int event)
{
    const Value row = table("limit_time")[event];
    const int kind = row["type"].integer();
    if (kind == ofNewServers || kind == ofStarCards)
        return std::nullopt;
    return kind == ofChristmas || kind == ofNewYear ? fromFirstDay(world, row) : byCalendar(world, row);
}

Value datedEvents(World& world)
{
    const Value events = table("limit_time").copy();
    for (const auto& [id, event] : events.fields())
        if (const auto period = periodOf(world, Value(id).integer())) {
            event.set("start", period->start);
            event.set("end", period->end);
            event.set("display_end", period->close);
        }
    return events;
}

}
