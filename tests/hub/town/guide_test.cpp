// What the town does for the tutorial, section by section, and how it announces what has opened.
#include "foundation/data/global_data.h"
#include "foundation/effects/effect.h"
#include "foundation/user/kept.h"
#include "hub/town/support.h"
#include "hub/town/town_memory.h"
#include "tutorial/new_guide_manager.h"

using GuideManager::mode;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Puts the tutorial at a chosen section, enters the town and looks at what comes of it: somebody
// speaking, an overlay with a hand over one control, or an unlocking effect. Most tests go through
// comeAfter(), then ask speaks() and pointsAt(), while saved() tells which progress was reported
// to the server. Functions that open outside the tutorial wait in the list of NewGuideManager, and
// their tests fill that list before entering.
class TownGuideTest : public InTownTest {
protected:
    // The user comes to the town when this section lies behind him.
    void comeAfter(mode section)
    {
        // Replaces the whole state, not just the section, so nothing of an earlier round, such as
        // its overlay, is carried into this one.
        GuideManager::state() = {.modeSection = section};
        SceneManager::tranforScene(scene_mode::main);
        pass(0.5);
    }

    // Returns the reported sections in the order of sending. Taking the requests empties the list,
    // so all others are lost with it and a second call sees only what came later.
    std::vector<int> saved()
    {
        std::vector<int> sections;
        for (const GameServer::Request& request : server.requests())
            if (request.name == "guide.UserGuideUpdateReq")
                sections.push_back(request.fields["user_guide"].integer());
        return sections;
    }

    // The control that the overlay leaves free, and that can be tapped through it.
    static bool pointsAt(std::string_view control)
    {
        // The overlay is held weakly. If it is gone, nothing is pointed at, and the lock keeps it
        // alive while its children are searched.
        const auto overlay = GuideManager::state().guideLayer.lock();
        if (!overlay)
            return false;
        const Vec2 middle = widget(control).screenPoint(
            {widget(control).size().width / 2, widget(control).size().height / 2});
        // The hand is known by its place alone: a child of the overlay less than one unit from the
        // control's middle. For a control of 100 by 60 that is the screen point of (50, 30).
        const auto hasHand = [&](const auto& child) { return vec::length(child->position() - middle) < 1; };
        const Rect screen{{}, stage::visibleSize()};
        // A hand beyond the screen's edge would be of no use, so the middle must be in view as
        // well.
        return screen.contains(middle) && std::ranges::any_of(overlay->children(), hasHand);
    }

    static bool speaks() { return stage::runningScene()->find<Widget>("Label_Text") != nullptr; }
};

TEST_F(TownGuideTest, TheFirstRunLeadsFromStepToStep)
{
    comeAfter(mode::create);
    EXPECT_FALSE(speaks());
    look("first-player");
    // Waits a second at a time and stops at the first words, for at most 20 seconds, so the test
    // does not depend on the exact length of the scene before.
    for (int second = 0; second < 20 && !speaks(); ++second)
        pass(1);
    EXPECT_TRUE(speaks()) << "when the first player has shown himself";
    look("first-words");
    stage::tap({480, 500});
    pass(0.5);
    stage::tap({480, 500});
    pass(0.5);
    look("to-the-scouts");
    EXPECT_TRUE(pointsAt("Panel_scout_center"));
    // Another building than the one pointed at: the overlay must swallow this tap, so the
    // stadium's map is not asked for.
    tapOn("Panel_jrv_stadium");
    pass(0.5);
    EXPECT_THAT(asked(), testing::Not(testing::Contains("pve.JRVStageMapReq"))) << "out of reach";
    tapOn("Panel_scout_center");
    pass(0.5);
    EXPECT_THAT(asked(), ElementsAre("card.CardInfoReq"));

    comeAfter(mode::scout_finish);
    // Coming to the town reports the section reached, here 5 and after the last battle 1299, with
    // which the tutorial is over.
    EXPECT_THAT(saved(), ElementsAre(5));
    EXPECT_TRUE(pointsAt("Panel_jrv_stadium"));
    look("to-the-league");

    comeAfter(mode::battle_end);
    EXPECT_THAT(saved(), ElementsAre(1299));
    EXPECT_FALSE(GuideManager::isGuide());
    EXPECT_TRUE(GuideManager::state().guideLayer.expired());
}

TEST_F(TownGuideTest, WhoQuitsInTheMiddleGoesOnWhereHeWas)
{
    struct Case {
        // With 4, 5 and 10 the tutorial goes on at the control named beside it. An empty name, as
        // for 11, 12 and 1299, means that no guide may appear.
        int progress; // that the server has
        std::string_view pointsAt;
    };
    for (const auto& [progress, control] : {Case{4, "Panel_scout_center"}, Case{5, "Panel_jrv_stadium"},
             Case{10, "Panel_team"}, Case{11, ""}, Case{12, ""}, Case{1299, ""}}) {
        SCOPED_TRACE(progress);
        // Cleared first, so that the section can come only from the server's answer to the request
        // below.
        GuideManager::state() = {};
        server.user("1")->records["guide"].set("user_guide_progress", progress);
        SceneManager::sendMessage("guide.UserGuideInfoReq");
        enter();
        EXPECT_EQ(GuideManager::isGuide(), !control.empty());
        if (!control.empty())
            EXPECT_TRUE(pointsAt(control));
        else
            EXPECT_TRUE(GuideManager::state().guideLayer.expired());
    }
}

