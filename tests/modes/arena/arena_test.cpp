// The arena and its popups, played against a game server on the loopback.
#include "app/support.h"
#include "engine/widgets/image.h"
#include "engine/widgets/scroll_view.h"
#include "foundation/data/global_data.h"
#include "modes/arena/rank_layer.h"
#include "protocol/mode_entries.h"
#include "server/matches.h"
#include "tutorial/guide_manager.h"

namespace {

// Plays the arena with its popups against the server: challenges, cooldown, buying tries, rivals,
// ranking, rules, tutorial and reminder. Tests open the arena as the server tells it, or with some
// numbers of the reply replaced. They then tap and read the widgets, and look at the requests that
// reached the server. The battle scene is replaced by a function that notes its entry in battle,
// so a match is never shown and the arena stays on the stage.
class ArenaTest : public TownTest {
protected:
    ArenaTest()
    {
        // Ends the tutorial, whose layer would otherwise hold back the taps. The test of the
        // tutorial sets the state again for itself.
        GuideManager::guideFinish();
        SceneManager::registerScene(scene_mode::battle, [this](const Value& entry, const Value&) {
            battle = entry;
            // With no scene returned the arena remains, and its widgets can be read after a
            // challenge.
            return nullptr;
        });
    }

    static void open()
    {
        sceneMainMenu::pvpRequest();
        // Gives the server's answer time to arrive and the scene time to appear.
        pass(0.5);
    }

    // With other numbers than the server would tell.
    void open(const std::vector<Value::Field>& fields)
    {
        // The first opening fetches a genuine reply, of which the given fields are then changed.
        // The copy is needed because a Value shares its contents, and set would otherwise alter
        // the kept reply too. The second opening shows the changed numbers.
        open();
        const Value arena = SceneManager::getKeepData("PVPRankMainRes").copy();
        for (const auto& [name, value] : fields)
            arena.set(name, value);
        server.setReply("pvp.PVPRankMainRes", arena);
        open();
    }

    static Node& scene() { return *stage::runningScene(); }
    static bool isShown(const std::string& name) { return scene().get<Widget>(name).visible(); }

    // The panel that offers what can be done now.
    static int panel()
    {
        // Visible panels are strung together as digits, so 2 means the second and no other, and 0
        // means none.
        int shown = 0;
        for (int n = 1; n <= 3; ++n)
            if (scene()
                    .get<Widget>("PVP_Qualifying_Interface_Paiwei_01")
                    .children()[std::size_t(n) - 1]
                    ->visible())
                shown = shown * 10 + n;
        return shown;
    }
    static void act()
    {
        // Needs exactly one visible panel: with 0 or 12 the index would lie outside the three
        // children.
        tapOn(scene()
                  .get<Widget>("PVP_Qualifying_Interface_Paiwei_01")
                  .children()[std::size_t(panel()) - 1]
                  ->get<Widget>("Button-Adjustment"));
    }

    static void confirm() // in an alert that asks
    {
        // The alert needs a moment to appear, and what it sets off needs another. The last child
        // beside Button_Sure is the button that agrees.
        pass(0.5);
        tapOn(*scene().get<Widget>("Button_Sure").parent()->children().back());
        pass(0.5);
    }
    static std::string alert()
    {
        pass(0.5);
        // Read before the tap, which closes the alert and its text with it.
        const std::string told = text("Mention_Text");
        tapOn("Button_Sure");
        return told;
    }

    int asked(const std::string& request)
    {
        // Takes the list from the server, so every call counts from the last one. Asking for two
        // names in a row finds the second only among requests made since the first.
        const auto requests = server.requests();
        return int(std::ranges::count_if(requests, [&](const auto& each) { return each.name == request; }));
    }

