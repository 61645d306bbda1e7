// Matches of all modes, from the begin request to the rewards: what is played here has to come out the same
// on the server.
#include "core/codecs.h"
#include "core/json.h"
#include "foundation/device/game_config.h"
#include "match/simulation/match_report.h"
#include "match_screens/battle_end.h"
#include "match_screens/opening/prepare_match.h"
#include "match_screens/support_modes.h"
#include "protocol/actions/matches.h"

namespace {

using simulation::Simulation;

// Plays whole matches against the tests' server: one is begun, played at random and reported, and
// the server's result is compared with the one reached here.
class SubmissionTest : public ModesTest {
protected:
    SubmissionTest()
    {
        // play() runs the simulation itself, so a plain scene is enough where the battle would be
        // shown.
        SceneManager::registerScene(scene_mode::battle,
            [](const Value&, const Value&) { return std::make_shared<BasicScene>("court"); });
        // Client and server draw from separate sources. Both get a fixed seed, so that a failing
        // match comes up again in the next run.
        chance::seed(1);
        server.world()->chance.randomseed(1);
        refresh();
    }

    void TearDown() override
    {
        game_config::NO_VERIFY_PVE = true;
        TownTest::TearDown();
    }

    // Casts skills, swaps players and calls on his strategist, all at random, until he leaves the rest to the
    // computer.
    static const Simulation& play(const std::string& input, int leaves = chance::integer(1, 240))
    {
        // Steps with true leave room for the user's moves, which go into the newest turn. The
        // first step comes before the condition, which needs a turn to look at. From turn "leaves"
        // on, steps with false finish the match.
        Simulation& match = match_report::beginMatch(input);
        // What he does is over before he leaves: the computer wouldn't make his last swap.
        for (match.step(true); !match.isOver() && match.report().turns.back().turnCnt < leaves;
             match.step(true)) {
            for (int casts = chance::integer(0, 2); casts > 0; --casts) {
                callStrategist(match);
                cast(match);
            }
            callStrategist(match);
            if (match.state().team(1).players.size() == 10 && chance::integer(1, 10) == 1)
                substitute(match.report().turns.back());
        }
        while (match.step(false)) { }
        EXPECT_EQ(match.error(), "");
        return match;
    }

    // A starter without a skill has no row, and nothing happens. Whether the skill may be used at
    // this moment isn't asked here, so untimely attempts are part of what is played.
    static void cast(Simulation& match)
    {
        const int slot = chance::integer(1, 5);
        if (const auto* skill = match.state().team(1).at(slot).activeSkill.row)
            match_report::manuelReleaseActiveSkill(skill->att, 1, slot, match.report().turns.back());
    }

    // Teams count from 0 in the report and in useJunshiSkill but from 1 in the state, so 0 and 1
    // mean the same side here. The strategist's value is empty or a list of id and level.
    static void callStrategist(Simulation& match)
    {
        const Value strategist = match.report().junshiSkills[0];
        if (!strategist.empty() && match.state().strategist(1).cooldown == 0 && chance::integer(1, 10) == 1)
            match_report::useJunshiSkill(0, strategist.at(1).integer(), strategist.at(2).number());
    }

    // Swaps a starter with the man five places further on, such as slot 2 with place 7, so the
    // caller has to make sure that the team has ten. The first list in subs is the user's.
    static void substitute(simulation::TurnRecord& record)
    {
        if (!record.subs)
            record.subs.emplace();
        const int slot = chance::integer(1, 5);
        (*record.subs)[0].push_back({slot, slot + 5});
    }

    // The input has to be the submitted description and not the simulated text, as the two can
    // differ.
    static Value submission(const Simulation& match, const std::string& input)
    {
        const auto [own, other] = match.report().scores;
        return {{"attack_score", own}, {"defend_score", other},
            {"report", codecs::deflate(submittedReport(match.report(), input))}};
    }

    static bool end(const std::string& request, const Value& report)
    {
        return SceneManager::sendMessage(request, {{"battle_report", report}});
    }
};

}

