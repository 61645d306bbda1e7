/*
 * Runs a match in steps of fixed length, however long the frames are. update() turns real seconds
 * into steps, and each step is a paused or a running one. A running step moves the players, parts
 * them, moves the ball and then lets at most one due event happen. setMatchStatus() is the way
 * from one state of play to the next and starts what belongs to it, from the jump ball to the end
 * of a quarter. What the view shows in between comes back through callbacks, which carry the match
 * on.
 */
#include "match/court/match.h"

#include <algorithm>
#include <utility>

#include "foundation/data/global_data.h"
#include "foundation/device/game_config.h"
#include "match/court/log.h"
#include "match/court/pitch.h"

namespace court {

namespace {

constexpr int quarterTime = game_config::MATCH_QUARTER_TIME_LENGTH;
// A quarter is split evenly among its turns, and each may use up the whole shot clock.
constexpr int shotTime = quarterTime / game_config::MATCH_QUARTER_TURN;
constexpr int stepsPerSecond = 30;
constexpr int END_MATCH_CD = 20; // ticks

constexpr double tossHeight = PLAYER_HEIGHT + DISTANCE_TO_PICK, tossSpeed = 300;
constexpr double tossDelay = 0.5; // seconds of match time

// Around the middle at the jump ball.
constexpr double centreDistance = DISTANCE_TO_PICK - 10, circleRadius = 220;
// The step is an eighth of a full turn, for the eight players in the circle.
constexpr double firstAngle = 2.7473, nextAngle = 0.7854; // radians

constexpr double bodyWidth = 45;
constexpr double benchY = -4 * cPitch::logic_p_half_height;

// Seconds of real time.
constexpr double beforeQuarter = 1, beforeEnd = 0.1;
constexpr double demoEnd = 2; // of match time
constexpr double dunkShake = game_config::SKILL_PAUSE_TIME - 0.5;

}

Tables Tables::ofGame()
{
    // Formations numbers its families from 1 by their place, so the entry before the first family
    // has to be left out.
    return {Formations(std::span(global_data::all_formation_data).subspan(1)), global_data::player_data,
        global_data::activeSkill_data, global_data::passiveSkill_data, global_data::military};
}

Match::Match(Setup given)
    : mode(given.mode)
    , userTeam(given.userTeam)
    , ball(*this)
    , end_match_cd(END_MATCH_CD)
    , setup(std::move(given))
    , clock{quarterTime, shotTime}
{
    setView(setup.view);
    // Before the teams, which are built from the report.
    checkReport();
    setSpeed(setup.speed);
    for (int id = 0; id < 2; ++id) {
        const auto place = std::size_t(id);
        teams[place] = std::make_unique<Team>(*this, id, report().reportPlayers[place]);
    }
    if (const Value skill = report().junshiSkills[0]; !isPVPMatch(mode) && !skill.at(1).isNone())
        junshiSkill.emplace(*this, skill.at(1).integer(), skill.at(2).number(), 0);
    playerStandInPosition();
    startSetPlays();
    // Shows the full time at the start and leaves the clock one tick ahead of the display.
    updateMatchTime();
}

std::shared_ptr<const ClipTimings> Match::clipsOf(const Player& player) const
{
    static const auto usual = std::make_shared<const ClipTimings>();
    // Without a callback, or when it gives null, the player shares the one set of usual timings.
    const auto own = setup.clips ? setup.clips(player) : nullptr;
    return own ? own : usual;
}

// --- the loop

void Match::setSpeed(int chosen)
{
    speed = chosen;
    // Speed 1 already runs at one and a half times; 2 is really 2.
    timeScale = chosen == 1 ? 1.5 : chosen;
}

void Match::update(double seconds)
{
    if (!isGamePaused())
        realEvents.pass(seconds);
    // Asked again before each event, since the one before may have paused the match. The others
    // then wait.
    while (!isGamePaused() && realEvents.runNext()) { }
    // Steps go on during a pause, too, as they count down the shows that cause it. What is left
    // over waits for the next frame: if a step is a thirtieth of a second, 0.05 seconds at speed 1
    // make 0.075, so two steps and a rest of about 0.008.
    unstepped += seconds * timeScale;
    while (unstepped >= stepTime) {
        matchStep();
        unstepped -= stepTime;
    }
}

void Match::matchStep()
{
    if (isGamePaused())
        pausedStep();
    else
        runningStep();
    // Asks about the pause again, because the step itself may have begun one. The count grows only
    // in normal play, so the clock stands during throw-ins and dead balls.
    if (isGamePaused() || matchStatus != MatchStatus::normal || ++stepsInSecond < stepsPerSecond)
        return;
    stepsInSecond = 0;
    updateMatchTime();
}

bool Match::isGamePaused() const
{
    return junshiSkillShowTime > 0 || skillShowTime > 0 || pausedByUser || !turnEvents.empty()
        || demo_tutorial_count > 0;
}

void Match::pausedStep()
{
    shaking = false;
    // When the user has paused, the shows keep their remaining time.
    if (!pausedByUser) {
        skillShowTime = std::max(0.0, skillShowTime - stepTime);
        junshiSkillShowTime = std::max(0.0, junshiSkillShowTime - stepTime);
        shaking = skillShowTime > skillShakeEndTime;
    }
    showNextTurnEvent();
}

void Match::showNextTurnEvent()
{
    // The flag goes up with the first call, so that an event isn't shown again in every paused
    // step while the view is busy with it.
    if (turnEvents.empty() || std::exchange(turnEventOpen, true))
        return;
    view().showTurnEvent(turnEvents.back(), [this] {
        // Only now is the event removed, and until the list is empty the match stays paused. The
        // next one, again from the back, follows in a later paused step.
        turnEvents.pop_back();
        turnEventOpen = false;
    });
}

void Match::runningStep()
{
    slamDunkShowTime = std::max(0.0, slamDunkShowTime - stepTime);
    shaking = slamDunkShowTime > dunkShake;
    // Once for both teams, before anybody moves, so that all go by the same places.
    calcCloestPlayers();
    mMatchTimelapsed += stepTime;
    if (ball.owner)
        mPlayerControllBallTime += stepTime;
    for (const auto& team : teams)
        team->update(stepTime);
    // After both teams have moved and before the ball does, so that the ball finds the players
    // where they really end up.
    keepApart();
    ball.update(stepTime);
    events.pass(stepTime);
    events.runNext(); // never two in one step
    endDemo();
    view().step();
}

// Steering may lead one player through another. Their bodies don't let it. Whoever goes to throw the ball in
// is let through.
void Match::keepApart()
{
    const Actor* const thrower = whoThrowsIn();
    for (std::size_t a = 0; a < onCourt.size(); ++a)
        for (std::size_t b = 0; b < a; ++b) {
            Actor &one = *onCourt[a], &other = *onCourt[b];
            const Vec2 way = other.pos - one.pos;
            const double distance = vec::length(way);
            // Somebody in the air touches nobody. At distance 0 there is no direction to push in,
            // and dividing by it would spoil the places.
            if (distance >= bodyWidth || distance == 0 || one.height > 0 || other.height > 0)
                continue;
            const Vec2 aside = way / distance;
            // The 1 keeps the share defined when both stand still.
            const double ownSpeed = vec::length(one.velocity) + 1,
                         otherSpeed = vec::length(other.velocity) + 1;
            // A runner at speed 99 against somebody standing takes 100 / 101 of the way. The
            // thrower takes none, so the other one gives way entirely.
            const double share = &one == thrower ? 0
                : &other == thrower              ? 1
                                    : ownSpeed / (ownSpeed + otherSpeed); // who stands is hardly moved
            // Only 40 percent of the overlap goes in a step, which looks softer than a jump: at a
            // distance of 35 the two part by 4 of the missing 10.
            const double gap = (bodyWidth - distance) * 0.4;
            one.moveBy(aside * (-gap * share));
            other.moveBy(aside * (gap * (1 - share)));
            // They roll off each other: who runs into somebody gets past him.
            const auto rollOff = [thrower](Actor& actor, Vec2 towards) {
                const double push = vec::dot(actor.velocity, towards) * 0.5;
                // Not positive means that he is already moving away or along, and nothing needs
                // turning.
                if (push <= 0 || &actor == thrower)
                    return;
                // To the side that he drifts to anyway; straight on, to the left. Running at 100
                // right at somebody, he keeps 50 forwards and gets 50 sideways.
                const Vec2 past = leftOf(towards) * (vec::dot(actor.velocity, leftOf(towards)) < 0 ? -1 : 1);
                actor.velocity += (past - towards) * push;
            };
            rollOff(one, aside);
            rollOff(other, aside * -1);
        }
}

// In each team the one who goes for a loose ball. Somebody always does.
void Match::calcCloestPlayers()
{
    for (std::size_t id = 0; id < teams.size(); ++id) {
        Player* best = nullptr;
        const auto rank
            = [](const Player& player) { return std::pair(!player.isAvailable(), player.distance2Ball()); };
        for (Player* player : teams[id]->team_players)
            if (!player->isBallOwner() && (!best || rank(*player) < rank(*best)))
                best = player;
        chasers[id] = best;
    }
}

// --- the state of play

void Match::setMatchStatus(MatchStatus next, QUARTER_SKIP skip)
{
    log("setMatchStatus: %d", int(next));
    matchStatus = next;
    // Counts from each change of status, which endDemo() relies on.
    mMatchTimelapsed = 0;
    switch (next) {
    case MatchStatus::prepare_tipoff:
        formationTipOff();
        break;
    case MatchStatus::dead_ball:
        view().playSound(Sound::whistle);
        break;
    case MatchStatus::quarter_finish:
        stopEverybody();
        finishQuarter(skip);
        break;
    case MatchStatus::skip2_key_turn:
        stopEverybody();
        showQuarter(5, true);
        break;
    default:
        break;
    }
    for (const auto& team : teams)
        team->forgetPass();
}

// A pass or a shot in the air comes to nothing, or its block would end another turn. So does its rebound, or
// somebody would have the ball that is about to be thrown in.
void Match::stopEverybody()
{
    ball.owner = ball.receiver = nullptr;
    ball.shooting = ball.rebounced = false;
    contest.clear();
    for (const auto& team : teams)
        for (Player* player : team->team_players) {
            player->resetVelocity();
            player->setPlayerStatus(Status::runoff);
        }
}

void Match::finishQuarter(QUARTER_SKIP skip)
{
    shown = {}; // its last turn has taken less than its time
    const bool showsBasket = skip == QUARTER_SKIP::HAS_ALL && turn().score != 0;
    // A basket in the last turn gets a whole second to be seen before the result.
    untilResult = showsBasket ? beforeQuarter : beforeEnd;
    // After the fourth quarter, or when the user skips the picture, no name is announced.
    if (match_quarter > 3 || skip == QUARTER_SKIP::NO_ALL || skip == QUARTER_SKIP::NO_ANIM)
        return nextQuarter();
    const auto next = [this] { showQuarter(match_quarter + 1, false); };
    if (skip == QUARTER_SKIP::NO_DELAY)
        next();
    else
        later(beforeQuarter, next);
}

void Match::showQuarter(int quarter, bool sameQuarter)
{
    // The match goes on only when the view calls back, so a view has to do so even if it shows
    // nothing.
    view().showQuarter(quarter, [this, sameQuarter] { nextQuarter(sameQuarter); });
}

void Match::throwIn(int id)
{
    ball.serverPoint = cPitch::getBallServePosition(id);
    ball.serverPosition = game_config::ID_SG;
    ball.serverReceiverPosition = game_config::ID_PG;
}

// While the quarter was announced, everybody has gone to his place, beside his opponent and not in him.
void Match::lineUp()
{
    constexpr int untilApart = 10;
    ball.putDown(ball.serverPoint);
    for (const auto& side : teams)
        for (Player* player : side->team_players)
            player->putDown(player->throwInSpot());
    // Each pass leaves 60 percent of an overlap, so ten reduce one of 20 to about 0.1 before
    // anybody sees it.
    for (int n = 0; n < untilApart; ++n)
        keepApart();
}

const Player* Match::whoThrowsIn() const
{
    // The team that didn't have the ball last throws in. If nobody has had it, there is no
    // thrower.
    const bool isDue = matchStatus == MatchStatus::server && ball.lastOwner;
    return isDue ? &team(1 - ball.lastOwner->team_id).at(ball.serverPosition) : nullptr;
}

// --- the jump ball

void Match::start()
{
    setMatchStatus(MatchStatus::prepare_tipoff);
}

void Match::formationTipOff()
{
    for (const auto& team : teams)
        for (Player* player : team->team_players)
            player->prepareTipOff();
    // The callbacks run long after this function has returned, so they hold copies of each other:
    // versus, first quarter, toss. In a DEMO none of them is started here.
    const auto toss = [this] { addEvent(tossDelay, [this] { tipOff(); }); };
    const auto firstQuarter = [this, toss] { view().showQuarter(1, toss); };
    if (mode == MATCH_MODE::SANGUO)
        firstQuarter();
    else if (mode != MATCH_MODE::DEMO)
        view().showVersus(firstQuarter);
}

void Match::tipOff()
{
    if (matchStatus != MatchStatus::prepare_tipoff) // the user has skipped the quarter
        return;
    view().playSound(Sound::whistle);
    // With both heights equal, the view doesn't draw the ball sweeping up from where it was.
    ball.height = ball.lastHeight = tossHeight; // also while the match stands still for a story
    ball.climb = tossSpeed;
    setMatchStatus(MatchStatus::tipoff);
    view().tippedOff();
}

// The centres face each other, the others stand in a circle around them.
void Match::playerStandInPosition()
{
    struct Place {
        int team, position;
    };
    using namespace game_config;
    constexpr std::array<Place, 8> circle{
        {{0, ID_SG}, {0, ID_PG}, {1, ID_SF}, {0, ID_SF}, {1, ID_PG}, {1, ID_SG}, {0, ID_PF}, {1, ID_PF}}};
    // The first stands at about 157 degrees and each next one 45 further on.
    for (std::size_t n = 0; n < circle.size(); ++n)
        team(circle[n].team)
            .at(circle[n].position)
            .SetPos(vec::rotated({circleRadius, 0}, firstAngle + double(n) * nextAngle));
    team(0).at(ID_C).SetPos({-centreDistance, 0});
    team(1).at(ID_C).SetPos({centreDistance, 0});
    for (const auto& side : teams)
        for (Player* player : side->team_subs_players)
            player->SetPos({0, benchY});
}

// --- the end

void Match::matchFinished()
{
    finished = true;
    pauseGame();
    view().matchFinished();
}

// The tutorial's match waits until everything has been said.
void Match::endDemo()
{
    // The time grows only in running steps, so a story that pauses the match delays the end as
    // well.
    if (mode != MATCH_MODE::DEMO || matchStatus != MatchStatus::quarter_finish || match_quarter <= 4
        || mMatchTimelapsed <= demoEnd)
        return;
    // Leaving quarter_finish keeps the next step from ending the match a second time.
    setMatchStatus(MatchStatus::server);
    later(beforeEnd, [this] { matchFinished(); });
}

// --- the clocks

void Match::updateMatchTime()
{
    // The display takes the value before the tick, so a full clock is seen for a whole second.
    shown = {std::max(0, clock.match), clock.shot};
    --clock.match; // a long last turn takes it below 0
    clock.shot = std::max(0, clock.shot - 1);
    end_match_cd = std::max(0, end_match_cd - 1);
}

void Match::fastForawrdMatchTime()
{
    // The remainder comes before the product: the third turn of a quarter starts two shot clocks
    // below the full time. Past the fourth quarter nothing is left.
    clock.match
        = match_quarter > 4 ? 0 : quarterTime - (turn_cnt - 1) % game_config::MATCH_QUARTER_TURN * shotTime;
    updateMatchTime();
}

void Match::reset24SecTime()
{
    // Seen from the next updateMatchTime() on, as the displayed value isn't touched.
    clock.shot = shotTime;
}

}
