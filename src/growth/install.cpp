#include "growth/install.h"

#include "foundation/scene_manager.h"
#include "growth/player_center_scene.h"

void growth::install()
{
    SceneManager::registerScene<PlayerCenterScene>(scene_mode::player_cover);
}
