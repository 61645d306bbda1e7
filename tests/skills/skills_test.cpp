// Generals' skills, which the user gives to his players and raises, played against a game server on the
// loopback.
#include <algorithm>

#include "engine/widgets/scroll_view.h"
#include "foundation/user/kept.h"
#include "foundation/user/user_data.h"
#include "modes/support.h"
#include "players/team_player_info.h"
#include "protocol/actions/matches.h"
#include "protocol/actions/team.h"
#include "protocol/actions/user.h"
#include "tutorial/follow.h"

using testing::ElementsAre;

namespace {

// Exercises giving skills to players and raising them, in the popup of one player and on the
// screen with all generals. The fixture fetches roles, skills and the stage map before a test
// opens any screen. The tests then compare three things: what the widgets show, what the client
// keeps, and which requests reached the server. The helpers look into `popup` once it is set and
// into the running scene otherwise, so the same calls serve both screens.
constexpr int guard = 100005, forward = 100008, winger = 100006; // they carry 500006, 500008 and 500007

class SkillsTest : public ModeTest {
protected:
    SkillsTest()
    {
        Actions::RoleInfoReq();
        Actions::SkillInfoReq();
        Actions::SanGuoStageMapReq();
    }

    // Replaces `popup` by a new one for this player and finally empties the server's list of
    // requests, so that a later asked() tells what the test itself has caused.
    void open(int player)
    {
        popup = SceneManager::openLayer("TeamPlayerChangeSkill", {{"id", player}}, [](const Value&) {});
        pass(0.1);
        server.requests();
    }
    bool isOpen() const { return popup->onStage(); }
    // Searches the direct children of the scene for a TeamPlayerInfo layer; 0 means that none is
    // there.
    static int shownPlayer() // whose own screen is open
    {
        for (const auto& child : stage::runningScene()->children())
            if (const auto* const layer = dynamic_cast<TeamPlayerInfo*>(child.get()))
                return layer->id.integer();
        return 0;
    }

    // Of the popup, or of the scene when that is the screen with all generals.
    Widget& part(std::string_view name) const
    {
        return (popup ? popup.get() : stage::runningScene().get())->get<Widget>(name);
    }
    std::string says(std::string_view name) const { return part(name).text(); }
    bool shows(std::string_view name) const { return part(name).visible(); }
    void tap(std::string_view name) const { tapOn(part(name)); }
    bool showsDetails() const { return part("SanGuo_Military_Hero").parent()->visible(); }

    const std::vector<std::shared_ptr<Node>>& rows() const
    {
        return part(popup ? "ScrollView" : "ScrollView_20").children();
    }
    // The popup's rows read "skill/general", such as "子午奇袭/魏延", those of the full screen the
    // general alone.
    std::vector<std::string> generals() const
    {
        std::vector<std::string> names;
        for (const auto& row : rows())
            names.push_back(row->get<Widget>(popup ? "Skill_Text" : "Hero_Name").text());
        return names;
    }
    // Compares the end of the name, so "魏延" finds both "魏延" and "子午奇袭/魏延". An unknown name gives
    // an index equal to the number of rows, at which at() throws, so the test fails here and not
    // on a wrong row.
    Widget& rowOf(std::string_view general) const
    {
        const auto names = generals();
        const auto found
            = std::ranges::find_if(names, [&](const auto& name) { return name.ends_with(general); });
        return dynamic_cast<Widget&>(*rows().at(std::size_t(found - names.begin())));
    }
    // Reads the first entry of the player's skills, counted from 1; 0 means that he carries none.
    static int carriedBy(int player)
    {
        return kept::role(player)["baskball_skill_vec"].at(1)["skill_template_id"].integer();
    }
    // What the server says of it is what every screen reads.
    static void expectKeptAsOnServer()
    {
        // A copy, because the request below renews what kept::roles() returns, and the comparison
        // would otherwise be of the new list with itself.
        const Value roles = kept::roles().copy();
        Actions::RoleInfoReq();
        // Compares by position, so the server has to send the roles in the same order both times.
        for (std::size_t n = 1; n <= roles.size(); ++n) {
            const auto skill = [n](const Value& list) {
                return list.at(n)["baskball_skill_vec"].at(1)["skill_template_id"];
            };
            EXPECT_EQ(skill(roles), skill(kept::roles())) << roles.at(n)["role_template_id"].text();
        }
    }

    // Null until open() is called. It is shared, so isOpen() can still ask a popup that has left
    // the stage.
    std::shared_ptr<Node> popup;
};

}

