/*
 * Starts the game in one of two ways: by handing over to cEntry, or by going straight to the login
 * with a single server filled in. Both install the foundation before all else, and the browser and
 * the folders before the first screen is asked for.
 */
#include "app/wiring.h"

#include <SDL_misc.h>

#include "app/installs.h"
#include "core/bridge.h"
#include "core/files.h"
#include "foundation/data/global_data.h"
#include "foundation/device/game_config.h"
#include "foundation/install.h"
#include "foundation/scenes/scene_manager.h"
#include "protocol/network.h"
#include "startup/entry.h"
#include "startup/update/package_folder.h"

namespace {

bool openPage(const std::string& url)
{
    return SDL_OpenURL(url.c_str()) == 0;
}

}

void app::start()
{
    foundation::install();
    bridge::setBrowser(openPage);
    app::installFolders();
    cEntry::start();
}

void app::start(const std::string& server, int port)
{
    foundation::install();
    // Comes before the tables are loaded, so that they are looked for in the season's folders too.
    // Without a season the paths stay as they are.
    if (const std::string_view season = game_config::season(); !season.empty())
        files::setSearchPaths(packageFolder::searchPaths(season));
    try {
        global_data::load();
    } catch (const global_data::MissingTable& missing) {
        return SceneManager::endGame(missing.what());
    }
    const Value local{
        {"serverid", "local"}, {"name", "本地服务器"}, {"ip", server}, {"port", port}, {"isDefault", true}};
    global_data::game_servers = Value::list({Value::list({local})});
    cNetwork::install();
    bridge::setBrowser(openPage);
    app::installFolders();
    SceneManager::tranforScene(scene_mode::login, {}, {}, true);
}
