// Matches of all modes, from the begin request to the rewards: what is played here has to come out the same
// on the server.
#include "app/support.h"
#include "core/codecs.h"
#include "core/json.h"
#include "core/random.h"
#include "foundation/data/global_data.h"
#include "foundation/game_config.h"
#include "match/simulation/match_report.h"
#include "match/simulation/report_text.h"
#include "match_screens/prepare_match.h"
#include "protocol/actions.h"

namespace {

using simulation::Simulation;

int anyOf(std::initializer_list<int> numbers)
{
    return numbers.begin()[chance::integer(0, int(numbers.size()) - 1)];
}

int anyRow(const Value& table)
{
    return Value(table.keyAt(std::size_t(chance::integer(1, int(table.size()))))).integer();
}

class SubmissionTest : public TownTest {
protected:
    struct Begun {
        bool accepted;
        Value entry; // as the mode's screen opens the match
        std::string end;
    };

    SubmissionTest()
    {
        SceneManager::registerScene(scene_mode::battle,
            [](const Value&, const Value&) { return std::make_shared<BasicScene>("court"); });
        chance::seed(1);
        server.world()->chance.randomseed(1);
        refresh();
    }

    void TearDown() override
    {
        game_config::NO_VERIFY_PVE = true;
        TownTest::TearDown();
    }

    // A user who may play everything, as often as he likes.
    void refresh()
    {
        const auto user = server.user("1");
        user->info().set("level", 80);
        user->info().set("vip_level", 12);
        user->info().set("action_point", 1000);
        user->info().set("sanguo_token", 10);
        user->today().set("league_battles", Value::record());
        user->today().set("sanguo_battles", Value::record());
        user->today().set("trials", Value::record());
        user->today().set("vip_trials", 0);
        (*user)["pve"]["ladder"].set("energies", Value::record());
        (*user)["pve"]["ladder"].set("index", 2);
        const Value league = (*user)["pve"]["league"], cities = Value::list();
        for (const auto& [list, stages] : {std::pair("normal_stage_info_vec", global_data::jrv_stage),
                 std::pair("elite_stage_info_vec", global_data::elite_stage)}) {
            league.set(list, Value::list());
            for (const auto& [id, row] : stages.fields())
                league[list].push({{"stage_id", Value(id).number()}});
        }
        for (const auto& [id, row] : global_data::sanguo_stage.fields())
            cities.push({{"stage_id", Value(id).number()}, {"stage_progress", 2},
                {"stage_difficult", 1 + cities.size()}});
        (*user)["pve"].set("sanguo_stages", cities);
    }

    static Begun league()
    {
        const bool elite = chance::integer(0, 1);
        const int stage = anyRow(elite ? global_data::elite_stage : global_data::jrv_stage);
        const Value row = (elite ? global_data::data_jingying_match_schedule()
                                 : global_data::data_match_schedule())[stage];
        return {Actions::JRVBattleBeginReq(elite ? 2 : 1, stage),
            {{"match", 1}, {"stage", stage}, {"club_id", row[row["AWAY"].number() > 0 ? "AWAY" : "HOME"]}},
            "pve.JRVBattleEndReq"};
    }
    static Begun campaign()
    {
        const int city = anyRow(global_data::sanguo_stage), guardian = chance::integer(1, 3);
        const Value club = global_data::sanguo_stage[city]["team_configuration" + std::to_string(guardian)];
        return {Actions::SanGuoBattleBeginReq(city, club),
            {{"match", 2}, {"stage", city}, {"club_id", club}, {"select_general_index", guardian}},
            "pve.SanGuoBattleEndReq"};
    }
    static Begun allStars()
    {
        const int stage = anyRow(global_data::east_west);
        const bool accepted = Actions::AllStarBattleBeginReq(stage);
        if (chance::integer(0, 1)) // as from a server that leaves the description to the client
            SceneManager::getKeepData("pve.AllStarBattleBeginRes").set("data", {});
        return {accepted, {{"match", 4}, {"stage", stage}}, "pve.AllStarBattleEndReq"};
    }
    static Begun trial()
    {
        const int stage = anyOf({4001, 4002, 4003, 4004, 4005, 4006});
        return {Actions::WEMatchBattleBeginReq(stage),
            {{"match", 7}, {"stage", stage},
                {"club_id", global_data::week_match[stage]["team_configuration1"]}},
            "wematch.BattleEndReq"};
    }
    static Begun ladder()
    {
        return {Actions::BackToBackBattleBeginReq(), {{"match", 8}, {"stage", 1}, {"club_id", 1}},
            "pve.BackToBackBattleEndReq"};
    }
    static Begun vipTrial()
    {
        const int trial = chance::integer(1, 6);
        return {Actions::VipTrainBattleBeginReq(trial),
            {{"match", 11}, {"club_id", global_data::vip_trial_resource[trial]["battle"]}},
            "pve.VipTrainBattleEndReq"};
    }

