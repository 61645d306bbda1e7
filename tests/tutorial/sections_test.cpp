// How a newcomer moves through the tutorial's sections, and where he goes on after a break.
#include "protocol/actions/user.h"
#include "tutorial/support.h"

using GuideManager::mode;
using GuideManager::state;
using testing::ElementsAre;

namespace {

TEST_F(TutorialTest, OnlyTheNextSectionCanBeEntered)
{
    // Step and id start at values other than 1, so that it shows whether a call has reset them.
    state() = {.modeSection = mode::scout_finish, .guideStep = 7, .guideID = 4};
    // With an argument, isGuide is more than a question: it enters the section if that is the next
    // one. A section farther on is refused and leaves the step at 7.
    EXPECT_FALSE(GuideManager::isGuide(mode::change_player));
    EXPECT_EQ(state().guideStep, 7);
    EXPECT_TRUE(GuideManager::isGuide(mode::pve_jrv));
    EXPECT_TRUE(GuideManager::isSection(mode::pve_jrv));
    EXPECT_EQ(state().guideStep, 1);
    EXPECT_EQ(state().guideID, 1);

    // While the tutorial is off, isGuide answers false but still moves on to change_player.
    // isSection then says false even for the section that is stored.
    state().guideCount = 0; // switched off, sections still pass
    EXPECT_FALSE(GuideManager::isGuide(mode::change_player));
    EXPECT_EQ(state().modeSection, mode::change_player);
    EXPECT_FALSE(GuideManager::isSection(mode::change_player));
}

TEST_F(TutorialTest, ScreensAreFreeBetweenChapters)
{
    // Between chapters the section is still known, but isGuide() without an argument says no until
    // the next chapter has begun.
    state().modeSection = mode::first_finish;
    EXPECT_FALSE(GuideManager::isGuide());
    EXPECT_TRUE(GuideManager::isSection(mode::first_finish));
    EXPECT_TRUE(GuideManager::isGuide(mode::second_begin));
    EXPECT_TRUE(GuideManager::isGuide());
}

TEST_F(TutorialTest, ABreakLosesNothing)
{
    struct Case {
        int stored;
        mode section;
        bool isOn;
        std::vector<int> saved;
    };
    // Progress up to 11 leads back into a section. From 12 on the tutorial counts as over, and
    // 1299 is sent to the server, unless it is what the server has stored already.
    const Case cases[]{
        {0, mode::create, true, {}},
        {4, mode::scout_ten, true, {}},
        {5, mode::scout_finish, true, {}},
        {11, mode::battle_end, true, {}},
        {12, mode::finish, false, {1299}},
        {203, mode::finish, false, {1299}},
        {1299, mode::finish, false, {}},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.stored);
        // The cases share one state, so each starts from the defaults; otherwise a section reached
        // before could pass for the result.
        state() = {};
        server.setReply("guide.UserGuideInfoRes", {{"user_guide_progress", c.stored}});
        ASSERT_TRUE(Actions::UserGuideInfoReq());
        EXPECT_EQ(state().modeSection, c.section);
        EXPECT_EQ(GuideManager::isGuide(), c.isOn);
        EXPECT_EQ(saved(), c.saved);
    }
}

TEST_F(TutorialTest, ItEndsEvenWhenTheServerDoesNotListen)
{
    // The request that saves the end fails, and still the user must be let go: the section is set
    // without waiting for success.
    server.next({.fail = 1});
    GuideManager::guideFinish();
    EXPECT_THAT(saved(), ElementsAre(1299));
    EXPECT_EQ(state().modeSection, mode::finish);
    EXPECT_FALSE(GuideManager::isGuide());
}

TEST_F(TutorialTest, WhereAScreenIsMissingTheUserIsFree)
{
    // Neither a section without its screen nor an unknown layer name may leave a guide that holds
    // the user up.
    GuideManager::gotoGuide(mode::signed_);
    GuideManager::guideAnimation();
    SceneManager::openLayer("of a later version");
    EXPECT_FALSE(GuideManager::isGuide());
    EXPECT_TRUE(state().guideLayer.expired());
}

}
