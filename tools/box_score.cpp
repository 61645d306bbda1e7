// Tells from a match report who did what in the match, as the result screens show it.
//
//     box_score --tables DIR REPORT.json
#include <cstdio>
#include <exception>

#include "match/simulation/report_text.h"
#include "match_screens/box_score.h"
#include "read_files.h"

namespace {

// The keys are the member names, letter for letter, so whoever reads the output depends on them.
Value recordOf(const match_screens::PlayerScore& player)
{
    return {{"time", player.time}, {"score", player.score}, {"hit", player.hit}, {"shoot", player.shoot},
        {"hit3", player.hit3}, {"shoot3", player.shoot3}, {"hit_dunk", player.hit_dunk},
        {"shoot_dunk", player.shoot_dunk}, {"assists", player.assists}, {"steal", player.steal},
        {"cap", player.cap}, {"rebound_atk", player.rebound_atk}, {"rebound_def", player.rebound_def},
        {"nSkill", player.nSkill}};
}

// Both lists keep the team's index, 0 before 1. A team's ids are a list in order, while its
// players' scores are a record found by id.
Value toValue(const match_screens::BoxScore& score)
{
    const Value players = Value::list(), personal = Value::list();
    for (std::size_t team = 0; team < 2; ++team) {
        const Value ids = Value::list(), records = Value::record();
        // An id of 0 is a place without a player and is written as null, so that the places after
        // it keep their index.
        for (const int id : score.players[team])
            ids.push(id == 0 ? Value() : Value(id));
        for (const auto& [id, player] : score.personal_datas[team])
            records.set(id, recordOf(player));
        players.push(ids);
        personal.push(records);
    }
    return {{"players", players}, {"scores", Value::list({score.scores[0], score.scores[1]})},
        {"personal_datas", personal}};
}

}

// The try block encloses the whole body, so wrong arguments that throw end in the same handler as
// unreadable files.
int main(int count, char** arguments)
try {
    const TablesAndFile given(count, arguments);
    const Value setPlays = readJson(given.tables + "/tac_runoff.txt");
    const auto score = match_screens::analysis(simulation::readReport(readJson(given.file)), setPlays);
    // This is the only output, and it comes last: if reading or analysing throws, standard output
    // stays empty and the exit code is 1.
    std::puts(json::write(toValue(score)).c_str());
    return 0;
} catch (const std::exception& error) {
    std::fprintf(stderr, "box_score: %s\n", error.what());
    return 1;
}
