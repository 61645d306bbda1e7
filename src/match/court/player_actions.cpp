/*
 * Carries out what a player does with the ball, by writing owner, receiver, speed and flags
 * straight into the Ball that the match shares. The outcome is read from match.turn(); passing,
 * waiting, blocking and stealing are arranged so that play arrives at it. Several actions have two
 * stages: the first sets a status or starts a jump, the second touches the ball later, partly
 * through match.addEvent. The second stage asks again who has the ball, as that may have changed
 * in between. In a jump shot callBlockers has to enter the blocker before shootBall looks him up
 * and empties the list.
 */
#include <algorithm>
#include <cmath>

#include "core/random.h"
#include "foundation/device/game_config.h"
#include "foundation/screens/mylib.h"
#include "match/court/log.h"
#include "match/court/match.h"
#include "match/court/pitch.h"

namespace court {

namespace {

constexpr double handReach = BOUNDING_RADIUS - 15; // the ball leaves in front of the body
constexpr double handHeight = BALL_DRIBBLE_HEIGHT, overHead = 2 * BALL_DRIBBLE_HEIGHT;

constexpr double passTime = 0.9, slowestPass = 300;
constexpr double catchHeight = 0.75 * BALL_DRIBBLE_HEIGHT;

constexpr double threeLineMargin = 15; // for his feet
constexpr double backOut = cPitch::DISTANCE_3P_LINE + 20;
constexpr double layupDistance = cPitch::DISTANCE_3P_LINE / 2;
constexpr int layupChance = 4;    // one in so many
constexpr double longestHold = 4; // seconds after the set play in which he still drives to the basket
constexpr double longestWait = 9; // and in which he waits for whom the report names

constexpr double shotJump = 0.8 * BALL_DRIBBLE_HEIGHT, blockJump = BALL_DRIBBLE_HEIGHT;
constexpr double blockDistance = 100; // from here the shot can be reached
constexpr double blockMoment = 0.7;   // of the ball's way to the blocker

constexpr double reboundTime = 0.5; // seconds ahead
constexpr double dunkLead = 0.05;   // he lets go so long before he is over the basket
constexpr double slamSpeed = 150;   // of the ball that his hands push down through the ring

}

// --- holding and passing

void Player::pickBall()
{
    Ball& ball = match.ball;
    if (isBallOwner()) {
        log("shouldn't pick ball twice");
        return;
    }
    // Has to be worked out before lastOwner is overwritten below, or he would be compared with
    // himself and no turnover would be seen. A throw-in changes teams too, but serveBall picks the
    // ball up before the status is normal again, so it does not count here.
    const bool turnover
        = ball.lastOwner && ball.lastOwner->team_id != team_id && match.status() == MatchStatus::normal;
    if (turnover)
        ball.lastOwner->setPlayerStatus(Status::runoff);
    ball.owner = ball.lastOwner = this;
    ball.shooting = false;
    ball.velocity = {};
    ball.height = height + (height > 0 ? overHead : handHeight);
    sinceDecision = 5;
    match.mPlayerControllBallTime = 0;
    match.team(1 - team_id).forgetPass();
    match.contest.clear();
    if (turnover)
        match.turnAcc();
    match.view().playSound(Sound::catching);
}

// Without a receiver the ball goes to ID_C, or to ID_PF if he plays ID_C himself. In the air he
// passes at once. On the floor only the status and tmpReceiver are set, and ball.receiver stays
// null until passBall2 runs.
void Player::passBall(Player* receiver)
{
    if (hasSkillInUsing() || !isBallOwner())
        return;
    Player* const to = receiver
        ? receiver
        : &team().at(position_id == game_config::ID_C ? game_config::ID_PF : game_config::ID_C);
    match.ball.receiver = nullptr;
    if (height > 0)
        return passBall2(*to);
    match.ball.tmpReceiver = to;
    resetVelocity();
    setPlayerStatus(Status::pass);
    showPassiveSkill(simulation::Event::pass);
}

void Player::passBall2(Player& receiver)
{
    Ball& ball = match.ball;
    if (!isBallOwner())
        return;
    log("team %d-%d pass ball to team %d-%d", team_id, position_id, receiver.team_id, receiver.position_id);
    ball.receiver = &receiver;
    receiver.velocity = {};
    receiver.setPlayerStatus(Status::wait2receive);

    const Vec2 way = vec::direction(ball.pos, receiver.pos);
    // Measured before SetPos moves the ball out to his hand, hence the subtraction. The lower
    // bound keeps the flight time above zero when the two stand close together, as the speeds
    // below are divided by it.
    const double distance = std::max(receiver.distance2Ball() - handReach, handReach);
    if (height == 0) {
        ball.height = handHeight;
        ball.SetPos(pos + way * handReach);
    }
    ball.owner = nullptr;
    const double drop = ball.height - (receiver.height + catchHeight);
    // The time of a free fall to the catching height. With a gravity of -400 a drop of 50 would
    // take sqrt(100 / 400) = 0.5 seconds. A receiver who is higher gives a negative drop, which
    // counts as 0 here.
    const double falling
        = std::sqrt(2 * std::max(0.0, drop) / -GRAVITY_ACC); // nobody hurls it down at his feet
    // Up to a distance of 270 the ball flies at 300, beyond that it takes 0.9 seconds: 90 takes
    // 0.3 seconds, 600 takes 0.9 at a speed of about 667. A longer fall stretches either.
    const double time = std::max(distance / std::max(distance / passTime, slowestPass), falling);
    ball.velocity = way * (distance / time);
    // Solves climb * time + GRAVITY_ACC / 2 * time² = -drop. If the fall decided the time, this
    // comes to 0 and the ball just drops; otherwise it is thrown upwards.
    ball.climb = -drop / time - GRAVITY_ACC / 2 * time;
    ball.passTime = time;
    ball.passProtectedTime = 0;
    receiver.advanceClip(frames(catchFrames) - time); // whoever stands near has his hands up already
    sinceDecision = 5;
    team().mLastPasser = this;
    team().mLastPassTime = match.mMatchTimelapsed;
    match.view().playSound(Sound::shoe_squeak);
}

// Whether the ball passes within reach in this step, or has in the last one.
bool Player::willBallPenetrateMe() const
{
    const Ball& ball = match.ball;
    return distance2Ball() <= DISTANCE_TO_PICK
        || mylib::distPoint2LinePenatrate(pos, ball.pos, ball.pos + ball.velocity * stepTime)
        <= DISTANCE_TO_PICK
        || mylib::distPoint2LinePenatrate(pos, ball.lastPos, ball.pos) <= DISTANCE_TO_PICK;
}

// --- shooting

// What the next shot is worth: 2, 3, or dunkScore.
int Player::shotKind() const
{
    // shootBall raises team_attack_times, so from the second shot on the value comes from
    // expScore2, or is 2 if there is none.
    const simulation::TurnRecord& turn = match.turn();
    return match.team_attack_times > 0 ? turn.expScore2.value_or(2) : turn.expScore;
}

// Not a mere question: where the place is wrong it also sends him on, and where it is right it
// stops him. With fromSkill set he must have a skill, since it is used unchecked.
bool Player::isPlayerInRightPosition2shot(bool fromSkill)
{
    const int kind = shotKind();
    const double distance = distance2FoeGoal();
    const auto isThree = [&](double from) { return cPitch::is3PointShoot(pos, 1 - team_id, from); };
    const bool dunks = kind == simulation::dunkScore;
    const bool drives = fromSkill && skill->isLayup() && team().runoff_duration <= longestHold;
    if (distance > cPitch::SHOOT_LINE || (drives && distance > layupDistance)
        || (kind == 2 && isThree(distance + threeLineMargin))
        || (dunks && (isThree(1.4 * distance) || (!fromSkill && distance > cPitch::DISTANCE_INNER_SIDE)))) {
        dribble();
        return false;
    }
    if (kind == 3 && !isThree(distance - threeLineMargin)) {
        Vec2 out = pos - foeGoal();
        if (foeGoal().x * out.x >= 0) // never towards the end line
            out.x = foeGoal().x < 0 ? 1 : -1;
        arriveAt({pos + vec::direction({}, out) * backOut});
        return false;
    }
    resetVelocity();
    return true;
}

bool Player::isReady2shoot() const
{
    return isBallOwner() && (status == Status::runoff || status == Status::wait2receive) && isAvailable();
}

// The order of the tests matters, as the first ones act: a skill may start, the ball may be passed
// on, or he may be sent to a better place. Only when he stands right does he wait for a defender.
void Player::tryScore()
{
    tryReleaseActiveSkill();
    if (hasSkillInUsing() || passesToNamed() || !isPlayerInRightPosition2shot(false)
        || status != Status::runoff || awaitsDefender())
        return;
    log("non-skill shoot !!");
    // A negative score stands for a dunk. The draw for the layup comes before the other
    // conditions, so a random number is used up even where they rule a layup out.
    if (match.turn().score < 0)
        setPlayerStatus(Status::dunk);
    else if (chance::integer(1, layupChance) == 1 && distance2FoeGoal() <= layupDistance
        && match.mode != MATCH_MODE::DEMO && !willBeBlocked())
        setPlayerStatus(Status::layup);
    else
        setPlayerStatus(Status::jumpShoot);
}

// Only jump shots are.
bool Player::willBeBlocked() const
{
    return match.turn().failId == simulation::FailId::block;
}

// A skill may have ended the set play before the one who is to lose the ball has got it, or to score. What
// has gone on too long ends with anybody.
bool Player::passesToNamed()
{
    const simulation::TurnRecord& turn = match.turn();
    const bool loses = turn.failId == simulation::FailId::steal;
    // For a steal the same slot number names two men: canSteal looks for the thief under it in the
    // other team, and here it gives the one in this team who must have the ball.
    Player& named = team().inSlot(loses || match.team_attack_times > 0 ? turn.failRelPos : turn.pos);
    if (&named == this || (!loses && turn.score == 0) || status != Status::runoff
        || team().runoff_duration > longestWait)
        return false;
    passBall(&named);
    return true;
}

// Whether the one who is to take the ball from him, or to block him, is still on his way.
bool Player::awaitsDefender() const
{
    const simulation::TurnRecord& turn = match.turn();
    if (match.team_attack_times > 0 || team().runoff_duration > longestWait)
        return false;
    const Player& foe = match.team(1 - team_id).inSlot(turn.failRelPos);
    // For a block he holds the ball until the named foe guards him from less than 100 away. For a
    // steal he holds it as long as the thief is his own opponent. Both end after longestWait, and
    // a later shot in the turn does not wait at all.
    return willBeBlocked() ? !isGuardedBy(foe) || vec::distance(pos, foe.pos) >= blockDistance
                           : turn.failId == simulation::FailId::steal && &foe == &foePlayer();
}

void Player::jumpShoot()
{
    resetVelocity();
    if (!isBallOwner())
        return;
    throw2_3DPoint(shotJump, 0, pos);
    heading = vec::direction(pos, foeGoal());
    callBlockers();
    match.view().playSound(Sound::shoe_squeak);
    using enum simulation::Event;
    for (const simulation::Event event : {shoot2, shoot3, shoot23, shoot23Dunk})
        showPassiveSkill(event);
}

// Close, and not beside him.
bool Player::isGuardedBy(const Player& foe) const
{
    // The cosine is 1 for a foe straight towards the basket and -1 for one right behind. Between
    // 90 and about 154 degrees he does not count as guarding: at 120 degrees it is -0.5.
    const double cosine = vec::dot(vec::direction(pos, foeGoal()), vec::direction(pos, foe.pos));
    return foe.steering.target.actor == this && foe.isAvailable()
        && vec::distance(pos, foe.pos) < cPitch::ZONE_DEFEND_RADIUS && (cosine >= 0 || cosine < -0.9);
}

// The one whom the report names jumps wherever he stands.
void Player::callBlockers()
{
    for (Player* foe : getFoeList()) {
        // failRelPos counts from 1, position_id from 0.
        const bool blocks = willBeBlocked() && match.turn().failRelPos == foe->position_id + 1;
        if (!blocks && !isGuardedBy(*foe))
            continue;
        const bool near = blocks || vec::distance(pos, foe->pos) < blockDistance;
        foe->setPlayerStatus(Status::jumpBlock);
        // Others may jump as well, but only those entered here can be found by planBlock.
        if (near)
            match.contest.addCapper(*foe);
    }
}

void Player::shootBall(bool dunk, bool layup)
{
    Ball& ball = match.ball;
    if (!isBallOwner())
        return;
    log("%d shoot ball", player_id);
    ++match.team_attack_times;
    ball.owner = nullptr;
    ball.rebounced = false;
    ball.dunk = dunk;
    sinceDecision = 5;
    if (dunk)
        slamBall();
    else
        throwBall(layup);
    // Puts the ball past its protection, so that a receiver left over from an earlier pass does
    // not keep his team-mates from going after it in fetchBall.
    ball.passProtectedTime = game_config::BALL_PASS_PROTECT_TIME;
    ball.shooting = true;
    // Must follow throwBall, which still needs the list to plan the block.
    match.contest.resetCapperInfo();
    match.view().flashLight();
}

void Player::throwBall(bool layup)
{
    constexpr double rim = cPitch::BASKET_HEIGHT;
    Ball& ball = match.ball;
    ball.SetPos(layup ? pos + vec::direction(pos, foeGoal()) * handReach : pos);
    ball.height = height + (layup ? handHeight : overHead);
    // The arc grows with distance, from 1.1 times the rim's height right at the basket to 1.5
    // times at SHOOT_LINE.
    double peak = rim * (1.1 + 0.4 * distance2FoeGoal() / cPitch::SHOOT_LINE);
    if (ball.height > rim)
        ball.height = peak = rim;
    const double flight = ball.throw2_3DPoint(peak - ball.height, peak - rim, foeGoal());
    if (willBeBlocked())
        planBlock(flight);
}

void Player::slamBall()
{
    Ball& ball = match.ball;
    ball.SetPos(foeGoal());
    ball.height = ball.lastHeight = cPitch::BASKET_HEIGHT;
    ball.velocity = {};
    ball.climb = -slamSpeed;
}

// On the ball's way to the blocker, and before it is at the rim: a shot from below the basket hardly moves
// sideways.
void Player::planBlock(double flight)
{
    // Null if callBlockers did not enter him; then the shot flies on unblocked.
    Player* const capper = match.contest.getCapper(*this, match.turn().failRelPos - 1);
    if (!capper)
        return;
    const double latest = flight * blockMoment, speed = vec::length(match.ball.velocity);
    // With the blocker 100 from the ball and a speed of 400 he touches it after 0.7 * 100 / 400 =
    // 0.175 seconds. At a speed of 50 that would be 1.4, so a flight of 1 second limits it to 0.7.
    const double moment = speed > 0 ? blockMoment * capper->distance2Ball() / speed : latest;
    match.addEvent(std::min(moment, latest), [capper] { capper->cap(); });
}

void Player::cap()
{
    // The event may fire after somebody has picked the ball up or the shot is over.
    if (match.ball.owner || !match.ball.shooting) {
        log("ball has no owner , can not cap");
        return;
    }
    match.ball.beCapped(*this);
    match.contest.resetCapperInfo();
    showPassiveSkill(simulation::Event::cap);
    match.view().showStatus(*this, "盖帽");
    match.view().playSound(Sound::shout);
}

void Player::jumpBlock()
{
    resetVelocity();
    throw2_3DPoint(blockJump, 0, pos);
}

// --- dunking

void Player::slamDunk()
{
    if (!isBallOwner())
        return;
    const Vec2 basket = foeGoal();
    const double farther = distance2FoeGoal() / cPitch::DISTANCE_3P_LINE * 50;
    // He rises above the rim and comes down on it, higher from farther away. From half of
    // DISTANCE_3P_LINE farther is 25: he rises until his raised hands are 30 above the rim, then
    // sinks 45, which leaves them 15 below it.
    const double time = throw2_3DPoint(cPitch::BASKET_HEIGHT - overHead + 5 + farther, 20 + farther, basket);
    match.addEvent(std::max(0.0, time - dunkLead), [this] { slamDunk2(); });
    // Set while he still holds the ball, so that canSteal refuses during the jump.
    match.ball.shooting = true;

    // Needs at least one foe in the list, as the result is dereferenced at once.
    Player* const defender = *std::ranges::min_element(
        getFoeList(), {}, [&](const Player* foe) { return vec::distance(foe->pos, basket); });
    if (vec::distance(defender->pos, basket) <= blockDistance)
        defender->setPlayerStatus(Status::jumpBlockDunk);
    showPassiveSkill(simulation::Event::dunk);
    showPassiveSkill(simulation::Event::shoot23Dunk);
}

void Player::slamDunk2()
{
    if (!isBallOwner())
        return;
    resetVelocity();
    log("slamDunk2 投篮");
    shootBall(true, false);
    match.slamDunkShowTime = game_config::SKILL_PAUSE_TIME;
    match.view().playHoop(pos.x < 0 ? 0 : 1, HoopClip::guanlan);
}

// --- taking the ball away

bool Player::canSteal() const
{
    const Player* const owner = match.ball.owner;
    // A ball without an owner passes this test, so a loose one can be taken too.
    if ((owner && (owner->height > 0 || owner->invincibleTime > 0)) || match.ball.shooting)
        return false;
    return match.turn().failId == simulation::FailId::steal && match.turn().failRelPos - 1 == position_id;
}

void Player::stealBall()
{
    if (canSteal())
        setPlayerStatus(Status::steal);
}

// Second stage of stealBall, with the conditions asked anew and the distance added. pickBall then
// handles the turnover.
void Player::stealBall2()
{
    if (!canSteal() || distance2Ball() > BALL_DISTANCE_STEAL) // it has been passed on: he tries it again
        return;
    pickBall();
    match.view().showStatus(*this, "抢断");
    showPassiveSkill(simulation::Event::steal);
}

void Player::tryScreen(Player& opponent)
{
    if (status == Status::screen)
        return;
    setPlayerStatus(Status::screen);
    opponent.setPlayerStatus(Status::beScreened);
}

// Jumps when the ball comes down to him, unless a team-mate does. Answers whether it comes to him.
bool Player::tryRebound()
{
    const Ball& ball = match.ball;
    // Before anybody has owned the ball it need not have bounced off first: that is the jump at
    // the start.
    if ((!ball.rebounced && ball.lastOwner) || ball.shooting || ball.owner
        || ball.height < cPitch::BASKET_HEIGHT)
        return false;
    const double time = ball.time2Fall2BasketLine;
    // Where the ball will be after half of the time, which is when getRebound is due. With 0.4
    // seconds left both are 0.2 ahead.
    const Vec2 meeting = ball.pos + ball.velocity * (time / 2);
    if (!(time > 0 && time <= reboundTime) || vec::distance(pos, meeting) > DISTANCE_TO_PICK_REBOUND)
        return false;
    if (match.contest.competeReboundWinner(*this) || match.isReboundWinner(*this)) {
        climb = -GRAVITY_ACC * time;
        velocity = (meeting - pos) * time;
        match.addEvent(time / 2, [this] { getRebound(); });
    }
    // True for the losers of the contest as well; fetchBall tells the winner by his climb.
    return true;
}

void Player::getRebound()
{
    if (match.ball.owner)
        return;
    if (!match.isReboundWinner(*this)) {
        log("not rebound winner, %d, %d", team_id, position_id);
        return;
    }
    match.contest.resetReboundWinnerInfo();
    if (match.ball.lastOwner) {
        log("抢到篮板");
        pickBall();
        showPassiveSkill(simulation::Event::rebound);
        return;
    }
    // Nobody has owned the ball yet, so this is the opening jump. He becomes owner first because
    // passBall refuses anybody else. Only ID_C is active until then, so the ball goes to ID_PF.
    match.ball.lastOwner = match.ball.owner = this;
    log("传球 7");
    passBall();
    match.turnAcc();
    match.setMatchStatus(MatchStatus::normal);
}

}
