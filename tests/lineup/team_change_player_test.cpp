// The lineup editor: who may be dragged where, and what becomes of it.
#include <algorithm>
#include <map>
#include <utility>

#include "lineup/support.h"
#include "lineup/team_change_player_layer.h"
#include "lineup/team_change_player_node.h"
#include "protocol/actions/items.h"
#include "protocol/actions/matches.h"
#include "protocol/actions/team.h"
#include "tutorial/follow.h"
#include "tutorial/guide_manager.h"

namespace {

using GuideManager::mode;

// The user's players by id, and where they play.
constexpr int C = 100013, PF = 100173, SF_SG = 100008, SG_SF = 100083, benchSF = 100110, benchSG_PG = 100107,
              freeSF_SG = 100006, freePF_SF = 100012;

// Places in the layout.
constexpr std::string_view strip = "ScrollView_zhanshu", startSG = "Image_Background_Unselect_1",
                           startSF = "Image_Background_Unselect_2", startPF = "Image_Background_Unselect_3",
                           onBenchSG = "Image_Background_Unselect_6",
                           onBenchSF = "Image_Background_Unselect_7";

class TeamChangePlayerTest : public LineupTest {
protected:
    TeamChangePlayerTest() { GuideManager::state().guideCount = 0; }

    // Fetches what the editor shows, then opens it. asked() hands over the requests made since its
    // last call, so calling it here drops those of the opening, and a test then sees just its own.
    TeamChangePlayerLayer& open(std::string_view type = kept::attackTeam)
    {
        EXPECT_TRUE(Actions::RoleInfoReq() && Actions::TeamInfoReq() && Actions::ItemInfoReq()
            && Actions::BackToBackInfoReq());
        editor = SceneManager::openLayer<TeamChangePlayerLayer>([] {}, type).get();
        pass(0.1);
        asked();
        return *editor;
    }

    static Vec2 middle(const Node& node)
    {
        return node.screenPoint({node.size().width / 2, node.size().height / 2});
    }

    // Hidden cards are left out, and so are the editor's other children, such as the effects that
    // light up places. The pointers don't own the cards, so the helpers below gather them anew at
    // each call.
    std::vector<TeamChangePlayerNode*> cards() const
    {
        std::vector<TeamChangePlayerNode*> shown;
        for (const auto& child : editor->children())
            if (auto* const card = dynamic_cast<TeamChangePlayerNode*>(child.get()); card && card->visible())
                shown.push_back(card);
        return shown;
    }

    // Throws if the player has no visible card, as when he is on another page of the strip or the
    // chosen tab leaves him out. The exception fails the test.
    TeamChangePlayerNode& card(int player) const
    {
        for (TeamChangePlayerNode* const card : cards())
            if (card->getInfo()["role_template_id"] == Value(player))
                return *card;
        throw std::runtime_error("no card of " + std::to_string(player));
    }

    // Takes the card by its middle and lets go over the middle of the place. The wait gives the
    // card time to come to rest, since playerAt and offered judge by where cards lie.
    void dragTo(int player, std::string_view place)
    {
        drag(middle(card(player)), middle(editor->get<Widget>(place)));
        pass(0.3);
    }

    // 0 for nobody.
    int playerAt(std::string_view place) const
    {
        // Read from the screen and not from the lineup's data: a card counts if its middle lies
        // within the place.
        for (TeamChangePlayerNode* const card : cards())
            if (editor->get<Widget>(place).holds(middle(*card)))
                return card->getInfo()["role_template_id"].integer();
        return 0;
    }

    // The players of the strip, from left to right.
    std::vector<int> offered() const
    {
        // Sorting by x gives the order on screen, whatever order the children have. Two cards at
        // the same x would count as one.
        std::map<double, int> byPlace;
        for (TeamChangePlayerNode* const card : cards())
            if (editor->get<Widget>(strip).holds(middle(*card)))
                byPlace[card->position().x] = card->getInfo()["role_template_id"].integer();
        std::vector<int> players;
        for (const auto& [place, player] : byPlace)
            players.push_back(player);
        return players;
    }

    static void closeAlert()
    {
        pass(0.5);
        tapOn("Button_Sure");
        pass(0.5);
    }

