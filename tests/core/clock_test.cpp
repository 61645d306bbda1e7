// The clocks, waits and chance, with time in the test's own hand.
#include "core/clock.h"

#include <gtest/gtest.h>
#include <sys/socket.h>
#include <unistd.h>

#include <array>
#include <cmath>
#include <ctime>
#include <stdexcept>
#include <utility>

#include "core/random.h"
#include "core/wait.h"

using clocks::Date;
using clocks::Zone;

// Held time, the device zone and the wait hook belong to the whole process, so they are put back
// after each test, or later ones would run with them.
class Clocks : public testing::Test {
protected:
    ~Clocks() override
    {
        clocks::release();
        clocks::setDeviceZone({});
        setWaitHook({});
    }
};

TEST_F(Clocks, CalendarGoesBothWays)
{
    // The device is 5.5 hours behind UTC and the server 8 ahead: 1456761600 is 16:00 UTC on 29
    // February, thus midnight on 1 March for the server and 10:30 for the device.
    clocks::setDeviceZone(-5.5);
    struct {
        std::int64_t seconds;
        Zone zone;
        Date date;
    } const rows[] = {
        {0, Zone::server, {1970, 1, 1, 8, 0, 0}},
        {1456761599, Zone::server, {2016, 2, 29, 23, 59, 59}},
        {1456761600, Zone::server, {2016, 3, 1, 0, 0, 0}},
        {1456761600, Zone::device, {2016, 2, 29, 10, 30, 0}},
        {-1, Zone::server, {1970, 1, 1, 7, 59, 59}},
    };
    for (const auto& row : rows) {
        EXPECT_EQ(clocks::date(row.seconds, row.zone), row.date) << row.seconds;
        EXPECT_EQ(clocks::seconds(row.date, row.zone), row.seconds);
    }
    // Fields beyond their range carry over: month 14 of 2015 is February 2016, its day 30 is 1
    // March, and hour 24 makes it 2 March.
    EXPECT_EQ(
        clocks::seconds({2015, 14, 30, 24, 0, 0}, Zone::server), clocks::seconds({2016, 3, 2}, Zone::server));
}

TEST_F(Clocks, DeviceZoneHasItsSummerTime)
{
    const char* const before = std::getenv("TZ");
    // Copied, as setenv() may invalidate what getenv() returned.
    const std::string kept = before ? before : "";
    // The rule is spelled out: one hour ahead of UTC, two from the last Sunday of March to the
    // last of October. tzset() makes the C library read it.
    setenv("TZ", "CET-1CEST,M3.5.0,M10.5.0/3", 1);
    tzset();
    for (const int month : {1, 7}) {
        // 20:00 on the server is 12:00 UTC, so 13:00 here in January and 14:00 in July.
        const std::int64_t noonInLondon = clocks::seconds({2016, month, 1, 20}, Zone::server);
        const Date local{2016, month, 1, month == 7 ? 14 : 13};
        EXPECT_EQ(clocks::date(noonInLondon, Zone::device), local);
        EXPECT_EQ(clocks::seconds(local, Zone::device), noonInLondon);
    }
    const auto days = [](const Date& from, const Date& to) {
        return clocks::days(
            clocks::seconds(from, Zone::device), clocks::seconds(to, Zone::device), Zone::device);
    };
    EXPECT_EQ(days({2016, 3, 26}, {2016, 3, 29}), 3) << "one of them had 23 hours";
    // 30 October had 25 hours, so 37 real hours pass, yet by the calendar it is a day and a half.
    EXPECT_EQ(days({2016, 10, 29, 6}, {2016, 10, 30, 18}), 1.5);
    // An empty TZ differs from an unset one, so each case is restored in its own way.
    before ? setenv("TZ", kept.c_str(), 1) : unsetenv("TZ");
    tzset();
}

