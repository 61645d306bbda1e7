// The arena: matches against the defences of others, which are decided here.
#include "server/handlers.h"
#include "server/matches.h"

namespace server {

namespace {

Value pastMatches(const User& user)
{
    return user.list("pvp", "past");
}

Value challenge(const User& user, const Value& request)
{
    const Rival other = rival(user.world, request["user_id"]);
    require(other.info["user_id"] != user.info()["user_id"], Refusal::opponentIsSelf);
    const Decided match = decideMatch(user.world, ownTeam(user), other.team);
    const bool won = match.score.won();
    remember(pastMatches(user),
        {{"battle_record_info", battleRecord(user.world, other.info, won)}, {"change_rank", 0},
            {"attack", true}},
        match);
    const Value reply{{"battle_report", match.report}};
    if (won)
        reply.set("item_info", rewardBox(user));
    return reply;
}

const Handlers handlers{
    {"pvp.PVPRankChallengeReq", challenge},
    {"pvp.PVPRankRecordReq",
        [](const User& user, const Value&) -> Value {
            return {{"record_vec", told(pastMatches(user))}};
        }},
    {"pvp.PVPRankReportReq",
        [](const User& user, const Value& request) -> Value {
            return {{"change_rank", 0}, {"battle_report", reportOf(pastMatches(user), request["index"])}};
        }},
};

}

}
