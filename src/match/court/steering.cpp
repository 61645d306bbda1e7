/*
 * Works out the force that steers an actor on the pitch. Each behaviour, such as seeking a point,
 * guarding a man or keeping off walls, yields a force of its own, mostly the velocity it wants
 * minus the present one. Calculate asks those switched on in a fixed order and adds them up until
 * the actor's maxForce is used up, so the earlier ones win when strength is short. Player::moveOn
 * then divides the sum by the mass and applies it for one step. The behaviours only read the
 * actors, but FollowPath also moves its path on.
 */
#include "match/court/steering.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <utility>

#include "match/court/pitch.h"

namespace court {

namespace {

constexpr double detectionLength = 40; // within which obstacles count
constexpr double feelerLength = 100;
constexpr double wallWeight = 20;
constexpr double decelerationTweak = 0.3;
constexpr double lookAhead = 1;    // seconds, when he brakes
constexpr double headOn = -0.95;   // cosine: the evader comes towards him
constexpr double prediction = 0.5; // seconds, when he guards somebody
constexpr double brakingWeight = 0.2;
constexpr double waypointReached = 50;

constexpr double W = cPitch::logic_p_half_width, H = cPitch::logic_p_half_height;

// False when there is no strength left for the force.
bool AccumulateForce(const Actor& vehicle, Vec2& total, Vec2 force)
{
    // What is left depends on the length of the sum, not on what was spent. With a maxForce of 100
    // and a total of 80, a force of 50 is cut to 20; if it points backwards, the total drops to 60
    // and 40 are left for the next one.
    const double left = vehicle.maxForce - vec::length(total);
    if (left <= 0)
        return false;
    total += vec::truncated(force, left);
    return true;
}

// x along the heading, y to the left of it.
Vec2 PointToLocalSpace(const Actor& vehicle, Vec2 point)
{
    const Vec2 way = point - vehicle.pos;
    return {vec::dot(way, vehicle.heading), vec::dot(way, vehicle.side())};
}

Vec2 VectorToWorldSpace(const Actor& vehicle, Vec2 local)
{
    return vehicle.heading * local.x + vehicle.side() * local.y;
}

// Measured to the other's edge, hence his radius on top, and compared as squares to save the root.
// Nobody is an obstacle to himself.
bool isNear(const Actor& vehicle, const Actor& other)
{
    const Vec2 way = other.pos - vehicle.pos;
    const double range = detectionLength + other.radius;
    return &other != &vehicle && vec::dot(way, way) < range * range;
}

}

// Each wall begins where the one before it ends, so the pitch lies on the same side of all four.
// Keep that order, as WallAvoidance pushes along their normals.
const std::array<Wall, 4> walls{
    {{{-W, -H}, {W, -H}}, {{W, -H}, {W, H}}, {{W, H}, {-W, H}}, {{-W, H}, {-W, -H}}}};

// r and s say how far along a-b and c-d the crossing lies, from 0 to 1. For (0,0)-(10,0) and
// (4,-3)-(4,3), bottom is 60, r is 0.4 and s is 0.5, which gives the point (4,0) at distance 4.
std::optional<Crossing> LineIntersection2D(Vec2 a, Vec2 b, Vec2 c, Vec2 d)
{
    const double bottom = vec::cross(b - a, d - c);
    // Parallel lines, and also a line without length, which would otherwise divide by zero.
    if (bottom == 0)
        return std::nullopt;
    const double r = vec::cross(d - c, a - c) / bottom;
    const double s = vec::cross(b - a, a - c) / bottom;
    // The ends don't count, so lines that merely touch there have no crossing.
    if (!(r > 0 && r < 1 && s > 0 && s < 1))
        return std::nullopt;
    return Crossing{vec::distance(a, b) * r, a + (b - a) * r};
}

void Path::Set(std::vector<Vec2> way)
{
    // Waypoints are counted from 1, so current - 1 is the index. Pointers from CurrentWaypoint are
    // no longer valid after this.
    points = std::move(way);
    current = 1;
}

void Path::SetNextWaypoint()
{
    ++current;
    if (looped && Finished())
        current = 1;
}

const Vec2* Path::CurrentWaypoint() const
{
    return current >= 1 && !Finished() ? &points[current - 1] : nullptr;
}

// At full speed up to the very point, without braking. With a maxSpeed of 200 and 50 already in
// that direction, the force is 150.
Vec2 Seek(const Actor& vehicle, Vec2 point)
{
    return vec::direction(vehicle.pos, point) * vehicle.maxSpeed - vehicle.velocity;
}

Vec2 Flee(const Actor& vehicle, Vec2 point)
{
    return vec::direction(point, vehicle.pos) * vehicle.maxSpeed - vehicle.velocity;
}

Vec2 Arrive(const Actor& vehicle, Vec2 point, SteeringBehaviors::Deceleration deceleration)
{
    // Judged from where he will be in a second. Whoever is 100 away and runs there at 150 would be
    // 50 past the point, so the wanted velocity already points back and brakes him.
    const Vec2 ahead = vehicle.pos + vehicle.velocity * lookAhead;
    const double distance = vec::distance(ahead, point);
    if (distance == 0)
        return {};
    // Nearer points ask for less speed: at a deceleration of 1, a distance of 30 allows 100, and
    // far points are capped at maxSpeed.
    const double braked = distance / (double(deceleration) * decelerationTweak);
    return vec::direction(ahead, point) * std::min(braked, vehicle.maxSpeed) - vehicle.velocity;
}

Vec2 Pursuit(const Actor& vehicle, const Actor& evader)
{
    const Vec2 way = evader.pos - vehicle.pos;
    // If the other is in front and comes towards him, within about 18 degrees of head-on, no
    // prediction is needed.
    if (vec::dot(way, vehicle.heading) > 0 && vec::dot(vehicle.heading, evader.heading) < headOn)
        return Seek(vehicle, evader.pos);
    // The farther the other is, the farther ahead he aims. At a distance of 300, with a maxSpeed
    // of 200 and an evader at 100, that is one second, so 100 units ahead of the evader.
    const double time = vec::length(way) / (vehicle.maxSpeed + vec::length(evader.velocity));
    return Seek(vehicle, evader.pos + evader.velocity * time);
}

// Puts the defender on the line from the basket to where the attacker will be in half a second,
// two of his own radii short of him. Close to the basket he follows a ball owner at that gap;
// otherwise he goes out no farther than the three-point line. A target that is no player yields no
// force.
Vec2 Interpose(const Actor& vehicle, const Actor& attacker, const Guarding& guarding)
{
    if (!guarding.isPlayer)
        return {};
    const Vec2 basket = guarding.basket;
    const Vec2 expected = attacker.pos + attacker.velocity * prediction;
    const double attackerDistance = vec::distance(basket, expected);
    double distance = std::max(0.0, attackerDistance - 2 * vehicle.radius);
    if (!guarding.hasBall || attackerDistance > cPitch::SHOOT_LINE) {
        distance = std::min(distance, cPitch::DISTANCE_3P_LINE);
        // Far behind the play he keeps his own depth.
        const Vec2 his = attacker.pos - basket, own = vehicle.pos - basket;
        // Compares the difference of the squares, not the square of the difference. If W were 400,
        // an attacker at 500 and a defender at 300 would just reach it, with 250000 - 90000 =
        // 160000. His own depth then replaces the three-point limit.
        if (!guarding.hasBall && vec::dot(his, his) - vec::dot(own, own) >= W * W)
            distance = vec::length(own);
    }
    return Arrive(
        vehicle, basket + vec::direction(basket, expected) * distance, SteeringBehaviors::Deceleration::fast);
}

Vec2 ObstacleAvoidance(const Actor& vehicle, std::span<Actor* const> obstacles)
{
    const Actor* closest = nullptr;
    Vec2 place;
    double least = 0;
    for (const Actor* obstacle : obstacles) {
        if (!isNear(vehicle, *obstacle))
            continue;
        const Vec2 local = PointToLocalSpace(vehicle, obstacle->pos);
        const double reach = obstacle->radius + vehicle.radius;
        // Only those in front count, and only if the two would touch when he runs straight on.
        if (local.x < 0 || std::abs(local.y) >= reach)
            continue;
        const double half = std::hypot(reach, local.y);
        const double touch = local.x > half ? local.x - half : local.x + half;
        if (!closest || touch < least) {
            closest = obstacle;
            place = local;
            least = touch;
        }
    }
    if (!closest)
        return {};
    // Grows as the obstacle gets nearer: 1 at a distance of 40, 1.25 at 30 and 2 at 0.
    const double urgency = 1 + (detectionLength - place.x) / detectionLength;
    return VectorToWorldSpace(
        vehicle, {(closest->radius - place.x) * brakingWeight, (closest->radius - place.y) * urgency});
}

Vec2 WallAvoidance(const Actor& vehicle, std::span<const Wall> around)
{
    constexpr double eighth = std::numbers::pi / 4;
    const Vec2 ahead = vehicle.heading * feelerLength;
    // One feeler of full length straight ahead and two of half length at 45 degrees to either
    // side, which notice a wall that he runs along at a slant. A feeler that starts exactly on a
    // wall does not cross it, so that wall gives no push.
    const std::array feelers{vehicle.pos + ahead, vehicle.pos + vec::rotated(ahead, -eighth) * 0.5,
        vehicle.pos + vec::rotated(ahead, eighth) * 0.5};
    std::optional<Crossing> closest; // of all feelers so far
    Vec2 normal, force;
    for (const Vec2 feeler : feelers) {
        for (const Wall& wall : around) {
            const std::optional<Crossing> crossing
                = LineIntersection2D(vehicle.pos, feeler, wall.from, wall.to);
            if (crossing && (!closest || crossing->distance < closest->distance)) {
                closest = crossing;
                normal = wall.normal();
            }
        }
        if (closest)
            force = normal * vec::distance(feeler, closest->point);
    }
    return force;
}

Vec2 FollowPath(const Actor& vehicle, Path& path)
{
    // Moves on by one waypoint a call at most. The waypoint is fetched again below, because it may
    // have changed or the path may have ended; then the path is cleared and no force is left.
    if (const Vec2* next = path.CurrentWaypoint();
        next && vec::distance(*next, vehicle.pos) <= waypointReached)
        path.SetNextWaypoint();
    if (const Vec2* next = path.CurrentWaypoint())
        return Seek(vehicle, *next);
    path.Clear();
    return {};
}

Vec2 SteeringBehaviors::Calculate(
    const Actor& vehicle, std::span<Actor* const> obstacles, const Guarding& guarding)
{
    Vec2 total;
    // A behaviour that is switched off counts as success, so the chain goes on. The forces come as
    // functions, so those after the end of the chain are never worked out, and a path they would
    // follow stays where it is.
    const auto add
        = [&](bool on, const auto& force) { return !on || AccumulateForce(vehicle, total, force()); };
    const bool moving = On.moving();
    // The first one that finds no strength left ends the sum.
    (void)(add(moving && On.wall_avoidance, [&] { return WallAvoidance(vehicle, walls) * wallWeight; })
        && add(moving && On.obstacle_avoidance,
            [&] { return ObstacleAvoidance(vehicle, obstacles) * weightObstacleAvoidance; })
        && add(On.flee, [&] { return Flee(vehicle, target.at()); })
        && add(On.seek, [&] { return Seek(vehicle, target.at()); })
        && add(On.arrive, [&] { return Arrive(vehicle, target.at(), Deceleration::fast); })
        && add(On.pursuit && target.actor, [&] { return Pursuit(vehicle, *target.actor); })
        && add(On.interpose && target.actor, [&] { return Interpose(vehicle, *target.actor, guarding); })
        && add(On.follow_path, [&] { return FollowPath(vehicle, path); }));
    return total;
}

}
