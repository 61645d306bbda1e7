/*
 * Connects this folder's code with the rest of the game. It registers the login scenes and the
 * register layer with SceneManager under the keys that lead to them, and fills the hooks through
 * which the protocol code asks for the account and the saved update files.
 */
#include "startup/install.h"

#include "core/files.h"
#include "foundation/scenes/scene_manager.h"
#include "protocol/hooks.h"
#include "startup/account/login_manager.h"
#include "startup/account/register_layer.h"
#include "startup/account/sdk_login.h"
#include "startup/first_run/choose_team_layer.h"
#include "startup/first_run/pick_name_layer.h"
#include "startup/login_loading.h"
#include "startup/login_scene.h"
#include "startup/update/event_dates.h"
#include "startup/update/package_folder.h"

void startup::install()
{
    SceneManager::registerScene<LoginScene>(scene_mode::login);
    SceneManager::registerScene<PickNameLayer>(scene_mode::pick_name);
    SceneManager::registerScene<ChooseTeamLayer>(scene_mode::choose_team);
    SceneManager::registerLayer("register_layer", [](const Value& mode, const SceneManager::Answer&) {
        return register_layer::create(register_layer::Mode(mode.integer()));
    });
    SceneManager::hooks().reportVelmorUser = SdkLogin::getVelmorParam;
    auto& hooks = cNetwork::hooks();
    // Put together at each call, so a request gets the account of that moment, not the one known
    // when the hook was set.
    hooks.LoginManager.account = [] {
        return cNetwork::Account{LoginManager::getUid(), LoginManager::getToken(), LoginManager::getChannel(),
            LoginManager::getUserName()};
    };
    hooks.LoginManager.isTemp = LoginManager::isTemp;
    LoginLoading::install();
    // A manifest that hasn't been saved gives an empty name, not a path that leads nowhere.
    hooks.assetsDownLoad.manifestFile = [] {
        const std::string file = packageFolder::savedManifest();
        return files::exists(file) ? file : "";
    };
    hooks.assetsDownLoad.readEventDates = eventDates::readAnew;
}
