// The league contest, played against a game server on the loopback by a user who has won the first match of
// his entry.
#include "app/support.h"
#include "engine/widgets/scroll_view.h"
#include "foundation/data/global_data.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/user/kept.h"
#include "protocol/actions/items.h"
#include "protocol/actions/rivals.h"
#include "protocol/actions/team.h"
#include "tutorial/guide_manager.h"

namespace {

// The item that a further entry costs once the free one is used. Tests count it twice, at the
// server and in the client's kept data, because the two must agree after a purchase and after an
// entry.
constexpr int ticket = 406020;

class ContestTest : public TownTest {
protected:
    ContestTest()
    {
        GuideManager::guideFinish();
        SceneManager::registerScene(scene_mode::battle, [this](const Value& entry, const Value&) {
            battle = entry;
            return nullptr;
        });
    }

    // What this returns refers to the server's data, so set() on it changes the server. The client
    // learns of it when it asks again, through open() or tellAnew().
    Value panel() { return (*server.user("1"))["league"]["panel"]; } // the server's own

    // The client asks for its data before the scene is entered, since the scene is built from the
    // answers. Calling it again is how a test brings server changes to the screen.
    static void open()
    {
        Actions::LeaguePanelReq();
        Actions::TeamInfoReq();
        Actions::RoleInfoReq();
        Actions::ItemInfoReq();
        SceneManager::tranforScene(scene_mode::league);
        pass(0.6);
    }
    // Replaces the records of the entry. Odd matches are won by 110 to 108 and even ones lost by
    // 110 to 120, so play(4) gives won, lost, won, lost.
    void play(int matches) // every second one is lost
    {
        const Value records = Value::list();
        for (int n = 1; n <= matches; ++n)
            records.push({{"target_name", "七个字的用户名"}, {"target_win", 120}, {"target_failure", 118},
                {"attack_score", 110}, {"defend_score", n % 2 ? 108 : 120}, {"win_flag", n % 2 == 1}});
        panel().set("record_vec", records);
        // An entry holds five matches: play(5) leaves it closed, while play(0) leaves it open
        // without a match.
        panel().set("already_open", matches < 5);
    }

    static bool isShown(std::string_view name) { return stage::runningScene()->get<Widget>(name).visible(); }
    static bool isUsable(std::string_view name)
    {
        return stage::runningScene()->get<Widget>(name).touchable();
    }
    // One row for each match played and one more for what comes next, so play(4) makes five rows
    // and the last index is 4.
    static std::vector<std::shared_ptr<Node>> rows()
    {
        return stage::runningScene()->get<ScrollView>("ScrollView").children();
    }