    // Held by the scene and not by the test. After removeSelf the pointer must not be used until
    // open() has set it again.
    TeamChangePlayerLayer* editor = nullptr;
};

TEST_F(TeamChangePlayerTest, PlayersGoWhereTheyPlay)
{
    // In the second row SF_SG is dropped on SG_SF, who can play small forward, so they swap. In
    // the third he is dropped on benchSG_PG, who can't: that player goes to the strip and startSF
    // is left empty, which playerAt gives as 0.
    const struct {
        std::string_view what;
        int player;
        std::string_view target;
        std::map<std::string_view, int> then; // who stands where
        int freed = 0;
    } cases[]{
        {"a free player takes a place", freeSF_SG, startSF, {{startSF, freeSF_SG}}, SF_SG},
        {"two who can change places", SF_SG, startSG, {{startSG, SF_SG}, {startSF, SG_SF}}},
        {"the other can't play there", SF_SG, onBenchSG, {{onBenchSG, SF_SG}, {startSF, 0}}, benchSG_PG},
        {"back to the strip", SG_SF, strip, {{startSG, 0}}, SG_SF},
        {"not his position", C, startPF, {{startPF, PF}}},
        {"a free player stays free", freePF_SF, strip, {}, freePF_SF},
    };
    for (const auto& wanted : cases) {
        SCOPED_TRACE(wanted.what);
        // An edit that isn't confirmed goes with the editor, so opening it anew keeps the rows
        // from building on one another.
        open();
        dragTo(wanted.player, wanted.target);
        for (const auto& [place, player] : wanted.then)
            EXPECT_EQ(playerAt(place), player) << place;
        const auto free = offered();
        // With freed 0 the right side is false, that is 0, and no player has the id 0. Otherwise
        // the player must be in the strip exactly once.
        EXPECT_EQ(std::ranges::count(free, wanted.freed), wanted.freed != 0);
        editor->removeSelf();
    }
}

TEST_F(TeamChangePlayerTest, ACardFollowsTheFingerAndShowsWhereItMayGo)
{
    open();
    TeamChangePlayerNode& taken = card(SF_SG);
    // The finger is 30 and 40 off the card's middle. Moving it by (120, 50) must move the card by
    // just that, so the card keeps its distance from the finger instead of jumping under it.
    const Vec2 home = taken.position(), finger = middle(taken) + Vec2{30, -40};
    const auto lit = [this] {
        std::vector<std::string_view> places;
        for (const std::string_view place : {startSG, startSF, startPF, onBenchSG, onBenchSF})
            for (const auto& child : editor->children())
                if (dynamic_cast<const Effect*>(child.get()) && child->visible()
                    && editor->get<Widget>(place).holds(middle(*child)))
                    places.push_back(place);
        return places;
    };
    stage::touchBegan(finger);
    stage::frame();
    stage::touchMoved(finger + Vec2{120, 50});
    stage::frame();
    EXPECT_EQ(taken.position(), home + (Vec2{120, 50}));
    // startSF is missing because he stands there already, startPF because he doesn't play there.
    EXPECT_EQ(lit(), (std::vector{startSG, onBenchSG, onBenchSF}));
    look("dragged");
    stage::touchEnded(finger + Vec2{120, 50}); // over the power forward
    stage::frame();
    EXPECT_TRUE(lit().empty());

    // Caught on its way home it still knows where that is.
    stage::touchBegan(middle(taken));
    stage::frame();
    stage::touchEnded({5, 5});
    pass(0.5);
    EXPECT_EQ(taken.position(), home);
    EXPECT_EQ(playerAt(startSF), SF_SG);
}

TEST_F(TeamChangePlayerTest, TheStripShowsWhoIsFreeTheStrongestFirst)
{
    open();
    // A page holds six. Twenty players less the ten in the lineup leave ten, so the second page
    // has four, and turning past either end changes nothing.
    const std::vector first{freeSF_SG, 100205, 100194, freePF_SF, 100152, 100206};
    EXPECT_EQ(offered(), first);
    tapOn("Button_Top_Left");
    EXPECT_EQ(offered(), first);
    tapOn("Button_Top_Right");
    const std::vector<int> second = offered();
    EXPECT_EQ(second.size(), 4U) << "twenty are signed, and ten play";
    tapOn("Button_Top_Right");
    EXPECT_EQ(offered(), second);

    tapOn("Table_5"); // power forwards, in either of their positions
    EXPECT_EQ(offered(), (std::vector{freePF_SF, 100181, 100220}));
    dragTo(PF, strip);
    EXPECT_EQ(offered(), (std::vector{PF, freePF_SF, 100181, 100220}));
}

TEST_F(TeamChangePlayerTest, AChangedLineupIsSavedAndToldOf)
{
    Value told;
    open(kept::innerTrialTeam).addShowUpPlayer([&](const Value& places) { told = places; });
    dragTo(SF_SG, startSG);
    // The failed save must leave the editor open with its edits and request nothing more. After
    // the second try, which succeeds, roles, teams and items are fetched again.
    server.next({.fail = 1});
    tapOn("Button_setting_confirm");
    EXPECT_THAT(asked(), testing::ElementsAre("team.SaveTeamInfoReq"));
    EXPECT_EQ(playerAt(startSG), SF_SG) << "the edits stay";
    EXPECT_FALSE(told);
    closeAlert();
    tapOn("Button_setting_confirm");
    EXPECT_THAT(asked(),
        testing::ElementsAre(
            "team.SaveTeamInfoReq", "role.RoleInfoReq", "team.TeamInfoReq", "item.ItemInfoReq"));
    EXPECT_EQ(told.size(), 10U);
    EXPECT_EQ(told.at(10)["role_template_id"], Value(0)) << "it has no substitutes";
    // The list counts from 1 at the centre to 5 at the point guard, the places on screen from 0 at
    // the point guard to 4 at the centre. So place 1, startSG, is 5 - 1 = 4 in the list.
    EXPECT_EQ(told.at(4)["role_template_id"], Value(SF_SG));
    EXPECT_EQ(kept::team(kept::innerTrialTeam)["role_info_vec"].at(4)["role_template_id"], Value(SF_SG));
    EXPECT_EQ(kept::team()["role_info_vec"].at(4)["role_template_id"], Value(SG_SF));
    EXPECT_EQ(text("Text_02"), "内线试炼阵容") << "back on the lineup screen";
}

TEST_F(TeamChangePlayerTest, WhatIsNotSavedYetStaysWhenThePlayersAreToldAnew)
{
    open();
    dragTo(SF_SG, startSG);
    // The level shows that the card took the new data, and the places show that the stored lineup
    // didn't overwrite the unsaved swap.
    setRole(SF_SG, "level", 77);
    tellAnew([] { Actions::RoleInfoReq(); });
    EXPECT_EQ(playerAt(startSG), SF_SG);
    EXPECT_EQ(playerAt(startSF), SG_SF);
    EXPECT_EQ(card(SF_SG).get<Widget>("Player_Text").text(), "77");
}

TEST_F(TeamChangePlayerTest, TheLadderHasItsOwnLineup)
{
    open(kept::backToBackTeam);
    dragTo(SF_SG, startSG);
    tapOn("Button_setting_confirm");
    EXPECT_THAT(asked(), testing::ElementsAre("pve.SaveBBTeamInfoReq", "pve.BackToBackInfoReq"));
    EXPECT_EQ(lineup::team(kept::backToBackTeam)["role_info_vec"].at(4)["role_template_id"], Value(SF_SG));
}

TEST_F(TeamChangePlayerTest, WhatIsBackInItsPlaceIsNotSaved)
{
    bool told = false;
    open().addShowUpPlayer([&](const Value&) { told = true; });
    // The second drag swaps the two back, so the lineup equals the stored one. Confirming then
    // sends nothing and tells nobody, yet still leads to the lineup screen.
    dragTo(SF_SG, startSG);
    dragTo(SF_SG, startSF);
    tapOn("Button_setting_confirm");
    EXPECT_TRUE(asked().empty());
    EXPECT_FALSE(told);
    EXPECT_TRUE(isOpen("Button_startGame"));
}

TEST_F(TeamChangePlayerTest, ALineupNeedsFiveStartersAndTheMoney)
{
    open();
    const double salaries = lineup::salaries(lineup::lineUp(kept::attackTeam));
    // One below what the lineup costs. The swap that follows leaves the sum as it is, but gives
    // the confirm button a change to save.
    kept::userInfo().set("salary_cap", salaries - 1);
    dragTo(SF_SG, startSG); // costs the same
    EXPECT_EQ(editor->get<TextLabel>("Label_Salary_Cap_Num").style().colour, (Colour{255, 90, 90}));
    tapOn("Button_setting_confirm");
    EXPECT_EQ(text("Mention_Text"), "工资帽不足");
    closeAlert();
    tapOn("Button_Add_Salary_Cap");
    tapOn("Button_Blue_Normal_0");
    pass(0.5);
    EXPECT_EQ(editor->get<TextLabel>("Label_Salary_Cap_Num").style().colour, Colour{});

    dragTo(SF_SG, strip);
    tapOn("Button_setting_confirm");
    EXPECT_EQ(text("Mention_Text"), "缺少先发球员");
    closeAlert();
    dragTo(freeSF_SG, startSG);
    asked();
    tapOn("Button_setting_confirm");
    EXPECT_FALSE(asked().empty());
    EXPECT_TRUE(isOpen("Button_startGame"));
}

TEST_F(TeamChangePlayerTest, WhoeverMadeRoomIsShownAgain)
{
    const auto roster = std::make_shared<Layer>();
    stage::runningScene()->add(roster);
    roster->setVisible(false);
    open();
    // open() serves here to fetch the data. Its editor gives way to one made by hand, which gets
    // the hidden layer to show again and no function to call when it closes.
    editor->removeSelf();
    stage::runningScene()->make<TeamChangePlayerLayer>(nullptr, kept::attackTeam, roster);
    pass(0.1);
    tapOn("Button_close");
    EXPECT_TRUE(roster->visible());
    EXPECT_FALSE(isOpen("Button_startGame"));
}

// --- the tutorial

class LineupLessonTest : public TeamChangePlayerTest {
protected:
    static constexpr int freePG = 100152, freeC = 100194;

