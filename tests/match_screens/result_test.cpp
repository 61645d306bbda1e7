// What follows a match: who has won, what that brings, and where it leads.
#include "engine/widgets/bars.h"
#include "foundation/data/global_data.h"
#include "foundation/user/kept.h"
#include "protocol/actions/matches.h"
#include "protocol/actions/user.h"
#include "support_result.h"
#include "tutorial/follow.h"
#include "tutorial/new_guide_manager.h"

using court::MATCH_MODE;
using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// One entry for the item_tempalte_id_vec of a reply.
Value reward(int id, int count)
{
    return {{"item_template_id", id}, {"item_count", count}};
}

constexpr int book = 421001, drink = 403001, shoe = 350019, soul = 500044;

// The user's club is 11. He has won when the side with his club has scored more, whether it stands
// first or second, and a draw counts as lost. The 111 of the last case has to be taken for 11.
TEST_F(ResultTest, TheUserWinsWithHisOwnTeam)
{
    const struct {
        std::array<int, 2> scores;
        std::array<Value, 2> clubs;
        bool won;
    } cases[]{
        {{100, 90}, {11, 5}, true}, {{90, 90}, {11, 5}, false}, {{100, 90}, {5, 11}, false},
        {{80, 90}, {5, 11}, true},
        {{100, 90}, {111, 5}, true}, // computer teams and servers count their teams on
    };
    for (const auto& [scores, clubs, won] : cases) {
        end({.mode = MATCH_MODE::EAST_WEST, .scores = scores, .clubs = clubs}, {{"award_role_exp", 500}});
        EXPECT_EQ(isThere("Reward"), won) << scores[0] << " " << clubs[0].text();
        EXPECT_EQ(isThere("Recommend1_Frame"), !won);
        // The points keep the order of the teams, even when the user is the second.
        EXPECT_EQ(text("Point_Player") + ":" + text("Point_Enemy"),
            std::to_string(scores[0]) + ":" + std::to_string(scores[1]));
    }
    // With the same club on both sides the name has to decide. The user now bears the name of the
    // second team, so 80 to 90 is his victory.
    server.user("1")->info().set("user_name", "竹海熊猫");
    end({.scores = {80, 90}, .clubs = {11, 11}});
    EXPECT_FALSE(isThere("Recommend1_Frame")) << "he was attacked by somebody with the same badge";
}

TEST_F(ResultTest, AVictoryShowsWhatItBrings)
{
    // Seven entries of six kinds: the two for the book share the first place, which shows 2 + 3 =
    // 5.
    const Value items = Value::list({reward(book, 2), reward(drink, 1), reward(book, 3), reward(shoe, 1),
        reward(soul, 1), reward(407005, 1), reward(100013, 1)});
    const Value given{{"battle_star_rating", 3}, {"award_money", 0}, {"award_user_exp", 60},
        {"award_prestige", 35}, {"item_tempalte_id_vec", items}};
    // Goes through the mode's own request instead of end(), so the screen is filled from the
    // reply's settlement_info. The reply has to be set before the request is sent.
    play({.mode = MATCH_MODE::VIP_TRIAL});
    server.setReply("pve.VipTrainBattleEndRes", {{"settlement_info", given}});
    Actions::VipTrainBattleEndReq(Value::record());
    EXPECT_EQ(text("Level_Value"), "32");
    EXPECT_EQ(text("EXP_Value"), "+60");
    EXPECT_EQ(text("Gold_Value"), "+0");
    // The reply brings 35 of prestige, but a VIP trial doesn't show it.
    EXPECT_FALSE(isVisible("Weiwang"));
    const char* const counts[]{"5", "1", "1", "1", "1"};
    for (int n = 0; n < 5; ++n)
        EXPECT_EQ(text("Items_0" + std::to_string(n + 1) + "/Account"), counts[n]);

    // Nothing but the stars is told. Missing experience reads "+0", while missing money reads "0",
    // unlike the "+0" of an award that was told as zero.
    end({.mode = MATCH_MODE::EAST_WEST}, {{"battle_star_rating", 1}});
    EXPECT_EQ(text("EXP_Value"), "+0") << "the all-star reply may leave out anything";
    EXPECT_EQ(text("Gold_Value"), "0");
    EXPECT_FALSE(isVisible("Items_01/Account"));
}

TEST_F(ResultTest, ItIsNotShownAnew)
{
    end({}, {{"award_money", 50}});
    // The layer is held weakly: if the changed balance built the screen again, the old layer would
    // be gone and the pointer expired.
    const auto shown = SceneManager::state().cur_layer;
    server.user("1")->give(server::id::gold, 1);
    tellAnew([] { Actions::currencyReq(Value::list()); });
    EXPECT_FALSE(shown.expired());
}

