// The short way to a screen, and what the program says when it has none to show.
#include "app/open_screen.h"

#include <cstdio>

#include "app/support.h"
#include "core/json.h"
#include "core/log.h"
#include "core/temporary_folder.h"
#include "engine/widgets/scroll_view.h"
#include "foundation/data/global_data.h"
#include "foundation/user/kept.h"

using testing::AllOf;
using testing::HasSubstr;
using testing::ThrowsMessage;

namespace {

// Each kind of name is tried once: "player_cover" is a scene's own name, "3" is the number of a
// scene mode, and "power_up" is a screen whose label only leaves "0" once the data behind it has
// arrived.
TEST_F(TownTest, EveryScreenOpensByItsName)
{
    app::openScreen("player_cover");
    EXPECT_EQ(stage::runningScene()->name(), "PlayerCenter");
    app::openScreen("3");
    EXPECT_EQ(stage::runningScene()->name(), "MainScene");
    app::openScreen("power_up");
    EXPECT_NE(text("Panel_Produce/AtlasLabel_ys_num"), "0") << "what it shows has been asked for";

    Value given;
    // The probe keeps the argument it is created with, which shows that openScreen hands its
    // second parameter through to the layer unchanged.
    SceneManager::registerLayer("Probe", [&](const Value& argument, const SceneManager::Answer&) {
        given = argument;
        return std::make_shared<Node>();
    });
    app::openScreen("Probe", {{"id", 3}});
    EXPECT_EQ(given["id"].integer(), 3);
}

// Lists that are seen on the node, wherever they stand.
void collectLists(const Node& node, std::vector<const Node*>& lists)
{
    for (const auto& child : node.children()) {
        // A hidden child is passed over together with everything below it, so a list on a page
        // that isn't shown doesn't count.
        if (!child->visible())
            continue;
        if (dynamic_cast<const ScrollView*>(child.get()))
            lists.push_back(child.get());
        // The search goes on below a list as well, so lists within lists are collected too.
        collectLists(*child, lists);
    }
}

// Nobody has asked for what would stand in its lists.
bool isEmpty(const Node& screen)
{
    std::vector<const Node*> lists;
    collectLists(screen, lists);
    // A screen without any visible list doesn't count as empty, and one filled list is enough.
    // With two lists of 0 and 4 children the result is false; with 0 and 0 it is true.
    return !lists.empty()
        && std::ranges::all_of(lists, [](const Node* list) { return list->children().empty(); });
}

TEST_F(TownTest, EveryNameBringsItsScreenWithWhatItShows)
{
    std::vector<std::string> log;
    // The listener writes into the local log, so it has to be replaced at the end of the test,
    // before log goes out of scope.
    logging::setListener([&](std::string_view line) { log.emplace_back(line); });
    const auto open = [&](const std::string& name, const std::string& kind) {
        SCOPED_TRACE(name);
        // Every screen is opened from the town, and the log is cleared only after the way there,
        // so the line that is looked for can't stem from an earlier screen.
        SceneManager::tranforScene(scene_mode::main);
        pass(0.5);
        log.clear();
        EXPECT_NO_THROW(app::openScreen(name));
        EXPECT_THAT(log, testing::Contains("opens " + kind + " " + name));
        pass(0.5);
        look("open-" + name);
        const Node& shown = *stage::runningScene();
        // A scene is searched as a whole. For a layer only the scene's last child is, since the
        // lists of the scene beneath would otherwise hide that the layer's own are empty.
        EXPECT_FALSE(isEmpty(kind == "scene" ? shown : *shown.children().back()));
    };
    for (const std::string& popup : SceneManager::registeredLayers())
        if (!popup.starts_with("XMAS") && !popup.starts_with("NY")) // other editions have them
            open(popup, "layer");
    for (const scene_mode mode : SceneManager::registeredScenes())
        if (mode != scene_mode::login)
            open(std::to_string(int(mode)), "scene");
    open(std::to_string(int(scene_mode::login)), "scene"); // it ends the connection
    logging::setListener({});
}

// Every server learns of new players and things while clients run.
TEST_F(TownTest, WhatTheTablesLackIsShownAllTheSame)
{
    // These are opened while the tables are still complete. What is forgotten afterwards goes by
    // what kept:: holds by then.
    app::openScreen("player_cover");
    app::openScreen("equip");
    app::openScreen("props");
    const auto forgetRows = [](const Value& table, const Value& owned, std::string_view id) {
        // Lists count from 1, and only every other entry loses its row: of five, the first, third
        // and fifth. The screens thus have known and unknown things to show side by side.
        for (std::size_t n = 1; n <= owned.size(); n += 2)
            table.set(owned.at(n)[id].text(), {});
    };
    forgetRows(global_data::player_data, kept::roles(), "role_template_id");
    forgetRows(global_data::equip, kept::equipment(), "equip_template_id");
    forgetRows(global_data::item, kept::items(), "item_template_id");
    const auto open = [&](const std::string& name) {
        SCOPED_TRACE(name);
        SceneManager::tranforScene(scene_mode::main);
        pass(0.5);
        EXPECT_NO_THROW(app::openScreen(name));
        pass(1);
        look("unknown-" + name);
        // The errors are taken out as they are checked, so those of one screen aren't blamed on
        // the next.
        EXPECT_THAT(std::exchange(errors, {}), testing::IsEmpty());
    };
    for (const std::string name :
        {"player_cover", "equip", "props", "skill", "shop", "TeamPlayerInfo", "PlayerCenterAddExpLayer",
            "TeamPlayerChangeEquipment", "TeamPlayerUpStarLayer", "jrv_award_layer", "userInfoLayer"})
        open(name);
}

TEST_F(TownTest, AScreenThatDoesntOpenSaysWhy)
{
    // No screen is called "Mail", so the message has to offer what there is: scenes with their
    // numbers, and layers.
    EXPECT_THAT([] { app::openScreen("Mail"); },
        ThrowsMessage<std::runtime_error>(
            AllOf(HasSubstr("player_cover (2)"), HasSubstr("GetPackageLayer"))));
    // The failing answer is queued immediately before the screen is opened, so that it meets a
    // request of this screen.
    server.next({.fail = 1});
    EXPECT_THAT(
        [] { app::openScreen("player_cover"); }, ThrowsMessage<std::runtime_error>(HasSubstr("told")));
}

// The game as a program, on a machine without a display. What its graphics driver leaks, a sanitized build
// would report.
struct Visit {
    int outcome = 0;
    std::string said;
};
Visit runGame(const std::string& environment, const std::string& options)
{
    // The shell splits this line, so a path within the options can't contain spaces. Errors go to
    // the same pipe as the output, which is how the reason for an early end gets into said.
    const std::string command = "env -u DISPLAY -u WAYLAND_DISPLAY ASAN_OPTIONS=detect_leaks=0 " + environment
        + " " BUILD_DIR "/src/club " + options + " 2>&1";
    FILE* const program = popen(command.c_str(), "r");
    std::string said;
    // Reading up to the end comes before pclose. A program that still writes would otherwise find
    // the pipe closed.
    for (int c; (c = std::getc(program)) != EOF;)
        said += char(c);
    // pclose waits for the program and returns its wait status, not the bare exit code: on Linux
    // an exit with 1 arrives as 256. Callers should only compare it with 0.
    return {pclose(program), said};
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
        const Visit visit = runGame("", row.options);
        EXPECT_NE(visit.outcome, 0) << row.options;
        EXPECT_THAT(visit.said, HasSubstr(row.reason));
    }
}

