// The state of one match under way, shared by the steps that decide it.
#pragma once

#include <array>
#include <memory>
#include <utility>

#include "match/simulation/records.h"
#include "match/simulation/tables.h"
#include "match/simulation/zero_rand.h"

namespace simulation {

struct Turn {
    int quarter = 1;
    int inQuarter = 0; // from 1
    int inMatch = 0;   // from 1
    int attacking = 1; // team 1 or 2

    std::size_t half() const { return std::size_t(quarter - 1) / 2; }
    // The match must not end level, so this turn has rules of its own. Shorter quarters have no such turn.
    bool isLast() const { return quarter == quarterCount && inQuarter >= usualQuarterTurns; }
};

struct Match {
    Match(std::shared_ptr<const Tables> boundTables, double seed)
        : tables(std::move(boundTables))
        , random(seed)
        , streams(random)
    {
    }

    std::shared_ptr<const Tables> tables;
    ZeroRand random;
    DrawStreams streams;
    std::array<Team, 2> teams;
    std::array<StrategistState, 2> strategists;
    Turn turn;
    bool userControlled = false; // the user plays team 1
    MatchReport report;

    // Teams count from 1, as in the report.
    Team& team(int index) { return teams[std::size_t(index) - 1]; }
    StrategistState& strategist(int index) { return strategists[std::size_t(index) - 1]; }
    Player& player(std::size_t number) { return teams[number / mostPlayers].roster[number % mostPlayers]; }
    int& score(int index) { return report.scores[std::size_t(index) - 1]; }
};

}
