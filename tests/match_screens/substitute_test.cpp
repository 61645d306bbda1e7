// The user drags players onto each other to exchange them.
#include "engine/widgets/button.h"
#include "match_screens/controls/substitute_layer.h"
#include "support_overlay.h"

namespace {

using testing::ElementsAre;

// Drags players between the ten places of the substitute overlay and checks the resulting order of
// the report, the hints shown during a drag, and places without a player. A test opens the overlay
// on a match and stores it in overlay, which panelAt needs before it can search. home finds its
// places through the running scene, so it too works once the overlay is open. order reads the
// fixture's own match, not one that a test builds for itself.
class SubstituteTest : public OverlayTest {
protected:
    static Vec2 home(int slot) // 1 to 10
    {
        // Slot n stands at index n - 1. The bench places count down, so slot 6 is
        // Slice9_Unlock_Area_5 and slot 10 is Slice9_Unlock_Area_1. A slot outside 1 to 10 makes
        // at() throw.
        constexpr std::array<std::string_view, 10> names{"Char_C", "Char_PF", "Char_SF", "Char_SG", "Char_PG",
            "Slice9_Unlock_Area_5", "Slice9_Unlock_Area_4", "Slice9_Unlock_Area_3", "Slice9_Unlock_Area_2",
            "Slice9_Unlock_Area_1"};
        const auto& place = stage::runningScene()->get<Widget>(names.at(std::size_t(slot) - 1));
        return place.screenPoint({place.size().width / 2, place.size().height / 2});
    }

    // The slots in which the report has those who are to play now.
    std::vector<int> order() const
    {
        std::vector<int> slots;
        for (const court::Player* player : match.team(0).team_sub_seque)
            slots.push_back(player->player_id % 100);
        return slots;
    }

    SkillPanel& panelAt(int slot) const
    {
        // A card is recognised by its centre lying within 1 of the middle of the slot. The
        // returned panel belongs to the card and not to the place, so fetch it before a drag moves
        // the card away.
        for (const auto& child : overlay->get<Widget>("Battle_JRV_Change").children())
            if (auto* const card = dynamic_cast<Draggable*>(child.get()))
                if (vec::distance(
                        card->screenPoint({card->size().width / 2, card->size().height / 2}), home(slot))
                    < 1)
                    return dynamic_cast<SkillPanel&>(*card->children().front());
        throw std::runtime_error("no panel at home");
    }

    SubstituteLayer* overlay = nullptr;
};

TEST_F(SubstituteTest, ExchangesThoseOfOnePosition)
{
    overlay = &open<SubstituteLayer>(match);
    look("substitute");
    EXPECT_TRUE(match.isGamePaused());
    // None of these three may change the order: a player onto another position, onto the bench
    // place of another position, and onto a point 40 away from his own middle.
    drag(home(1), home(2));
    drag(home(1), home(7));
    drag(home(1), {home(1).x, home(1).y - 40});
    EXPECT_THAT(order(), ElementsAre(1, 2, 3, 4, 5, 6, 7, 8, 9, 10));
    // The partners are five slots apart: 1 goes with 6, and 4 with 9, in whichever direction the
    // card is dragged.
    drag(home(1), home(6));
    drag(home(9), home(4));
    EXPECT_THAT(order(), ElementsAre(6, 2, 3, 9, 5, 1, 7, 8, 4, 10));
    look("substituted");
    tapOn("Button_557");
    look("rules");
    EXPECT_EQ(text("Text_Total_Title"), "阵容配置变更说明");
    tapOn("Button_4");
    EXPECT_FALSE(stage::runningScene()->find<Widget>("Text_Total_Title"));
    tapOn("ui-battle-switchPlayer _0");
    EXPECT_FALSE(match.isGamePaused());
    EXPECT_FALSE(stage::runningScene()->find<Widget>("Char_C"));

    simulation::TurnRecord record;
    match.team(0).manuelSubstitute(record);
    // Stops the test here if the size is wrong, since the next line reads the second change.
    ASSERT_EQ((*record.subs)[0].size(), 2U);
    EXPECT_EQ((*record.subs)[0][1].in, 9);
}

TEST_F(SubstituteTest, ShowsWhereAPlayerCanGo)
{
    overlay = &open<SubstituteLayer>(match);
    // Taken before the touch begins, while the cards still lie at home, where panelAt looks for
    // them.
    SkillPanel &dragged = panelAt(8), &partner = panelAt(3), &other = panelAt(7);
    stage::touchBegan(home(8));
    // Off the middle on purpose: the partner has to light up although the finger is not exactly on
    // his centre.
    stage::touchMoved(home(3) + Vec2{30, -50});
    pass(0.1);
    look("dragging");
    EXPECT_EQ(other.opacity(), 128);
    EXPECT_EQ(partner.opacity(), 255);
    EXPECT_TRUE(partner.glow.visible());
    EXPECT_TRUE(dragged.glow.visible());
    stage::touchMoved(home(2));
    pass(0.1);
    EXPECT_FALSE(partner.glow.visible());

    // Keeps the layer alive after it leaves the scene, so that the panel references can still be
    // read below.
    const auto kept = overlay->shared_from_this();
    overlay->removeSelf(); // takes the touch away
    EXPECT_EQ(other.opacity(), 255);
    EXPECT_THAT(order(), ElementsAre(1, 2, 3, 4, 5, 6, 7, 8, 9, 10));
}

TEST_F(SubstituteTest, NobodyComesFromAnEmptyPlace)
{
    // Index 7 is slot 8, which stays in the list with nobody in it. Shortening the list to 9 takes
    // slot 10 away altogether. The match is built after both changes, because it is made from this
    // report.
    report.reportPlayers[0][7] = {};
    report.reportPlayers[0].resize(9);
    court::Match thin(
        {.report = report, .tables = court::Tables::ofGame(), .mode = court::MATCH_MODE::SANGUO});
    overlay = &open<SubstituteLayer>(thin);
    EXPECT_FALSE(panelAt(8).parent()->visible());
    // From an empty place, onto an empty place, and onto a missing one. Both pairs, 8 with 3 and 5
    // with 10, share a position, so the absence of a player is what has to stop the exchange.
    drag(home(8), home(3));
    drag(home(3), home(8));
    drag(home(5), home(10));
    EXPECT_EQ(thin.team(0).team_sub_seque[2]->player_id, 100003);
    EXPECT_EQ(
        overlay->get<Button>("ui-battle-switchPlayer _0").picture()->name, "SanGuo-Battle-Confirm-ip.png");
}

}