TEST_F(SkillsTest, TheWayLeadsFromThePlayerAndBack)
{
    SceneManager::tranforScene(scene_mode::player_cover);
    pass(1.5);
    std::string told;
    const auto listen = [&](const Value& news) { told = news.text(); };
    SceneManager::openLayer("TeamPlayerInfo", {{"id", forward}}, listen, -1);
    pass(0.1);
    tapOn("Icon_Frame_SanGuo1");
    pass(0.1);
    look("skill-from-player");
    EXPECT_EQ(shownPlayer(), 0);
    // This button takes the skill away from its carrier, which is why the frame on the player's
    // screen is empty afterwards.
    tapOn("Panel_51/Button_Blue_Normal_01");
    pass(0.1);
    look("skill-back");
    EXPECT_EQ(shownPlayer(), forward);
    EXPECT_TRUE(stage::runningScene()->get<Widget>("Icon_Frame_SanGuo1/Nobody_Background").visible());
    tapOn("player_information_New/button_close");
    // The answer function was given to the first player screen. It still gets its answer from the
    // one that came back after the popup.
    EXPECT_EQ(told, "closed");
}

TEST_F(SkillsTest, WhatHeCarriesStandsFirstAndWhatHeCannotCarryLast)
{
    open(guard);
    look("skill-change");
    EXPECT_THAT(generals(),
        ElementsAre("草船借箭/诸葛亮", "七进七出/赵云", "百步穿杨/黄忠", "子午奇袭/魏延", "九伐中原/姜维",
            "神亭酣战/太史慈", "青龙偃月/关羽", "长坂怒吼/张飞", "西凉铁骑/马超", "连环巧计/庞统"));
    // The guard carries this one already, so its row offers to take it off and not to give it.
    EXPECT_TRUE(rowOf("诸葛亮").get<Widget>("Button_Blue_Normal_01").visible());
    EXPECT_FALSE(rowOf("诸葛亮").get<Widget>("Button_Blue_Normal_02").visible());
    EXPECT_EQ(rowOf("姜维").get<Widget>("Player_Name").text(), "瓦尔多罗");

    auto& misfit = rowOf("关羽");
    // The picture opens the details even of a general whom this player cannot carry; it is the
    // button for giving that is locked.
    misfit.get<Widget>("Icon_Sanguo_BG").tap();
    EXPECT_TRUE(showsDetails());
    EXPECT_FALSE(misfit.get<Widget>("Button_Blue_Normal_02").touchable());
    tap("SanGuo_Button_Close_Normal");
    tap("Title_Decorate_Background/Button_Close");
    EXPECT_EQ(shownPlayer(), guard);
    EXPECT_FALSE(isOpen());
}

TEST_F(SkillsTest, TagsAreExplainedWhileHeld)
{
    open(guard);
    // The tag is found by its place, as the last child of the skill's text.
    const Node& tag = *rowOf("赵云").get<Widget>("Skill_Text").children().back();
    const std::size_t before = stage::runningScene()->children().size();
    // The finger stays down until touchEnded. Meanwhile the explanation is one more child of the
    // scene, which the count shows.
    stage::touchBegan(tag.screenPoint({tag.size().width / 2, tag.size().height / 2}));
    frames(2);
    look("skill-tag");
    EXPECT_EQ(stage::runningScene()->children().size(), before + 1);
    stage::touchEnded({});
    frames(1);
    EXPECT_EQ(stage::runningScene()->children().size(), before);
}

TEST_F(SkillsTest, AGivenSkillLeavesItsHolderAndFreesTheFormerOne)
{
    open(forward);
    // The forward has 500008 and the winger 500007, which is 魏延's. One request changes three
    // sides: the forward gets 500007, the winger is left with 0, and 500008 belongs to nobody.
    rowOf("魏延").get<Widget>("Button_Blue_Normal_02").tap();
    EXPECT_THAT(asked(), ElementsAre("skill.ActivateSkillReq"));
    EXPECT_EQ(carriedBy(forward), 500007);
    EXPECT_EQ(carriedBy(winger), 0);
    EXPECT_EQ(kept::skill(500007)["role_template_id"], forward);
    EXPECT_EQ(kept::skill(500008)["role_template_id"], 0);
    EXPECT_EQ(shownPlayer(), forward);
    EXPECT_FALSE(isOpen());
    expectKeptAsOnServer();

    // The popup closes itself after a gift, so each further step opens a new one.
    open(forward);
    EXPECT_TRUE(shows("Panel_51/Button_Blue_Normal_02")) << "nobody carries his own one now";
    EXPECT_FALSE(shows("Panel_51/Player_Name"));
    tap("Panel_51/Button_Blue_Normal_02");
    EXPECT_EQ(carriedBy(forward), 500008);
    open(forward);
    tap("Panel_51/Button_Blue_Normal_01");
    EXPECT_EQ(carriedBy(forward), 0);
    expectKeptAsOnServer();
}

