/*
 * Opens the screens of the game's modes, the shops and the guild once the requests for what they
 * show have succeeded. A request waits for its reply, so most conditions are simply chained: the
 * first refusal skips the rest, and the scene stays. The replies aren't returned to the caller;
 * the dispatcher's steps keep them, and they are read back with getKeepData afterwards. The arena
 * and the all-star challenge end with a request instead, and the step for its reply changes the
 * scene.
 */
#include "protocol/mode_entries.h"

#include "foundation/data/unlock_ids.h"
#include "foundation/device/game_config.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/screens/mylib.h"
#include "foundation/tips/tips_layer.h"
#include "foundation/tips/unlocking.h"
#include "foundation/user/kept.h"
#include "protocol/actions/guild.h"
#include "protocol/actions/items.h"
#include "protocol/actions/matches.h"
#include "protocol/actions/rivals.h"
#include "protocol/actions/shops.h"
#include "protocol/actions/team.h"
#include "protocol/actions/user.h"

namespace {

// A key that was cleared with an empty value counts as not kept.
bool isKept(std::string_view reply)
{
    return bool(SceneManager::getKeepData(reply));
}

// Some editions begin without the trials and the ladder.
bool isClosedYet()
{
    // Callers ask this before isModeUnLock, so a closed mode gives this one tip and sends no
    // request.
    if (game_config::SWITCHER_TMP_CLOSE_TRIAL_BB)
        tips_layer::createFadeTips("功能即将开启,请耐心等待。");
    return game_config::SWITCHER_TMP_CLOSE_TRIAL_BB;
}

}

namespace sceneMainMenu {

void openPVEMap(const Value& newest)
{
    if (!Actions::currencyReq(Value::list()) || !Actions::ItemInfoReq() || !Actions::JRVStageMapReq()
        || !Actions::RoleInfoReq() || !Actions::TeamInfoReq())
        return;
    // Read after the requests, as the reply to JRVStageMapReq is what renews it.
    const Value map = SceneManager::getKeepData("JRVStageMapRes");
    if (!newest)
        return SceneManager::tranforScene(scene_mode::pve_JRV, map);
    // Any other value opens no screen, though the requests have gone out by then.
    if (newest != Value(1) && newest != Value(2))
        return;
    // 1 picks the normal list, 2 the elite one. The last entry counts as the newest, so this
    // depends on the order in which the server lists the stages.
    const Value stages = map[newest == Value(1) ? "normal_stage_info_vec" : "elite_stage_info_vec"];
    SceneManager::tranforScene(scene_mode::pve_JRV, map, stages.at(stages.size())["stage_id"]);
}

// Whether the campaign has opened yet is decided by the scene manager.
void openSanGuoMap(const Value& target)
{
    if (!Actions::currencyReq(Value::list({Actions::CURRENCY_ID::reputation})) || !Actions::ItemInfoReq()
        || !Actions::SanGuoStageMapReq() || !Actions::TeamInfoReq() || !Actions::RoleInfoReq())
        return;
    const Value map = SceneManager::getKeepData("SanGuoStageMapRes");
    SceneManager::tranforScene(scene_mode::pve_SANGUO, map["stage_info_vec"], target);
}

void openSanGuo()
{
    if (Global_Config::isModeUnLock(unlock_ids::sanguo))
        openSanGuoMap();
}

// The replies of these two open their screens.
void openEastWest()
{
    if (Actions::currencyReq(Value::list()))
        Actions::AllStarStageMapReq();
}

void pvpRequest()
{
    // The arena is asked for last: its reply changes the scene, and by then roles and team must
    // have been told.
    if (Global_Config::isModeUnLock(unlock_ids::arena) && Actions::currencyReq(Value::list())
        && Actions::RoleInfoReq() && Actions::TeamInfoReq())
        Actions::PVPRankMainReq();
}

void openBackToBack()
{
    if (!isClosedYet() && Global_Config::isModeUnLock(unlock_ids::ladder) && Actions::BackToBackInfoReq()
        && kept::askRoles())
        SceneManager::tranforScene(scene_mode::backtoback);
}

void openTrials()
{
    if (!isClosedYet() && Global_Config::isModeUnLock(unlock_ids::weeklyTrials) && Actions::WEMatchInfoReq()
        && Actions::VIPTrialInfoReq())
        SceneManager::tranforScene(scene_mode::player_trial);
}

// Its countdowns go by the server's clock.
void openDrinkFactory()
{
    if (Global_Config::isModeUnLock(unlock_ids::drinkFactory) && Actions::HealthCenterInfoReq()
        && Actions::TeamInfoReq() && Actions::RoleInfoReq() && Actions::ServerTimeReq())
        SceneManager::tranforScene(scene_mode::power_up);
}

void openBag()
{
    if (Actions::ItemInfoReq())
        SceneManager::tranforScene(scene_mode::props);
}

void openEquip()
{
    if (!Global_Config::isModeUnLock(unlock_ids::equipment))
        return;
    Actions::ItemInfoReq(); // the bag can do without it
    if (Actions::EquipInfoReq() && Actions::EquipPieceInfoReq() && Actions::PracticeInfoReq())
        SceneManager::tranforScene(scene_mode::equip);
}

void openSkills()
{
    if (!Global_Config::isModeUnLock(unlock_ids::sanguo, true, true))
        return;
    // Put aside so that the map is asked for even when the skills are refused; in one condition
    // the refusal would skip it.
    const bool knowsSkills = Actions::SkillInfoReq();
    if (Actions::SanGuoStageMapReq() && knowsSkills)
        SceneManager::tranforScene(scene_mode::skill);
}

void openJRVStore()
{
    if (Global_Config::isModeUnLock(unlock_ids::leagueShop))
        sceneShop::tryEnterShop(Actions::CURRENCY_ID::honor, sceneShop::SHOP_TYPE::jrv);
}

}