TEST_F(ResultTest, PlayersLearnOneAfterTheOther)
{
    // From level 30 to 32, which is the highest that a user of level 32 allows.
    const Value learner = kept::role(100013);
    // 6000 and 8000 make 14000. Level 30 takes 6120 and level 31 takes 6590, which leaves 1290 of
    // the 7090 for the next level, or 18 percent.
    learner.set("exp", 6000);
    end({.mode = MATCH_MODE::TRIAL, .ownPlayers = 7}, {{"award_role_exp", 8000}});
    const std::string first = "Tactics_Update_Scrollview_01/", second = "Tactics_Update_Scrollview_02";
    // Looks the bar up at each call, because a second match ends further down and brings a new
    // screen.
    const auto percent
        = [&] { return std::lround(stage::runningScene()->get<LoadingBar>(first + "EXP_Data").percent()); };
    EXPECT_TRUE(isVisible("Tactics_Update_Scrollview_01"));
    EXPECT_FALSE(isVisible(second));
    pass(0.5);
    look("learning");
    EXPECT_EQ(text(first + "Level_Data"), "32");
    EXPECT_EQ(percent(), std::lround(100 * (6000 + 8000 - 6120 - 6590) / 7090.0));
    // The first player has finished, and one frame later the row of the next appears.
    stage::frame();
    EXPECT_TRUE(isVisible(second));
    pass(4);
    look("learnt");
    // Seven players leave the eighth place empty; its row still appears, but without the
    // experience.
    EXPECT_TRUE(isVisible("Tactics_Update_Scrollview_08")) << "an empty place";
    EXPECT_FALSE(isVisible("Tactics_Update_Scrollview_08/EXP_Frame"));

    // He has reached the highest level that the user allows, so 8000 more fill the bar and don't
    // lift him.
    learner.set("level", 32);
    end({.mode = MATCH_MODE::TRIAL}, {{"award_role_exp", 8000}});
    pass(0.5);
    EXPECT_EQ(text(first + "Level_Data"), "32");
    EXPECT_EQ(percent(), 100);
}

// Leaving the result asks for what the next screen shows, in exactly this order. If a request is
// refused, the user stays on the result and can try again.
TEST_F(ResultTest, EachModeLeadsBackToItsScreen)
{
    const std::string balances = "user.UserResValueReq";
    const struct {
        MATCH_MODE mode;
        scene_mode screen;
        std::vector<std::string> requests;
    } cases[]{
        {MATCH_MODE::JRV, scene_mode::pve_JRV,
            {balances, "item.ItemInfoReq", "pve.JRVStageMapReq", "role.RoleInfoReq", "team.TeamInfoReq",
                balances}},
        {MATCH_MODE::SANGUO, scene_mode::pve_SANGUO,
            {balances, "item.ItemInfoReq", "pve.SanGuoStageMapReq", "team.TeamInfoReq", "role.RoleInfoReq",
                balances}},
        {MATCH_MODE::PVP, scene_mode::pvp,
            {balances, "role.RoleInfoReq", "team.TeamInfoReq", "pvp.PVPRankMainReq"}},
        {MATCH_MODE::EAST_WEST, scene_mode::east_west, {balances, "pve.AllStarStageMapReq", balances}},
        {MATCH_MODE::Challenge, scene_mode::power_up, {"healthcenter.HealthCenterInfoReq", balances}},
        {MATCH_MODE::TRIAL, scene_mode::player_trial, {"wematch.WEMatchInfoReq", balances}},
        {MATCH_MODE::VIP_TRIAL, scene_mode::player_trial, {"pve.GetJRVDailyReq", balances}},
        {MATCH_MODE::BB, scene_mode::backtoback, {"pve.BackToBackInfoReq", balances}},
        {MATCH_MODE::LEAGUE, scene_mode::league,
            {"league.LeaguePanelReq", "role.RoleInfoReq", "item.ItemInfoReq"}},
        {MATCH_MODE::GOD_EQUIP, scene_mode::GodMysical, {"healthcenter.GodEquipCenterInfoReq", balances}},
    };
    for (const auto& [mode, screen, requests] : cases) {
        SCOPED_TRACE(int(mode));
        enterMatch();
        end({.mode = mode, .scores = {80, 90}});
        // asked() hands over the requests since its last call. Here and after the refusal it is
        // called just to drop the earlier ones, so that the comparison sees the second attempt
        // alone.
        asked();
        // The first request after the tap fails. Button_Sure closes the message about it, and
        // Button_OK has to be still there.
        server.next({.fail = 1});
        tapOn("Button_OK");
        pass(0.5);
        tapOn("Button_Sure");
        EXPECT_TRUE(isThere("Button_OK")) << "refused";
        asked();
        tapOn("Button_OK");
        EXPECT_EQ(asked(), requests);
        EXPECT_EQ(SceneManager::state().cur_mode, screen);
        pass(0.5);
        EXPECT_FALSE(isThere("Button_OK"));
    }
}