TEST_F(TownGuideTest, LaterChaptersPointAtWhatIsInView)
{
    struct Case {
        mode before;
        std::string_view control;
        // The sections that must be reported on arrival. An empty list is a demand too: nothing
        // may be saved then.
        std::vector<int> saves;
    };
    for (const auto& [before, control, saves] : {
             Case{mode::exp_end, "Panel_jrv_stadium", {15}},
             Case{mode::achievement, "Panel_jrv_stadium", {}},
             Case{mode::sign_finish, "Equipment", {202}},
             Case{mode::recruit, "Players", {}},
             Case{mode::skill_end, "Mission", {}},
             Case{mode::power_finish, "Panel_jrv_store", {}},
             Case{mode::night_begin, "Players", {800}},
             Case{mode::eight_begin, "Panel_drink_factory", {700}},
         }) {
        SCOPED_TRACE(control);
        comeAfter(before);
        look("chapter-" + std::to_string(int(before)));
        EXPECT_EQ(saved(), saves);
        EXPECT_TRUE(pointsAt(control));
    }
    // Others begin with somebody who says where to go, and the next tap leads there.
    for (const auto& [before, control] : {std::pair<mode, std::string_view>{mode::second_begin, "Players"},
             {mode::seven_begin, "Panel_qualifying"}, {mode::tenth_begin, "Panel_battle_east_west"},
             {mode::eleventh_begin, "Panel_backToBack"}}) {
        SCOPED_TRACE(control);
        comeAfter(before);
        EXPECT_TRUE(speaks());
        // The first tap ends the words, and only then does the hand appear.
        stage::tap({480, 500});
        pass(0.2);
        look("chapter-" + std::to_string(int(before)));
        EXPECT_TRUE(pointsAt(control));
    }
}

TEST_F(TownGuideTest, WhatOpensUnlocksBeforeTheHandPointsThere)
{
    for (const auto& [before, control] :
        {std::pair<mode, std::string_view>{mode::third_begin, "Button_comment"},
            {mode::fifth_begin, "Button_sanguo_chuanyu"}, {mode::sixth_begin, "Panel_drink_factory"}}) {
        SCOPED_TRACE(control);
        comeAfter(before);
        pass(0.5);
        look("unlock-" + std::to_string(int(before)));
        // About a second after arrival the unlocking is still being shown, so nobody may speak
        // yet. Three seconds later the words must have come.
        EXPECT_FALSE(speaks());
        pass(3);
        EXPECT_TRUE(speaks());
        stage::tap({480, 500});
        pass(0.2);
        EXPECT_TRUE(pointsAt(control));
    }
}

TEST_F(TownGuideTest, ClosingTheAchievementsLeadsToTheStadium)
{
    comeAfter(mode::achievement);
    // Takes away the overlay that arrival has put up, so the hand found at the end can come only
    // from the notice that a layer was closed.
    GuideManager::removeGuide();
    SceneManager::notifyUpdateUI("closeLayer");
    EXPECT_TRUE(pointsAt("Panel_jrv_stadium"));
}

TEST_F(TownGuideTest, AHandShowsNewcomersTheStadium)
{
    // The hand is a child of the building, so it is counted as one child more than the building
    // has without it.
    const auto hands = [] { return widget("Panel_jrv_stadium").children().size(); };
    const std::size_t none = hands();
    server.user("1")->info().set("level", 3);
    enter();
    look("hand");
    EXPECT_EQ(hands(), none + 1);
    pass(3);
    // Still one after three seconds: the hand must not be added again and again.
    EXPECT_EQ(hands(), none + 1);

    comeAfter(mode::scout_finish);
    EXPECT_EQ(hands(), none) << "the tutorial has its own";
    GuideManager::guideFinish();
    pass(1.2);
    EXPECT_EQ(hands(), none + 1);
}

