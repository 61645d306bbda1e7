// The tactics editor: which tactics go where, and what becomes of them.
#include <map>

#include "lineup/support.h"
#include "lineup/team_record.h"
#include "lineup/team_zhan_shu_choice_layer.h"
#include "protocol/actions/matches.h"
#include "protocol/actions/team.h"
#include "server/few_tactics.h"
#include "tutorial/guide_manager.h"

namespace {

using GuideManager::mode;

// The user knows 101 to 103, 201 and 202, which come first in their panels. His lineup plays 101 and 201,
// later 103 and 202.
const std::map<int, std::string> cells{{101, "Tracics_01_Image"}, {102, "Tracics_02_Image"},
    {104, "Tracics_04_Image"}, {201, "Tracics_01_Image"}, {202, "Tracics_02_Image"}};

class TeamZhanShuChoiceTest : public LineupTest {
protected:
    TeamZhanShuChoiceTest()
    {
        knowFewTactics(*server.user("1"));
        GuideManager::state().guideCount = 0;
    }

    TeamZhanShuChoiceLayer& open(std::string_view type = kept::attackTeam)
    {
        EXPECT_TRUE(Actions::TeamInfoReq() && Actions::TacticsInfoReq() && Actions::BackToBackInfoReq());
        editor = SceneManager::openLayer<TeamZhanShuChoiceLayer>([] {}, type).get();
        pass(0.1);
        asked();
        return *editor;
    }

    // Both panels name their cells alike, 101 and 201 both being Tracics_01_Image, so the search
    // starts in the panel of the tactic's kind: the first below 200, otherwise the second. A
    // tactic that isn't in cells makes at() throw.
    void dragTo(int tactic, int slot) const
    {
        const auto middle = [](const Node& node) {
            return node.screenPoint({node.size().width / 2, node.size().height / 2});
        };
        const Node& panel = *editor->get<Node>("Background_Top").children().at(tactic < 200 ? 0 : 1);
        const std::string image = "Background_Bottom/Tracics_0" + std::to_string(slot) + "_Image";
        drag(middle(panel.get<Node>(cells.at(tactic))), middle(editor->get<Node>(image)));
        pass(0.3);
    }

    // In the order of slots 1 to 4: attack and defence of the first half, then of the second.
    static std::vector<std::string> chosen()
    {
        return {text("Label_Exp"), text("Label_Exp_Need"), text("Label_Exp_0"), text("Label_Exp_Need_0")};
    }

    // Reads the stored lineup, not what the editor shows. In kept(kept::attackTeam) the name
    // before :: is looked up among namespaces and types, so this function doesn't hide the
    // namespace.
    static std::vector<int> kept(std::string_view type)
    {
        std::vector<int> ids;
        for (const Value& tactic : lineup::team(type)["tactics_info_vec"])
            ids.push_back(tactic["tactics_id"].integer());
        return ids;
    }

