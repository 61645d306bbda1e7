// The loading screen, and the showcase of effects.
#include "foundation/loading_layer.h"

#include "engine/audio.h"
#include "engine/label.h"
#include "foundation/data/data_state.h"
#include "foundation/fx_sample_layer.h"
#include "foundation/sound_manager.h"
#include "foundation/support.h"

using testing::HasSubstr;

namespace {

struct LoadingTest : GameTest {
    // The sound and the loaded data are global and would leak into the next test; they are put
    // back before the base class tears down its part.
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
    // With a single tip in the table, the choice of the tip is certain.
    global_data::state.fields[global_data::DATA::loadingtips] = {{"1", {{"desc", "多传球"}}}};
    const auto before = mylib::addLoadingInfoLayer();
    // The tip has to be the first child. The cast gives null for anything but a label, which the
    // ASSERT catches before it is used.
    const auto* const tip = dynamic_cast<const Label*>(before->children().front().get());
    ASSERT_TRUE(tip);
    EXPECT_EQ(tip->text(), "多传球");
    EXPECT_THAT(files::read("tmp.atlas").value_or(""), HasSubstr("\njrvloading.png\n"));
    EXPECT_TRUE(audio::musicPlaying());

    // Once the user's info is there, the badge is chosen by the club's number: 7 leads to
    // JRV-Newbie-LOGO-7-ip.png.
    SceneManager::keepData("UserInfoRes", Value::record());
    cUserData::user().jrv_team_id = 7;
    mylib::addLoadingInfoLayer();
    EXPECT_THAT(files::read("tmp.atlas").value_or(""), HasSubstr("\nJRV-Newbie-LOGO-7-ip.png\n"));
}

TEST_F(LoadingTest, TheShowcasePlaysSkillsInTurn)
{
    const auto showcase = std::make_shared<FX_sample_layer>();
    scene->add(showcase);
    frames(2);
    // Each tap must move on by one skill, so the second tap has to log skill_2 rather than skill_1
    // again.
    for (const char* skill : {"skill_1", "skill_2"}) {
        showcase->get<Widget>("createSkillEffect").tap();
        EXPECT_THAT(log.back(), HasSubstr(std::string("show skill ") + skill));
    }
    showcase->get<Widget>("createUnlockMode").tap(); // two at once
    frames(2);
}
