#include "growth/install.h"

#include "foundation/scene_manager.h"
#include "growth/club_scene.h"

void growth::install()
{
    SceneManager::registerScene<ClubScene>(scene_mode::player_cover);
}
