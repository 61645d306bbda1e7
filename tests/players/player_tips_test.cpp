// The card of a player who is on offer.
#include "engine/widgets/text_label.h"
#include "foundation/data/global_data.h"
#include "modes/support.h"

namespace {

class PlayerTipsTest : public ModeTest {
protected:
    static void open(int player)
    {
        SceneManager::openLayer("playertips_layer", {{"id", player}}, {}, 1);
        pass(0.2);
    }
    // Looks at the widget's own flag and not at its parents, so a widget in a hidden panel can
    // still count as shown.
    static bool shown(std::string_view name) { return stage::runningScene()->get<Widget>(name).visible(); }
};

TEST_F(PlayerTipsTest, ACardIsShownAsOneFirstGetsIt)
{
    // The expected values are read from the card itself where they can be, so the test follows the
    // data.
    const Value card = global_data::player_data["100002"]; // one star, two positions
    open(100002);
    look("player-tips");
    EXPECT_EQ(text("Honour_Shop_02/Player_Name"), "亚德温");
    EXPECT_EQ(text("Honour_Shop_02/Player_Attr"), "控卫/分卫");
    EXPECT_TRUE(shown("Honour_Shop_02/Evaluate_Star_01"));
    EXPECT_FALSE(shown("Honour_Shop_02/Evaluate_Star_02"));
    EXPECT_EQ(text("Figure_Property_Background_08/Attribute_Number"), card["pass"].text());
    EXPECT_FALSE(shown("Icon_Allround")) << "he has three tags";

    const auto& tag = stage::runningScene()->get<Widget>("Icon_Control");
    const std::size_t plain = tag.children().size();
    const Vec2 finger = tag.screenPoint({10, 10});
    // The touch is begun and ended in two steps, as the explanation hangs on the tag only while
    // the finger is down. It is counted as one more child, gone again in the frame after the
    // release.
    stage::touchBegan(finger);
    frames(1);
    look("player-tips-tag");
    EXPECT_EQ(tag.children().size(), plain + 1);
    stage::touchEnded(finger);
    frames(1);
    EXPECT_EQ(tag.children().size(), plain);
    tapOn("Button_back");
    EXPECT_FALSE(isOpen("Honour_Shop_02"));
}

TEST_F(PlayerTipsTest, WhatAPlayerLacksLeavesNoTrace)
{
    const Value card = global_data::player_data["100004"];
    // The card is shared with other tests in the same run, so the stars are remembered here and
    // put back at the end. They are set to 0 before opening, as the layer reads them when it is
    // built.
    const int stars = card["start_star"].integer();
    card.set("start_star", 0);
    open(100004); // one position, two talents and two tags
    look("player-tips-less");
    EXPECT_EQ(text("Honour_Shop_02/Player_Attr"), "分卫");
    EXPECT_FALSE(shown("Skill_Button_03") || shown("Icon_Defender"));
    EXPECT_FALSE(shown("Honour_Shop_02/Evaluate_Star_01"));
    card.set("start_star", stars);
}

}
