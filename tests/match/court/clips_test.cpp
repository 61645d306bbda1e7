/*
 * Checks how a direction becomes a drawing and how a running clip tells of its events. A vector
 * gives a sector, and the sector a drawing and a flag; clip and drawing together pick a name and
 * its timings. ClipRun takes the timings at start and calls back from advance.
 */
#include "match/court/clips.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using namespace court;
using testing::ElementsAre;

TEST(Clips, SixteenSectorsAreDrawnThreeTimes)
{
    // Right is sector 5 and left is 13: both use drawing 3, and the flag tells them apart. No
    // direction at all counts as right.
    struct Case {
        Vec2 way;
        Sector sector;
        Facing drawn;
    };
    for (const auto& [way, sector, drawn] :
        std::initializer_list<Case>{{{0, 0}, 5, {3, false}}, {{1, 0}, 5, {3, false}},
            {{-1, 0}, 13, {3, true}}, {{0, 1}, 1, {2, false}}, {{0, -1}, 9, {5, true}},
            {{1000, -414}, 6, {3, false}}, {{1, 2.41}, 1, {2, false}}, {{1, 0.9}, 3, {2, false}},
            {{-1, -0.3}, 12, {3, true}}, {{-1, 2}, 15, {2, true}}, {{1, -5}, 8, {5, false}}}) {
        EXPECT_EQ(sectorOf(way), sector) << way.x << ' ' << way.y;
        EXPECT_EQ(facingOf(sector), drawn) << sector;
    }
    EXPECT_EQ(clipName(Clip::box_out, 2), "box out2");
    EXPECT_EQ(clipName(Clip::skill, 3), "Skill");
}

TEST(Clips, TellOfEventsInTheirTime)
{
    const ClipTimings timings;
    ClipRun run;
    std::vector<std::string> told;
    const auto tell
        = [&](ClipEvent event) { told.push_back(event == ClipEvent::ball_leave ? "ball" : "end"); };
    run.start(Clip::pass, 3, timings);
    run.advance(0.25, tell);
    EXPECT_THAT(told, ElementsAre());
    // One long step passes both events and tells them in order, and the step after it adds
    // nothing.
    run.advance(100, tell);
    run.advance(1, tell);
    EXPECT_THAT(told, ElementsAre("ball", "end"));

    told.clear();
    run.start(Clip::run, 3, timings);
    run.advance(100, tell);
    EXPECT_THAT(told, ElementsAre()) << "a loop never ends";
}

TEST(Clips, AnotherClipEndsTheStep)
{
    const ClipTimings timings;
    ClipRun run;
    int told = 0;
    run.start(Clip::jumpShoot, 3, timings);
    // The callback starts another clip while advance still has time left. That time is dropped:
    // the old clip's end isn't told, and the new clip stays at 0.
    run.advance(100, [&](ClipEvent) {
        ++told;
        run.start(Clip::stand, 3, timings);
    });
    EXPECT_EQ(told, 1);
    EXPECT_EQ(run.time, 0);
}

TEST(Clips, FiguresHaveTimingsOfTheirOwn)
{
    SkeletonData figure;
    // Of the two events just ball_leave is kept. The figure has no pass for drawing 5, hence the
    // usual 0.6.
    figure.clips["Pass3"] = {1, {}, {}, {{0.1, "ball_leave"}, {0.2, "sparkle"}}};
    const ClipTimings timings(figure);
    EXPECT_EQ(timings.at(Clip::pass, 3).length, 1);
    EXPECT_EQ(timings.at(Clip::pass, 3).events.size(), 1u);
    EXPECT_EQ(timings.at(Clip::pass, 5).length, 0.6) << "what it lacks is as usual";
}
