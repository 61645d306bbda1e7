// The privileges of the VIP levels, and how far the user is from the next one.
#include "app/support.h"
#include "engine/widgets/bars.h"
#include "engine/widgets/button.h"
#include "protocol/actions/user.h"
#include "shop/vip_progress.h"

namespace {

// Plays the VIP screen against the test server: a test writes the user's level and experience
// there, has the client fetch them, opens the layer, then taps its arrows and buttons and reads
// the widgets back. What belongs to the layer is looked up in `viewer`, while a shop opened from
// it is sought in the running scene. `viewer` shares ownership of the layer, so a test can still
// ask for its parent after it has closed.
class VipTest : public TownTest {
protected:
    void open(int level, int experience, const SceneManager::Answer& answer = {})
    {
        server.user("1")->info().set("vip_level", level);
        server.user("1")->info().set("vip_exp", experience);
        Actions::UserInfoReq();
        viewer = SceneManager::openLayer("vip_layer", {}, answer, 1000);
        pass(0.3);
    }

    // A hidden widget reads as "", so an expected "" doesn't tell a hidden widget from an empty
    // one.
    std::string shown(std::string_view name) const
    {
        const auto& widget = viewer->get<Widget>(name);
        return widget.visible() ? widget.text() : "";
    }
    std::string level() const { return shown("ArtText_Battle_VIP_Privileg_Number"); }
    void tap(std::string_view button) const { tapOn(viewer->get<Widget>(button)); }

    std::shared_ptr<Node> viewer;
};

TEST_F(VipTest, ArrowsLeadThroughTheLevels)
{
    open(0, 4);
    look("vip");
    EXPECT_EQ(level(), "1");
    EXPECT_EQ(shown("VIP_Level_Text"), "4/10");
    EXPECT_EQ(shown("VIP_Text_02"), "6");
    EXPECT_EQ(viewer->get<LoadingBar>("Recharge_Advanced_Process").percent(), 40);
    EXPECT_EQ(shown("Text_Cost_04"), "");
    tap("Button_Right_Light_Normal");
    EXPECT_EQ(level(), "2");
    EXPECT_EQ(shown("Text_Cost_04"), "VIP1");
    EXPECT_EQ(shown("Text_Cost_Number"), "100");
    // The first tap leads from 2 back to 1, the second must stay there.
    for (int times = 0; times < 2; ++times)
        tap("Button_Left_Light_Normal");
    EXPECT_EQ(level(), "1");
    EXPECT_EQ(shown("Text_Cost_04"), "");
    tap("Button_Stage_Normal");
    EXPECT_FALSE(viewer->parent());
}

TEST_F(VipTest, BeyondTheHighestLevelThereIsNoNext)
{
    const int highest = highestVipLevel();
    // The user stands one level above the last page, so his own level and the page shown differ by
    // one.
    open(highest + 1, 987654);
    look("vip-highest");
    EXPECT_EQ(shown("ArtText_Battle_VIP_Privileg_Number_01"), std::to_string(highest + 1));
    EXPECT_EQ(shown("VIP_Level_Text"), "987654/MAX");
    EXPECT_EQ(shown("VIP_Text_02"), "");
    EXPECT_EQ(level(), std::to_string(highest));
    tap("Button_Right_Light_Normal");
    EXPECT_EQ(level(), std::to_string(highest));
}

TEST_F(VipTest, TheGiftsAreInTheDiamondShop)
{
    open(3, 450);
    server.next({.fail = 1});
    tap("Button_VIP_Gift");
    EXPECT_FALSE(stage::runningScene()->find<Widget>("Diamond_Shop"));
    pass(0.5);
    tapOn("Button_Sure");
    tap("Button_VIP_Gift");
    EXPECT_TRUE(stage::runningScene()->get<CheckBox>("Diamond_Shop/Check_Box_01").checked()) << "the packs";
    EXPECT_TRUE(viewer->parent()) << "it was opened by nobody who would close, too";
    // Both must go before the second half: a shop left over would satisfy its last check by
    // itself.
    viewer->removeSelf();
    stage::runningScene()->findNode("Diamond_Shop")->parent()->removeSelf();

    int closed = 0;
    open(3, 450, [&](const Value&) { ++closed; });
    tap("Button_VIP_Gift");
    EXPECT_EQ(closed, 1);
    EXPECT_FALSE(viewer->parent());
    EXPECT_TRUE(stage::runningScene()->find<Widget>("Diamond_Shop"));
}

}
