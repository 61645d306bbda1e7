// Matches and game modes, as far as the server's messages steer them.
#include "core/json.h"
#include "foundation/scenes/notification_center.h"
#include "match/simulation/match_report.h"
#include "protocol/mode_entries.h"
#include "protocol/support.h"

using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Logging in within the constructor gives each test an open connection and empty `heard`, `shown`
// and `log`, since logIn() clears them last.
struct MatchTest : ServerTest {
    MatchTest() { logIn(); }

    // The frame lets the change of scene take place before the lists are cleared. The opening of
    // the scene itself is thereby forgotten, and a test compares only what comes after it.
    void goTo(scene_mode mode)
    {
        SceneManager::tranforScene(mode, {}, {}, true);
        stage::frame();
        heard.clear();
        shown.clear();
    }
    static Value kept(std::string_view key) { return SceneManager::getKeepData(key); }
};

// Tells with which seeds matches begin.
class Seeds {
public:
    // The hook notes each seed that the match code reports. It holds `this`, so the object has to
    // outlive its use, and the destructor takes it out again.
    Seeds()
    {
        global_data::load();
        match_report::setTableSource(global_data::matchTables);
        match_report::setCosmeticRandom([this](double used) { seed = used; });
    }
    // Both sources are global. Left in place, the hook would write the seed of a later match into
    // an object that is gone.
    ~Seeds()
    {
        match_report::reset();
        match_report::setTableSource({});
        match_report::setCosmeticRandom({});
    }
    // An empty report makes beginMatch throw, but the seed has been handed to the hook before
    // that, which is enough here. If the hook weren't called, the number of the previous call
    // would be returned, or 0 at first; the test therefore uses two different seeds, 4711 and
    // 4712.
    double next()
    {
        EXPECT_ANY_THROW(match_report::beginMatch("")) << "there are no teams";
        return seed;
    }

private:
    double seed = 0;
};

}

TEST_F(MatchTest, ABeginningMatchTakesTheServersSeed)
{
    Seeds seeds;
    arrive("pve.JRVBattleBeginRes", R"({"rand_seed": 4711, "data": {"prepare_data": "x"}})");
    EXPECT_EQ(seeds.next(), 4711);
    EXPECT_EQ(kept("pve.JRVBattleBeginRes")["data"]["prepare_data"], Value("x"));

    // The challenge of the east and the west goes to the court by itself.
    Value entry;
    // Takes the place of the scene registered in ServerTest, to catch the first argument with
    // which the court is opened.
    SceneManager::registerScene(scene_mode::battle, [&](const Value& first, const Value&) {
        entry = first;
        return std::make_shared<BasicScene>("court");
    });
    askFor("pve.AllStarBattleBeginReq", R"({"rand_seed": 4712, "stage_id": 2001})");
    // The stage comes from the reply: its stage_id 2001 becomes "stage". The match kind 4 isn't in
    // the reply, so the client adds it.
    EXPECT_EQ(json::write(entry), R"({"match":4,"stage":2001})");
    EXPECT_EQ(kept("pve.AllStarBattleBeginRes")["stage_id"], Value(2001));
    EXPECT_EQ(seeds.next(), 4712);
}

TEST_F(MatchTest, ARefusedMatchLeavesNothingToBeginWith)
{
    // A reply is kept first, as from an earlier match. Without it the last check would hold even
    // if a refusal cleared nothing.
    arrive("wematch.BattleBeginRes", R"({"rand_seed": 1})");
    ASSERT_TRUE(kept("wematch.BattleBeginRes"));
    server.next({.fail = 1});
    EXPECT_FALSE(SceneManager::sendMessage("wematch.BattleBeginReq", {{"id", 4001}}));
    EXPECT_FALSE(kept("wematch.BattleBeginRes"));
}

