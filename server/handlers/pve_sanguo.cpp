// The Three-Kingdoms campaign: cities with three guardians each, and strongholds on the roads between them.
#include <algorithm>
#include <string>

#include "core/text.h"
#include "foundation/data/sanguo_stages.h"
#include "foundation/data/unlock_ids.h"
#include "server/handlers.h"
#include "server/matches.h"
#include "server/sweeps.h"
#include "server/tables.h"

namespace server {

namespace {

using sanguo_stages::firstStronghold;

constexpr int dailyTokens = 12; // to which what is left from the day before is filled up

Value stages(const User& user)
{
    return user.list("pve", "sanguo_stages");
}

// One number for each stage holds the tries against all its guardians together, each guardian's
// share weighted by tryWeight. Read and change it through triesMade and countTries.
Value triesToday(const User& user)
{
    return begun(user.today(), "sanguo_battles", Value::record());
}

std::string purchases(int stage, int guardian) // of tries, as today's are counted
{
    return "sanguo_tries_" + std::to_string(stage) + "_" + std::to_string(guardian);
}

// Adds today's counts to a copy, so that the stored record stays free of them. The purchases are
// packed into one number, 256 to a guardian and the first one highest: 1, 0 and 2 give 1 * 65536 +
// 0 * 256 + 2 = 65538. A count of 256 or more would spill into its neighbour.
Value told(const User& user, const Value& record)
{
    const int stage = record["stage_id"].integer();
    int bought = 0;
    for (int guardian = 1; guardian <= sanguo_stages::guardians; ++guardian)
        bought = bought * 256 + user.today()[purchases(stage, guardian)].integer();
    const Value all = record.copy();
    all.set("stage_action_count", triesToday(user)[stage].integer());
    all.set("stage_buy", bought);
    return all;
}

// Answers whether he has been given today's tokens only now.
bool startDay(const User& user)
{
    const Value today = user.today();
    if (today.has("sanguo_tokens_given"))
        return false;
    today.set("sanguo_tokens_given", true);
    // Fills up without taking away: with 5 tokens left he is given 7, with 15 he is given none and
    // keeps them all.
    user.give(id::cityTokens, std::max(0, dailyTokens - user.count(id::cityTokens)));
    return true;
}

Value showMap(const User& user, const Value&)
{
    // Comes before the tokens are counted below, so that the reply includes today's.
    startDay(user);
    const Value all = Value::list();
    for (const Value& record : stages(user))
        all.push(told(user, record));
    return {{"stage_info_vec", all}, {"sanguo_token", user.count(id::cityTokens)}};
}

// A stage that isn't listed has no progress, which callers compare like 0.
double progress(const User& user, double stage)
{
    return find(stages(user), "stage_id", stage)["stage_progress"].number();
}

// A city needs a row of its own. A stronghold is derived from the two cities of its road, and
// exists if the row of the first lists the second.
bool exists(int stage)
{
    const Value cities = table("sanguo_stage");
    if (stage < firstStronghold)
        return bool(cities[stage]);
    const auto [from, to] = sanguo_stages::roadOf(stage);
    const auto neighbours = text::split(cities[from]["stronghold"].text(), ",");
    // Each road counts in one direction only, from the lower city to the higher: if city 1 lists
    // "2,5", the road from 1 to 5 exists, and the one from 5 to 1 doesn't. Ids are compared as
    // text, so the list must have no spaces.
    return from < to && std::ranges::find(neighbours, std::to_string(to)) != neighbours.end();
}

// Some stages are known to the client before the server lists them: the first city of a user, and strongholds
// beside a city where he has beaten somebody.
bool isInReach(const User& user, int stage)
{
    if (stage >= firstStronghold) {
        // One beaten guardian at either end of the road is enough.
        const auto [from, to] = sanguo_stages::roadOf(stage);
        return progress(user, from) > 0 || progress(user, to) > 0;
    }
    // Only an empty list lets a city in this way, and only the one that belongs to the user's
    // chosen team. Further cities have to come through unlock.
    return stages(user).empty()
        && table("select_star")[user.info()["jrv_team_id"]]["sanguo_stage_id"].integer() == stage;
}

// More than a lookup: a stage that exists and is in reach is added to the user's list at its first
// use, with no stars and no progress. The record returned is the one in the list, so what settle
// sets on it is kept.
Value reached(const User& user, int stage)
{
    if (!find(stages(user), "stage_id", stage)) {
        require(exists(stage), Refusal::noSuchStage);
        require(isInReach(user, stage), Refusal::cityIsLocked);
        // Worked out before the push, while the stage isn't in the list yet, and then stored with
        // it.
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
    // The client sent a club that doesn't defend this city.
    throw Refusal::badRequest;
}

// Wraps today's number in a record, the form in which sanguo_stages::triesMade takes it.
int triesMade(const User& user, int stage, int guardian)
{
    return sanguo_stages::triesMade({{"stage_action_count", triesToday(user)[stage]}}, guardian);
}

// A negative number takes tries back, which is how buyCityTries clears one guardian without
// touching the others.
void countTries(const User& user, int stage, int guardian, int more)
{
    triesToday(user).set(
        stage, triesToday(user)[stage].integer() + more * sanguo_stages::tryWeight(guardian));
}

int triesLeft(const User& user, int stage, int guardian)
{
    return sanguo_stages::dailyTries - triesMade(user, stage, guardian);
}

// How strong he is, and what he brings.
Value rowOf(const User& user, int stage, int guardian)
{
    const double difficulty = sanguo_stages::getDifficultOfCity(stages(user), stage);
    return stage < firstStronghold
        ? table("sanguo_stage_config")[sanguo_stages::guardianRow(difficulty, guardian)]
        : table("sanguo_stronghold")[difficulty];
}

Value begin(const User& user, const Value& request)
{
    user.needsUnlocked(unlock_ids::sanguo);
    const int stage = request["stage_id"].integer();
    // Strongholds have no row in this table, so an empty city stands for a stronghold from here
    // on.
    const Value record = reached(user, stage), city = table("sanguo_stage")[stage];
    const int guardian = guardianOf(city, request["stage_team_id"]);
    const double beaten = record["stage_progress"].number();
    // A stronghold is fought until it is won once, while a city's guardians can be met again.
    require(city || beaten == 0, Refusal::strongholdIsTaken);
    // Guardians fall in order: with a progress of 1 the first can be repeated and the second
    // tried, but the third is refused.
    require(guardian <= beaten + 1, Refusal::generalBeforeIsUndefeated);

    // The row travels with the match to settle, so the winnings come from the same row as the
    // opposition. Stage, guardian and row together tell whether this very match is under way.
    const Value row = rowOf(user, stage, guardian),
                match{{"id", stage}, {"guardian", guardian}, {"row", row}};
    const bool isPaid = isUnderWay(user, "sanguo", match);
    require(isPaid || triesLeft(user, stage, guardian) > 0, Refusal::noTriesLeftToday);

    // All strongholds are defended by the club of the table's first row, whatever their
    // difficulty.
    const Value club = city ? request["stage_team_id"] : table("sanguo_stronghold")[1]["team_configuration"];
    auto opposition = match_teams::opposition(row);
    opposition.usesSkills = true;
    opposition.tires = false;
    const Value reply
        = beginMatch(user, "sanguo", match, ownTeam(user), clubTeam(user.world, club, opposition, row));
    if (isPaid)
        return reply;
    // A match costs a token besides its action points. One that was under way has returned above
    // and isn't charged or counted twice.
    user.pay(id::cityTokens, 1);
    user.pay(id::actionPoints, row["move_cost"].integer());
    tire(user);
    countTries(user, stage, guardian, 1);
    return reply;
}

// A stronghold brings only the amounts in its row. A city adds a chance of its guardian's item,
// the second guardian using drop_pro02 and ITEM02, and something from one of its two bags.
Winnings winnings(const User& user, int stage, int guardian, const Value& row)
{
    Winnings won{.gold = row["GOLD"].integer(),
        .prestige = row["POWER"].integer(),
        .userExperience = row["EXP"].integer(),
        .roleExperience = roleExperience(row)};
    if (const Value city = table("sanguo_stage")[stage]) {
        const std::string which = "0" + std::to_string(guardian);
        if (isLucky(user.world, city["drop_pro" + which]))
            won.add(city["ITEM" + which], user.vipAllows("double_soul") > 0 ? 2 : 1); // the guardian's soul
        won.add(thingOf(user.world, user.world.oneOf(Value::list({city["BAG01"], city["BAG02"]}))));
    }
    return won;
}

Value settle(const User& user, const Value& stage, const Score& score)
{
    if (!score.won())
        return settled(user, {}, score);
    const int id = stage["id"].integer(), guardian = stage["guardian"].integer();
    const Value record = reached(user, id);
    record.set("star_rating", std::max(record["star_rating"].integer(), score.stars()));
    // Progress is the highest guardian beaten, so winning against the first again after the third
    // leaves it at 3. For a stronghold it becomes 1, which marks it as taken.
    record.set("stage_progress", std::max(record["stage_progress"].integer(), guardian));
    return settled(user, winnings(user, id, guardian, stage["row"]), score);
}

// --- cities behind a stronghold that has been taken open for prestige

bool isBehindTaken(const User& user, int city)
{
    // A stronghold lies between two cities, and the one asked for may be at either end. Roads
    // worked out for ids of cities don't count, as the id is checked too.
    const Value all = stages(user);
    return std::any_of(all.begin(), all.end(), [city](const Value& stage) {
        const int id = stage["stage_id"].integer();
        const auto [from, to] = sanguo_stages::roadOf(id);
        return id >= firstStronghold && stage["stage_progress"].number() > 0 && (from == city || to == city);
    });
}

Value unlock(const User& user, const Value& request)
{
    const int city = request["stage_id"].integer();
    require(city < firstStronghold && exists(city), Refusal::noSuchStage);
    require(!find(stages(user), "stage_id", city), Refusal::cityIsUnlocked);
    require(isBehindTaken(user, city), Refusal::cityIsLocked);
    // Read once before the city is listed, so that the price paid and the difficulty stored belong
    // together.
    const double difficulty = sanguo_stages::nextDifficulty(stages(user));
    user.pay(
        id::prestige, table("sanguo_prestige")[difficulty]["Cost"].integer(sanguo_stages::priceBeyondTable));
    // Once listed, the city is found by reached at once and no longer has to pass isInReach.
    stages(user).push(
        {{"stage_id", city}, {"star_rating", 0}, {"stage_difficult", difficulty}, {"stage_progress", 0}});
    return {};
}

Value buyTokens(const User& user, const Value&)
{
    constexpr std::string_view prices = "diamond_buying_sanguo_lingpai_buying";
    // The price table limits purchases as well as the VIP level: with 10 allowed and 8 prices, 8
    // can be made.
    const int allowed = std::min(user.vipAllows("sanguo_buying"), int(table(prices).size()));
    if (!startDay(user)) { // else he has new ones since midnight, and only has to hear of them
        user.buyToday("st_buy_cnt", allowed, prices);
        user.give(id::cityTokens, int(setting("sanguo_lingpai_once_buying")));
    }
    return {{"token_count", user.count(id::cityTokens)}};
}

const Handlers handlers{
    {"pve.SanGuoStageMapReq", showMap},
    {"pve.SanGuoUnlockReq", unlock},
    {"pve.SanGuoBuyTokenReq", buyTokens},
    {"pve.SanGuoBattleBeginReq", begin},
    {"pve.SanGuoBattleEndReq",
        [](const User& user, const Value& request) {
            return endMatch(user, "sanguo", request["battle_report"], settle);
        }},
};

}

// Called for requests that arrive at the league's handler, hence outside the unnamed namespace.
// The stage must be listed already; nothing is added here.
Value buyCityTries(const User& user, const Value& request)
{
    const int stage = request["stage_id"].integer();
    const Value record = require(find(stages(user), "stage_id", stage), Refusal::cityIsLocked);
    const int guardian = guardianOf(table("sanguo_stage")[stage], request["sub_stage_id"]);
    if (triesLeft(user, stage, guardian) <= 0) { // else he has new ones since midnight
        user.buyToday(
            purchases(stage, guardian), user.vipAllows("sanguo_reset"), "diamond_buying_sanguo_buying");
        // Takes back exactly the tries made against this guardian, so he has all of the day's
        // again and the other guardians' counts stay.
        countTries(user, stage, guardian, -triesMade(user, stage, guardian));
    }
    return {{"stage_info", told(user, record)}};
}

Value sweepCity(const User& user, const Value& request)
{
    const int stage = request["stage_id"].integer();
    const Value record = require(find(stages(user), "stage_id", stage), Refusal::cityIsLocked);
    // Progress must have reached the last guardian. That of a stronghold stops at 1, so it can't
    // be swept.
    require(record["stage_progress"].integer() == sanguo_stages::guardians, Refusal::sweepNeedsThreeStars);
    const int guardian = guardianOf(table("sanguo_stage")[stage], request["sub_stage_id"]);
    const int tokens = user.count(id::cityTokens);
    require(tokens > 0, Refusal::notEnoughCityTokens);
    const Value row = rowOf(user, stage, guardian);
    // Each sweep takes a try and a token, so the scarcer one sets the limit: 5 tries and 3 tokens
    // allow 3 sweeps.
    const Value reply = sweep(user,
        {.tries = std::min(triesLeft(user, stage, guardian), tokens),
            .cost = row["move_cost"].integer(),
            .winnings = [&] { return winnings(user, stage, guardian, row); },
            .extra = table("sanguo_stage")[stage]["BAG01"]});
    // Tokens and tries are charged for the sweeps in the reply, which may be fewer than allowed.
    // The action points are left to sweep, which is told their cost.
    const int sweeps = int(reply["settlement_info_vec"].size());
    user.pay(id::cityTokens, sweeps);
    countTries(user, stage, guardian, sweeps);
    return reply;
}

}
