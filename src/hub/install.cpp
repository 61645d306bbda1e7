#include "hub/install.h"

#include "foundation/scene_manager.h"
#include "foundation/user_data.h"
#include "hub/help_layer.h"
#include "hub/town/town_memory.h"
#include "hub/town/town_scene.h"
#include "hub/user_info_layer.h"
#include "protocol/hooks.h"
#include "startup/login_scene.h"

void hub::install()
{
    townMemory() = {};
    SceneManager::registerScene<TownScene>(scene_mode::main);
    SceneManager::registerLayer<HelpLayer>("help_layer");
    SceneManager::registerLayer<UserInfoLayer>("userInfoLayer");
    LoginScene::hooks().MainScene.resetScroll = [] { townMemory().ui_scroll_x = TownMemory::INIT_SCROLL_X; };
    auto& town = cNetwork::hooks().MainScene;
    town.showRedDot = [](cNetwork::RedDot, bool) { SceneManager::notifyUpdateUI("redDot"); };
    town.upNoticeList = [] {
        townMemory().notices.plan(SceneManager::getKeepData("NewNoticeNotify"), cUserData::serverNow());
    };
}
