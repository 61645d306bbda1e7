// The game's requests by name, called like functions with the fields in their order:
//
//     Actions::GetSponsorBoxReq(guild, box)
//
// Each sends one message and waits. True when the reply came without an error; it is in the reply cache then.
// Arguments that are left out or nothing are not sent.
#pragma once

#include <array>
#include <initializer_list>
#include <string_view>

#include "core/value.h"

namespace Actions {

// Currencies and resources, wherever the game speaks of {res_id, res_val}.
namespace CURRENCY_ID {
// These numbers go out in requests, currencyReq's list among them, so they can't be renumbered.
// The gaps, such as 11 to 13 and 16, belong to the numbering.
inline constexpr int gold = 1, gem = 2, honor = 3, reputation = 4, acition_point = 5, player_energy = 6,
                     team_exp = 7, player_exp = 8, gift_gem = 9, backtoback = 10, velmor_gem = 14,
                     velmor_gift_gem = 15, quiz = 17, guild = 18, item = 99;
}

// A plain aggregate, which lets the requests below be compile-time constants. It holds views only,
// so names must come from literals or from text that lives as long.
struct Request {
    // Turns each argument into a Value, so a call may mix numbers, texts and records. The compiler
    // checks neither their number nor their order against the fields.
    template <class... Given> bool operator()(const Given&... given) const { return send({Value(given)...}); }
    // Expects no more values than the request has named fields. Fewer will do: the fields at the
    // end are then simply not set.
    bool send(std::initializer_list<Value> values) const;

