/*
 * Shows the arena with up to three rivals, the user's defence and his tries, and turns events into
 * changes of these. Taps send requests; replies come to updateUI, which redraws rivals, adjusts
 * the tries, or opens a popup or a replay. The reply kept as PVPRankMainRes is the common source:
 * showArena takes the rivals from it and takeTries the tries. Both a challenge and a replay end in
 * watchMatch, which changes to the battle scene.
 */
#include "modes/arena/arena_scene.h"

#include <string>

#include "engine/widgets/image.h"
#include "foundation/data/unlock_ids.h"
#include "foundation/icons/portraits.h"
#include "foundation/popups/ui_property.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/tips/unlocking.h"
#include "match/court/kinds.h"
#include "modes/arena/battle_record_layer.h"
#include "modes/arena/rank_layer.h"
#include "modes/arena/rule_explain_layer.h"
#include "modes/defence.h"
#include "protocol/actions/rivals.h"
#include "protocol/actions/user.h"
#include "protocol/mode_entries.h"
#include "tutorial/guide_manager.h"

namespace {

constexpr int places = 3; // for rivals
constexpr int arenaMatch = int(court::MATCH_MODE::PVP);

std::string numbered(std::string_view name, int place)
{
    return std::string(name) + std::to_string(place);
}

// The match has been decided; its report is kept.
void watchMatch()
{
    SceneManager::tranforScene(scene_mode::battle, {{"isHome", true}, {"match", arenaMatch}});
}

void openRecords()
{
    if (Actions::PVPRankRecordReq())
        SceneManager::openLayer<BattleRecordLayer>();
}

}

// tries and challengeButton are looked up in layer, so the class has to declare layer before them.
// The button is that of place 1, kept for the tutorial to point at.
ArenaScene::ArenaScene()
    : BasicScene("scenePVP")
    , layer(make<BasicLayer>("PVP_qualifying_interface_team.json"))
    , tries(layer.get<Widget>("PVP_Qualifying_Interface_Paiwei_01"))
    , challengeButton(layer.get<Widget>("Panel_userinfo_1/Button-Challenge-01"))
{
    cUIProperty::createUserPropertyOn(layer);
    layer.get<Widget>("Button_close").onTap([] { SceneManager::tranforScene(scene_mode::main); });
    layer.get<Widget>("Button-Rule-Explain").onTap([] { SceneManager::openLayer<RuleExplainLayer>(); });
    layer.get<Widget>("Button-Leaderboard").onTap([this] { openRanking(); });
    layer.get<Widget>("Button-Battle-Record").onTap([] { openRecords(); });
    auto& shopButton = layer.get<Widget>("Button-Battle-Shop");
    shopButton.onTap([this] { openHonourShop(); });
    shopButton.setVisible(Global_Config::isOffered(unlock_ids::honourShop));
    GuideManager::offer("scenePVP.battleButton", challengeButton);
    GuideManager::offer("scenePVP.honorButton", shopButton);

    // The handlers keep the place, not the rival, and look him up at the tap, so they still fit
    // after showRivals has replaced the list.
    for (int place = 1; place <= places; ++place) {
        layer.get<Widget>(numbered("Panel_userinfo_", place) + "/Button-Challenge-01").onTap([this, place] {
            challenge(rival(place));
        });
        layer.get<Widget>(numbered("MainInterface_HeadPortraits_Background_", place)).onTap([this, place] {
            lookUp(rival(place));
        });
    }
    takeTries();
    showArena();
    layer.everyFrame([this](const Tick& tick) { tries.pass(tick.real); });
}

bool ArenaScene::showAnew()
{
    // The tries aren't taken again here: the kept reply has the cooldown as it was told, and
    // taking it anew would undo the time that has passed.
    showArena();
    return true;
}

void ArenaScene::showArena()
{
    showRivals(SceneManager::getKeepData("PVPRankMainRes")["rank_info_vec"]);
    modes::showDefence(layer);
}

// The cooldown is counted from the moment at which it is told, whatever lies over the scene.
void ArenaScene::takeTries()
{
    tries.take(SceneManager::getKeepData("PVPRankMainRes"));
}

void ArenaScene::onEnter()
{
    BasicScene::onEnter();
    if (GuideManager::isGuide(GuideManager::mode::pvp_enter))
        GuideManager::guideScript();
    else if (GuideManager::isSection(GuideManager::mode::pvp_enter)) // he has played instead of shopping
        GuideManager::guideFinish(GuideManager::mode::seven_finish);
}

