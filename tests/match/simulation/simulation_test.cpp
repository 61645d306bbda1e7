/*
 * Checks the simulation from whole matches down to single formulas. Where a test needs something
 * special, it edits the table set or the JSON input first, then binds the tables and either steps
 * through a Simulation or calls the functions for input, tactics and auras directly on the teams.
 * With step(true) the match stops after one turn, so the test can act as the user, and with
 * step(false) it plays on. Lists in the JSON count from 1, as do teams and slots in the match
 * state, but the arrays in reports count from 0.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cstdlib>
#include <numeric>

#include "core/json.h"
#include "match/simulation/active_skills.h"
#include "match/simulation/match_input.h"
#include "match/simulation/player_values.h"
#include "match/simulation/report_text.h"
#include "match/simulation/tactics.h"
#include "support_match.h"

namespace {

using namespace simulation;
using testing::ElementsAre;
using testing::HasSubstr;

MatchReport wholeMatch(const TableSet& tables, const std::string& input, double seed)
{
    Simulation match(bound(tables), input, seed);
    while (match.step(false)) { }
    // An error also ends the loop above, so only this tells a finished match from one that broke
    // off.
    EXPECT_EQ(match.error(), "");
    // The match ends with this function, so its report is moved out instead of copied.
    return std::move(match.report());
}

// Makes a talent's row from the few columns that matter to a test. Every other attribute gets an
// empty list, so that the row is complete.
Value passiveSkill(std::string_view fields)
{
    const Value row = json::parse(fields).value.value();
    for (const std::string_view column : attributeNames)
        if (!row.has(column))
            row.set(column, Value::list());
    return row;
}

// The result shares its contents with the teams, so setting a field on it changes the input.
Value playerOf(const Value& teams, std::size_t team, std::size_t slot)
{
    return teams.at(team)["players"].at(slot);
}

// The same fixture, seed and rules have to give the same match for ever: the server has decided it, too.
TEST(Simulation, DecidesKnownMatches)
{
    struct Row {
        double seed;
        int first;
        int second;
    };
    const TableSet tables = fixtureTables();
    // The seed is a double: one of these lies just beyond 32 bits and one is negative. Drawing one
    // random number more or in another order is enough to change the scores.
    for (const Row& row : {Row{1, 82, 83}, Row{761, 60, 99}, Row{4294967296.0, 82, 80}, Row{-5, 79, 88}})
        EXPECT_THAT(wholeMatch(tables, fixtureInput(), row.seed).scores, ElementsAre(row.first, row.second))
            << "seed " << row.seed;
}

TEST(Simulation, KeepsItsBooksAndNeverEndsLevel)
{
    for (int seed = 1; seed <= 200; ++seed) {
        // Odd seeds play the full fixture and even ones the plain one, so the books are checked
        // with both.
        const MatchReport report = seed % 2 ? wholeMatch(fixtureTables(), fixtureInput(), seed)
                                            : wholeMatch(plainTables(), plainInput(), seed);
        ASSERT_EQ(report.turns.size(), 120u);
        std::array<int, 2> scores{};
        for (const TurnRecord& turn : report.turns) {
            // Turns 1 to 30 give quarter 1, and turn 31 begins quarter 2.
            const int quarter = (turn.turnCnt - 1) / 30 + 1;
            // Works out who attacked without asking the simulation. With attackTeamIndex 1, turn 1
            // gives (1 + 1 + 0) % 2 = 0 and turn 31 gives (1 + 31 + 1) % 2 = 1: the teams
            // alternate, and the other one opens the next quarter. Turns 30 and 31 therefore both
            // belong to team index 1.
            const int attacking = (report.attackTeamIndex + turn.turnCnt + (quarter + 1) % 2) % 2;
            // The sign of a turn's score doesn't matter to the points it brings.
            scores[std::size_t(attacking)] += std::abs(turn.score);
            // A position for the failure is recorded exactly when the turn failed, and -1 stands
            // for none.
            EXPECT_EQ(turn.failId == FailId::none, turn.failRelPos == -1);
            // The second position exists only where the turn had a second attempt and still ended
            // without points.
            EXPECT_EQ(turn.failRelPos2.has_value(), turn.expScore2 && turn.score == 0);
        }
        EXPECT_EQ(report.scores, scores);
        EXPECT_NE(scores[0], scores[1]) << "seed " << seed;
    }
}

TEST(Simulation, StopsAfterEveryTurnWhileTheUserPlays)
{
    Simulation match(bound(plainTables()), plainInput(), 7);
    const MatchReport& report = match.report();
    for (std::size_t turn = 1; turn <= 50; ++turn) {
        ASSERT_TRUE(match.step(true));
        ASSERT_EQ(report.turns.size(), turn);
    }
    EXPECT_FALSE(match.isOver());
    // One call plays the remaining 70 turns and still returns true. It is the next call that
    // reports the end with false.
    EXPECT_TRUE(match.step(false));
    EXPECT_EQ(report.turns.size(), 120u);
    EXPECT_TRUE(match.isOver());
    EXPECT_FALSE(match.step(true));
    EXPECT_EQ(match.error(), "");
    // Until turn 50 nobody but the user might substitute for team 1.
    for (const TurnRecord& turn : report.turns)
        EXPECT_TRUE(turn.turnCnt >= 50 || !turn.subs || (*turn.subs)[0].empty());
}

TEST(Simulation, AnErrorEndsTheMatchAndKeepsItsTurns)
{
    const std::string input = plainInput(5, [](const Value& teams) {
        teams.at(1)["tactics"].at(2).setAt(1, 999); // from the third quarter on
    });
    Simulation match(bound(plainTables()), input, 1);
    // The unknown row isn't noticed when the match is set up, but when the third quarter needs it.
    EXPECT_FALSE(match.step(false));
    EXPECT_THAT(match.error(), HasSubstr("tactics.txt: row 999"));
    // Two quarters of 30 turns were played before that, and they stay in the report.
    EXPECT_EQ(match.report().turns.size(), 60u);
    // Once there was an error, the match can't be taken up again.
    EXPECT_FALSE(match.step(true));
}

// Everybody else plays on as if nothing were missing.
TEST(Simulation, DoesWithoutUnknownSkillsAndEmptyPlacesOnTheBench)
{
    const std::string input = plainInput(10, [](const Value& teams) {
        // There is no such skill in the tables, and the player is then treated as having none.
        playerOf(teams, 2, 1).set("activeSkill", Value::list({599999, 1}));
        // An id of null is allowed on the bench and becomes 0 in the report. Among the first five
        // it is an error, as the complaints about inputs show.
        playerOf(teams, 2, 6).set("player_id", {});
        playerOf(teams, 2, 6).set("energy", 0);
    });
    const MatchReport report = wholeMatch(plainTables(), input, 1);
    EXPECT_EQ(report.turns.size(), 120u);
    EXPECT_EQ(report.reportPlayers[1][0].skillId, std::nullopt);
    EXPECT_EQ(report.reportPlayers[1][5].playerId, 0);
    for (const TurnRecord& turn : report.turns) {
        // Most turns may have no substitutions at all, and an empty set stands in for them here.
        const Substitutions subs = turn.subs.value_or(Substitutions());
        for (const Substitution& pair : subs[1])
            EXPECT_NE(pair.in, 6) << "nobody comes from the empty place";
    }
}

TEST(Simulation, NamesWhatIsWrongWithAnInput)
{
    const auto with = [](const std::function<void(const Value&)>& change) { return plainInput(5, change); };
    // Each row is an input and a part of the message it must lead to. The message has to name the
    // team and the player, and with a bad value the field too. A team has five to ten players, so
    // 4 and 11 are the nearest wrong numbers.
    const std::vector<std::pair<std::string, std::string>> rows{
        {"", "expected a list"},
        {"[]", "two teams"},
        {plainInput().substr(0, 900), "expected"},
        {plainInput() + "]", "the end of the text"},
        {plainInput(4), "team 1: expected at least five players"},
        {plainInput(11), "player 11"},
        {with([](const Value& teams) { playerOf(teams, 2, 3).set("energy", "full"); }),
            "team 2: player 3: energy"},
        {with([](const Value& teams) { playerOf(teams, 1, 2).set("player_id", {}); }), "team 1: player 2"},
        {with([](const Value& teams) { teams.at(2).set("name", {}); }), "team 2"},
        {std::string(1000000, '['), "expected"},
    };
    for (const auto& [input, complaint] : rows) {
        try {
            // The constructor itself has to refuse the input. An exception of another type isn't
            // caught below and fails the test.
            Simulation match(bound(plainTables()), input, 1);
            ADD_FAILURE() << "accepted: " << input.substr(0, 200);
        } catch (const InputError& error) {
            EXPECT_THAT(error.what(), HasSubstr(complaint));
        }
    }
}

TEST(Substitutions, BringTheFreshBenchInByItsOrder)
{
    const MatchReport report = wholeMatch(plainTables(), plainInput(), 3);
    const auto first
        = std::ranges::find_if(report.turns, [](const TurnRecord& turn) { return turn.subs.has_value(); });
    ASSERT_NE(first, report.turns.end());
    EXPECT_GE(first->turnCnt, 8);
    // The first change comes in a turn that brought points.
    EXPECT_NE(first->score, 0);
    // Five equally fresh players are ordered 6, 9, 8, 7, 10, and three of them come in.
    for (const Pairs& pairs : *first->subs) {
        // Both teams have the same players and so make the same changes. Each newcomer replaces
        // the one five slots before him: 6 for 1, 9 for 4 and 8 for 3.
        std::vector<std::pair<int, int>> swaps;
        for (const Substitution& pair : pairs)
            swaps.emplace_back(pair.out, pair.in);
        EXPECT_THAT(swaps, ElementsAre(std::pair(1, 6), std::pair(4, 9), std::pair(3, 8)));
    }
}

TEST(Values, FollowEnergyOnlyWhereTheyShould)
{
    struct Row {
        double energy;
        double factor;
    };
    // Below 25 the factor stays as it is at 25, and above 100 it stays at 1.
    for (const Row& row : {Row{0, 0.5585820745586084}, Row{25, 0.5585820745586084},
             Row{50, 0.770632079413959}, Row{75.9, 0.9138170009106792}, Row{100, 1}, Row{150, 1}})
        EXPECT_DOUBLE_EQ(energyFactor(row.energy), row.factor) << row.energy;

    Player player;
    // Steal is scaled by energy: 1.2 times about 0.56 is roughly 0.67, which is then raised to the
    // minimum of 1. For atk neither applies, so 0.1 - 0.3 stays at -0.2 and may be negative.
    player.energyFactor = energyFactor(10);
    player.values[Attribute::steal] = 1.2;
    player.values[Attribute::atk] = 0.1;
    player.tmpProperty[Attribute::atk] = -0.3;
    EXPECT_EQ(effectiveValue(player, Attribute::steal), 1);
    EXPECT_DOUBLE_EQ(effectiveValue(player, Attribute::atk), -0.2);
}

TEST(Tactics, GiveTheCentreTheSmallestEffect)
{
    TableSet tables = plainTables();
    const Value& tactics = table(tables, "tactics.txt");
    // The effects are deliberately out of order, so that it shows whether they are handed out by
    // size or by name. The suppressed tactic is the one that team 2 defends with below.
    tactics.set("301",
        {{"C_effect", 1.2}, {"PF_effect", 1.0}, {"SF_effect", 0.9}, {"SG_effect", 1.1}, {"PG_effect", 1.3},
            {"suppress_id1", 302}});
    tactics.set("302", tactics["300"]);
    const std::string input = plainInput(5, [](const Value& teams) {
        // A list holds the offence and its level, then the defence and its level.
        teams.at(1)["tactics"].setAt(1, Value::list({301, 10, 300, 99}));
        teams.at(2)["tactics"].setAt(1, Value::list({300, 0, 302, 20}));
    });
    const std::shared_ptr<const Tables> rows = bound(tables);
    std::array<Team, 2> teams = readMatchInput(input, *rows).teams;
    applyTactics(teams, 1, *rows);
    // Team 1's offence counters team 2's defence, so every factor has another 0.1.
    const std::array<double, 5> factors{0, 0.1, 0.3, 0.4, 0.5};
    for (std::size_t i = 0; i < 5; ++i) {
        EXPECT_DOUBLE_EQ(teams[0].players[i]->values[Attribute::dunk], 100 * (1.1 + factors[i]));
        EXPECT_DOUBLE_EQ(
            teams[0].players[i]->values[Attribute::block], i < 2 ? 110 : 120); // at the offence's level
        EXPECT_DOUBLE_EQ(teams[1].players[i]->values[Attribute::steal], 90);
        EXPECT_DOUBLE_EQ(teams[1].players[i]->values[Attribute::pass], 100);
    }
    // A ranking lists the positions from the greatest effect to the smallest. For 301 that is PG
    // with 1.3, C with 1.2, SG with 1.1, PF with 1.0 and SF with 0.9, hence 5, 1, 4, 2, 3.
    EXPECT_THAT(rows->tactics.at(300).ranking, ElementsAre(1, 4, 3, 2, 5));
    EXPECT_THAT(rows->tactics.at(301).ranking, ElementsAre(5, 1, 4, 2, 3));
}

TEST(Auras, HoldWhereAndWhenTheyAreMeantTo)
{
    struct Row {
        std::string_view fields; // of the talent
        std::size_t holder;      // slot in team 1
        std::optional<int> quarter;
        std::array<double, 4> steals; // of slots 1 and 7 of team 1, then of team 2
    };
    // Every steal starts at 100. An amount of 0.1 counts as a share and makes 110, while 5 is
    // added as it is and makes 105. A negative amount goes to the opponents instead of the
    // holder's side. Whether slot 7 may hold the talent depends on the requirement, and with
    // requirement 4 it works in quarter 2 but not in 3.
    for (const Row& row : {
             Row{R"({"aura":1,"requirement":0,"target":0,"steal":[0.1]})", 1, {}, {110, 100, 100, 100}},
             Row{R"({"aura":1,"requirement":0,"target":2,"steal":[5]})", 1, {}, {105, 105, 100, 100}},
             Row{R"({"aura":1,"requirement":1,"target":2,"steal":[5]})", 7, {}, {100, 100, 100, 100}},
             Row{R"({"aura":1,"requirement":2,"target":0,"steal":[5]})", 7, {}, {100, 105, 100, 100}},
             Row{R"({"aura":1,"requirement":0,"target":3,"steal":[-0.1]})", 7, {}, {100, 100, 100, 90}},
             Row{R"({"aura":1,"requirement":0,"target":0,"steal":[-0.1]})", 1, {}, {100, 100, 90, 90}},
             Row{R"({"aura":1,"requirement":4,"target":0,"steal":[5]})", 1, 2, {105, 100, 100, 100}},
             Row{R"({"aura":1,"requirement":4,"target":0,"steal":[5]})", 1, 3, {100, 100, 100, 100}},
             Row{R"({"aura":2,"requirement":0,"target":0,"steal":[5]})", 1, {}, {100, 100, 100, 100}},
         }) {
        TableSet tables = plainTables();
        table(tables, "passiveskill.txt").set("400001", passiveSkill(row.fields));
        const std::string input = plainInput(10, [&](const Value& teams) {
            playerOf(teams, 1, row.holder).set("passiveSkills", Value::list({Value::list({400001, 1})}));
        });
        const std::shared_ptr<const Tables> rows = bound(tables);
        std::array<Team, 2> teams = readMatchInput(input, *rows).teams;
        // Called on teams fresh from the input, so nothing but the aura can have changed the
        // values.
        applyAura(teams, row.quarter);
        const auto steal
            = [&](std::size_t team, int slot) { return teams[team].at(slot).values[Attribute::steal]; };
        EXPECT_THAT((std::array{steal(0, 1), steal(0, 7), steal(1, 1), steal(1, 7)}),
            testing::ElementsAreArray(row.steals))
            << row.fields << " held in slot " << row.holder;
    }
}

// One skill for the centre of team 1, tried after turn 1.
class ActiveSkills : public testing::Test {
protected:
    // The skill has to be in the tables before they are bound, which is why the match is created
    // here and not with the fixture. One turn is played at once, because a cast needs a turn to be
    // recorded in.
    void start(std::string_view fields)
    {
        table(tables, "skill.txt").set("500001", json::parse(fields).value.value());
        match.emplace(bound(tables),
            plainInput(10,
                [](const Value& teams) {
                    playerOf(teams, 1, 1).set("activeSkill", Value::list({500001, 1}));
                }),
            1);
        match->step(true);
    }

    // Tells whether the cast was accepted, and records it in the latest turn if so.
    bool cast(int type)
    {
        return manuelReleaseActiveSkill(
            match->state(), {.type = type, .team = 1, .slot = 1}, match->report().turns.back());
    }
    double steal(int team, int slot)
    {
        return match->state().team(team).at(slot).tmpProperty[Attribute::steal];
    }

    TableSet tables = plainTables();
    std::optional<Simulation> match;
};

TEST_F(ActiveSkills, ActForTheirDurationAndComeBackAfterTheirCooldown)
{
    // The binding names the holder, so he gets the exclusive terms: the steal of 4 grows by half
    // to 6, and the cooldown of 5 shrinks by 1 to 4.
    start(
        R"({"ATT":1,"CD":5,"last":3,"binding":100101,"exclusive_cd":1,"exclusive_addition":0.5,"steal":[4]})");
    // The type has to match the skill's own, and a refused cast must not start the cooldown.
    EXPECT_FALSE(cast(defenceSkill));
    ASSERT_TRUE(cast(attackSkill));
    EXPECT_EQ(steal(1, 1), 6); // the player's own skill
    EXPECT_FALSE(cast(attackSkill));
    // The turn of the cast is the first of the three, so the effect is still there after turns 2
    // and 3 and gone after turn 4.
    for (const double expected : {6, 6, 0}) {
        match->step(true);
        EXPECT_EQ(steal(1, 1), expected) << "turn " << match->report().turns.size();
    }
    // This is turn 5, four turns after the cast, and the skill is ready again.
    match->step(true);
    EXPECT_TRUE(cast(attackSkill));
    const auto& casts = match->report().turns.back().activeSkillTriggered[0];
    // Each turn lists only its own casts, so the one from turn 1 isn't here.
    ASSERT_EQ(casts.size(), 1u);
    EXPECT_TRUE(casts[0].manuel);
}

TEST_F(ActiveSkills, LeaveEverythingWithTheHolderOfTheirRecord)
{
    start(R"({"ATT":1,"CD":9,"last":3,"target":0,"pass":[1],"steal":[-4]})");
    ASSERT_TRUE(cast(attackSkill));
    // Right after the cast the loss lies with the opponents, including those on the bench such as
    // slot 7. The next turn works the temporary values out again from the records, and as the
    // caster holds this one, the loss is then his.
    EXPECT_EQ(steal(1, 1), 0);
    EXPECT_EQ(steal(2, 7), -4);
    match->step(true);
    EXPECT_EQ(steal(1, 1), -4);
    EXPECT_EQ(steal(2, 7), 0);
}

TEST_F(ActiveSkills, AShootingSkillReplacesTheOutcome)
{
    start(R"({"ATT":1,"CD":9,"is_shoot":1,"skill_shoot_type":1,"pos_restrict":3,"atk":[5]})");
    const int attacking = match->state().turn.attacking;
    // The score before this turn, whatever the turn had brought. The shot of the skill replaces
    // those points, so the total must be 3 above this and not 3 above the current score.
    const int before = match->state().score(attacking) - std::abs(match->report().turns.back().score);
    ASSERT_TRUE(cast(attackSkill));
    const TurnRecord& turn = match->report().turns.back();
    // The same record is rewritten: the holder's slot 1 is now the shooter, and the three points
    // he tries for are made.
    EXPECT_THAT((std::array{turn.pos, turn.expScore, turn.score}), ElementsAre(1, 3, 3));
    EXPECT_EQ(turn.failId, FailId::none);
    EXPECT_EQ(match->state().score(attacking), before + 3);
}

TEST(StrategistSkill, ActsFromTheNextTurnOn)
{
    TableSet tables = plainTables();
    table(tables, "military.txt")
        .set("600001", json::parse(R"({"atk":[0,0.2],"last":3,"cooldown":9})").value.value());
    Simulation match(bound(tables), plainInput(), 1);
    match.step(true);
    // The team is given as index 0 here but as number 1 when the state is asked. Level 2 picks the
    // second value of atk, 0.2.
    useJunshiSkill(match.state(), 0, 600001, 2);
    // The turn of the call uses up the first of the three turns, so two turns show the effect and
    // the third is without it.
    for (const double expected : {0.2, 0.2, 0.0}) {
        match.step(true);
        EXPECT_EQ(match.state().strategist(1).values[Attribute::atk], expected);
    }
}

}
