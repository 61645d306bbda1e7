/*
 * Plays matches on the court without a screen and checks them against the report behind them. The
 * report is either a fixed one, edited before a Staged court is built on it, or one that a running
 * simulation writes while Played goes on. Tests advance the match to a certain moment by a
 * predicate, by turns or by single steps, often disturb a player or the ball there, and look at
 * what follows. A chronicle keeps for each turn what was seen beside what was told. Turns and
 * positions count from 1 in the report's numbers, but from 0 as indexes, so turns[0] is turn 1 and
 * at(4) is position 5.
 */
#include <cmath>

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "core/random.h"
#include "match/court/pitch.h"
#include "match/simulation/match_report.h"
#include "match/simulation/support_match.h"
#include "support_court.h"

using court::MatchStatus;
using simulation::FailId;
using simulation::TurnRecord;
using testing::AnyOf;
using testing::ElementsAre;

namespace {

// A match that the client decides as it goes on.
struct Played {
    // Takes two seeds that must stay apart: `seed` goes to the simulation, and `look` seeds chance
    // only after the simulation's first step. OtherLooksChangeNoScore varies `look` alone and
    // relies on this.
    Played(double seed, int speed, unsigned look)
    {
        const TableSet tables = fixtureTables();
        // The table source is shared by the whole program and is still used after this
        // constructor, so the lambda keeps its own `rules`. The destructor sets an empty source
        // again, else the next test would run on these tables.
        match_report::setTableSource([rules = bound(tables)] { return rules; });
        simulation::Simulation& simulation = match_report::beginMatch(fixtureInput(), seed);
        simulation.step(true);
        chance::seed(look);
        court::Tables known = courtTables();
        known.activeSkills = tables[2];
        known.passiveSkills = tables[1];
        known.strategistSkills = tables[4];
        match = std::make_unique<court::Match>(
            court::Setup{.report = simulation.report(), .tables = known, .speed = speed, .view = &chronicle});
        // Watching begins before start(), so that the chronicle misses nothing of the first turn.
        chronicle.watch(*match);
        match->start();
    }
    ~Played() { match_report::setTableSource({}); }

    // Updates in steps of 0.1 seconds and gives up after an hour of match time, so a stuck turn
    // fails instead of blocking the run. ASSERT_LT only leaves this method; the calling test goes
    // on with its own checks.
    void runToEnd()
    {
        for (double seconds = 0; !match->isFinished(); seconds += 0.1) {
            ASSERT_LT(seconds, 3600) << "turn " << match->turn_cnt << " hangs";
            match->update(0.1);
        }
    }
    // The score as the court's teams have it, to be compared with the one in the report.
    std::array<int, 2> board() const { return {match->team(0).team_score, match->team(1).team_score}; }

    // Must stay declared before `match`: members are destroyed in reverse order, and the match was
    // given a pointer to this chronicle.
    Chronicle chronicle;
    std::unique_ptr<court::Match> match;
};

// Notes which quarters are announced.
struct Waiting : court::View {
    void showQuarter(int quarter, const Ended& ended) override
    {
        shown.push_back(quarter);
        // Kept, not called: the match stays between the two quarters until the test itself calls
        // ends().
        ends = ended;
    }
    std::vector<int> shown;
    Ended ends;
};

// Counts the substitutions that are shown, whoever takes part in them.
struct Exchanges : court::View {
    void showSubstitute(int, const court::Player&, const court::Player&, int) override { ++shown; }
    int shown = 0;
};

}

