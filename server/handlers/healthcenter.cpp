// Matches for what others have: robbing drinks from their factories, and snatching pieces of god equipment.
#include <array>

#include "core/messages.h"
#include "server/handlers.h"
#include "server/matches.h"
#include "server/tables.h"

namespace server {

namespace {

// Used for the factories. The search for pieces takes its number from `chances` instead.
constexpr std::size_t found = 3; // opponents at a time

// Only who was found in the last search can be attacked.
Value target(const User& user, std::string_view search, const Value& userId)
{
    // `search` names the list that the last search has left, "factories" or "owners". The entry
    // also holds what was promised then, the drinks or the chance, so the callers use that and
    // take nothing of it from the request.
    for (const Value& target : user.list("healthcenter", search))
        if (target["user_info"]["user_id"].number() == messages::number64(userId))
            return target;
    throw Refusal::opponentHasChanged;
}

// --- the drinks

constexpr int fewestDrinks = 10, mostDrinks = 50; // in a factory
// The division drops the rest: 50 drinks give 12, and 10 give 2.
constexpr int robbedShare = 4;                    // one in so many goes with the robber

Value searchFactories(const User& user, const Value&)
{
    const Value targets = Value::list();
    for (const Value& rival : anyRivals(user.world, found))
        targets.push(
            {{"user_info", rival}, {"goods_num", user.world.chance.random(fewestDrinks, mostDrinks)}});
    // The drinks are drawn here and stored, so the robbery is about the number that the user was
    // shown. A new search replaces the old opponents.
    user["healthcenter"].set("factories", targets);
    return {{"target_info_vec", targets}};
}

// Shared by robFactory and avenge, which differ only in where the opponent and the number of
// drinks come from. A lost match is recorded too, with 0 drinks.
Value rob(const User& user, const Rival& other, int goods)
{
    const Decided match = decideMatch(user.world, ownTeam(user), other.team);
    const int drinks = match.score.won() ? goods / robbedShare : 0;
    user.give(table("material")[1]["item"].integer(), drinks);
    remember(user.list("healthcenter", "attacks"),
        {{"battle_record_info", battleRecord(user.world, other.info, match.score.won())},
            {"rob_num", drinks}},
        match);
    return {{"battle_report", match.report}, {"energy_bottle_num", drinks}};
}

Value robFactory(const User& user, const Value& request)
{
    // Comes first, as it refuses an opponent who isn't among those found.
    const Value factory = target(user, "factories", request["user_id"]);
    return rob(user, rival(user.world, request["user_id"]), factory["goods_num"].integer());
}

// Somebody comes by once a day.
void beRobbed(const User& user)
{
    if (user.today()["robbed"])
        return;
    // Marked before the match, so that there is one robber a day, whether he wins or not.
    user.today().set("robbed", true);
    const Value robber = anyRivals(user.world, 1).at(1);
    // The robber's team is the first here, so won() means that the user has lost. That is why the
    // record below turns it round, and why only a robber's win can be avenged.
    const Decided match
        = decideMatch(user.world, rival(user.world, robber["user_id"]).team, ownTeam(user, "kTeamDefend"));
    const int drinks = match.score.won() ? fewestDrinks / robbedShare : 0;
    remember(user.list("healthcenter", "defences"),
        {{"battle_record_info", battleRecord(user.world, robber, !match.score.won())}, {"rob_num", drinks},
            {"avenge_flag", match.score.won()}},
        match);
}

Value showRecords(const User& user, const Value&)
{
    // Has to come before the lists are read, or today's robbery would show only the next time.
    beRobbed(user);
    return {{"attack_record_vec", told(user.list("healthcenter", "attacks"))},
        {"defend_record_vec", told(user.list("healthcenter", "defences"))}};
}

Value showAgain(const User& user, const Value& request)
{
    // Type 1 stands for the defences, any other for the attacks.
    const Value past = user.list("healthcenter", request["type"] == Value(1) ? "defences" : "attacks");
    // The client counts the records from 0, the list from 1: index 0 is entry 1.
    const Value record = told(past).at(static_cast<std::size_t>(request["index"].integer()) + 1);
    return {{"battle_report", reportOf(past, request["index"])}, {"energy_bottle_num", record["rob_num"]}};
}

Value avenge(const User& user, const Value& request)
{
    const Value record = told(user.list("healthcenter", "defences"))
                             .at(static_cast<std::size_t>(request["index"].integer()) + 1);
    require(record["avenge_flag"].truth(), Refusal::badRequest);
    // Cleared before the match, so that a robbery can be avenged once, even if the user loses
    // again. The record has to be the stored one for this to last.
    record.set("avenge_flag", false);
    // Plays for the fewest drinks, as beRobbed does: a win brings back 10 / 4 = 2, as many as were
    // robbed.
    return rob(user, rival(user.world, record["battle_record_info"]["user_id"]), fewestDrinks);
}

// --- the pieces

constexpr std::array chances{10, 30, 50}; // percent, of winning the piece along with the match

Value snatching(const User& user)
{
    return begun(user["healthcenter"], "snatching", Value::record());
}

Value showPieces(const User& user, const Value&)
{
    // A copy, because the list of pieces is added for the reply only and shouldn't get into the
    // stored record.
    const Value told = snatching(user).copy();
    told.set("god_equip_list", user.list("healthcenter", "god_equip_list"));
    return told;
}

Value searchPiece(const User& user, const Value& request)
{
    const Value targets = Value::list();
    // As many rivals as there are chances. The size of `targets` before each push picks the
    // chance, so the first gets 10, the second 30 and the third 50.
    for (const Value& rival : anyRivals(user.world, chances.size()))
        targets.push(
            {{"user_info", rival}, {"success_rate", chances.at(targets.size())}, {"robot_flag", true}});
    user["healthcenter"].set("owners", targets);
    // Kept for snatch, which gives this piece and doesn't take one from its request.
    user["healthcenter"].set("wanted_piece", request["piece_id"]);
    return {{"target_info_vec", targets}};
}

Value snatch(const User& user, const Value& request)
{
    // An opponent who wasn't found is refused here, before a try is counted.
    const Value owner = target(user, "owners", request["user_id"]);
    const int left = snatching(user)["search_count"].integer();
    require(left > 0, Refusal::noSnatchesLeft);
    // Counted before the match, so a lost one costs a try as well.
    snatching(user).set("search_count", left - 1);
    const Decided match = decideMatch(user.world, ownTeam(user), rival(user.world, request["user_id"]).team);
    Winnings won;
    // Luck is asked only after a win. With a rate of 10, about one win in ten brings the piece;
    // otherwise the winnings stay empty.
    if (match.score.won() && isLucky(user.world, owner["success_rate"]))
        won.add(user["healthcenter"]["wanted_piece"]);
    user.give(won.items);
    const Value reply{{"battle_report", match.report}, {"items", won.items}};
    // The box depends on the match alone: a winner gets it even without the piece.
    if (match.score.won())
        reply.set("item_info", rewardBox(user));
    return reply;
}

const Handlers handlers{
    {"healthcenter.SearchTargetReq", searchFactories},
    {"healthcenter.ChallengeTargetReq", robFactory},
    {"healthcenter.RobBattleRecordReq", showRecords},
    {"healthcenter.RobBattleReportReq", showAgain},
    {"healthcenter.AvengeReq", avenge},
    {"healthcenter.GodEquipCenterInfoReq", showPieces},
    {"healthcenter.GodEquipSearchTargetReq", searchPiece},
    {"healthcenter.GodEquipChallengeTargetReq", snatch},
};

}

}
