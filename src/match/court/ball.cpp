/*
 * Moves the ball step by step and settles what happens at the rim, the lines and the floor. In
 * update the holder carries it or, in normal play, fly tests the rim and the lines; dribbling and
 * the bounce follow. The step itself comes last, so those tests see the outcome of the step
 * before. `shooting` marks a flight that may still score, and score, rebound, touchFloor and
 * beCapped end it.
 */
#include "match/court/ball.h"

#include <cmath>

#include "foundation/device/game_config.h"
#include "match/court/log.h"
#include "match/court/match.h"
#include "match/court/pitch.h"

namespace court {

namespace {

constexpr double dribbleSpeed = 220;
constexpr double BALL_BOUNCE_ATTENUATION = 0.7, BALL_BOUNCE_ATTENUATION_XY = 0.7;
constexpr double BALL_ATTENUATION_EDGE = 50; // it bounces no more when it leaves the floor slower than this
constexpr double throughNet = 100;           // how fast it still goes sideways
constexpr double underNet = 60;              // from here it goes to the one who throws it in
constexpr double toServer = 5;               // the share of the way in a second
constexpr double cheerDelay = 0.5;           // seconds of real time
constexpr double outAfter = 1;               // seconds: until then a throw-in may still be outside

// How high it springs off the rim towards somebody at that distance.
double reboundSpeed(double distance)
{
    return distance <= cPitch::DISTANCE_INNER_SIDE ? 300 : distance <= cPitch::DISTANCE_3P_LINE ? 350 : 400;
}

}

void Ball::update(double seconds)
{
    passProtectedTime += seconds;
    if (owner)
        carry();
    else if (match.status() == MatchStatus::normal && lastOwner)
        fly();
    else if (match.status() == MatchStatus::server && height < underNet)
        velocity = (serverPoint - pos) * toServer;
    if (owner)
        dribble();
    if (height <= 0)
        touchFloor();

    lastPos = pos;
    pos += velocity * seconds;
    updateActor(seconds);

    // Gravity being negative, the later time at rim height is -v + sqrt(v² + 2 (rim - height) /
    // g). Rising at 540 from rim height, v is -1 and the root 1, which makes 2 s.
    const double v = climb / GRAVITY_ACC;
    const double square = 2 * (cPitch::BASKET_HEIGHT - height) / GRAVITY_ACC + v * v;
    time2Fall2BasketLine = square < 0 ? -1 : std::sqrt(square) - v;
}

void Ball::carry()
{
    pos = owner->pos + owner->heading * (owner->radius / 2);
    receiver = nullptr;
}

void Ball::fly()
{
    if (fallsThroughRim()) {
        if (shooting && match.shotGoesIn())
            score();
        else if (shooting && !rebounced)
            rebound();
    } else if (match.mMatchTimelapsed >= outAfter && !receiver && cPitch::outside(pos)) {
        leaveCourt();
    }
}

bool Ball::fallsThroughRim() const
{
    constexpr double rim = cPitch::BASKET_HEIGHT;
    // The middle part accepts a fall from above the rim as well as a flight that has just turned
    // below it. A low bounce passes too, which is why fly also asks for `shooting`.
    return climb < 0 && (lastHeight >= rim || lastClimb >= 0) && height <= rim;
}

void Ball::score()
{
    Player& scorer = *lastOwner;
    Team& attack = match.team(scorer.team_id);
    Team& defence = match.team(1 - scorer.team_id);
    const int points = std::abs(match.turn().score);
    log("goal");
    attack.updateTeamScore(points);
    match.setMatchStatus(MatchStatus::server);
    log("进球，发球");

    shooting = false;
    velocity = vec::truncated(velocity, throughNet);
    if (!dunk) // that one is slammed through it
        climb = 0;
    match.throwIn(defence.team_id);

    scorer.showPassiveSkill(simulation::Event::scored);
    attack.score_inARow += points;
    defence.score_inARow = 0;
    if (!dunk)
        match.view().playHoop(pos.x < 0 ? 0 : 1, HoopClip::toulan);
    match.view().playSound(dunk ? Sound::dunk : Sound::net);
    // `cheer` is chosen now, because `dunk` may have changed by the time the call runs.
    match.later(cheerDelay,
        [this, cheer = dunk ? Sound::loudcheer : Sound::cheer] { match.view().playSound(cheer); });
    match.turnAcc();
}

void Ball::rebound()
{
    log("rebounce");
    match.reset24SecTime();
    rebounced = true;
    const Vec2 way = match.getReboundWinner().pos - pos;
    climb = reboundSpeed(vec::length(way));
    // Up and down again to the present height: a climb of 300 gives 600 / 540 = 1.11 s. The aim is
    // where the winner stands now.
    const double time = 2 * climb / -GRAVITY_ACC;
    log("rebound time : %f", time);
    velocity = way / time;
    shooting = false;
    match.view().playHoop(pos.x < 0 ? 0 : 1, HoopClip::tankuang);
    match.view().playSound(Sound::rebound);
}

void Ball::leaveCourt()
{
    match.contest.clear();
    putDown(cPitch::limited(pos));
    const bool goesOn = match.turn().score != 0; // until the attackers have their points
    const int team = goesOn ? lastOwner->team_id : 1 - lastOwner->team_id;
    match.team(team).at(game_config::ID_PG).pickBall();
}

void Ball::dribble()
{
    if (owner->height > 0) {
        height = owner->height + BALL_DRIBBLE_HEIGHT;
    } else if (height >= BALL_DRIBBLE_HEIGHT) {
        // Pushed down from 40 at 220, it lands at about 303, leaves at 212 and rises to about
        // 41.6, just enough to get here again. With less speed or bounce the dribble would die
        // away.
        height = BALL_DRIBBLE_HEIGHT;
        climb = -dribbleSpeed;
    }
}

void Ball::touchFloor()
{
    height = 0;
    receiver = nullptr;
    shooting = false;
    match.contest.clear();
    climb *= -BALL_BOUNCE_ATTENUATION;
    if (std::abs(climb) < BALL_ATTENUATION_EDGE)
        climb = 0;
    // A ball that lies on the floor comes here at each step, so it soon stops rolling; lastHeight
    // is 0 by then, which keeps it silent.
    velocity = velocity * BALL_BOUNCE_ATTENUATION_XY;
    if (lastHeight > 0)
        match.view().playSound(Sound::bounce);
}

void Ball::beCapped(Player& blocker)
{
    log("盖帽!!!!");
    // Both are set before passBall, so that the pass is the blocker's and his team counts as the
    // attackers.
    lastOwner = owner = &blocker;
    match.turnAcc();
    shooting = false;
    log("盖帽传球 ");
    blocker.passBall();
}

}
