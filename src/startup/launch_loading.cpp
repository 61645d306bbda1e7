/*
 * Leads from the end of the update to the login. create() takes over the update's result, sets the
 * search paths and verifies the files; the first time that succeeds it hands out the logo, which
 * calls create() again when it ends. That later call schedules goOn() and returns the backdrop.
 * goOn() checks the version, gets the server list and opens the login, and only then sets the
 * hooks for sheets and pictures.
 */
#include "startup/launch_loading.h"

#include <array>
#include <stdexcept>
#include <string>

#include "core/bridge.h"
#include "core/files.h"
#include "core/http.h"
#include "core/log.h"
#include "engine/pictures/sheets.h"
#include "engine/pictures/texture.h"
#include "foundation/data/global_data.h"
#include "foundation/device/shader.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/screens/alert_layer.h"
#include "foundation/screens/backdrop.h"
#include "foundation/screens/mylib.h"
#include "foundation/tips/tips_layer.h"
#include "protocol/network.h"
#include "startup/entry.h"
#include "startup/logo_scene.h"
#include "startup/server_list.h"
#include "startup/update/hot_update.h"
#include "startup/update/package_folder.h"
#include "startup/update/verification.h"
#include "startup/update/version_gate.h"

namespace sceneLaunchLoaing {

namespace {

// The limit of 10 s covers the start of goOn(); refreshServerList() then sets its own of 8 s.
constexpr double continuationDelay = 0.1, requestLimit = 10; // seconds

// Large sheets that many screens ask for, each with one of its frames: while that is known, so is the sheet.
struct KnownSheet {
    std::string_view sheet, frame;
};
constexpr std::array<KnownSheet, 9> knownSheets{{
    {"all_item_icon.plist", "Item-Diamond-1.png"},
    {"activeskill.plist", "activeskill_500001.png"},
    {"passive_skill.plist", "passiveSkill_1001.png"},
    {"all_player_portrait_130.plist", "jrvhead_ip_100018.png"},
    {"all_sanguo_portrait_102.plist", "sanguo_portrait_1.png"},
    {"all_equipment_icon.plist", "Eqpt-AGIshoes-2.png"},
    {"all_sanguo_Technical_102.plist", "Technical_510001.png"},
    {"all_sanguo_Technicaldebris_114.plist", "Technicaldebris_510001.png"},
    {"all_tactics_icon_80.plist", "tactics_icon_101.png"},
}};

// Refuses a sheet only if it is in the table and its frame is at hand: "all_item_icon.plist" is
// refused once "Item-Diamond-1.png" is found. A sheet that isn't in the table is wanted each time.
bool isWanted(std::string_view sheet)
{
    for (const auto& [known, frame] : knownSheets)
        if (sheet == known && pictures::find(frame, From::frame))
            return false;
    logging::write("载入sprite sheet 资源:" + std::string(sheet));
    return true;
}

std::string substitute(std::string_view missing)
{
    tips_layer::createFadeTips("缺少图片: " + std::string(missing), mylib::redColor, true);
    return "GUI/image.png";
}

void goOn()
{
    // Kept from here on, because after the change of scene runningScene() gives the login, and the
    // alerts have to be moved from this one.
    const auto launch = stage::runningScene();
    http::setLimit(requestLimit);
    // Whoever doesn't pass stays in the launch scene: no list is fetched and no login opened.
    if (!versionGate::isPassed(versionGate::Stage::launch))
        return;
    bridge::call("AppController", "registerLocalNotification", Value::record());
    try {
        // The login scene reads the chosen server while it is being built, so the list and the
        // tables have to be there first.
        refreshServerList();
    } catch (const global_data::MissingTable& missing) {
        return SceneManager::endGame(missing.what());
    }
    // Has to come before the login scene, whose constructor may already call closeConnection().
    cNetwork::install();
    SceneManager::tranforScene(scene_mode::login, {}, {}, true);
    cAlertLayer::moveAlerts(*launch, *stage::runningScene(), 0); // what has been told until now
    sheets::setHook(isWanted);
    pictures::setSubstitute(substitute);
    mylib::preHandleNodeWidgetPlayerCenter();
}

}

std::shared_ptr<Scene> create()
{
    files::forget();
    // Taken before reset(), since the verification below still needs it.
    const assetsDownLoad::Fetched fetched = assetsDownLoad::fetched();
    assetsDownLoad::reset();
    files::setSearchPaths(packageFolder::searchPaths());
    // With damaged files goOn() isn't scheduled, so the empty scene leads nowhere. The change to
    // the backup server counts for the next download.
    if (!verification::isPassed(fetched)) {
        assetsDownLoad::changeBackupDownloadServerIP();
        return std::make_shared<Scene>();
    }
    // The logo's constructor sets shown(), so the call that it makes at its end gets past this
    // line.
    if (!sceneLogo::shown())
        return std::make_shared<sceneLogo>();

    // goOn() asks for the running scene, so it has to wait until the caller has put the returned
    // one on the stage.
    mylib::callLater(goOn, continuationDelay, "login");
    files::setSearchPaths(packageFolder::searchPaths(game_config::season()));
    // refreshServerList() loads the tables, and that has to happen after the search paths are set,
    // or they would be read from the files of before the update.
    if (global_data::loaded())
        throw std::runtime_error("the tables were loaded before the update was in force");
    cEntry::adaptToDevice();
    cShader::registerShader(true);
    const auto scene = std::make_shared<Scene>("sceneLaunchLoaing");
    addBackdrop(*scene, "Login-Background-ip.png");
    return scene;
}

}