TEST_F(SkillsTest, ARefusedGiftChangesNothing)
{
    open(forward);
    // Copied before the tap; a mere reference to the kept list would equal itself whatever
    // happened to it.
    const Value before = kept::skills().copy();
    server.next({.fail = 1});
    rowOf("魏延").get<Widget>("Button_Blue_Normal_02").tap();
    EXPECT_EQ(kept::skills(), before);
    EXPECT_EQ(carriedBy(forward), 500008);
    // A refusal leaves the popup where it was, and the player's screen does not come back.
    EXPECT_TRUE(isOpen());
    EXPECT_EQ(shownPlayer(), 0);
}

TEST_F(SkillsTest, APlayersOwnGeneralIsSoughtOnTheMap)
{
    open(100060);
    look("skill-unknown");
    // The user does not have this general yet: his level reads 0, his picture opens no details,
    // and the button that otherwise gives the skill leads to the places where he can be won.
    EXPECT_EQ(says("Panel_51/Level_Number"), "0");
    EXPECT_EQ(says("Panel_51/Button_Text_01"), "获取途径");
    tap("Panel_51/Icon_Sanguo_BG");
    EXPECT_FALSE(showsDetails());
    tap("Panel_51/Button_Blue_Normal_02");
    pass(0.1);
    look("skill-sources");
    EXPECT_EQ(text("Player_Good_Opinion_Name"), "许褚/裸衣血战");
    EXPECT_EQ(text("Player_Training_Button_0/Player_Training_Number_02"), "?");
    EXPECT_FALSE(stage::runningScene()->get<Widget>("Player_Training_Button_02").visible());
    tapOn("Player_Training_Button_0/Icon_Equip_Outline1");
    pass(1);
    // Tapping a source changes the scene to the map, with this general already sought there.
    EXPECT_EQ(SceneManager::state().cur_mode, scene_mode::pve_SANGUO);
    EXPECT_TRUE(text("Label_tarvens").ends_with("许褚")) << text("Label_tarvens");
}

TEST_F(SkillsTest, WithoutAGeneralOfHisOwnTheListIsLonger)
{
    open(guard);
    // Measured with a player who has Panel_51, as the height to compare with; without that panel
    // the list takes up more room.
    const double usual = part("ScrollView").size().height;
    tap("Title_Decorate_Background/Button_Close");
    open(centre);
    look("skill-no-own");
    EXPECT_FALSE(popup->find<Widget>("Panel_51"));
    EXPECT_GT(part("ScrollView").size().height, usual);
}

TEST_F(SkillsTest, SoulsAndGoldRaiseASkill)
{
    // Changed in the client's copy alone. The refusals up to asked() below come from the client
    // itself, without any request.
    kept::skill(500006).set("soul_num", 0);
    open(guard);
    tap("Panel_51/Icon_Sanguo_BG");
    look("skill-detail");
    tap("SanGuo_Button_Normal");
    EXPECT_EQ(toast(), "将魂不足");
    pass(3);
    // The souls that were lacking above are lacking still, yet now the gold is named: it is
    // checked before the souls.
    cUserData::user().gold = 0;
    tap("SanGuo_Button_Normal");
    EXPECT_EQ(toast(), "金币不足");
    pass(3);
    // Gold and souls are both short here, but the highest level is named, so that check comes
    // before the other two.
    kept::skill(500006).set("level", 10);
    rowOf("诸葛亮").get<Widget>("Icon_Sanguo_BG").tap();
    EXPECT_EQ(says("Label_Level"), "MAX");
    EXPECT_EQ(says("Update_Cost_0"), "0");
    tap("SanGuo_Button_Normal");
    EXPECT_EQ(toast(), "等级已满");
    EXPECT_THAT(asked(), ElementsAre());

    // Fetches gold and skills from the server again, over the values that were changed by hand
    // above.
    Actions::currencyReq(Value::list());
    Actions::SkillInfoReq();
    rowOf("魏延").get<Widget>("Icon_Sanguo_BG").tap(); // 70 of 80 to the next level
    server.requests();
    tap("SanGuo_Button_Normal");
    EXPECT_THAT(asked(), ElementsAre("skill.UpgradeSkillReq", "user.UserResValueReq"));
    pass(0.5);
    look("skill-raised");
    // The 10 points that were lacking lead to level 5, where the count starts again at 0 of 120.
    EXPECT_EQ(says("Military_Hero_Level_Number"), "5");
    EXPECT_EQ(says("Label_Level"), "0/120");
    EXPECT_EQ(says("Jianghun_Number"), "13");
    // The new level has to arrive in the details, in the row behind them and in the kept role of
    // the winger, who carries this skill.
    EXPECT_EQ(rowOf("魏延").get<Widget>("Level_Number").text(), "5");
    EXPECT_EQ(says("Panel_51/Level_Number"), "4") << "another general's";
    EXPECT_EQ(kept::role(winger)["baskball_skill_vec"].at(1)["level"], 5);
}