// Every ending that a turn can have, for both teams.
TEST(Match, ShowsWhatTheReportTells)
{
    simulation::MatchReport report = serverReport();
    // Seven kinds, an odd number, played twice: the first falls on turns 1 and 8, the second on 2
    // and 9. So each comes once in an odd and once in an even turn, which gives it to both teams.
    // An even number of kinds would tie each one to a single team. A score of -2 is a dunk and
    // counts two points.
    const std::vector<Told> kinds{
        {.pos = 3, .runoff = 203, .expScore = 3, .score = 3},
        {.pos = 4, .runoff = 304, .expScore = -2, .score = -2},
        {.pos = 2, .runoff = 102, .score = 0, .failId = FailId::steal, .failRelPos = 5},
        {.pos = 5, .runoff = 510, .score = 0, .failId = FailId::block, .failRelPos = 5},
        {.pos = 1,
            .runoff = 601,
            .expScore = -2,
            .score = 0,
            .failId = FailId::defensiveRebound,
            .failRelPos = 4},
        {.pos = 1, .runoff = 401, .expScore = 3, .failId = FailId::offensiveRebound, .failRelPos = 2},
        {.pos = 5,
            .runoff = 210,
            .score = 0,
            .failId = FailId::offensiveRebound,
            .failRelPos = 1,
            .failRelPos2 = 3},
    };
    for (std::size_t turn = 0; turn < 2 * kinds.size(); ++turn)
        report.turns[turn] = turnOf(kinds[turn % kinds.size()], int(turn) + 1);
    Staged staged(report);
    // One turn more than the fourteen prepared ones, so that the fourteenth is played to its end,
    // too.
    staged.runTurns(int(2 * kinds.size()) + 1);
    for (const StagedTurn& turn : staged.chronicle.turns()) {
        EXPECT_EQ(nameOf(turn.seen), nameOf(turn.told)) << "turn " << turn.number;
        EXPECT_FALSE(turn.corrected) << "turn " << turn.number;
    }
}

TEST(Match, GoesAsTheSimulationDecides)
{
    // The speed is seed % 3 + 1, so the seeds 1 to 6 run at 2, 3, 1, 2, 3, 1: each speed comes
    // twice.
    for (int seed = 1; seed <= 6; ++seed) {
        Played played(seed, seed % 3 + 1, 7u * static_cast<unsigned>(seed));
        played.runToEnd();
        EXPECT_EQ(played.board(), played.match->report().scores) << seed;
        // Four quarters of 30 turns; a quarter's 720 seconds hold 30 turns of 24.
        EXPECT_EQ(played.chronicle.turns().size(), 120u);
        // Apart from notANumber these are upper bounds, not zeros: a few such moments are accepted
        // in a whole match. A change to how players move can come close to a bound long before the
        // test fails.
        const Chronicle::Faults& faults = played.chronicle.faults();
        EXPECT_FALSE(faults.notANumber);
        EXPECT_LT(faults.longestOverlap, 2) << "players stand in each other";
        EXPECT_LT(faults.twitches, 600) << "players look to and fro";
        EXPECT_LT(faults.flinches, 200) << "runners stop for a moment";
        EXPECT_LT(faults.backwards, 100) << "players run backwards";
        for (const StagedTurn& turn : played.chronicle.turns()) {
            EXPECT_FALSE(turn.corrected) << seed << ": turn " << turn.number;
            EXPECT_LT(turn.seconds, 40) << seed << ": turn " << turn.number;
            EXPECT_EQ(nameOf(turn.seen), nameOf(turn.told)) << seed << ": turn " << turn.number;
        }
    }
}

TEST(Match, ADunkIsSlammedThroughTheRing)
{
    simulation::MatchReport report = serverReport();
    report.turns[0] = turnOf({.pos = 4, .runoff = 304, .expScore = -2, .score = -2}, 1);
    Staged staged(report);
    court::Match& match = staged.match;
    const court::Ball& ball = match.ball;
    // The moment when the hand has let go: the ball is still marked as a dunk but has no owner.
    // Hence the next line asks lastOwner for the goal.
    staged.runUntil([&] { return ball.dunk && !ball.owner; });
    EXPECT_EQ(ball.pos, ball.lastOwner->foeGoal());
    // The points and the shaking have to come with the very next step, not when the ball reaches
    // the floor.
    match.matchStep();
    EXPECT_EQ(match.team(0).team_score + match.team(1).team_score, 2);
    EXPECT_TRUE(match.isShaking());
    // Compares each height with the one a step before, beginning at the ring. The ball has to lose
    // more than 3 in each step: from 100 it must be below 97 next. The loop ends once it is at 50
    // or lower.
    for (double last = cPitch::BASKET_HEIGHT; last > 50; last = ball.height) {
        match.matchStep();
        ASSERT_LT(ball.height, last - 3) << "it hangs in the net";
    }
}