// A lost VIP trial shows its money and no advice. Other matches advise, and how tired the starters
// are decides what is recommended.
TEST_F(ResultTest, ALostMatchAdvises)
{
    end({.mode = MATCH_MODE::VIP_TRIAL, .scores = {80, 90}}, {{"award_money", 500}});
    EXPECT_EQ(text("Gold_Value"), "+500");
    EXPECT_FALSE(isVisible("Reward_BG"));
    end({.scores = {80, 90}});
    EXPECT_TRUE(isVisible("Reward_BG"));
    EXPECT_FALSE(isVisible("Panel_Special"));
    EXPECT_THAT(text("Reward_Title"), testing::HasSubstr("数据统计"));
    // Two starters are fresh and three are down to 60, which is enough for the drink to take the
    // place of the statistics. Slots count from 1, reportPlayers from 0.
    for (int slot = 1; slot <= 5; ++slot)
        kept::role(sceneGame::played().report.reportPlayers[0].at(std::size_t(slot) - 1).playerId)
            .set("energy", slot < 3 ? 200 : 60);
    end({.scores = {80, 90}});
    look("tired");
    EXPECT_THAT(text("Reward_Title"), testing::HasSubstr("运动饮料"));
    asked();
    tapOn("Recommend5_Frame");
    EXPECT_THAT(asked(), ElementsAre("skill.SkillInfoReq", "pve.SanGuoStageMapReq"));
    EXPECT_EQ(SceneManager::state().cur_mode, scene_mode::skill);
    // A tap on a piece of advice leaves the result, so another match has to end before the next
    // can be tried.
    const auto advise = [this](std::string_view way) {
        enterMatch();
        end({.scores = {80, 90}});
        tapOn(way);
    };
    advise("Recommend4_Frame");
    EXPECT_EQ(SceneManager::state().cur_mode, scene_mode::equip);
    advise("Recommend1_Frame");
    pass(1);
    EXPECT_EQ(stage::runningScene()->name(), "PlayerCenter");
}

TEST_F(ResultTest, AWonLessonOfTheTutorialEndsInTheTown)
{
    GuideManager::state().guideCount = 100000;
    GuideManager::gotoGuide(GuideManager::mode::jrv_battle);
    // Gathers the saved sections from the server's whole list without emptying it. Finding a
    // single 11 again after Button_OK shows that leaving doesn't save it a second time.
    const auto saved = [&] {
        std::vector<int> sections;
        for (const GameServer::Request& request : server.requests())
            if (request.name == "guide.UserGuideUpdateReq")
                sections.push_back(request.fields["user_guide"].integer());
        return sections;
    };
    // A lost match doesn't finish the lesson, so no section is saved.
    end({.mode = MATCH_MODE::JRV, .scores = {80, 90}}, Value::record());
    EXPECT_THAT(saved(), IsEmpty());
    end({.mode = MATCH_MODE::JRV}, Value::record());
    EXPECT_THAT(saved(), ElementsAre(11));
    EXPECT_FALSE(guidingHand()) << "first he sees his stars";
    pass(2.5);
    look("lesson");
    EXPECT_TRUE(guidingHand());

    // The level rises while the hand is already pointing. Its window ignores a tap half a second
    // after the notice and accepts one after two seconds.
    server.push("notify.GameInfoNotify", {{"new_level", 33}});
    pass(0.5);
    look("new-level");
    EXPECT_EQ(text("Text_Level1_New"), "33");
    tapOn("Button_Sure");
    EXPECT_TRUE(isThere("Text_Level1_New")) << "he can't have read it yet";
    pass(1.5);
    tapOn("Button_Sure");
    EXPECT_FALSE(isThere("Text_Level1_New"));

    tapOn("Button_OK");
    EXPECT_THAT(saved(), ElementsAre(11));
    pass(1);
    // Outside the tutorial, a match of this mode leads back to pve_JRV instead.
    EXPECT_EQ(stage::runningScene()->name(), "MainScene");
}

