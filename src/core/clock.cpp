/*
 * Reads each clock either from the system or from a set of stored times, which hold() puts in
 * place, advance() moves on and release() takes away. Dates depend on a separate choice, an offset
 * from UTC: fixed for the server, optional for the device, whose own zone rules apply without one.
 * Releasing the clocks leaves that offset as it is.
 */
#include "core/clock.h"

#include <cmath>
#include <ctime>

namespace clocks {

namespace {

constexpr std::int64_t serverSecondsEast = 8 * 3600;
constexpr double microsecondsInSecond = 1e6;

// Times by hand are whole microseconds, so that many small steps add up exactly.
struct Hand {
    std::int64_t wall = 0;
    std::int64_t monotonic = 0;
    std::int64_t processor = 0;
};

struct State {
    std::optional<Hand> hand;
    std::optional<std::int64_t> secondsEast;
};
State state;

// Server times run on while the device sleeps, and so must countdowns to them.
constexpr clockid_t steadyClock = CLOCK_BOOTTIME;

std::int64_t microsecondsOf(clockid_t clock)
{
    timespec time{};
    clock_gettime(clock, &time);
    return time.tv_sec * 1'000'000 + time.tv_nsec / 1000;
}

// None: ask the device's own zone, which may have summer time.
std::optional<std::int64_t> secondsEast(Zone zone)
{
    return zone == Zone::server ? serverSecondsEast : state.secondsEast;
}

}

std::int64_t now()
{
    return microseconds() / 1'000'000;
}

std::int64_t microseconds()
{
    return state.hand ? state.hand->wall : microsecondsOf(CLOCK_REALTIME);
}

double monotonic()
{
    return double(state.hand ? state.hand->monotonic : microsecondsOf(steadyClock)) / microsecondsInSecond;
}

double processor()
{
    return double(state.hand ? state.hand->processor : microsecondsOf(CLOCK_PROCESS_CPUTIME_ID))
        / microsecondsInSecond;
}

Date date(std::int64_t seconds, Zone zone)
{
    const auto east = secondsEast(zone);
    // With an offset the time is shifted first and then read as if it were UTC: second 0 in the
    // server's zone becomes 28800, which reads as 08:00 on 1 January 1970.
    const std::time_t time = seconds + east.value_or(0);
    std::tm fields{};
    if (!(east ? gmtime_r(&time, &fields) : localtime_r(&time, &fields)))
        return {}; // the year doesn't fit an int
    return {fields.tm_year + 1900, fields.tm_mon + 1, fields.tm_mday, fields.tm_hour, fields.tm_min,
        fields.tm_sec};
}

std::int64_t seconds(const Date& date, Zone zone)
{
    std::tm fields{};
    fields.tm_year = date.year - 1900;
    fields.tm_mon = date.month - 1;
    fields.tm_mday = date.day;
    fields.tm_hour = date.hour;
    fields.tm_min = date.minute;
    fields.tm_sec = date.second;
    // Lets mktime() find out for itself whether summer time holds on that date.
    fields.tm_isdst = -1;
    const auto east = secondsEast(zone);
    // The reverse of date(): 08:00 on 1 January 1970 reads as 28800 in UTC, less the server's
    // 28800 is 0.
    return east ? timegm(&fields) - *east : mktime(&fields);
}

double days(std::int64_t from, std::int64_t to, Zone zone)
{
    constexpr double secondsInDay = 86'400;
    // Takes what the zone's clocks show at each moment and counts it in the server's zone, where
    // every day has 86400 seconds. A day of 23 hours between two midnights so gives 1 and not
    // 0.958. The server's offset cancels out in the difference.
    const auto shown = [zone](std::int64_t time) { return seconds(date(time, zone), Zone::server); };
    return double(shown(to) - shown(from)) / secondsInDay;
}

void hold(double wallSeconds)
{
    // Only the first call sets the other two clocks; holding again changes just the wall clock, so
    // the steady one doesn't jump.
    if (!state.hand) {
        // The next whole second, not the last, so that the clock doesn't step back: 12.3 becomes
        // 13.
        const std::int64_t nextSecond = microsecondsOf(steadyClock) / 1'000'000 + 1;
        state.hand = Hand{0, nextSecond * 1'000'000, microsecondsOf(CLOCK_PROCESS_CPUTIME_ID)};
    }
    state.hand->wall = std::llround(wallSeconds * microsecondsInSecond);
}

void advance(double seconds)
{
    if (!state.hand)
        return;
    // Rounded once for all three clocks, so that they stay in step. Less than half a microsecond
    // moves nothing.
    const std::int64_t step = std::llround(seconds * microsecondsInSecond);
    state.hand->wall += step;
    state.hand->monotonic += step;
    state.hand->processor += step;
}

bool held()
{
    return state.hand.has_value();
}

void release()
{
    state.hand.reset();
}

void setDeviceZone(std::optional<double> hoursEast)
{
    state.secondsEast.reset();
    // Rounded to seconds, so that zones with part of an hour work: 5.5 gives 19800.
    if (hoursEast)
        state.secondsEast = std::llround(*hoursEast * 3600);
}

}
