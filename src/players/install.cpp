/*
 * Makes the screens of single players known to the scene manager by name. Other code opens them by
 * these texts and not by their classes, so a changed name has to be changed wherever it is used
 * too.
 */
#include "players/install.h"

#include "foundation/scenes/scene_manager.h"
#include "players/player_tips_layer.h"
#include "players/stars/big_star_layer.h"
#include "players/stars/team_player_up_star_layer.h"
#include "players/stars/team_player_upgrade_add_friendly_layer.h"
#include "players/team_player_info.h"

void players::install()
{
    SceneManager::expectData(TeamPlayerInfo::lastPage);
    SceneManager::registerLayer<BigStarLayer>("bigStar_layer");
    SceneManager::registerLayer<PlayerTipsLayer>("playertips_layer");
    SceneManager::registerLayer<TeamPlayerInfo>("TeamPlayerInfo");
    SceneManager::registerLayer<TeamPlayerUpStarLayer>("TeamPlayerUpStarLayer");
    SceneManager::registerLayer<TeamPlayerUpgradeAddFriendlyLayer>("TeamPlayerUpgradeAddFriendlyLayer");
}