TEST_F(TownGuideTest, NewFunctionsAreMarkedOneAfterTheOther)
{
    const auto waiting = [] {
        std::vector<int> ids;
        for (const auto& guide : NewGuideManager::newGuideId())
            ids.push_back(guide.id);
        return ids;
    };
    NewGuideManager::newGuideId() = {{11002, {}}, {11004, {}}};
    SceneManager::tranforScene(scene_mode::main);
    pass(1);
    look("new-function");
    const Widget& store = widget("Panel_jrv_store");
    // The map has been moved until the building's right edge lies 250 from the right of the
    // screen, which is x = 710 on a screen 960 wide.
    EXPECT_EQ(store.screenPoint({store.size().width, 0}).x, stage::visibleSize().width - 250);
    // The list is worked off from its end: 11004 has been shown and removed, 11002 still waits.
    EXPECT_THAT(waiting(), ElementsAre(11002));
    pass(1);
    EXPECT_EQ(text("Label_Novice_5"), "三国地域已解锁");

    // This entry carries a second value, unlike those above. It shows a page and stays in the list
    // while the page is open.
    NewGuideManager::newGuideId() = {{10003, 350001}};
    SceneManager::tranforScene(scene_mode::main);
    pass(1.2);
    look("new-thing");
    EXPECT_TRUE(isShown("Novice_1"));
    EXPECT_THAT(waiting(), ElementsAre(10003)) << "until he has read the page";
}

TEST_F(TownGuideTest, ANewFunctionAndItsWordsAreSeenAsAWhole)
{
    // Half widths, because the places compared below are middles: the words need 130 to each side,
    // which on a screen 960 wide leaves 130 to 830.
    constexpr double halfTheWords = 130, halfABuilding = 90;
    for (const int guide : {11001, 11002, 11003, 11004, 11005, 11006, 11007, 11008, 11009, 11010}) {
        NewGuideManager::newGuideId() = {{guide, {}}};
        SceneManager::tranforScene(scene_mode::main);
        pass(1.4);
        look("new-function-" + std::to_string(guide));
        const auto& shown = stage::runningScene()->children();
        const auto effect = std::ranges::find_if(shown, [](const auto& child) {
            const auto* const played = dynamic_cast<const Effect*>(child.get());
            return played && played->skeletonName == "xingongneng";
        });
        // Must end the test on failure, since the next line dereferences the iterator.
        ASSERT_NE(effect, shown.end()) << guide;
        const auto& skeleton = dynamic_cast<const Effect&>(**effect).skeleton;
        // The words have their own place within the skeleton, so it is converted to the screen and
        // not taken from the effect's position.
        const double middle = skeleton.screenPoint(*skeleton.placeOf("words")).x;
        EXPECT_GT(middle, halfTheWords) << guide;
        EXPECT_LT(middle, stage::visibleSize().width - halfTheWords) << guide;

        EXPECT_LT((*effect)->position().x + halfABuilding, widget("ScrollView_BottomMenu_0").position().x)
            << guide << " lies below the icons";
        const double offset = widget("ScrollView").position().x;
        // The map's right edge may not come inside the screen. A map 2000 wide on a screen of 960
        // can be moved to -1040 at most.
        EXPECT_GE(offset + widget("Image_land_bg").size().width, stage::visibleSize().width)
            << guide << " shows what lies beside the map";
        enter();
        EXPECT_EQ(widget("ScrollView").position().x, offset) << guide << " at the next visit";
    }
}

// The bay is wider than the screen, too.
TEST_F(TownGuideTest, WhatOpensOnTheBayIsSeenWhereverTheMapWasLeft)
{
    for (const auto& [guide, building] :
        {std::pair{11002, "SanGuo/Button_sanguo_chuanyu"}, {11008, "Panel_backToBack"}}) {
        // Six swipes push the map far to the left, and the next check makes sure that the building
        // has really left the screen; otherwise the test would prove nothing.
        for (int n = 0; n < 6; ++n)
            swipe(-400);
        EXPECT_LT(widget(building).screenPoint({}).x, 0);
        NewGuideManager::newGuideId() = {{guide, {}}};
        SceneManager::tranforScene(scene_mode::main);
        pass(1.4);
        EXPECT_GT(widget(building).screenPoint({}).x, 85) << guide << " lies below the icons";
    }
}

TEST_F(TownGuideTest, TheFirstVisitWithoutTutorialTellsWhatIsNew)
{
    for (const std::string_view name : {"activitie_layer", "notice_layer"})
        SceneManager::registerLayer(name, [name](const Value&, const SceneManager::Answer&) {
            const auto layer = std::make_shared<Layer>();
            layer->setName(name);
            return layer;
        });
    const auto isOpen
        = [](std::string_view name) { return stage::runningScene()->findNode(name) != nullptr; };
    // Set by hand, since this memory outlives the scene and the visits before have already used it
    // up.
    townMemory().isFirstVisit = true;
    server.user("1")->records["notify"].set("change_team_flag", true);
    comeAfter(mode::scout_finish);
    // During the tutorial the news must wait, and the first visit must not count as used, for the
    // next one still shows it.
    EXPECT_FALSE(isOpen("activitie_layer"));
    GuideManager::state() = {.modeSection = mode::finish};
    enter();
    EXPECT_TRUE(isOpen("activitie_layer"));
    EXPECT_TRUE(isOpen("notice_layer"));
    enter();
    EXPECT_FALSE(isOpen("activitie_layer")) << "once";
}

}