TEST_F(MatchTest, AnEndedMatchShowsWhatItBrought)
{
    // `result` is compared as text, so the order of the fields counts as well. Missing fields are
    // filled in by kind of match: the first case gains both experience fields as 0, the second
    // only an empty item list. In the third, res_id 7 becomes award_user_exp 8, the two entries of
    // 403001 stay apart instead of being summed to 3, and res_id 3 doesn't show up at all. The
    // fourth is told a rating of 1 although the reply says 2.
    const struct {
        const char *message, *reply, *result;
    } cases[]{
        {"pve.JRVBattleEndRes", R"({"settlement_info": {"battle_star_rating": 3, "award_money": 70,
            "item_tempalte_id_vec": [{"item_template_id": 403001, "item_count": 2}]}})",
            R"({"battle_star_rating":3,"award_money":70,"item_tempalte_id_vec":)"
            R"([{"item_template_id":403001,"item_count":2}],"award_user_exp":0,"award_role_exp":0})"},
        {"pve.AllStarBattleEndRes", R"({"settlement_info": {"award_money": 70}})",
            R"({"award_money":70,"item_tempalte_id_vec":[]})"},
        {"wematch.BattleEndRes", R"({"data_list": [{"res_id": 3, "res_val": 9}, {"res_id": 7, "res_val": 8},
            {"res_id": 403001, "res_val": 2}, {"res_id": 403001, "res_val": 1}]})",
            R"({"item_tempalte_id_vec":[{"item_template_id":403001,"item_count":2},)"
            R"({"item_template_id":403001,"item_count":1}],"award_user_exp":8,"battle_star_rating":1,)"
            R"("award_money":0,"award_role_exp":0})"},
        {"pve.BackToBackBattleEndRes", R"({"settlement_info": {"battle_star_rating": 2}})",
            R"({"item_tempalte_id_vec":[],"battle_star_rating":1,"award_money":0,"award_user_exp":0,)"
            R"("award_role_exp":0})"},
    };
    for (const auto& [message, reply, result] : cases) {
        goTo(scene_mode::battle);
        arrive(message, reply);
        EXPECT_THAT(heard, ElementsAre(std::string("matchSettled ") + result)) << message;

        // The same reply comes again while the main scene runs. Only a running battle is told of a
        // settlement, so nothing may be heard.
        goTo(scene_mode::main);
        arrive(message, reply);
        EXPECT_THAT(heard, IsEmpty()) << message << " while another scene runs";
    }
    // The rating of 1 is only in what the screen hears; the kept reply still has the server's 2.
    EXPECT_EQ(kept("pve.BackToBackBattleEndRes")["settlement_info"]["battle_star_rating"], Value(2));
}

TEST_F(MatchTest, WhatAMatchBroughtIsCountedIn)
{
    // The count starts at 5 and each of the two replies brings 2, so 5 + 2 + 2 = 9 is expected.
    // The list must be kept beforehand, as there is an entry to add to then.
    SceneManager::keepData(
        "ItemInfoRes", {{"item_info_vec", Value::list({{{"item_template_id", 403001}, {"item_count", 5}}})}});
    goTo(scene_mode::battle);
    for (const char* const message : {"pve.JRVBattleEndRes", "pve.AllStarBattleEndRes"})
        arrive(message, R"({"settlement_info": {"item_tempalte_id_vec":
            [{"item_template_id": 403001, "item_count": 2}]}})");
    EXPECT_EQ(kept("ItemInfoRes")["item_info_vec"].at(1)["item_count"], Value(9));
}

TEST_F(MatchTest, TheArenaIsOpenedAnewFromTheArenaItself)
{
    // Both replies reach the screen under their full message names, with their fields unchanged.
    goTo(scene_mode::pvp);
    arrive("pvp.PVPRankChallengeCDRes", R"({"fight_cooling_time": 300})");
    arrive("pvp.PVPRankBuyNumRes", R"({"surplus_num": 2, "max_num": 10})");
    EXPECT_THAT(heard,
        ElementsAre(R"(pvp.PVPRankChallengeCDRes {"fight_cooling_time":300})",
            R"(pvp.PVPRankBuyNumRes {"surplus_num":2,"max_num":10})"));

    // The arena is running already, yet the answer to this request creates the scene once more.
    // Its factory notes the number of the mode in `shown`.
    askFor("pvp.PVPRankMainReq", R"({"self_rank": 5})");
    EXPECT_THAT(shown, ElementsAre("8"));
}

