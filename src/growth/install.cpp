/*
 * Registers three scenes by mode and three layers by name, so that SceneManager can open them on
 * request. It has to run before the first such request, and the names must match the strings used
 * there, such as those PlayerCenterMainLayer passes to openDrinks.
 */
#include "growth/install.h"

#include "foundation/scenes/scene_manager.h"
#include "growth/drinks/player_center_add_exp_layer.h"
#include "growth/drinks/player_center_add_power_layer.h"
#include "growth/factory/factory_scene.h"
#include "growth/player_center_scene.h"
#include "growth/player_gp_layer.h"
#include "growth/props_factory_layer.h"

void growth::install()
{
    SceneManager::registerScene<PlayerCenterScene>(scene_mode::player_cover);
    SceneManager::registerScene<PropsFactoryLayer>(scene_mode::props);
    SceneManager::registerScene<FactoryScene>(scene_mode::power_up);
    SceneManager::registerLayer<PlayerCenterAddExpLayer>("PlayerCenterAddExpLayer");
    SceneManager::registerLayer<PlayerCenterAddPowerLayer>("PlayerCenterAddPowerLayer");
    SceneManager::registerLayer<PlayerGPLayer>("PlayerGPLayer");
}
