#include <algorithm>
#include <cmath>
#include <utility>

#include "foundation/device/game_config.h"
#include "match/court/log.h"
#include "match/court/match.h"
#include "match/court/pitch.h"
#include "match/court/player.h"

namespace court {

namespace {

constexpr double movingSpeed = 50, stoppingSpeed = 30; // above these he begins to run, and goes on
constexpr double turningTime = 0.3;                    // seconds: who is running again by then runs on
constexpr double slidingSpeed = 70;                    // nobody stands at that
constexpr double dodgingSpeed = 120; // slower ones let others run round them, or they would dance on the spot
constexpr double shortestClip = 0.25;             // seconds
constexpr double smallTurn = 0.25;                // radians
constexpr double turningSpeed = 80;               // below it he turns on the spot
constexpr double calmSpeed = 150, calmTime = 0.6; // slower ones look one way for so many seconds
constexpr double longWay = 250;                   // court units; nobody runs that far backwards
constexpr double obstacleWeight = 12;             // how much he minds others when he moves
constexpr double screenedTime = 1.5;              // seconds
constexpr double offTheFloor = 0.0001;            // says that he has jumped before the first step lifts him
constexpr double teleportStep = 100;
constexpr int stealFrames = 15; // of the clip, until he has the ball

// By more than a right angle.
bool areOpposite(Sector one, Sector other)
{
    const int apart = std::abs(one - other);
    return std::min(apart, 16 - apart) > 4;
}

// Skills and layups are drawn from one side only.
Sector sidewaysTo(Sector sector)
{
    return sector <= 8 ? 5 : 13;
}

}

void Player::update(double seconds)
{
    if (!isReal())
        return;
    sinceDecision += seconds;
    for (double* left : {&stunTime, &mActionTime, &invincibleTime})
        *left = std::max(0.0, *left - seconds);
    resetSteeringAISwitcher();
    steering.On.obstacle_avoidance = vec::length(velocity) > dodgingSpeed;
    steering.weightObstacleAvoidance = obstacleWeight;
    statusTime += seconds;
    clipTime += seconds;
    lookTime += seconds;
    clipStep = seconds;
    stepStatus();
    moveOn(seconds);
    if (status == Status::steal)
        closeIn();
    advanceClip(clipStep);
    updateActor(seconds);
}

// Whoever kept running against a line would never get past a defender who stands there.
void Player::stopAtLines()
{
    if (std::abs(pos.x) >= cPitch::logic_p_half_width && pos.x * velocity.x > 0)
        velocity.x = 0;
    if (std::abs(pos.y) >= cPitch::logic_p_half_height && pos.y * velocity.y > 0)
        velocity.y = 0;
}

void Player::moveOn(double seconds)
{
    const Actor* const target = steering.target.actor;
    const Guarding guarding{selfGoal(), target != &match.ball, target && target == match.ball.owner};
    pull = steering.Calculate(*this, match.obstacles(), guarding) / mass;
    velocity += pull * seconds;
    velocity = vec::truncated(velocity, maxSpeed);
    lastPos = pos;
    if (match.whoThrowsIn() == this)
        pos += velocity * seconds;
    else { // or the next pass would be out
        moveBy(velocity * seconds);
        stopAtLines();
    }
    if (vec::dot(velocity, velocity) > 1e-8)
        heading = vec::direction({}, velocity);
    if (height >= 0)
        return;
    height = 0;
    if (climb < 0)
        resetVelocity();
}

// --- statuses

void Player::setPlayerStatus(Status next)
{
    status = next;
    statusTime = 0;
    enterStatus();
}

void Player::enterStatus()
{
    const auto attacked = [&] { // the basket that the ball is on its way to
        return match.ball.lastOwner ? match.ball.lastOwner->foeGoal() : selfGoal();
    };
    switch (status) {
    case Status::prepare_tipoff:
        return setPlayerAnimation(Clip::stand, facing({0, 0}));
    case Status::tipoff:
        return setPlayerAnimation(Clip::block, facing(match.ball.pos));
    case Status::runoff:
        return showPassiveSkill(simulation::Event::dribble);
    case Status::pass:
        return setPlayerAnimation(Clip::pass, facing(match.ball.tmpReceiver->pos));
    case Status::wait2receive:
        return setPlayerAnimation(Clip::catchBall, facing(match.ball.owner->pos));
    case Status::jumpShoot:
        return setPlayerAnimation(Clip::jumpShoot, facing(foeGoal()));
    case Status::dunk:
        return setPlayerAnimation(Clip::dunk, facing(foeGoal()));
    case Status::screen:
        resetVelocity();
        return setPlayerAnimation(Clip::screen, facing(steering.target.at()));
    case Status::beScreened:
        resetVelocity();
        return setPlayerAnimation(Clip::stand, lastDirection);
    case Status::box_out:
        resetVelocity();
        setPlayerAnimation(Clip::box_out, facing(attacked()));
        return showPassiveSkill(simulation::Event::def);
    case Status::rebound:
        setPlayerAnimation(Clip::rebound, facing(match.ball.pos));
        return skipFrames(8);
    case Status::jumpBlock:
        setPlayerAnimation(Clip::block, sectorOf(pos - attacked()));
        skipFrames(8);
        jumpBlock();
        height = offTheFloor;
        return;
    case Status::jumpBlockDunk:
        setPlayerAnimation(Clip::block, sectorOf(pos - selfGoal()));
        skipFrames(8);
        throw2_3DPoint(cPitch::BASKET_HEIGHT - 2 * BALL_DRIBBLE_HEIGHT, 0, selfGoal());
        height = offTheFloor;
        return;
    case Status::steal:
        return setPlayerAnimation(Clip::steal, facing(match.ball.pos));
    case Status::skillBackShoot:
    case Status::skillLayup:
    case Status::skillDunk:
    case Status::skillWithBall:
    case Status::skillWithoutBall:
        resetVelocity();
        return setPlayerAnimation(Clip::skill, sidewaysTo(facing(foeGoal())));
    case Status::stun:
        resetVelocity();
        return setPlayerAnimation(Clip::stand);
    case Status::layup:
        return setPlayerAnimation(Clip::layup, sidewaysTo(facing(foeGoal())));
    case Status::tipoff_jump: // the clip goes on
    case Status::skillShoot:
    case Status::stand:
    case Status::wait:
        return;
    }
}

void Player::stepStatus()
{
    switch (status) {
    case Status::prepare_tipoff:
        if (match.status() == MatchStatus::tipoff && position_id == game_config::ID_C)
            setPlayerStatus(Status::tipoff);
        return tryEnterRunOffNoWaitAnimEnded();
    case Status::tipoff:
        if (!after(8))
            hold();
        else if (tryRebound())
            setPlayerStatus(Status::tipoff_jump);
        return;
    case Status::tipoff_jump:
        if (after(5) && !match.ball.lastOwner)
            hold();
        return tryEnterRunOffNoWaitAnimEnded();
    case Status::runoff:
        return runOffStep();
    case Status::wait2receive:
        return receiveStep();
    case Status::jumpShoot:
        return shootStep();
    case Status::dunk:
        return dunkStep();
    case Status::box_out:
        return boxOutStep();
    case Status::rebound:
        if (after(3) && !isBallOwner())
            hold();
        return runOffWhen(height == 0);
    case Status::jumpBlock:
        if (after(3) && match.ball.shooting)
            hold();
        return runOffWhen(height == 0);
    case Status::jumpBlockDunk:
        return runOffWhen(height == 0);
    case Status::steal:
        if (!after(stealFrames)) // the other may run on
            return pursueBall();
        stealBall2();
        return setPlayerStatus(Status::runoff);
    case Status::skillBackShoot:
    case Status::skillLayup:
    case Status::skillDunk:
    case Status::skillWithBall:
    case Status::skillWithoutBall:
        return skillStep();
    case Status::skillShoot:
        if (!isBallOwner())
            holdsPosition = false;
        else if (holdsPosition && height > 0)
            hold();
        moveAsClipSays();
        return runOffWhen(hasLanded());
    case Status::layup:
        dribble();
        if (!hasLanded())
            return;
        log("上篮结束, %f", statusTime);
        return setPlayerStatus(Status::runoff);
    case Status::pass:
        return runOffWhen(hasLanded());
    case Status::screen:
        return runOffWhen(clip.ended);
    case Status::beScreened:
        return runOffWhen(statusTime >= screenedTime);
    case Status::stun:
        if (!match.ball.owner) // a pass was on its way to him
            catchPass();
        return runOffWhen(stunTime == 0 && height == 0);
    case Status::wait:
        return setPlayerStatus(Status::runoff);
    case Status::stand:
        return;
    }
}

void Player::runOffWhen(bool done)
{
    if (done)
        setPlayerStatus(Status::runoff);
}

void Player::tryEnterRunOffNoWaitAnimEnded()
{
    runOffWhen(match.status() >= MatchStatus::normal && height == 0);
}

// What he does between two actions. It lasts a moment, or he would twitch when he slows down or runs a curve.
// Whoever turns round while he runs is slow for a moment, and doesn't stop for it.
void Player::playRunOffClip()
{
    const bool isRunning = clip.clip == Clip::run || clip.clip == Clip::dribble;
    const bool isLoose = loops(clip.clip) || clip.clip == Clip::box_out;
    const double speed = vec::length(velocity);
    const bool slides = !isRunning && speed > slidingSpeed;
    if (isLoose && lookTime < shortestClip && !slides)
        return;
    const bool turnsRound = isRunning && vec::length(velocity + pull * turningTime) > movingSpeed;
    const bool moving = turnsRound || speed > (isRunning ? stoppingSpeed : movingSpeed);
    Clip next = isBallOwner() ? (moving ? Clip::dribble : Clip::stand_dribble)
        : moving              ? Clip::run
                              : Clip::stand;
    if (next == Clip::stand && isTeamDefend() && (steering.target.actor || foePlayer().isBallOwner()))
        next = Clip::box_out;
    const bool waits = !moving && next != Clip::box_out && isTeamAttack() && runoff_done;
    setPlayerAnimation(next, waits ? std::optional(facing(foeGoal())) : std::nullopt);
}

void Player::runOffStep()
{
    playRunOffClip();
    if (match.status() == MatchStatus::normal)
        update_match_normal();
    else if (match.status() == MatchStatus::dead_ball || match.status() == MatchStatus::server)
        update_match_dead(match.status() == MatchStatus::server);

    const bool high = match.ball.height > PLAYER_HEIGHT + DISTANCE_TO_PICK;
    if (status == Status::runoff && high && !match.ball.owner && isAvailable())
        setPlayerStatus(Status::box_out);
    if (status != Status::runoff) // feet don't slide while he acts
        resetSteeringAISwitcher();
    else if (clip.clip == Clip::box_out && clipTime > frames(20))
        hold();
}

// However fast the other runs, the ball is within the thief's reach when he takes it.
void Player::closeIn()
{
    const double left = std::max(frames(stealFrames) - statusTime, stepTime);
    const double gap = std::max(0.0, distance2Ball() - DISTANCE_TO_PICK);
    moveBy(vec::direction(pos, match.ball.pos) * std::min(gap / left, maxSpeed) * stepTime);
}

// So that the hands close when the ball comes.
void Player::receiveStep()
{
    const Ball& ball = match.ball;
    if (ball.receiver == this && ball.passTime - ball.passProtectedTime > frames(catchFrames))
        hold();
    if (!clip.ended)
        return;
    setPlayerStatus(Status::runoff);
    setPlayerAnimation(Clip::stand_dribble, lastDirection);
}

void Player::shootStep()
{
    if (isBallOwner() && after(11) && height == 0) {
        jumpShoot();
        height = offTheFloor;
    }
    runOffWhen(hasLanded());
}

void Player::dunkStep()
{
    if (isBallOwner() && after(6) && height == 0) {
        slamDunk();
        height = offTheFloor;
    } else if (isBallOwner() && after(20) && height > 0) {
        hold(); // hangs at the rim
    }
    runOffWhen(hasLanded());
}

void Player::boxOutStep()
{
    if (match.ball.height <= PLAYER_HEIGHT + DISTANCE_TO_PICK || match.ball.owner)
        setPlayerStatus(Status::runoff);
    else if (tryRebound() && climb > 0)
        setPlayerStatus(Status::rebound);
}

void Player::skillStep()
{
    const bool needsBall = status != Status::skillWithoutBall;
    if (!hasSpecialActiveSkill() || isBallOwner() != needsBall) {
        if (status == Status::skillLayup)
            log("球没了，停止");
        return setPlayerStatus(Status::runoff);
    }
    if (needsBall)
        moveAsClipSays();
    if (std::exchange(teleports, false) && status == Status::skillWithBall)
        SetPos(pos + vec::direction(pos, foeGoal()) * std::min(teleportStep, distance2FoeGoal() / 2));
    if (hasLanded())
        endSkillClip();
}

// A shot goes on where the skill's clip has brought him.
void Player::endSkillClip()
{
    const auto goOn = [&](Status next, int frameCount) {
        setPlayerStatus(next);
        skipFrames(frameCount);
        statusTime = frames(frameCount);
    };
    if (status == Status::skillBackShoot || (skill->isShot() && willBeBlocked()))
        goOn(Status::jumpShoot, 11);
    else if (status == Status::skillLayup)
        setPlayerStatus(Status::layup);
    else if (status == Status::skillDunk)
        goOn(Status::dunk, 5);
    else
        setPlayerStatus(Status::runoff);
}

void Player::moveAsClipSays()
{
    if (movesForward)
        dribble();
}

// --- clips

void Player::setPlayerAnimation(Clip next, std::optional<Sector> wanted)
{
    Sector sector = wanted.value_or(3);
    if (loops(next) && !wanted)
        sector = sectorOfLoop();
    else if (next == Clip::box_out && steering.target.actor)
        sector = clip.clip == next && isCalm() ? lastDirection : facing(steering.target.actor->pos);
    lastDirection = sector;
    const Facing drawn = facingOf(sector);
    if (std::exchange(mirrored, drawn.mirrored) != drawn.mirrored)
        lookTime = 0;
    const bool same = clip.number > 0 && clip.clip == next && clip.digit == drawn.digit;
    if (same && !clip.ended)
        return;
    clip.start(next, drawn.digit, *timings);
    holdsPosition = movesForward = teleports = false;
    clipTime = lookTime = 0;
}

// Along his way. Whoever turns on the spot turns to where the play is, but who has just ended an action looks
// on until he sets off.
Sector Player::sectorOfLoop() const
{
    const Sector ahead = sectorOf(heading);
    if (lastDirection == 0 || lastDirection == ahead)
        return ahead;
    const double speed = vec::length(velocity);
    if (speed > movingSpeed && areOpposite(ahead, lastDirection)
        && vec::distance(pos, steering.target.at()) > longWay)
        return ahead;
    if (isCalm() || (speed < movingSpeed && statusTime < calmTime))
        return lastDirection;
    if (speed < turningSpeed)
        return isTeamAttack() ? facing(foeGoal()) : sectorOf(pos - selfGoal());
    // A little to and fro is no turn.
    const Facing shown = facingOf(lastDirection);
    const bool almost = facingOf(sectorOf(vec::rotated(heading, smallTurn))) == shown
        || facingOf(sectorOf(vec::rotated(heading, -smallTurn))) == shown;
    return almost ? lastDirection : ahead;
}

// Or a defender would look to and fro with every small step.
bool Player::isCalm() const
{
    return vec::length(velocity) < calmSpeed && lookTime < calmTime;
}

void Player::advanceClip(double seconds)
{
    clip.advance(seconds, [this](ClipEvent event) { onAnimationEvent(event); });
}

void Player::onAnimationEvent(ClipEvent event)
{
    Ball& ball = match.ball;
    switch (event) {
    case ClipEvent::ball_leave:
        if (clip.clip == Clip::pass && ball.tmpReceiver)
            passBall2(*ball.tmpReceiver);
        else if (clip.clip == Clip::jumpShoot || clip.clip == Clip::layup
            || (clip.clip == Clip::skill && skill->isShot()))
            shootBall(false, clip.clip == Clip::layup);
        return;
    case ClipEvent::ball_get:
        if (clip.clip != Clip::catchBall)
            return;
        if (ball.owner)
            log("~~~ !!! player %d is experted to receive ball, but ball was catched by other ", player_id);
        else if (ball.receiver == this) // or it has been stolen, and is on its way to somebody else
            pickBall();
        return;
    case ClipEvent::teleport:
        teleports = true;
        return;
    case ClipEvent::move_fwd:
        movesForward = true;
        return;
    case ClipEvent::move_bwd: // none of his skills makes him step back
        movesForward = false;
        return;
    case ClipEvent::move_stop:
        movesForward = false;
        return resetVelocity();
    case ClipEvent::stand_jump:
        return jumpShoot();
    case ClipEvent::skill_shoot:
        if (hasSpecialActiveSkill())
            setPlayerStatus(Status::skillShoot);
        return;
    case ClipEvent::jump_dunk:
        return slamDunk();
    case ClipEvent::hold_pos:
        holdsPosition = true;
        return;
    case ClipEvent::end:
        return;
    }
}

}
