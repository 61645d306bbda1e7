#include "startup/login_loading.h"

#include <array>

#include "engine/pictures/texture.h"
#include "foundation/popups/loading_layer.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/screens/alert_layer.h"
#include "protocol/actions/user.h"
#include "protocol/hooks.h"
#include "tutorial/guide_manager.h"

namespace {

constexpr std::array sheetPictures{
    "all_player_portrait_130.png", "all_item_icon.png", "all_equipment_icon.png"};
constexpr double untilRequests = 0.1; // seconds

bool isLoading = false;

}

void LoginLoading::install()
{
    isLoading = false;
    cNetwork::hooks().LoginLoading = {.create = create, .isLoginLoading = isLoginLoading};
}

std::shared_ptr<Node> LoginLoading::create()
{
    const auto loader = std::make_shared<LoginLoading>();
    loader->add(mylib::addLoadingInfoLayer());
    isLoading = true;
    const std::weak_ptr<LoginLoading> waiting = loader;
    for (const char* const picture : sheetPictures)
        textures::loadInBackground(picture, [waiting](bool) {
            if (const auto alive = waiting.lock())
                alive->loaded();
        });
    return loader;
}

// One that can't be loaded holds nobody up.
void LoginLoading::loaded()
{
    if (++sheetsLoaded == int(sheetPictures.size()))
        after(untilRequests, enterTown);
}

void LoginLoading::enterTown()
{
    const int lastAlert = cAlertLayer::newestAlert();
    // The tutorial would take somebody whose progress isn't known for a new user, and hold him in the town.
    if (!Actions::UserGuideInfoReq())
        GuideManager::switchOff();
    if (Actions::UserInfoReq() && Actions::MVPInfoReq())
        return SceneManager::tranforScene(scene_mode::main);
    // What he has been told of the reason goes with him.
    const std::shared_ptr<Scene> left = stage::runningScene();
    SceneManager::tranforScene(scene_mode::login);
    if (const auto login = SceneManager::getCurScene(); login && login != left)
        cAlertLayer::moveAlerts(*left, *login, lastAlert);
}

void LoginLoading::end()
{
    isLoading = false;
}

bool LoginLoading::isLoginLoading()
{
    return isLoading;
}