    // He is better than those who start. One of them may carry a skill.
    void begin(mode section, int points = 4000, int salaryCap = 9000, int carrier = 0)
    {
        setRole(freeSF_SG, "point2", points);
        // exchange gives the carrier once and 0 from then on, so the first skill goes to him and
        // the others to nobody. With carrier 0 nobody has one.
        for (const auto user = server.user("1"); const Value& skill : user->list("skill", "skill_info_vec"))
            skill.set("role_template_id", std::exchange(carrier, 0));
        kept::userInfo().set("salary_cap", salaryCap);
        GuideManager::state() = {};
        // The section has to be set before the editor opens, since opening may already pass over
        // sections that don't apply.
        GuideManager::gotoGuide(section);
        open();
    }
    static mode section() { return GuideManager::state().modeSection; }
};

TEST_F(LineupLessonTest, LeadsFromTheFirstPlayerToTheSavedLineup)
{
    setRole(freePG, "point2", 5000); // the first in the strip
    begin(mode::change_player);
    look("lesson");
    stage::tap(stage::middle()); // it has been read
    stage::frame();
    tapOn("Button_close");
    EXPECT_EQ(playerAt("Image_Background_Unselect_0"), 100005) << "only the card can be reached";
    // A substitute's place has the number of the starter's plus 5: 0 and 5 for point guards, 4 and
    // 9 for centres.
    dragTo(freePG, "Image_Background_Unselect_5");
    EXPECT_EQ(section(), mode::change_player) << "not on the bench";
    dragTo(freePG, "Image_Background_Unselect_0");
    EXPECT_EQ(section(), mode::change_other);
    tapOn("Table_4");
    dragTo(freeSF_SG, onBenchSF);
    EXPECT_EQ(section(), mode::change_other);
    dragTo(freeSF_SG, startSF);
    EXPECT_EQ(section(), mode::change_third);
    stage::tap(stage::middle()); // it has been read
    stage::frame();
    tapOn("Table_6");
    EXPECT_EQ(section(), mode::jrv_battle);
    dragTo(freeC, "Image_Background_Unselect_4");
    EXPECT_EQ(playerAt("Image_Background_Unselect_4"), C);
    dragTo(freeC, "Image_Background_Unselect_9");
    EXPECT_EQ(playerAt("Image_Background_Unselect_9"), freeC);
    stage::tap(stage::middle());
    stage::frame();
    look("lesson_end");
    tapOn("Button_setting_confirm");
    EXPECT_TRUE(isOpen("Button_startGame"));
}

TEST_F(LineupLessonTest, WhoPlaysElsewhereMayGoThere)
{
    begin(mode::change_player);
    stage::tap(stage::middle());
    stage::frame();
    dragTo(freeSF_SG, startSG); // where point guards are refused
    EXPECT_EQ(section(), mode::change_other);
}

TEST_F(LineupLessonTest, NobodyTakesThePlaceOfABetterOneOrBreaksTheSalaryCap)
{
    // With 1 point he is no gain for the lineup, and in the second case a cap of 1000 doesn't
    // allow him. Either way the sections about new starters are passed over while the editor
    // opens.
    begin(mode::change_player, 1);
    EXPECT_EQ(section(), mode::change_third) << "which fills the bench";
    begin(mode::change_player, 4000, 1000);
    EXPECT_EQ(section(), mode::change_third);
}

TEST_F(LineupLessonTest, TheOnlySkillStaysInTheLineup)
{
    begin(mode::change_player, 4000, 9000, SF_SG);
    // SF_SG carries the one skill, so the guide has to lead to startSG instead of replacing him.
    // The bound of five ends the loop even if the section doesn't change.
    for (int taps = 0; taps < 5 && section() == mode::change_player; ++taps) {
        followGuide();
        pass(0.3);
    }
    EXPECT_EQ(playerAt(startSF), SF_SG);
    EXPECT_EQ(playerAt(startSG), freeSF_SG) << "where he plays, too";
}

TEST_F(LineupLessonTest, NothingIsLaidOverTheNextScene)
{
    begin(mode::change_other);
    stage::touchBegan(middle(card(freeSF_SG)));
    stage::frame();
    // guideLayer doesn't keep the layer alive, so lock() tells whether it still exists. It has to
    // exist here, or its absence after the change of scene would prove nothing.
    EXPECT_TRUE(GuideManager::state().guideLayer.lock());
    SceneManager::tranforScene(scene_mode::player_cover);
    pass(1);
    EXPECT_FALSE(GuideManager::state().guideLayer.lock());
}

}
