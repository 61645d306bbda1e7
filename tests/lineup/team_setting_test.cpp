// The lineup before a match: what it shows of each player, when the match may start, and where its buttons
// lead.
#include "foundation/effects/effect.h"
#include "foundation/user/power.h"
#include "lineup/support.h"
#include "protocol/actions/user.h"
#include "tutorial/guide_manager.h"

namespace {

using TeamSettingTest = LineupTest;

// The colour of the heart, which tells how tired a player is.
std::string heartOf(const Node& place)
{
    // The heart is the first child of "tx", and its clip is named after the colour. Without a
    // child the result is empty, which matches none of the colours expected below.
    const auto& heart = place.get<Node>("tx").children();
    return heart.empty() ? "" : dynamic_cast<Effect&>(*heart.front()).skeleton.clip();
}

TEST_F(TeamSettingTest, ShowsWhoStandsWhereAndHowTiredHeIs)
{
    // The rows lie at the limits: of 200, 121 gives lv and 120 huang, 41 still huang and 40 hong.
    // So the colour changes at 60 and at 20 percent, and the limit itself belongs to the more
    // tired side. The bar shows half the energy, 60.5 for 121.
    const struct {
        int player;
        double energy; // of 200
        std::string card, place, heart;
    } cases[]{
        {centre, 121, "Panel_c/Button_player", "Panel_c", "lv"},
        {100173, 120, "Panel_pf/Button_player", "Panel_pf", "huang"},
        {100008, 41, "Panel_sf/Button_player", "Panel_sf", "huang"},
        {100083, 40, "Panel_sg/Button_player", "Panel_sg", "hong"},
        {100225, 0, "Button_tibu5", "ImageView_LoadingBar_bg_05", "hong"}, // the centre on the bench
        {100209, 200, "Button_tibu1", "ImageView_LoadingBar_bg_01", "lv"},
    };
    for (const auto& row : cases)
        setRole(row.player, "energy", row.energy);
    setRole(100008, "gp_list", Value::list({1}));
    setRole(100083, "role_status", "kUpdateTastics");

    auto& screen = openLineup([] {});
    look("lineup");
    for (const auto& [player, energy, card, place, heart] : cases) {
        EXPECT_EQ(screen.get<Widget>(card).tag(), player);
        EXPECT_EQ(screen.get<Widget>(place).get<LoadingBar>("LoadingBar").percent(), energy / 2) << card;
        EXPECT_EQ(heartOf(screen.get<Widget>(place)), heart) << card;
    }
    EXPECT_EQ(number("Text_01_0"), Global_Config::getTeamZhanDouLi());
    EXPECT_EQ(text("Tactics_second_Half_Name_02"), "二三联防");

    // Restores the players of the table except 100083, whose role_status was set above. The
    // gp_list of 100008 doesn't keep him out.
    screen.oneKeyPower();
    for (const auto& row : cases)
        EXPECT_EQ(heartOf(screen.get<Widget>(row.place)), row.player == 100083 ? "hong" : "lv") << row.card;
}

TEST_F(TeamSettingTest, AMatchStartsOnlyWithinTheSalaryCap)
{
    constexpr int salaries = 4820;
    // The cap is changed on the server, so it has to be requested again before the screen opens. A
    // cap equal to the salaries is still enough.
    server.user("1")->info().set("salary_cap", salaries);
    Actions::UserInfoReq();
    int started = 0;
    openLineup([&] { ++started; });
    tapOn("Button_startGame");
    tapOn("Button_startGame");
    EXPECT_EQ(started, 2) << "a match that couldn't begin can be started again";
    tapOn("Button_close");

    server.user("1")->info().set("salary_cap", salaries - 1);
    Actions::UserInfoReq();
    openLineup([&] { ++started; });
    tapOn("Button_startGame");
    pass(0.5);
    look("over");
    EXPECT_EQ(started, 2);
    // Button_Sure_0 just closes the alert, while Button_Sure leads on to a higher cap. That adds
    // 100, so 4819 becomes 4919, and the next tap starts the match: the count goes from 2 to 3.
    tapOn("Button_Sure_0");
    EXPECT_FALSE(isOpen("Button_Sure_0"));
    tapOn("Button_startGame");
    tapOn("Button_Sure");
    pass(0.5);
    look("cap");
    tapOn("Button_Blue_Normal_0");
    EXPECT_EQ(text("Coins_Numbers"), "4820/4919");
    tapOn("Button_startGame");
    EXPECT_EQ(started, 3);
}

TEST_F(TeamSettingTest, WithoutAMatchTheLineupIsOnlyConfirmed)
{
    // With an empty function there is no match to start, so the button confirms and closes the
    // screen. Coming back from either editor must show the same lineup again.
    openLineup({}, kept::defenceTeam);
    EXPECT_EQ(text("Text_02"), "防守阵容");
    EXPECT_EQ(text("Button_startGame_Text"), "确定");
    for (const char* const editor : {"Button_Change_Team_0", "Tactics_First_Half_Edit"}) {
        tapOn(editor);
        EXPECT_FALSE(isOpen("Button_startGame"));
        tapOn("Button_setting_confirm");
        EXPECT_EQ(text("Text_02"), "防守阵容") << "after " << editor;
    }
    tapOn("Button_startGame");
    EXPECT_FALSE(isOpen("Button_startGame"));
}

TEST_F(TeamSettingTest, TheLadderHasPlayersOfItsOwn)
{
    // The salaries add up to 7 + 5 = 12, taken from this reply and not from the user's own
    // players. The energies 39 and 40 are next to each other, and just one player counts as out.
    const Value players
        = Value::list({{{"role_template_id", centre}, {"energy", 39}, {"salary", 7}, {"rebound", 900}},
            {{"role_template_id", 100173}, {"energy", 40}, {"salary", 5}}});
    const Value places = Value::list({{{"role_template_id", centre}}, {{"role_template_id", 100173}}});
    server.setReply(
        "pve.BackToBackInfoRes", {{"my_role_vec", players}, {"my_team", {{"role_info_vec", places}}}});
    auto& screen = openLineup([] {}, kept::backToBackTeam);
    look("ladder");
    EXPECT_FALSE(screen.get<Widget>("Button_add_strength").visible());
    EXPECT_EQ(text("Coins_Numbers"), "12/5450");
    EXPECT_EQ(number("Text_01_0"),
        Global_Config::getPlayerZhanDouLi(centre, players.at(1))
            + Global_Config::getPlayerZhanDouLi(100173, players.at(2)));
    // The count is looked up as the last child of the button's parent, so it has to be added after
    // the other texts there.
    const auto texts = screen.get<Widget>("Button_add_strength").parent()->children();
    EXPECT_EQ(dynamic_cast<Widget&>(*texts.back()).text(), "已淘汰球员1/8");
    // The list ends after two places, so nobody is small forward and his bar is hidden.
    EXPECT_FALSE(screen.get<Widget>("Panel_sf").get<LoadingBar>("LoadingBar").parent()->visible());
}

TEST_F(TeamSettingTest, LeadsToBothEditors)
{
    openLineup([] {});
    tapOn("Button_Change_Team_0");
    EXPECT_FALSE(isOpen("Button_startGame"));
    EXPECT_TRUE(isOpen("Image_Background_Unselect_0"));
    tapOn("Button_close");

    // The tactics editor opens once its request has succeeded. After a failure the lineup screen
    // stays, and the same button works at the next try.
    server.next({.fail = 1});
    tapOn("Tactics_First_Half_Edit");
    pass(0.5);
    tapOn("Button_Sure");
    EXPECT_TRUE(isOpen("Button_startGame"));
    tapOn("Tactics_First_Half_Edit");
    EXPECT_FALSE(isOpen("Button_startGame"));
    EXPECT_TRUE(isOpen("Tracics_01_Image"));
    tapOn("Button_close");
    tapOn("Button_close");

    openLineup([] {}, kept::innerTrialTeam);
    // For this lineup the button opens no editor and sends no request.
    tapOn("Tactics_First_Half_Edit");
    EXPECT_TRUE(isOpen("Button_startGame"));
    EXPECT_THAT(asked(), testing::IsEmpty());
}

TEST_F(TeamSettingTest, TheTutorialPointsAtWhatComesNext)
{
    using GuideManager::mode;
    // In pve_jrv the length of the list decides: with 5 places the guide leads to the player
    // editor, with 6 straight to the match, though the places after the first are empty in both.
    // An empty target means that no guide is laid over the screen.
    const struct {
        mode before;
        std::size_t places; // in the attacking lineup, empty ones too
        mode after;
        std::string target;
        int nextRow;
    } cases[]{
        {mode::pve_jrv, 5, mode::change_player, "Button_Change_Team_0", 1},
        {mode::pve_jrv, 6, mode::jrv_battle, "Button_startGame", 7},
        {mode::jrv_battle, 10, mode::jrv_battle, "Button_startGame", 7},
        {mode::enter_pve, 7, mode::enter_battle, "Button_startGame", 2},
        {mode::enter_battle, 10, mode::first_finish, "Button_startGame", 1},
        {mode::enter_battle_again, 10, mode::second_finish, "Button_startGame", 1},
        {mode::sanguo_battle, 10, mode::sanguo_battle, "Button_startGame", 1},
        {mode::first_finish, 10, mode::first_finish, "", 1},
    };
    for (const auto& [before, places, after, target, nextRow] : cases) {
        SCOPED_TRACE(int(before));
        GuideManager::state() = {.modeSection = before};
        const Value lineup = Value::list();
        while (lineup.size() < places)
            lineup.push({{"role_template_id", lineup.empty() ? centre : 0}});
        server.setReply("team.TeamInfoRes",
            {{"team_info_vec", Value::list({{{"team_type", "kTeamAttack"}, {"role_info_vec", lineup}}})}});
        auto& screen = openLineup([] {});
        EXPECT_EQ(GuideManager::state().modeSection, after);
        EXPECT_EQ(GuideManager::state().guideID, nextRow);
        EXPECT_EQ(GuideManager::state().guideLayer.expired(), target.empty());
        // The guide is taken away while the state still points to it, since the next row replaces
        // the whole state.
        GuideManager::removeGuide();
        screen.removeSelf();
    }
}

}
