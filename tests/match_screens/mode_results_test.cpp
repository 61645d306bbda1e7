// What some modes add to the result of a match, or show in its place.
#include "engine/widgets/bars.h"
#include "engine/widgets/text_label.h"
#include "foundation/icons/icon_manager.h"
#include "protocol/mode_entries.h"
#include "support_result.h"

using court::MATCH_MODE;

namespace {

// Time decides what is on view. At 1.5 seconds the general stands alone, 2 seconds later the
// prestige can be read, and 3 more bring the level, although its event came right after end().
TEST_F(ResultTest, AGeneralIsShownBeforeTheVictory)
{
    const Value items = Value::list({{{"item_template_id", 403001}, {"item_count", 1}},
        {{"item_template_id", 500044}, {"item_count", 1}}});
    end({.mode = MATCH_MODE::SANGUO}, {{"award_prestige", 35}, {"item_tempalte_id_vec", items}});
    SceneManager::notifyUpdateUI("new_level_event", 33);
    pass(1.5);
    look("general");
    EXPECT_FALSE(isThere("Reward"));
    EXPECT_FALSE(isThere("Text_Level1_New")) << "it would cover him";
    pass(2);
    EXPECT_EQ(text("Weiwang_Value"), "+35");
    pass(3);
    EXPECT_EQ(text("Text_Level1_New"), "33");
}

TEST_F(ResultTest, LootIsShownOnceAndOnlyInItsMode)
{
    const Value piece{{"res_id", 600002}, {"res_val", 1}}, gold{{"res_id", 1}, {"res_val", 500}};
    SceneManager::keepData("pvp_battle_value", 0);
    end({.mode = MATCH_MODE::Challenge});
    // Name and number are two labels, joined here to check both at once. A kept value of 0 still
    // counts as loot and reads x0.
    EXPECT_EQ(text("Report_Succeed_Value") + text("Report_Succeed_Value_Num"), "小瓶运动饮料x0");
    EXPECT_FALSE(isVisible("Panel_Defended"));

    SceneManager::keepData("pvp_battle_value", 0); // somebody has tried to rob the user
    // 80 to 90 is a defeat. With 0 kept it brings Panel_Defended in place of the victory's panel,
    // and no picture of loot.
    end({.mode = MATCH_MODE::Challenge, .scores = {80, 90}, .clubs = {5, 11}});
    look("defended");
    EXPECT_TRUE(isVisible("Panel_Defended"));
    EXPECT_FALSE(isVisible("Panel_Secceed"));
    EXPECT_FALSE(isVisible("Equipment_Icon"));

    SceneManager::keepData("pvp_battle_value", 12); // and the robbery fails
    end({.mode = MATCH_MODE::Challenge, .scores = {80, 90}});
    // Gold comes first, so the piece has to be found by its res_id and not by its place. The 12
    // kept for the challenge before must not show up here either.
    SceneManager::keepData("pvp_battle_item", Value::list({gold, piece}));
    end({.mode = MATCH_MODE::GOD_EQUIP});
    look("snatched");
    const auto& name = stage::runningScene()->get<TextLabel>("Report_Succeed_Value");
    EXPECT_EQ(name.text(), "疾风之靴·靴面");
    EXPECT_EQ(name.style().colour, IconManager::god_equip_font_color(3));
    EXPECT_EQ(SceneManager::getKeepData("equip_god_item"), piece);

    // Without a piece in the list even a won match ends on Panel_Failed.
    SceneManager::keepData("pvp_battle_item", Value::list({gold}));
    end({.mode = MATCH_MODE::GOD_EQUIP});
    EXPECT_TRUE(isVisible("Panel_Failed"));
    EXPECT_FALSE(isVisible("Panel_Secceed"));
    EXPECT_FALSE(isVisible("Equipment_Icon"));
}

TEST_F(ResultTest, AnArenaVictoryMayBringAChest)
{
    end({.mode = MATCH_MODE::PVP});
    EXPECT_FALSE(isThere("Button_Gift_1"));
    EXPECT_EQ(text("Panel_Content_Data_B/Defeng_Value"), "0") << "nobody has done anything";

    // Kept once for two results: the defeat shows no chest and has to leave the box kept, because
    // the victory after it draws on the same one.
    SceneManager::keepData("reward_box_item", {{"item_template_id", 403001}, {"item_count", 5}});
    end({.mode = MATCH_MODE::PVP, .scores = {80, 90}});
    EXPECT_FALSE(isThere("Button_Gift_1"));
    end({.mode = MATCH_MODE::PVP});
    EXPECT_FALSE(isVisible("Panel_Gifts"));
    EXPECT_EQ(stage::runningScene()->get<Widget>("Gift/Background_Shadow").opacity(), 0)
        << "first he sees that he has won";
    pass(4);
    look("chests");
    tapOn("Button_Gift_2");
    pass(2);
    look("chest");
    // The 5 is the item_count of the kept box.
    EXPECT_EQ(text("Account"), "X5");
    tapOn("Button");
    EXPECT_FALSE(isThere("Account"));
    EXPECT_FALSE(isThere("Button_Gift_2"));
}

// Three frames bring three cards; each bar is full after five.
TEST_F(ResultTest, TheLadderShowsWhoCanGoOn)
{
    // A hidden card gives -1, which no bar can show, so it differs from a visible card whose bar
    // is still at 0.
    const auto shown = [](int card) {
        const std::string name = "Tactics_Update_Scrollview_0" + std::to_string(card);
        const auto& whole = stage::runningScene()->get<Widget>(name);
        return whole.visible() ? whole.get<LoadingBar>("ProgressBar_33").percent() : -1;
    };
    const auto animates
        = [] { return SceneManager::getKeepData(sceneMainMenu::isShowNextAnimation).truth(); };
    const Value players = Value::list({{{"role_template_id", 100013}, {"energy", 80}},
        {{"role_template_id", 100173}, {"energy", 10}}, {{"role_template_id", 100008}, {"energy", 60}}});
    server.setReply("pve.BackToBackInfoRes", {{"my_role_vec", players}});

    end({.mode = MATCH_MODE::BB, .ownPlayers = 3});
    EXPECT_TRUE(animates());
    // Percentages are energy out of 200. 80 makes 40, reached in steps of 8, and 60 makes 30 in
    // steps of 6, while 10 makes 5 and stands there from its first frame. The first row is checked
    // before the loop runs a frame.
    const std::array<std::array<double, 3>, 7> frames{
        {{8, -1, -1}, {16, 5, -1}, {24, 5, 6}, {32, 5, 12}, {40, 5, 18}, {40, 5, 24}, {40, 5, 30}}};
    for (const auto& bars : frames) {
        for (int card = 1; card <= 3; ++card)
            EXPECT_DOUBLE_EQ(shown(card), bars.at(std::size_t(card) - 1));
        stage::frame();
    }
    EXPECT_TRUE(isVisible("Tactics_Update_Scrollview_02/Image_Out"));

    end({.mode = MATCH_MODE::BB, .scores = {80, 90}, .ownPlayers = 3});
    EXPECT_FALSE(animates());
    // After a defeat nothing grows: the third bar is full with no frame run by the test.
    EXPECT_DOUBLE_EQ(shown(3), 30);
    EXPECT_EQ(text("Tactics_Update_Scrollview_03/AtlasLabel_progressbar_num_youhao_0"), "60/200");

    end({.mode = MATCH_MODE::BB, .ownPlayers = 3, .emptySlot = 2});
    // A victory animates again, so the cards need time before the third can stand at 30.
    pass(1);
    EXPECT_DOUBLE_EQ(shown(2), -1);
    EXPECT_DOUBLE_EQ(shown(3), 30) << "the empty place stops nobody behind it";
}

}