TEST(Match, AThiefKeepsUpWithWhoRunsAway)
{
    simulation::MatchReport report = serverReport();
    report.turns[0]
        = turnOf({.pos = 2, .runoff = 102, .score = 0, .failId = FailId::steal, .failRelPos = 5}, 1);
    Staged staged(report);
    court::Match& match = staged.match;
    // Gives the direct opponent of whoever has the ball, if he is stealing, else null. It is asked
    // anew in each step, since the owner may change in between.
    const auto stealing = [&]() -> court::Player* {
        return match.ball.owner && match.ball.owner->foePlayer().getStatus() == court::Status::steal
            ? &match.ball.owner->foePlayer()
            : nullptr;
    };
    staged.runUntil([&] { return stealing() != nullptr; });
    const court::Player& thief = *stealing();
    court::Player& runner = thief.foePlayer();
    Vec2 ball;
    // This predicate also acts: while the runner has the ball, it notes where the ball is and
    // drives him away from the thief at 400. When the ball changes hands it returns before noting,
    // so `ball` keeps the last place where the runner had it.
    staged.runUntil([&] {
        if (match.ball.owner != &runner)
            return true;
        ball = match.ball.pos;
        runner.velocity = vec::direction(thief.pos, runner.pos) * 400;
        return false;
    });
    EXPECT_EQ(match.ball.owner, &thief);
    // Measured from the runner's last ball to the thief, so a steal from far away fails even
    // though the ball then is in the thief's hands.
    EXPECT_LT(vec::distance(ball, thief.pos), 100);
}

// A skill of the user's may make somebody else the shooter than the one whom the report names.
TEST(Match, WhoBlocksAShotComesToTheShooter)
{
    simulation::MatchReport report = serverReport();
    report.turns[0]
        = turnOf({.pos = 5, .runoff = 510, .score = 0, .failId = FailId::block, .failRelPos = 5}, 1);
    Staged staged(report);
    court::Match& match = staged.match;
    const auto holder = [&] { return match.ball.owner; };
    // The report names position 5, which is position_id 4. The test waits until somebody else has
    // the ball in the other half and makes him the shooter.
    staged.runUntil([&] { return holder() && holder()->position_id != 4 && !holder()->inSelfYard(); });
    const court::Player& shooter = *holder();
    const court::Player& blocker = match.team(1 - shooter.team_id).at(4);
    // Ends the set play, so that the one who has the ball now shoots instead of passing on to the
    // reported shooter.
    match.team(shooter.team_id).finishRunoff();
    // Puts the blocker's own opponent at the side line again in each step. A blocker who merely
    // stayed with his man would be far from the shot, so being within 110 of the shooter shows
    // that he went to him.
    staged.runUntil([&] {
        blocker.foePlayer().SetPos({0, -cPitch::logic_p_half_height}); // far from the play
        return blocker.getStatus() == court::Status::jumpBlock;
    });
    EXPECT_EQ(holder(), &shooter);
    EXPECT_LT(vec::distance(shooter.pos, blocker.pos), 110);
}

