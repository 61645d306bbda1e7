// Moves a player over the court: one force out of the behaviours that are switched on. What comes first in
// `Calculate` has precedence; the others get what is left of his strength.
#pragma once

#include <array>
#include <cstddef>
#include <optional>
#include <span>
#include <vector>

#include "match/court/actor.h"

namespace court {

struct Wall {
    Vec2 from, to;
    Vec2 normal() const { return leftOf(vec::direction(from, to)); }
};
extern const std::array<Wall, 4> walls; // around the court, facing inwards

// The distance from `a` at which a--b meets c--d, if they cross between their ends.
struct Crossing {
    double distance;
    Vec2 point;
};
std::optional<Crossing> LineIntersection2D(Vec2 a, Vec2 b, Vec2 c, Vec2 d);

class Path {
public:
    void Set(std::vector<Vec2> points);
    void SetNextWaypoint();
    void Clear() { points.clear(); }
    const Vec2* CurrentWaypoint() const; // none before the first and after the last one
    bool Finished() const { return current > points.size(); }
    bool IsEmpty() const { return points.empty(); }

    bool looped = false;

    // --- for scripts and tools
    void addWayPoint(Vec2 point);

private:
    std::vector<Vec2> points;
    std::size_t current = 0; // from 1
};

// A place, or somebody who moves.
struct Target {
    Vec2 point;
    const Actor* actor = nullptr;
    Vec2 at() const { return actor ? actor->pos : point; }
};

// Whom somebody guards against: interpose keeps him between that one and his own basket.
struct Guarding {
    Vec2 basket;
    bool isPlayer = false; // nobody stands between the ball and the basket
    bool hasBall = false;
};

struct SteeringBehaviors {
    enum class Deceleration { fast = 1, normal, slow };
    struct Switches {
        bool wall_avoidance = false, obstacle_avoidance = true;
        bool flee = false, seek = false, arrive = false, pursuit = false, interpose = false,
             follow_path = false;
        bool moving() const { return flee || seek || arrive || pursuit || interpose || follow_path; }
    };

    Switches On;
    Target target;
    Path path;
    double weightObstacleAvoidance = 8;

    Vec2 Calculate(const Actor& vehicle, std::span<Actor* const> obstacles, const Guarding& guarding);
};

// What each behaviour asks of the vehicle.
Vec2 Seek(const Actor& vehicle, Vec2 point);
Vec2 Flee(const Actor& vehicle, Vec2 point);
Vec2 Arrive(const Actor& vehicle, Vec2 point, SteeringBehaviors::Deceleration deceleration);
Vec2 Pursuit(const Actor& vehicle, const Actor& evader);
Vec2 Interpose(const Actor& vehicle, const Actor& attacker, const Guarding& guarding);
Vec2 ObstacleAvoidance(const Actor& vehicle, std::span<Actor* const> obstacles);
Vec2 WallAvoidance(const Actor& vehicle, std::span<const Wall> around);
Vec2 FollowPath(const Actor& vehicle, Path& path);

}
