/*
 * Exercises the match report functions, which share state between calls: the current match, the
 * stored seed and the source of the tables. The fixture resets that state before and after every
 * test and lends its own table set, so a test first edits the tables and then begins a match.
 * Reports are generated, checked and replayed as text or JSON. For seating, a stub court records
 * what is done to it.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <map>

#include "core/json.h"
#include "match/simulation/active_skills.h"
#include "match/simulation/match_report.h"
#include "match/simulation/report_text.h"
#include "support_match.h"

namespace {

using testing::ElementsAre;

class MatchReport : public testing::Test {
protected:
    MatchReport()
    {
        match_report::reset();
        // The tables are bound when the source is called, not here, so a test can still change
        // them in its body.
        match_report::setTableSource([this] { return bound(tables); });
    }
    ~MatchReport() override
    {
        // The source refers to this fixture and has to be gone before the fixture is.
        match_report::setTableSource({});
        match_report::reset();
    }

    TableSet tables = fixtureTables();
};

TEST_F(MatchReport, PlaysWithTheStoredSeedAndChecksTheResult)
{
    match_report::setRandomSeed(761);
    const std::string text = match_report::genMatchReport(fixtureInput());
    // The seed given as an argument must lead to the same text as the stored one. Comparing inside
    // EXPECT_TRUE keeps two whole reports out of a failure message.
    EXPECT_TRUE(text == match_report::genMatchReport(fixtureInput(), 761));
    EXPECT_TRUE(match_report::checkMatchReport(text, fixtureInput()));

    EXPECT_FALSE(match_report::checkMatchReport(text.substr(0, text.size() / 2), fixtureInput()));
    // Ten million open brackets would exhaust the stack of a parser that recursed without a limit.
    // This and the other damaged texts have to give false and not an exception.
    EXPECT_FALSE(match_report::checkMatchReport(std::string(10000000, '['), fixtureInput()));
    EXPECT_FALSE(match_report::checkMatchReport(text, "[]"));
    EXPECT_FALSE(match_report::checkMatchReport("", ""));
}

// It matters which casts came before, since each throws the turn's shot again.
TEST_F(MatchReport, AReplayCallsTheStrategistWhereTheUserHasCalledHim)
{
    constexpr int strategist = 600001, skill = 500001;
    tables = plainTables();
    table(tables, "skill.txt").set(skill, json::parse(R"({"ATT":1,"CD":9})").value.value());
    table(tables, "military.txt")
        .set(strategist, json::parse(R"({"atk":[0.3],"last":3,"cooldown":9})").value.value());
    // The runs without a strategist show that a call nobody can answer leaves the replay as it
    // was.
    for (const bool hasStrategist : {true, false})
        for (int seed = 1; seed <= 60; ++seed) {
            const std::string input = plainInput(10, [&](const Value& teams) {
                if (hasStrategist)
                    teams.at(1).set("junshiSkill", Value::list({strategist, 1}));
                for (const Value& player : teams.at(1)["players"])
                    player.set("activeSkill", Value::list({skill, 1}));
            });
            simulation::Simulation& match = match_report::beginMatch(input, seed);
            match.step(true);
            for (int slot = 1; slot <= 3; ++slot) {
                // Places the call before the first, second or third cast, depending on the seed.
                // With seed 4 it is 4 % 3 + 1 = 2, so one cast comes before it.
                if (hasStrategist && slot == seed % 3 + 1)
                    match_report::useJunshiSkill(0, strategist, 1);
                match_report::manuelReleaseActiveSkill(
                    simulation::attackSkill, 1, slot, match.report().turns.back());
            }
            // From here on the match plays to its end without the user.
            while (match.step(false)) { }

            const Value report = json::parse(simulation::writeReport(match.report())).value.value();
            // A match has 120 turns, so the replay has to cope with a call for turn 121, and with
            // one that stands out of order.
            const Value calls = Value::list({{{"turn_cnt", 121}}});
            for (const simulation::StrategistCall& call : match.report().strategistCalls)
                calls.push({{"turn_cnt", call.turnCnt}, {"casts_before", call.castsBefore}});
            calls.push({{"turn_cnt", 4}}); // he isn't ready, or there is none
            report.set("junshiSkill_triggered", calls);
            // The replay gets the same tables, input and seed. Equal scores then depend on its
            // making the calls at the same point among the casts.
            simulation::Simulation replay(bound(tables), input, seed, simulation::readReplay(report));
            while (replay.step(false)) { }
            EXPECT_EQ(replay.report().scores, match.report().scores) << seed;
        }
}

TEST_F(MatchReport, ScriptsPlayShortQuarters)
{
    const auto turns = [] {
        // Begins a new match each time, so a changed quarter length takes effect at the next call.
        match_report::beginMatch(fixtureInput(), 761);
        while (match_report::currentMatch()->step(false)) { }
        return match_report::currentMatch()->report().turns.size();
    };
    const std::size_t usual = turns();
    match_report::changeMatchQuarterLength(10);
    // A quarter has 30 turns as a rule, so with 10 the match shrinks from 120 turns to 40.
    EXPECT_EQ(turns(), usual / 3);
    EXPECT_EQ(match_report::pace().substitutionTurns, 3) << "as often in a quarter as usual, at most";
}

TEST_F(MatchReport, WeighsBattlePowerByPosition)
{
    // Only position 2 has a row of weights, so the player with ori_slot 7 has to be rated by that
    // one.
    table(tables, "battlepower_Sheet1.txt") = json::parse(R"({
        "2":{"dribble":1,"pass":1,"disturb":1,"steal":1,"point2":1,"point3":1,"dunk":1,"block":1,"rebound":3}})")
                                                  .value.value();
    const Value player = json::parse(R"({"ori_slot":7,"dribble":1,"pass":1,"disturb":1,"steal":1,"point2":1,
        "point3":1,"dunk":1,"block":1,"rebound":10,"passiveSkills":[[400001,2],[400002,1]]})")
                             .value.value();
    // Eight values of 1 with weight 1 and a rebound of 10 with weight 3 make 8 + 30 = 38. Called
    // this way, it leaves out the skills and stores nothing in the player.
    EXPECT_EQ(match_report::preCalcPlayer(player, false, true), 38);
    EXPECT_FALSE(player.has("power"));
    // The skill levels 2 and 1 add 15 points each, 45 in all, and the sum of 83 is also stored as
    // the player's power.
    EXPECT_EQ(match_report::preCalcPlayer(player), 38 + 3 * 15);
    EXPECT_EQ(player["power"].number(), 83);
    // An explicit position goes before the one that follows from the slot, and there is no row 9.
    player.set("pos_1", 9);
    EXPECT_THROW(match_report::preCalcPlayer(player), simulation::TableError);
    player.set("pos_1", 2);
    player.set("block", {});
    EXPECT_THROW(match_report::preCalcPlayer(player), std::runtime_error);
}

TEST_F(MatchReport, ShowsCastsOnTheCourtsPlayers)
{
    table(tables, "skill.txt")
        .set("500001", json::parse(R"({"ATT":1,"target":0,"pass":[-3],"steal":[4]})").value.value());
    std::array<simulation::SkillTarget, 4> players;
    // The first two are team 1 and the last two team 2, so the caster in slot 2 is players[1].
    const simulation::CourtTargets teams{{{&players[0], &players[1]}, {&players[2], &players[3]}}};
    // Casting twice must leave a single debuff on each opponent: the same skill doesn't pile up.
    for (int cast = 0; cast < 2; ++cast)
        match_report::applyActiveSkillEffect(
            {.skillId = 500001, .level = 1, .duration = 2, .team = 1, .slot = 2}, teams);
    EXPECT_TRUE(players[1].buffs.empty());
    for (const std::size_t hit : {2u, 3u}) {
        ASSERT_EQ(players[hit].debuffs.size(), 1u);
        // The duration of 2 falls by one with each call and stops at 0. The entry stays in the
        // list even then.
        for (const double left : {1, 0, 0}) {
            match_report::buff_fade(players[hit]);
            EXPECT_EQ(players[hit].debuffs[0].duration, left);
        }
    }
}

// A court on which everybody is only a place.
struct Court : simulation::CourtTeam {
    struct Actor : simulation::CourtPlayer {
        bool isReal() const override { return true; }
        double y() const override { return place_.second; }
        void place(double x, double y) override { place_ = {x, y}; }
        void runOff() override { running = true; }
        void update(double) override { }
        void setPositionId(int id) override { position = id; }
        void setSkillCooldown(double turns) override { cooldown = turns; }
        void loseBall() override { hasBall = false; }

        std::pair<double, double> place_{0, 0};
        bool running = false;
        // This and the two fields below start with values that seating would not leave behind, so
        // it shows whether they were touched.
        bool hasBall = true;
        int position = -1;
        double cooldown = -1;
    };

    int teamId() const override { return 1; }
    simulation::CourtPlayer& seat(int slot, int oriSlot) override
    {
        seats[slot] = oriSlot;
        // An actor comes into being when he is first asked for. References into a std::map stay
        // valid while others are added.
        return actors[oriSlot];
    }
    void updateSkillPanel(int slot) override { panels.push_back(slot); }

    std::map<int, Actor> actors; // by starting slot
    std::map<int, int> seats;
    std::vector<int> panels;
};

TEST_F(MatchReport, SeatsTheCourtByTheReportOfTheServer)
{
    simulation::MatchReport report;
    for (auto& players : report.reportPlayers)
        players.resize(7);
    // Without this there would be no current match, and syncTeam would do nothing.
    match_report::createPVPMatchTeams(report);
    Court court;
    simulation::TurnRecord turn;
    match_report::syncTeam(court, true, turn);
    // Player 6 isn't among the first five, so he is put at the place for the bench.
    EXPECT_EQ(court.actors[6].place_, std::pair(0.0, -1600.0));

    turn.subs.emplace();
    (*turn.subs)[0].push_back({2, 7}); // the other team's
    (*turn.subs)[1].push_back({1, 6});
    match_report::syncTeam(court, true, turn, true);
    // The pair {1, 6} names who goes out and who comes in. Slot 2 keeps its player, because the
    // pair {2, 7} belongs to the other team.
    EXPECT_EQ(court.seats[1], 6);
    EXPECT_EQ(court.seats[2], 2);
    EXPECT_EQ(court.actors[6].place_, std::pair(-50.0, -416.0));
    // He comes in from the edge of the court and runs to his position, while player 1 goes to the
    // bench without the ball.
    EXPECT_TRUE(court.actors[6].running);
    EXPECT_EQ(court.actors[6].position, 0);
    EXPECT_EQ(court.actors[6].cooldown, -1);
    EXPECT_EQ(court.actors[1].place_, std::pair(0.0, -1600.0));
    EXPECT_FALSE(court.actors[1].hasBall);
    // Both calls together have refreshed each panel only once.
    EXPECT_THAT(court.panels, ElementsAre(1, 2, 3, 4, 5));

    match_report::reset();
    court.seats.clear();
    match_report::syncTeam(court, true, turn);
    EXPECT_TRUE(court.seats.empty()) << "there is no match";
}

}
