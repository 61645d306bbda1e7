// What scripts and developer tools may ask of players, the ball and whatever else moves. No match calls
// these.
#include <algorithm>
#include <cmath>
#include <optional>

#include "core/random.h"
#include "foundation/device/game_config.h"
#include "match/court/match.h"
#include "match/court/pitch.h"

namespace court {

namespace {

// In court units, 16 to the foot: 120 is 7.5 feet and 200 is 12.5.
constexpr double closeDefence = 120, dangerousDistance = 200;
constexpr double sameDirection = 0.95;                              // cosine
constexpr double knockDownTime = 2, roarTime = 5, wanderTime = 0.5; // seconds
constexpr int wanderReach = 120;

std::string_view nameOf(int position)
{
    return game_config::ALL_POSITION.at(std::size_t(position)).name;
}

}

// Only available players count, and he never finds himself when asked about his own team. Of two
// at the same distance the earlier in the list wins; the result is null when nobody qualifies.
Player* Player::closestPlayer(int team) const
{
    Player* closest = nullptr;
    for (Player* player : match.team(team).team_players)
        if (player != this && player->isAvailable()
            && (!closest || vec::distance(pos, player->pos) < vec::distance(pos, closest->pos)))
            closest = player;
    return closest;
}

// Being near isn't enough: a foe counts only while his steering target is this player as well.
int Player::numberOfFoeWhoDefendCloseOnMe() const
{
    return int(std::ranges::count_if(getFoeList(), [&](const Player* foe) {
        return foe->steering.target.actor == this && vec::distance(pos, foe->pos) < closeDefence;
    }));
}

// A cosine above 0.95 means within about 18 degrees of the way. Only direction is tested, so a foe
// beyond the destination can be returned too.
Player* Player::foeInDirectionToDest(Vec2 destination) const
{
    Player* nearest = nullptr;
    const Vec2 way = vec::direction(pos, destination);
    for (Player* foe : getFoeList())
        if (foe->isAvailable() && vec::dot(way, vec::direction(pos, foe->pos)) > sameDirection
            && (!nearest || vec::distance(pos, foe->pos) < vec::distance(pos, nearest->pos)))
            nearest = foe;
    return nearest;
}

bool Player::isFoeInDangerousDistance(const Player& foe) const
{
    return foe.team_id != team_id && vec::distance(pos, foe.pos) < dangerousDistance
        && distance2SelfGoal() < distance2FoeGoal();
}

bool Player::availableForSpecialPosition(std::string_view letters) const
{
    return primaryPosition() == letters || secondaryPosition() == letters;
}

bool Player::isInPrimaryPosition() const
{
    return primaryPosition() == nameOf(position_id);
}

bool Player::isInSecondaryPosition() const
{
    return secondaryPosition() == nameOf(position_id);
}

void Player::runOff()
{
    const bool underBasket = position_id == game_config::ID_PF;
    arriveAt({underBasket ? foeGoal() : team().attackSpot(position_id).at});
}

// A new point, up to 120 units from the middle on each axis, is drawn only once more than half a
// second has passed since his last decision. Calls in between keep the old target and just leave
// arriving switched on.
void Player::wander()
{
    if (sinceDecision > wanderTime) {
        sinceDecision = 0;
        const auto stray = [] { return double(chance::integer(-wanderReach, wanderReach)); };
        steering.target = {{stray(), stray()}};
    }
    steering.On.arrive = true;
}

void Player::beKnockDown()
{
    // The larger value is kept, so a longer stun that is already running isn't cut short.
    stunTime = std::max(stunTime, knockDownTime);
}

void Player::battleRoar()
{
    invincibleTime = roarTime;
}

int Player::nClubMate() const
{
    return int(std::ranges::count_if(team().team_players_raw, [&](const Player& mate) {
        // Empty places are left out first, as they have no club to compare.
        return mate.isReal() && mate.property["club_id"] == property["club_id"];
    }));
}

// True comes only from a call that finds him facing the target already, or standing on it. With
// 0.5 radians to go and a limit of 0.2, three calls turn him by 0.2, 0.2 and 0.1 and return false;
// the fourth returns true.
bool Actor::RotateHeadingToFacePosition(Vec2 target, double maxTurnRate)
{
    const Vec2 wanted = vec::direction(pos, target);
    // Rounding can push the dot product slightly past 1, for which acos would give NaN.
    const double angle = std::acos(std::clamp(vec::dot(heading, wanted), -1.0, 1.0));
    if (angle < 0.00001 || wanted == Vec2{})
        return true;
    const double turn = std::min(angle, maxTurnRate) * (vec::cross(heading, wanted) < 0 ? -1 : 1);
    heading = vec::rotated(heading, turn);
    // Velocity turns by the same angle, so his speed stays as it was.
    velocity = vec::rotated(velocity, turn);
    return false;
}

void Path::addWayPoint(Vec2 point)
{
    points.push_back(point);
    if (points.size() == 1)
        current = 1;
}

// Tests the ball's last step against the walls and takes the crossing nearest to the middle of
// that step. The serve fields are written only when there is one.
bool Ball::chechOutOfField()
{
    const Vec2 middle = (lastPos + pos) / 2;
    std::optional<Vec2> crossing;
    for (const Wall& wall : walls)
        if (const auto found = LineIntersection2D(lastPos, pos, wall.from, wall.to))
            if (!crossing || vec::distance(found->point, middle) < vec::distance(*crossing, middle))
                crossing = found->point;
    if (!crossing)
        return false;
    serverPoint = *crossing;
    // Out on the far half the centre serves, otherwise the small forward; the point guard
    // receives.
    serverPosition = crossing->y > 0 ? game_config::ID_C : game_config::ID_SF;
    serverReceiverPosition = game_config::ID_PG;
    return true;
}

}

// Depth has to come first, since the width of the picture's row depends on it. For (951, 157), y
// is 0, the row is 898 points wide, and x is 449 * 2 * 752 / 898 = 752, the right end line.
cPitch::Seen cPitch::pos3D22D(Vec2 screenPoint)
{
    const double y = (2 * screenPoint.y / PITCH_IMG_HEIGHT - 1) * logic_p_half_height;
    const double scale = pos2D23D_scale({0, y}).scale;
    const double x
        = (screenPoint.x - PITCH_IMG_WIDTH / 2) * 2 * logic_p_half_width / (scale * PITCH_IMG_WIDTH);
    return {{x, y}, scale};
}
