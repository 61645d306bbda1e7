// Requests about the user himself: his record, his balances, how far the tutorial is.
#pragma once

#include "foundation/data/thing_ids.h"
#include "protocol/actions/request.h"

namespace Actions {

// Currencies and resources, wherever the game speaks of {res_id, res_val}.
namespace CURRENCY_ID {
using thing_ids::gold;
inline constexpr int gem = thing_ids::diamonds, honor = thing_ids::honour, reputation = thing_ids::prestige,
                     acition_point = thing_ids::actionPoints, player_energy = thing_ids::playerEnergy,
                     team_exp = thing_ids::userExperience, player_exp = thing_ids::playerExperience,
                     gift_gem = thing_ids::giftDiamonds, backtoback = thing_ids::peakCoins,
                     velmor_gem = thing_ids::channelDiamonds,
                     velmor_gift_gem = thing_ids::channelGiftDiamonds, quiz = thing_ids::quizPoints,
                     guild = thing_ids::guildCoins, item = 99;
}

// Asks for the balances of these currencies and of the six that the game always shows. The six are added to
// the list that was passed, so pass a new one each time. Without a list the request names no currencies.
bool currencyReq(const Value& ids = {});
bool PromoteSalaryCapReq(const Value& times = {}); // 1 when left out

inline constexpr Request UserInfoReq{"user.UserInfoReq"};
inline constexpr Request currencyReq_deprecated = UserInfoReq;
inline constexpr Request MVPInfoReq{"user.GetEastWestMvpInfoReq"};
inline constexpr Request UserModuleInfoReq{"module.UserModuleInfoReq"};
inline constexpr Request BuildingInfoReq{"building.BuildingInfoReq"};
inline constexpr Request ServerTimeReq{"server_time.ServerTimeReq"};
inline constexpr Request GetNoticeListReq{"notify.GetNoticeListReq"};
inline constexpr Request BuyUserAttrReq{"user.BuyUserAttrReq", {"type", "poker"}};
inline constexpr Request LookUpUserInfoReq{"user.LookUpUserInfoReq", {"user_id"}};
inline constexpr Request CreatePlayerReq{"user.CreatePlayerReq", {"user_name"}};
inline constexpr Request ChangeHeadReq{"user.ChangeHeadReq", {"head"}};
inline constexpr Request SkipVideoReq{"user.SkipVideoReq"};
inline constexpr Request LoginNoticeReq{"notify.LoginNoticeReq"};
inline constexpr Request ChangeTeamFlagReq{"notify.ChangeTeamFlagReq"};
inline constexpr Request UserGuideInfoReq{"guide.UserGuideInfoReq"};
inline constexpr Request UserGuideUpdateReq{"guide.UserGuideUpdateReq", {"user_guide"}};

}
