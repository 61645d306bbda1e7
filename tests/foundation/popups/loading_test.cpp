// The loading screen.
#include "foundation/popups/loading_layer.h"

#include "engine/stage/audio.h"
#include "engine/texts/label.h"
#include "foundation/data/data_state.h"
#include "foundation/settings/sound_manager.h"
#include "foundation/support.h"

using testing::HasSubstr;

namespace {

// The screen starts music and reads global tables, so both are put back after each test, before
// the base class cleans up.
struct LoadingTest : GameTest {
    void TearDown() override
    {
        soundManager::reset();
        global_data::state = {};
        GameTest::TearDown();
    }
};

}

TEST_F(LoadingTest, ShowsATipAndTheBadgeOfTheUsersClub)
{
    // One entry alone leaves no choice of tips.
    global_data::state.fields[global_data::DATA::loadingtips] = {{"1", {{"desc", "多传球"}}}};
    const auto before = mylib::addLoadingInfoLayer();
    // Expects the tip as the first child; the cast is null for any other kind of node.
    const auto* const tip = dynamic_cast<const Label*>(before->children().front().get());
    ASSERT_TRUE(tip);
    EXPECT_EQ(tip->text(), "多传球");
    // The line breaks on both sides make sure that a whole line of the atlas matches and not a
    // part of a longer name.
    EXPECT_THAT(files::read("tmp.atlas").value_or(""), HasSubstr("\njrvloading.png\n"));
    EXPECT_TRUE(audio::musicPlaying());

    // The user's info has to be there first; then the club's number, 7, becomes part of the
    // badge's file name.
    SceneManager::keepData("UserInfoRes", Value::record());
    cUserData::user().jrv_team_id = 7;
    mylib::addLoadingInfoLayer();
    EXPECT_THAT(files::read("tmp.atlas").value_or(""), HasSubstr("\nJRV-Newbie-LOGO-7-ip.png\n"));
}