    Value battle; // what the match was entered with
};

TEST_F(ArenaTest, AChallengeIsDecidedByTheServerAndWatched)
{
    open();
    look("arena");
    EXPECT_EQ(scene().name(), "scenePVP");
    EXPECT_EQ(panel(), 1);
    EXPECT_EQ(text("Text_01") + "/" + text("Text_03"), "5/5");
    // Fails a single request: the first challenge ends in an alert and enters nothing, and the
    // same tap then succeeds.
    server.next({.fail = 2401});
    tapOn("Panel_userinfo_2/Button-Challenge-01");
    EXPECT_FALSE(battle);
    alert();
    tapOn("Panel_userinfo_2/Button-Challenge-01");
    EXPECT_EQ(battle, (Value{{"isHome", true}, {"match", 3}}));
    // Kept for the comparison below, where the same match is watched again from the records.
    const Value report = SceneManager::getKeepData("user_define_pvp_battle_report");
    EXPECT_TRUE(report);
    EXPECT_EQ(panel(), 1) << "the arena is told anew when the match has been seen";

    open();
    // Panel 2 is the one shown during the cooldown. A challenge is now refused with an alert, and
    // agreeing to the panel's offer brings panel 1 back.
    EXPECT_EQ(panel(), 2);
    EXPECT_EQ(text("PVP_Qualifying_Interface_Paiwei_02/Text_01"), "04");
    look("arena-waiting");
    tapOn("Panel_userinfo_1/Button-Challenge-01");
    EXPECT_EQ(alert(), "挑战冷却中");
    act();
    confirm();
    EXPECT_EQ(panel(), 1);

    // Plants a leftover reward and clears report and entry, so that the checks below can pass only
    // if the record itself sets the last two and removes the first.
    SceneManager::keepData("reward_box_item", Value{{"item_template_id", 1}});
    SceneManager::keepData("user_define_pvp_battle_report", {});
    battle = {};
    tapOn("Button-Battle-Record");
    pass(0.5);
    look("arena-records");
    tapOn("ScrollView_6/Button-Battle-Record");
    EXPECT_EQ(battle, (Value{{"isHome", true}, {"match", 3}}));
    EXPECT_EQ(SceneManager::getKeepData("user_define_pvp_battle_report"), report);
    EXPECT_FALSE(SceneManager::getKeepData("reward_box_item")) << "it was offered after the match itself";
}

TEST_F(ArenaTest, TheCooldownRunsAndIsCheckedEachMinute)
{
    // A little over a minute, so that one check with the server falls due before the time is up.
    open({{"fight_cooling_time", 62}});
    server.setReply("pvp.PVPRankChallengeCDRes", {{"fight_cooling_time", 2}});
    // Drops the requests of the opening, which are not to be counted.
    server.requests();
    pass(58);
    EXPECT_EQ(asked("pvp.PVPRankChallengeCDReq"), 0);
    // The check has to come within twenty steps of 0.1, that is at most 60 seconds after the wait
    // began. The loop leaves as soon as asked has found the request and taken it out.
    for (int tenths = 0; asked("pvp.PVPRankChallengeCDReq") == 0; ++tenths) {
        ASSERT_LT(tenths, 20);
        pass(0.1);
    }
    EXPECT_EQ(panel(), 2);
    // The server said 2, so about 0.6 seconds are left, and the panel for a challenge shows
    // already.
    pass(1.4);
    EXPECT_EQ(panel(), 1) << "less than a second is left";
    act();
    // The tap sent no request for new rivals, although panel 1 is the one on view.
    EXPECT_EQ(asked("pvp.PVPRankRefreshReq"), 0);
    pass(0.3);
    EXPECT_TRUE(scene().findNode("Mention_Text")) << "the button still offers to end it";
}

TEST_F(ArenaTest, MoreTriesAreBoughtAsFarAsTheVipLevelAllows)
{
    const Value::Field none{"surplus_num", 0};
    // The server has to know of the five matches as well: the changed reply affects what is shown,
    // while the purchase is carried out by the server. One bought try then makes it 1 of 6.
    server.user("1")->today().set("arena_matches", 5);
    open({none, {"fight_cooling_time", 0.0}});
    EXPECT_EQ(panel(), 3);
    look("arena-no-tries");
    tapOn("Panel_userinfo_1/Button-Challenge-01");
    EXPECT_EQ(alert(), "挑战次数已尽");
    act();
    pass(0.5);
    look("arena-purchase");
    confirm();
    EXPECT_EQ(panel(), 1);
    EXPECT_EQ(text("Text_01") + "/" + text("Text_03"), "1/6");

    // No tries and no purchases left, so the offer is still made but has to be refused once it is
    // accepted.
    open({none, {"remain_buy_count", 0}});
    EXPECT_EQ(text("PVP_qualifying_interface_coin-number_0_1"), "40") << "of the third purchase";
    server.requests();
    act();
    confirm();
    EXPECT_EQ(alert(), "今日VIP购买次数已尽");
    server.user("1")->info().set("vip_level", 0);
    // The new level was set on the server; the client judges by what it was last told, so it has
    // to ask again.
    SceneManager::sendMessage("user.UserInfoReq");
    act();
    confirm();
    EXPECT_EQ(alert(), "升级您的VIP等级以获取额外的PVP挑战次数");
    // Counted since the list was emptied above: both refusals came from the client, without asking
    // the server to sell.
    EXPECT_EQ(asked("pvp.PVPRankBuyNumReq"), 0);
}

TEST_F(ArenaTest, RivalsComeAndGo)
{
    // The longest texts and numbers, to see whether they fit. A cooldown of 5999 seconds is 99
    // minutes and 59 seconds, the most that two digits each can show.
    const Value long_{{"rank", 99999},
        {"user_info",
            {{"user_id", "1000200003"}, {"user_name", "七个字的用户名"}, {"level", 100},
                {"fighting_capacity", 999999}, {"head", 0}}}};
    open({{"rank_info_vec", Value::list({long_, long_, long_})}, {"self_rank", 99999},
        {"fight_cooling_time", 5999}});
    look("arena-long");
    // Head 0 is no picture of its own and is shown as this one.
    EXPECT_EQ(scene().get<Image>("Panel_userinfo_1/JRV_Head_Demo").picture()->name, "jrvhead_ip_100229.png");
    // A rank of -1 stands for having none.
    open({{"rank_info_vec", Value::list()}, {"self_rank", -1}, {"fight_cooling_time", 0.0}});
    look("arena-empty");
    for (const char* const rival : {"Panel_userinfo_1", "Panel_userinfo_2", "Panel_userinfo_3"})
        EXPECT_FALSE(isShown(rival));
    // Taps the widget directly, since its panel is hidden and a touch would not reach it. Without
    // a rival behind it, the button must enter no match.
    scene().get<Widget>("Panel_userinfo_1/Button-Challenge-01").tap();
    EXPECT_FALSE(battle);
    // With panel 1 on view this asks for other rivals.
    act();
    EXPECT_TRUE(isShown("Panel_userinfo_3")) << "others have been found";
    tapOn("MainInterface_HeadPortraits_Background_2");
    pass(0.5);
    look("arena-rival");
    EXPECT_EQ(text("PVP_Qualifying_Competitor_Information/Label_username"),
        text("Panel_userinfo_2/Label_username-01"));
    tapOn("Close");
}

TEST_F(ArenaTest, TheRankingMarksPlacesAndLeadsToTeams)
{
    open();
    tapOn("Button-Leaderboard");
    pass(0.5);
    look("arena-ranking");
    const auto& rows = scene().get<ScrollView>("PVP_Leaderboard_Rank_ScrollView").children();
    // Stops the test on a wrong count, before rows are read by their index.
    ASSERT_EQ(rows.size(), server::rivals(*server.world()).size() + 1) << "all others and himself";
    const auto words
        = [&](std::size_t row) { return rows[row]->get<Widget>("PVP-Qualifying-ArtText-1st").visible(); };
    // Rows count from 0, so the third place has the special lettering and the fourth has not.
    EXPECT_TRUE(words(2));
    EXPECT_FALSE(words(3));
    const auto power = [&](std::size_t row) {
        // The power is compared as a number; as texts, 9 would come after 10.
        return Value(rows[row]->get<Widget>("PVP_qualifying_interface_salary-number_0").text()).number();
    };
    EXPECT_GE(power(0), power(1)) << "the strongest clubs lead";
    EXPECT_GE(power(1), power(14));
    tapOn(rows[1]->get<Widget>("MainInterface-HeadPortraits-Background-1"));
    pass(0.5);
    // The second row, index 1, has to lead to the team ranked 2.
    EXPECT_EQ(text("Rank_Background/Number-PVP-Qualifying-Rank-paiwei"), "2");
    tapOn("Close");
    tapOn("PVP_qualifying_Leaderboard/Equipment-Button-Close");
    EXPECT_FALSE(scene().findNode("PVP_qualifying_Leaderboard"));

    // Its rank is 7 though it stands first in the list, which tells apart the two ways of choosing
    // the lettering. With mode 2 the layer reads this kept reply and shows a score where the arena
    // has the level.
    const Value best{{"rank", 7}, {"score", 320}, {"user_info", {{"user_name", "老张"}}}};
    SceneManager::keepData("LeagueRankPanelRes", {{"rank_info_vec", Value::list({best})}});
    RankLayer contest({{"mode", 2}}, {});
    EXPECT_EQ(contest.get<Widget>("Label_userlevel-01").text(), "积分  320");
    EXPECT_TRUE(contest.get<Widget>("PVP-Qualifying-ArtText-1st").visible()) << "it is the first of the list";
}

TEST_F(ArenaTest, TheRulesTellWhatARankBrings)
{
    // A top rank of 0 means that none is noted, and the present rank is shown as the best. Rank 11
    // falls into 10 to 12 and so to the seventh row of rewards; 3000 is still inside the ninth,
    // and anything beyond gets the tenth.
    const struct {
        int rank, top;
        std::string ranks;
        int tier;
        std::string best;
    } cases[]{{1, 0, "1", 1, "1"}, {11, 7, "10 - 12", 7, "7"}, {3000, 12, "17 - 3000", 9, "12"},
        {99999, 99999, "3000名以下", 10, "99999"}};
    open();
    for (const auto& [rank, top, ranks, tier, best] : cases) {
        // The rules read the kept reply when they open, so it can be replaced without opening the
        // arena again.
        SceneManager::keepData("PVPRankMainRes", {{"self_rank", rank}, {"top_rank", top}});
        tapOn("Button-Rule-Explain");
        pass(0.5);
        look("arena-rules-" + std::to_string(rank));
        EXPECT_THAT(text("Label_Ranking"), testing::HasSubstr("第" + std::to_string(rank) + "名"));
        // The same label names the rank and ends with the range it falls into.
        EXPECT_TRUE(text("Label_Ranking").ends_with(ranks)) << text("Label_Ranking");
        EXPECT_EQ(text("Panel_Reward/Label_Honor"), global_data::pvp_reward[tier]["honor"].text());
        EXPECT_EQ(text("AtlasLabel_Top_Ranking"), best);
        tapOn("PVP_Qualifying_Rule_BG/Button_Close");
    }
    SceneManager::keepData("PVPRankMainRes", {{"self_rank", -1}});
    tapOn("Button-Rule-Explain");
    pass(0.5);
    look("arena-rules-none");
    EXPECT_FALSE(isShown("Label_Ranking"));
    EXPECT_FALSE(isShown("Panel_Reward")) << "nothing is promised to who has no rank";
    scene().get<ScrollView>("PVP_Qualifying_Rule_BG/ScrollView").jumpTo({.y = 100});
    look("arena-rules-end");
    EXPECT_EQ(text("PVP_Qualifying_Rule_RankGift/Rank_Name"), "第1名");
    EXPECT_EQ(text("PVP_Qualifying_Rule_RankGift/Label_Diamond"), "100");
}

TEST_F(ArenaTest, TheTutorialBeginsItsSectionHere)
{
    // Puts back a section after the constructor has ended the tutorial. Opening the arena has to
    // move it on to pvp_enter.
    GuideManager::state() = {.modeSection = GuideManager::mode::pvp};
    open();
    EXPECT_TRUE(GuideManager::isSection(GuideManager::mode::pvp_enter));
    EXPECT_TRUE(GuideManager::state().guideLayer.lock());
    // Points the guide at this button, so that the tap below passes its layer.
    GuideManager::guideMainScene(scene().get<Widget>("Panel_userinfo_1/Button-Challenge-01"));
    tapOn("Panel_userinfo_1/Button-Challenge-01");
    EXPECT_TRUE(battle);
}

TEST_F(ArenaTest, TheReminderLeadsToTheDefence)
{
    // The order matters: the second round lowers the level to 1, and nothing raises it again.
    for (const bool arenaOpens : {true, false}) {
        SceneManager::openLayer("notice_layer");
        pass(0.5);
        look("arena-reminder");
        if (!arenaOpens)
            server.user("1")->info().set("level", 1);
        // Tells the client the level that was just changed on the server.
        SceneManager::sendMessage("user.UserInfoReq");
        tapOn("Button_0");
        pass(1);
        // With the arena closed to him the user stays in the main scene, but the defence lineup
        // opens in both rounds.
        EXPECT_EQ(scene().name(), arenaOpens ? "scenePVP" : "MainScene");
        EXPECT_EQ(text("Team_Main/Text_02"), "防守阵容");
        EXPECT_FALSE(scene().findNode("Notice"));
        // Back to the main scene, where the next round opens the reminder.
        SceneManager::tranforScene(scene_mode::main);
        pass(1);
    }
}

}
