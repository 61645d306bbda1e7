// What scripts and developer tools may ask of a player. No match calls these.
#include <algorithm>

#include "core/random.h"
#include "foundation/game_config.h"
#include "match/court/match.h"

namespace court {

namespace {

constexpr double closeDefence = 120, dangerousDistance = 200;
constexpr double sameDirection = 0.95;                              // cosine
constexpr double knockDownTime = 2, roarTime = 5, wanderTime = 0.5; // seconds
constexpr int wanderReach = 120;

std::string_view nameOf(int position)
{
    return game_config::ALL_POSITION.at(std::size_t(position)).name;
}

}

// Null if nobody in that team is available. He leaves himself out, so he may ask about his own
// team, and of two equally near the first stays.
Player* Player::closestPlayer(int team) const
{
    Player* closest = nullptr;
    for (Player* player : match.team(team).team_players)
        if (player != this && player->isAvailable()
            && (!closest || vec::distance(pos, player->pos) < vec::distance(pos, closest->pos)))
            closest = player;
    return closest;
}

int Player::numberOfFoeWhoDefendCloseOnMe() const
{
    // Counts foes steering at him, whether available or not. One at 119 counts, one at 120 does
    // not.
    return int(std::ranges::count_if(getFoeList(), [&](const Player* foe) {
        return foe->steering.target.actor == this && vec::distance(pos, foe->pos) < closeDefence;
    }));
}

// Looks into a cone of about 18 degrees to either side of the way. How far the destination is
// plays no part, so a foe beyond it can be found too.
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

// Holds only while he is nearer to his own basket than to the other one.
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

void Player::wander()
{
    // pickBall and passBall2 set this timer to 5, so after them a new spot is drawn at once. Spots
    // lie around wanderPos, not around him, so he does not drift away.
    if (sinceDecision > wanderTime) {
        sinceDecision = 0;
        const auto stray = [] { return double(chance::integer(-wanderReach, wanderReach)); };
        steering.target = {wanderPos + Vec2{stray(), stray()}};
    }
    steering.On.arrive = true;
}

void Player::beKnockDown()
{
    fallTime = knockDownTime;
}

void Player::battleRoar()
{
    // While this is above 0, canSteal refuses to take the ball from him.
    invincibleTime = roarTime;
}

}
