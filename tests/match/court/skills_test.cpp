/*
 * Checks how skills from the report or from the strategist are shown on the court and what they do
 * to the match. A skill has to be known twice: to the simulation through its table source, and to
 * the court through the tables it is built with. Tests put the cast into the report, build the
 * court and run it to the moment of the cast. Small views stand in for the screen; they count what
 * they are asked, or hold back the call that lets the match go on.
 */
#include <cstdlib>
#include <string>

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "core/json.h"
#include "match/simulation/match_report.h"
#include "match/simulation/support_match.h"
#include "support_court.h"

using court::MatchStatus;
using court::Status;
using testing::ElementsAre;

namespace {

constexpr int stunning = 500002, strategy = 514011;

// The court's side of the skills. The stunning one has the same id, cooldown and duration here as
// in SkillRules, and the two have to be kept alike.
court::Tables tablesWithSkills()
{
    court::Tables tables = courtTables();
    tables.activeSkills
        = json::parse(R"({"500002": {"CD": 3, "ATT": 2, "target": 3, "ball_owner": 0, "last": 2,
        "dizzy": [1, 2], "distance": 0, "display_effect1": 4, "display_number1": 15}})")
              .value.value();
    tables.passiveSkills = json::parse(R"({"1001": {"effect": 5}, "1002": {"effect": 3}})").value.value();
    tables.strategistSkills = json::parse(R"({"514011": {"cooldown": 3}})").value.value();
    return tables;
}

// Team 1 defends the first turn, and its point guard casts.
simulation::MatchReport reportWithCast()
{
    simulation::MatchReport report = serverReport();
    report.reportPlayers[1][4].skillId = stunning;
    report.reportPlayers[1][4].skillLevel = 2;
    // The 5 is a position counted from 1, so it means the same player as index 4 above.
    report.turns[0].activeSkillTriggered[1].push_back({5, stunning});
    return report;
}

// The match simulation knows the skill, too.
struct SkillRules {
    // Has to be made before the court is built and live as long as the test. The data are loaded
    // only after the source is set, since they are read from it.
    SkillRules()
    {
        TableSet rules = plainTables();
        table(rules, "skill.txt")
            .set(stunning,
                json::parse(R"({"ATT": 2, "CD": 3, "target": 3, "last": 2,
            "dunk": [-0.1, -0.2]})")
                    .value.value());
        match_report::setTableSource([all = bound(rules)] { return all; });
        match_report::loadAllData();
    }
    ~SkillRules() { match_report::setTableSource({}); }
};

}

TEST(Skills, AreCastStunAndCoolDown)
{
    const SkillRules rules;
    Staged staged(reportWithCast(), tablesWithSkills());
    court::Match& match = staged.match;
    court::Player& caster = match.team(1).at(4);
    // The show begins in the step of the cast; until it ends, the match stands still.
    staged.runUntil([&] { return match.skillShowTime > 0; });
    EXPECT_TRUE(caster.hasSkillInUsing());
    EXPECT_EQ(match.turn_cnt, 1);
    const Vec2 ball = match.ball.pos;
    // Shorter than the show, which takes about 1.32 seconds, so the ball may not have moved yet.
    match.update(1.2);
    EXPECT_EQ(match.ball.pos, ball) << "the show stops the match";
    EXPECT_TRUE(match.isDark());
    // The stun comes with the end of the cast, so it can't be checked while the show is running.
    staged.runUntil([&] { return !caster.hasSkillInUsing(); });
    for (const court::Player* foe : match.team(0).team_players)
        EXPECT_EQ(foe->getStatus(), Status::stun);
    EXPECT_FALSE(match.team(0).at(4).effects.debuffs.empty()) << "what the cast does to his opponent";
    // The cooldown begins at 3 and loses one with each turn: 2 after the first, 0 after two more.
    EXPECT_EQ(caster.skill->mCD, 3);
    staged.runTurns(1);
    EXPECT_EQ(caster.skill->mCD, 2);
    staged.runTurns(2);
    EXPECT_EQ(caster.skill->mCD, 0);
}

TEST(Skills, WhoIsStunnedStillCatchesThePassThatComesToHim)
{
    Staged staged;
    court::Match& match = staged.match;
    for (int turn = 1; turn <= 6; ++turn) {
        // Waits for a pass in exactly this turn. The last line of the loop then goes on to the
        // next turn, so that each of the six is tried once.
        staged.runUntil([&] { return match.turn_cnt == turn && match.ball.receiver; });
        court::Player& receiver = *match.ball.receiver;
        receiver.stun(2);
        staged.runUntil([&] { return match.ball.owner != nullptr; });
        EXPECT_EQ(match.ball.owner, &receiver) << turn;
        // Catching the ball must not end the stun early.
        EXPECT_EQ(receiver.getStatus(), Status::stun);
        staged.runUntil([&] { return match.turn_cnt > turn; });
    }
}

