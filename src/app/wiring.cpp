#include "app/wiring.h"

#include <memory>

#include <SDL_misc.h>

#include "app/club_scene.h"
#include "app/login_scene.h"
#include "app/town_scene.h"
#include "core/bridge.h"
#include "foundation/data/global_data.h"
#include "foundation/install.h"
#include "foundation/loading_layer.h"
#include "foundation/mylib.h"
#include "foundation/scene_manager.h"
#include "protocol/hooks.h"
#include "protocol/network.h"
#include "tutorial/install.h"

namespace {

constexpr double loadingTime = 0.5; // seconds; the town's first request goes out after the login is done

std::shared_ptr<Node> createLoader()
{
    auto loader = mylib::addLoadingInfoLayer();
    loader->after(loadingTime, [] { SceneManager::tranforScene(scene_mode::main); });
    return loader;
}

void registerScreens()
{
    SceneManager::registerScene(
        scene_mode::login, [](const Value&, const Value&) { return std::make_shared<LoginScene>(); });
    SceneManager::registerScene(
        scene_mode::main, [](const Value&, const Value&) { return std::make_shared<TownScene>(); });
    SceneManager::registerScene(
        scene_mode::player_cover, [](const Value&, const Value&) { return std::make_shared<ClubScene>(); });
}

void fillHooks()
{
    auto& hooks = cNetwork::hooks();
    hooks.LoginManager.account = [] {
        return cNetwork::Account{.uid = "1", .token = "local", .channel = "plon", .userName = "local"};
    };
    hooks.LoginLoading.create = createLoader;
    bridge::setBrowser([](const std::string& url) { return SDL_OpenURL(url.c_str()) == 0; });
}

}

void app::start(const std::string& server, int port)
{
    foundation::install();
    try {
        global_data::load();
    } catch (const global_data::MissingTable& missing) {
        return SceneManager::endGame(missing.what());
    }
    const Value local{
        {"serverid", "local"}, {"name", "本地服务器"}, {"ip", server}, {"port", port}, {"isDefault", true}};
    global_data::game_servers = Value::list({Value::list({local})});
    cNetwork::install();
    tutorial::install();
    fillHooks();
    registerScreens();
    SceneManager::tranforScene(scene_mode::login, {}, {}, true);
}
