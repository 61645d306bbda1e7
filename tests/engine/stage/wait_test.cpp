/*
 * Checks what a handler finds, and what it leaves behind, when it blocks in waitUntil or sleepFor.
 * A timer that is due at once carries the wait, so the stage::frame or stage::run that fires it
 * returns only after the wait has ended. Work queued meanwhile stays queued for a later frame, and
 * a node removed meanwhile stays valid until the waiting handler is through. StageTest holds the
 * clock; only the test that closes the window releases it.
 */
#include "core/wait.h"

#include "core/background.h"
#include "core/clock.h"
#include "engine/support.h"

using testing::ElementsAre;

namespace {

struct WaitTest : StageTest {
    std::vector<std::string> events;
};

}

TEST_F(WaitTest, NothingRunsWhileAHandlerBlocks)
{
    const auto note = [this](std::string event) { return [this, event] { events.push_back(event); }; };
    timers::after(0, [&] {
        scene->everyFrame(note("update"));
        timers::after(0, note("timer"));
        background::post(note("result"));
        // The replacement has to wait as well: the scene is still on the stage after the wait, but
        // gone before its next update, so "update" never enters the list.
        stage::replace(std::make_shared<Scene>("next"));
        EXPECT_FALSE(waitUntil([] { return false; }, 0.1));
        EXPECT_TRUE(scene->onStage());
        note("reply")();
    });
    stage::frame();
    EXPECT_THAT(events, ElementsAre("reply"));
    stage::frame();
    EXPECT_THAT(events, ElementsAre("reply", "result", "timer"));
}

TEST_F(WaitTest, TheGameMovesOnByATenthOfASecondAtMost)
{
    double step = 0, real = 0;
    scene->everyFrame([&](const Tick& tick) { step = tick.step, real = tick.real; });
    stage::frame();
    timers::after(0, [] { sleepFor(5); });
    stage::frame();
    // Were the sleep counted in this frame, real would be 5.04 and step would stand at its limit
    // of 0.1.
    stage::frame(0.04);
    EXPECT_NEAR(step, 0.04, 1e-9);
    EXPECT_NEAR(real, 0.04, 1e-5) << "the update had run after the wait";
    stage::frame(3);
    EXPECT_NEAR(step, 0.1, 1e-9);
    EXPECT_NEAR(real, 3, 1e-5);
}

// A reply handler may wait again, and take away the widget whose handler is waiting.
TEST_F(WaitTest, NestedWaitsLeaveTheRemovedNodeValid)
{
    struct Panel : Node {
        std::string text = "still here";
    };
    Panel& panel = scene->make<Panel>();
    // Weak, so that the test doesn't keep the panel alive itself and the last check can see it go.
    const auto weak = panel.weak_from_this();
    panel.after(0, [&] {
        int looks = 0;
        waitUntil(
            [&] {
                // The first look fails, the second removes the panel and sleeps within the wait,
                // the third ends it. The handler reads panel.text only after that, so the node
                // must outlive its own removal.
                if (++looks == 2) {
                    panel.removeSelf();
                    stage::replace(std::make_shared<Scene>());
                    sleepFor(1);
                }
                return looks == 3;
            },
            8);
        events.push_back(panel.text);
    });
    stage::frame();
    EXPECT_THAT(events, ElementsAre("still here"));
    EXPECT_TRUE(weak.expired());
}

TEST_F(WaitTest, RedrawsOnlyWhenAskedAndAtMostEveryTwentiethOfASecond)
{
    struct Spinner : Node {
        int drawn = 0;
        void draw(Painter&) override { ++drawn; }
    };
    Spinner& spinner = stage::notificationNode().make<Spinner>();
    stage::drawFrames(true);
    stage::frame();
    const auto wait = [] {
        timers::after(0, [] { sleepFor(1); });
        stage::frame();
    };
    spinner.drawn = 0;
    wait();
    EXPECT_EQ(spinner.drawn, 0);

    int hooks = 0;
    stage::redrawWhileWaiting([&] {
        ++hooks;
        // The turn changes the node, so each hook is followed by one new picture.
        spinner.setRotation(spinner.rotation() + 10);
    });
    wait();
    EXPECT_NEAR(hooks, 19, 1);
    EXPECT_EQ(spinner.drawn, hooks);
}

TEST_F(WaitTest, ClosingTheWindowEndsAllWaitsThenTheApp)
{
    clocks::release();
    timers::after(0, [&] {
        EXPECT_FALSE(waitUntil(
            [&] {
                // Quitting ends the inner wait with false, then the outer one, without their 8
                // seconds; the outer handler still runs to its end before run() returns.
                stage::quit();
                EXPECT_FALSE(waitUntil([] { return false; }, 8));
                return false;
            },
            8));
        events.push_back("timed out");
    });
    stage::run();
    EXPECT_THAT(events, ElementsAre("timed out"));
    EXPECT_TRUE(stage::closing());
}
