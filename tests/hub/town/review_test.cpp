// The edition that publishers review: its settings, and the hall that only its town has.
#include "core/json.h"
#include "foundation/native.h"
#include "hub/town/support.h"
#include "startup/server_list.h"
#include "startup/services.h"

namespace {

struct ReviewTest : Edition, InTownTest {
    ReviewTest()
        : Edition(game_config::review)
    {
    }
};

}

TEST_F(ReviewTest, TheServersSettingsLeadToIt)
{
    const std::string file = folder + "/settings.json";
    files::writeExact(file, json::write(server.web().clientSettings()));
    game_config::setSeason("");
    EXPECT_FALSE(cTools::isPubAdminVersion());
    services::load(file);
    EXPECT_TRUE(cTools::isPubAdminVersion());
    sceneLaunchLoaing::refreshServerList();
    EXPECT_EQ(global_data::game_servers.at(1).at(1)["ip"], Value("127.0.0.1"));
    services::settings() = {};
}

TEST_F(ReviewTest, TacticsAreTrainedInItsTown)
{
    look("review-town");
    visit("Panel_training_camp");
    pass(1);
    EXPECT_EQ(stage::runningScene()->name(), "tactics_train_layer");
    look("review-hall");
    tapOn("Tactic_Button_1");
    tapOn("Button_Update");
    tapOn("Button_Rule");
    pass(0.5);
    look("review-rules");
    EXPECT_EQ(text("Text_Total_Title"), "战术训练规则说明");
    for (const Value& rule : global_data::league_rule)
        EXPECT_THAT(rule["rules"].text(), testing::Not(testing::HasSubstr("争霸赛")));
}
