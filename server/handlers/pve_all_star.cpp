// The all-star challenge: teams of the east and of the west, each at three difficulties.
#include "server/handlers.h"
#include "server/matches.h"
#include "server/tables.h"

namespace server {

namespace {

constexpr int firstStage = 2001, difficulties = 3; // on each side

// They cost no action points, so each team can be beaten once a day.
Value beatenToday(const User& user)
{
    return begun(user.today(), "all_stars_beaten", Value::record());
}

Value openStages(const User& user)
{
    const Value open = Value::list();
    for (const auto& [id, stage] : table("east_west").fields())
        if (stage["Unlock"].number() <= user.info()["level"].number())
            open.push({{"stage_id", Value(id).number()}});
    return open;
}

// A side's first stage tells which of its teams were beaten today, as bits, the first one as the lowest. Not
// all that can be played are listed.
Value showStages(const User& user, const Value&)
{
    const Value open = openStages(user);
    for (const int first : {firstStage, firstStage + difficulties}) {
        unsigned beaten = 0;
        for (int difficulty = 0; difficulty < difficulties; ++difficulty)
            beaten |= unsigned(beatenToday(user).has(first + difficulty)) << difficulty;
        if (const Value stage = find(open, "stage_id", first))
            stage.set("stage_progress", beaten);
    }
    return {{"stage_info_vec", open}};
}

// A side is open with its first stage. The game offers as many difficulties on it as there are open stages on
// both sides together, so all of them can be played.
bool isOpen(const User& user, int id)
{
    const Value open = openStages(user);
    const int difficulty = (id - firstStage) % difficulties;
    return find(open, "stage_id", id - difficulty) && difficulty < int(open.size());
}

Value begin(const User& user, const Value& request)
{
    const Value id = request["stage_id"], stage = require(table("east_west")[id], Refusal::noSuchStage);
    require(isOpen(user, id.integer()), Refusal::allStarsAreClosed);
    require(!beatenToday(user)[id], Refusal::noTriesLeftToday);
    const Value stars = table("allstar")[id];
    auto opposition = match_teams::opposition(stage);
    opposition.tires = false;
    const Value team = match_teams::allStarTeam(stars, opposition, teamSource(user.world));
    const bool isPaid = isUnderWay(user, "all-star", id);
    const Value reply
        = beginMatch(user, "all-star", id, ownTeam(user), computerTeam(team, stars["ps"], 1, stage));
    reply.set("stage_id", id);
    if (!isPaid)
        tire(user);
    return reply;
}

Value settle(const User& user, const Value& id, const Score& score)
{
    if (!score.won())
        return settled(user, {}, score);
    beatenToday(user).set(id.number(), true);
    const Value stage = table("east_west")[id];
    Winnings won{.gold = stage["GOLD"].integer(),
        .userExperience = stage["EXP"].integer(),
        .roleExperience = roleExperience(stage)};
    won.add(stage["ITEM01"]);
    won.add(stage["ITEM02"]);
    return settled(user, won, score);
}

const Handlers handlers{
    {"pve.AllStarStageMapReq", showStages},
    {"pve.AllStarBattleBeginReq", begin},
    {"pve.AllStarBattleEndReq",
        [](const User& user, const Value& request) {
            return endMatch(user, "all-star", request["battle_report"], settle);
        }},
};

}

}
