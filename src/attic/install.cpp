/*
 * Makes the screens of the attic known to SceneManager, which can then open them by name. Nothing
 * is created here. One is a scene and is registered by its mode, the others are layers registered
 * by strings.
 */
#include "attic/install.h"

#include "attic/catalogue/illustration_layer.h"
#include "attic/equipment/equip_tiny_game.h"
#include "attic/equipment/equipment_layer.h"
#include "attic/factory/player_center_tili_recover.h"
#include "attic/factory/player_power_up_main_layer.h"
#include "attic/factory/player_power_up_record.h"
#include "attic/factory/snatch_opponent_layers.h"
#include "attic/fx_sample_layer.h"
#include "attic/military_layer.h"
#include "attic/old_tactics_layer.h"
#include "attic/players/team_player_information.h"
#include "attic/players/team_player_prop_layer.h"
#include "attic/players/team_player_talent_upgrade.h"
#include "attic/players/team_player_upgrade_layer.h"
#include "attic/players/team_player_upgrade_success_layer.h"
#include "foundation/scenes/scene_manager.h"

// The strings are the names to open a layer by and needn't match the class: MilitaryLayer is
// "military_layer". Renaming a class leaves them valid, but changing a string breaks whoever opens
// the layer by it.
void attic::install()
{
    SceneManager::registerScene<IllustrationLayer>(scene_mode::illustration);
    SceneManager::registerLayer<FX_sample_layer>("FX_sample_layer");
    SceneManager::registerLayer<MilitaryLayer>("military_layer");
    SceneManager::registerLayer<OldTacticsLayer>("old_tactics_layer");

    SceneManager::registerLayer<EquipmentLayer>("EquipmentLayer");
    // This one is given a create function instead of a type to construct.
    SceneManager::registerLayer("TinyGameStartLayer", TinyGameStartLayer::create);

    SceneManager::registerLayer<PlayerPowerUpMainLayer>("PlayerPowerUpMainLayer");
    SceneManager::registerLayer<PlayerPowerUpRecord>("PlayerPowerUpRecord");
    SceneManager::registerLayer<SnatchOpponentSearchLayer>("SnatchOpponentSearchLayer");
    SceneManager::registerLayer<SnatchOpponentChooseLayer>("SnatchOpponentChooseLayer");
    SceneManager::registerLayer<PlayerCenterTiliRecover>("PlayerCenterTiliRecover");
    // SnatchOpponentChooseLayer reads this reply with getKeepData to show the price of a search.
    SceneManager::expectData("SearchPanelRes");

    SceneManager::registerLayer<TeamPlayerInformation>("TeamPlayerInformation");
    SceneManager::registerLayer<TeamPlayerPropLayer>("TeamPlayerPropLayer");
    SceneManager::registerLayer<TeamPlayerTalentUpgrade>("TeamPlayerTalentUpgrade");
    SceneManager::registerLayer<TeamPlayerUpgradeLayer>("TeamPlayerUpgradeLayer");
    SceneManager::registerLayer<TeamPlayerUpgradeSuccessLayer>("TeamPlayerUpgradeSuccessLayer");
}