TEST(Program, ShowsAScreenWhoeverHasPlayedHere)
{
    const TemporaryFolder home(testing::TempDir() + "program_test-");
    const std::string settings = home.path + "/settings.json", picture = home.path + "/picture.png",
                      store = home.path + "/club/store.json",
                      account = R"({"channel_login_user":"me@club.example","channel_login_channel":"plon"})";
    // The store is written where the program looks for it when XDG_DATA_HOME names this folder, so
    // the account of whoever runs the test isn't touched.
    std::filesystem::create_directory(home.path + "/club");
    files::writeExact(store, account);
    GameServer server({PROJECT_DIR "/server", BUILD_DIR "/kit"}); // which doesn't know him
    files::writeExact(settings, json::write(server.web().clientSettings()));

    const Visit visit = runGame("XDG_DATA_HOME=" + home.path,
        "--package " BUILD_DIR "/kit --server 127.0.0.1:" + std::to_string(server.port()) + " --settings "
            + settings + " --open GetPackageLayer --picture " + picture);
    EXPECT_EQ(visit.outcome, 0) << visit.said;
    EXPECT_TRUE(std::filesystem::exists(picture));
    // The visit must leave the stored account as it was, byte for byte, though the server has
    // another user.
    EXPECT_EQ(files::readExact(store), account);
}

}
