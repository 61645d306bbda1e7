// The whole game as its user has it before him: logged in and in the town, with a game server on the
// loopback. For tests that open a screen and tap through it.
#pragma once

#include <cstdlib>
#include <filesystem>
#include <functional>
#include <limits>
#include <string>
#include <string_view>

#include "app/wiring.h"
#include "core/files.h"
#include "engine/texts/label.h"
#include "engine/widgets/image.h"
#include "engine/widgets/widget.h"
#include "foundation/data/global_data.h"
#include "foundation/scenes/renewal.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/settings/game_save.h"
#include "foundation/settings/sound_manager.h"
#include "foundation/support.h"
#include "foundation/user/told_anew.h"
#include "protocol/hooks.h"
#include "protocol/network.h"
#include "server/calendar.h"
#include "server/game_server.h"
#include "startup/login_loading.h"

class TownTest : public StageTest {
protected:
    TownTest()
    {
        files::start(BUILD_DIR "/kit", folder);
        cGameSave::reload(); // not what the last test has set
        // Nobody comes by meanwhile.
        (*server.user("1"))["healthcenter"].set("snatcher_comes", std::numeric_limits<double>::max());
        app::start("127.0.0.1", server.port());
        global_data::state.fields[global_data::DATA::limit_time]
            = server::datedEvents(*server.world()); // as an update brings it
        frames(2);
        logIn();
    }

    // Without an account service and loading screen, which take their time and have tests of their own.
    static void logIn()
    {
        auto& hooks = cNetwork::hooks();
        hooks.LoginManager.account = [] {
            return cNetwork::Account{"1", "local", "plon", "manager@club.example"};
        };
        hooks.LoginLoading.create = [] {
            const auto loader = std::make_shared<Node>();
            loader->after(0.1, LoginLoading::enterTown);
            return loader;
        };
        cNetwork::login();
        pass(2);
        SceneManager::removeCurLayer(); // the list of events, which he sees first
    }

    // As another user who comes after this one, straight from the screen that is shown.
    static void logInAnew()
    {
        SceneManager::tranforScene(scene_mode::login);
        pass(1);
        logIn();
    }

    void TearDown() override
    {
        cNetwork::closeConnection();
        SceneManager::reset();
        soundManager::reset();
        StageTest::TearDown();
        std::filesystem::remove_all(folder);
    }

    static std::string text(std::string_view name) { return stage::runningScene()->get<Widget>(name).text(); }

    // As after a lost answer: the server is asked for all that it tells of the user.
    static void tellAnew(const std::function<void()>& ask)
    {
        told_anew::begin();
        ask();
        renewal::heardNews();
        pass(0.2);
    }

    // Taps the right one of an alert's buttons.
    static void confirm()
    {
        pass(0.3); // it pops in
        tapOn(*stage::runningScene()->get<Widget>("Button_Sure").parent()->children().back());
        pass(0.3);
    }

    // What rises over the scene.
    static std::string toast()
    {
        for (const auto& child : stage::runningScene()->children())
            if (const auto* const message = dynamic_cast<const Image*>(child.get()))
                if (const auto* const words = dynamic_cast<const Label*>(message->children().front().get()))
                    return words->text();
        return "";
    }

    // Leaves a picture in the folder that PICTURES names, for whoever wants to see the screen.
    static void look(const std::string& name)
    {
        if (const char* const pictures = std::getenv("PICTURES"))
            stage::savePicture(std::string(pictures) + "/" + name + ".png");
    }

    const std::string folder = testing::TempDir() + "town_" + std::to_string(getpid());
    GameServer server{{PROJECT_DIR "/server", BUILD_DIR "/kit"}};
};
