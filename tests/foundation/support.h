// A stage with the asset package on it, for tests of what all screens are built on.
#pragma once

#include <filesystem>
#include <set>
#include <string>
#include <vector>

#include "core/bridge.h"
#include "core/files.h"
#include "core/log.h"
#include "engine/support.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/user/user_data.h"

class GameTest : public StageTest {
protected:
    GameTest()
    {
        files::start(BUILD_DIR "/kit", folder);
        logging::setListener([this](std::string_view line) { log.emplace_back(line); });
        SceneManager::hooks().send = [this](std::string_view message, const Value&) {
            requests.emplace_back(message);
            return !refused.contains(std::string(message));
        };
    }

    void TearDown() override
    {
        SceneManager::reset();
        SceneManager::hooks() = {};
        cUserData::reset();
        bridge::reset();
        StageTest::TearDown();
        logging::setListener({});
        std::filesystem::remove_all(folder);
    }

    const std::string folder = testing::TempDir() + "foundation_" + std::to_string(getpid());
    std::vector<std::string> log;
    std::vector<std::string> requests; // what was asked of the server
    std::set<std::string> refused;     // and which of it fails
};

// Taps the middle.
inline void tapOn(const Node& node)
{
    stage::tap(node.screenPoint({node.size().width / 2, node.size().height / 2}));
}

// The same for the widget with that name, anywhere on the running scene. Where others may have the name, too,
// a path tells which is meant: "Panel_Exchange/Button_Close".
inline void tapOn(std::string_view name)
{
    tapOn(stage::runningScene()->get<Widget>(name));
}

// Whether the running scene shows what has that name.
inline bool isShown(std::string_view name)
{
    const Node* node = stage::runningScene()->findNode(name);
    for (; node && node->visible(); node = node->parent())
        if (!node->parent())
            return true;
    return false;
}
