// Matches on the court to test with. The set plays are the asset package's.
#pragma once

#include <functional>
#include <optional>

#include "core/value.h"
#include "court/chronicle.h"
#include "match/court/match.h"
#include "match/simulation/records.h"

court::Formations packagedPlays();
court::Tables courtTables(); // without a row in any other table

// What the report says of a turn: by default a basket for two points.
struct Told {
    int pos = 1, runoff = 101, expScore = 2, score = 2;
    simulation::FailId failId = simulation::FailId::none;
    int failRelPos = -1;
    std::optional<int> failRelPos2 = {};
};
simulation::TurnRecord turnOf(const Told& told, int number);

// Of a match that a server has decided: ten players a side, and every turn brings two points.
simulation::MatchReport serverReport();

// A match in the state of play, with what it shows.
struct Staged {
    explicit Staged(
        simulation::MatchReport report = serverReport(), const court::Tables& tables = courtTables());

    // Until something holds; fails the test when that takes more than a minute of the match.
    void runUntil(const std::function<bool()>& done);
    void runTurns(int turns);

    simulation::MatchReport report;
    Chronicle chronicle;
    court::Match match;
};