    TeamZhanShuChoiceLayer* editor = nullptr;
};

TEST_F(TeamZhanShuChoiceTest, TacticsGoWhereTheirKindIsPlayed)
{
    // Slots 1 and 3 take tactics below 200. So 102 on slot 2 and 201 on slot 3 leave everything as
    // it was, while 101 may fill slot 3 although slot 1 has it already.
    const struct {
        int tactic, slot;
        std::vector<std::string> then;
    } cases[]{
        {102, 1, {"外线投射", "半场盯人", "挡拆进攻", "二三联防"}},
        {102, 2, {"强攻内线", "半场盯人", "挡拆进攻", "二三联防"}},
        {101, 3, {"强攻内线", "半场盯人", "强攻内线", "二三联防"}}, // in both halves
        {201, 3, {"强攻内线", "半场盯人", "挡拆进攻", "二三联防"}},
        {104, 1, {"强攻内线", "半场盯人", "挡拆进攻", "二三联防"}}, // he doesn't know it
    };
    for (const auto& wanted : cases) {
        open();
        dragTo(wanted.tactic, wanted.slot);
        EXPECT_EQ(chosen(), wanted.then) << wanted.tactic << " to " << wanted.slot;
        editor->removeSelf();
    }
}

TEST_F(TeamZhanShuChoiceTest, ThatTheyAreSavedLeadsBack)
{
    open(kept::defenceTeam);
    // Nothing was changed, yet confirming sends a request, unlike in the player editor. When that
    // fails the editor stays and the lineup isn't fetched again.
    server.next({.fail = 1});
    tapOn("Button_setting_confirm");
    EXPECT_THAT(asked(), testing::ElementsAre("team.SaveTeamInfoReq"));
    EXPECT_FALSE(isOpen("Button_startGame"));
    pass(0.5);
    tapOn("Button_Sure");
    pass(0.5);

    dragTo(101, 1);
    tapOn("Button_setting_confirm");
    EXPECT_THAT(asked(), testing::ElementsAre("team.SaveTeamInfoReq", "team.TeamInfoReq"));
    EXPECT_EQ(text("Text_02"), "防守阵容");
    // The drag set just the first of the four. The other three are what the lineup had before and
    // are saved along with it.
    EXPECT_EQ(kept(kept::defenceTeam), (std::vector{101, 202, 101, 201}));
    EXPECT_EQ(lineup::team(kept::defenceTeam)["role_info_vec"].size(), 10U) << "the players stay";
}

TEST_F(TeamZhanShuChoiceTest, WhatIsNotSavedYetStaysWhenHisTacticsAreToldAnew)
{
    open();
    dragTo(102, 1);
    // The new level makes the answer differ from what the editor was opened with. The dragged 102
    // must stay in slot 1 and not give way to the stored 101.
    server::find(server.user("1")->list("tactics", "tactics_info_vec"), "tactics_id", 101).set("level", 9);
    tellAnew([] { Actions::TacticsInfoReq(); });
    EXPECT_EQ(chosen(), (std::vector<std::string>{"外线投射", "半场盯人", "挡拆进攻", "二三联防"}));
}

// What every team plays before it learns anything can be kept, but isn't offered.
TEST_F(TeamZhanShuChoiceTest, WhatALineupHasIsSavedAgain)
{
    // Copies of a Value share what they hold, so setting the list here changes the server's
    // record. It has two tactics for four slots: the missing ones are shown as not set and saved
    // as 0.
    const Value ladder = server.user("1")->records["pve"]["ladder"]["my_team"];
    ladder.set("tactics_info_vec", Value::list({{{"tactics_id", 300}}, {{"tactics_id", 201}}}));
    open(kept::backToBackTeam);
    EXPECT_EQ(chosen(), (std::vector<std::string>{"自由进攻", "半场盯人", "未设置", "未设置"}));
    look("tactics_missing");
    tapOn("Button_setting_confirm");
    EXPECT_THAT(asked(), testing::ElementsAre("pve.SaveBBTeamInfoReq", "pve.BackToBackInfoReq"));
    EXPECT_EQ(kept(kept::backToBackTeam), (std::vector{300, 201, 0, 0}));
}

TEST_F(TeamZhanShuChoiceTest, TheTabsShowEitherKind)
{
    // A hidden panel counts as 0. Two panels stand at a quarter and three quarters of the width, a
    // single one in the middle.
    const auto shown = [this] {
        std::vector<double> places;
        for (const auto& panel : editor->get<Node>("Background_Top").children())
            places.push_back(panel->visible() ? panel->position().x : 0);
        return places;
    };
    open();
    const double width = editor->get<Node>("Background_Top").size().width;
    EXPECT_EQ(shown(), (std::vector{width / 4, width * 3 / 4}));
    tapOn("Table_2");
    EXPECT_EQ(shown(), (std::vector{width / 2, 0.0}));
    tapOn("Table_3");
    EXPECT_EQ(shown(), (std::vector{0.0, width / 2}));
}

TEST_F(TeamZhanShuChoiceTest, TheTutorialSetsTheFirstHalf)
{
    const auto section = [] { return GuideManager::state().modeSection; };
    GuideManager::state() = {};
    GuideManager::gotoGuide(mode::tactics);
    open();
    stage::tap(stage::middle());
    stage::frame();
    // Outside the lesson slot 3 would take 102. Here the drop is refused, and the saved lineup
    // still has 103 there at the end.
    dragTo(102, 3);
    EXPECT_EQ(section(), mode::tactics) << "not yet the second half";
    dragTo(102, 1);
    EXPECT_EQ(section(), mode::tactics_other);
    dragTo(202, 2);
    EXPECT_EQ(section(), mode::tactics_finish);
    tapOn("Button_setting_confirm");
    EXPECT_EQ(section(), mode::night_finish);
    EXPECT_EQ(kept(kept::attackTeam), (std::vector{102, 202, 103, 202}));
}

}
