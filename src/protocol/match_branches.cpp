// Matches: what decides them, what they bring, and the campaigns, ladders and robberies in which they are
// played. A match is decided here by a seed, or by the server, which then sends a report to play back.
#include "foundation/data/thing_ids.h"
#include "foundation/scenes/notification_center.h"
#include "foundation/user/kept.h"
#include "foundation/user/user_data.h"
#include "protocol/actions/items.h"
#include "protocol/actions/user.h"
#include "protocol/dispatcher.h"
#include "protocol/mode_entries.h"

namespace dispatcher {

namespace {

namespace id = Actions::CURRENCY_ID;

// The arena, the league and the robberies keep their reports under one key, so a new report
// replaces the last one, whatever mode it comes from. The reward box outlives its match too, until
// another is kept or forgetRewardBox clears it.
constexpr std::string_view matchReport = "user_define_pvp_battle_report", rewardBox = "reward_box_item";
constexpr int eastWestMatch = 4; // sceneGame.MATCH_MODE
// Ids above this are items to showTrialRewards: 101 is one, 100 isn't.
constexpr int lastCurrency = 100;

// --- matches of the campaigns

void beginEastWest(const Reply& reply)
{
    SceneManager::tranforScene(scene_mode::battle, {{"match", eastWestMatch}, {"stage", reply["stage_id"]}});
}

// The next screen asks for some of the user's things only, and shops tell how many he has of any.
void receiveWon(const Value& settlement)
{
    // Only the item list is received. Money and experience in the settlement don't go through
    // here.
    kept::receive(rewardList(settlement["item_tempalte_id_vec"], Amounts::positive, asItems));
}

// Fills the gaps, tells the match screen and then receives the items. The last step doesn't depend
// on the screen, so what was won counts even when the match scene no longer runs.
void showResult(const Value& settlement)
{
    // With no settlement at all the screen still gets an empty item list, one star and three
    // zeros.
    const Value shown = settlement ? settlement : Value{{"item_tempalte_id_vec", Value::list()}};
    const Value::Field defaults[]{
        {"battle_star_rating", 1}, {"award_money", 0}, {"award_user_exp", 0}, {"award_role_exp", 0}};
    for (const auto& [name, value] : defaults) {
        // A value from the server stays: a settlement with award_money 500 and none of the other
        // three keeps the 500 and gets one star and no experience.
        if (!shown.has(name))
            shown.set(name, value);
    }
    if (isRunning(SceneManager::matchScene))
        SceneManager::notifyUpdateUI(SceneManager::matchSettled, shown);
    receiveWon(shown);
}

void showSettlement(const Reply& reply)
{
    showResult(reply["settlement_info"]);
}

// The weekly trial brings plain rewards: what the result has no line for isn't shown.
void showTrialRewards(const Reply& reply)
{
    // The list is put into the settlement while still empty and is filled afterwards. The pushes
    // below reach the settlement only as long as both refer to the same list, so this depends on
    // Value sharing its content.
    const Value items = Value::list(), settlement{{"item_tempalte_id_vec", items}};
    // Gold 300 and two of item 101 become award_money 300 and one line in the item list. A second
    // entry for gold would replace the 300, while each item entry adds a line of its own.
    for (const Value& reward : reply["data_list"]) {
        const Value amount = reward["res_val"];
        const int what = reward["res_id"].integer();
        if (what == id::gold)
            settlement.set("award_money", amount);
        else if (what == id::team_exp)
            settlement.set("award_user_exp", amount);
        else if (what == id::player_exp)
            settlement.set("award_role_exp", amount);
        else if (what > lastCurrency)
            items.push({{"item_template_id", what}, {"item_count", amount}});
    }
    // showResult adds what the rewards have left out, such as the star rating, which no reward
    // sets.
    showResult(settlement);
}

// In the table keep(fullName) stands before this step, so the reply is in place when showResult
// notifies the screen. The empty settlement brings only the defaults, and no items are received.
void showLadderResult(const Reply&)
{
    showResult({}); // the result screen reads the kept reply
}

// Unlike showResult, this hands the settlement on just as it came, without defaults for missing
// fields.
void showEastWestResult(const Reply& reply)
{
    if (isCurrent(SceneManager::matchScene))
        SceneManager::notifyUpdateUI(SceneManager::matchSettled, reply["settlement_info"]);
    receiveWon(reply["settlement_info"]);
}

// It is also told how many of its tokens he has: some come every day.
void takeEmpire(const Reply& reply)
{
    cUserData::user().sanguo_token = reply["sanguo_token"].number();
    // Each stage that the reply names gets its new rating; the ratings of stages that it leaves
    // out stay as they were.
    for (const Value& stage : reply["stage_info_vec"])
        cUserData::user().level_sanguo_unlock_dict.set(stage["stage_id"].number(), stage["star_rating"]);
}

// Stands before the change of scene in its branch, so that the ladder finds the flag when it
// opens.
void announceRound(const Reply&)
{
    SceneManager::keepData(sceneMainMenu::isShowNextAnimation, true);
}

// --- the arena

void forgetRewardBox(const Reply&)
{
    SceneManager::keepData(rewardBox, {});
}

// --- the drink factory

constexpr std::string_view factoryInfo = "HealthCenterInfoRes"; // what is known of it, whoever has asked

// How many have been collected isn't told. Whoever offers them to tired players asks only once.
void askDrinks(const Reply&)
{
    // With no kept item list there is no number that could be out of date, so the request is
    // spared.
    if (SceneManager::getKeepData("ItemInfoRes"))
        Actions::ItemInfoReq();
}

// The reply gives a bare number, so a reward list is built around it: 3 becomes one entry with the
// first id of energyDrinks and the amount 3. With zero nothing is received.
void takeRobbedDrinks(const Reply& reply)
{
    const Value drinks = reply["energy_bottle_num"];
    if (drinks.number() > 0)
        kept::receive(Value::list({{{"res_id", thing_ids::energyDrinks.front()}, {"res_val", drinks}}}));
}

}

// Each row names a message and the steps that it sets off. Their order counts: what a screen reads
// is kept before the event or the change of scene that makes it look.
Branches matchBranches()
{
    // The BattleBegin replies are kept under their full names, the keys that cNetwork::send clears
    // before such a request goes out. So a refused pve.JRVBattleBeginReq leaves no old seed reply
    // behind. pve.StartNewBBFightRes is kept under pve.BackToBackInfoRes instead, where it
    // replaces what the ladder last knew.
    return {
        {"pve.JRVBattleBeginRes", {seed(), keep(fullName)}},
        {"pve.SanGuoBattleBeginRes", {seed(), keep(fullName)}},
        {"wematch.BattleBeginRes", {seed(), keep(fullName)}},
        {"pve.VipTrainBattleBeginRes", {seed(), keep(fullName)}},
        {"pve.BackToBackBattleBeginRes", {seed(), keep(fullName)}},
        {"pve.AllStarBattleBeginRes", {seed(), keep(fullName), whenAwaited(beginEastWest)}},

        {"pve.JRVBattleEndRes", {showSettlement}},
        {"pve.SanGuoBattleEndRes", {showSettlement}},
        {"pve.VipTrainBattleEndRes", {showSettlement}},
        {"wematch.BattleEndRes", {showTrialRewards}},
        {"pve.BackToBackBattleEndRes", {keep(fullName), showLadderResult}},
        {"pve.AllStarBattleEndRes", {showEastWestResult}},

        {"pve.JRVStageMapRes", {keep()}},
        {"pve.SanGuoStageMapRes", {keep(), takeEmpire}},
        {"pve.SanGuoStageRes", {}},
        {"pve.SanGuoBuyTokenRes", {event(fullName, "token_count")}},
        {"pve.GetStarRewardRes", {toast("items", Amounts::positive), receive("items"), event()}},
        {"pve.AllStarStageMapRes", {keep(), scene(scene_mode::east_west)}},
        {"pve.SweepBattleRes", {keep()}},
        {"pve.BuyStageBattleCntRes", {keep(fullName)}},
        {"pve.BackToBackInfoRes", {keep(fullName), event()}},
        {"pve.StartNewBBFightRes",
            {announceRound, keep("pve.BackToBackInfoRes"), sceneWithNothing(scene_mode::backtoback)}},
        {"pve.SaveBBTeamInfoRes", {}},
        {"pve.GetBackToBackRewardRes", {receive("items"), event()}},
        {"pve.BuyBackToBackCountRes", {keep(fullName)}},
        {"pve.GetJRVDailyRes", {keep(fullName)}},
        {"pve.BuyJRVDailyRes", {keep(fullName)}},
        {"wematch.WEMatchInfoRes", {keep(shortName, "data_list")}},

        {"pvp.PVPRankMainRes", {keep(), scene(scene_mode::pvp)}},
        {"pvp.PVPRankPanelRes", {keep()}},
        {"pvp.PVPRankRecordRes", {keep()}},
        {"pvp.PVPRankRefreshRes", {event()}},
        {"pvp.PVPRankChallengeRes",
            {keep(matchReport, "battle_report"), keep(rewardBox, "item_info"),
                receive("item_info", asItems)}},
        {"pvp.PVPRankReportRes", {forgetRewardBox, event(shortName)}},
        {"pvp.PVPRankChallengeCDRes", {event()}},
        {"pvp.PVPRankBuyNumRes", {event()}},

        {"league.StartLeagueRes", {event()}},
        {"league.LeaguePanelRes", {keep()}},
        {"league.SearchTargetRes", {event()}},
        {"league.LeagueRankPanelRes", {keep()}},
        // The league gives no chests: what is kept is the arena's.
        {"league.ChallengeTargetRes", {keep(matchReport, "battle_report"), forgetRewardBox, event()}},
        {"league.RematchRes", {keep(matchReport, "battle_report"), forgetRewardBox, event()}},
        {"league.ReceiveRewardRes",
            {toast("item_template_vec", Amounts::all, asItems), receive("item_template_vec", asItems),
                event()}},
        {"league.BuyTicketRes", {event()}},

        {"healthcenter.HealthCenterInfoRes", {keep(factoryInfo)}},
        {"healthcenter.GetGoodsRes",
            {keep(factoryInfo), askDrinks, bus(ObserverName::PlayerPowerUpLingQu), event()}},
        {"healthcenter.ResetReceiveTimeRes", {event()}},
        {"healthcenter.ResetSearchTimeRes", {event()}},
        {"healthcenter.UnlockNewMachineRes",
            {keep(factoryInfo), bus(ObserverName::PlayerPowerUpProducerLock), event()}},
        {"healthcenter.UpgradeMachineRes",
            {keep(factoryInfo), bus(ObserverName::PlayerPowerUpNodeUpgrade), event()}},
        {"healthcenter.RobBattleRecordRes", {keep(), event(), bus(ObserverName::PlayerPowerUpRecordRes)}},
        {"healthcenter.SearchPanelRes", {event()}},
        {"healthcenter.SearchTargetRes", {event()}},
        {"healthcenter.RobBattleReportRes", {event()}},
        {"healthcenter.AvengeRes", {takeRobbedDrinks, event()}},
        {"healthcenter.ChallengeTargetRes",
            {keep(matchReport, "battle_report"), keep("pvp_battle_value", "energy_bottle_num"),
                takeRobbedDrinks}},

        {"healthcenter.GodEquipCenterInfoRes", {keep(fullName)}},
        {"healthcenter.GodEquipSearchTargetRes", {event()}},
        {"healthcenter.GodEquipComposeRes", {event()}},
        {"healthcenter.GodEquipBuyProtectionRes", {event()}},
        {"healthcenter.GodEquipUseTicketRes", {event()}},
        {"healthcenter.GodEquipUseProtectionRes", {event()}},
        {"healthcenter.GodEquipBuyTicketRes", {event()}},
        {"healthcenter.GodEquipChallengeTargetRes",
            {keep(matchReport, "battle_report"), keep("pvp_battle_item", "items"),
                keep(rewardBox, "item_info"), receive("item_info", asItems)}},
    };
}

}