    // Casts skills, swaps players and calls on his strategist now and then, and may leave the rest to the
    // computer.
    static const Simulation& play(const std::string& input, bool withStrategist)
    {
        Simulation& match = match_report::beginMatch(input);
        const Value strategist = match.report().junshiSkills[0];
        const int leaves = chance::integer(1, 240);
        // What he does is over before he leaves: the computer wouldn't make his last swap.
        for (match.step(true); !match.isOver() && match.report().turns.back().turnCnt < leaves;
             match.step(true)) {
            simulation::TurnRecord& record = match.report().turns.back();
            const int slot = chance::integer(1, 5);
            if (const auto* skill = match.state().team(1).at(slot).activeSkill.row)
                match_report::manuelReleaseActiveSkill(skill->att, 1, slot, record);
            if (match.state().team(1).players.size() == 10 && chance::integer(1, 10) == 1) {
                if (!record.subs)
                    record.subs.emplace();
                (*record.subs)[0].push_back({slot, slot + 5});
            }
            if (withStrategist && !strategist.empty() && match.state().strategist(1).cooldown == 0)
                match_report::useJunshiSkill(0, strategist.at(1).integer(), strategist.at(2).number());
        }
        while (match.step(false)) { }
        EXPECT_EQ(match.error(), "");
        return match;
    }

    static Value submission(const Simulation& match, const std::string& input)
    {
        const Value report = *json::parse(simulation::writeReport(match.report())).value,
                    turns = Value::list();
        for (const Value& turn : report["turns"])
            turns.push({{"subs", turn["subs"]}, {"activeSkill_triggered", turn["activeSkill_triggered"]}});
        const Value sent{{"str_input_data", input}, {"input_randome_seed", report["input_randome_seed"]},
            {"scores", report["scores"]}, {"turns", turns}};
        return {{"attack_score", report["scores"].at(1)}, {"defend_score", report["scores"].at(2)},
            {"report", codecs::deflate(json::write(sent))}};
    }

    static bool end(const std::string& request, const Value& report)
    {
        return SceneManager::sendMessage(request, {{"battle_report", report}});
    }
    static void learnOfPlayers()
    {
        Actions::RoleInfoReq();
        Actions::TeamInfoReq();
        Actions::SkillInfoReq();
        Actions::MVPInfoReq();
        Actions::SanGuoStageMapReq();
    }
};

}

TEST_F(SubmissionTest, TheServerAcceptsWhateverIsPlayed)
{
    constexpr std::array modes{league, campaign, allStars, trial, ladder, vipTrial};
    for (std::size_t n = 0; n < 120; ++n) {
        refresh();
        learnOfPlayers();
        const Begun match = modes[n % modes.size()]();
        SCOPED_TRACE(json::write(match.entry));
        ASSERT_TRUE(match.accepted);
        game_config::NO_VERIFY_PVE = chance::integer(0, 1) == 1;
        const auto prepared = match_screens::prepareMatch(match.entry);
        const bool withStrategist = n % 4 == 3;
        const auto scores = [&] {
            const Simulation& played = play(prepared.simulated, withStrategist);
            end(match.end, submission(played, prepared.submitted));
            return Value::list({played.report().scores[0], played.report().scores[1]});
        }();
        const Value settled = server.user("1")->records["match"]["scores"].copy();
        ASSERT_TRUE(settled) << json::write(scores);
        if (withStrategist) // of whom the report says nothing
            EXPECT_EQ(settled.at(1).number() > settled.at(2).number(),
                scores.at(1).number() > scores.at(2).number());
        else
            EXPECT_EQ(settled, scores);
    }
}

TEST_F(SubmissionTest, AMatchCountsOnceAndAsItWasPlayed)
{
    (*server.user("1"))["team"]["team_info_vec"].at(1).set("coach_skill_info", {});
    EXPECT_FALSE(end("pve.JRVBattleEndReq", {})) << "none has begun";
    ASSERT_TRUE(Actions::JRVBattleBeginReq(1, 11));
    const auto prepared = match_screens::prepareMatch({{"match", 1}, {"stage", 11}, {"club_id", 27}});
    const Simulation& played = play(prepared.simulated, false);
    ASSERT_GT(played.report().scores[0], played.report().scores[1]) << "the first stage of all";
    const Value report = submission(played, prepared.submitted);
    const double gold = server.user("1")->count(server::id::gold);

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
             sent["turns"].at(5).set(
                 "subs", Value::list({Value::list({Value::list({1, 11})}), Value::list()}));
         })},
        {"damaged", changed([](const Value&, const Value& message) { message.set("report", "x"); })},
        {"too long", changed([](const Value&, const Value& message) {
             message.set("report", codecs::deflate(std::string(5'000'000, ' ')));
         })},
    };
    for (const auto& [what, forged] : forgeries)
        EXPECT_FALSE(end("pve.JRVBattleEndReq", forged)) << what;
    EXPECT_FALSE(end("pve.SanGuoBattleEndReq", report)) << "another mode's";
    EXPECT_EQ(server.user("1")->count(server::id::gold), gold);

    EXPECT_TRUE(end("pve.JRVBattleEndReq", report));
    const double reward = global_data::jrv_stage[11]["GOLD"].number();
    EXPECT_EQ(server.user("1")->count(server::id::gold), gold + reward);
    EXPECT_TRUE(end("pve.JRVBattleEndReq", report)) << "the answer may have got lost";
    EXPECT_EQ(server.user("1")->count(server::id::gold), gold + reward);
}
