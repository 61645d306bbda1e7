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

inline const UserQuestion UserInfoReq{"user.UserInfoReq"};
inline const Request& currencyReq_deprecated = UserInfoReq;
inline const Repeatable MVPInfoReq{"user.GetEastWestMvpInfoReq"};
inline const UserQuestion UserModuleInfoReq{"module.UserModuleInfoReq"};
inline const Repeatable BuildingInfoReq{"building.BuildingInfoReq"};
inline const Repeatable ServerTimeReq{"server_time.ServerTimeReq"};
inline const Repeatable GetNoticeListReq{"notify.GetNoticeListReq"};
inline constexpr Request BuyUserAttrReq{"user.BuyUserAttrReq", {"type", "poker"}};
inline const Repeatable LookUpUserInfoReq{"user.LookUpUserInfoReq", {"user_id"}};
inline const Repeatable CreatePlayerReq{"user.CreatePlayerReq", {"user_name"}};
inline const Repeatable ChangeHeadReq{"user.ChangeHeadReq", {"head"}};
inline const Repeatable SkipVideoReq{"user.SkipVideoReq"};
inline const Repeatable LoginNoticeReq{"notify.LoginNoticeReq"};
inline const Repeatable ChangeTeamFlagReq{"notify.ChangeTeamFlagReq"};
inline const Repeatable UserGuideInfoReq{"guide.UserGuideInfoReq"};
inline const Repeatable UserGuideUpdateReq{"guide.UserGuideUpdateReq", {"user_guide"}};

}