// Chooses by the event's name and ignores names that aren't listed. A PVPRankResetTimeReq clears
// the cooldown only when its data is 0.
void ArenaScene::updateUI(std::string_view event, const Value& data)
{
    if (event == "team.TeamInfoRes" || event == "team.SaveTeamInfoReq")
        modes::showDefence(layer);
    else if (event == "toldAnew")
        takeTries();
    else if (event == "pvp.PVPRankRefreshRes") {
        // The kept reply is changed too, since showArena reads the rivals from there and would
        // bring back the old ones.
        SceneManager::getKeepData("PVPRankMainRes").set("rank_info_vec", data["rank_info_vec"]);
        showRivals(data["rank_info_vec"]);
    } else if (event == "pvp.PVPRankChallengeCDRes")
        tries.setCooldown(data["fight_cooling_time"].number());
    else if (event == "pvp.PVPRankResetTimeReq" && data == Value(0))
        tries.setCooldown(0);
    else if (event == "pvp.PVPRankBuyNumRes")
        tries.setTries(data["surplus_num"].integer(), data["max_num"].integer());
    else if (event == "PVPRankReportRes")
        replay(data["battle_report"]);
    else if (event == "user.LookUpUserInfoRes")
        SceneManager::addLayerClass(
            "playerInfo_layer", {{"page", 2}, {"team", data["team_info"]}, {"info", lookedUp}});
}

// --- rivals

Value ArenaScene::rival(int place) const
{
    return rivals.at(std::size_t(place));
}

void ArenaScene::showRivals(const Value& entries)
{
    // Stored before the loop, because rival reads from it.
    rivals = entries;
    for (int place = 1; place <= places; ++place) {
        const Value entry = rival(place), user = entry["user_info"];
        auto& panel = layer.get<Widget>(numbered("Panel_userinfo_", place));
        auto& frame = layer.get<Widget>(numbered("MainInterface_HeadPortraits_Background_", place));
        // With fewer than three entries the places left over vanish, both panel and portrait, and
        // their old texts stay unseen.
        panel.setVisible(bool(entry));
        frame.setVisible(bool(entry));
        if (!entry)
            continue;
        panel.get<Widget>("Label_userlevel-01").setText(user["level"].text());
        panel.get<Widget>("Label_username-01").setText(user["user_name"].text());
        panel.get<Widget>("zhanli-number-01-1").setText(user["fighting_capacity"].text());
        panel.get<Widget>("zhanli-number_01-2").setText(entry["rank"].text());
        cUserData::showPortrait(frame.get<Image>("JRV_Head_Demo"), user["head"]);
    }
}

void ArenaScene::challenge(const Value& entry)
{
    // The order matters: without a rival or a permitted try no request is sent, and the scene
    // changes only if the request returns true.
    if (entry && tries.allowChallenge() && Actions::PVPRankChallengeReq(entry["user_info"]["user_id"]))
        watchMatch();
}

// The reply opens the popup with his players.
void ArenaScene::lookUp(const Value& entry)
{
    // The popup needs two things: the team comes with the reply, but the info is this entry. So it
    // has to be set before the reply is handled.
    lookedUp = entry;
    Actions::LookUpUserInfoReq(entry["user_info"]["user_id"]);
}

void ArenaScene::openRanking()
{
    // The callback sets lookedUp from the ranking's entry, as lookUp does for a rival, so the
    // popup doesn't show the info of somebody chosen earlier.
    if (Actions::PVPRankPanelReq())
        SceneManager::openLayer("pvp_rank_layer", {{"mode", int(RankLayer::Mode::arena)}},
            [this](const Value& entry) { lookedUp = entry; });
}

// --- the user's own

void ArenaScene::openHonourShop()
{
    // Whether the button is seen follows isOffered, which is another question than this one, so a
    // tap on a visible button may still end here.
    if (!Global_Config::isModeUnLock(unlock_ids::honourShop))
        return;
    sceneShop::tryEnterShop(Actions::CURRENCY_ID::honor, sceneShop::SHOP_TYPE::honor, {}, [this] {
        if (GuideManager::isSection(GuideManager::mode::pvp_enter))
            GuideManager::guideMainScene(challengeButton);
    });
}

void ArenaScene::replay(const Value& report)
{
    // Kept before the scene changes, since watchMatch doesn't pass the report on.
    SceneManager::keepData("user_define_pvp_battle_report", report);
    watchMatch();
}
