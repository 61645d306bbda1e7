/*
 * Seeds the random numbers, fits the pictures' depth to the device, shows an empty scene, sets up
 * the folder and the search paths, and shortly afterwards brings on the scene for the update.
 */
#include "startup/entry.h"

#include <memory>
#include <string>

#include "core/bridge.h"
#include "core/files.h"
#include "core/random.h"
#include "engine/pictures/texture.h"
#include "engine/stage/stage.h"
#include "foundation/screens/mylib.h"
#include "startup/update/hot_update.h"
#include "startup/update/package_folder.h"

namespace cEntry {

namespace {

constexpr double updateDelay = 0.1; // seconds

}

void start()
{
    chance::seed(chance::now());
    adaptToDevice();
    stage::replaceAll(std::make_shared<Scene>());
    bridge::call("AppController", "createFolderIfNeed", {{"dirName", "tmp"}});
    files::setSearchPaths(packageFolder::firstSearchPaths());
    mylib::callLater([] { stage::replaceAll(assetsDownLoad::create()); }, updateDelay, "update");
}

void adaptToDevice()
{
    const bridge::Answer model = bridge::call("AppController", "deviceModle", Value::record());
    // Where the model can't be asked for, the pictures keep their full colours.
    if (model.made && hasLittleMemory(model.result.text()))
        textures::use16Bit(true);
}

// Compared as texts: "iphone3,1" is older than "iphone4".
bool hasLittleMemory(std::string_view model)
{
    constexpr std::string_view firstLarge[][2]{{"iphone", "iphone4"}, {"ipad", "ipad2"}, {"ipod", "ipod5"}};
    // The kind is tested first because texts of different kinds compare as well: "ipad3,1" is less
    // than "iphone4".
    for (const auto& [kind, first] : firstLarge)
        if (model.find(kind) != std::string_view::npos && model < first)
            return true;
    return false;
}

}