TEST_F(MatchTest, ReplaysAndTheLeagueHaveNoRewardBox)
{
    for (const char* const next :
        {"pvp.PVPRankReportRes", "league.ChallengeTargetRes", "league.RematchRes"}) {
        // Each round puts the reward box and the report there anew. Otherwise the first of the
        // three messages would clear the box, and the other two would pass without doing anything.
        arrive("pvp.PVPRankChallengeRes",
            R"({"battle_report": "r", "item_info": {"item_template_id": 403001, "item_count": 1}})");
        EXPECT_EQ(kept("reward_box_item")["item_count"], Value(1));
        EXPECT_EQ(kept("user_define_pvp_battle_report"), Value("r"));
        arrive(next, R"({"battle_report": "s"})");
        EXPECT_FALSE(kept("reward_box_item")) << next;
    }
    // The screen hears of the report under a name without the "pvp." prefix too.
    EXPECT_THAT(heard, Contains(R"(PVPRankReportRes {"battle_report":"s"})"));
}

TEST_F(MatchTest, ANewLadderReplacesTheOld)
{
    // The line is written inside the factory, so it shows what is kept at the moment the scene is
    // created. "ladder null3 animated" is made of the null first argument, the new index 3 and the
    // flag for the animation; were either kept only after the opening, it would be missing here.
    SceneManager::registerScene(scene_mode::backtoback, [this](const Value& first, const Value&) {
        heard.push_back("ladder " + json::write(first) + kept("pve.BackToBackInfoRes")["index"].text()
            + (kept(sceneMainMenu::isShowNextAnimation) ? " animated" : ""));
        return std::make_shared<BasicScene>("ladder");
    });
    askFor("pve.StartNewBBFightReq", R"({"index": 3})");
    EXPECT_THAT(heard, ElementsAre("ladder null3 animated"));
}

TEST_F(MatchTest, RobberiesAreKeptBeforeTheNewsAndPostedAfterIt)
{
    // The observer writes into the same list as the screen, which makes the order of the two
    // comparable.
    NotificationCenter::registeObserver({SceneManager::getCurScene(),
        [this](Node&, const Value& sender) { heard.push_back("posted by " + sender.text()); },
        std::string(ObserverName::PlayerPowerUpRecordRes)});
    arrive("healthcenter.RobBattleRecordRes", R"({"defend_record_vec": [{"rob_num": 1}]})");
    // Checked before any time passes: the record is kept as soon as the message is taken up, while
    // the notification comes only within the next 0.2 s.
    EXPECT_EQ(kept("RobBattleRecordRes")["defend_record_vec"].at(1)["rob_num"], Value(1));
    pass(0.2);
    ASSERT_EQ(heard.size(), 2u);
    EXPECT_TRUE(heard[0].starts_with("healthcenter.RobBattleRecordRes {"));
    EXPECT_EQ(heard[1], "posted by cNetwork");
}

TEST_F(MatchTest, TheFactoryIsKnownWhoeverHasChangedIt)
{
    for (const char* const reply :
        {"HealthCenterInfoRes", "GetGoodsRes", "UnlockNewMachineRes", "UpgradeMachineRes"}) {
        arrive("healthcenter." + std::string(reply), R"({"healthcenter_info": {"level": 3}})");
        EXPECT_EQ(kept("HealthCenterInfoRes")["healthcenter_info"]["level"], Value(3)) << reply;
        // Emptied after each round, so that the next reply has to fill the record by itself and
        // can't pass on what the one before left.
        SceneManager::keepData("HealthCenterInfoRes", {});
    }
}

TEST_F(MatchTest, LeagueRewardsOfNothingAreShownToo)
{
    // The toast takes the name 球票 from the item table, which is filled here.
    nameRewards();
    arrive("league.ReceiveRewardRes",
        R"({"item_template_vec": [{"item_template_id": 403001, "item_count": 0}]})");
    // A count of 0 is told like any other, unlike the amounts of 0 that a used item gives.
    EXPECT_THAT(toasts(), ElementsAre("获得 球票 x 0"));
}
