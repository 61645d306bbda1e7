// What time it is, on the device and on the game's servers, and how much of it has passed. A test can
// take the clocks into its own hand: then time stands still until it is moved on.
#pragma once

#include <cstdint>
#include <optional>

namespace clocks {

std::int64_t now();          // whole seconds since 1970
std::int64_t microseconds(); // the same clock, finer
double monotonic();          // seconds; never set back, and running while the device sleeps
double processor();          // seconds of processor time that the game has used

enum class Zone {
    server, // UTC+8, wherever the player is
    device
};

struct Date {
    int year = 1970;
    int month = 1; // 1 is January
    int day = 1;
    int hour = 0;
    int minute = 0;
    int second = 0;
    bool operator==(const Date&) const = default;
};

Date date(std::int64_t seconds, Zone zone);
// Fields may lie outside their range: day 32 of January is the 1st of February.
std::int64_t seconds(const Date& date, Zone zone);

// How many days lie between two moments by that zone's clocks: from midnight to midnight a whole number, also
// when summer time begins or ends meanwhile.
double days(std::int64_t from, std::int64_t to, Zone zone);

// From here on all clocks stand still, the wall clock at this time, and go on only by advance(). Waits
// and sleeps advance them by what they last; a sleep then takes no real time. The steady clock begins with a
// whole second, so that what counts seconds does the same every time.
void hold(double wallSeconds);
void advance(double seconds);
bool held();
void release();

void setDeviceZone(std::optional<double> hoursEast); // none: the device's own again

}
