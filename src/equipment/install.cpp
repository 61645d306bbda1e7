#include "equipment/install.h"

#include "equipment/equip_scene.h"
#include "foundation/scene_manager.h"

void equipment::install()
{
    SceneManager::registerScene<EquipScene>(scene_mode::equip);
}
