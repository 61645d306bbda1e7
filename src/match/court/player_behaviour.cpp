#include <cmath>

#include "core/random.h"
#include "foundation/device/game_config.h"
#include "match/court/log.h"
#include "match/court/match.h"
#include "match/court/pitch.h"

namespace court {

namespace {

constexpr double spotReached = BALL_DISTANCE_STEAL, screenReached = 100, serveReached = 20;
constexpr double lastSteps = 300, stepPace = 3, slowestStep = 120; // of who goes to throw the ball in
constexpr double turnsInSecond = 6;                                // how soon they lead to the ball
constexpr double firstHold = 1; // seconds until he hands the ball to the one who begins the set play
constexpr int receiverStraysX = 100, receiverStraysY = 200;

}

void Player::resetSteeringAISwitcher()
{
    steering.On = {};
}

void Player::arriveAt(const Target& target)
{
    steering.target = target;
    steering.On.arrive = true;
}

void Player::pursueBall()
{
    steering.target = {{}, &match.ball};
    steering.On.pursuit = true;
}

void Player::update_match_normal()
{
    if (game_config::bCheckeFormation || (!match.ball.lastOwner && position_id != game_config::ID_C))
        return;
    if (!fetchBall())
        takePosition();
    releaseSkillAutomatically();
    tryReleaseActiveSkill();
}

// Takes the pass that is for him. Answers whether it is within his reach.
bool Player::catchPass()
{
    const Ball& ball = match.ball;
    const double above = ball.height - height;
    if (ball.receiver != this || above < 0 || above > PLAYER_HEIGHT + DISTANCE_TO_PICK || ball.shooting
        || !willBallPenetrateMe())
        return false;
    if (match.contest.rebounder_number() == 0)
        pickBall();
    return true;
}

// Answers whether the ball is all that he thinks of now.
bool Player::fetchBall()
{
    Ball& ball = match.ball;
    if (ball.owner)
        return false;
    if (tryRebound()) {
        if (climb > 0)
            setPlayerStatus(Status::rebound);
        return false;
    }
    if (ball.receiver == this) {
        if (catchPass())
            return false;
        velocity = {};
        return true;
    }
    const bool isForOthers = ball.receiver && ball.receiver->team_id == team_id
        && ball.passProtectedTime < game_config::BALL_PASS_PROTECT_TIME;
    if (isForOthers || match.closestToBall(team_id) != this)
        return false;
    pursueBall();
    // A turn that still brings points goes on with the attackers.
    const bool mayHaveIt = ball.lastOwner->team_id == team_id || match.turn().score == 0;
    const bool loose = !ball.receiver && !ball.shooting && ball.height < PLAYER_HEIGHT;
    if (loose && mayHaveIt && distance2Ball() <= DISTANCE_TO_PICK)
        pickBall();
    return true;
}

void Player::takePosition()
{
    if (isTeamCompeteBall())
        competePosition();
    else if (isTeamAttack())
        attackPosition();
    else
        defendPosition();
}

// From his spot in defence up to halfway to that in attack, as the ball is farther from his end.
void Player::competePosition()
{
    const Vec2 defence = team().defenceSpot(position_id);
    const Vec2 attack = team().attackSpot(position_id).at;
    const double end = std::copysign(cPitch::logic_p_half_width, selfGoal().x);
    const double share = std::abs(match.ball.pos.x - end) / (2 * cPitch::logic_p_half_width) * 0.5;
    arriveAt({{defence.x + (attack.x - defence.x) * share, defence.y}});
}

void Player::attackPosition()
{
    const Spot spot = team().attackSpot(position_id);
    if (team().isRunoffFinished()) {
        sinceDecision = 0;
        if (isBallOwner())
            tryScore();
        else
            arriveAt({spot.at});
        return;
    }
    if (team().runoff_timeline == 1 && isBallOwner() && match.mPlayerControllBallTime >= firstHold
        && team().ballHolder() != position_id) {
        log("预设跑位，传球2");
        passBall(&team().at(team().ballHolder()));
    }
    if (spot.screens > 0 && !runoff_done && !isBallOwner()) {
        Player& opponent = *getFoeList()[std::size_t(spot.screens) - 1];
        arriveAt({{}, &opponent});
        if (vec::distance(pos, opponent.pos) <= screenReached) {
            runoff_done = true;
            tryScreen(opponent);
        }
        return;
    }
    arriveAt({spot.at});
    if (vec::distance(pos, spot.at) <= spotReached)
        runoff_done = true;
}

// Who is to block a shot leaves his own opponent for the one who takes it.
Player& Player::guardedFoe() const
{
    const Ball& ball = match.ball;
    const bool blocks = match.turn().failId == simulation::FailId::block
        && match.turn().failRelPos == position_id + 1 && match.team(1 - team_id).isRunoffFinished();
    return !blocks ? foePlayer() : ball.owner ? *ball.owner : *ball.receiver;
}

// Between his opponent and the basket. He has to be at him already before he can steal.
void Player::defendPosition()
{
    sinceDecision = 0;
    Player& foe = guardedFoe();
    if (steering.target.actor == &foe && foe.isBallOwner()
        && vec::distance(pos, foe.pos) < BALL_DISTANCE_STEAL)
        stealBall();
    steering.target = {{}, &foe};
    steering.On.interpose = true;
}

Vec2 Player::throwInSpot() const
{
    const Ball& ball = match.ball;
    if (!ball.lastOwner || ball.lastOwner->team_id == team_id)
        return team().defenceSpot(position_id);
    if (position_id == ball.serverPosition)
        return ball.serverPoint;
    if (position_id == ball.serverReceiverPosition)
        return {ball.serverPoint.x / 2, 0};
    return team().attackSpot(position_id).at;
}

void Player::update_match_dead(bool serving)
{
    steering.path.Clear();
    steering.On.obstacle_avoidance = steering.On.wall_avoidance = false;
    const Ball& ball = match.ball;
    const bool attacks = ball.lastOwner && ball.lastOwner->team_id != team_id;
    if (attacks && position_id == ball.serverPosition) {
        if (serving)
            serveBall();
        return;
    }
    Vec2 spot = throwInSpot();
    if (attacks && position_id == ball.serverReceiverPosition) {
        spot.x += chance::integer(-receiverStraysX, receiverStraysX);
        spot.y += chance::integer(-receiverStraysY, receiverStraysY);
    }
    arriveAt({spot});
}

void Player::serveBall()
{
    Ball& ball = match.ball;
    const double left = vec::distance(pos, ball.serverPoint);
    steering.target = {ball.serverPoint};
    if (left >= lastSteps) {
        steering.On.seek = true;
    } else { // or he would run past the ball and circle it
        const double speed = std::clamp(left * stepPace, slowestStep, maxSpeed);
        const Vec2 wanted = vec::direction(pos, ball.serverPoint) * speed;
        velocity += (wanted - velocity) * (turnsInSecond * stepTime);
    }
    if (isBallOwner() || left >= serveReached)
        return;
    if (distance2Ball() > DISTANCE_TO_PICK) { // it is still on its way from the basket
        velocity = {};
        return;
    }
    heading = {pos.x > 0 ? -1.0 : 1.0, 0};
    pickBall();
    match.fastForawrdMatchTime();
    ball.update(stepTime);
    log("传球 6");
    passBall(&team().at(ball.serverReceiverPosition));
    match.setMatchStatus(MatchStatus::normal);
}

void Player::releaseSkillAutomatically()
{
    const bool mayCast = match.releasesSkills && team_id == match.userTeam && !isPVPMatch(match.mode)
        && match.mode != MATCH_MODE::DEMO && !match.isGamePaused() && team().team_turn_skill_index == 1;
    if (mayCast && skill && skill->isPrepared())
        skill->activelyRelease();
}

}
