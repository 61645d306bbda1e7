// The court in its own units, 16 to the foot: where its lines, baskets and throw-ins are, and where on the
// screen a point of it is seen. Its middle is (0, 0); x goes to the right, y away from us. Team 0 defends the
// left basket.
#pragma once

#include "engine/pictures/geometry.h"

namespace cPitch {

inline constexpr double PITCH_HEIGHT = 25; // feet from the middle to a side line
inline constexpr double logic_p_half_height = 400;
inline constexpr double feet(double number)
{
    return number * logic_p_half_height / PITCH_HEIGHT;
}
inline constexpr double logic_p_half_width = feet(47);

inline constexpr double DISTANCE_3P_LINE = feet(23) + 13; // of the arc from the basket
inline constexpr double DISTANCE_3P_LINE_CLOSE = DISTANCE_3P_LINE / 25 * 22 + 18; // of its straight ends
inline constexpr double DISTANCE_3P_LINE_XOFF_FROM_TERM = feet(14);               // how far these reach
inline constexpr double DISTANCE_INNER_SIDE = DISTANCE_3P_LINE * 0.6;
inline constexpr double SHOOT_LINE = DISTANCE_3P_LINE + 170; // nobody shoots from farther away
inline constexpr double BASKET_HEIGHT = feet(10);
inline constexpr double ZONE_DEFEND_RADIUS = feet(9.84); // in which defenders react to a shot

// On the screen, in points. The picture of the court narrows towards the far side line.
inline constexpr double PITCH_IMG_WIDTH = 1004, PITCH_IMG_HEIGHT = 314;
inline constexpr double farInset = 106; // how much narrower it is there, on each side
inline constexpr double STADIUM_WIDTH = 1750, STADIUM_HEIGHT = 768;
inline constexpr double POS_Z_FACTOR = 262 / BASKET_HEIGHT * 0.5; // points to a unit of height

Vec2 getGoalLogicPosition(int team);                      // the basket that it defends
Vec2 getBallServePosition(int team);                      // where it throws the ball in
bool is3PointShoot(Vec2 from, int goal, double distance); // to the basket that team `goal` defends
Vec2 limited(Vec2 point);                                 // the nearest one on the court
inline bool outside(Vec2 point)
{
    return point != limited(point);
}

struct Seen {
    Vec2 at; // from the middle of the court's picture
    double scale = 1;
};
// With game_config::B_USE_FULL_3D the court is a plain plan of this size, which a camera tilts.
inline Size planSize{PITCH_IMG_WIDTH, PITCH_IMG_HEIGHT};
Seen pos2D23D_scale(Vec2 point);
int drawingOrder(Vec2 point); // whoever is nearer to us is drawn above

// --- for scripts and tools
Seen pos3D22D(Vec2 screenPoint); // back again, for a point measured from the picture's lower left corner

}