// With a guild id above zero nothing is asked. Otherwise true means only that the request for his
// record succeeded, not that he is in a guild now.
bool sceneGuild::askMembership()
{
    return kept::userInfo()["guild_id"].number() > 0 || Actions::UserInfoReq();
}

// Others may have removed the user meanwhile. So when he can't get in, his record is asked for anew, and he
// is free to look for another guild.
void sceneGuild::enterGuild()
{
    const Value id = kept::userInfo()["guild_id"].number();
    if (!Actions::GuildInfoReq(id))
        return;
    // The request can succeed and still find no guild, so exactly one entry is demanded here.
    const bool isFound
        = SceneManager::getKeepData("association.FindAssociationRes")["asso_brief"].size() == 1;
    if (!isFound)
        mylib::showAlert("无法获取联盟信息");
    if (isFound && Actions::GuildPlayerInfoReq(id))
        SceneManager::tranforScene(scene_mode::guild);
    else
        Actions::UserInfoReq();
}

// The reference lets callers set the flag as well as read it. It starts out false.
bool& sceneShop::isEnterQuizShop()
{
    static bool entered = false;
    return entered;
}

void sceneShop::tryEnterShop(
    int currency, SHOP_TYPE kind, const std::function<void()>& opened, const std::function<void()>& answered)
{
    // Equipment, pieces and the snatch center are asked for only when no reply is kept yet;
    // currency, items and practice each time. While snatching is locked, its part counts as done
    // without a request.
    const bool isReady = Actions::currencyReq(Value::list({currency})) && Actions::ItemInfoReq()
        && (isKept("EquipInfoRes") || Actions::EquipInfoReq()) && kept::askRoles()
        && (isKept("EquipPieceInfoRes") || Actions::EquipPieceInfoReq())
        && (isKept("healthcenter.GodEquipCenterInfoRes")
            || !Global_Config::isModeUnLock(unlock_ids::snatch, false) || Actions::GodEquipCenterInfoReq())
        && Actions::PracticeInfoReq();
    if (!isReady)
        return;
    // The kind goes out as its position in SHOP_TYPE, so quiz is 4. A new kind in the middle would
    // shift those after it.
    const bool hasGoods = Actions::ShopInfoReq(int(kind));
    // Comes before the check of hasGoods, so it runs after a refusal too, but not when the
    // preparations above have failed.
    if (answered)
        answered();
    if (!hasGoods)
        return;
    if (opened)
        opened();
    SceneManager::tranforScene(scene_mode::shop, int(kind));
}
