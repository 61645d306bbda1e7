// The older screens of players, which only each other lead to.
#include "foundation/data/global_data.h"
#include "foundation/user/kept.h"
#include "foundation/user/lists.h"
#include "players/red_points.h"
#include "players/support.h"
#include "protocol/actions/items.h"
#include "protocol/actions/team.h"
#include "protocol/actions/user.h"

namespace {

using testing::ElementsAre;

// Opens the older player screens by name and follows the ways between them: the page of a player,
// his attributes, talents, fragments and stars. What a screen shows comes from the kept roles and
// the global tables, and the tests change these in place before opening it. The server holds its
// own state, which reaches the screens through requests. What a layer reports to its opener is
// gathered in told, and asked() tells which requests a tap caused.
class OlderPlayerTest : public PlayerTest {
protected:
    static constexpr int other = 100008; // two stars

    // The screens need the kept roles, so the first call goes by way of the player cover, which
    // loads them. The requests of loading and opening are dropped at the end, and asked() starts
    // from nothing.
    void openOlder(std::string_view name = "TeamPlayerInformation", Value argument = {{"id", star}})
    {
        if (!kept::roles()) {
            SceneManager::tranforScene(scene_mode::player_cover);
            pass(1.5);
        }
        SceneManager::openLayer(
            name, argument, [this](const Value& news) { told.push_back(news.text()); }, -1);
        pass(0.2);
        server.requests();
    }
    static Widget& on(std::string_view name) { return stage::runningScene()->get<Widget>(name); }
    // Walks a copy of the list, since removeSelf takes layers out of the scene's own one. The
    // layers are known by the widgets in them; others stay.
    static void closeAll()
    {
        const auto layers = stage::runningScene()->children();
        for (const auto& layer : layers)
            for (const std::string_view name : {"player_information", "JRV_Player_Information_Attribute",
                     "JRV_Player_Gift_Update", "JRV_Player_Update", "JRV_Player_Update_Success"})
                if (layer->find<Widget>(name))
                    layer->removeSelf();
    }
    // The two buttons are hit by their place and not by name: yes to the right of the middle, no
    // to the left.
    static void confirm(bool yes)
    {
        stage::tap(stage::middle() + Vec2{yes ? 110.0 : -110.0, -140});
        pass(0.3);
    }
    // The words are read before the tap, because the tap closes the notice.
    static std::string alert()
    {
        pass(0.2);
        const std::string words = text("Mention_Text");
        stage::tap(stage::middle() + Vec2{0, -140});
        pass(0.3);
        return words;
    }
    // Gives the difference, which may be negative, so that the server's user ends up with exactly
    // this count. The client doesn't know of it until it asks.
    void have(int id, double count) { server.user("1")->give(id, int(count) - server.user("1")->count(id)); }
};

TEST_F(OlderPlayerTest, EverythingStandsOnOnePage)
{
    openOlder();
    pass(0.7);
    look("older");
    EXPECT_EQ(text("player_information/player_name"), "诺瓦雷克");
    EXPECT_EQ(text("Player_Information_Good_Opinion_Number_0"), fragments(64));
    EXPECT_FALSE(on("button_upgrade/Icon_Prompt_Point_1").visible());

    // This refers to the kept role itself and isn't a copy, so the changes below are what the next
    // opening shows.
    const Value role = kept::role(star);
    role.set("stars", 5);
    role.set("same_role_num", 99999);
    role.set("gp_list", Value::list({420015}));
    role.set("baskball_skill_vec", Value::list());
    SceneManager::keepData("user.GetEastWestMvpInfoRes",
        {{"east_monthly_mvp", {{"mvp_id", star}}}, {"west_weekly_mvp", {{"mvp_id", star}}}});
    closeAll();
    const double attributes = 675;
    openOlder();
    look("older-complete");
    EXPECT_EQ(text("Player_Information_Good_Opinion_Number_0"), "99999/MAX");
    EXPECT_FALSE(on("button_upgrade").visible());
    // With five stars there is nothing left to upgrade: that button is hidden, and the one for the
    // attributes stands 70 further to the right.
    EXPECT_EQ(on("Button_Blue_Normal_Class2_01").position().x, attributes + 70);
    EXPECT_TRUE(on("MVP_1").visible() && on("MVP_2").visible());
    EXPECT_EQ(text("Text_Skill_Name_2"), "无");
}

TEST_F(OlderPlayerTest, ItsButtonsLeadToTheOtherScreensAndBack)
{
    openOlder();
    tapOn("player_information/JRVplayer_Show"); // to what has become of training: nothing that is in the way
    tapOn("Button_Blue_Normal_Class2_01");
    EXPECT_TRUE(isOpen("JRV_Player_Information_Attribute"));
    tapOn("JRV_Player_Information_Attribute/Button_Close");
    pass(0.1);

    tapOn("MainInterface_Button_Add");
    EXPECT_EQ(alert(), "该球员可通过活动获取");
    const Value dropped = global_data::drop_package["231"]["item_id"];
    // Puts the player's fragments among what a stage drops. Before, a notice sent the user to the
    // events; now the stages are asked for, and once they are known the screen of fragments opens.
    dropped.push(star);
    server.next({.fail = 1});
    tapOn("MainInterface_Button_Add");
    EXPECT_THAT(asked(), ElementsAre("pve.JRVStageMapReq"));
    EXPECT_FALSE(isOpen("JRV_Player_Update_Good_Opinion_1136x640"));
    alert();
    tapOn("MainInterface_Button_Add");
    EXPECT_EQ(text("Text_Opinion_Number"), fragments(64));
    tapOn("JRV_Player_Update_Good_Opinion_1136x640/Button_Close");
    // Lists count from one, so size() is the place of the last entry, the one added above. The
    // table is global and has to be put back.
    dropped.removeAt(dropped.size());

    tapOn("player_information/Button_Left_Light_Normal_0");
    pass(0.1);
    EXPECT_NE(text("player_information/player_name"), "诺瓦雷克");
    // The upgrade takes the place of the page, and closing it brings the page back. This round
    // trip isn't reported to the opener: told holds the one word from the last closing.
    tapOn("button_upgrade");
    pass(0.1);
    EXPECT_FALSE(isOpen("player_information"));
    tapOn("Equipment_Button_Close");
    pass(0.1);
    EXPECT_TRUE(isOpen("player_information"));
    tapOn("button_close");
    EXPECT_FALSE(isOpen("player_information"));
    EXPECT_THAT(told, ElementsAre("closed"));
}

TEST_F(OlderPlayerTest, GodPiecesMakeBetterWhatPiecesBeforeThemGive)
{
    openOlder();
    // Piece 1 gives its rebound of 10 and 2 for each level, so level 9 makes 10 + 18 = 28. At
    // level 10 act_value comes on top: 10 + 20 + 5 = 35.
    global_data::equip.set(1, {{"type_id", 1}, {"rebound", 10}, {"value", 2}, {"act_value", 5}});
    global_data::equip.set(2, {{"type_id", 7}, {"grade", 1}, {"dunk", 20}, {"rebound_percentage", 0.1}});
    // The percentages of god pieces are taken from the role's own values, here 105 and 100.
    const Value role = kept::role(star);
    role.set("rebound", 105);
    role.set("dunk", 100);
    const Value usual{{"equip_template_id", 1}, {"level", 9}},
        strong{{"equip_template_id", 1}, {"level", 10}},
        god{{"equip_template_id", 2}, {"level", 3}, {"refine_level", 2}};
    // Puts on the pieces in the order given, opens the attributes, and reads the bonus of one row:
    // 01 is the rebound, 02 the dunk. Closing the layer matters, as the next call must not read
    // the old one.
    const auto bonus = [&](std::initializer_list<Value> worn, std::string_view row = "01") {
        role.set("equipped_info_vec", Value::list(worn));
        openOlder("TeamPlayerPropLayer");
        const std::string words
            = text("Figure_Property_Background_" + std::string(row) + "/Attribute_Numbe_03");
        closeAll();
        return words;
    };
    EXPECT_EQ(bonus({}), "0");
    EXPECT_EQ(bonus({usual}), "28");
    EXPECT_EQ(bonus({strong}), "35");
    // Pieces are added up in the order in which they are worn. The god piece has no rebound of its
    // own, so coming first it finds nothing to raise, and the sum is that of the usual piece.
    EXPECT_EQ(bonus({god, usual}), "28") << "nothing to make better yet";
    // 28 from the usual piece, 6 and 11.6 make 45.6; the fraction is cut off.
    EXPECT_EQ(bonus({usual, god}), "45") << "2, 2 and 2 for three levels, and 0.1105 of 105";
    // The dunk is the god piece's own, so it needs no other piece before it: 27.05, cut to 27.
    EXPECT_EQ(bonus({god}, "02"), "27") << "20, 6, and 0.0105 of 100";
    SceneManager::keepData("user.GetEastWestMvpInfoRes",
        {{"east_monthly_mvp", {{"mvp_id", star}}}, {"west_weekly_mvp", {{"mvp_id", star}}}});
    // One player can hold several titles, and their bonuses add up. The east's monthly one is row
    // 1, the west's weekly one row 4.
    EXPECT_EQ(bonus({}),
        Value(global_data::mvp_buff["1"]["rebound"].number() + global_data::mvp_buff["4"]["rebound"].number())
            .text());
    openOlder("TeamPlayerPropLayer");
    look("older-attributes");
}

TEST_F(OlderPlayerTest, ATalentRisesForGold)
{
    openOlder();
    // The list counts from one, and this refers to the kept talent itself, so its level below is
    // the one after the upgrade.
    const Value talent = kept::role(star)["passive_skill_vec"].at(1); // of level 3
    const double gold = cUserData::user().gold;
    tapOn("Player_Tianfu_Back_01");
    pass(0.2);
    look("older-talent");
    tapOn("JRV_Player_Gift_Update/Button_Blue_Normal_Sure");
    pass(0.1);
    EXPECT_EQ(talent["level"], Value(4));
    EXPECT_EQ(text("Equipment_Level_Number"), "4");
    EXPECT_EQ(text("Player_Tianfu_Level_01"), "Lv.4");
    // The price stands in the row of the level that is left, 3, not in that of the level reached.
    EXPECT_EQ(cUserData::user().gold, gold - global_data::passiveSkill_upgrade_data["3"]["gold"].number());
    server.requests();

    // Around, past a place without a talent.
    kept::role(star)["passive_skill_vec"].removeAt(3);
    cUserData::user().gold = 0;
    // To the left of the first talent comes the last place, which is now empty, so the arrow goes
    // on to the second.
    tapOn("JRV_Player_Gift_Update/Button_Left_Light_Normal");
    pass(0.1);
    const Value second = kept::role(star)["passive_skill_vec"].at(2);
    EXPECT_EQ(
        text("Equipment_name"), global_data::passiveSkill_data[second["skill_template_id"]]["NAME"].text());
    second.set("level", 1);
    closeAll();
    openOlder("TeamPlayerTalentUpgrade", {{"id", star}, {"place", 2}});
    look("older-talent-short");
    tapOn("JRV_Player_Gift_Update/Button_Blue_Normal_Sure");
    EXPECT_EQ(alert(), "金币不足");
    // The gold is looked at when the button is tapped, not when the screen opens, so the same
    // screen now lets the upgrade through.
    cUserData::user().gold = 1e6; // meanwhile some has come in
    tapOn("JRV_Player_Gift_Update/Button_Blue_Normal_Sure");
    EXPECT_EQ(second["level"], Value(2));
    server.requests();

    // The screen is opened afresh for each case, since whether the button can be pressed is
    // settled on opening.
    const auto canPress = [&](int level, int playerLevel, int stars) {
        closeAll();
        second.set("level", level);
        kept::role(star).set("level", playerLevel);
        kept::role(star).set("stars", stars);
        openOlder("TeamPlayerTalentUpgrade", {{"id", star}, {"place", 2}});
        return on("JRV_Player_Gift_Update/Button_Blue_Normal_Sure").touchable();
    };
    // A talent needs both enough level and enough stars of its player: 100 and 5 will do, but
    // level 1 or no stars will not.
    EXPECT_TRUE(canPress(4, 100, 5));
    EXPECT_FALSE(canPress(4, 1, 5));
    look("older-talent-young");
    EXPECT_FALSE(canPress(4, 100, 0));
    // At the highest level neither matters, because the button then just closes the screen and
    // asks for nothing.
    EXPECT_TRUE(canPress(int(global_data::passiveSkill_upgrade_data.size()), 1, 0));
    look("older-talent-highest");
    tapOn("JRV_Player_Gift_Update/Button_Blue_Normal_Sure");
    EXPECT_FALSE(isOpen("JRV_Player_Gift_Update")) << "there is no more";
    EXPECT_THAT(asked(), ElementsAre());
}

TEST_F(OlderPlayerTest, TheTutorialPointsAtHisFirstTalent)
{
    // Opened once without the tutorial, so that the way through the player cover is over before it
    // begins.
    openOlder();
    closeAll();
    // Set before the page opens, because the page starts its guide on opening.
    GuideManager::state() = {.modeSection = GuideManager::mode::gift};
    openOlder();
    look("older-guide");
    EXPECT_FALSE(GuideManager::state().guideLayer.expired());
    tapOn("button_close");
    EXPECT_TRUE(isOpen("player_information")) << "only the talent can be tapped";
    tapOn("Player_Tianfu_Back_01");
    pass(0.3);
    look("older-guide-talent");
    EXPECT_TRUE(GuideManager::isSection(GuideManager::mode::gift_finish)) << "it is above the first level";
}

TEST_F(OlderPlayerTest, AStarIsWrittenDownWhenItsResultIsShown)
{
    const players::StarCost cost = players::starCost(other, 3);
    have(other, cost.fragments);
    // One more than is needed, so that the single one left over shows that just the cost was
    // taken.
    have(cost.material.integer(), cost.materials + 1);
    have(server::id::gold, cost.gold);
    openOlder("TeamPlayerUpgradeLayer", {{"id", other}});
    look("older-star");
    // A copy, because the kept role is changed in place and would give the new values for both
    // sides of the comparison.
    const Value before = kept::role(other).copy();
    tapOn("JRV_Player_Update/Button_Blue_Normal");
    pass(0.2);
    confirm(false);
    EXPECT_THAT(asked(), ElementsAre());
    tapOn("JRV_Player_Update/Button_Blue_Normal");
    pass(0.2);
    confirm(true);
    EXPECT_THAT(asked(), ElementsAre("role.UpgradeRoleQualityReq", "user.UserResValueReq"));
    // The server has raised him already, but the kept role still has two stars: it is changed when
    // the result appears, about two seconds later. Until then the close button doesn't work.
    EXPECT_EQ(kept::role(other)["stars"], Value(2));
    tapOn("Equipment_Button_Close"); // out of order meanwhile
    pass(2);
    look("older-star-result");
    EXPECT_EQ(kept::role(other)["stars"], Value(3));
    EXPECT_EQ(lists::countOf(kept::items(), cost.material), 1);
    EXPECT_EQ(text("Success_Attribute_Before_02"), before["dunk"].text());
    EXPECT_EQ(text("Success_Attribute_After_02"), kept::role(other)["dunk"].text());
    EXPECT_NE(text("Success_Value_Fight_Before"), text("Success_Value_Fight_After"));
    EXPECT_FALSE(on("Player_Head_Before/Player_Stars/Icon_Evaluate_Star_03").visible());
    EXPECT_TRUE(on("Player_Head_After/Player_Stars/Icon_Evaluate_Star_03_2").visible());
    tapOn("JRV_Player_Update_Success/Button_Sure");
    pass(0.1);
    // The opener hears of the change when the result is confirmed, and the page of the player
    // comes up although it wasn't open before.
    EXPECT_THAT(told, ElementsAre("changed"));
    EXPECT_TRUE(isOpen("player_information"));
}

TEST_F(OlderPlayerTest, ItemsStandInForSomeFragments)
{
    const players::StarCost cost = players::starCost(other, 3); // five of 406023 at the most
    ASSERT_GT(cost.substitutes, 0);
    // The cases fix the order of the checks: material, then gold, then fragments. The first lacks
    // material and gold and tells of the material; the second lacks gold and fragments and tells
    // of the gold.
    const struct {
        double fragments, substitutes, materials, gold;
        std::string_view missing;
    } cases[]{
        {cost.fragments, 0, cost.materials - 1, cost.gold - 1, "材料不足"},
        {0, 0, cost.materials, cost.gold - 1, "金币不足"},
        {cost.fragments - 2, 1, cost.materials, cost.gold, "碎片不足"},
        {cost.fragments - cost.substitutes - 1, 99, cost.materials, cost.gold, "碎片不足"},
        {cost.fragments - 2, 2, cost.materials, cost.gold,
            "球员提升星阶后，工资帽会有略微增加。确定继续吗？"},
    };
    openOlder();
    for (const auto& wanted : cases) {
        SCOPED_TRACE(&wanted - cases);
        closeAll();
        have(other, wanted.fragments);
        have(cost.substitute.integer(), wanted.substitutes);
        have(cost.material.integer(), wanted.materials);
        have(server::id::gold, wanted.gold);
        // The counts above were changed on the server, so roles, items and currencies are fetched
        // before the screen opens; otherwise it would judge by those of the case before.
        Actions::RoleInfoReq();
        Actions::ItemInfoReq();
        Actions::currencyReq(Value::list());
        openOlder("TeamPlayerUpgradeLayer", {{"id", other}});
        tapOn("JRV_Player_Update/Button_Blue_Normal");
        EXPECT_EQ(alert(), wanted.missing);
    }
}

}
