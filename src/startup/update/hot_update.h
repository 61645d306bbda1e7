// The update that every start begins with: asks whether the asset packages have changed, fetches those that
// have, and goes on to the logo.
#pragma once

#include <memory>

#include "engine/stage/stage.h"
#include "startup/update/manifest.h"

namespace assetsDownLoad {

// Runs the update. The scene shows its progress when there is something to fetch, else it is empty: the logo
// or an alert follows.
std::shared_ptr<Scene> create();

void changeBackupDownloadServerIP(); // for as long as the module isn't reset

// What this start's update has fetched, for whoever checks it.
struct Fetched {
    int count = 0;                                 // packages
    std::vector<AssetFile> files;                  // all of the new manifest
    AssetIndex before;                             // of the manifest that was here
    std::optional<std::vector<AssetFile>> watched; // of the newest manifest that lists any
};
const Fetched& fetched();

void reset(); // as when the game starts

}
