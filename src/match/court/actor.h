// What moves on the court: where it is, how fast, and how high above the floor. Lengths are court units,
// times seconds of match time.
#pragma once

#include "engine/pictures/geometry.h"

namespace court {

inline constexpr double GRAVITY_ACC = -540;
inline constexpr double BOUNDING_RADIUS = 40;
inline constexpr double MAX_SPEED = 600;

inline Vec2 leftOf(Vec2 way)
{
    return {-way.y, way.x};
}

struct Actor {
    Vec2 pos;
    Vec2 lastPos; // before the latest step
    Vec2 velocity;
    Vec2 heading{1, 0}; // of length 1
    double height = 0;
    double lastHeight = 0;
    double climb = 0; // how fast it rises
    double lastClimb = 0;

    double radius = BOUNDING_RADIUS;
    double mass = 1;
    double maxSpeed = MAX_SPEED;
    double maxForce = 20 * MAX_SPEED; // for steering

    Vec2 side() const { return leftOf(heading); }
    void SetPos(Vec2 place) { pos = lastPos = place; } // at once, without a way between
    void putDown(Vec2 place);                          // so, and to rest on the floor
    void moveBy(Vec2 way);                             // but not out over a line, nor farther out
    void resetVelocity();

    void updateActor(double seconds); // rises or falls; who owns it minds the floor

    // Sets off so that it rises by `rise`, then falls by `fall`, and is at the target then. Answers how long
    // that takes.
    double throw2_3DPoint(double rise, double fall, Vec2 target);

    // --- for scripts and tools
    // Turns by so many radians at most. Answers whether it looked there already.
    bool RotateHeadingToFacePosition(Vec2 target, double maxTurnRate = 80);
};

}
