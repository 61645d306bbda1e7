// What the user looks up during a match: who plays, and whose tactic is better.
#include "engine/widgets/bars.h"
#include "engine/widgets/image.h"
#include "engine/widgets/text_label.h"
#include "match_screens/controls/sub_player_layer.h"
#include "match_screens/controls/sub_tactics_layer.h"
#include "support_overlay.h"

namespace {

// The cast to a reference throws if the widget is no Image, so a wrong name can't pass as an empty
// picture.
std::string pictureOf(const Widget& image)
{
    return dynamic_cast<const Image&>(image).picture()->name;
}

using LineUpTest = OverlayTest;

TEST_F(LineUpTest, HasAPanelForEachPosition)
{
    court::Team& team = match.team(1);
    court::Player &centre = team.at(0), &guard = team.at(4);
    centre.star = 2;
    centre.level = 100;
    centre.power = 123456;
    centre.train_lv = 15;
    centre.stamina = 15;
    guard.star = 5;
    guard.stamina = 60;
    // The references above still mean the same two players. Panels go by position and not by order
    // in the list: the centre belongs in Panel_5 whether he is first, as in the next test, or
    // last, as here.
    std::swap(team.team_players[0], team.team_players[4]);
    auto& panel = open<SubPlayerLayer>(match, 1);
    EXPECT_TRUE(match.isGamePaused());
    EXPECT_FALSE(panel.get<Widget>("Title_My").visible());
    EXPECT_TRUE(panel.get<Widget>("Title_En").visible());

    const auto &fifth = panel.get<Widget>("Panel_5"), &first = panel.get<Widget>("Panel_1");
    EXPECT_EQ(fifth.get<Widget>("Player_Name").text(), centre.property["name"].text());
    EXPECT_EQ(fifth.get<Widget>("Player_Text").text(), "100");
    EXPECT_EQ(fifth.get<Widget>("Zhanli_Value").text(), "123456");
    // Stars light up to the player's number: with two, the second is visible and the third isn't.
    EXPECT_TRUE(fifth.get<Widget>("Evaluate_Star_02").visible());
    EXPECT_FALSE(fifth.get<Widget>("Evaluate_Star_03").visible());
    EXPECT_TRUE(first.get<Widget>("Evaluate_Star_05").visible());
    EXPECT_EQ(pictureOf(fifth.get<Widget>("Avatar_Quality_Violet_2_Background")),
        "Players-Avatar-Quality-Orange-4-Background-ip.png");
    EXPECT_EQ(pictureOf(fifth.get<Widget>("ui-battle-tiredness-block-1_01")),
        "JRV-Battle-Tiredness-Low-Block-ip.png");
    // A stamina of 15 lights one block, in the picture for low stamina, and 60 lights three.
    EXPECT_FALSE(fifth.get<Widget>("ui-battle-tiredness-block-1_02").visible());
    EXPECT_TRUE(first.get<Widget>("ui-battle-tiredness-block-1_03").visible());
    EXPECT_FALSE(first.get<Widget>("ui-battle-tiredness-block-1_04").visible());
    look("players");

    tapOn("Close");
    EXPECT_FALSE(match.isGamePaused());
    EXPECT_FALSE(stage::runningScene()->find<Widget>("PVP-mainteam"));
}

TEST_F(LineUpTest, LongNamesStayOnTheirCards)
{
    court::Player& centre = player(1, 0);
    // The name is changed in a copy of his own, so that nobody who shares the original properties
    // is renamed.
    centre.property = centre.property.copy();
    centre.property.set("name", "特训·埃斯帕尔多");
    const auto& name = open<SubPlayerLayer>(match, 1).get<Widget>("Panel_5/Player_Name");
    // size() leaves the scale out, so the width on the card is the product of both.
    EXPECT_LT(name.size().width * name.scaleX(), name.parent()->size().width);
}

// As in the replay of a match in which he was challenged.
TEST_F(LineUpTest, TheUsersTeamMayBeTheSecond)
{
    court::Match replay{{.report = report, .tables = court::Tables::ofGame(), .userTeam = 1}};
    EXPECT_TRUE(open<SubPlayerLayer>(replay, 1).get<Widget>("Title_My").visible());
    EXPECT_FALSE(open<SubPlayerLayer>(replay, 0).get<Widget>("Title_My").visible());
    auto& tactics = open<SubTacticsLayer>(replay, 0);
    // Panel_My belongs to the first team even when the user has the second. Only the titles follow
    // the user, so here it holds the opponents' attack and Panel_En his own defence.
    EXPECT_EQ(tactics.get<Widget>("Panel_My").get<Widget>("My_Tactics_Title").text(), "对方进攻战术");
    EXPECT_EQ(tactics.get<Widget>("Panel_En").get<Widget>("My_Tactics_Title").text(), "本方防守战术");
}

// Adds two tactics with known numbers to the game's table. In the first half the first team
// attacks with 901 at level 3 and defends with 902 at level 4; in the second half it defends with
// 901.
class TacticsTest : public OverlayTest {
protected:
    TacticsTest()
    {
        const auto tactic = [](int id, const Value& more) {
            // Copying row 101 fills the columns a test doesn't care about and leaves the original
            // as it is.
            const Value row = global_data::all_tactics[101].copy();
            for (const std::string_view column :
                {"suppress_id1", "suppress_id2", "restrained_id1", "restrained_id2"})
                row.set(column, 0);
            // Comes after the zeros, so that a relation given in more isn't wiped out again.
            for (const auto& [column, value] : more.fields())
                row.set(column, value);
            global_data::all_tactics.set(id, row);
        };
        // This 0.1 is the distance of the verdicts from 100%: 110% for the better tactic and 90%
        // for the other.
        global_data::initial["tacitic_restraint"].set("value", 0.1);
        tactic(901,
            {{"suppress_id2", 204}, {"SG_effect", 1.1}, {"sg_up", 0.05}, {"C_effect", 0.5}, {"c_up", 0}});
        tactic(902, {{"PF_effect", 0.94}, {"pf_up", 0.02}});
        report.tactics[0] = Value::list({Value::list({901, 3, 902, 4}), Value::list({902, 4, 901, 3})});
    }