// To the defenders, unless the attackers are still to get their points.
TEST(Match, ABallThatLeavesTheCourtGoesToAPointGuard)
{
    for (const int score : {2, 0}) {
        simulation::MatchReport report = serverReport();
        report.turns[0] = turnOf({.score = score,
                                     .failId = score == 0 ? FailId::defensiveRebound : FailId::none,
                                     .failRelPos = score == 0 ? 1 : -1},
            1);
        Staged staged(report);
        court::Match& match = staged.match;
        // Waits until somebody has the ball and the match clock has run for a while, so that the
        // throw-in is over.
        staged.runUntil([&] { return match.ball.owner && match.mMatchTimelapsed > 1; });
        const int attack = match.ball.owner->team_id;
        // Nobody has the ball now, and it lies 100 beyond the side line, which is at 400 from the
        // middle.
        match.ball.owner = nullptr;
        match.ball.SetPos({0, -500});
        staged.runUntil([&] { return match.ball.owner != nullptr; });
        // With a score of 2 still to come the attackers' point guard gets the ball and turn 1 goes
        // on. With 0 it goes to the defenders' one, and turn 2 has begun.
        EXPECT_EQ(match.ball.owner, &match.team(score > 0 ? attack : 1 - attack).at(4));
        EXPECT_EQ(match.turn_cnt, score > 0 ? 1 : 2);
    }
}

// Others would throw the ball out with their next shot.
TEST(Match, OnlyWhoThrowsInLeavesTheCourt)
{
    Staged staged;
    court::Match& match = staged.match;
    staged.runUntil([&] { return match.status() == MatchStatus::server; });
    court::Player& wing = match.team(0).at(2);
    // Starts exactly on the end line, so that a single step outwards would already take him off
    // the court.
    wing.SetPos({cPitch::logic_p_half_width, 100});
    for (int step = 0; step < 10; ++step) {
        // Set again before each step, because the step itself is expected to take the outward
        // speed away.
        wing.velocity = {wing.maxSpeed, 0};
        match.matchStep();
        EXPECT_FALSE(cPitch::outside(wing.pos));
        EXPECT_LE(wing.velocity.x, 0) << "he would run on against the line, where a defender holds him";
    }
    // The counterpart: the one who throws in has to get outside, so the limit mustn't hold for
    // him.
    staged.runUntil([&] { return cPitch::outside(match.whoThrowsIn()->pos); });
}

TEST(Match, WhoThrowsInStepsUpToTheBall)
{
    Staged staged;
    court::Match& match = staged.match;
    for (int turn = 0; turn < 10; ++turn) {
        staged.runUntil([&] { return match.status() == MatchStatus::server; });
        // The throw-in belongs to the team that didn't have the ball last. lastOwner is used since
        // nobody needs to hold the ball at this time.
        const court::Player& thrower = match.team(1 - match.ball.lastOwner->team_id).at(3);
        // Counting begins only when he is within 200 of the spot, so the long way across the court
        // doesn't count.
        staged.runUntil([&] { return vec::distance(thrower.pos, match.ball.serverPoint) < 200; });
        int steps = 0;
        // `++steps > 0` is true each time; it is there to count the steps within the condition.
        staged.runUntil([&] { return ++steps > 0 && match.status() == MatchStatus::normal; });
        EXPECT_LT(steps, 30) << "turn " << match.turn_cnt;
    }
}

TEST(Match, WhoIsThereFirstWaitsForTheBall)
{
    Staged staged;
    court::Match& match = staged.match;
    staged.runUntil([&] { return match.status() == MatchStatus::server; });
    court::Player& thrower = match.team(1 - match.ball.lastOwner->team_id).at(match.ball.serverPosition);
    // Puts him on the spot at once, so that he is there before the ball.
    thrower.SetPos(match.ball.serverPoint);
    Vec2 ball;
    // Notes the ball's place as long as it isn't his. In the step in which he takes it, `ball` is
    // left as it was, and so tells how far away it was just before.
    staged.runUntil([&] {
        const bool isTaken = match.ball.lastOwner == &thrower;
        ball = isTaken ? ball : match.ball.pos;
        return isTaken;
    });
    EXPECT_LT(vec::distance(ball, thrower.pos), 80);
}

