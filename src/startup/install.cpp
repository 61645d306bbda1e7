#include "startup/install.h"

#include "core/files.h"
#include "foundation/loading_layer.h"
#include "foundation/scene_manager.h"
#include "protocol/hooks.h"
#include "startup/login_scene.h"
#include "startup/update/package_folder.h"

namespace {

constexpr double loadingTime = 0.5; // seconds; the town's first request goes out after the login is done

std::shared_ptr<Node> createLoader()
{
    auto loader = mylib::addLoadingInfoLayer();
    loader->after(loadingTime, [] { SceneManager::tranforScene(scene_mode::main); });
    return loader;
}

}

void startup::install()
{
    SceneManager::registerScene<LoginScene>(scene_mode::login);
    auto& hooks = cNetwork::hooks();
    hooks.LoginManager.account = [] {
        return cNetwork::Account{.uid = "1", .token = "local", .channel = "plon", .userName = "local"};
    };
    hooks.LoginLoading.create = createLoader;
    hooks.assetsDownLoad.manifestFile = [] {
        const std::string file = packageFolder::savedManifest();
        return files::exists(file) ? file : "";
    };
}