    void expectVerdict(
        std::string_view panel, std::string_view verdict, std::string_view percent, Colour colour)
    {
        // Both panels use the same names inside, so the panel has to be found first and the labels
        // within it.
        const auto& place = stage::runningScene()->get<Widget>(panel).get<Widget>("Tactics_Dec");
        EXPECT_EQ(place.get<Widget>("Label01").text(), verdict);
        EXPECT_EQ(place.get<Widget>("Label02").text(), percent);
        EXPECT_EQ(place.get<TextLabel>("Label02").style().colour, colour);
    }
};

TEST_F(TacticsTest, SetsTheAttackAgainstTheOthersDefence)
{
    auto& panel = open<SubTacticsLayer>(match, 0);
    look("tactics");
    EXPECT_TRUE(match.isGamePaused());
    // 901 suppresses 204, the tactic with which the others defend.
    expectVerdict("Panel_My", "优势", "110%", {0, 255, 0});
    expectVerdict("Panel_En", "劣势", "90%", {255, 40, 40});
    EXPECT_EQ(panel.get<Widget>("Panel_My").get<Widget>("My_Tactics_Title").text(), "本方进攻战术");
    EXPECT_EQ(panel.get<Widget>("Panel_En").get<Widget>("My_Tactics_Name").text(),
        global_data::all_tactics[204]["tac_name"].text());
    EXPECT_EQ(panel.get<Widget>("Panel_En").get<Widget>("Label_userlevel_01").text(), "5");

    const auto &guard = panel.get<Widget>("Position_02"), &centre = panel.get<Widget>("Position_05");
    // The effect grows with each level after the first: 1.1 + 2 * 0.05 at level 3 makes 1.2.
    EXPECT_EQ(guard.get<Widget>("Value_Per_My").text(), "120%");
    EXPECT_EQ(guard.get<TextLabel>("Value_Per_My").style().colour, (Colour{0, 255, 0}));
    // 46.7 fits a bar that runs from 0.5 to 2.0, since 0.7 / 1.5 is 0.467. The centre's 0.5 is
    // then the bottom of it, hence his 0.
    EXPECT_NEAR(guard.get<LoadingBar>("Value_Background_My/Value_Advanced").percent(), 46.7, 0.1);
    EXPECT_EQ(centre.get<Widget>("Value_Per_My").text(), "50%");
    EXPECT_EQ(centre.get<TextLabel>("Value_Per_My").style().colour, (Colour{255, 0, 0}));
    EXPECT_EQ(centre.get<LoadingBar>("Value_Background_My/Value_Advanced").percent(), 0);
    tapOn("Close");
    EXPECT_FALSE(match.isGamePaused());
}

TEST_F(TacticsTest, SetsTheDefenceOfTheSecondHalfAgainstTheOthersAttack)
{
    // The third quarter belongs to the second half, which brings 901 into the defence.
    match.match_quarter = 3;
    global_data::all_tactics[901].set("suppress_id1", 104);
    global_data::all_tactics[901].set("restrained_id2", 104); // counts more
    auto& panel = open<SubTacticsLayer>(match, 1);
    expectVerdict("Panel_My", "劣势", "90%", {255, 40, 40});
    expectVerdict("Panel_En", "优势", "110%", {0, 255, 0});
    EXPECT_EQ(panel.get<Widget>("Panel_My").get<Widget>("My_Tactics_Title").text(), "本方防守战术");
    EXPECT_EQ(panel.get<Widget>("Panel_En").get<Widget>("My_Tactics_Title").text(), "对方进攻战术");
    // The old panel has to go before the next one opens, because expectVerdict() searches the
    // whole scene by name.
    tapOn("Close");

    // Back in the first half the defence is 902, whose four relations are all 0, so neither side
    // has an advantage.
    match.match_quarter = 2;
    auto& even = open<SubTacticsLayer>(match, 1);
    expectVerdict("Panel_My", "均衡", "100%", {255, 255, 255});
    // These decimals have no exact binary form, yet the sum has to count as even and stay white,
    // neither green nor red.
    const auto& forward = even.get<TextLabel>("Position_04/Value_Per_My"); // 0.94 + 3 * 0.02
    EXPECT_EQ(forward.text(), "100%");
    EXPECT_EQ(forward.style().colour, (Colour{255, 255, 255}));
}

}