    const Value won{{"stage", 8001}, {"match", 9}};
    // Stays empty until the battle scene is entered, which is how a test sees that a tap has not
    // led there.
    Value battle; // what the match was entered with
};

TEST_F(ContestTest, ShowsSeasonAndStanding)
{
    open();
    look("contest");
    EXPECT_EQ(text("Game_Text"), "铁血防守");
    EXPECT_EQ(text("Game_Text_02"), "06.08-06.14");
    EXPECT_EQ(text("Text_01_0"), "本赛季主题：铁血防守\n赛季时间：06.08-06.14\n每胜一场都有积分。");
    EXPECT_EQ(text("Slice9_Tactic_Details_Experience_Background_Area_03/Number"), "稳定奖");
    EXPECT_EQ(text("Slice9_Lock_Area/Label_02"), "1/5");
    EXPECT_EQ(text("Slice9_Lock_Area/Label_06"), "1/1");
    EXPECT_EQ(text("Label_03_1"), "9:00~22:00");
    EXPECT_FALSE(isUsable("Button_Start_Game"));
    ASSERT_EQ(rows().size(), 2u);
    EXPECT_FALSE(rows()[0]->get<Widget>("Button_Again_Match_Normal").visible());

    // Counted before the reward is taken. The three new ones must then show up at the server and
    // in the kept data alike, without the scene being opened again.
    const int drinks = server.user("1")->count(403001);
    tapOn("Button_Start_Game_3");
    pass(0.5);
    EXPECT_FALSE(isUsable("Button_Start_Game_3"));
    EXPECT_EQ(text("Slice9_Tactic_Details_Experience_Background_Area_03/Number"), "无");
    EXPECT_EQ(server.user("1")->count(403001), drinks + 3);
    EXPECT_EQ(kept::itemCount(403001), drinks + 3);
}

TEST_F(ContestTest, ShowsWhatTheServerTellsAnew)
{
    play(2);
    open();
    // A number, not the list itself, is kept here, because the rows change when the panel is told
    // anew. Two matches give three rows and the third match must add one while the scene stays
    // open.
    const auto rows = stage::runningScene()->get<ScrollView>("ScrollView").children().size();
    play(3);
    tellAnew(Actions::LeaguePanelReq);
    EXPECT_EQ(stage::runningScene()->get<ScrollView>("ScrollView").children().size(), rows + 1);
}

TEST_F(ContestTest, AnOldThemeAndTimesAreWrittenInFull)
{
    open(); // the week's season has begun
    const Value season = (*server.world())["league"]["season"];
    season.set("show_current_theme", false);
    season.set("theme_id", 6);
    // In seconds: 125 is two minutes and five seconds, shown as 02:05.
    panel().set("cool_time", 125);
    // Seconds since midnight: 72600 is 20 hours and 10 minutes. The scene reads it when it opens,
    // so it has to be set before open().
    global_data::league_match["application_time_end"].set("value", 72600);
    open();
    look("contest-next-theme");
    EXPECT_EQ(text("Text_01_0"),
        "上赛季主题：全能之王\n赛季时间：06.08-06.14\n下赛季主题：三分狂潮，请提前准备阵容。");
    EXPECT_EQ(text("Slice9_Lock_Area/Label_04"), "02:05");
    EXPECT_EQ(text("Label_03_1"), "9:00~20:10");
    // Back to 22:00, which is 79200 seconds and what ShowsSeasonAndStanding expects. The table is
    // global and not part of the fixture, so the checks above are EXPECTs: a failing ASSERT would
    // leave the test before this line.
    global_data::league_match["application_time_end"].set("value", 79200);
    season.set("theme_id", 99);
    open();
    EXPECT_EQ(text("Game_Text"), "争霸赛") << "nobody knows the theme";
}

TEST_F(ContestTest, TheRankingNamesTheBestOnes)
{
    // The score has to place the user fifth. The list counts from 0, so his line is ranking[4],
    // and the same place is shown as 5 in the contest scene.
    panel().set("current_score", 95);
    open();
    EXPECT_EQ(text("Slice9_Tactic_Details_Experience_Background_Area_01/Number"), "5");
    tapOn("Button_Ranking_List");
    const auto& ranking
        = stage::runningScene()->get<ScrollView>("PVP_Leaderboard_Rank_ScrollView").children();
    ASSERT_EQ(ranking.size(), 11u);
    EXPECT_EQ(ranking[4]->get<Widget>("Label_userlevel-01").text(), "积分  95");
}

TEST_F(ContestTest, TheRankingLeadsToTeams)
{
    open();
    tapOn("Button_Ranking_List");
    pass(0.6);
    look("contest-ranking");
    const auto& rows = stage::runningScene()->get<ScrollView>("PVP_Leaderboard_Rank_ScrollView").children();
    tapOn(rows[1]->get<Widget>("MainInterface-HeadPortraits-Background-1"));
    pass(0.5);
    look("contest-rival");
    EXPECT_EQ(text("PVP_Qualifying_Competitor_Information/Label_username"), "老队长");
}

TEST_F(ContestTest, LostMatchesCanBePlayedAgain)
{
    play(4);
    panel().set("rematch_count", 1);
    open();
    look("contest-four");
    EXPECT_EQ(text("Slice9_Lock_Area/Label_06"), "1/2") << "from the third match on there is one more";
    ASSERT_EQ(rows().size(), 5u);
    EXPECT_TRUE(rows()[3]->get<Widget>("Icon_Lose_Status").visible());
    EXPECT_TRUE(rows()[4]->get<Widget>("Button_Search_Rival_Normal").visible());
    // at() counts from 1 and rows() from 0, so this record and rows()[3] are the same lost match.
    // The name is changed after open(), so it is the server that has to find the opponent by it
    // when the button is tapped.
    panel()["record_vec"].at(4).set("target_name", "老队长"); // he can be found
    tapOn(rows()[3]->get<Widget>("Button_Again_Match_Normal"));
    EXPECT_EQ(battle, won);
}

TEST_F(ContestTest, AnEntryIsFreeOrTakesATicket)
{
    // With five matches played the entry is over: the sixth row shows its end instead of the
    // search, and a new entry may begin. The free one is taken first, which brings the count of
    // free entries from 1 to 0.
    play(5);
    open();
    look("contest-over");
    EXPECT_TRUE(rows()[5]->get<Widget>("Label_Over").visible());
    EXPECT_FALSE(rows()[5]->get<Widget>("Button_Search_Rival_Normal").visible());
    EXPECT_EQ(text("Slice9_Players_Avatar_Background_01/Label_02"), "1");
    EXPECT_TRUE(isUsable("Button_Start_Game_3"));
    tapOn("Button_Start_Game");
    pass(0.3);
    look("contest-entered");
    EXPECT_FALSE(isUsable("Button_Start_Game_3")) << "the reward that he has left comes by mail";
    EXPECT_EQ(text("Slice9_Players_Avatar_Background_01/Label_02"), "0");
    EXPECT_EQ(text("Slice9_Lock_Area/Label_02"), "0/5");
    EXPECT_FALSE(isUsable("Button_Start_Game"));
    ASSERT_EQ(rows().size(), 1u);

    // An empty record list alone would count as an open entry, as 0 is less than 5. The next line
    // therefore closes it, and with no free entry left the start button has to offer tickets.
    play(0);
    panel().set("already_open", false);
    const int tickets = server.user("1")->count(ticket);
    open();
    look("contest-start");
    EXPECT_TRUE(isShown("League_Start_Background_0"));
    tapOn("Button_Start_Game");
    pass(0.3);
    look("contest-ticket");
    EXPECT_EQ(text("Text_Times_Value"), "5/5次");
    // The first choice buys a ticket and uses up one of the five purchases. The second one,
    // further down, spends a ticket, which brings the count back to where it began.
    tapOn("Button_Choose_01");
    pass(0.5);
    EXPECT_EQ(kept::itemCount(ticket), tickets + 1);
    tapOn("Button_Start_Game");
    pass(0.3);
    EXPECT_EQ(text("Text_Times_Value"), "4/5次");
    tapOn("Button_Choose_02");
    pass(0.3);
    EXPECT_EQ(server.user("1")->count(ticket), tickets);
    EXPECT_EQ(kept::itemCount(ticket), tickets);
    EXPECT_FALSE(isShown("League_Start_Background_0"));
}

TEST_F(ContestTest, AFoundOpponentIsMetWithFreshPlayers)
{
    for (const Value& role : server.user("1")->list("role", "role_info_vec"))
        role.set("energy", 180);
    server.user("1")->give(403003, 50);
    server.user("1")->info().set("vip_level", 0);
    open();
    tapOn("Button_Search_Rival_Normal");
    pass(0.8);
    look("contest-search");
    EXPECT_FALSE(isShown("Panel_Records")) << "it plays where the button stands";
    tapOn("Button_Close");
    // Closing in the middle of the search must not leave the scene. The lineup comes up only after
    // the further seconds below, so both waits are needed.
    pass(1);
    EXPECT_EQ(stage::runningScene()->name(), "League_layer") << "the search goes on";
    pass(3);
    ASSERT_TRUE(stage::runningScene()->findNode("Button_startGame"));
    EXPECT_TRUE(isShown("Panel_Records"));
    tapOn("Button_startGame");
    pass(0.3);
    // The first tap leads to a question and not to the match. Only the confirmation enters it.
    EXPECT_FALSE(battle) << "they are tired";
    tapOn("Button_Blue_Normal_Define");
    EXPECT_EQ(battle, won);
    // The match won earlier and the new one: the server already holds a record of the opponent
    // when the match is entered.
    EXPECT_EQ(panel()["record_vec"].size(), 2u);
}

}
