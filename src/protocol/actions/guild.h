// Requests about guilds.
#pragma once

#include "protocol/actions/request.h"

namespace Actions {

// Callable objects for finding, joining, running and sponsoring a guild. Each of them takes the
// association_id first, and what the call is about follows it. The object names often differ from
// the message names, as here, where the message is association.FindAssociationReq; isRepeatable
// and isUserQuestion go by the message name. Removing a player is the one call that is a function
// instead of an object.
inline const UserQuestion GuildInfoReq{"association.FindAssociationReq", {"association_id"}};
inline const UserQuestion GuildPlayerInfoReq{"association.GetAssociationReq", {"association_id"}};
inline const UserQuestion GuildApplyInfoReq{"association.GetApplyListMessageReq", {"association_id"}};
inline constexpr Request GuildAgreeJoinReq{
    "association.AgreeJoinAssociationReq", {"association_id", "user_id"}};
inline constexpr Request GuildRefuseJoinReq{
    "association.RefuseJoinAssociationReq", {"association_id", "user_id"}};
// The operation stands between guild and user, unlike in the two answers to a join request above.
// GuildSetAssociationPerReq(7, 2, 31) sends association_id 7, operation_type 2 and user_id 31.
inline constexpr Request GuildSetAssociationPerReq{
    "association.SetAssociationPerReq", {"association_id", "operation_type", "user_id"}};
inline const Repeatable GuildGetSponsorRankReq{"association.GetSponsorRankReq", {"association_id"}};
inline const Repeatable GuildLogReq{"association.GetAssociationLogReq", {"association_id"}};
inline constexpr Request GuildDismissReq{"association.DeleteAssociationReq", {"association_id"}};
inline constexpr Request GuildQuitReq{"association.QuitAssociationReq", {"association_id", "user_id"}};
// Seven fields fill the array in Request completely. An eighth won't compile until that array
// grows.
inline constexpr Request GuildSetAssociationReq{"association.SetAssociationReq",
    {"association_id", "logo_id", "background_id", "outline_id", "min_lv", "need_confirm", "manifesto"}};
inline const UserQuestion GetSponsorTimesReq{"association.GetSponsorTimesReq", {"association_id"}};
inline constexpr Request SponsorAssociationReq{
    "association.SponsorAssociationReq", {"association_id", "sponsor_id"}};
inline constexpr Request GetSponsorBoxReq{"association.GetSponsorBoxReq", {"association_id", "box_id"}};
inline const UserQuestion GetLeaveMessageListReq{"association.GetLeaveMessageListReq", {"association_id"}};
inline constexpr Request LeaveMessageReq{"association.LeaveMessageReq", {"association_id", "content"}};
inline constexpr Request GuildApplyReq{"association.ApplyToAssociationReq", {"association_id"}};
// A function has no message or fields to read, so code that expects a Request can't be given this
// one.
bool GuildDeletePlayerReq(const Value& user);

}
