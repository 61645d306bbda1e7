// What stays open about the user's players and things remains true: when the server tells him anew, when an
// answer was lost, and when something is bought above it.
#include "engine/widgets/text_label.h"
#include "foundation/screens/mylib.h"
#include "growth/player_center_main_layer.h"
#include "modes/support.h"
#include "protocol/actions/user.h"
#include "protocol/mode_entries.h"
#include "protocol/support.h"
#include "protocol/support_doubt.h"

namespace {

using Names = std::vector<std::string_view>;

// Holds open screens to what the server knows. Each test opens a screen from a table of cases by a
// list of taps, then lets something happen beneath or above it: news, a lost or late answer, or a
// purchase. Afterwards it checks that the screen still shows the same choice, has led on, or has a
// new price colour. The tables keep the taps in order, since each button exists only after the one
// before it.
constexpr int star = 100005, gpCard = 420015;

class OpenScreensTest : public ModeTest {
protected:
    // The return ends the search at the first card that matches. The roster is filled a while
    // after the scene changes, hence the pass before it is read.
    static void openPlayer()
    {
        SceneManager::tranforScene(scene_mode::player_cover);
        pass(1.5);
        for (const auto& card : *PlayerCenterMainLayer::scrolltb())
            if (card->tag() == star)
                return tapOn(*card);
    }
    static void tapAll(const Names& buttons)
    {
        // Waits before each tap, so that what the previous one opened is there to be found. A
        // scroll view stands for its first entry, so such a list must not be empty.
        for (const std::string_view button : buttons) {
            pass(0.5);
            auto& found = stage::runningScene()->get<Widget>(button);
            const bool isList = found.kind() == WidgetKind::scrollView;
            tapOn(isList ? dynamic_cast<Widget&>(*found.children().front()) : found);
        }
        pass(0.5);
    }
    // Nothing when it isn't in sight.
    static std::string seen(std::string_view name)
    {
        const auto* const label = stage::runningScene()->find<Widget>(name);
        // A node counts as hidden when any of its ancestors is, so the whole way up is checked. A
        // label that is missing gives the same empty text.
        for (const Node* node = label; node; node = node->parent())
            if (!node->visible())
                return "";
        return label ? label->text() : "";
    }
    // Brings the client into doubt and out again, which makes it load everything anew while the
    // screen stays open.
    static void hearAll()
    {
        raiseDoubt();
        EXPECT_TRUE(endDoubt());
        pass(0.5);
    }
};

TEST_F(OpenScreensTest, WhatTheUserHasChosenStays)
{
    // Each case leaves a choice that differs from what the screen shows at first: a tab, a picked
    // item or an amount. Two taps on Button_Add in the bag, for example, must still read 3 of 12
    // afterwards and not start over.
    const struct {
        void (*open)();
        Names taps;
        std::string_view shows;
        std::string what;
    } cases[]{
        {openPlayer, {"Player_Tianfu/Player_Tianfu_Back_03", "New_Info_ScrollView_02/Equipment1_bg"},
            "New_Info_ScrollView_04/Panel_Text/Title", "进阶防守训练书"},
        {openPlayer, {"Equipment2_bg", "Equipment-Icon-level-01"}, "Equipment_Update/Equipment_Title",
            "明星干扰护腕"},
        {openPlayer, {"Icon_Frame_SanGuo1", "Panel_51/Icon_Sanguo_BG"}, "Military_Hero_Name", "诸葛亮"},
        {openPlayer, {"Button_GP", "Image_Part2"}, "Player_GP_Part02/Label_01", "传球"},
        {sceneMainMenu::openSkills, {"ScrollView_20"}, "Military_Hero_Name", "诸葛亮"},
        {sceneMainMenu::openBag, {"Button_Sold", "Button_Add", "Button_Add"}, "Lorder_Cost_Text", "3/12"},
        {sceneMainMenu::openEquip, {"CheckBox_God", "Button_upgrade_01", "Button_Add", "Upgrade_Close_02"},
            "Label_555", "840/270"},
        {sceneMainMenu::openEquip,
            {"CheckBox_God", "Button_upgrade_01", "Background_Icon_01", "Icon_Completed"},
            "Mystical_Equipment_Material/Slice9_Data_Background_03/Text_02", "1/5"},
    };
    for (const auto& [open, taps, shows, what] : cases) {
        SCOPED_TRACE(shows);
        open();
        tapAll(taps);
        // Checked once before the news as well, so that a wrong list of taps isn't mistaken for a
        // lost choice.
        EXPECT_EQ(seen(shows), what);
        // One more diamond gives the server something that has really changed to tell.
        server.user("1")->give(server::id::diamonds, 1);
        hearAll();
        EXPECT_EQ(seen(shows), what);
    }
}

TEST_F(OpenScreensTest, WhatTheServerHasDoneLeadsOnThoughItsAnswerWasLost)
{
    // The card and the fragments are what the third case needs to evolve him.
    server.user("1")->give(gpCard, 1);
    server.user("1")->give(star, 100);
    const struct {
        Names taps;
        std::string_view last, closes;
    } cases[]{
        {{"Equipment2_bg"}, "Button_Blue_Normal_01", "JRV_Player_Equipment_Change"},
        {{"Icon_Frame_SanGuo1"}, "Panel_51/Button_Blue_Normal_01", "JRV_Player_Skill_Change"},
        {{"Button_GP"}, "Button_Act", "Player_GP"},
    };
    for (const auto& [taps, last, closes] : cases) {
        SCOPED_TRACE(closes);
        openPlayer();
        tapAll(taps);
        EXPECT_TRUE(isOpen(closes));
        // The server does what was asked, but the client doesn't hear of it. The layer has to stay
        // open until the state has been loaded again.
        server.next({.cut = true});
        tapOn(last);
        EXPECT_TRUE(isOpen(closes)) << "nobody knows yet";
        // Only after this does the client learn that the thing was done. It then closes the layer
        // as the lost answer would have, and the player's own screen is left.
        confirmOne();
        pass(0.5);
        EXPECT_FALSE(isOpen(closes));
        EXPECT_TRUE(isOpen("player_information_New"));
    }
}

// What it tells is written down at once, and so comes out the same when all is told anew.
TEST_F(OpenScreensTest, ALateAnswerLeadsOnToo)
{
    openPlayer();
    tapAll({"Equipment2_bg"});
    // The answer does come, but later than the client is ready to wait.
    server.next({.delay = 0.2});
    {
        // The braces end the shortened waits right after the tap, so the rest runs at the usual
        // pace.
        const FastWaits fast(3);
        tapOn("Button_Blue_Normal_01");
    }
    // Runs frame by frame until the doubt is settled, since the moment isn't known beforehand.
    while (isInDoubt())
        stage::frame();
    confirmOne();
    pass(0.5);
    EXPECT_FALSE(isOpen("JRV_Player_Equipment_Change"));
    EXPECT_TRUE(isOpen("player_information_New"));
}

TEST_F(OpenScreensTest, APriceIsPaidWithWhatWasExchangedAboveIt)
{
    // Each screen has its own price label, and the same exchange has to reach them all.
    const struct {
        void (*open)();
        Names taps;
        std::string_view price;
    } cases[]{
        {openPlayer, {"Background/PageCut_03"}, "New_Info_ScrollView_05/Coins_Number"},
        {openPlayer, {"Equipment2_bg", "Equipment-Icon-level-01"}, "Equipment_Update/Cost_Number"},
        {openPlayer, {"Icon_Frame_SanGuo1", "Panel_51/Icon_Sanguo_BG"}, "Update_Cost_0"},
        {sceneMainMenu::openSkills, {"ScrollView_20"}, "Update_Cost_0"},
        {sceneMainMenu::openEquip, {"Button_upgrade"}, "Equipment_Update/Cost_Number"},
    };
    for (const auto& [open, taps, price] : cases) {
        SCOPED_TRACE(price);
        // The label is looked up on each call, so a rebuilt screen is judged by its new label. The
        // capture makes a plain copy of the structured binding, which some compilers won't capture
        // directly.
        const auto isRed = [price = price] {
            return stage::runningScene()->get<TextLabel>(price).style().colour == mylib::redColor;
        };
        // Ten coins are too few for any of these prices. The request after it tells the client so
        // before the screen is opened.
        server.user("1")->info().set("coin", 10);
        Actions::currencyReq(Value::list());
        open();
        tapAll(taps);
        EXPECT_TRUE(isRed());
        // The exchange is opened above the waiting screen, which isn't opened anew afterwards. Its
        // price must lose the red by itself.
        tapAll({"Button_gold_add", "Recharge/Button_Buy"});
        confirm();
        tapAll({"Recharge/Button_Close"});
        EXPECT_FALSE(isRed());
    }
}

}