TEST_F(SubmissionTest, TheServerAcceptsWhateverIsPlayed)
{
    // 120 rounds take each of the six modes twenty times.
    constexpr std::array modes{league, campaign, allStars, trial, ladder, vipTrial};
    for (std::size_t n = 0; n < 120; ++n) {
        refresh();
        learnOfPlayers();
        const Begun match = modes[n % modes.size()]();
        SCOPED_TRACE(json::write(match.entry));
        ASSERT_TRUE(match.accepted);
        game_config::NO_VERIFY_PVE = chance::integer(0, 1) == 1;
        const auto prepared = match_screens::prepareMatch(match.entry);
        const Simulation& played = play(prepared.simulated);
        end(match.end, submission(played, prepared.submitted));
        EXPECT_EQ(server.user("1")->records["match"]["scores"],
            Value::list({played.report().scores[0], played.report().scores[1]}));
    }
}

TEST_F(SubmissionTest, AMatchCountsOnceAndAsItWasPlayed)
{
    EXPECT_FALSE(end("pve.JRVBattleEndReq", {})) << "none has begun";
    ASSERT_TRUE(Actions::JRVBattleBeginReq(1, 11));
    const auto prepared = match_screens::prepareMatch({{"match", 1}, {"stage", 11}, {"club_id", 27}});
    const Simulation& played = play(prepared.simulated);
    // The gold expected at the end is that of a victory, so the test stops here if the match was
    // lost.
    ASSERT_GT(played.report().scores[0], played.report().scores[1]) << "the first stage of all";
    const Value report = submission(played, prepared.submitted);
    const double gold = server.user("1")->count(server::id::gold);

    // Builds a message that differs from the true one in a single respect. The report is unpacked,
    // changed and packed again, unless the change has already replaced the packed text. The copy
    // keeps the true message intact for the end of the test.
    const auto changed = [&](const auto& change) {
        const Value sent = *json::parse(*codecs::inflate(report["report"].text())).value,
                    forged = report.copy();
        change(sent, forged);
        if (forged["report"] == report["report"])
            forged.set("report", codecs::deflate(json::write(sent)));
        return forged;
    };
    const std::pair<const char*, Value> forgeries[]{
        {"the loser has won", changed([](const Value&, const Value& message) {
             message.set("attack_score", 1);
             message.set("defend_score", 2);
         })},
        {"turns are missing", changed([](const Value& sent, const Value&) { sent["turns"].removeAt(120); })},
        {"nobody has such a slot", changed([](const Value& sent, const Value&) {
             // Swaps slot 1 with place 11, although a team has at most ten.
             sent["turns"].at(5).set(
                 "subs", Value::list({Value::list({Value::list({1, 11})}), Value::list()}));
         })},
        {"damaged", changed([](const Value&, const Value& message) { message.set("report", "x"); })},
        {"too long", changed([](const Value&, const Value& message) {
             // Blanks pack well: the message stays short and grows to five million characters when
             // it is inflated.
             message.set("report", codecs::deflate(std::string(5'000'000, ' ')));
         })},
    };
    for (const auto& [what, forged] : forgeries)
        EXPECT_FALSE(end("pve.JRVBattleEndReq", forged)) << what;
    EXPECT_FALSE(end("pve.SanGuoBattleEndReq", report)) << "another mode's";
    EXPECT_EQ(server.user("1")->count(server::id::gold), gold);

    // The refusals haven't ended the match: the true report is still accepted and brings the
    // stage's GOLD.
    EXPECT_TRUE(end("pve.JRVBattleEndReq", report));
    const double reward = global_data::jrv_stage[11]["GOLD"].number();
    EXPECT_EQ(server.user("1")->count(server::id::gold), gold + reward);
    // A repeated report gets the same answer as the first, but the gold isn't paid again.
    EXPECT_TRUE(end("pve.JRVBattleEndReq", report)) << "the answer may have got lost";
    EXPECT_EQ(server.user("1")->count(server::id::gold), gold + reward);
}
