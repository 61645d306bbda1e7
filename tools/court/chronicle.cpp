/*
 * Follows a match through the callbacks of its view and turns them into one entry for each turn
 * and a tally of visible faults. Sounds, flashes and steps gather evidence in the current turn;
 * turnEnded draws the outcome from it, puts the report's version beside it and clears the evidence
 * for the next turn. The five checks run at every step and add to the faults of the whole match.
 * watch has to come before any callback, since the match is read through its pointer without a
 * check.
 */
#include "court/chronicle.h"

#include <algorithm>
#include <cmath>

#include "foundation/device/game_config.h"

namespace {

using court::Player;
using simulation::FailId;

// Court units.
constexpr double bodyWidth = 30;  // who is closer stands in somebody
constexpr double armLength = 130; // from farther away the ball jumps

constexpr double shortLook = 0.5, shortStop = 0.3; // seconds
constexpr double running = 90;                     // court units a second; slower ones step back
constexpr int sideways = 3;                        // the drawing that looks to the side

// Translates the report's record into an Outcome. The report counts positions from 1 and Outcome
// from 0, hence the - 1 throughout.
Outcome toldBy(const simulation::TurnRecord& record, int attack)
{
    using enum Outcome::Kind;
    const int defence = 1 - attack;
    switch (record.failId) {
    case FailId::none:
        return {goal, attack, record.pos - 1};
    case FailId::steal:
        return {steal, defence, record.failRelPos - 1};
    case FailId::block:
        return {block, defence, record.failRelPos - 1};
    case FailId::offensiveRebound:
        // If a second position is given, the defence got the ball in the end; if not, whoever took
        // the rebound has scored. With attack 0 and failRelPos 3 this is a goal by position 2 of
        // team 0; with failRelPos2 5 it is a rebound by position 4 of team 1.
        return record.failRelPos2 ? Outcome{rebound, defence, *record.failRelPos2 - 1}
                                  : Outcome{goal, attack, record.failRelPos - 1};
    case FailId::defensiveRebound:
        break;
    }
    return {rebound, defence, record.failRelPos - 1};
}

// Team 0 comes first, then team 1. The place in this list is a player's index in looks, paces and
// together, so the order must stay the same from step to step, and there is room for ten.
std::vector<const Player*> everybodyIn(const court::Match& match)
{
    std::vector<const Player*> players;
    for (int team = 0; team < 2; ++team)
        players.insert(
            players.end(), match.team(team).team_players.begin(), match.team(team).team_players.end());
    return players;
}

}

std::string nameOf(const Outcome& outcome)
{
    // The words stand in the order of Outcome::Kind, whose value is the index; both have to change
    // together.
    constexpr std::array kinds{"goal", "steal", "block", "rebound", "lost"};
    return std::string(kinds[static_cast<std::size_t>(outcome.kind)]) + " " + std::to_string(outcome.team + 1)
        + "-" + std::string(game_config::ALL_POSITION.at(static_cast<std::size_t>(outcome.position)).name);
}

std::array<int, 2> Chronicle::board() const
{
    return {watched->team(0).team_score, watched->team(1).team_score};
}

void Chronicle::playSound(court::Sound sound)
{
    using enum court::Sound;
    // A basket is known by its sound. The scorer and the board are noted at that moment, for
    // turnEnded to compare with the board at the end.
    if (sound == net || sound == dunk) {
        scorer = watched->ball.lastOwner;
        scores = board();
    }
    offRim |= sound == rebound;
    // A squeak counts as a pass only while the ball has a receiver; the condition adds 1 or 0.
    current.passes += sound == shoe_squeak && watched->ball.receiver;
}

void Chronicle::flashLight()
{
    ++current.shots;
    // A new shot wipes out the rim touched by an earlier one, so that only the latest shot can
    // make the turn a rebound.
    offRim = false;
}

// The label comes when the turn has already ended.
void Chronicle::showStatus(const Player&, std::string_view text)
{
    // That is why the last stored turn is changed, not the current one; there must be one already.
    // Only the kind is replaced, team and position stay.
    staged.back().seen.kind = text == "盖帽" ? Outcome::Kind::block : Outcome::Kind::steal;
}

Outcome Chronicle::seenOutcome() const
{
    using enum Outcome::Kind;
    // A basket goes before the rim, and the rim before a lost ball. Without a scorer, the ball's
    // last owner gives team and position.
    const Player& last = scorer ? *scorer : *watched->ball.lastOwner;
    return {scorer ? goal : offRim ? rebound : lost, last.team_id, last.position_id};
}

