// Requests of the modes in which the user plays against the computer's teams.
#pragma once

#include "protocol/actions/request.h"

namespace Actions {

// Callable objects for the stage maps, the battles and the rewards of the modes against the
// computer. A battle is a pair of calls: the begin request names the stage or opponent where the
// mode needs one, and the end request brings the battle_report. Beginning is a plain Request and
// isn't repeated, while each end is Repeatable, so a report whose reply was lost can be sent
// again.
inline const UserQuestion JRVStageMapReq{"pve.JRVStageMapReq"};
inline const UserQuestion SanGuoStageMapReq{"pve.SanGuoStageMapReq"};
// The message is pve.GetJRVDailyReq, so a search for the object's name won't find it among message
// names.
inline const UserQuestion VIPTrialInfoReq{"pve.GetJRVDailyReq"};
inline const UserQuestion BackToBackInfoReq{"pve.BackToBackInfoReq"};
inline constexpr Request BackToBackBattleBeginReq{"pve.BackToBackBattleBeginReq"};
inline constexpr Request BackToBackRefightReq{"pve.BackToBackRefightReq"};
inline constexpr Request StartNewBBFightReq{"pve.StartNewBBFightReq"};
inline constexpr Request GetBackToBackRewardReq{"pve.GetBackToBackRewardReq", {"index"}};
inline const UserQuestion WEMatchInfoReq{"wematch.WEMatchInfoReq"};
// The type comes before the id: JRVBattleBeginReq(1, 204) sends stage_type 1 and stage_id 204.
inline constexpr Request JRVBattleBeginReq{"pve.JRVBattleBeginReq", {"stage_type", "stage_id"}};
inline const Repeatable JRVBattleEndReq{"pve.JRVBattleEndReq", {"battle_report"}};
// Here the id comes before the type, the reverse of the stage requests around it.
inline constexpr Request GetStarRewardReq{"pve.GetStarRewardReq", {"chapter_id", "chapter_type", "index"}};
inline constexpr Request BuyStageBattleCntReq{
    "pve.BuyStageBattleCntReq", {"stage_type", "stage_id", "sub_stage_id"}};
inline constexpr Request SweepBattleReq{"pve.SweepBattleReq", {"stage_type", "stage_id", "sub_stage_id"}};
inline constexpr Request SanGuoUnlockReq{"pve.SanGuoUnlockReq", {"stage_id"}};
inline constexpr Request SanGuoBuyTokenReq{"pve.SanGuoBuyTokenReq"};
inline constexpr Request SanGuoBattleBeginReq{"pve.SanGuoBattleBeginReq", {"stage_id", "stage_team_id"}};
inline const Repeatable SanGuoBattleEndReq{"pve.SanGuoBattleEndReq", {"battle_report"}};
inline const UserQuestion AllStarStageMapReq{"pve.AllStarStageMapReq"};
inline constexpr Request AllStarBattleBeginReq{"pve.AllStarBattleBeginReq", {"stage_id"}};
inline const Repeatable AllStarBattleEndReq{"pve.AllStarBattleEndReq", {"battle_report"}};
inline constexpr Request BuyBackToBackCountReq{"pve.BuyBackToBackCountReq"};
inline const Repeatable BackToBackBattleEndReq{"pve.BackToBackBattleEndReq", {"battle_report"}};
inline constexpr Request BuyJRVDailyReq{"pve.BuyJRVDailyReq"};
inline constexpr Request VipTrainBattleBeginReq{"pve.VipTrainBattleBeginReq", {"stage_id"}};
inline const Repeatable VipTrainBattleEndReq{"pve.VipTrainBattleEndReq", {"battle_report"}};
inline constexpr Request WEMatchBattleBeginReq{"wematch.BattleBeginReq", {"id"}};
// The only end of a battle that takes an id before the report. Called with the report alone, as
// the others are, it would send the report as the id.
inline const Repeatable WEMatchBattleEndReq{"wematch.BattleEndReq", {"id", "battle_report"}};

}
