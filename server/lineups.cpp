/*
 * Checks a lineup that a user asks for and writes it into his records. changeLineup hands each
 * part that isn't empty to a function of its own: players, tactics, then the strategist's skill.
 * Each of these makes all its checks before it sets its part, and a failed check leaves by a
 * Refusal.
 */
#include "server/lineups.h"

#include "server/tables.h"

namespace server {

namespace {

constexpr std::size_t starters = 5, places = 10; // in both halves of a lineup: C, PF, SF, SG, PG
constexpr std::size_t mostTactics = 4;           // an offence and a defence for each half of a match
constexpr int offence = 1, defence = 2;

bool plays(int player, std::size_t place)
{
    const Value card = table("player_data")[player];
    // Both halves run through the same five positions: place 7 gives 7 % 5 + 1 = 3, as place 2
    // does. A card may have two positions, and either will do.
    const Value position = place % starters + 1;
    return card["pos_1"] == position || card["pos_2"] == position;
}

void fieldPlayers(const User& user, const Value& lineup, const Value& asked)
{
    const Value players = Value::list();
    double salaries = 0;
    for (std::size_t place = 0; place < places; ++place) {
        const int player = asked.at(place + 1)["role_template_id"].integer();
        // Only places 0 to 4 must be filled. An empty one after them is still stored, as player 0,
        // so that an entry's index keeps telling its place.
        require(player != 0 || place >= starters, Refusal::fewerThanFiveStarters);
        if (player != 0) {
            salaries += user.role(player)["salary"].number();
            require(!find(players, "role_template_id", player), Refusal::playerFieldedTwice);
            require(plays(player, place), Refusal::wrongPosition);
        }
        players.push({{"role_template_id", player}});
    }
    // The salaries of all ten places count, not only those of the starters.
    require(salaries <= user.info()["salary_cap"].number(), Refusal::salaryAboveCap);
    lineup.set("role_info_vec", players);
}

void chooseTactics(const User& user, const Value& lineup, const Value& asked)
{
    const Value known = user.list("tactics", "tactics_info_vec"), before = lineup["tactics_info_vec"];
    require(asked.size() <= mostTactics, Refusal::badRequest);
    for (std::size_t place = 1; place <= asked.size(); ++place) {
        const double id = asked.at(place)["tactics_id"].number();
        if (id == 0)
            continue;
        // A tactic that the lineup already has may stay, even if the user's own list lacks it.
        require(find(known, "tactics_id", id) || find(before, "tactics_id", id), Refusal::tacticIsLocked);
        // Places count from 1 here: the odd ones, 1 and 3, take an offence, the even ones a
        // defence.
        require(table("tactics")[id]["ATT_ID"] == Value(place % 2 == 1 ? offence : defence),
            Refusal::noTacticChosen);
    }
    lineup.set("tactics_info_vec", asked);
}

void chooseSkill(const User& user, const Value& lineup, const Value& asked)
{
    const double id = asked["skill_template_id"].number();
    require(find(user.list("skill", "strategist_skill_vec"), "skill_template_id", id),
        Refusal::strategistSkillIsLocked);
    lineup.set("coach_skill_info", asked);
}

}

void changeLineup(const User& user, const Value& lineup, const Value& asked)
{
    if (!asked["role_info_vec"].empty())
        fieldPlayers(user, lineup, asked["role_info_vec"]);
    if (!asked["tactics_info_vec"].empty())
        chooseTactics(user, lineup, asked["tactics_info_vec"]);
    if (asked["coach_skill_info"]["skill_template_id"].number() > 0)
        chooseSkill(user, lineup, asked["coach_skill_info"]);
}

}
