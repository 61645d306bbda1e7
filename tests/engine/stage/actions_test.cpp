/*
 * Checks the actions that change a node over time. The tests hang actions on the fixture's node or
 * on the scene, let frames pass, and compare the node's values and the names that note gathers in
 * calls. A frame lasts 1/30 second unless a test says otherwise, so 15 frames are half a second.
 */
#include "engine/support.h"

#include "engine/stage/actions.h"

using testing::ElementsAre;

namespace {

struct ActionsTest : StageTest {
    Node& node = scene->make<Node>();
    std::vector<std::string> calls;
    ActionPtr note(const std::string& name)
    {
        return act::call([this, name] { calls.push_back(name); });
    }
};

}

TEST_F(ActionsTest, ReachTheirGoalsExactly)
{
    node.setPosition(0.1, 0.2);
    node.setOpacity(200);
    node.run(act::moveTo(1, {100, 0.7}));
    node.run(act::scaleTo(1, -1, 2));
    node.run(act::rotateBy(1, 90));
    node.run(act::fadeTo(1, 50));
    frames(15);
    // Halfway: 0.1 + (100 - 0.1) / 2 = 50.05, and for the opacity 200 - 150 / 2 = 125.
    EXPECT_NEAR(node.position().x, 50.05, 1e-9);
    EXPECT_NEAR(node.scaleX(), 0, 1e-9);
    EXPECT_EQ(node.opacity(), 125);
    frames(15);
    // Compared exactly: a goal reached by adding up steps could be off by a rounding error.
    EXPECT_EQ(node.position(), Vec2(100, 0.7));
    EXPECT_EQ(node.scaleX(), -1);
    EXPECT_EQ(node.scaleY(), 2);
    EXPECT_EQ(node.rotation(), 90);
    EXPECT_EQ(node.opacity(), 50);
}

TEST_F(ActionsTest, TimeLeftOverCountsForTheNextPart)
{
    int rounds = 0;
    // A round takes 0.07, so 7 seconds hold 100 of them. If the rest of a frame were lost at the
    // end of a round, 70 frames could make no more than 70.
    node.run(act::forever(act::sequence({act::delay(0.05), act::delay(0.02), act::call([&] { ++rounds; })})));
    frames(70, 0.1);
    EXPECT_NEAR(rounds, 100, 1);
    node.run(act::sequence({act::delay(0.04), act::moveBy(0.1, {100, 0})}));
    // The delay uses 0.04, and the 0.05 left over are half of the move.
    stage::frame(0.09);
    EXPECT_NEAR(node.position().x, 50, 1e-6);
}

TEST_F(ActionsTest, WhatTakesNoTimeHappensInTheSameFrame)
{
    timers::after(0, [&] {
        node.run(act::sequence({act::place({7, 8}), note("a"), act::repeat(2, note("b")),
            act::moveBy(0.1, {10, 0}), note("c")}));
    });
    stage::frame();
    EXPECT_THAT(calls, ElementsAre("a", "b", "b"));
    // The move starts in this frame but does not use any of its time yet.
    EXPECT_EQ(node.position(), Vec2(7, 8));
    frames(3);
    EXPECT_THAT(calls, ElementsAre("a", "b", "b", "c"));
    // The note takes no time, so forever has to stop after one round a frame or it would never
    // return.
    node.run(act::forever(note("d")));
    frames(2);
    EXPECT_THAT(calls, ElementsAre("a", "b", "b", "c", "d", "d"));
}

TEST_F(ActionsTest, TheNewerOfTwoWritesAndTheOlderGoesOnCalling)
{
    node.run(act::sequence({act::moveTo(0.4, {400, 0}), note("older")}));
    node.run(act::sequence({act::moveTo(0.2, {0, 200}), act::delay(1)}));
    node.run(act::fadeOut(0.1));
    frames(3);
    // x is still 0, so the older move no longer writes. Its time runs on, and its note comes after
    // 0.4 seconds, 12 frames in all.
    EXPECT_EQ(node.position(), Vec2(0, 100));
    EXPECT_EQ(node.opacity(), 0);
    frames(9);
    EXPECT_THAT(calls, ElementsAre("older"));
}

TEST_F(ActionsTest, ParallelEndsWithItsLongestPart)
{
    node.run(act::sequence(
                 {act::parallel({act::fadeIn(0.1), act::eased(ease::backOut, act::moveTo(0.3, {30, 0}))}),
                     note("done")}),
        5);
    // The move takes 9 frames, one more than this; the fade was over after 3.
    frames(8);
    EXPECT_EQ(node.opacity(), 255);
    EXPECT_GT(node.position().x, 30) << "it goes too far before it comes back";
    EXPECT_TRUE(node.acting(5));
    stage::frame();
    EXPECT_EQ(node.position(), Vec2(30, 0));
    EXPECT_THAT(calls, ElementsAre("done"));
    EXPECT_FALSE(node.acting(5));
}

TEST_F(ActionsTest, StoppingLeavesValuesAndTheRestOfTheSequence)
{
    node.run(act::moveTo(0.2, {60, 0}), 1);
    // The call also stops the sequence it stands in, so the note is not reached. By then the move
    // has had 0.1 of its 0.2 seconds.
    node.run(act::sequence({act::delay(0.1), act::call([&] { node.stopActions(1), node.stopActions(2); }),
                 note("never")}),
        2);
    frames(10);
    EXPECT_NEAR(node.position().x, 30, 1e-9);
    EXPECT_THAT(calls, ElementsAre());
}

TEST_F(ActionsTest, StandStillOffStageAndEndWithTheNode)
{
    // Keeps the node alive while it is off stage, as node is a mere reference.
    const auto held = node.shared_from_this();
    scene->run(act::sequence({act::delay(0.1), note("scene")}));
    node.run(act::moveTo(0.2, {60, 0}));
    frames(3);
    node.detach();
    frames(10);
    EXPECT_NEAR(node.position().x, 30, 1e-9);
    scene->add(held);
    frames(3);
    EXPECT_EQ(node.position().x, 60);
    // Unlike detach, which lets the move go on later, this ends the sequence for good: its note
    // does not come even when the node is back.
    node.run(act::sequence({act::removeSelf(), note("after removal")}));
    stage::frame();
    EXPECT_EQ(node.parent(), nullptr);
    scene->add(held);
    frames(2);
    EXPECT_THAT(calls, ElementsAre("scene"));
}

TEST_F(ActionsTest, AnErrorInACallIsReportedAndTheSequenceGoesOn)
{
    node.run(act::sequence({act::call([] { throw std::runtime_error("broken"); }), note("next")}));
    stage::frame();
    EXPECT_THAT(calls, ElementsAre("next"));
    EXPECT_THAT(std::exchange(errors, {}), ElementsAre(testing::HasSubstr("broken")));
}
