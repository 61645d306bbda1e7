/*
 * Supplies court tests with tables, an invented report and a running match. The report is filled
 * turn by turn through turnOf, and Staged keeps it, makes the teams from it and only then starts
 * the match. From there runTurns relies on runUntil, which advances the match in fixed steps until
 * a condition holds.
 */
#include "support_court.h"

#include <string>
#include <utility>
#include <vector>

#include <gtest/gtest.h>

#include "core/files.h"
#include "core/json.h"
#include "match/simulation/match_report.h"

court::Formations packagedPlays()
{
    std::vector<Value> documents;
    for (const std::string name :
        {"storminside", "outsideshot", "pickandroll", "princeton", "runandgun", "triangle"})
        documents.push_back(
            json::parse(files::readExact(PROJECT_DIR "/assets/tables/off_" + name + ".json").value())
                .value.value());
    return court::Formations(documents);
}

court::Tables courtTables()
{
    // Read from disk at the first call and kept for the rest of the run.
    static const court::Formations plays = packagedPlays();
    return {plays, {}, {}, {}, {}};
}

simulation::TurnRecord turnOf(const Told& told, int number)
{
    simulation::TurnRecord record;
    record.turnCnt = number;
    record.pos = told.pos;
    record.runoff = told.runoff;
    record.expScore = told.expScore;
    record.score = told.score;
    record.failId = told.failId;
    record.failRelPos = told.failRelPos;
    record.failRelPos2 = told.failRelPos2;
    return record;
}

simulation::MatchReport serverReport()
{
    simulation::MatchReport report;
    // The ids run from 100001 to 100010 for the first team and from 100101 to 100110 for the
    // second.
    for (int team = 0; team < 2; ++team)
        for (int slot = 1; slot <= 10; ++slot)
            report.reportPlayers[std::size_t(team)].push_back({100000 + 100 * team + slot, 100, 100, {}, {}});
    report.attackTeamIndex = 1;
    for (int turn = 1; turn <= 120; ++turn)
        report.turns.push_back(turnOf({}, turn));
    return report;
}

// The match is given the report member and the address of the chronicle, so both have to be
// declared before it.
Staged::Staged(simulation::MatchReport whole, const court::Tables& tables)
    : report(std::move(whole))
    , match({.report = report, .tables = tables, .mode = court::MATCH_MODE::PVP, .view = &chronicle})
{
    match_report::createPVPMatchTeams(report);
    chronicle.watch(match);
    match.start();
}

void Staged::runUntil(const std::function<bool()>& done)
{
    constexpr int longest = 60 * 30;
    for (int step = 0; step < longest; ++step) {
        // Asked before the update, so a condition that already holds costs no step.
        if (done())
            return;
        // A larger time scale gives a proportionally shorter step.
        match.update(court::stepTime / match.matchTimeScale());
    }
    FAIL() << "nothing happened in turn " << match.turn_cnt;
}

void Staged::runTurns(int turns)
{
    // A fatal failure only leaves runUntil, not this loop. Without the second condition a match
    // that is stuck would be tried again without end.
    for (const int last = match.turn_cnt + turns; match.turn_cnt < last && !testing::Test::HasFatalFailure();)
        runUntil([&, now = match.turn_cnt] { return match.turn_cnt != now; });
}
