// The edition that publishers review: its settings, and the hall that only its town has.
#include "core/json.h"
#include "foundation/device/native.h"
#include "foundation/tips/unlocking.h"
#include "foundation/user/roster.h"
#include "hub/town/support.h"
#include "startup/server_list.h"
#include "startup/services.h"
#include "tutorial/level_news.h"
#include "tutorial/new_guide_manager.h"

namespace {

// Edition has to stay the first base: bases are constructed in this order, and the constructor of
// InTownTest already enters the town, which must be built with this edition's settings.
struct ReviewTest : Edition, InTownTest {
    ReviewTest()
        : Edition(game_config::review)
    {
    }
};

// Collects the words of a node and of everything below it, parents first. Nodes that aren't
// widgets add only their children's words, and the line break keeps neighbours from running
// together into a false match.
std::string wordsIn(const Node& node)
{
    const auto* const widget = dynamic_cast<const Widget*>(&node);
    std::string words = widget ? widget->text() + "\n" : "";
    for (const auto& child : node.children())
        words += wordsIn(*child);
    return words;
}

}

TEST_F(ReviewTest, TheServersSettingsLeadToIt)
{
    const std::string file = folder + "/settings.json";
    files::writeExact(file, json::write(server.web().clientSettings()));
    // Undoes what the fixture has set, so that only the file can bring the edition back.
    game_config::setSeason("");
    EXPECT_FALSE(cTools::isPubAdminVersion());
    services::load(file);
    EXPECT_TRUE(cTools::isPubAdminVersion());
    sceneLaunchLoaing::refreshServerList();
    EXPECT_EQ(global_data::game_servers.at(1).at(1)["ip"], Value("127.0.0.1"));
    // The settings are shared by the whole program and would outlive this test.
    services::settings() = {};
}

TEST_F(ReviewTest, TacticsAreTrainedInItsTown)
{
    look("review-town");
    // visit() first drags the building towards the middle, as it may lie beyond the edge of the
    // screen.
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

TEST_F(ReviewTest, LevelsPromiseNothingThatItsTownLacks)
{
    std::string promises;
    for (const Value& prompt : global_data::levelup_prompt)
        promises += prompt["detail"].text() + "\n";
    // Makes sure that there are promises to search; with an empty text the loop below would prove
    // little.
    EXPECT_THAT(promises, testing::HasSubstr("战术训练"));
    // A part that isn't offered must not have its name in the promises. One that is offered may be
    // missing there.
    for (const auto& [id, part] : global_data::unlock.fields())
        EXPECT_FALSE(!Global_Config::isOffered(Value(id).integer())
            && promises.find(part["content"].text()) != std::string::npos)
            << part["content"].text();

    // A set, because ElementsAre below compares in ascending order and a guide may be announced
    // more than once.
    std::set<int> announced;
    // One level at a time, since news is told for a step from one level to the next. The queue is
    // emptied after each step, so that it doesn't grow over all the levels.
    for (int level = 2; level <= Global_Config::player_max_level(); ++level) {
        LevelNews::tell(level - 1, level);
        for (const NewGuideManager::Guide& guide : NewGuideManager::newGuideId())
            announced.insert(guide.id);
        NewGuideManager::newGuideId().clear();
    }
    EXPECT_THAT(announced,
        testing::ElementsAre(10005, 10006, 10007, 10008, 10009, 11002, 11003, 11005, 11006, 11008, 11009));
}

TEST_F(ReviewTest, HelpAndPrivilegesAreSilentOfWhatItsTownLacks)
{
    using namespace testing;
    const auto help = SceneManager::openLayer("help_layer");
    tapOn(help->get<Widget>("Check_Box_05"));
    // The words that must be there show that the right page was read, which the missing ones alone
    // wouldn't.
    EXPECT_THAT(wordsIn(*help), AllOf(HasSubstr("精英赛怎么打？"), Not(HasSubstr("球员试炼"))));
    const auto privileges = SceneManager::openLayer("vip_layer");
    EXPECT_THAT(wordsIn(*privileges), AllOf(HasSubstr("每天可兑换金币"), Not(HasSubstr("VIP试炼"))));
}
