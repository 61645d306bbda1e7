/*
 * Steps heights under gravity, keeps movement within the lines and works out the speeds with which
 * a throw reaches its target.
 */
#include "match/court/actor.h"

#include <algorithm>
#include <cmath>

#include "match/court/pitch.h"

namespace court {

void Actor::putDown(Vec2 place)
{
    SetPos(place);
    resetVelocity();
    height = lastHeight = 0;
}

void Actor::resetVelocity()
{
    climb = 0;
    velocity = {};
}

void Actor::moveBy(Vec2 way)
{
    const auto along = [](double now, double step, double line) {
        // Somebody at 120 with the line at 100 gets the range from -100 to 120, so he can still
        // come back in.
        return std::clamp(now + step, std::min(now, -line), std::max(now, line));
    };
    pos = {along(pos.x, way.x, cPitch::logic_p_half_width), along(pos.y, way.y, cPitch::logic_p_half_height)};
}

void Actor::updateActor(double seconds)
{
    lastClimb = climb;
    if (height > 0)
        climb += GRAVITY_ACC * seconds;
    lastHeight = height;
    height += climb * seconds;
}

double Actor::throw2_3DPoint(double rise, double fall, Vec2 target)
{
    if (rise <= 0) { // what is up already still makes a little bow
        constexpr double least = 10;
        fall += (rise == 0 ? 1 : -rise) + least;
        rise = least;
    }
    // From h = g t² / 2: at a gravity of 540, rising 270 takes 1 s and needs a climb of 540;
    // falling 270 takes another second.
    const double up = std::sqrt(2 * rise / -GRAVITY_ACC);
    const double time = up + std::sqrt(2 * fall / -GRAVITY_ACC);
    climb = -GRAVITY_ACC * up;
    velocity = (target - pos) / time;
    return time;
}

}
