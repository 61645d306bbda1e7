/*
 * Plays matches with a user who acts at random, writes them down as reports and replays them from
 * the report alone with the same tables, input and seed. Every turn of the replay must come out as
 * it was recorded. Reports are then damaged on purpose: checking them has to end in an answer
 * rather than in an exception. A last round trip shows that reading and writing a report loses
 * nothing.
 */
#include <gtest/gtest.h>

#include "core/json.h"
#include "match/simulation/active_skills.h"
#include "match/simulation/report_text.h"
#include "support_match.h"

namespace {

using namespace simulation;

// A match in which the user casts and substitutes whenever he may.
std::string playedByUser(const TableSet& tables, int seed)
{
    // The user draws from a generator of his own, so his choices don't use up the numbers of the
    // match.
    ZeroRand user(seed);
    Simulation match(bound(tables), fixtureInput(), seed);
    // The second condition keeps the user from acting once the last turn is played.
    while (match.step(true) && !match.isOver()) {
        TurnRecord& turn = match.report().turns.back();
        const int slot = user.random(5);
        const Player& player = match.state().team(1).at(slot);
        // A player without an active skill has no row, and his type couldn't be read.
        if (player.activeSkill.row)
            manuelReleaseActiveSkill(
                match.state(), {.type = player.activeSkill.row->att, .team = 1, .slot = slot}, turn);
        // Replaces whatever the turn had planned with an empty list for both teams, so that a turn
        // without substitutions occurs too.
        if (user.random(10) == 1)
            turn.subs = Substitutions{};
        // The pair is drawn blindly and may name somebody who can't go out or come in. The match
        // has to deal with that, and the replay in the same way.
        if (turn.subs && user.random(2) == 1)
            (*turn.subs)[0].push_back({user.random(5), user.random(10)});
    }
    EXPECT_EQ(match.error(), "");
    return writeReport(match.report());
}

// A replay has other casts in its lists and always has substitutions; what counts is what came of them.
std::string outcome(const Value& turn)
{
    // A Value shares its contents, so without the copy the two calls below would change the report
    // itself.
    const Value rest = turn.copy();
    rest.set("activeSkill_triggered", {});
    rest.set("subs", {});
    return json::write(rest);
}

TEST(Replay, RepeatsEveryTurn)
{
    const TableSet tables = fixtureTables();
    for (int seed = 1; seed <= 20; ++seed) {
        const Value report = json::parse(playedByUser(tables, seed)).value.value();
        Simulation match(bound(tables), fixtureInput(), seed, readReplay(report));
        while (match.step(false)) { }
        EXPECT_EQ(match.error(), "");
        const Value replayed = json::parse(writeReport(match.report())).value.value();
        ASSERT_EQ(replayed["turns"].size(), 120u);
        // Lists in a Value are counted from 1.
        for (std::size_t turn = 1; turn <= 120; ++turn)
            ASSERT_EQ(outcome(replayed["turns"].at(turn)), outcome(report["turns"].at(turn)))
                << "seed " << seed;
        // The short way to the same answer, as used for a report that somebody hands in.
        EXPECT_TRUE(replayAgrees(bound(tables), report, fixtureInput()));
    }
}

TEST(Replay, SurvivesWhateverAReportSays)
{
    const TableSet tables = fixtureTables();
    const std::string text = playedByUser(tables, 3);
    const auto agrees = [&](const std::function<void(const Value&)>& change) {
        // Parsed anew for each change, so that no damage is carried over to the next case.
        const Value report = json::parse(text).value.value();
        change(report);
        return replayAgrees(bound(tables), report, fixtureInput());
    };
    const auto cast = [](const Value& report, const Value& entry) {
        // The entry goes into the lists of both teams, so it is met whichever team attacks in the
        // first turn.
        report["turns"].at(1).set(
            "activeSkill_triggered", Value::list({Value::list({entry}), Value::list({entry})}));
    };
    const auto level = [](const Value& report) { report.set("scores", Value::list({50, 50})); };

    EXPECT_TRUE(agrees([](const Value&) {}));
    EXPECT_FALSE(agrees([](const Value& report) {
        // A match has no level score, so exchanging the two numbers makes the result wrong in any
        // case.
        const Value scores = report["scores"];
        report.set("scores", Value::list({scores.at(2), scores.at(1)}));
    }));
    EXPECT_FALSE(agrees(level));
    EXPECT_FALSE(agrees([](const Value& report) { report.set("scores", {}); }));
    // A replay that breaks off in its first turn proves nothing, not even a level score.
    EXPECT_FALSE(agrees([&](const Value& report) { level(report), report.set("turns", {}); }));
    // The user's casts come at the end of the turn: then the replay breaks off later, and its short score may
    // well agree. It only has to get there.
    for (const Value& slot : {Value(0), Value(99), Value(1.5), Value("1"), Value()})
        for (const bool manuel : {false, true})
            EXPECT_FALSE(agrees([&](const Value& report) {
                // None of these slots names a player: two are out of range, one is a fraction, one
                // a text and one null. The call to agrees() stands to the left of the && and so
                // runs in the manuel cases as well, where only its answer is ignored.
                cast(report, {{"pos", slot}, {"manuel", manuel}});
                report.set("scores", Value::list({0, 100}));
                report["turns"].at(1).set("subs", Value::list({Value::list({Value::list({slot, 99})})}));
            }) && !manuel);
    EXPECT_FALSE(
        agrees([&](const Value& report) { report["turns"].at(1).set("activeSkill_triggered", "none"); }));
}

TEST(Report, ReadsBackAsItWasWritten)
{
    const std::string text = playedByUser(fixtureTables(), 5);
    const Value value = json::parse(text).value.value();
    // Reading and writing again must give the same text to the last character.
    EXPECT_TRUE(writeReport(readReport(value)) == text);
    // The input travels inside the report unchanged, so a replay can be given exactly what the
    // match was played with.
    EXPECT_TRUE(value["str_input_data"].text() == fixtureInput());
}

}