TEST(Match, NobodyIsHeldAtTheEndLine)
{
    simulation::MatchReport report = serverReport();
    report.turns[0] = turnOf({.pos = 3, .expScore = 3, .score = 3}, 1);
    Staged staged(report);
    court::Match& match = staged.match;
    const auto shooter = [&] { return match.ball.owner && match.ball.owner->position_id == 2; };
    // Position 3 has the ball and the set play is over: from here on he looks for his shot.
    staged.runUntil([&] { return shooter() && match.team(match.ball.owner->team_id).isRunoffFinished(); });
    court::Player& held = *match.ball.owner;
    // The end line on the side of the goal that he attacks: copysign gives half the width the sign
    // of that goal's x.
    const double line = std::copysign(cPitch::logic_p_half_width, held.foeGoal().x);
    // He runs outwards along 400 while standing on the line, and his defender blocks the way 50
    // further along it. If neither gave way, the turn would drag on beyond the 30 seconds allowed
    // below.
    held.SetPos({line, 100});
    held.velocity = {std::copysign(400, line), 15};
    held.foePlayer().SetPos({line, 150}); // on his way to the corner
    staged.runTurns(1);
    EXPECT_LT(staged.chronicle.turns().at(0).seconds, 30);
}

TEST(Match, OtherLooksChangeNoScore)
{
    // Gives the score after each turn, not just the final one, so that a basket which moves to
    // another turn is found as well.
    const auto scores = [](unsigned look) {
        Played played(3, 2, look);
        played.runToEnd();
        std::vector<std::array<int, 2>> byTurn;
        for (const StagedTurn& turn : played.chronicle.turns())
            byTurn.push_back(turn.scores);
        return byTurn;
    };
    EXPECT_EQ(scores(1), scores(2));
}

TEST(Match, StandsWhilePaused)
{
    Staged staged;
    staged.runTurns(2);
    const Vec2 ball = staged.match.ball.pos;
    bool called = false;
    // Due at once, so only the pause can keep it from being called. The ten seconds below are far
    // more than it would need.
    staged.match.addEvent(0, [&] { called = true; });
    staged.match.pauseGame();
    staged.match.update(10);
    EXPECT_EQ(staged.match.ball.pos, ball);
    EXPECT_FALSE(called);
    staged.match.resumeGame();
    staged.match.update(0.1);
    EXPECT_TRUE(called);
}

TEST(Match, CallsComeOneAStepInTheOrderOfTheirTime)
{
    Staged staged;
    std::string order;
    // Added as b, d, c, but called as b, c, d: d is due later, and b and c, due at the same time,
    // keep the order in which they were added. Each lambda copies its letter, since the loop
    // variable is gone when the call comes.
    for (const auto& [delay, letter] : {std::pair(0.0, 'b'), std::pair(0.02, 'd'), std::pair(0.0, 'c')})
        staged.match.addEvent(delay, [&, letter = letter] { order += letter; });
    staged.match.matchStep();
    // b and c are both due by now, yet a step makes only one call.
    EXPECT_EQ(order, "b");
    staged.match.matchStep();
    staged.match.matchStep();
    EXPECT_EQ(order, "bcd");
}

TEST(Match, TheClockJumpsToEachTurnAtTheThrowIn)
{
    Staged staged;
    EXPECT_EQ(staged.match.shownTime().match, 720);
    // In turn 15 fourteen turns of 24 seconds are gone, whatever time they really took: 720 - 336
    // = 384 are left, or 383 if a second ends just then.
    staged.runTurns(15);
    staged.runUntil([&] { return staged.match.status() == MatchStatus::normal; });
    const auto [left, shot] = staged.match.shownTime();
    EXPECT_THAT(left, AnyOf(720 - 14 * 24, 720 - 14 * 24 - 1)) << "a second may end with the throw-in";
    // Waits for the shot clock to tick; the match clock must have lost the same second.
    staged.runUntil([&] { return staged.match.shownTime().shot != shot; });
    EXPECT_EQ(staged.match.shownTime().match, left - 1);
}

