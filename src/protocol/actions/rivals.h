// Requests of the modes in which users meet: arena, league contest, drink factory and snatch.
#pragma once

#include "protocol/actions/request.h"

namespace Actions {

// --- the arena, by places and players
inline const UserQuestion PVPRankMainReq{"pvp.PVPRankMainReq"};
inline const UserQuestion PVPRankPanelReq{"pvp.PVPRankPanelReq"};
// A plain Request between two questions: it changes the panel's state instead of reading it, so it
// isn't repeated when the reply is lost.
inline constexpr Request PVPRankRefreshReq{"pvp.PVPRankRefreshReq"};
// The caller names the opponent by user_id. LeagueChallengeTargetReq takes no argument, so there
// the call can't choose one.
inline constexpr Request PVPRankChallengeReq{"pvp.PVPRankChallengeReq", {"user_id"}};
inline const UserQuestion PVPRankRecordReq{"pvp.PVPRankRecordReq"};
inline const Repeatable PVPRankReportReq{"pvp.PVPRankReportReq", {"index"}};
inline const Repeatable PVPRankChallengeCDReq{"pvp.PVPRankChallengeCDReq"};
inline constexpr Request PVPRankResetTimeReq{"pvp.PVPRankResetTimeReq"};
inline constexpr Request PVPRankBuyNumReq{"pvp.PVPRankBuyNumReq"};

// --- the league contest
inline const UserQuestion LeaguePanelReq{"league.LeaguePanelReq"};
inline constexpr Request StartLeagueReq{"league.StartLeagueReq"};
// The prefix is needed: SearchTargetReq and ChallengeTargetReq further down are the drink
// factory's objects in this same namespace, and a second definition wouldn't compile. Calling the
// short name by mistake does compile and sends the healthcenter message instead.
inline constexpr Request LeagueSearchTargetReq{"league.SearchTargetReq"};
inline constexpr Request LeagueChallengeTargetReq{"league.ChallengeTargetReq"};
inline constexpr Request LeagueRematchReq{"league.RematchReq", {"index"}};
inline const UserQuestion LeagueRankPanelReq{"league.LeagueRankPanelReq"};
inline constexpr Request LeagueReceiveRewardReq{"league.ReceiveRewardReq"};
inline constexpr Request LeagueBuyTicketReq{"league.BuyTicketReq", {"item_id"}};

// --- the drink factory, and the snatch of sacred equipment
inline const UserQuestion HealthCenterInfoReq{"healthcenter.HealthCenterInfoReq"};
inline constexpr Request GetGoodsReq{"healthcenter.GetGoodsReq", {"get_goods_way"}};
inline constexpr Request UpgradeMachineReq{"healthcenter.UpgradeMachineReq", {"index"}};
inline constexpr Request UnlockNewMachineReq{"healthcenter.UnlockNewMachineReq"};
inline constexpr Request ResetReceiveTimeReq{"healthcenter.ResetReceiveTimeReq"};
// Opening the panel may be repeated, but SearchTargetReq below is a plain Request, so a search
// without a reply isn't simply sent again.
inline const Repeatable SearchPanelReq{"healthcenter.SearchPanelReq"};
inline constexpr Request SearchTargetReq{"healthcenter.SearchTargetReq"};
inline constexpr Request ResetSearchTimeReq{"healthcenter.ResetSearchTimeReq"};
inline constexpr Request ChallengeTargetReq{"healthcenter.ChallengeTargetReq", {"user_id"}};
inline const Repeatable RobBattleRecordReq{"healthcenter.RobBattleRecordReq"};
// The type comes first, unlike in PVPRankReportReq, which takes only an index.
// RobBattleReportReq(1, 3) sends type 1 and index 3; a lone 3 would go out as the type.
inline const Repeatable RobBattleReportReq{"healthcenter.RobBattleReportReq", {"type", "index"}};
inline constexpr Request AvengeReq{"healthcenter.AvengeReq", {"index"}};
inline const UserQuestion GodEquipCenterInfoReq{"healthcenter.GodEquipCenterInfoReq"};
// Searches by piece_id, while the challenge that follows takes a user_id and GodEquipComposeReq a
// god_equip_id. All three are single values, so the compiler accepts one in place of another.
inline constexpr Request GodEquipSearchTargetReq{"healthcenter.GodEquipSearchTargetReq", {"piece_id"}};
inline constexpr Request GodEquipChallengeTargetReq{"healthcenter.GodEquipChallengeTargetReq", {"user_id"}};
inline constexpr Request GodEquipComposeReq{"healthcenter.GodEquipComposeReq", {"god_equip_id"}};
inline constexpr Request GodEquipBuyProtectionReq{"healthcenter.GodEquipBuyProtectionReq", {"item_id"}};
// Buying and using protection are separate messages with the same item_id, so neither call implies
// the other. The ticket pair below takes no argument.
inline constexpr Request GodEquipUseProtectionReq{"healthcenter.GodEquipUseProtectionReq", {"item_id"}};
inline constexpr Request GodEquipBuyTicketReq{"healthcenter.GodEquipBuyTicketReq"};
inline constexpr Request GodEquipUseTicketReq{"healthcenter.GodEquipUseTicketReq"};

}