TEST(Skills, TheShowLastsAsLongAtEverySpeed)
{
    const SkillRules rules;
    for (int speed = 1; speed <= 3; ++speed) {
        Staged staged(reportWithCast(), tablesWithSkills());
        staged.match.setSpeed(speed);
        staged.runUntil([&] { return staged.match.skillShowTime > 0; });
        double seconds = 0;
        // Adds up the time in small updates while the match is paused. If the speed shortened the
        // show, it would take only 0.44 seconds at speed 3.
        for (; staged.match.isGamePaused(); seconds += 0.01)
            staged.match.update(0.01);
        EXPECT_NEAR(seconds, 1.32, 0.04) << speed;
    }
}

// It ends the set play, and the ball isn't yet with the one who is to lose it. One of his own brings a dunk.
TEST(Skills, AShotSkillDoesntKeepTheReportsStealAway)
{
    const SkillRules rules;
    for (const bool isHisOwn : {false, true}) {
        simulation::MatchReport report = serverReport();
        simulation::ReportPlayer& caster = report.reportPlayers[0][4];
        caster.skillId = stunning;
        // Turn 3, which the first team attacks as it did turn 1, so its point guard is both the
        // caster and the one who is to lose the ball.
        report.turns[2]
            = turnOf({.pos = 5, .score = 0, .failId = simulation::FailId::steal, .failRelPos = 2}, 3);
        report.turns[2].activeSkillTriggered[0].push_back({5, stunning});
        court::Tables tables = tablesWithSkills();
        // The two runs differ in whether the caster needs the ball and whether the skill is bound
        // to him by his player id.
        tables.activeSkills = Value{{std::to_string(stunning),
            Value{{"CD", 3}, {"ATT", 1}, {"ball_owner", isHisOwn ? 1 : 0}, {"is_shoot", 1},
                {"skill_shoot_type", 2}, {"binding", isHisOwn ? caster.playerId : 0}}}};
        Staged staged(report, tables);
        staged.runUntil([&] { return staged.match.team(0).at(4).hasSkillInUsing(); });
        staged.runTurns(1);
        // Index 2 is turn 3. The name counts teams from 1, so this is the second team's power
        // forward, whom the report names as position 2.
        EXPECT_EQ(nameOf(staged.chronicle.turns().at(2).seen), "steal 2-PF") << isHisOwn;
    }
}

TEST(Skills, AShotOfHisOwnIsTheOneThatTheSkillPromises)
{
    struct Case {
        int shootType, points;
        Status shot;
    };
    const SkillRules rules;
    for (const Case& promised :
        {Case{1, 2, Status::layup}, {2, simulation::dunkScore, Status::dunk}, {3, 3, Status::jumpShoot}}) {
        simulation::MatchReport report = serverReport();
        simulation::ReportPlayer& caster = report.reportPlayers[0][4];
        caster.skillId = stunning;
        report.turns[2] = turnOf({.pos = 5, .expScore = promised.points, .score = promised.points}, 3);
        report.turns[2].activeSkillTriggered[0].push_back({5, stunning});
        court::Tables tables = tablesWithSkills();
        // pos_restrict takes the points without a sign, as a dunk's score is negative.
        tables.activeSkills = Value{{std::to_string(stunning),
            Value{{"CD", 3}, {"ATT", 1}, {"ball_owner", 1}, {"is_shoot", 1}, {"binding", caster.playerId},
                {"skill_shoot_type", promised.shootType}, {"pos_restrict", std::abs(promised.points)}}}};
        Staged staged(report, tables);
        const court::Player& shooter = staged.match.team(0).at(4);
        // Relies on the order of Status: the skill states have to stay together between these two
        // values.
        const auto inSkill = [&] {
            return shooter.getStatus() >= Status::skillBackShoot
                && shooter.getStatus() <= Status::skillWithoutBall;
        };
        // Waits first for the skill and then for its end, since before it the second condition
        // would be true at once. The state right after it is the shot.
        staged.runUntil(inSkill);
        staged.runUntil([&] { return !inSkill(); });
        EXPECT_EQ(shooter.getStatus(), promised.shot);
        staged.runTurns(1);
        EXPECT_EQ(nameOf(staged.chronicle.turns().at(2).seen), "goal 1-PG");
    }
}