    // What is really sent, module first, then a dot. It often differs from the constant's name, so
    // look for this text when following a message.
    std::string_view message;
    // Seven is what the longest request, GuildSetAssociationReq, takes. A constant with an eighth
    // name won't compile until this grows. Requests without arguments leave all of them empty.
    std::array<std::string_view, 7> fields{};
};

// --- requests with rules of their own. Values in brackets are sent for arguments that are left out.

// Asks for the balances of these currencies and of the six that the game always shows. The six are added to
// the list that was passed, so pass a new one each time. Without a list the request names no currencies.
bool currencyReq(const Value& ids = {});
// The argument travels in a field called "value".
bool PromoteSalaryCapReq(const Value& times = {}); // (1)

// True without a request when all amounts are 0.
bool IncRolePowerReq(const Value& role, const Value& items);
// Keeps the same rule as IncRolePowerReq: with nothing to give it returns true and sends nothing.
bool IncRoleExpReq(const Value& role, const Value& items);

// Parts of a lineup that aren't given stay as the server has them.
bool SaveTeamInfoReq(const Value& roles, const Value& tactics = {}, const Value& strategistSkill = {},
    const Value& type = {}); // ("kTeamAttack")
// Differs from SaveTeamInfoReq in the message and in the usual team type; the record is built in
// the same way.
bool SaveBBTeamInfoReq(const Value& roles, const Value& tactics = {}, const Value& strategistSkill = {},
    const Value& type = {});                   // ("kTeamBackToBack")
// Needs no lineup, just the type of the team.
bool IncTeamEnergyReq(const Value& type = {}); // ("kTeamAttack")

// Takes one user id, not a list; the function wraps it itself.
bool GuildDeletePlayerReq(const Value& user);

// Every member starts as nothing, so a caller fills in what it has. Set them by name, as eleven of
// the twelve stand in a row with the same type and a swap would go unnoticed.
struct PaidOrder {
    Value order_id{}, commodity_id{}, channel{}, sign{}, paymentcode{}, openid{}, openkey{}, pay_token{},
        pf{}, pfkey{}, time{};
    // checkOutOrderInfo decodes it once, so "a%20b" is sent as "a b". Text that has been decoded
    // already would be decoded again.
    Value user_id{}; // URL-encoded
};
// The reply is waited for, as with the other requests, and the result tells whether it came
// without an error.
bool checkOutOrderInfo(const PaidOrder& order);
// All six have the same type, so arguments in the wrong order still compile. Note that pay_token
// stands before pf and pfkey.
bool sendUserInfo(const Value& openid, const Value& openkey, const Value& pay_token, const Value& pf,
    const Value& pfkey, const Value& channel);

// --- the user
inline constexpr Request UserInfoReq{"user.UserInfoReq"};
// A copy of the request above, so both names send the same message. It asks for no particular
// currencies, unlike currencyReq.
inline constexpr Request currencyReq_deprecated = UserInfoReq;
// The message has a longer name than the constant.
inline constexpr Request MVPInfoReq{"user.GetEastWestMvpInfoReq"};
inline constexpr Request UserModuleInfoReq{"module.UserModuleInfoReq"};
inline constexpr Request BuildingInfoReq{"building.BuildingInfoReq"};
inline constexpr Request ServerTimeReq{"server_time.ServerTimeReq"};
inline constexpr Request GetNoticeListReq{"notify.GetNoticeListReq"};
// The type comes first, then the value for "poker".
inline constexpr Request BuyUserAttrReq{"user.BuyUserAttrReq", {"type", "poker"}};
inline constexpr Request LookUpUserInfoReq{"user.LookUpUserInfoReq", {"user_id"}};
inline constexpr Request CreatePlayerReq{"user.CreatePlayerReq", {"user_name"}};
inline constexpr Request ChangeHeadReq{"user.ChangeHeadReq", {"head"}};
inline constexpr Request SkipVideoReq{"user.SkipVideoReq"};
inline constexpr Request LoginNoticeReq{"notify.LoginNoticeReq"};
inline constexpr Request ChangeTeamFlagReq{"notify.ChangeTeamFlagReq"};
inline constexpr Request UserGuideInfoReq{"guide.UserGuideInfoReq"};
// The whole state of the guide is one argument, whatever it consists of.
inline constexpr Request UserGuideUpdateReq{"guide.UserGuideUpdateReq", {"user_guide"}};

// --- players, by their template ids
inline constexpr Request RoleInfoReq{"role.RoleInfoReq"};
// Here the player goes under "role_id", in UpgradeRoleQualityReq under "role_template_id". The
// keys are part of the message and can't be made alike on this side alone.
inline constexpr Request PreviewNextStarReq{"role.PreviewNextStarReq", {"role_id"}};
inline constexpr Request UpgradeRoleQualityReq{"role.UpgradeRoleQualityReq", {"role_template_id"}};
inline constexpr Request EvolutionGpReq{"role.EvolutionGpReq", {"gp_id"}};
// Sends UseSuperStarStoneReq, a name that a search for the constant won't find.
inline constexpr Request UseBigStarStone{"role.UseSuperStarStoneReq", {"role_id"}};
// The player comes last here, after the part and the level: PracticeRoleReq(2, 5, id) sends apart
// 2 and level 5.
inline constexpr Request PracticeRoleReq{"role.PracticeRoleReq", {"apart", "level", "role_template_id"}};
// Same fields in the same order as PracticeRoleReq; the message alone tells a breakthrough from a
// lesson.
inline constexpr Request BreakThroughRoleReq{
    "role.BreakThroughRoleReq", {"apart", "level", "role_template_id"}};

// --- the team
inline constexpr Request TeamInfoReq{"team.TeamInfoReq"};
inline constexpr Request TacticsInfoReq{"tactics.TacticsInfoReq"};
inline constexpr Request SkillInfoReq{"skill.SkillInfoReq"};
inline constexpr Request MilitarySkillInfoReq{"skill.MilitarySkillInfoReq"};
// The team comes before the zone.
inline constexpr Request CreateTeamReq{"team.CreateTeamReq", {"team_id", "zone_id"}};
// After the tactics come five positions, in the order pg, pf, sg, sf, c. The power forward stands
// second, ahead of the shooting guard, so a list in the usual order of positions must be
// rearranged.
inline constexpr Request TacticsStudyReq{
    "tactics.TacticsStudyReq", {"tactics_id", "pg", "pf", "sg", "sf", "c"}};
inline constexpr Request TacticsStudyCancelReq{"tactics.TacticsStudyCancelReq", {"tactics_id"}};
inline constexpr Request TacticsStudyFinishReq{"tactics.TacticsStudyFinishReq", {"tactics_id"}};
// Skill first, then player. DeactivateSkillReq keeps this order, UpgradePassiveSkillReq has it the
// other way round.
inline constexpr Request ActivateSkillReq{
    "skill.ActivateSkillReq", {"skill_template_id", "role_template_id"}};
inline constexpr Request DeactivateSkillReq{
    "skill.DeactivateSkillReq", {"skill_template_id", "role_template_id"}};
inline constexpr Request UpgradeSkillReq{"skill.UpgradeSkillReq", {"skill_template_id", "soul_num"}};
// Player first, then skill, as talents::raise passes them. Its reply is found in the cache as
// UpgradePassiveSkillRes, without the module.
inline constexpr Request UpgradePassiveSkillReq{
    "skill.UpgradePassiveSkillReq", {"role_template_id", "skill_template_id"}};
inline constexpr Request UpgradeMilitarySkillReq{"skill.UpgradeMilitarySkillReq", {"skill_template_id"}};

// --- items and equipment
inline constexpr Request ItemInfoReq{"item.ItemInfoReq"};
inline constexpr Request EquipInfoReq{"equip.EquipInfoReq"};
// The piece comes before the player, and taking it off needs both as well.
inline constexpr Request EquipItemReq{"equip.EquipItemReq", {"equip_id", "role_template_id"}};
inline constexpr Request UnequipItemReq{"equip.UnequipItemReq", {"equip_id", "role_template_id"}};
// Two pieces that differ by place alone. Swapped arguments would make the second piece the one
// that is strengthened; RefineGoldEquipReq has the same pattern.
inline constexpr Request StrengthenGoldEquipReq{"equip.StrengthenGoldEquipReq", {"equip_id", "use_equip_id"}};
inline constexpr Request RefineGoldEquipReq{"equip.RefineGoldEquipReq", {"equip_id", "consume_equip_id"}};
// The first argument goes under a piece's id, the second under a template id, so the two are not
// interchangeable.
inline constexpr Request ExchangeEquipReq{"equip.ExchangeEquipReq", {"equip_id", "target_equip_template_id"}};
// The number comes last, after both kinds of pieces.
inline constexpr Request ExchangeEquipPieceReq{
    "equip.ExchangeEquipPieceReq", {"equip_piece_id", "target_equip_piece_id", "num"}};
// The first key begins with an "i" and is sent letter for letter.
inline constexpr Request ComposeEquipPieceReq{
    "equip.ComposeEquipPieceReq", {"itemplate_id", "target_equip_id"}};
inline constexpr Request PracticeInfoReq{"item.PracticeInfoReq"};
// Goes by "item_id", while SellItemReq goes by "item_template_id". The count is second in both.
inline constexpr Request UseItemReq{"item.UseItemReq", {"item_id", "item_count"}};
inline constexpr Request SellItemReq{"item.SellItemReq", {"item_template_id", "item_count"}};
// One argument that holds the whole list. A list is never spread over several arguments;
// SellEquipReq takes its pieces in the same manner.
inline constexpr Request SellGarbageReq{"item.SellGarbageReq", {"item_list"}};
inline constexpr Request EquipPieceInfoReq{"equip.EquipPieceInfoReq"};
// One request can stand for several clicks, whose number is the second argument.
inline constexpr Request UpgradeEquipReq{"equip.UpgradeEquipReq", {"equip_id", "number_of_clicks"}};
inline constexpr Request SellEquipReq{"equip.SellEquipReq", {"equip_id_vec"}};
inline constexpr Request UnlockEquipBagReq{"equip.UnlockEquipBagReq", {"unlock_slot"}};

// --- matches
inline constexpr Request JRVStageMapReq{"pve.JRVStageMapReq"};
inline constexpr Request SanGuoStageMapReq{"pve.SanGuoStageMapReq"};
// Asks with GetJRVDailyReq, so the message has nothing in common with the constant's name.
inline constexpr Request VIPTrialInfoReq{"pve.GetJRVDailyReq"};
inline constexpr Request BackToBackInfoReq{"pve.BackToBackInfoReq"};
inline constexpr Request BackToBackBattleBeginReq{"pve.BackToBackBattleBeginReq"};
inline constexpr Request BackToBackRefightReq{"pve.BackToBackRefightReq"};
inline constexpr Request StartNewBBFightReq{"pve.StartNewBBFightReq"};
inline constexpr Request GetBackToBackRewardReq{"pve.GetBackToBackRewardReq", {"index"}};
inline constexpr Request WEMatchInfoReq{"wematch.WEMatchInfoReq"};
// The type comes before the id. The request for the end of the match carries the report alone,
// without naming the stage again.
inline constexpr Request JRVBattleBeginReq{"pve.JRVBattleBeginReq", {"stage_type", "stage_id"}};
inline constexpr Request JRVBattleEndReq{"pve.JRVBattleEndReq", {"battle_report"}};
// Here the chapter's id comes before its type, the reverse of the order that the stage requests
// use.
inline constexpr Request GetStarRewardReq{"pve.GetStarRewardReq", {"chapter_id", "chapter_type", "index"}};
// The same three fields in the same order as in SweepBattleReq, so one set of arguments serves
// both.
inline constexpr Request BuyStageBattleCntReq{
    "pve.BuyStageBattleCntReq", {"stage_type", "stage_id", "sub_stage_id"}};
inline constexpr Request SweepBattleReq{"pve.SweepBattleReq", {"stage_type", "stage_id", "sub_stage_id"}};
inline constexpr Request SanGuoUnlockReq{"pve.SanGuoUnlockReq", {"stage_id"}};
inline constexpr Request SanGuoBuyTokenReq{"pve.SanGuoBuyTokenReq"};
inline constexpr Request SanGuoBattleBeginReq{"pve.SanGuoBattleBeginReq", {"stage_id", "stage_team_id"}};
inline constexpr Request SanGuoBattleEndReq{"pve.SanGuoBattleEndReq", {"battle_report"}};
inline constexpr Request AllStarStageMapReq{"pve.AllStarStageMapReq"};
inline constexpr Request AllStarBattleBeginReq{"pve.AllStarBattleBeginReq", {"stage_id"}};
inline constexpr Request AllStarBattleEndReq{"pve.AllStarBattleEndReq", {"battle_report"}};
inline constexpr Request BuyBackToBackCountReq{"pve.BuyBackToBackCountReq"};
inline constexpr Request BackToBackBattleEndReq{"pve.BackToBackBattleEndReq", {"battle_report"}};
inline constexpr Request BuyJRVDailyReq{"pve.BuyJRVDailyReq"};
inline constexpr Request VipTrainBattleBeginReq{"pve.VipTrainBattleBeginReq", {"stage_id"}};
inline constexpr Request VipTrainBattleEndReq{"pve.VipTrainBattleEndReq", {"battle_report"}};
// The module's message is plainly BattleBeginReq; the constant carries a prefix to stand apart
// from the other matches.
inline constexpr Request WEMatchBattleBeginReq{"wematch.BattleBeginReq", {"id"}};
// Unlike the other requests that end a match, this one wants the id in front of the report.
inline constexpr Request WEMatchBattleEndReq{"wematch.BattleEndReq", {"id", "battle_report"}};

// --- the arena, by places and players
inline constexpr Request PVPRankMainReq{"pvp.PVPRankMainReq"};
inline constexpr Request PVPRankPanelReq{"pvp.PVPRankPanelReq"};
inline constexpr Request PVPRankRefreshReq{"pvp.PVPRankRefreshReq"};
// Challenges by the opponent's user id, not by his place.
inline constexpr Request PVPRankChallengeReq{"pvp.PVPRankChallengeReq", {"user_id"}};
inline constexpr Request PVPRankRecordReq{"pvp.PVPRankRecordReq"};
// Picks a report by its index.
inline constexpr Request PVPRankReportReq{"pvp.PVPRankReportReq", {"index"}};
inline constexpr Request PVPRankChallengeCDReq{"pvp.PVPRankChallengeCDReq"};
inline constexpr Request PVPRankResetTimeReq{"pvp.PVPRankResetTimeReq"};
inline constexpr Request PVPRankBuyNumReq{"pvp.PVPRankBuyNumReq"};

// --- the league contest
inline constexpr Request LeaguePanelReq{"league.LeaguePanelReq"};
inline constexpr Request StartLeagueReq{"league.StartLeagueReq"};
// Its message in the league module is SearchTargetReq. The constant of that bare name, further
// down, belongs to healthcenter.
inline constexpr Request LeagueSearchTargetReq{"league.SearchTargetReq"};
// Takes no opponent, whereas ChallengeTargetReq below needs a user id.
inline constexpr Request LeagueChallengeTargetReq{"league.ChallengeTargetReq"};
inline constexpr Request LeagueRematchReq{"league.RematchReq", {"index"}};
inline constexpr Request LeagueRankPanelReq{"league.LeagueRankPanelReq"};
inline constexpr Request LeagueReceiveRewardReq{"league.ReceiveRewardReq"};
inline constexpr Request LeagueBuyTicketReq{"league.BuyTicketReq", {"item_id"}};

// --- the drink factory, and the snatch of sacred equipment
inline constexpr Request HealthCenterInfoReq{"healthcenter.HealthCenterInfoReq"};
inline constexpr Request GetGoodsReq{"healthcenter.GetGoodsReq", {"get_goods_way"}};
inline constexpr Request UpgradeMachineReq{"healthcenter.UpgradeMachineReq", {"index"}};
inline constexpr Request UnlockNewMachineReq{"healthcenter.UnlockNewMachineReq"};
inline constexpr Request ResetReceiveTimeReq{"healthcenter.ResetReceiveTimeReq"};
inline constexpr Request SearchPanelReq{"healthcenter.SearchPanelReq"};
inline constexpr Request SearchTargetReq{"healthcenter.SearchTargetReq"};
inline constexpr Request ResetSearchTimeReq{"healthcenter.ResetSearchTimeReq"};
inline constexpr Request ChallengeTargetReq{"healthcenter.ChallengeTargetReq", {"user_id"}};
inline constexpr Request RobBattleRecordReq{"healthcenter.RobBattleRecordReq"};
// Type first, then index; AvengeReq needs the index alone.
inline constexpr Request RobBattleReportReq{"healthcenter.RobBattleReportReq", {"type", "index"}};
inline constexpr Request AvengeReq{"healthcenter.AvengeReq", {"index"}};
inline constexpr Request GodEquipCenterInfoReq{"healthcenter.GodEquipCenterInfoReq"};
// Searches by the piece that is wanted, while the challenge that follows names a user.
inline constexpr Request GodEquipSearchTargetReq{"healthcenter.GodEquipSearchTargetReq", {"piece_id"}};
inline constexpr Request GodEquipChallengeTargetReq{"healthcenter.GodEquipChallengeTargetReq", {"user_id"}};
inline constexpr Request GodEquipComposeReq{"healthcenter.GodEquipComposeReq", {"god_equip_id"}};
inline constexpr Request GodEquipBuyProtectionReq{"healthcenter.GodEquipBuyProtectionReq", {"item_id"}};
inline constexpr Request GodEquipUseProtectionReq{"healthcenter.GodEquipUseProtectionReq", {"item_id"}};
inline constexpr Request GodEquipBuyTicketReq{"healthcenter.GodEquipBuyTicketReq"};
inline constexpr Request GodEquipUseTicketReq{"healthcenter.GodEquipUseTicketReq"};

// --- check-in and payment
inline constexpr Request SignInfoReq{"sign.SignInfoReq"};
inline constexpr Request SignReq{"sign.SignReq"};
inline constexpr Request MoneySignInfoReq{"sign.MoneySignInfoReq"};
// Needs the round, which the daily SignReq does without.
inline constexpr Request MoneySignReq{"sign.MoneySignReq", {"round"}};
inline constexpr Request CommodityBuyInfoReq{"pay.CommodityBuyInfoReq"};
inline constexpr Request ExchangeCodeActiveReq{"exchange.ExchangeCodeActiveReq", {"code_id"}};

// --- events and tasks
inline constexpr Request ActivityInfoReq{"activity.ActivityInfoReq"};
inline constexpr Request GetConLoginAwardReq{"activity.GetConLoginAwardReq", {"index"}};
inline constexpr Request GetLevelAwardReq{"activity.GetLevelAwardReq"};
inline constexpr Request BuyXmasItemReq{"activity.BuyXmasItemReq", {"index_id"}};
inline constexpr Request OptShopInfoReq{"activity.OptShopInfoReq"};
inline constexpr Request TotalPayRewardInfoReq{"activity.TotalPayRewardInfoReq", {"type"}};
// The type stands last here, although it is the single argument of TotalPayRewardInfoReq.
inline constexpr Request GetTotalPayRewardReq{"activity.GetTotalPayRewardReq", {"id", "round", "type"}};
inline constexpr Request BuyFoundationReq{"activity.BuyFoundationReq"};
inline constexpr Request GetFoundationRewardReq{"activity.GetFoundationRewardReq", {"index"}};
inline constexpr Request GetSpringGiftReq{"activity.GetSpringGiftReq", {"index"}};
inline constexpr Request OptActivityInfoReq{"activity.OptActivityInfoReq", {"activity_id"}};
// Three arguments, the event first. One that doesn't apply can be left off at the end or passed as
// an empty Value.
inline constexpr Request TakeOptActivityRewardReq{
    "activity.TakeOptActivityRewardReq", {"activity_id", "item_id", "param_value"}};
inline constexpr Request ContactSponsorReq{"activity.ContactSponsorReq"};
inline constexpr Request RewardTaskInfoReq{"task.RewardTaskInfoReq"};
inline constexpr Request GetRewardTaskRewardReq{"task.GetRewardTaskRewardReq", {"task_id"}};
inline constexpr Request GetNewserverRewardReq{"task.GetNewserverRewardReq", {"task_id"}};
inline constexpr Request OptOpenServerInfoReq{"opt_open_server.OptOpenServerInfoReq"};
// The day comes before the kind of reward.
inline constexpr Request TakeRewardReq{"opt_open_server.TakeRewardReq", {"day_index", "reward_type"}};
inline constexpr Request BuySaleItemReq{"opt_open_server.BuySaleItemReq", {"day_index"}};
inline constexpr Request XmasQuizInfoReq{"xmasquiz.XmasQuizInfoReq"};
// All answers go in one list, as a single argument.
inline constexpr Request ConfirmQuizReq{"xmasquiz.ConfirmQuizReq", {"quiz_list"}};
inline constexpr Request QuizGetFreeTicketReq{"xmasquiz.QuizGetFreeTicketReq"};
inline constexpr Request GetXmasQuizAwardReq{"xmasquiz.GetXmasQuizAwardReq"};
inline constexpr Request GetPayAwardReq{"activity.GetPayAwardReq"};
inline constexpr Request LotteryCardInfoReq{"activity.LotteryCardInfoReq"};
inline constexpr Request LotteryRefreshReq{"activity.LotteryRefreshReq"};
inline constexpr Request LotteryShuffleReq{"activity.LotteryShuffleReq"};
inline constexpr Request LotteryFlopReq{"activity.LotteryFlopReq", {"index"}};
inline constexpr Request LotteryExchangeReq{"activity.LotteryExchangeReq", {"id"}};
inline constexpr Request NewQuizInfoReq{"newquiz.NewQuizInfoReq"};
inline constexpr Request NewQuizOddsReq{"newquiz.NewQuizOddsReq", {"quiz_id"}};
// Both sides' counts travel in one request, the left one first.
inline constexpr Request NewQuizConfirmReq{
    "newquiz.NewQuizConfirmReq", {"quiz_id", "left_count", "right_count"}};
inline constexpr Request TaskInfoReq{"task.TaskInfoReq"};
// Four requests in this group fetch a task's reward by "task_id" with near-identical names. The
// message decides which list the id is looked up in, so take the constant that matches the list
// shown.
inline constexpr Request GetTaskRewardReq{"task.GetTaskRewardReq", {"task_id"}};
inline constexpr Request GetDailyTaskRewardReq{"task.GetDailyTaskRewardReq", {"task_id"}};
inline constexpr Request AchievementInfoReq{"task.AchievementInfoReq"};
inline constexpr Request GetAchievementRewardReq{"task.GetAchievementRewardReq", {"task_id"}};
inline constexpr Request MailListReq{"mail.MailListReq"};
inline constexpr Request MailInfoReq{"mail.MailInfoReq", {"mail_id"}};
inline constexpr Request GetMailAttachReq{"mail.GetMailAttachReq", {"mail_id"}};

// --- card draws and shops
inline constexpr Request ScoutInfoReq{"card.CardInfoReq"};
inline constexpr Request ScoutDrawReq{"card.DrawCardReq", {"draw_card_type"}};
inline constexpr Request VipShopInfoReq{"vip_shop.VipShopInfoReq"};
inline constexpr Request TakeShopItemReq{"vip_shop.TakeShopItemReq", {"id"}};
inline constexpr Request DiamondShopInfoReq{"diamond_shop.DiamondShopInfoReq"};
// Buys from diamond_shop by item. The shops told apart by "shop_type" have ShopBuyItemReq, whose
// message is also called BuyItemReq.
inline constexpr Request BuyItemReq{"diamond_shop.BuyItemReq", {"item_id"}};
inline constexpr Request CardInfoReq{"limitcard.CardInfoReq"};
// A request like the others, with the same field as ScoutDrawReq but for the limitcard module.
inline constexpr Request DrawCardRes{"limitcard.DrawCardReq", {"draw_card_type"}};
inline constexpr Request ShopInfoReq{"shop.ShopInfoReq", {"shop_type"}};
inline constexpr Request RefreshListReq{"shop.RefreshListReq", {"shop_type"}};
// The shop's type leads, then the cell, so what is bought is told by its place in that shop.
inline constexpr Request ShopBuyItemReq{"shop.BuyItemReq", {"shop_type", "cell_id"}};
inline constexpr Request ReceivePayBackReq{"pay.ReceivePayBackReq"};

// --- guilds
inline constexpr Request GuildInfoReq{"association.FindAssociationReq", {"association_id"}};
inline constexpr Request GuildPlayerInfoReq{"association.GetAssociationReq", {"association_id"}};
inline constexpr Request GuildApplyInfoReq{"association.GetApplyListMessageReq", {"association_id"}};
inline constexpr Request GuildAgreeJoinReq{
    "association.AgreeJoinAssociationReq", {"association_id", "user_id"}};
inline constexpr Request GuildRefuseJoinReq{
    "association.RefuseJoinAssociationReq", {"association_id", "user_id"}};
// The operation stands between the guild and the user, so the user is third here but second in the
// requests about joining.
inline constexpr Request GuildSetAssociationPerReq{
    "association.SetAssociationPerReq", {"association_id", "operation_type", "user_id"}};
inline constexpr Request GuildGetSponsorRankReq{"association.GetSponsorRankReq", {"association_id"}};
inline constexpr Request GuildLogReq{"association.GetAssociationLogReq", {"association_id"}};
inline constexpr Request GuildDismissReq{"association.DeleteAssociationReq", {"association_id"}};
// Names the user besides the guild, which dismissing the guild doesn't need.
inline constexpr Request GuildQuitReq{"association.QuitAssociationReq", {"association_id", "user_id"}};
// Fills all seven places. To leave out one in the middle, pass an empty Value there; otherwise
// each later setting would slip into the field before its own.
inline constexpr Request GuildSetAssociationReq{"association.SetAssociationReq",
    {"association_id", "logo_id", "background_id", "outline_id", "min_lv", "need_confirm", "manifesto"}};
inline constexpr Request GetSponsorTimesReq{"association.GetSponsorTimesReq", {"association_id"}};
inline constexpr Request SponsorAssociationReq{
    "association.SponsorAssociationReq", {"association_id", "sponsor_id"}};
// With guild 7 and box 2, send() pairs 7 with "association_id" and 2 with "box_id".
inline constexpr Request GetSponsorBoxReq{"association.GetSponsorBoxReq", {"association_id", "box_id"}};
inline constexpr Request GetLeaveMessageListReq{"association.GetLeaveMessageListReq", {"association_id"}};
// The guild comes first, then the text.
inline constexpr Request LeaveMessageReq{"association.LeaveMessageReq", {"association_id", "content"}};
inline constexpr Request GuildApplyReq{"association.ApplyToAssociationReq", {"association_id"}};

}
