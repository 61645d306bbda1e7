// The game as it starts on a phone, with all its servers on the loopback.
#pragma once

#include <chrono>
#include <filesystem>
#include <functional>
#include <string>
#include <thread>

#include "core/credentials.h"
#include "core/files.h"
#include "engine/widgets/widget.h"
#include "foundation/data/global_data.h"
#include "foundation/device/native.h"
#include "foundation/settings/game_save.h"
#include "foundation/support.h"
#include "server/game_server.h"
#include "startup/logo_scene.h"
#include "startup/services.h"
#include "startup/update/hot_update.h"
#include "startup/update/package_folder.h"

class StartTest : public GameTest {
protected:
    StartTest()
    {
        global_data::state = {}; // what the last test has left would hold the start up
        native::install();
        credentials::useFileOnly(folder);
        cGameSave::reload(); // not what the last test has set
        services::settings() = server.web().clientSettings();
        files::setSearchPaths(packageFolder::firstSearchPaths());
    }

    void TearDown() override
    {
        assetsDownLoad::reset();
        sceneLogo::shown() = false;
        services::settings() = {};
        global_data::state = {};
        GameTest::TearDown();
    }

    // Frames until that is so; downloads take real time.
    static bool happens(const std::function<bool()>& what)
    {
        for (int frame = 0; frame < 3000 && !what(); ++frame) {
            stage::frame();
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        return what();
    }
    static bool reaches(std::string_view sceneName)
    {
        return happens([&] { return stage::runningScene()->name() == sceneName; });
    }

    // The text of the open alert; waits for one.
    static std::string alert()
    {
        const auto text = [] { return stage::runningScene()->find<Widget>("Mention_Text"); };
        if (!happens(text))
            return "no alert";
        pass(0.5); // it pops in
        return text()->text();
    }

    static void look(const std::string& name)
    {
        if (const char* const pictures = std::getenv("PICTURES"))
            stage::savePicture(std::string(pictures) + "/" + name + ".png");
    }

    GameServer server{{PROJECT_DIR "/server", BUILD_DIR "/kit"}};
};