void Chronicle::turnEnded()
{
    // The match has already counted on: when turn 1 ends, turn_cnt is 2. The number is 1 and its
    // record has index 0.
    current.number = watched->turn_cnt - 1;
    current.seen = seenOutcome();
    const simulation::TurnRecord& record
        = watched->report().turns.at(static_cast<std::size_t>(current.number) - 1);
    current.play = record.runoff;
    current.told = toldBy(record, watched->attackingTeam(current.number));
    current.scores = scores;
    // This has to be compared before scores is overwritten. If the last basket left 12:8 and the
    // board now says 12:10, the turn was corrected. Taking over the board keeps the same
    // difference from being reported again in the next turn.
    current.corrected = scores != board();
    scores = board();
    staged.push_back(current);
    current = {};
    scorer = nullptr;
    offRim = false;
}

void Chronicle::step()
{
    current.seconds += court::stepTime;
    findJumps();
    findOverlaps();
    findTwitches();
    findFlinches();
    findBackwards();
}

void Chronicle::findJumps()
{
    const court::Ball& ball = watched->ball;
    // A jump needs a new owner who was farther than 130 from the ball's place one step ago. He is
    // looked at only when there is an owner, as the lambda follows that pointer.
    const auto isFar = [&](Vec2 from) { return vec::distance(ball.owner->pos, from) > armLength; };
    // Before a new quarter it is put to where it is thrown in.
    if (ball.owner && ball.owner != owner && isFar(ballAt) && isFar(ball.serverPoint))
        ++wrong.jumps;
    // One number that isn't finite spoils the sum, so a single test covers all three.
    wrong.notANumber |= !std::isfinite(ball.pos.x + ball.pos.y + ball.height);
    owner = ball.owner;
    ballAt = ball.pos;
}

void Chronicle::findOverlaps()
{
    const std::vector<const Player*> players = everybodyIn(*watched);
    bool any = false;
    for (std::size_t a = 0; a < players.size(); ++a) {
        const Player& one = *players[a];
        wrong.notANumber
            |= !std::isfinite(one.pos.x + one.pos.y + one.height + one.heading.x + one.heading.y);
        // With b below a each pair is met once, and only half of the table is used.
        for (std::size_t b = 0; b < a; ++b) {
            const bool touching = vec::distance(one.pos, players[b]->pos) < bodyWidth;
            double& time = together[a][b];
            // Parting sets the pair's time back to 0, so longestOverlap measures unbroken contact.
            time = touching ? time + court::stepTime : 0;
            any |= touching;
            wrong.longestOverlap = std::max(wrong.longestOverlap, time);
        }
    }
    // A step counts once, however many pairs touch in it.
    wrong.overlaps += any ? court::stepTime : 0;
}

void Chronicle::findTwitches()
{
    const std::vector<const Player*> players = everybodyIn(*watched);
    for (std::size_t n = 0; n < players.size(); ++n) {
        Look& look = looks[n];
        look.seconds += court::stepTime;
        if (look.mirrored == players[n]->mirrored)
            continue;
        // Turning round 0.3 seconds after the last turn is a twitch, after 0.6 it isn't. The clock
        // restarts with every turn, also outside a set play, where nothing is counted.
        wrong.twitches += look.seconds < shortLook && players[n]->getStatus() == court::Status::runoff;
        look = {players[n]->mirrored, 0};
    }
}

void Chronicle::findFlinches()
{
    const std::vector<const Player*> players = everybodyIn(*watched);
    for (std::size_t n = 0; n < players.size(); ++n) {
        Pace& pace = paces[n];
        const court::Clip clip = players[n]->clip.clip;
        if (players[n]->getStatus() != court::Status::runoff) {
            pace = {};
        } else if (clip == court::Clip::run || clip == court::Clip::dribble) {
            // stands is 0 from one running step to the next, so only a real stop counts: standing
            // for 0.2 seconds between two runs is a flinch, for 0.4 it isn't. Standing before the
            // first run doesn't count either.
            wrong.flinches += pace.hasRun && pace.stands > 0 && pace.stands < shortStop;
            pace = {true, 0};
        } else {
            pace.stands += court::stepTime;
        }
    }
}

void Chronicle::findBackwards()
{
    for (const Player* const player : everybodyIn(*watched)) {
        const auto [x, y] = player->velocity;
        // Speed in the direction he is drawn to look. Not mirrored and with a velocity of (-100,
        // 20) he has -100, which is below -90 and mostly sideways, so it counts. Two such players
        // in one step add two steps' time.
        const double ahead = player->mirrored ? -x : x;
        if (player->clip.clip == court::Clip::run && player->clip.digit == sideways && ahead < -running
            && std::abs(x) > std::abs(y))
            wrong.backwards += court::stepTime;
    }
}
