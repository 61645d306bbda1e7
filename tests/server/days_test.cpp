// Days begin at midnight where the user is, and are dates: one of them lasts 25 hours in Berlin, and
// another 23.
#include "foundation/data/event_ids.h"
#include "server/calendar.h"
#include "server/events.h"
#include "server/support.h"

namespace {

// The login gifts are counted from 1 here and from 0 in the request. Dates are turned into seconds
// by the zone of the server's clock, which is Berlin's for as long as the fixture holds its
// member.
struct InBerlin : WorldTest {
    bool takesLoginGift(int day)
    {
        return refusal("activity.GetConLoginAwardReq", {{"index", day - 1}}) == 0;
    }
    static double at(const clocks::Date& date) { return double(clocks::seconds(date, server::Clock::zone)); }

    const BerlinZone here;
};

}

TEST_F(InBerlin, GiftsFollowTheUsersDays)
{
    // The account begins half an hour before midnight, so its second day comes after 35 minutes,
    // and lasts until the next midnight.
    world.clock.hold({2026, 3, 1, 23, 30});
    account = "new";
    EXPECT_TRUE(takesLoginGift(1));
    EXPECT_FALSE(takesLoginGift(2));
    world.clock.hold({2026, 3, 2, 0, 5});
    EXPECT_TRUE(takesLoginGift(2));
    world.clock.hold({2026, 3, 2, 23, 55});
    EXPECT_FALSE(takesLoginGift(3));
    // Summer time has begun on 29 March. Counted in steps of 86,400 seconds from 1 March, the end
    // would come at one o'clock on 1 April, and the gifts would still be on at 0:05.
    world.clock.hold({2026, 3, 31, 23, 55});
    EXPECT_TRUE(server::isOn(user(), event_ids::levelGifts)) << "on its thirtieth day, as its page says";
    world.clock.hold({2026, 4, 1, 0, 5});
    EXPECT_FALSE(server::isOn(user(), event_ids::levelGifts));
}

TEST_F(InBerlin, MatchesBeginWhenTheProgramSaysSo)
{
    world.clock.hold({2026, 10, 25, 12}); // since this morning it is winter
    const Value first = world["newquiz"]["program"].at(1);
    // The hour may have a fraction: 19.5 gives minute 1,170, which is 19:30 on the clock. As time
    // passed since midnight it would be 18:30, because this day has 25 hours.
    const auto minutes = int(first["hour"].number() * 60);
    std::vector<double> starts;
    for (const Value& quiz : ask("newquiz.NewQuizInfoReq")["quiz_list"])
        starts.push_back(quiz["start_time"].number());
    EXPECT_THAT(starts, testing::Contains(at({2026, 10, 25, 0, minutes})));
}

TEST_F(InBerlin, PeriodsEndAtMidnightAlsoWhenTheClocksAreChanged)
{
    world.clock.hold({2024, 3, 20, 12}); // summer time begins on the last day of this month
    const server::Period month = *server::periodOf(world, event_ids::ring);
    EXPECT_EQ(month.start, at({2024, 3, 1}));
    EXPECT_EQ(month.end, at({2024, 3, 29, 23, 59, 59}));
    EXPECT_EQ(month.close, at({2024, 3, 31, 23, 59, 59}));

    const server::Period spring = *server::periodOf(world, event_ids::springDays);
    EXPECT_EQ(spring.end, at({2024, 4, 3, 23, 59, 59}));
    // 31 March has 23 hours. Half past midnight on 1 April is therefore less than 12 times 24
    // hours after the first day began, and a division by 86,400 would still give day 12.
    for (const int hour : {0, 23}) {
        EXPECT_EQ(spring.dayOf(at({2024, 3, 31, hour, 30})), 12) << hour;
        EXPECT_EQ(spring.dayOf(at({2024, 4, 1, hour, 30})), 13) << hour;
    }
    EXPECT_EQ(spring.startOf(13), at({2024, 4, 1}));
}
