#include "hub/install.h"

#include "foundation/scene_manager.h"
#include "hub/town_scene.h"

void hub::install()
{
    SceneManager::registerScene<TownScene>(scene_mode::main);
}
