// The game's requests by name, called like functions with the fields in their order:
//
//     Actions::GetSponsorBoxReq(guild, box)
//
// Each sends one message and waits: true when its reply came without an error, and is by then in the reply
// cache. What isn't given, at the end or as nothing, is left out of the message.
#pragma once

#include <array>
#include <initializer_list>
#include <string_view>

#include "core/value.h"

namespace Actions {

// Currencies and resources, wherever the game speaks of {res_id, res_val}.
namespace CURRENCY_ID {
inline constexpr int gold = 1, gem = 2, honor = 3, reputation = 4, acition_point = 5, player_energy = 6,
                     team_exp = 7, player_exp = 8, gift_gem = 9, backtoback = 10, velmor_gem = 14,
                     velmor_gift_gem = 15, quiz = 17, guild = 18, item = 99;
}

struct Request {
    template <class... Given> bool operator()(const Given&... given) const { return send({Value(given)...}); }
    bool send(std::initializer_list<Value> values) const;

    std::string_view message;
    std::array<std::string_view, 7> fields{};
};

// --- those that are more than their fields; the values in brackets take the place of what isn't given

// Brings the balances up to date. The list itself is lengthened by the six currencies that the game always
// shows: pass a new one each time. Without a list, none are asked for.
bool currencyReq(const Value& ids = {});
bool PromoteSalaryCapReq(const Value& times = {}); // (1)

// True without a request when all amounts are 0.
bool IncRolePowerReq(const Value& role, const Value& items);
bool IncRoleExpReq(const Value& role, const Value& items);

// Parts of a lineup that aren't given stay as the server has them.
bool SaveTeamInfoReq(const Value& roles, const Value& tactics = {}, const Value& strategistSkill = {},
    const Value& type = {}); // ("kTeamAttack")
bool SaveBBTeamInfoReq(const Value& roles, const Value& tactics = {}, const Value& strategistSkill = {},
    const Value& type = {});                   // ("kTeamBackToBack")
bool IncTeamEnergyReq(const Value& type = {}); // ("kTeamAttack")

bool GuildDeletePlayerReq(const Value& user);

struct PaidOrder {
    Value order_id{}, commodity_id{}, channel{}, sign{}, paymentcode{}, openid{}, openkey{}, pay_token{},
        pf{}, pfkey{}, time{};
    Value user_id{}; // URL-encoded
};
bool checkOutOrderInfo(const PaidOrder& order);
bool sendUserInfo(const Value& openid, const Value& openkey, const Value& pay_token, const Value& pf,
    const Value& pfkey, const Value& channel);

// --- the user
inline constexpr Request UserInfoReq{"user.UserInfoReq"};
inline constexpr Request currencyReq_deprecated = UserInfoReq;
inline constexpr Request MVPInfoReq{"user.GetEastWestMvpInfoReq"};
inline constexpr Request UserModuleInfoReq{"module.UserModuleInfoReq"};
inline constexpr Request BuildingInfoReq{"building.BuildingInfoReq"};
inline constexpr Request ServerTimeReq{"server_time.ServerTimeReq"};
inline constexpr Request GetNoticeListReq{"notify.GetNoticeListReq"};

// --- players, by their template ids
inline constexpr Request RoleInfoReq{"role.RoleInfoReq"};
inline constexpr Request PreviewNextStarReq{"role.PreviewNextStarReq", {"role_id"}};
inline constexpr Request UpgradeRoleQualityReq{"role.UpgradeRoleQualityReq", {"role_template_id"}};
inline constexpr Request EvolutionGpReq{"role.EvolutionGpReq", {"gp_id"}};
inline constexpr Request UseBigStarStone{"role.UseSuperStarStoneReq", {"role_id"}};
inline constexpr Request PracticeRoleReq{"role.PracticeRoleReq", {"apart", "level", "role_template_id"}};
inline constexpr Request BreakThroughRoleReq{
    "role.BreakThroughRoleReq", {"apart", "level", "role_template_id"}};

// --- the team
inline constexpr Request TeamInfoReq{"team.TeamInfoReq"};
inline constexpr Request TacticsInfoReq{"tactics.TacticsInfoReq"};
inline constexpr Request SkillInfoReq{"skill.SkillInfoReq"};
inline constexpr Request MilitarySkillInfoReq{"skill.MilitarySkillInfoReq"};

// --- items and equipment
inline constexpr Request ItemInfoReq{"item.ItemInfoReq"};
inline constexpr Request EquipInfoReq{"equip.EquipInfoReq"};
inline constexpr Request EquipItemReq{"equip.EquipItemReq", {"equip_id", "role_template_id"}};
inline constexpr Request UnequipItemReq{"equip.UnequipItemReq", {"equip_id", "role_template_id"}};
inline constexpr Request StrengthenGoldEquipReq{"equip.StrengthenGoldEquipReq", {"equip_id", "use_equip_id"}};
inline constexpr Request RefineGoldEquipReq{"equip.RefineGoldEquipReq", {"equip_id", "consume_equip_id"}};
inline constexpr Request ExchangeEquipReq{"equip.ExchangeEquipReq", {"equip_id", "target_equip_template_id"}};
inline constexpr Request ExchangeEquipPieceReq{
    "equip.ExchangeEquipPieceReq", {"equip_piece_id", "target_equip_piece_id", "num"}};
inline constexpr Request ComposeEquipPieceReq{
    "equip.ComposeEquipPieceReq", {"itemplate_id", "target_equip_id"}};

// --- matches
inline constexpr Request JRVStageMapReq{"pve.JRVStageMapReq"};
inline constexpr Request SanGuoStageMapReq{"pve.SanGuoStageMapReq"};
inline constexpr Request VIPTrialInfoReq{"pve.GetJRVDailyReq"};
inline constexpr Request BackToBackInfoReq{"pve.BackToBackInfoReq"};
inline constexpr Request BackToBackBattleBeginReq{"pve.BackToBackBattleBeginReq"};
inline constexpr Request BackToBackRefightReq{"pve.BackToBackRefightReq"};
inline constexpr Request StartNewBBFightReq{"pve.StartNewBBFightReq"};
inline constexpr Request GetBackToBackRewardReq{"pve.GetBackToBackRewardReq", {"index"}};
inline constexpr Request WEMatchInfoReq{"wematch.WEMatchInfoReq"};

// --- check-in and payment
inline constexpr Request SignInfoReq{"sign.SignInfoReq"};
inline constexpr Request SignReq{"sign.SignReq"};
inline constexpr Request MoneySignInfoReq{"sign.MoneySignInfoReq"};
inline constexpr Request MoneySignReq{"sign.MoneySignReq", {"round"}};
inline constexpr Request CommodityBuyInfoReq{"pay.CommodityBuyInfoReq"};
inline constexpr Request ExchangeCodeActiveReq{"exchange.ExchangeCodeActiveReq", {"code_id"}};

// --- events and tasks
inline constexpr Request ActivityInfoReq{"activity.ActivityInfoReq"};
inline constexpr Request GetConLoginAwardReq{"activity.GetConLoginAwardReq", {"index"}};
inline constexpr Request GetLevelAwardReq{"activity.GetLevelAwardReq"};
inline constexpr Request BuyXmasItemReq{"activity.BuyXmasItemReq", {"index_id"}};
inline constexpr Request OptShopInfoReq{"activity.OptShopInfoReq"};
inline constexpr Request TotalPayRewardInfoReq{"activity.TotalPayRewardInfoReq"};
inline constexpr Request GetTotalPayRewardReq{"activity.GetTotalPayRewardReq", {"id", "round"}};
inline constexpr Request BuyFoundationReq{"activity.BuyFoundationReq"};
inline constexpr Request GetFoundationRewardReq{"activity.GetFoundationRewardReq", {"index"}};
inline constexpr Request GetSpringGiftReq{"activity.GetSpringGiftReq", {"index"}};
inline constexpr Request OptActivityInfoReq{"activity.OptActivityInfoReq", {"activity_id"}};
inline constexpr Request TakeOptActivityRewardReq{
    "activity.TakeOptActivityRewardReq", {"activity_id", "item_id", "param_value"}};
inline constexpr Request ContactSponsorReq{"activity.ContactSponsorReq"};
inline constexpr Request RewardTaskInfoReq{"task.RewardTaskInfoReq"};
inline constexpr Request GetRewardTaskRewardReq{"task.GetRewardTaskRewardReq", {"task_id"}};
inline constexpr Request GetNewserverRewardReq{"task.GetNewserverRewardReq", {"task_id"}};
inline constexpr Request OptOpenServerInfoReq{"opt_open_server.OptOpenServerInfoReq"};
inline constexpr Request TakeRewardReq{"opt_open_server.TakeRewardReq", {"day_index", "reward_type"}};
inline constexpr Request BuySaleItemReq{"opt_open_server.BuySaleItemReq", {"day_index"}};
inline constexpr Request XmasQuizInfoReq{"xmasquiz.XmasQuizInfoReq"};
inline constexpr Request ConfirmQuizReq{"xmasquiz.ConfirmQuizReq", {"quiz_list"}};
inline constexpr Request QuizGetFreeTicketReq{"xmasquiz.QuizGetFreeTicketReq"};
inline constexpr Request GetXmasQuizAwardReq{"xmasquiz.GetXmasQuizAwardReq"};

// --- shops
inline constexpr Request VipShopInfoReq{"vip_shop.VipShopInfoReq"};
inline constexpr Request TakeShopItemReq{"vip_shop.TakeShopItemReq", {"id"}};
inline constexpr Request DiamondShopInfoReq{"diamond_shop.DiamondShopInfoReq"};
inline constexpr Request BuyItemReq{"diamond_shop.BuyItemReq", {"item_id"}};
inline constexpr Request CardInfoReq{"limitcard.CardInfoReq"};
inline constexpr Request DrawCardRes{"limitcard.DrawCardReq", {"draw_card_type"}};

// --- guilds
inline constexpr Request GuildInfoReq{"association.FindAssociationReq", {"association_id"}};
inline constexpr Request GuildPlayerInfoReq{"association.GetAssociationReq", {"association_id"}};
inline constexpr Request GuildApplyInfoReq{"association.GetApplyListMessageReq", {"association_id"}};
inline constexpr Request GuildAgreeJoinReq{
    "association.AgreeJoinAssociationReq", {"association_id", "user_id"}};
inline constexpr Request GuildRefuseJoinReq{
    "association.RefuseJoinAssociationReq", {"association_id", "user_id"}};
inline constexpr Request GuildSetAssociationPerReq{
    "association.SetAssociationPerReq", {"association_id", "operation_type", "user_id"}};
inline constexpr Request GuildGetSponsorRankReq{"association.GetSponsorRankReq", {"association_id"}};
inline constexpr Request GuildLogReq{"association.GetAssociationLogReq", {"association_id"}};
inline constexpr Request GuildDismissReq{"association.DeleteAssociationReq", {"association_id"}};
inline constexpr Request GuildQuitReq{"association.QuitAssociationReq", {"association_id", "user_id"}};
inline constexpr Request GuildSetAssociationReq{"association.SetAssociationReq",
    {"association_id", "logo_id", "background_id", "outline_id", "min_lv", "need_confirm", "manifesto"}};
inline constexpr Request GetSponsorTimesReq{"association.GetSponsorTimesReq", {"association_id"}};
inline constexpr Request SponsorAssociationReq{
    "association.SponsorAssociationReq", {"association_id", "sponsor_id"}};
inline constexpr Request GetSponsorBoxReq{"association.GetSponsorBoxReq", {"association_id", "box_id"}};
inline constexpr Request GetLeaveMessageListReq{"association.GetLeaveMessageListReq", {"association_id"}};
inline constexpr Request LeaveMessageReq{"association.LeaveMessageReq", {"association_id", "content"}};

}
