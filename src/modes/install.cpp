#include "modes/install.h"

#include "foundation/scene_manager.h"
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
#include "modes/trials/player_trial_layer.h"
#include "modes/trials/player_vip_trial_layer.h"
#include "modes/trials/trials_scene.h"
#include "protocol/hooks.h"
#include "startup/login_scene.h"

void modes::install()
{
    SceneManager::registerScene(scene_mode::pve_JRV, LeagueCampaignScene::create);
    SceneManager::registerLayer<JRVAwardLayer>("jrv_award_layer");
    SceneManager::registerLayer<PlayerInfoLayer>("playerInfo_layer");
    SceneManager::expectData(LeagueCampaignScene::lastVisit);
    SanguoScene::install();

    SceneManager::registerScene<TrialsScene>(scene_mode::player_trial);
    LoginScene::hooks().PlayerTrialLayer.initIndex = PlayerTrialLayer::initIndex;
    LoginScene::hooks().PlayerVipTrialLayer.resetPageItemIndex = PlayerVipTrialLayer::resetPageItemIndex;

    SceneManager::registerScene<EastWestScene>(scene_mode::east_west);

    SceneManager::registerScene<BackToBackScene>(scene_mode::backtoback);
    cNetwork::hooks().GameRoundLayer.showNextAnimation
        = [](bool on) { GameRoundLayer::isShowNextAnimation = on; };
    cNetwork::hooks().GameRoundLayer.onObtainAward = BackToBackScene::onObtainAward;
    cNetwork::hooks().BackToBackScene.forgetScroll = [] { BackToBackScene::scrollView_x.reset(); };

    SceneManager::registerScene<League_layer>(scene_mode::league);

    SceneManager::registerScene<ArenaScene>(scene_mode::pvp);
    SceneManager::registerLayer<RankLayer>("pvp_rank_layer");
    SceneManager::registerLayer<NoticeLayer>("notice_layer");
    ArenaScene::hearReplies();

    SceneManager::registerScene<SnatchScene>(scene_mode::GodMysical);
    SceneManager::expectData(SnatchScene::lastChoice);
}