TEST(Match, SkipsToTheNextQuarter)
{
    Waiting view;
    simulation::MatchReport report = serverReport();
    // Turn 6 ends with a block, so the skip below comes while a shot and its answer are under way.
    report.turns[5]
        = turnOf({.pos = 5, .runoff = 510, .score = 0, .failId = FailId::block, .failRelPos = 5}, 6);
    Staged staged(report);
    staged.runTurns(6);
    staged.runUntil([&] { return staged.match.ball.shooting; }); // and somebody is about to block it
    staged.match.setView(&view);
    staged.match.skip2QuarterEnd();
    // Quarters have 30 turns, so the second one begins with turn 31. The turns that were skipped
    // still count for the score.
    EXPECT_EQ(staged.match.turn_cnt, 31);
    EXPECT_THAT(view.shown, ElementsAre(2));
    EXPECT_EQ(staged.match.team(0).team_score, 30);
    staged.match.skip2QuarterEnd(); // has no effect between two quarters
    staged.match.update(5);
    EXPECT_EQ(staged.match.status(), MatchStatus::quarter_finish) << "while the quarter's name is shown";
    EXPECT_EQ(staged.match.turn_cnt, 31);
    // Only this call starts the quarter. The five seconds of update() before it must not.
    view.ends();
    EXPECT_EQ(staged.match.status(), MatchStatus::server);
    EXPECT_EQ(staged.match.match_quarter, 2);
    EXPECT_EQ(staged.match.ball.serverPoint, cPitch::getBallServePosition(1)) << "team 2 begins this one";
}

// Whatever is going on when the user skips the rest of a quarter, the next one begins with its throw-in.
TEST(Match, NothingOfAQuarterReachesIntoTheNext)
{
    // Each case has a turn that leads to the wanted moment and a test that recognizes it. The
    // lambdas capture nothing, so they fit into plain function pointers.
    const struct {
        std::string_view when;
        Told turn;
        bool (*isNow)(const court::Match& match);
    } cases[]{
        {"a pass", {}, [](const court::Match& match) { return match.ball.receiver != nullptr; }},
        {"a rebound",
            {.pos = 3, .expScore = 3, .score = 0, .failId = FailId::defensiveRebound, .failRelPos = 1},
            [](const court::Match& match) { return match.ball.rebounced && match.ball.climb < 0; }},
        {"a block", {.pos = 5, .runoff = 510, .score = 0, .failId = FailId::block, .failRelPos = 5},
            [](const court::Match& match) { return match.ball.shooting; }},
        {"a dunk", {.pos = 4, .runoff = 304, .expScore = -2, .score = -2},
            [](const court::Match& match) { return match.ball.owner && match.ball.owner->height > 50; }},
    };
    for (const auto& [when, told, isNow] : cases)
        for (const double shown : {0.0, 0.5, 2.0}) { // seconds, while the match goes on behind the name
            SCOPED_TRACE(when);
            simulation::MatchReport report = serverReport();
            report.turns[0] = turnOf(told, 1);
            Staged staged(report);
            court::Match& match = staged.match;
            staged.runUntil([&] { return match.turn_cnt == 1 && isNow(match); });
            Waiting view;
            match.setView(&view);
            match.skip2QuarterEnd();
            match.update(shown);
            // The chronicle has to be back before ends() starts the quarter, or it would miss turn
            // 31, which is checked below.
            match.setView(&staged.chronicle);
            view.ends();
            // Before the throw-in nobody may have the ball, whoever had it when the quarter was
            // cut off.
            EXPECT_EQ(match.ball.owner, nullptr);
            // Nobody may be left in the air from a jump, and any two must be more than 40 apart. A
            // player is left out only against himself.
            for (const court::Actor* const one : match.obstacles()) {
                EXPECT_EQ(one->height, 0);
                for (const court::Actor* const other : match.obstacles())
                    EXPECT_TRUE(one == other || vec::distance(one->pos, other->pos) > 40);
            }
            staged.runTurns(1);
            const StagedTurn& first = staged.chronicle.turns().back();
            EXPECT_EQ(first.number, 31);
            EXPECT_EQ(nameOf(first.seen), nameOf(first.told));
        }
}

