/*
 * Pins down the conventions of the vector, transform, rectangle and polygon helpers with small
 * numbers, including the inputs that have no natural answer: zero length, a flat transform and an
 * empty polygon.
 */
#include "engine/pictures/geometry.h"

#include <cmath>
#include <numbers>

#include <gtest/gtest.h>

// Equal points have no distance to divide by. Otherwise the result has length one: (0, 5) / 5 =
// (0, 1).
TEST(Geometry, DirectionToItselfIsZero)
{
    EXPECT_EQ(vec::direction({3, 4}, {3, 4}), Vec2());
    EXPECT_EQ(vec::direction({1, 1}, {1, 6}), Vec2(0, 1));
}

// (30, 40) is 50 long and shrinks by 5 / 50; (3, 4) is shorter than 6 and stays.
TEST(Geometry, VectorsTurnCounterClockwiseAndAreCutToALength)
{
    const Vec2 up = vec::rotated({2, 0}, std::numbers::pi / 2);
    EXPECT_NEAR(up.x, 0, 1e-12);
    EXPECT_NEAR(up.y, 2, 1e-12);
    EXPECT_NEAR(vec::angle({0, 2}), std::numbers::pi / 2, 1e-12);
    EXPECT_GT(vec::cross({1, 0}, {0, 1}), 0);
    EXPECT_EQ(vec::truncated({30, 40}, 5), Vec2(3, 4));
    EXPECT_EQ(vec::truncated({3, 4}, 6), Vec2(3, 4));
    EXPECT_EQ(vec::truncated({}, 6), Vec2());
}

TEST(Geometry, PlacementsUndoThemselvesAndAFlatOneMapsToTheOrigin)
{
    // Maps (x, y) to (3y + 10, 20 - 2x). The unit square's corners go to (10, 20) and (13, 18),
    // hence bounds from (10, 18) with size 3 x 2.
    const Transform place{0, -2, 3, 0, 10, 20}; // turned clockwise, stretched unevenly
    const Vec2 point = place.inverted().apply(place.apply({7, -5}));
    EXPECT_NEAR(point.x, 7, 1e-12);
    EXPECT_NEAR(point.y, -5, 1e-12);
    EXPECT_EQ(place.bounds({{0, 0}, {1, 1}}), (Rect{{10, 18}, {3, 2}}));
    EXPECT_EQ((Transform{0, 0, 0, 0, 5, 5}).inverted().apply({5, 5}), Vec2());
}

TEST(Geometry, PointsInsideAConcaveShape)
{
    const Polygon hook{{0, 0}, {30, 0}, {30, 30}, {20, 30}, {20, 10}, {0, 10}};
    EXPECT_TRUE(vec::inside(hook, {25, 25}));
    EXPECT_TRUE(vec::inside(hook, {5, 5}));
    // Within the bounding box, but in the open part of the hook.
    EXPECT_FALSE(vec::inside(hook, {10, 20}));
    EXPECT_FALSE(vec::inside({}, {0, 0}));
}
