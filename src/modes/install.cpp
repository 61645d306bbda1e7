#include "modes/install.h"

#include "foundation/scene_manager.h"
#include "modes/league/jrv_award_layer.h"
#include "modes/league/league_campaign_scene.h"
#include "modes/league/player_info_layer.h"
#include "modes/sanguo/sanguo_scene.h"

void modes::install()
{
    SceneManager::registerScene(scene_mode::pve_JRV, LeagueCampaignScene::create);
    SceneManager::registerLayer<JRVAwardLayer>("jrv_award_layer");
    SceneManager::registerLayer<PlayerInfoLayer>("playerInfo_layer");
    SceneManager::expectData(LeagueCampaignScene::lastVisit);
    SanguoScene::install();
}
