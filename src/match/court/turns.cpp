/*
 * Takes the match from turn to turn and answers, from the report, how the running turn ends.
 * turn_cnt is the shared index: 0 during the jump ball, lastTurn + 1 once all turns are played.
 * turnAcc closes a turn in a fixed order: raise the count, book cooldowns, decide the next turn
 * unless it is a PVP match, seat the teams, correct the score, start the set plays. The skips run
 * turnAcc in a loop.
 */
#include <algorithm>
#include <cstdlib>
#include <stdexcept>

#include "core/random.h"
#include "foundation/device/game_config.h"
#include "match/court/log.h"
#include "match/court/match.h"
#include "match/court/pitch.h"
#include "match/simulation/match_report.h"

namespace court {

namespace {

using simulation::FailId;
using simulation::TurnRecord;

constexpr int quarterTurns = game_config::MATCH_QUARTER_TURN;
constexpr int lastTurn = 4 * quarterTurns;

constexpr double crowdDelay = 2;       // seconds of match time
constexpr double turnEventDelay = 0.5; // seconds of real time

int quarterOf(int turn)
{
    return (turn - 1) / quarterTurns + 1;
}

}

// Servers' reports are taken as they come; what would name nobody is left out of them.
void Match::checkReport()
{
    if (setup.report.turns.empty())
        throw std::runtime_error("the match report has no turns");
    if (!isPVPMatch(mode))
        return;
    for (TurnRecord& record : setup.report.turns) {
        if (!record.subs)
            continue;
        for (std::size_t id = 0; id < 2; ++id) {
            // Only a starter can go out, but a starter may also come in, which swaps two on the
            // court. A slot of 0 would wrap round as an index in Team::autoSubstitute, and at()
            // would throw.
            const auto size = int(report().reportPlayers[id].size());
            simulation::Pairs possible;
            for (const simulation::Substitution& pair : (*record.subs)[id])
                if (pair.out >= 1 && pair.out <= game_config::NUM_PLAYERS && pair.in >= 1 && pair.in <= size)
                    possible.push_back(pair);
            (*record.subs)[id] = possible;
        }
    }
}

// --- what happens in this turn

TurnRecord& Match::turn() const
{
    std::vector<TurnRecord>& turns = setup.report.turns;
    // Count 0, the jump ball, reads the first record, and a count past the end reads the last. The
    // list must not be empty, which checkReport ensures.
    return turns[std::clamp<std::size_t>(std::size_t(turn_cnt), 1, turns.size()) - 1];
}

bool Match::shotGoesIn() const
{
    // A second attempt after an offensive rebound scores if failRelPos2 is empty; otherwise it
    // misses, and getReboundWinner gives the ball to the defender in that slot.
    const bool putback = team_attack_times > 1;
    return turn().failId == FailId::none
        || (turn().failId == FailId::offensiveRebound && putback && !turn().failRelPos2);
}

Player& Match::getReboundWinner() const
{
    const TurnRecord& record = turn();
    const Team& attack = team(ball.lastOwner->team_id);
    const Team& defence = team(1 - ball.lastOwner->team_id);
    // On any attempt but the first the defence gets the ball. Slot 0 means nobody is named, and
    // inSlot turns it into the centre.
    if (team_attack_times != 1)
        return defence.inSlot(record.failRelPos2.value_or(0));
    if (record.failId == FailId::offensiveRebound)
        return attack.inSlot(record.failRelPos);
    return defence.inSlot(record.failId == FailId::defensiveRebound ? record.failRelPos : 0);
}

// The jump ball goes to the team that attacks first.
bool Match::isReboundWinner(const Player& player) const
{
    if (turn_cnt == 0)
        return player.team_id == attackingTeam(1);
    return contest.rebounder_number() > 0 && ball.lastOwner && &getReboundWinner() == &player;
}

int Match::attackingTeam(int number) const
{
    return simulation::attackingTeam(report(), number);
}

// --- between two turns

void Match::turnAcc(QUARTER_SKIP skip, bool noPanels)
{
    if (turn_cnt > lastTurn)
        return;
    if (const auto texts = turn_event.find(turn_cnt); texts != turn_event.end())
        later(
            turnEventDelay, [this, &said = texts->second] { turnEvents.assign(said.rbegin(), said.rend()); });

    // Taken before the count goes up, as turn() follows turn_cnt. After the jump ball this is the
    // record of turn 1, still to be played, so the return below must come before its use.
    TurnRecord& ended = turn();
    ++turn_cnt;
    team_attack_times = 0;
    for (const auto& side : teams)
        side->team_turn_skill_index = 1;
    reset24SecTime();
    if (turn_cnt % quarterTurns == 0) // after steals the clock is late, and the quarter ends with this turn
        clock.match = std::min(clock.match, clock.shot);
    if (turn_cnt == 1) // the jump ball was no turn
        return;

    startCooldowns(ended);
    if (!isPVPMatch(mode))
        decideNextTurn(ended);
    // autoSubstitute looks up who leaves in the old seats, so it must run before tickTeam seats
    // the next five.
    if (matchStatus == MatchStatus::server) { // after a basket
        events.clear();
        ball.owner = nullptr;
        for (const auto& side : teams)
            if (turn_cnt <= lastTurn) // or nobody comes on any more
                side->autoSubstitute(ended);
    }
    callCrowd();
    tickSkills();
    for (const auto& side : teams)
        tickTeam(*side, ended, noPanels);
    // match_quarter is still the old one: in quarter 1 this holds once the count reaches
    // quarterTurns + 1. nextQuarter raises it.
    if (turn_cnt > match_quarter * quarterTurns && turn_cnt % quarterTurns == 1)
        setMatchStatus(MatchStatus::quarter_finish, skip);
    if (junshiSkill)
        junshiSkill->update_turn();
    checkScore();
    startSetPlays();
    view().turnEnded();
}

void Match::startCooldowns(const TurnRecord& ended)
{
    // cast.pos is a slot of the ended turn, so this must run before anybody is reseated. The id
    // check also spares the centre, whom inSlot returns for a slot off the court.
    for (const auto& side : teams)
        for (const simulation::ActiveCast& cast : ended.activeSkillTriggered[std::size_t(side->team_id)])
            if (std::optional<Skill>& skill = side->inSlot(cast.pos).skill;
                skill && skill->id == cast.skillId)
                skill->mCD = skill->cd;
}

// The user's substitutions wait for a basket or for the end of a quarter. Reports have room for all turns
// from the beginning, so `ended` stays where it is.
void Match::decideNextTurn(TurnRecord& ended)
{
    const bool beforeBreak = turn_cnt % quarterTurns == 0 && turn_cnt < lastTurn;
    if (beforeBreak || ended.score != 0)
        usersTeam().manuelSubstitute(ended);
    simulation::Simulation* const match = match_report::currentMatch();
    if (match && !match->step(true) && !match->error().empty())
        log("coroutine :gen report error , " + match->error());
}

void Match::callCrowd()
{
    if (turn_cnt < assaultTurn)
        return;
    if (mode != MATCH_MODE::SANGUO)
        addEvent(crowdDelay, [this] { view().playSound(Sound::assault); });
    assaultTurn = turn_cnt + chance::integer(1, speed);
}

void Match::tickSkills()
{
    for (const auto& side : teams)
        for (Player& player : side->team_players_raw) {
            if (!player.isReal())
                continue;
            if (player.skill) {
                player.skill->inUsing = false;
                player.skill->update_turn();
            }
            player.update_buff();
        }
}

void Match::tickTeam(Team& side, const TurnRecord& ended, bool noPanels)
{
    // Seating comes last, so those who played the ended turn pay for it.
    for (Player* player : side.team_players)
        player->stamina = std::max(0.0, player->stamina - match_report::ENERGY_CONSUME / quarterTurns);
    for (Player* player : side.team_subs_players)
        player->stamina
            = std::min(player->max_stamina, player->stamina + match_report::ENERGY_RECOVER / quarterTurns);
    // After a substitution manuelSubstitute has just set TEAM_SUB_CD + 1; this takes the extra one
    // off and leaves the full wait.
    side.team_subs_cd = std::max(0, side.team_subs_cd - 1);
    if (mode != MATCH_MODE::DEMO && turn_cnt <= lastTurn)
        side.syncrosizeTeamInfoWithMatchReport(ended, noPanels);
}

// Whatever the court has shown, the board agrees with the report.
void Match::checkScore()
{
    // At count 4, turns 1 to 3 are added up: scores of 2, -3 and 0 give 2 points to the attackers
    // of turn 1 and 3 to those of turn 2.
    std::array<int, 2> told{};
    for (int number = 1; number < turn_cnt && number <= int(report().turns.size()); ++number)
        told[std::size_t(attackingTeam(number))] += std::abs(report().turns[std::size_t(number) - 1].score);
    for (const auto& side : teams) {
        int& shownScore = side->team_score;
        const int score = told[std::size_t(side->team_id)];
        if (shownScore != score)
            log("turn %d: team %d has %d points, not %d", turn_cnt - 1, side->team_id, score, shownScore);
        shownScore = score;
    }
}

void Match::startSetPlays()
{
    // Needs the final seats, as onCourt gets copies of the pointers, one team's five after the
    // other's.
    auto place = onCourt.begin();
    for (const auto& side : teams) {
        side->initRunOff();
        place = std::ranges::copy(side->team_players, place).out;
    }
}

void Match::nextQuarter(bool sameQuarter)
{
    if (!sameQuarter)
        ++match_quarter;
    contest.clear();
    startSetPlays();
    if (match_quarter > 4) {
        if (mode != MATCH_MODE::DEMO)
            later(untilResult, [this] { matchFinished(); });
        return;
    }
    events.clear(); // what was still to come in the last one
    const int attacking = attackingTeam(turn().turnCnt);
    ball.lastOwner = &team(1 - attacking).at(game_config::ID_C);
    throwIn(attacking);
    setMatchStatus(MatchStatus::server);
    lineUp();
    fastForawrdMatchTime();
    reset24SecTime(); // the throw-in starts it
}

void Match::skip2QuarterEnd()
{
    if (matchStatus == MatchStatus::quarter_finish) // the next one is about to begin
        return;
    if (!ball.lastOwner)
        ball.lastOwner = &team(report().attackTeamIndex % 2).at(game_config::ID_C);
    const int target = quarterOf(std::max(1, turn_cnt)) * quarterTurns + 1;
    // Lies beyond every count reached in the loop, so callCrowd returns early each time and the
    // crowd keeps quiet.
    assaultTurn = target + 1;
    // The second argument is worked out before the count goes up: panels are held back until the
    // last turn of the skip.
    while (turn_cnt < target)
        turnAcc(QUARTER_SKIP::NO_DELAY, turn_cnt < target - 1);
    view().cleanSubsInfo();
}

void Match::skipTo(int turn)
{
    // The crowd may call again from the turn before the goal. That goal can be lastTurn + 1 at
    // most: turnAcc stops counting there, and the loop would not end.
    assaultTurn = turn - 1;
    while (turn_cnt < turn)
        turnAcc(QUARTER_SKIP::NO_ALL);
}

}
