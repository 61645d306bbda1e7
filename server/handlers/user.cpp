// The user's record and balances, what he buys for diamonds, his name and his portrait.
#include "core/names.h"
#include "foundation/data/gold_exchange.h"
#include "server/deeds.h"
#include "server/handlers.h"
#include "server/matches.h"
#include "server/names.h"
#include "server/tables.h"

namespace server {

namespace {

constexpr double bestRank = 1;         // S: only such a player lends the user his portrait
constexpr std::size_t longestName = 7; // Chinese characters

// What is counted by day is told as if it were a field of his.
Value told(const User& user)
{
    // A copy, so that the counters and computed values added below are told but not stored in his
    // record.
    const Value info = user.info().copy();
    for (const std::string_view counter : {"buy_coin_count", "buy_action_point_count", "st_buy_cnt"})
        info.set(counter, user.today()[counter].integer());
    info.set("active_point", activePoints(user));
    info.set("fighting_capacity", teamPower(user));
    return {{"user_info", info}};
}

Value showUser(const User& user, const Value&)
{
    // Has to come before told, which copies the record as it stands at that moment.
    user.restartActionPoints();
    return told(user);
}

constexpr int energy = 6; // every player has his own, so there is nothing to tell

// Who sends no list is told of every balance.
Value showBalances(const User& user, const Value& request)
{
    const Value asked = request["res_id_list"], balances = Value::list();
    // Energy is skipped silently when a client asks for it, while an id that is not counted
    // refuses the whole request.
    for (const Value& id : asked.empty() ? Value::list({1, 2, 3, 4, 5, 7, 9, 10, 14, 15, 17, 18}) : asked)
        if (id != Value(energy)) {
            require(isCounted(id.integer()), Refusal::badRequest);
            balances.push({{"res_id", id}, {"res_val", user.balance(id.integer())}});
        }
    return {{"res_value_list", balances}};
}

void buyGold(const User& user, bool allOfToday)
{
    const int allowed = user.vipAllows("gold_buy");
    // Buying all takes what is left of the day's allowance: with 10 allowed and 4 bought, 6 times.
    // The counter is therefore read before buyToday is called for it.
    const int times = allOfToday ? allowed - user.today()["buy_coin_count"].integer() : 1;
    // The purchase comes first, so no gold is given if it is refused.
    user.buyToday("buy_coin_count", allowed, "diamond_buying_gold_buying", times);
    const int usual = int(gold_exchange::goldEach(user.info()["level"].number()));
    for (int n = 0; n < times; ++n) {
        // Luck is drawn anew for each purchase. With a gold_critical of 20, draws from 1 to 20
        // double the gold: 1000 becomes 2000 for that purchase alone.
        const bool lucky
            = user.world.chance.random(1, 100) <= table("diamond")["gold_cost"]["gold_critical"].integer();
        user.give(id::gold, lucky ? 2 * usual : usual);
    }
}

void buyActionPoints(const User& user)
{
    user.buyToday("buy_action_point_count", user.vipAllows("move_get"), "diamond_buying_move_buying");
    user.give(id::actionPoints, table("diamond")["action_cost"]["movement"].integer());
}

Value buyAttribute(const User& user, const Value& request)
{
    // Every other type, a missing one included, buys gold.
    if (request["type"] == Value("kBuyActionPoint"))
        buyActionPoints(user);
    else
        buyGold(user, request["poker"].truth());
    return told(user);
}

// Purchases are counted over all levels; each level allows more of them.
Value raiseSalaryCap(const User& user, const Value& request)
{
    const Value info = user.info();
    // Without a value in the request, one purchase is meant.
    const int made = info["promote_salary_cap_count"].integer(), more = request["value"].integer(1);
    const int allowed = table("salarycap")[info["level"].number()]["num_limit"].integer();
    // With 5 allowed and 3 made, 2 more pass and 3 are refused. Comparing with what is left avoids
    // adding a huge requested number to those made, which could overflow; the first test keeps out
    // zero and negative numbers.
    require(more > 0 && more <= allowed - made, Refusal::salaryCapIsHighest);
    // The price depends on the purchases already made, so it is worked out before the count goes
    // up.
    user.pay(id::diamonds, price("diamond_buying_salary_cap_buying", made, more));
    info.set("promote_salary_cap_count", made + more);
    info.set("salary_cap", info["salary_cap"].number() + more * setting("once_salary_cap_buying"));
    return told(user);
}

Value takeName(const User& user, const Value& request)
{
    // Blanks go first, so that length and uniqueness are judged on the name as it will be stored.
    const Value name = names::withoutBlanks(request["user_name"].text());
    checkName(name.text(), longestName);
    // His own account is passed over, so that he may send the name he already has. The search goes
    // through all users of the world.
    for (const User& other : user.world.users())
        require(other.account == user.account || other.info()["user_name"] != name, Refusal::nameIsTaken);
    user.info().set("user_name", name);
    return {};
}

Value changePortrait(const User& user, const Value& request)
{
    // The id is read back from the player's record rather than taken from the request.
    const int player = user.role(request["head"].integer())["role_template_id"].integer();
    require(table("player_data")[player]["rank_id"] == Value(bestRank), Refusal::portraitIsLocked);
    // The same field holds the club's id after team.CreateTeamReq, until a player's portrait
    // replaces it.
    user.info().set("head", player);
    return {};
}

Value lookUp(const User& user, const Value& request)
{
    const std::optional<User> other = user.world.find(request["user_id"]);
    // Ids that belong to no user may still be those of a known rival, whose lineup is told in the
    // same shape. Only when both searches fail is the request refused.
    if (!other) {
        const Value rival = require(knownRival(user.world, request["user_id"]), Refusal::noSuchUser);
        return {{"team_info", {{"team_type", "kTeamDefend"}, {"role_info_vec", rivalRoles(rival)}}}};
    }
    // Copied because the places are replaced below by whole player records, which must not end up
    // in the other user's stored lineup.
    const Value lineup = other->lineup("kTeamDefend").copy(), players = Value::list();
    // Empty places, with player 0, are passed on as they are, so every player keeps his index in
    // the lineup. The others are told through the other user, who owns them.
    for (const Value& place : lineup["role_info_vec"])
        players.push(place["role_template_id"] == Value(0)
                ? place
                : other->told(other->role(place["role_template_id"].integer())));
    lineup.set("role_info_vec", players);
    return {{"team_info", lineup}};
}

// Of these the game only tells.
Value hear(const User&, const Value&)
{
    return {};
}

// Two requests share hear, which answers with an empty reply. The last one reads from the world
// and not from the user, so everybody is told the same.
const Handlers handlers{
    {"user.UserInfoReq", showUser},
    {"user.UserResValueReq", showBalances},
    {"user.BuyUserAttrReq", buyAttribute},
    {"user.PromoteSalaryCapReq", raiseSalaryCap},
    {"user.CreatePlayerReq", takeName},
    {"user.ChangeHeadReq", changePortrait},
    {"user.LookUpUserInfoReq", lookUp},
    {"user.SkipVideoReq", hear},
    {"user.UpdateVelmorUserInfoReq", hear},
    {"user.GetEastWestMvpInfoReq", [](const User& user, const Value&) { return user.world["user"]["mvps"]; }},
};

}

}
