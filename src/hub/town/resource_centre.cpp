/*
 * Opens the layer with the two doors and wires them: one leads to the drink factory, the other to
 * the snatching of equipment. Whether a drink is ready is worked out from the user's data and
 * shown as a dot on its door.
 */
#include "hub/town/resource_centre.h"

#include "foundation/data/unlock_ids.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/screens/basic_layer.h"
#include "foundation/tips/unlocking.h"
#include "foundation/user/user_data.h"
#include "protocol/actions/items.h"
#include "protocol/actions/rivals.h"
#include "protocol/actions/user.h"
#include "protocol/mode_entries.h"
#include "tutorial/guide_manager.h"

namespace {

constexpr int shownFirst = 390001; // a piece of sacred equipment

void openSnatch()
{
    // The lock is asked first, so a locked mode sends no requests. The first refusal ends the
    // chain and the scene stays as it is.
    if (Global_Config::isModeUnLock(unlock_ids::snatch) && Actions::GodEquipCenterInfoReq()
        && Actions::ServerTimeReq() && Actions::ItemInfoReq())
        SceneManager::tranforScene(scene_mode::GodMysical, shownFirst);
}

}

bool drinkIsReady()
{
    const double due = cUserData::user().drink_recv_time;
    // -1 stands for no drink under way; without that test it would count as long overdue.
    return due != -1 && due <= cUserData::serverNow();
}

void openResourceCentre()
{
    using GuideManager::mode;
    const auto centre = std::make_shared<BasicLayer>("Resource_Center.json");
    const auto& doors = centre->get<Widget>("Panel_134");
    auto& drinks = doors.get<Widget>("Mod_Drink");
    drinks.onTap(sceneMainMenu::openDrinkFactory);
    drinks.get<Widget>("Icon_Prompt_Point").setVisible(drinkIsReady());
    doors.get<Widget>("Mod_Mystical_Equipment").onTap(openSnatch);
    // A plain pointer, because a shared one held by the layer's own button would keep the layer
    // alive for good.
    doors.get<Widget>("Equipment-Button-Close").onTap([layer = centre.get()] { layer->removeSelf(); });

    GuideManager::removeGuide();
    SceneManager::addLayer(centre);
    // The guide can point at the door only once the layer has been added.
    if (GuideManager::isSection(mode::power_up) || GuideManager::isSection(mode::power_pvp))
        GuideManager::guideMainScene(drinks);
}
