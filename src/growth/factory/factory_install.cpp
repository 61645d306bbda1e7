/*
 * Makes the factory's screens known to the scene manager: the scene under its mode, the layers
 * under their names. install() has to run before one of them is asked for, and a layer's name here
 * must match the one it is opened by.
 */
#include "growth/factory/factory_install.h"

#include "foundation/scene_manager.h"
#include "growth/factory/factory_scene.h"
#include "growth/factory/player_center_tili_recover.h"
#include "growth/factory/player_power_up_main_layer.h"
#include "growth/factory/player_power_up_record.h"
#include "growth/factory/snatch_opponent_layers.h"

void factory::install()
{
    SceneManager::registerScene<FactoryScene>(scene_mode::power_up);

    // Only tests and developers open these.
    SceneManager::registerLayer<PlayerPowerUpMainLayer>("PlayerPowerUpMainLayer");
    SceneManager::registerLayer<PlayerPowerUpRecord>("PlayerPowerUpRecord");
    SceneManager::registerLayer<SnatchOpponentSearchLayer>("SnatchOpponentSearchLayer");
    SceneManager::registerLayer<SnatchOpponentChooseLayer>("SnatchOpponentChooseLayer");
    SceneManager::registerLayer<PlayerCenterTiliRecover>("PlayerCenterTiliRecover");
    SceneManager::expectData("SearchPanelRes");
}
