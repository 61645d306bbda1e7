// The user's lineups, their energy, and the club that he begins with.
#include "server/drinks.h"
#include "server/handlers.h"
#include "server/lineups.h"
#include "server/roles.h"
#include "server/tables.h"

namespace server {

namespace {

Value showLineups(const User& user, const Value&)
{
    const Value teams = Value::list();
    for (const Value& lineup : user.list("team", "team_info_vec"))
        teams.push(user.toldLineup(lineup));
    return {{"team_info_vec", teams}};
}

Value save(const User& user, const Value& request)
{
    const Value team = request["team_info"];
    changeLineup(user, user.lineup(team["team_type"].text("kTeamAttack")), team);
    return {};
}

// In the contest everybody may do so: an opponent whom he has found meets only fresh players. Who trains
// drinks nothing.
Value refresh(const User& user, const Value& request)
{
    const bool isAwaited
        = user["league"]["target"] && request["team_type"].text("kTeamAttack") == "kTeamAttack";
    require(isAwaited || user.vipAllows("one_hp") > 0, Refusal::vipLevelTooLow);
    const double full = setting("INIT_PLAYER_HP");
    double missing = 0;
    for (const Value& place : user.lineup(request["team_type"].text("kTeamAttack"))["role_info_vec"])
        if (const int player = place["role_template_id"].integer(); player != 0 && !user.isTraining(player)) {
            missing += full - user.role(player)["energy"].number();
            user.role(player).set("energy", full);
        }
    require(missing > 0, Refusal::playerIsFresh);
    return {{"item_cost_list", payEnergy(user, missing)}};
}

// One of the starters brings it along, since users hand skills out only much later: the player to whom its
// general is bound, when he is among them.
void giveFirstSkill(const User& user, const Value& club, const Value& starters)
{
    const Value id = club["first_skill"], bound = table("active_skill")[id]["binding"];
    user.give(id.integer(), 1);
    const Value skill = find(user.list("skill", "skill_info_vec"), "skill_template_id", id.number());
    for (const Value& place : starters)
        if (const Value player = place["role_template_id"];
            canCarry(player, id) && (!skill["role_template_id"] || player.number() == bound.number()))
            skill.set("role_template_id", player);
}

// The new user gets the five players of the club that he chooses, and its first skill. Whoever stood in his
// lineups before makes room for them.
Value create(const User& user, const Value& request)
{
    const Value info = user.info(), team = request["team_id"];
    require(!info.has("jrv_team_id"), Refusal::hasClubAlready);
    const Value club = require(table("select_star")[team.number()], Refusal::noSuchClub);
    const Value starters = Value::list();
    for (const std::string_view position : {"C", "PF", "SF", "SG", "PG"}) {
        user.sign(club[position].integer());
        starters.push({{"role_template_id", club[position]}});
    }
    for (const Value& lineup : user.list("team", "team_info_vec"))
        lineup.set("role_info_vec", starters.copy());
    giveFirstSkill(user, club, starters);

    info.set("jrv_team_id", team);
    info.set("head", team);
    info.set("salary_cap", table("salarycap")[1]["salary_cap"]);
    user.give(id::actionPoints, setting("INIT_MOVE"));
    return {};
}

const Handlers handlers{
    {"team.TeamInfoReq", showLineups},
    {"team.SaveTeamInfoReq", save},
    {"team.IncTeamEnergyReq", refresh},
    {"team.CreateTeamReq", create},
};

}

}
