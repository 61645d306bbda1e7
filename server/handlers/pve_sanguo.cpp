// The Three-Kingdoms campaign: cities with three guardians each, and strongholds on the roads between them.
#include <algorithm>
#include <array>
#include <string>

#include "foundation/data/sanguo_stages.h"
#include "server/handlers.h"
#include "server/matches.h"
#include "server/tables.h"

namespace server {

namespace {

constexpr int tries = 3;               // a day, for each guardian
constexpr int firstStronghold = 10001; // messages number cities below it

Value stages(const User& user)
{
    return user.list("pve", "sanguo_stages");
}

Value triesToday(const User& user)
{
    return begun(user.today(), "sanguo_battles", Value::record());
}

// Messages count them in the digits of one number: hundreds for the first guardian.
constexpr std::array digit{100, 10, 1};

Value showMap(const User& user, const Value&)
{
    const Value told = stages(user).copy();
    for (const Value& stage : told)
        stage.set("stage_action_count", triesToday(user)[stage["stage_id"]].integer());
    return {{"stage_info_vec", told}, {"sanguo_token", user.count(id::cityTokens)}};
}

double progress(const User& user, double stage)
{
    return find(stages(user), "stage_id", stage)["stage_progress"].number();
}

// Some stages are known to the client before the server lists them: the first city of a user, and strongholds
// beside a city where he has beaten somebody.
bool isInReach(const User& user, int stage)
{
    if (stage >= firstStronghold)
        return progress(user, stage / 65'536) > 0 || progress(user, stage % 65'536) > 0;
    return stages(user).empty()
        && table("select_star")[user.info()["jrv_team_id"]]["sanguo_stage_id"].integer() == stage;
}

Value reached(const User& user, int stage)
{
    if (!find(stages(user), "stage_id", stage)) {
        require(isInReach(user, stage), Refusal::cityIsLocked);
        const double difficulty = sanguo_stages::getDifficultOfCity(stages(user), stage);
        stages(user).push({{"stage_id", stage}, {"star_rating", 0}, {"stage_difficult", difficulty},
            {"stage_progress", 0}});
    }
    return find(stages(user), "stage_id", stage);
}

// 1 to 3, by the club with which he defends the city; a stronghold has only one.
int guardianOf(const Value& city, const Value& club)
{
    if (!city)
        return 1;
    for (int guardian = 1; guardian <= 3; ++guardian)
        if (city["team_configuration" + std::to_string(guardian)] == club)
            return guardian;
    throw Refusal::badRequest;
}

void countTry(const User& user, int stage, int guardian)
{
    const int counts = triesToday(user)[stage].integer(), weight = digit.at(std::size_t(guardian - 1));
    require(counts / weight % 10 < tries, Refusal::noTriesLeftToday);
    triesToday(user).set(stage, counts + weight);
}

Value begin(const User& user, const Value& request)
{
    const int stage = request["stage_id"].integer();
    const Value record = reached(user, stage), city = table("sanguo_stage")[stage];
    const int guardian = guardianOf(city, request["stage_team_id"]);
    const double beaten = record["stage_progress"].number();
    require(city || beaten == 0, Refusal::strongholdIsTaken);
    require(guardian <= beaten + 1, Refusal::generalBeforeIsUndefeated);

    const double difficulty = sanguo_stages::getDifficultOfCity(stages(user), stage);
    const Value row = city ? table("sanguo_stage_config")[sanguo_stages::guardianRow(difficulty, guardian)]
                           : table("sanguo_stronghold")[difficulty];
    const Value club = city ? request["stage_team_id"] : table("sanguo_stronghold")[1]["team_configuration"];
    auto opposition = match_teams::opposition(row);
    opposition.usesSkills = true;
    opposition.tires = false;
    const Value reply = beginMatch(user, "sanguo", {{"id", stage}, {"guardian", guardian}, {"row", row}},
        ownTeam(user), clubTeam(user.world, club, opposition, row));
    user.pay(id::cityTokens, 1);
    user.pay(id::actionPoints, row["move_cost"].integer());
    tire(user);
    countTry(user, stage, guardian);
    return reply;
}

Value settle(const User& user, const Value& stage, const Score& score)
{
    if (!score.won())
        return {{"settlement_info", settlement({}, 0)}};
    const Value record = reached(user, stage["id"].integer()), guardian = stage["guardian"],
                row = stage["row"];
    record.set("star_rating", std::max(record["star_rating"].integer(), score.stars()));
    record.set("stage_progress", std::max(record["stage_progress"].integer(), guardian.integer()));

    Winnings won{.gold = row["GOLD"].integer(),
        .prestige = row["POWER"].integer(),
        .userExperience = row["EXP"].integer(),
        .roleExperience = roleExperience(row)};
    if (const Value city = table("sanguo_stage")[stage["id"]]) {
        const std::string which = "0" + guardian.text();
        if (isLucky(user.world, city["drop_pro" + which]))
            won.add(city["ITEM" + which]); // the guardian's soul
        won.add(thingOf(user.world, user.world.oneOf(Value::list({city["BAG01"], city["BAG02"]}))));
    }
    give(user, won);
    return {{"settlement_info", settlement(won, score.stars())}};
}

const Handlers handlers{
    {"pve.SanGuoStageMapReq", showMap},
    {"pve.SanGuoBattleBeginReq", begin},
    {"pve.SanGuoBattleEndReq",
        [](const User& user, const Value& request) {
            return endMatch(user, "sanguo", request["battle_report"], settle);
        }},
};

}

}