TEST(Skills, TheTutorialMayTakeACastOver)
{
    struct Teaching : court::View {
        // Counts the question and answers yes each time, so this view takes over whatever cast it
        // is asked about.
        bool teachesSkill(const court::Player&) override { return ++asked > 0; }
        int asked = 0;
    } view;
    const SkillRules rules;
    Staged staged(reportWithCast(), tablesWithSkills());
    staged.match.setView(&view);
    staged.runUntil([&] { return staged.match.isGamePaused(); });
    court::Player& caster = staged.match.team(1).at(4);
    // The cast is already with the tutorial, so the view must not be asked again, and the show may
    // not begin either.
    caster.tryReleaseActiveSkill(); // as when he also tries to score in that step
    EXPECT_EQ(view.asked, 1);
    EXPECT_EQ(staged.match.playerSkill, &*caster.skill);
    EXPECT_EQ(staged.match.skillShowTime, 0);
    // The tutorial holds the match by this count; at 0 it goes on.
    staged.match.demo_tutorial_count = 0;
    EXPECT_FALSE(staged.match.isGamePaused());
}

TEST(Skills, ATutorialWithNothingToSayLetsTheMatchGoOn)
{
    struct Casting : court::View {
        bool teachesSkill(const court::Player&) override
        {
            // Ends the tutorial and casts while the match is still waiting for the answer. The
            // true that follows must not stop the match again.
            match->demo_tutorial_count = 0;
            match->playerSkill->useSkill();
            return true;
        }
        court::Match* match = nullptr;
    } view;
    const SkillRules rules;
    Staged staged(reportWithCast(), tablesWithSkills());
    // Set before the view is, because teachesSkill() uses the pointer without asking.
    view.match = &staged.match;
    staged.match.setView(&view);
    staged.runUntil([&] { return staged.match.skillShowTime > 0; });
    // Longer than the show, so only a pause left over from the tutorial could still hold the
    // match.
    staged.match.update(1.5);
    EXPECT_FALSE(staged.match.isGamePaused());
}

TEST(Skills, TalentsAreShownWhenTheirMomentComes)
{
    struct Shown : court::View {
        void showPassiveSkill(const court::Player& player, int effect) override
        {
            // The position, counted from 1, and the effect: "1:1" is effect 1 for the first
            // position.
            shown.push_back(std::to_string(player.position_id + 1) + ":" + std::to_string(effect));
        }
        std::vector<std::string> shown;
    } view;
    simulation::MatchReport report = serverReport();
    const int scored = int(simulation::Event::scored);
    // Four triggers go in, and a single picture may come out.
    for (const simulation::PassiveTrigger trigger : {simulation::PassiveTrigger{scored, 2, 1, 1002},
             {scored, 1, 1, 1001}, {scored, 1, 1, 1002}, {11, 1, 9, 1002}})
        report.turns[0].skillTriggered.push_back(trigger);
    Staged staged(report, tablesWithSkills());
    staged.match.setView(&view);
    staged.runTurns(2);
    EXPECT_THAT(view.shown, ElementsAre("1:1")) << "the first of his, and effect 5 has no picture";
}

TEST(Skills, TheStrategistHelpsOnceInAWhile)
{
    struct Silent : court::View {
        // Keeps the call instead of making it, so that the test decides when the show is over.
        void showJunshiSkill(int, const Ended& ended) override { ends = ended; }
        Ended ends;
    } view;
    TableSet rules = fixtureTables();
    table(rules, "military.txt").set(strategy, json::parse(R"({"cooldown": 3, "atk": [0.1]})").value.value());
    match_report::setTableSource([all = bound(rules)] { return all; });
    simulation::Simulation& simulation = match_report::beginMatch(fixtureInput(), 1);
    simulation.step(true);
    // The strategist has to be in the report before the court is built, since the match has its
    // skill right from the start.
    simulation.report().junshiSkills[0] = Value::list({strategy, 1});
    court::Match match({.report = simulation.report(), .tables = tablesWithSkills(), .view = &view});
    ASSERT_TRUE(match.junshiSkill);
    EXPECT_TRUE(match.junshiSkill->isPrepared());
    match.junshiSkill->useSkill();
    EXPECT_TRUE(match.isGamePaused());
    EXPECT_EQ(match.junshiSkill->processingBar(), 100);
    // Using the skill also reaches the simulation, which keeps a cooldown of its own.
    EXPECT_EQ(simulation.state().strategist(1).cooldown, 3);
    view.ends();
    EXPECT_FALSE(match.isGamePaused());
    match.junshiSkill->useSkill();
    // This time the view doesn't say that it is done, and the match has to go on by itself.
    match.update(3.3);
    EXPECT_FALSE(match.isGamePaused()) << "it never lasts longer";
    // One call for each turn of the cooldown of 3, after which the skill is ready again.
    for (int turn = 0; turn < 3; ++turn)
        match.junshiSkill->update_turn();
    EXPECT_TRUE(match.junshiSkill->isPrepared());
    match_report::setTableSource({});
}
