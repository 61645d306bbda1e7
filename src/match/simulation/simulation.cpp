/*
 * Plays a match turn by turn and records it. The constructor reads the input, fills the report's
 * header and prepares quarter 1. step() then alternates between playTurn(), which appends a turn
 * to the report, and endTurn(), which ticks effects and energy, substitutes and goes on to the
 * next quarter or the end. Under user control it pauses between the two, so that the record can
 * still be changed. replayAgrees() runs the same steps on a stored report and compares who won.
 */
#include "match/simulation/simulation.h"

#include <algorithm>
#include <utility>

#include "core/log.h"
#include "core/text.h"
#include "match/simulation/active_skills.h"
#include "match/simulation/engine_sort.h"
#include "match/simulation/match_input.h"
#include "match/simulation/player_values.h"
#include "match/simulation/possession.h"
#include "match/simulation/tactics.h"

namespace simulation {

namespace {

constexpr int starters = 5;

// Who comes in, by percent of full energy: those who started the match come back sooner.
constexpr double starterAdvantage = 40;
// Both limits equal a rank of 60 once the starters' 40 is added: a starter with 20 is as welcome
// as a substitute with 60.
constexpr double starterEnergy = 20;
constexpr double benchEnergy = 60;
constexpr std::size_t mostSubstitutions = 3;

bool started(const Player& player)
{
    return player.oriSlot <= starters;
}

void fillHeader(MatchReport& report, MatchInput& input)
{
    report.teamIds = std::move(input.teamIds);
    report.teamNames = std::move(input.teamNames);
    report.tactics = std::move(input.tactics);
    report.junshiSkills = std::move(input.junshiSkills);
}

void listPlayers(MatchReport& report, const std::array<Team, 2>& teams)
{
    for (std::size_t t = 0; t < 2; ++t) {
        report.reportPlayers[t].reserve(teams[t].roster.size());
        for (const Player& player : teams[t].roster)
            report.reportPlayers[t].push_back({player.playerId, player.energy, player.maxEnergy,
                player.activeSkill.id, player.activeSkill.level});
    }
    // Compares the first player of each roster, with a tie going to team 1. The index is also the
    // team that attacks in turn 1, see playTurn().
    const auto rebound
        = [&](std::size_t t) { return effectiveValue(teams[t].roster.front(), Attribute::rebound); };
    report.attackTeamIndex = rebound(0) >= rebound(1) ? 1 : 2;
}

void changeEnergy(Player& player, double change)
{
    player.energy = std::min(player.maxEnergy, std::max(0.0, player.energy + change));
    player.energyFactor = energyFactor(player.energy);
}

// Exchanges the pointers in the two seats. The roster itself keeps its order, so pointers into it
// stay good.
void swapPlayers(Team& team, const Substitution& pair)
{
    std::swap(team.seat(pair.out), team.seat(pair.in));
}

void swapPlayers(Team& team, const Pairs& pairs)
{
    for (const Substitution& pair : pairs)
        swapPlayers(team, pair);
}

}

Simulation::Simulation(std::shared_ptr<const Tables> tables, std::string inputText, double seed,
    std::optional<Replay> verified, const Pace& matchPace)
    : match(std::move(tables), seed)
    , replay(std::move(verified))
    , pace(matchPace)
    , nextSubstitution(pace.substitutionTurns)
{
    MatchInput input = readMatchInput(inputText, *match.tables);
    match.teams = std::move(input.teams);
    for (Team& team : match.teams)
        for (Player& player : team.roster)
            player.energyFactor = energyFactor(player.energy);
    fillHeader(match.report, input);
    listPlayers(match.report, match.teams);
    match.report.inputData = std::move(inputText);
    match.report.seed = seed;
    match.report.turns.reserve(std::size_t(quarterCount) * std::size_t(pace.quarterTurns));
    recalcPowers(match.teams, 0);
    beginQuarter(1);
}

// A step first finishes the turn that the last one left suspended. With 120 turns taken singly,
// call 120 leaves its after-turn steps open, call 121 does them, ends the match and returns true,
// and call 122 returns false. An exception ends the match for good and leaves its text in `fault`.
bool Simulation::step(bool userPlays)
{
    if (over)
        return false;
    try {
        match.userControlled = userPlays;
        if (suspended)
            endTurn();
        while (!over) {
            playTurn();
            suspended = match.userControlled;
            if (suspended)
                return true;
            endTurn();
        }
        return true;
    } catch (const std::exception& error) {
        over = true;
        fault = error.what();
        return false;
    }
}

void Simulation::beginQuarter(int quarter)
{
    match.turn.quarter = quarter;
    match.turn.inQuarter = 0;
    calcAll(match, quarter);
}

void Simulation::playTurn()
{
    Turn& turn = match.turn;
    ++turn.inQuarter;
    ++turn.inMatch;
    // Attack alternates, and even quarters start the other way round. With index 1, quarter 1
    // opens with (1 + 1 + 0) % 2 + 1 = 1, quarter 2 with (1 + 1 + 1) % 2 + 1 = 2.
    turn.attacking = (match.report.attackTeamIndex + turn.inQuarter + (turn.quarter + 1) % 2) % 2 + 1;
    for (Team& team : match.teams)
        for (Player& player : team.roster)
            player.tmpProperty = {};
    match.report.turns.push_back(gen_turn_report(match, replay ? &replay->turn(turn.inMatch) : nullptr));
}

// The order counts: energy is charged to those who played the turn before anybody is exchanged,
// and the exchange judges by the new energy. A record may hold two empty lists, which call for no
// recalculation.
void Simulation::endTurn()
{
    suspended = false;
    TurnRecord& record = match.report.turns.back();
    tickStrategists();
    tickPlayers();
    substitute(record);
    if (record.subs && !((*record.subs)[0].empty() && (*record.subs)[1].empty()))
        calcAll(match, match.turn.quarter);
    if (match.turn.inQuarter < pace.quarterTurns)
        return;
    if (match.turn.quarter < quarterCount)
        beginQuarter(match.turn.quarter + 1);
    else
        endMatch();
}

void Simulation::tickStrategists()
{
    for (StrategistState& state : match.strategists) {
        // The effect's last turn: a duration of 3 falls to 2, then 1, and the third turn's end
        // clears the values.
        if (state.duration == 1)
            state.values = {};
        state.duration = std::max(0.0, state.duration - 1);
        state.cooldown = std::max(0.0, state.cooldown - 1);
    }
}

void Simulation::tickPlayers()
{
    // In quarters of 30 turns, each turn costs 1 percent on court and gives back about 0.17 on the
    // bench.
    const double onCourt = -energyConsumed / pace.quarterTurns;
    const double onBench = energyRecovered / pace.quarterTurns;
    for (Team& team : match.teams) {
        const std::span players(team.players);
        for (Player* player : players.first(starters))
            changeEnergy(*player, onCourt);
        for (Player* player : players.subspan(starters))
            changeEnergy(*player, onBench);
    }
}

void Simulation::substitute(TurnRecord& record)
{
    if (replay) {
        record.subs = replay->turn(record.turnCnt).subs;
        swapPlayers(match.team(1), (*record.subs)[0]);
        swapPlayers(match.team(2), (*record.subs)[1]);
        return;
    }
    substituteAutomatically(record);
    // substituteAutomatically() leaves team 1 alone under user control, so the user's pairs are
    // applied once, here. The computer's pairs are swapped as they are chosen.
    if (match.userControlled && record.subs) // team 1's are what the user has written in since the turn
        swapPlayers(match.team(1), (*record.subs)[0]);
}

// Only a turn with points gives the occasion, and one passes by whether anybody is fit to come in or not.
void Simulation::substituteAutomatically(TurnRecord& record)
{
    if (record.score == 0 || nextSubstitution > record.turnCnt)
        return;
    // Counts on from the turn that was due, not from this one. With 8 turns between, points in
    // turn 11 make 16 the next. If the first points come in turn 17, it is 16 too, so points in
    // turn 18 give another occasion.
    nextSubstitution += pace.substitutionTurns;
    if (!match.userControlled)
        substituteBench(1, record);
    substituteBench(2, record);
}

// The freshest come in for those whose place they have on the bench: the first for the centre, and so on.
void Simulation::substituteBench(int teamIndex, TurnRecord& record)
{
    Team& team = match.team(teamIndex);
    // Copies of the bench pointers, so that neither the sort nor the swaps below disturb each
    // other. subSlot remembers the seat that each had before sorting.
    std::array<Player*, mostPlayers> places;
    const std::span bench(
        places.begin(), std::copy(team.players.begin() + starters, team.players.end(), places.begin()));
    int slot = starters;
    for (Player* player : bench)
        player->subSlot = ++slot;
    const auto rank
        = [](const Player& player) { return player.energy + (started(player) ? starterAdvantage : 0); };
    engineSort(bench, [&](const Player* a, const Player* b) { return rank(*a) > rank(*b); });

    for (const Player* player : bench) {
        if (player->energy < (started(*player) ? starterEnergy : benchEnergy))
            continue;
        if (!record.subs)
            record.subs.emplace();
        Pairs& pairs = (*record.subs)[std::size_t(teamIndex) - 1];
        const Substitution pair{player->subSlot - starters, player->subSlot};
        // Pairs already in the record count as well, both for the places taken and for the limit
        // of three.
        const bool taken = std::ranges::find(pairs, pair.out, &Substitution::out) != pairs.end();
        if (taken || pairs.size() >= mostSubstitutions)
            continue;
        swapPlayers(team, pair);
        pairs.push_back(pair);
    }
}

void Simulation::endMatch()
{
    for (Team& team : match.teams)
        for (Player& player : team.roster) {
            team.seat(player.oriSlot) = &player;
            player.activeSkill.ready = 0;
            player.acting = {};
        }
    over = true;
}

bool replayAgrees(
    std::shared_ptr<const Tables> tables, const Value& report, std::string inputText, double storedSeed)
{
    Replay replay = readReplay(report);
    // Copied out before the replay is moved into the simulation.
    const std::optional<std::array<double, 2>> claimed = replay.scores;
    const double seed = replay.seed.value_or(storedSeed);
    Simulation simulation(std::move(tables), std::move(inputText), seed, std::move(replay));
    if (!claimed || !simulation.step(true)) // a report that breaks off in its first turn proves nothing
        return false;
    while (simulation.step(false)) { }
    const std::array<int, 2>& scores = simulation.report().scores;
    const double played = scores[0] - scores[1];
    const double told = (*claimed)[0] - (*claimed)[1];
    // Only the sign of the lead counts: 98 to 90 played and 101 to 100 told agree, as 8 * 1 > 0. A
    // draw agrees only with a draw.
    const bool valid = played * told > 0 || (played == 0 && told == 0);
    if (!valid)
        logging::write(text::format(" verify match score: %d - %d , report score: %d - %d , seed : %d ",
            {scores[0], scores[1], (*claimed)[0], (*claimed)[1], seed}));
    return valid;
}

}
