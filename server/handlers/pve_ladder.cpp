// The back-to-back ladder: fifteen opponents in a row, and players who don't recover between two matches.
#include <algorithm>

#include "foundation/data/unlock_ids.h"
#include "server/handlers.h"
#include "server/lineups.h"
#include "server/matches.h"
#include "server/tables.h"

namespace server {

namespace {

constexpr int rematchPrice = 5; // diamonds, once the free rematches are used up
constexpr int lastCurrency = 100;
constexpr double strain = 2; // a match here tires as much as so many elsewhere

// Each day brings a free try to whoever has none left.
Value ladder(const User& user)
{
    const Value ladder = begun(user["pve"], "ladder", Value::record());
    if (!user.today().has("ladder_tries")) {
        user.today().set("ladder_tries", 0); // bought
        ladder.set("count", std::max(1, ladder["count"].integer()));
    }
    return ladder;
}

// His players as they are, but with the energy that is left to them here.
Value players(const User& user)
{
    const Value energies = begun(ladder(user), "energies", Value::record()), players = Value::list();
    for (const Value& role : user.list("role", "role_info_vec"))
        if (role["stars"].number() > 0) {
            const Value player = user.told(role);
            player.set("energy", energies[role["role_template_id"]].number(setting("INIT_PLAYER_HP")));
            players.push(player);
        }
    return players;
}

// The clubs of the file, the weakest first. Two that are about as strong take turns, so that a new schedule
// brings new opponents.
Value opponents(const User& user)
{
    const Value met = Value::list(), clubs = rivalsByStrength(user.world);
    if (ladder(user).has("index"))
        for (auto place = std::size_t(1 + ladder(user)["turn"].integer()); place <= clubs.size(); place += 2)
            met.push(clubs.at(place));
    return met;
}

// Nobody is left after the last one.
Value opponent(const User& user)
{
    return opponents(user).at(std::size_t(ladder(user)["index"].integer()) + 1);
}

Value showLadder(const User& user, const Value&)
{
    const Value told = ladder(user).copy(), other = opponent(user);
    for (const char* const own : {"energies", "turn"})
        told.set(own, {});
    told.set("buy_count", user.today()["ladder_tries"]);
    told.set("target_user_vec", opponents(user));
    told.set("my_role_vec", players(user));
    told.set("my_team", user.toldLineup(told["my_team"]));
    if (other)
        told.set("target_team", {{"team_type", "kTeamDefend"}, {"role_info_vec", rivalRoles(other)}});
    return told;
}

Value saveLineup(const User& user, const Value& request)
{
    changeLineup(user, require(ladder(user)["my_team"], Refusal::ladderNotStarted), request["team_info"]);
    return {{"result", 0}};
}

bool isOut(const Value& role)
{
    return role["energy"].number() < setting("back_hp_death");
}

void tirePlayers(const User& user, const Value& roles)
{
    const double cost = strain * setting("BATTLE_CONSUME_HP");
    for (const Value& place : ladder(user)["my_team"]["role_info_vec"])
        if (const Value id = place["role_template_id"]; id.number() > 0) {
            const Value role = find(roles, "role_template_id", id.number());
            require(!isOut(role), Refusal::tooTiredForLadder);
            ladder(user)["energies"].set(id.number(), std::max(0.0, role["energy"].number() - cost));
        }
}

Value begin(const User& user, const Value&)
{
    require(!opponents(user).empty(), Refusal::ladderNotStarted);
    const Value other = require(opponent(user), Refusal::ladderIsOver), roles = players(user);
    const bool isPaid = isUnderWay(user, "ladder", {});
    const auto out = std::count_if(roles.begin(), roles.end(), isOut);
    require(isPaid || double(out) < setting("back_player_over"), Refusal::ladderIsOver);
    const Value reply = beginMatch(user, "ladder", {}, ownTeam(user, ladder(user)["my_team"], roles),
        rival(user.world, other["user_id"]).team);
    if (isPaid)
        return reply;
    user["match"].set("energies_before", ladder(user)["energies"].copy());
    tirePlayers(user, roles);
    return reply;
}

// He begins with the lineup of the last schedule, or with the one that attacks elsewhere. A match that was
// under way would be played again in the first round.
Value start(const User& user, const Value& request)
{
    user.needsUnlocked(unlock_ids::ladder);
    const Value ownLadder = ladder(user);
    require(ownLadder["count"].integer() > 0, Refusal::noResetsLeft);
    ownLadder.set("count", ownLadder["count"].integer() - 1);
    for (const char* const field : {"index", "award_status", "second_award_status"})
        ownLadder.set(field, 0);
    ownLadder.set("turn", 1 - ownLadder["turn"].integer());
    ownLadder.set("refight_count", 1);
    ownLadder.set("energies", Value::record());
    if (isUnderWay(user, "ladder", {}))
        user["match"].clear();
    if (!ownLadder["my_team"]) {
        const Value lineup = user.lineup("kTeamAttack").copy();
        lineup.set("team_type", "kTeamBackToBack");
        ownLadder.set("my_team", lineup);
    }
    return showLadder(user, request);
}

Value buyTry(const User& user, const Value&)
{
    const Value ownLadder = ladder(user);
    if (ownLadder["count"].integer() <= 0) { // else he has had a new one since midnight
        user.buyToday("ladder_tries", user.vipAllows("back_reset"), "diamond_buying_back_to_back_buying");
        ownLadder.set("count", 1);
    }
    return {{"count", ownLadder["count"]}, {"buy_count", user.today()["ladder_tries"]}};
}

// A chest is drawn from twice at most, the second time for diamonds. Both draws bring what its row has.
Value draw(const User& user, const Value& request)
{
    const int place = request["index"].integer();
    require(place >= 0 && place < ladder(user)["index"].integer(), Refusal::badRequest);
    const int chest = 1 << place;
    const auto isDrawn = [&](const char* status) { return bool(ladder(user)[status].integer() & chest); };
    const bool isAgain = isDrawn("award_status");
    const char* const status = isAgain ? "second_award_status" : "award_status";
    require(!isDrawn(status), Refusal::rewardIsTaken);
    if (isAgain)
        user.pay(id::diamonds, int(setting("back_flop_cost")));
    ladder(user).set(status, ladder(user)[status].integer() | chest);

    const Value row = table("bbconfigback_to_back")[place + 1], currencies = Value::list();
    Value item;
    for (const Value& reward : user.give(amounts(row["item"], row["num"])))
        if (reward["res_id"].number() <= lastCurrency)
            currencies.push(reward);
        else
            item = {{"item_template_id", reward["res_id"]}, {"item_count", reward["res_val"]}};
    return {{"items", currencies}, {"item_info", item}, {"award_status", ladder(user)["award_status"]},
        {"second_award_status", ladder(user)["second_award_status"]}};
}

// What a won match brings lies in the chest of its round.
Value settle(const User& user, const Value&, const Score& score)
{
    if (score.won())
        ladder(user).set("index", ladder(user)["index"].integer() + 1);
    return {{"settlement_info", {{"battle_star_rating", score.stars()}}}};
}

// The match under way counts no more: its opponent waits for another one, and nobody is tired by it. Also
// what is paid for takes the number down, below 0: when the answer gets lost, it tells that this has
// happened.
Value giveUpMatch(const User& user, const Value&)
{
    const Value match = user["match"];
    require(match["mode"] == Value("ladder"), Refusal::matchNotStarted);
    require(!match.has("answer"), Refusal::matchIsOver);
    const int free = ladder(user)["refight_count"].integer();
    if (free <= 0)
        user.pay(id::diamonds, rematchPrice);
    ladder(user).set("refight_count", free - 1);
    ladder(user).set("energies", match["energies_before"]);
    match.clear();
    return {};
}

const Handlers handlers{
    {"pve.BackToBackInfoReq", showLadder},
    {"pve.StartNewBBFightReq", start},
    {"pve.BuyBackToBackCountReq", buyTry},
    {"pve.GetBackToBackRewardReq", draw},
    {"pve.SaveBBTeamInfoReq", saveLineup},
    {"pve.BackToBackRefightReq", giveUpMatch},
    {"pve.BackToBackBattleBeginReq", begin},
    {"pve.BackToBackBattleEndReq",
        [](const User& user, const Value& request) {
            return endMatch(user, "ladder", request["battle_report"], settle);
        }},
};

}

}
