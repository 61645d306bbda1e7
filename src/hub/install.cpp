/*
 * Empties what the town remembers, then registers the town, the help and the user's profile so
 * that SceneManager can open them.
 */
#include "hub/install.h"

#include "foundation/scenes/scene_manager.h"
#include "hub/help_layer.h"
#include "hub/town/town_memory.h"
#include "hub/town/town_scene.h"
#include "hub/user_info_layer.h"

void hub::install()
{
    townMemory() = {};
    SceneManager::registerScene<TownScene>(scene_mode::main);
    SceneManager::registerLayer<HelpLayer>("help_layer");
    SceneManager::registerLayer<UserInfoLayer>("userInfoLayer");
}
