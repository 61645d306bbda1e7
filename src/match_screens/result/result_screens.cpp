/*
 * Registers the layer that reports a match, and leads from a finished match back to its mode. Some
 * modes have an entry in sceneMainMenu; the others open their screen here, most after a request
 * for its data.
 */
#include "match_screens/result/result_screens.h"

#include "foundation/scenes/scene_manager.h"
#include "match_screens/result/battle_report_layer.h"
#include "protocol/actions/items.h"
#include "protocol/actions/matches.h"
#include "protocol/actions/rivals.h"
#include "protocol/actions/team.h"
#include "protocol/mode_entries.h"

namespace match_screens {

void installResults()
{
    SceneManager::registerLayer<BattleReportLayer>("battle_report_layer");
    // Under this key showSnatched() leaves the piece that was won.
    SceneManager::expectData("equip_god_item");
}

void returnToMode(court::MATCH_MODE mode)
{
    using enum court::MATCH_MODE;
    // The request is made as an argument, so it has returned before open() decides whether to
    // change the screen.
    const auto open = [](bool isReady, scene_mode screen, const Value& first = {}, const Value& second = {}) {
        if (isReady)
            SceneManager::tranforScene(screen, first, second);
    };
    switch (mode) {
    case JRV:
        return sceneMainMenu::openPVEMap();
    case SANGUO:
        return sceneMainMenu::openSanGuoMap();
    case PVP:
        return sceneMainMenu::pvpRequest();
    case EAST_WEST:
        return sceneMainMenu::openEastWest();
    case Challenge:
        return open(Actions::HealthCenterInfoReq(), scene_mode::power_up);
    case DEMO:
        return open(true, scene_mode::pick_name);
    case TRIAL:
        return open(Actions::WEMatchInfoReq(), scene_mode::player_trial, 1);
    case BB:
        return open(Actions::BackToBackInfoReq(), scene_mode::backtoback);
    case LEAGUE:
        // The first request that fails keeps the following ones from being sent.
        return open(Actions::LeaguePanelReq() && Actions::RoleInfoReq() && Actions::ItemInfoReq(),
            scene_mode::league);
    case GOD_EQUIP:
        return open(Actions::GodEquipCenterInfoReq(), scene_mode::GodMysical);
    case VIP_TRIAL:
        // The same screen as for TRIAL, told apart by the second argument.
        return open(Actions::VIPTrialInfoReq(), scene_mode::player_trial, 1, true);
    }
}

}
