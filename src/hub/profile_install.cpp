/*
 * Ties the names of two popups to their classes, for SceneManager to open.
 */
#include "hub/profile_install.h"

#include "foundation/scene_manager.h"
#include "hub/help_layer.h"
#include "hub/user_info_layer.h"

void hub::installProfile()
{
    SceneManager::registerLayer<HelpLayer>("help_layer");
    SceneManager::registerLayer<UserInfoLayer>("userInfoLayer");
}
