#include "equipment/install.h"

#include "equipment/equip_change_layer.h"
#include "equipment/equip_scene.h"
#include "equipment/god/god_equip_layer.h"
#include "equipment/prototype/equip_tiny_game.h"
#include "equipment/prototype/equipment_layer.h"
#include "equipment/team_player_change_equipment.h"
#include "foundation/scene_manager.h"

void equipment::install()
{
    SceneManager::registerScene<EquipScene>(scene_mode::equip);
    SceneManager::registerLayer<EquipChangeLayer>("equip_change_layer");
    SceneManager::registerLayer<TeamPlayerChangeEquipment>("TeamPlayerChangeEquipment");
    SceneManager::registerLayer("god_equip_layer", GodEquipLayer::create);

    // Nothing in the game opens these.
    SceneManager::registerLayer<EquipmentLayer>("EquipmentLayer");
    SceneManager::registerLayer("TinyGameStartLayer", TinyGameStartLayer::create);
}
