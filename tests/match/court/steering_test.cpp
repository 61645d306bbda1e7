/*
 * Puts bare actors into small situations and checks the steering force that comes back, for a
 * single instant or, for arriving, over a simulated run. Every test builds its own actors, so none
 * depends on another. Forces that carry rounding are compared through Near, while a force that
 * must vanish entirely is mostly compared exactly.
 */
#include "match/court/steering.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using namespace court;

namespace {

MATCHER_P2(Near, x, y, "")
{
    return vec::distance(arg, Vec2{double(x), double(y)}) < 1e-6;
}

}

TEST(Steering, AvoidanceTakesTheStrengthThatOthersWant)
{
    Actor runner, obstacle;
    runner.velocity = {100, 0};
    // This is the whole budget of force. Avoidance takes its share first and here uses up all 300,
    // so seeking adds nothing along x although its target lies straight ahead.
    runner.maxForce = 300;
    obstacle.pos = {40, 0};
    const std::array<Actor*, 2> everybody{&runner, &obstacle};
    SteeringBehaviors steering;
    steering.target = {{300, 0}};
    EXPECT_EQ(steering.Calculate(runner, everybody, {}), Vec2{}) << "whoever stays where he is avoids nobody";
    steering.On.seek = true;
    EXPECT_THAT(steering.Calculate(runner, everybody, {}), Near(0, 300)) << "nothing is left for his way";
}

TEST(Steering, ArrivesWithoutOvershooting)
{
    Actor runner;
    // The distance is zero here, and the result has to be exactly no force.
    EXPECT_EQ(Arrive(runner, {}, SteeringBehaviors::Deceleration::fast), Vec2{});
    const Vec2 target{500, 200};
    double farthest = 0;
    for (int step = 0; step < 900; ++step) {
        // The force is used as an acceleration at 30 steps a second, so the loop covers 30
        // seconds. Velocity changes before position does.
        runner.velocity += Arrive(runner, target, SteeringBehaviors::Deceleration::fast) / 30;
        runner.pos += runner.velocity / 30;
        farthest = std::max(farthest, runner.pos.x);
    }
    EXPECT_THAT(runner.pos, Near(500, 200));
    EXPECT_LE(farthest, 500 + 1e-6);
}

TEST(Steering, GuardsBetweenOpponentAndBasket)
{
    const Vec2 basket{-668, 0};
    struct Case {
        const char* what;
        Vec2 attacker;
        bool hasBall;
        double distance; // of the defender from the basket
    };
    for (const auto& [what, at, hasBall, distance] : std::initializer_list<Case>{
             {"close to the ball", {-168, 0}, true, 420},
             {"no farther out than the arc", {-168, 0}, false, 381},
             {"nor when the ball is far", {32, 0}, true, 381},
             {"under the basket", {-650, 0}, true, 0},
         }) {
        Actor defender, attacker;
        attacker.pos = at;
        defender.pos = {basket.x + distance, 0};
        // The defender already stands where he is expected, so a force of zero proves the spot.
        // With the attacker at -168, 500 from the basket, he stands at 420 against the ball and at
        // 381 without it.
        EXPECT_THAT(Interpose(defender, attacker, {basket, true, hasBall}), Near(0, 0)) << what;
    }
    EXPECT_EQ(Interpose({}, {}, {.basket = basket, .isPlayer = false, .hasBall = false}), Vec2{})
        << "nobody stands between the ball and the basket";
}

TEST(Steering, TurnsAwayFromWalls)
{
    Actor runner;
    runner.pos = {700, 0};
    EXPECT_GT(vec::length(WallAvoidance(runner, walls)), 0);
    EXPECT_LT(WallAvoidance(runner, walls).x, 0);
    // Touching the line doesn't count as crossing it.
    runner.pos = {652, 0}; // the feeler ends on the line
    EXPECT_EQ(WallAvoidance(runner, walls), Vec2{});
}

TEST(Steering, FollowsAPathToItsEnd)
{
    Actor runner;
    Path path;
    EXPECT_FALSE(path.Finished());
    path.Set({{10, 0}, {500, 0}});
    EXPECT_THAT(FollowPath(runner, path), Near(600, 0)) << "the first one is reached";
    runner.pos = {480, 0};
    // Twenty short of the last waypoint counts as arrived, and this same call empties the path.
    EXPECT_EQ(FollowPath(runner, path), Vec2{});
    EXPECT_TRUE(path.IsEmpty());
    path.Set({{1, 0}, {2, 0}, {3, 0}});
    path.looped = true;
    // Three steps over three waypoints lead round to the first again.
    for (int i = 0; i < 3; ++i)
        path.SetNextWaypoint();
    EXPECT_EQ(*path.CurrentWaypoint(), (Vec2{1, 0}));
}
