#include "match/court/pitch.h"

#include <algorithm>
#include <cmath>

#include "foundation/device/game_config.h"

namespace cPitch {

namespace {

constexpr double basketOffset = feet(5.25); // from the end line
constexpr double serveOffset = 30;          // behind it

// -1 for the team whose basket is the left one.
double sideOf(int team)
{
    return (team == 0) == game_config::bTeam0_on_left ? -1 : 1;
}

// Of the court's picture at that depth, from 0 at the near side line to 1 at the far one.
double rowWidth(double depth)
{
    return PITCH_IMG_WIDTH - 2 * farInset * depth;
}

}

Vec2 getGoalLogicPosition(int team)
{
    return {sideOf(team) * (logic_p_half_width - basketOffset), 0};
}

Vec2 getBallServePosition(int team)
{
    return {sideOf(team) * (logic_p_half_width + serveOffset), -logic_p_half_height / 2};
}

// In the corners the line runs straight, so what counts there is how far from the middle he stands.
bool is3PointShoot(Vec2 from, int goal, double distance)
{
    if (std::abs(from.x) < logic_p_half_width - DISTANCE_3P_LINE_XOFF_FROM_TERM)
        return distance > DISTANCE_3P_LINE;
    return std::abs(from.y - getGoalLogicPosition(goal).y) > DISTANCE_3P_LINE_CLOSE;
}

Vec2 limited(Vec2 point)
{
    return {std::clamp(point.x, -logic_p_half_width, logic_p_half_width),
        std::clamp(point.y, -logic_p_half_height, logic_p_half_height)};
}

Seen pos2D23D_scale(Vec2 point)
{
    if (game_config::B_USE_FULL_3D) {
        const Vec2 middle{planSize.width / 2, planSize.height / 2};
        return {point * (middle.y / logic_p_half_height) + middle, 1};
    }
    const double depth = (point.y + logic_p_half_height) / (2 * logic_p_half_height);
    const double width = rowWidth(depth);
    return {{point.x * width / (2 * logic_p_half_width), PITCH_IMG_HEIGHT * (depth - 0.5)},
        width / PITCH_IMG_WIDTH};
}

int drawingOrder(Vec2 point)
{
    return int(game_config::ACTOR_INITIAL_Z_ORDER - point.y);
}

}