TEST(Match, TheLastBasketIsSeenUnlessItIsSkipped)
{
    simulation::MatchReport report = serverReport();
    // The indexes 118 and 119 are turns 119 and 120. Assigning to the optional gives it back, so
    // it can be filled in the same expression; [0] is the first team.
    for (const std::size_t turn : {118, 119}) // one comes on for the last turn, the other too late
        (*(report.turns[turn].subs = simulation::Substitutions{}))[0].push_back({1, 6});
    for (const bool skips : {false, true}) {
        Exchanges view;
        Staged staged(report);
        // Three skips lead from the first quarter into the fourth.
        for (int quarter = 1; quarter < 4; ++quarter)
            staged.match.skip2QuarterEnd();
        staged.match.setView(&view);
        if (skips)
            staged.match.skip2QuarterEnd();
        else
            staged.runTurns(30);
        // The same in both runs: the exchange before turn 120 is shown even if the quarter is
        // skipped, and the one after it isn't.
        EXPECT_EQ(view.shown, 1);
        // Measures how long the match goes on after its last turn: about a second if it was
        // played, about 0.1 if it was skipped. The lowest ball height shows whether the basket was
        // seen to its end, which matters only in the first case.
        double seconds = 0, lowest = cPitch::BASKET_HEIGHT;
        for (; !staged.match.isFinished() && seconds < 5; seconds += 0.05) {
            staged.match.update(0.05);
            lowest = std::min(lowest, staged.match.ball.height);
        }
        EXPECT_NEAR(seconds, skips ? 0.1 : 1, 0.06);
        EXPECT_TRUE(skips || lowest < 20) << "the ball hangs in the net";
    }
}

// The user may open a screen in the second before it.
TEST(Match, NoQuarterIsAnnouncedDuringAPause)
{
    Staged staged;
    Waiting view;
    staged.runTurns(30);
    staged.runUntil([&] { return staged.match.status() == MatchStatus::quarter_finish; });
    staged.match.setView(&view);
    staged.match.pauseGame();
    // Much longer than the second that passes before the name is shown, so a delay that ran on
    // during the pause would show up here.
    staged.match.update(5);
    EXPECT_THAT(view.shown, ElementsAre());
    staged.match.resumeGame();
    // Just over that second: the whole delay may still be ahead when the match goes on.
    staged.match.update(1.1);
    EXPECT_THAT(view.shown, ElementsAre(2));
}

TEST(Match, SeatsThoseWhomTheServerExchanges)
{
    simulation::MatchReport report = serverReport();
    report.turns[0].subs = simulation::Substitutions{};
    // Traced from 1, 2, 3, 4, 5: {1, 6} puts 6 in the place of 1, {2, 3} lets two on the court
    // change places, and 12 and 0 aren't in the team. That leaves 6, 3, 2, 4, 5.
    for (const simulation::Substitution pair : {simulation::Substitution{1, 6}, {2, 3}, {4, 12}, {0, 1}})
        (*report.turns[0].subs)[1].push_back(pair);
    Staged staged(report);
    staged.runTurns(2);
    court::Team& team = staged.match.team(1);
    std::vector<int> players;
    // Player ids of this team are 100100 plus the number that the pairs use.
    for (const court::Player* player : team.team_players)
        players.push_back(player->player_id - 100100);
    EXPECT_THAT(players, ElementsAre(6, 3, 2, 4, 5)) << "pairs that name nobody are left out";
    EXPECT_EQ(team.at(0).pos, (Vec2{-50, -416})) << "he comes in over the side line";
    EXPECT_LT(team.team_subs_players[0]->pos.y, -1000);
}

