/*
 * Ties the equipment screens to the keys by which SceneManager opens them.
 */
#include "equipment/install.h"

#include "equipment/equip_change_layer.h"
#include "equipment/equip_scene.h"
#include "equipment/god/god_equip_layer.h"
#include "equipment/team_player_change_equipment.h"
#include "foundation/scenes/scene_manager.h"

void equipment::install()
{
    SceneManager::registerScene<EquipScene>(scene_mode::equip);
    // These names must match those given to openLayer; PatchPage, for one, opens
    // "equip_change_layer" by name.
    SceneManager::registerLayer<EquipChangeLayer>("equip_change_layer");
    SceneManager::registerLayer<TeamPlayerChangeEquipment>("TeamPlayerChangeEquipment");
    SceneManager::registerLayer("god_equip_layer", GodEquipLayer::create);
}
