/*
 * Tells the SceneManager which scene belongs to which mode and which layer to which name, so that
 * they can be opened by these keys without including their classes.
 */
#include "modes/install.h"

#include "foundation/scenes/scene_manager.h"
#include "modes/allstar/east_west_scene.h"
#include "modes/arena/arena_scene.h"
#include "modes/arena/notice_layer.h"
#include "modes/arena/rank_layer.h"
#include "modes/contest/league_layer.h"
#include "modes/ladder/back_to_back_scene.h"
#include "modes/league/jrv_award_layer.h"
#include "modes/league/league_campaign_scene.h"
#include "modes/player_info_layer.h"
#include "modes/sanguo/sanguo_scene.h"
#include "modes/snatch/snatch_scene.h"
#include "modes/trials/trials_scene.h"

void modes::install()
{
    // Registered with its own create function, unlike the scenes below that are given by type
    // alone.
    SceneManager::registerScene(scene_mode::pve_JRV, LeagueCampaignScene::create);
    SceneManager::registerLayer<JRVAwardLayer>("jrv_award_layer");
    SceneManager::registerLayer<PlayerInfoLayer>("playerInfo_layer");
    SanguoScene::install();

    SceneManager::registerScene<TrialsScene>(scene_mode::player_trial);

    SceneManager::registerScene<EastWestScene>(scene_mode::east_west);

    SceneManager::registerScene<BackToBackScene>(scene_mode::backtoback);

    // Despite its name this is a BasicScene, so it is registered as a scene and not as a layer.
    SceneManager::registerScene<League_layer>(scene_mode::league);

    SceneManager::registerScene<ArenaScene>(scene_mode::pvp);
    SceneManager::registerLayer<RankLayer>("pvp_rank_layer");
    SceneManager::registerLayer<NoticeLayer>("notice_layer");

    SceneManager::registerScene<SnatchScene>(scene_mode::GodMysical);
    // The key is taken from SnatchScene itself, so both places use the same one.
    SceneManager::expectData(SnatchScene::lastChoice);
}