TEST_F(Clocks, StandStillInTheHandAndMoveTogether)
{
    clocks::hold(1000.25);
    const double monotonic = clocks::monotonic();
    EXPECT_EQ(monotonic, std::floor(monotonic)) << "or it's luck whether the next frame begins a second";
    // Thirty steps of 0.1 give 1003.25 seconds, and now() drops the fraction.
    for (int frame = 0; frame < 30; ++frame)
        clocks::advance(0.1);
    EXPECT_EQ(clocks::microseconds(), 1'003'250'000);
    EXPECT_EQ(clocks::now(), 1003);
    EXPECT_NEAR(clocks::monotonic() - monotonic, 3, 1e-9);
    clocks::release();
    EXPECT_NEAR(double(clocks::now()), double(std::time(nullptr)), 1);
}

TEST_F(Clocks, SleepTakesNoRealTimeWhenTheClockIsHeld)
{
    int looks = 0;
    // The hook returns true on each look, which lets the wait go on; false would end it.
    setWaitHook([&looks] { return ++looks > 0; });
    clocks::hold(0);
    const std::time_t before = std::time(nullptr);
    sleepFor(60);
    EXPECT_EQ(clocks::now(), 60);
    EXPECT_GE(looks, 6000); // the window is served all the while
    EXPECT_LT(std::time(nullptr) - before, 30);
}

// Two joined sockets: tests wait on the first and write into the second.
class Waits : public Clocks {
protected:
    Waits() { EXPECT_EQ(socketpair(AF_UNIX, SOCK_STREAM, 0, ends.data()), 0); }
    ~Waits() override
    {
        close(ends[0]);
        close(ends[1]);
    }

    std::array<int, 2> ends{};
};

TEST_F(Waits, WakeAtOnceWhenSomethingArrives)
{
    clocks::hold(0); // only pauses that nothing ends move it on
    const double start = clocks::monotonic();
    bool sent = false;
    // The first look sends the byte and still says no, so the wait begins with something to read.
    // If it slept through a pause, the held clock would move.
    const auto arrived = [&] {
        char byte = 0;
        if (std::exchange(sent, true))
            return recv(ends[0], &byte, 1, MSG_DONTWAIT) == 1;
        EXPECT_EQ(write(ends[1], "x", 1), 1);
        return false;
    };
    EXPECT_TRUE(waitUntil(arrived, 10, {ends[0]}));
    EXPECT_EQ(clocks::monotonic(), start);
}

TEST_F(Waits, UseNoProcessorEvenWhenNobodyReadsWhatArrived)
{
    // The byte stays unread and the socket stays readable, so a wait that merely polled it would
    // spin for the whole half second.
    EXPECT_EQ(write(ends[1], "x", 1), 1);
    const double before = clocks::processor();
    EXPECT_FALSE(waitUntil([] { return false; }, 0.5, {ends[0]}));
    EXPECT_LT(clocks::processor() - before, 0.1);
}

TEST_F(Waits, EndByTimeByClosingAndByErrors)
{
    clocks::hold(0);
    // The condition is looked at before the limit, so even a limit of 0 can succeed.
    EXPECT_TRUE(waitUntil([] { return true; }, 0));
    // Requests give up after their limit; a test needn't sit through it.
    EXPECT_FALSE(waitUntil([] { return clocks::advance(13), false; }, 12));
    EXPECT_THROW(
        waitUntil([]() -> bool { throw std::runtime_error("broken reply"); }, 12), std::runtime_error);

    bool inner = true;
    // From second 100 on the hook reports the end. The clock jumps to 213, short of both limits of
    // 1000, so the hook must be what ends the two waits.
    setWaitHook([] { return clocks::now() < 100; });
    const bool outer = waitUntil(
        [&inner] {
            clocks::advance(200); // the window is closed here
            inner = waitUntil([] { return false; }, 1000);
            return false;
        },
        1000);
    EXPECT_FALSE(inner);
    EXPECT_FALSE(outer);
}

TEST(Chance, RepeatsWithItsSeedAndStaysInRange)
{
    std::array<int, 6> counts{};
    chance::seed(7);
    const double first = chance::fraction();
    // Both ends belong to the range, which makes six numbers and about 1000 draws for each.
    for (int n = 0; n < 6000; ++n) {
        const int number = chance::integer(-2, 3);
        ASSERT_TRUE(number >= -2 && number <= 3);
        ++counts[std::size_t(number + 2)];
        const double fraction = chance::fraction();
        ASSERT_TRUE(fraction >= 0 && fraction < 1);
    }
    for (const int count : counts)
        EXPECT_NEAR(count, 1000, 200);
    chance::seed(7);
    EXPECT_EQ(chance::fraction(), first);
    // With the upper end below the lower one, the lower one comes back.
    EXPECT_EQ(chance::integer(5, 4), 5);
}
