// The back-to-back ladder: fifteen opponents in a row, and players who don't recover between two matches.
#include <algorithm>

#include "server/handlers.h"
#include "server/lineups.h"
#include "server/matches.h"
#include "server/tables.h"

namespace server {

namespace {

constexpr int rematchPrice = 5; // diamonds, once the free rematches are used up

Value ladder(const User& user)
{
    return begun(user["pve"], "ladder", Value::record());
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

// The rivals of the file, one after the other.
Value opponents(const User& user)
{
    return ladder(user).has("index") ? user.world["rival"]["list"] : Value::list();
}

// Nobody is left after the last one.
Value opponent(const User& user)
{
    return opponents(user).at(static_cast<std::size_t>(ladder(user)["index"].integer()) + 1);
}

Value showLadder(const User& user, const Value&)
{
    const Value told = ladder(user).copy(), other = opponent(user);
    told.set("energies", {});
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

void tirePlayers(const User& user, const Value& roles)
{
    const double least = setting("back_hp_death"), cost = setting("BATTLE_CONSUME_HP");
    for (const Value& place : ladder(user)["my_team"]["role_info_vec"])
        if (const Value id = place["role_template_id"]; id.number() > 0) {
            const double energy = find(roles, "role_template_id", id.number())["energy"].number();
            require(energy >= least, Refusal::tooTiredForLadder);
            ladder(user)["energies"].set(id.number(), std::max(0.0, energy - cost));
        }
}

Value begin(const User& user, const Value&)
{
    require(!opponents(user).empty(), Refusal::ladderNotStarted);
    const Value other = require(opponent(user), Refusal::ladderIsOver), roles = players(user);
    const Value reply = beginMatch(user, "ladder", {}, ownTeam(user, ladder(user)["my_team"], roles),
        rival(user.world, other["user_id"]).team);
    tirePlayers(user, roles);
    return reply;
}

// What a won match brings lies in the chest of its round.
Value settle(const User& user, const Value&, const Score& score)
{
    if (score.won())
        ladder(user).set("index", ladder(user)["index"].integer() + 1);
    return {{"settlement_info", {{"battle_star_rating", score.stars()}}}};
}

// The match under way counts no more, and its opponent waits for another one.
Value giveUpMatch(const User& user, const Value&)
{
    const int free = ladder(user)["refight_count"].integer();
    if (free == 0)
        user.pay(id::diamonds, rematchPrice);
    ladder(user).set("refight_count", std::max(0, free - 1));
    user["match"].clear();
    return {};
}

const Handlers handlers{
    {"pve.BackToBackInfoReq", showLadder},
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
