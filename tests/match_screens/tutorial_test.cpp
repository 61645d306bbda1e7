// The tutorial's first league match: the user is led through the panels, and exchanges a player.
#include "engine/widgets/button.h"
#include "match_screens/controls/sub_player_layer.h"
#include "match_screens/controls/sub_tactics_layer.h"
#include "match_screens/controls/substitute_layer.h"
#include "support_overlay.h"
#include "tutorial/guide_manager.h"

namespace {

// Follows the tutorial through its first league match, with plain buttons standing where the match
// scene would have its own. The constructor sets the guide to the section of this match and offers
// it five buttons, which open the tactics, player and substitute panels over the fixture's match.
// The tests then set the guide's place in its script and tap as the user would. Whether a panel is
// open is read from the match, which is paused meanwhile.
class FirstMatchTest : public OverlayTest {
protected:
    FirstMatchTest()
    {
        // The guide's state outlives a test, so what an earlier one left is cleared before the
        // section is chosen.
        GuideManager::state() = {};
        GuideManager::gotoGuide(GuideManager::mode::jrv_battle);
        for (const int team : {0, 1}) {
            // Teams count from 0 and the names from 1. The tactics buttons stand at x 300 and 660,
            // the player buttons at 200 and 760, so none covers another.
            const std::string number = std::to_string(team + 1);
            offer("sceneGame.tacticsButton" + number, {300.0 + 360 * team, 600},
                [this, team] { open<SubTacticsLayer>(match, team); });
            offer("sceneGame.playerButton" + number, {200.0 + 560 * team, 600},
                [this, team] { open<SubPlayerLayer>(match, team); });
        }
        offer("sceneGame.switchButton", {900, 60}, [this] { open<SubstituteLayer>(match); });
    }

    void offer(const std::string& name, Vec2 at, const std::function<void()>& tapped)
    {
        auto& button = ground->make<Button>();
        button.setSize({60, 60});
        button.setPosition(at);
        // One name serves twice: tapOn finds the widget by it, and the guide finds the button it
        // has to point at.
        button.setName(name);
        button.onTap(tapped);
        GuideManager::offer(name, button);
    }

    static void readChat()
    {
        // One tap puts one chat away, and the pause lets the guide take its next step.
        stage::tap(stage::middle());
        pass(0.1);
    }
};

TEST_F(FirstMatchTest, LeadsThroughThePanels)
{
    GuideManager::state().guideID = 7; // where the match takes the tutorial up
    GuideManager::guideScript();
    pass(0.1);
    readChat();
    for (const std::string_view button : {"sceneGame.tacticsButton1", "sceneGame.tacticsButton2"}) {
        // Tried before each target to show that the guide holds back the other buttons.
        tapOn("sceneGame.switchButton");
        EXPECT_FALSE(match.isGamePaused()) << "all but the target is out of reach";
        tapOn(button);
        EXPECT_TRUE(match.isGamePaused());
        readChat();
        tapOn("Close");
    }
    readChat();
    for (const std::string_view button : {"sceneGame.playerButton1", "sceneGame.playerButton2"}) {
        tapOn(button);
        EXPECT_TRUE(match.isGamePaused());
        tapOn("Close");
    }
    // Two chats follow each other here, and each wants its own tap.
    readChat();
    readChat();
    tapOn("sceneGame.switchButton");
    const auto& screen = *stage::runningScene();
    const auto middleOf = [&](std::string_view name) {
        const auto& widget = screen.get<Widget>(name);
        return widget.screenPoint({widget.size().width / 2, widget.size().height / 2});
    };
    look("taught");
    // From one bench place to another: the guide lets the drag happen, but the first of the order
    // stays who he was.
    drag(middleOf("Slice9_Unlock_Area_5"), middleOf("Slice9_Unlock_Area_4"));
    EXPECT_EQ(match.team(0).team_sub_seque[0], &player(0, 0));
    // The next drag takes hold of him at his own place, so he has to be there again.
    pass(0.2); // he flies back
    drag(middleOf("Slice9_Unlock_Area_5"), middleOf("Char_C"));
    // The starter from index 0 now stands at index 5, the bench place of his position.
    EXPECT_EQ(match.team(0).team_sub_seque[5], &player(0, 0));
    look("confirm");
    tapOn("ui-battle-switchPlayer _0");
    EXPECT_FALSE(match.isGamePaused());
    EXPECT_EQ(GuideManager::state().guideID, 5) << "the next row is on the screen";
}

TEST_F(FirstMatchTest, WithoutACentreOnTheBenchThereIsOnlyToConfirm)
{
    // Index 5 is the bench place that belongs to the centre. The match is built afterwards, since
    // it is made from the changed report.
    report.reportPlayers[0][5] = {};
    court::Match shorthanded{{.report = report, .tables = court::Tables::ofGame()}};
    // Starts the lesson at the switch button directly, without the panels that come before it.
    GuideManager::guideMainScene("sceneGame.switchButton");
    open<SubstituteLayer>(shorthanded);
    // No drag is needed first: with nobody to exchange, the confirm button can be reached at once.
    tapOn("ui-battle-switchPlayer _0");
    EXPECT_FALSE(shorthanded.isGamePaused());
}

TEST_F(FirstMatchTest, WhatTheUserOpensByHimselfIsNoLesson)
{
    // As before the jump ball: the hints of the lineup screen have been counted.
    GuideManager::state().guideStep = 4;
    // The same row as in the first test, yet with the step at 4 no lesson may start.
    GuideManager::state().guideID = 7;
    const std::pair<const char*, const char*> panels[]{{"sceneGame.tacticsButton1", "Close"},
        {"sceneGame.playerButton2", "Close"}, {"sceneGame.switchButton", "ui-battle-switchPlayer _0"}};
    for (const auto& [button, close] : panels) {
        tapOn(button);
        EXPECT_TRUE(match.isGamePaused()) << button;
        tapOn(close);
        EXPECT_FALSE(match.isGamePaused()) << button;
        // The state holds the guide's layer weakly, so expired means that none is alive.
        EXPECT_TRUE(GuideManager::state().guideLayer.expired()) << button;
        EXPECT_EQ(GuideManager::state().guideID, 7) << button;
    }
}

}