TEST_F(SkillsTest, TheTutorialPointsAtTheGift)
{
    // Starts from an empty guide state, so that nothing an earlier test did there decides which
    // section comes next.
    GuideManager::state() = {};
    GuideManager::gotoGuide(GuideManager::mode::skill);
    open(forward);
    EXPECT_FALSE(GuideManager::state().guideLayer.expired());
    // Opening the popup already moves the guide on to its last section, and the list is locked so
    // that the user can only follow.
    EXPECT_TRUE(GuideManager::isSection(GuideManager::mode::skill_end));
    EXPECT_FALSE(part("ScrollView").touchable());
    popup->removeSelf();

    GuideManager::gotoGuide(GuideManager::mode::skill);
    open(guard);
    // The guard already carries the skill that the guide points at. The popup closes as after a
    // gift, but nothing is sent.
    followGuide();
    EXPECT_FALSE(isOpen());
    EXPECT_THAT(asked(), ElementsAre()) << "he keeps his own general's skill";
}

TEST_F(SkillsTest, AllGeneralsAreListed)
{
    SceneManager::tranforScene(scene_mode::skill);
    pass(0.5);
    look("generals");
    const auto names = generals();
    EXPECT_THAT(std::vector(names.begin(), names.begin() + 12),
        ElementsAre("诸葛亮", "魏延", "姜维", "赵云", "黄忠", "关羽", "马超", "庞统", "太史慈", "张飞",
            "鲁肃", "陆逊"))
        << "carried ones, owned ones, others; guards first";
    // The ten generals before 鲁肃 in the order above are the ones that the user owns.
    EXPECT_EQ(says("Skills_Number"), "10");
    EXPECT_TRUE(rowOf("魏延").get<Widget>("Icon_Generals_Skills_Already_Possession").visible());
    EXPECT_FALSE(rowOf("赵云").get<Widget>("Icon_Generals_Skills_Already_Possession").visible());

    rowOf("魏延").tap();
    look("general");
    server.requests();
    tap("SanGuo_Button_Normal");
    EXPECT_EQ(rowOf("魏延").get<Widget>("Label_Level").text(), "5");
    EXPECT_EQ(rowOf("魏延").get<Widget>("Military_Soul_Number").text(), "13");
    server.requests();
    server.next({.fail = 1});
    pass(0.3); // sooner it would count as a double tap
    tap("SanGuo_Button_Normal");
    // The second request fetches gold and the like anew, and it follows the refused raise just as
    // it follows a successful one.
    EXPECT_THAT(asked(), ElementsAre("skill.UpgradeSkillReq", "user.UserResValueReq")) << "refused or not";
    EXPECT_EQ(says("Slice9_Favor_Advanced_Background/Label_Level"), "0/120");
}

TEST_F(SkillsTest, TriesAreTold)
{
    // 柴桑 is the only city on the map. Two of its guardians are beaten, and who comes next is known.
    const auto tries = [this](int beaten, std::string_view general) {
        // Written into the kept answer about the map, whose first and only entry is this city; the
        // server is not told.
        SceneManager::getKeepData("SanGuoStageMapRes")["stage_info_vec"].at(1).set("stage_progress", beaten);
        SceneManager::getKeepData("SanGuoStageMapRes")["stage_info_vec"].at(1).set("stage_action_count", 120);
        rowOf(general).tap();
        // Read before the sources are closed, since the label is looked up in the running scene.
        // Closing them uncovers the rows for the next call.
        const std::string left = text("Player_Training_Button_0/Player_Training_Number_02");
        tapOn("Panel_Sources/Button_Close");
        return left;
    };
    SceneManager::tranforScene(scene_mode::skill);
    pass(0.5);
    EXPECT_EQ(tries(2, "黄盖"), "2");
    EXPECT_EQ(tries(2, "周瑜"), "3");
    // With only one guardian beaten 周瑜 is out of reach, so a question mark stands in place of the
    // 3 from the line before.
    EXPECT_EQ(tries(1, "周瑜"), "?");
}