// Else it would fall to anybody, and the next turn might never be played.
TEST(Match, WhoComesOnForTheOneWithTheBallHasIt)
{
    using Pairs = std::vector<simulation::Substitution>;
    // In both lists 8 ends up in the third place, where the ball was won. The second goes by way
    // of a team mate: 1 2 3 4 5 becomes 1 2 5 4 3, then 1 2 8 4 3. The ball has to follow the
    // place through both pairs.
    const Pairs plain{{3, 8}}, afterATeamMateHasMovedThere{{3, 5}, {5, 8}};
    for (const FailId won : {FailId::steal, FailId::block, FailId::defensiveRebound})
        for (const Pairs& pairs : {plain, afterATeamMateHasMovedThere}) {
            simulation::MatchReport report = serverReport();
            report.turns[0] = turnOf({.pos = 3, .score = 0, .failId = won, .failRelPos = 3}, 1);
            report.turns[0].subs.emplace();
            for (const simulation::Substitution& pair : pairs)
                (*report.turns[0].subs)[1].push_back(pair);
            Staged staged(report);
            staged.runTurns(2);
            // An assertion, because the next line reads the owner.
            ASSERT_TRUE(staged.match.ball.owner);
            EXPECT_EQ(staged.match.ball.owner->player_id, 100108);
            EXPECT_EQ(staged.chronicle.faults().jumps, 0);
            // Plays the second turn out, since it is the one that might get stuck or end
            // differently with the wrong owner.
            staged.runTurns(1);
            EXPECT_EQ(
                nameOf(staged.chronicle.turns().at(1).seen), nameOf(staged.chronicle.turns().at(1).told));
        }
}

TEST(Match, WithoutTurnsThereIsNone)
{
    simulation::MatchReport report = serverReport();
    report.turns.clear();
    // A report without turns is refused when the court is built, not when the first turn is due.
    EXPECT_THROW(Staged{report}, std::runtime_error);
    report = serverReport();
    report.reportPlayers[1].resize(3); // empty places do nothing, and nobody waits for them
    report.attackTeamIndex = 0;
    Staged staged(report);
    // Nothing to compare: it is enough that the turn comes although the second team has only three
    // players.
    staged.runTurns(1);
}

TEST(Match, TakesTheUsersSubstitutionsAfterABasket)
{
    Played played(1, 1, 1);
    court::Match& match = *played.match;
    court::Team& team = match.team(0);
    // Updates until the turn number changes. `now` is read once at the beginning, so each call
    // goes on by one turn.
    const auto turn = [&] {
        for (const int now = match.turn_cnt; match.turn_cnt == now;)
            match.update(0.05);
    };
    turn();
    // A reference to the team's own list, so the swaps below are the user's wishes: one from the
    // bench for the first player, and a change of places between the second and the third.
    std::vector<court::Player*>& wanted = team.team_sub_seque;
    court::Player* const comes = wanted[5];
    std::swap(wanted[0], wanted[5]);
    std::swap(wanted[1], wanted[2]);
    // The wishes wait for a basket, so it isn't known beforehand how many turns this takes.
    while (team.team_players[0] != comes)
        turn();
    // turn_cnt counts from 1, so minus 1 is the running turn and minus 2 the one that just ended:
    // in turn 5 this is turns[3], turn 4.
    const TurnRecord& record = match.report().turns[std::size_t(match.turn_cnt) - 2];
    EXPECT_NE(record.score, 0);
    ASSERT_EQ((*record.subs)[0].size(), 2u);
    // The change of places within the team is recorded before the player from the bench, though it
    // was asked for second.
    EXPECT_EQ((*record.subs)[0][0].in, 3);
    EXPECT_EQ((*record.subs)[0][1].in, 6);
    EXPECT_EQ(team.team_subs_cd, 8);
    EXPECT_EQ(team.team_players[1], wanted[1]);
}
