// The town's map under the finger: where it can be dragged to, and what is a tap.
#include "hub/town/support.h"

using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Reads the map's state from the nodes themselves: a layer's x is 0 at the left end and falls as
// the map is dragged left, down to minus the width that the screen hides of its picture.
class TownMapTest : public InTownTest {
protected:
    static double left(std::string_view layer) { return widget(layer).position().x; }
    static double hidden(std::string_view picture)
    {
        return widget(picture).size().width - stage::visibleSize().width;
    }
};

TEST_F(TownMapTest, AllItsLayersReachTheirEndsTogether)
{
    EXPECT_EQ(left("ScrollView"), -138) << "after the login";
    look("town-left");
    swipe(400);
    for (const std::string_view layer : {"ScrollView", "SanGuo", "Image_sky_bg"})
        EXPECT_EQ(left(layer), 0) << layer;

    // From the left end the land follows the finger one to one, so x is exactly -300.
    swipe(-300);
    EXPECT_EQ(left("ScrollView"), -300);
    // Each picture moves by the same share of its hidden width: one that hides half as much as the
    // land would stand at -150 here.
    EXPECT_DOUBLE_EQ(left("SanGuo"), -300 * hidden("SanGuo") / hidden("Image_land_bg"));
    // 1600 more than the 300 above is meant to overshoot the right end, where the layers must
    // stop.
    for (int n = 0; n < 4; ++n)
        swipe(-400);
    look("town-right");
    EXPECT_EQ(left("ScrollView"), -hidden("Image_land_bg"));
    EXPECT_EQ(left("SanGuo"), -hidden("SanGuo"));
    EXPECT_EQ(left("Image_sky_bg"), -hidden("Image_sky_bg"));

    enter();
    EXPECT_EQ(left("ScrollView"), -hidden("Image_land_bg")) << "where the user has left it";
    logInAnew();
    EXPECT_EQ(left("ScrollView"), -138);
}

TEST_F(TownMapTest, BuildingsOpenAMomentAfterATap)
{
    const auto touch = [](double stray) {
        const Node& stadium = widget("Panel_jrv_stadium");
        const Vec2 middle = stadium.screenPoint({90, 80});
        drag(middle, middle + Vec2{stray, 0}, 1);
    };
    // 40 to the side is a drag and 20 still a tap. The middle is computed anew for each touch, as
    // the map may have moved.
    touch(40);
    pass(0.5);
    EXPECT_THAT(asked(), IsEmpty()) << "the map was dragged";

    touch(20);
    touch(0);
    EXPECT_THAT(asked(), IsEmpty());
    pass(0.3);
    // The exact list shows that the second tap did not ask again.
    EXPECT_THAT(asked(),
        ElementsAre("user.UserResValueReq", "item.ItemInfoReq", "pve.JRVStageMapReq", "role.RoleInfoReq",
            "team.TeamInfoReq"))
        << "once";

    enter();
    tapOn("Panel_team");
    EXPECT_THAT(asked(), Contains("mail.MailListReq")) << "the post office doesn't wait";
}

TEST_F(TownMapTest, TheTutorialHoldsItStill)
{
    GuideManager::gotoGuide(GuideManager::mode::pve_jrv);
    enter();
    EXPECT_EQ(left("ScrollView"), 0);
    swipe(-300);
    stage::turnWheel(stage::middle(), -1);
    pass(0.2);
    EXPECT_EQ(left("ScrollView"), 0);
    tapOn("Panel_jrv_stadium");
    pass(0.3);
    EXPECT_THAT(asked(), Contains("pve.JRVStageMapReq"));

    GuideManager::gotoGuide(GuideManager::mode::finish);
    enter();
    // The 0 that the tutorial forced is not kept as the user's place.
    EXPECT_EQ(left("ScrollView"), -138) << "as it was before";
    stage::turnWheel(stage::middle(), -1);
    pass(0.2);
    EXPECT_LT(left("ScrollView"), -138) << "the wheel moves it, too";
}

}
