// Decides a whole match: four quarters of thirty turns, in one go or turn by turn.
#pragma once

#include <memory>
#include <optional>
#include <string>

#include "match/simulation/match.h"
#include "match/simulation/replay.h"

namespace simulation {

struct Pace {
    int quarterTurns = usualQuarterTurns;
    int substitutionTurns = 8; // between two automatic substitutions
};

// Percent of full energy that a quarter costs on court and gives back on the bench.
inline constexpr double energyConsumed = 30;
inline constexpr double energyRecovered = 5;

class Simulation {
public:
    // Throws when no match can start: InputError for the input, TableError for the tables. With a replay,
    // casts and substitutions come from it and nothing is decided.
    Simulation(std::shared_ptr<const Tables> tables, std::string inputText, double seed,
        std::optional<Replay> replay = std::nullopt, const Pace& pace = {});

    // Goes on to the end of the next turn, so that the user may act on it; with false, to the end of the
    // match at once, with team 1 in the computer's hands. False once the match is over or has failed.
    bool step(bool userPlays);
    bool isOver() const { return over; }
    const std::string& error() const { return fault; } // empty unless the match has failed

    // The turns so far, the latest one last. Between steps the user's casts may change it, and his
    // substitutions are written into it.
    MatchReport& report() { return match.report; }
    const MatchReport& report() const { return match.report; }
    Match& state() { return match; }

private:
    void beginQuarter(int quarter);
    void playTurn();
    void endTurn();
    void tickStrategists();
    void tickPlayers();
    void substitute(TurnRecord& record);
    void substituteAutomatically(TurnRecord& record);
    void substituteBench(int team, TurnRecord& record);
    void endMatch();

    Match match;
    std::optional<Replay> replay;
    Pace pace;
    int nextSubstitution = 0;
    bool suspended = false; // after a turn, before its after-turn steps
    bool over = false;
    std::string fault;
};

// Whether the replay of a report has the same winner. Throws like the constructor above; a report that
// makes no sense ends its replay at that turn, and the scores so far count. `storedSeed` serves reports
// without a seed.
bool replayAgrees(
    std::shared_ptr<const Tables> tables, const Value& report, std::string inputText, double storedSeed = 0);

}
