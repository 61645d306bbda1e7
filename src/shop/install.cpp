#include "shop/install.h"

#include "foundation/scene_manager.h"
#include "shop/get_package_layer.h"
#include "shop/scouting/scouting_scene.h"

void shop::install()
{
    SceneManager::registerLayer<GetPackageLayer>("GetPackageLayer");
    SceneManager::registerScene<ScoutingScene>(scene_mode::scout);
}