TEST_F(ResultTest, WhatIsNewWaitsUntilALessonIsOver)
{
    GuideManager::state().guideCount = 100000;
    // Once without and once with a new level, whose window mustn't let the waiting explanation
    // through when it closes.
    for (const bool rises : {false, true}) {
        GuideManager::gotoGuide(GuideManager::mode::jrv_battle);
        (*server.user("1"))["guide"].set("all_process", Value::list());
        enterMatch();
        end({.mode = MATCH_MODE::JRV}, {{"item_tempalte_id_vec", Value::list({reward(shoe, 1)})}});
        if (rises) {
            SceneManager::notifyUpdateUI("new_level_event", 33);
            pass(4.5);
            tapOn("Button_Sure");
        }
        pass(2.5);
        EXPECT_FALSE(isThere("Label_Novice_1")) << "it would cover the only button that can be tapped";
        // The explanation of the shoe isn't lost, it waits in the queue. The queue is global and
        // is emptied here, or it would carry over into the next round.
        EXPECT_EQ(NewGuideManager::newGuideId().size(), 1U);
        NewGuideManager::newGuideId().clear();
        EXPECT_TRUE(guidingHand())
            << "though the server has told of a later section when it was asked what he knows";
        tapOn("Button_OK");
        pass(1);
        EXPECT_EQ(stage::runningScene()->name(), "MainScene");
    }
}

TEST_F(ResultTest, ExplainsWhatIsNewUnlessALevelIsCelebrated)
{
    (*server.user("1"))["guide"].set("all_process", Value::list());
    const Value given{{"award_user_exp", 60}, {"award_role_exp", 500},
        {"item_tempalte_id_vec", Value::list({reward(drink, 1), reward(shoe, 1)})}};
    // The match brought 60, but only 59 stand in the present level, so a level has been passed and
    // its celebration is still to come. With 60 further down, the award fits into the level and
    // nothing is awaited.
    server.user("1")->info().set("exp", 59); // the rest has lifted him to this level
    end({.mode = MATCH_MODE::JRV}, given);
    pass(3);
    EXPECT_FALSE(isThere("Label_Novice_1"));
    ASSERT_EQ(NewGuideManager::newGuideId().size(), 1U);
    // Both lines look at the same entry, as next() leaves it in the queue. Of the two items won,
    // the shoe has brought an explanation and the drink hasn't.
    EXPECT_EQ(NewGuideManager::next()->id, 10003);
    EXPECT_EQ(NewGuideManager::next()->parameter, Value(shoe));

    NewGuideManager::newGuideId().clear();
    server.user("1")->info().set("exp", 60);
    // Now the explanation may come, but it waits until the players have learnt and the statistics
    // are closed, and then appears within a tenth of a second.
    end({.mode = MATCH_MODE::JRV}, given);
    pass(4);
    EXPECT_FALSE(isThere("Label_Novice_1")) << "his players are still learning";
    tapOn("Button_Report");
    pass(3);
    EXPECT_FALSE(isThere("Label_Novice_1")) << "he reads";
    tapOn("Button_Close");
    pass(0.1);
    EXPECT_TRUE(isThere("Label_Novice_1"));
    pass(3);
    look("new-thing");
}

TEST_F(ResultTest, ANewLevelIsCelebratedWhenTheStarsHaveBeenSeen)
{
    NewGuideManager::newGuideId() = {{11002, {}}}; // what the level leads on to
    end({.mode = MATCH_MODE::JRV}, {{"battle_star_rating", 3}, {"award_role_exp", 500}});
    SceneManager::notifyUpdateUI("new_level_event", 51);
    // The new level counts at once; just its window waits for the stars, here between 1.5 and 2.5
    // seconds.
    EXPECT_EQ(kept::userLevel(), 51);
    pass(1.5);
    EXPECT_FALSE(isThere("Text_Level1_New"));
    pass(1);
    look("level-after-stars");
    EXPECT_TRUE(isThere("Text_Level1_New"));
    pass(1.5);
    tapOn("Button_Sure");
    EXPECT_FALSE(isThere("Text_Level1_New"));
    EXPECT_FALSE(isThere("Label_Novice_5")) << "his players are still learning";
    pass(2);
    EXPECT_TRUE(isThere("Label_Novice_5"));
}

// The user leaves after half a second, before the window can open. The news outlives the change of
// scenes and is told once he has reached the town.
TEST_F(ResultTest, WhoLeavesBeforeHisLevelIsCelebratedHearsOfItInTheTown)
{
    end({.mode = MATCH_MODE::JRV}, Value::record());
    SceneManager::notifyUpdateUI("new_level_event", 11);
    pass(0.5);
    tapOn("Button_OK");
    pass(1);
    SceneManager::tranforScene(scene_mode::main);
    pass(3);
    EXPECT_EQ(text("Label_Novice_5"), "三国地域已解锁");
}

}
