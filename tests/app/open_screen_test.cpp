// The short way to a screen, and what the program says when it has none to show.
#include "app/open_screen.h"

#include <cstdio>

#include "app/support.h"

using testing::AllOf;
using testing::HasSubstr;
using testing::ThrowsMessage;

namespace {

TEST_F(TownTest, EveryScreenOpensByItsName)
{
    app::openScreen("player_cover");
    EXPECT_EQ(stage::runningScene()->name(), "PlayerCenter");
    app::openScreen("3");
    EXPECT_EQ(stage::runningScene()->name(), "MainScene");
    app::openScreen("power_up");
    EXPECT_NE(text("Panel_Produce/AtlasLabel_ys_num"), "0") << "what it shows has been asked for";

    Value given;
    SceneManager::registerLayer("Probe", [&](const Value& argument, const SceneManager::Answer&) {
        given = argument;
        return std::make_shared<Node>();
    });
    app::openScreen("Probe", {{"id", 3}});
    EXPECT_EQ(given["id"].integer(), 3);
}

TEST_F(TownTest, AScreenThatDoesntOpenSaysWhy)
{
    EXPECT_THAT([] { app::openScreen("Mail"); },
        ThrowsMessage<std::runtime_error>(
            AllOf(HasSubstr("player_cover (2)"), HasSubstr("GetPackageLayer"))));
    server.next({.fail = 1});
    EXPECT_THAT(
        [] { app::openScreen("player_cover"); }, ThrowsMessage<std::runtime_error>(HasSubstr("told")));
}

TEST(Program, EndsWithTheReasonWhenThereIsNothingToShow)
{
    struct {
        const char *options, *reason;
    } const rows[] = {
        {"--package " BUILD_DIR "/kit", "there is no display"},
        {"--package " PROJECT_DIR "/assets --picture nothing.png", "playerlist_pve.txt"}, // no tables there
    };
    for (const auto& row : rows) {
        const std::string command = "env -u DISPLAY -u WAYLAND_DISPLAY " BUILD_DIR "/src/club ";
        FILE* const program = popen((command + row.options + " 2>&1").c_str(), "r");
        ASSERT_TRUE(program);
        std::string said;
        for (int c; (c = std::getc(program)) != EOF;)
            said += char(c);
        EXPECT_NE(pclose(program), 0) << row.options;
        EXPECT_THAT(said, HasSubstr(row.reason));
    }
}

}
