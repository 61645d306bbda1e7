/*
 * Checks when callbacks run: once after a delay, repeatedly, or in every frame, whether they
 * belong to a node or to nobody. The tests step frames of chosen length and compare the noted
 * calls with an exact list. Each call is told two times since the last one: game time, which a
 * long frame moves on only a little, and real time, which counts in full.
 */
#include "engine/support.h"

#include "core/wait.h"

using testing::DoubleNear;
using testing::ElementsAre;

namespace {

struct TimersTest : StageTest {
    std::vector<std::string> calls;
    auto note(std::string name)
    {
        return [this, name] { calls.push_back(name); };
    }
};

}

TEST_F(TimersTest, ARepeatingTimerKeepsItsPhase)
{
    int seconds = 0, quick = 0;
    timers::every(1, [&] { ++seconds; });
    timers::every(0.01, [&] { ++quick; });
    for (int second = 1; second <= 100; ++second) {
        // Thirty frames make a second. Checking one frame before and exactly on each full second
        // for 100 seconds would show even a small drift.
        frames(29);
        ASSERT_EQ(seconds, second - 1);
        frames(1);
        ASSERT_EQ(seconds, second);
    }
    EXPECT_EQ(quick, 3000) << "at most once a frame";
}

TEST_F(TimersTest, MissedCallsAreDropped)
{
    std::vector<double> steps, real;
    timers::every(0.04, [&](const Tick& tick) {
        steps.push_back(tick.step);
        real.push_back(tick.real);
    });
    stage::frame(0.03);
    stage::frame(5); // the game moves on by 0.1 s: two calls were missed, the next is due at 0.16 s
    stage::frame(0.02);
    stage::frame(0.02);
    // The first call comes at game time 0.03 + 0.1 = 0.13. The frame at 0.15 is too early for
    // 0.16, so the next call comes at 0.17, a step of 0.04.
    EXPECT_THAT(steps, ElementsAre(DoubleNear(0.13, 1e-9), DoubleNear(0.04, 1e-9)));
    EXPECT_THAT(real, ElementsAre(DoubleNear(5.03, 1e-5), DoubleNear(0.04, 1e-5)));
}

TEST_F(TimersTest, DueTimersRunInOrderOfDueTimeThenOfCreation)
{
    timers::after(0.09, note("late"));
    timers::after(0.05, note("early 1"));
    timers::every(0.05, note("early 2"));
    scene->after(0.07, note("middle"));
    timers::after(0, note("at once"));
    stage::frame(0.1);
    // The repeating timer is due again at 0.1, the very end of this frame, but still runs only
    // once.
    EXPECT_THAT(calls, ElementsAre("at once", "early 1", "early 2", "middle", "late"));
}

TEST_F(TimersTest, UpdatesRunByPriorityThenInOrderOfAdding)
{
    scene->everyFrame(note("usual"));
    timers::everyFrame(note("last"), 1);
    scene->make<Node>().everyFrame(note("first"), -1);
    timers::everyFrame(note("usual too"));
    stage::frame();
    EXPECT_THAT(calls, ElementsAre("first", "usual", "usual too", "last"));
}

TEST_F(TimersTest, WhatIsAddedInACallbackStartsInTheNextFrame)
{
    timers::after(0, [&] {
        timers::after(0, note("timer"));
        timers::everyFrame(note("update"));
    });
    stage::frame();
    EXPECT_THAT(calls, ElementsAre());
    stage::frame();
    EXPECT_THAT(calls, ElementsAre("timer", "update"));
}

TEST_F(TimersTest, ACancelledCallbackIsNotCalledEvenInTheSameFrame)
{
    TimerHandle second, update;
    // The handles are captured by reference because they are filled only after this timer is made.
    // Being made first, it also runs first and cancels the others before their turn; a second
    // cancel does nothing.
    timers::after(0, [&] { second.cancel(), update.cancel(), second.cancel(); });
    second = timers::after(0, note("second"));
    update = timers::everyFrame(note("update"));
    EXPECT_TRUE(second.active());
    frames(2);
    EXPECT_THAT(calls, ElementsAre());
    EXPECT_FALSE(second.active());
    EXPECT_FALSE(TimerHandle().active());
}

TEST_F(TimersTest, ANodesTimersStandStillOffStageAndEndWithItsCleanUp)
{
    const auto node = std::make_shared<Node>();
    node->after(0.1, note("timer"));
    node->everyFrame(note("update"));
    std::vector<double> real;
    const TimerHandle handle = node->every(0.1, [&](const Tick& tick) { real.push_back(tick.real); });
    pass(1);
    EXPECT_THAT(calls, ElementsAre());
    scene->add(node);
    stage::frame(0.06);
    node->detach();
    pass(1);
    scene->add(node);
    EXPECT_THAT(calls, ElementsAre("update"));
    // Time on stage adds up across the gap: 0.06 + 0.06 passes 0.1, so the timers fire now. Real
    // time also counts the second off stage before and between: 1 + 0.06 + 1 + 0.06 = 2.12.
    stage::frame(0.06);
    EXPECT_THAT(calls, ElementsAre("update", "timer", "update"));
    EXPECT_THAT(real, ElementsAre(DoubleNear(2.12, 1e-3))) << "real seconds count off stage, too";

    const int before = stage::counts().timers;
    node->removeSelf();
    EXPECT_FALSE(handle.active());
    // The timer that runs once is already gone, so cleanup ends the repeating one and the update.
    // Unlike detach, removeSelf is final for them: adding the node again brings no calls.
    EXPECT_EQ(stage::counts().timers, before - 2);
    scene->add(node);
    frames(3);
    EXPECT_EQ(calls.size(), 3u);
}

TEST_F(TimersTest, AnErrorIsReportedOnceAndTheCallbackStays)
{
    int attempts = 0;
    scene->everyFrame([&] {
        ++attempts;
        throw std::runtime_error("no such player");
    });
    scene->everyFrame(note("next"));
    // The throwing callback is called in all three frames and does not keep the next one from
    // running, but three equal errors make one report.
    frames(3);
    EXPECT_EQ(attempts, 3);
    EXPECT_EQ(calls.size(), 3u);
    EXPECT_THAT(std::exchange(errors, {}), ElementsAre(testing::HasSubstr("no such player")));
}

// A countdown that a reply has brought starts when the reply came, not when its frame began.
TEST_F(TimersTest, RealTimeStartsWhenTheTimerIsMade)
{
    std::vector<double> real;
    timers::after(0, [&] {
        // The clock moves on by 3 s within the callback. Counted from the start of the frame, the
        // first call would report 3.1 s instead of 0.1.
        sleepFor(3);
        timers::every(0.1, [&](const Tick& tick) { real.push_back(tick.real); });
    });
    stage::frame();
    stage::frame(0.1);
    EXPECT_THAT(real, ElementsAre(DoubleNear(0.1, 1e-5)));
}
