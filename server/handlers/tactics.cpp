// The tactics that the user's players know, and their training. One tactic trains at a time, with a player on
// each position, until its time is over or the user cancels it.
#include <algorithm>
#include <array>
#include <cmath>

#include "foundation/data/tactics_training.h"
#include "foundation/data/unlock_ids.h"
#include "server/drinks.h"
#include "server/handlers.h"
#include "server/tables.h"

namespace server {

namespace {

constexpr double hour = 3600; // seconds

// In the order in which replies name the players.
struct Position {
    std::string_view field;
    int number; // on players' cards
};
constexpr std::array<Position, 5> positions{{{"pg", 5}, {"sg", 4}, {"sf", 3}, {"pf", 2}, {"c", 1}}};

Value tactics(const User& user)
{
    return user.list("tactics", "tactics_info_vec");
}

Value ownTactic(const User& user, const Value& request)
{
    const double id = request["tactics_id"].number();
    require(table("tactics")[id], Refusal::noSuchTactic);
    return require(find(tactics(user), "tactics_id", id), Refusal::tacticIsLocked);
}

bool trains(const Value& tactic)
{
    return !tactic["train_player_vec"].empty();
}

double endOf(const Value& tactic)
{
    return tactic["begin_time"].number() + table("tactics_up")[tactic["level"].number()]["CD"].number();
}

Value standing(const Value& tactic)
{
    return {{"tactics_id", tactic["tactics_id"]}, {"tactics_lv", tactic["level"]},
        {"tactics_exp", tactic["tactics_exp"].number()}};
}

Value showTactics(const User& user, const Value&)
{
    const Value told = tactics(user).copy();
    for (const Value& tactic : told)
        if (trains(tactic))
            tactic.set("end_time", endOf(tactic));
    return {{"tactics_info_vec", told}};
}

// --- the training

void sendToTraining(const User& user, int player, int position)
{
    const Value role = user.role(player), card = table("player_data")[player];
    require(card["pos_1"] == Value(position) || card["pos_2"] == Value(position), Refusal::wrongPosition);
    require(!user.isTraining(player), Refusal::playerMayNotTrain);
    role.set("role_status", "kUpdateTastics");
}

// The drinks are those of the first level, as the user has confirmed them.
Value begin(const User& user, const Value& request)
{
    user.needsUnlocked(unlock_ids::tacticsTraining);
    const Value tactic = ownTactic(user, request), all = tactics(user);
    require(std::none_of(all.begin(), all.end(), trains), Refusal::noTrainingPlaceLeft);
    require(table("tactics_level")[tactic["level"].number() + 1], Refusal::tacticLevelIsHighest);
    const Value players = Value::list();
    for (const Position& position : positions) {
        const int player = request[position.field].integer();
        sendToTraining(user, player, position.number);
        players.push(player);
    }
    payEnergy(user, table("tactics_level")[1]["hp_cost"].number());
    tactic.set("train_player_vec", players);
    tactic.set("begin_time", user.world.clock.now());
    return {{"tactics_id", tactic["tactics_id"]}, {"players", players}};
}

// At the highest level there is nothing more to learn.
void addExperience(const Value& tactic, double experience)
{
    const Value levels = table("tactics_level");
    double level = tactic["level"].number(), all = tactic["tactics_exp"].number() + experience;
    const auto needed = [&] { return levels[level]["exp"].number(); };
    for (; levels[level + 1] && all >= needed(); ++level)
        all -= needed();
    tactic.set("level", level);
    tactic.set("tactics_exp", std::min(all, needed()));
}

// Until that moment they have learnt something.
void end(const User& user, const Value& tactic, double moment)
{
    double hourly = 0;
    for (const Value& player : tactic["train_player_vec"]) {
        const Value role = find(user.list("role", "role_info_vec"), "role_template_id", player.number());
        hourly += tactics_training::hourlyExperience(table("tactics_player_exp")[role["stars"].number()],
            table("player_data")[player.number()]["rank_id"], role["level"].number());
        role.set("role_status", "kNormal");
    }
    const double hours = std::max(0.0, moment - tactic["begin_time"].number()) / hour;
    tactic.set("train_player_vec", Value::list());
    tactic.set("begin_time", 0);
    addExperience(tactic, std::floor(hourly * hours));
}

Value cancel(const User& user, const Value& request)
{
    const Value tactic = ownTactic(user, request);
    end(user, tactic, user.now());
    return standing(tactic);
}

// Clients may ask for it when they have counted the time themselves. It has ended by itself then.
Value finish(const User& user, const Value& request)
{
    const Value tactic = ownTactic(user, request);
    require(!trains(tactic), Refusal::trainingIsNotDone);
    return standing(tactic);
}

const Handlers handlers{
    {"tactics.TacticsInfoReq", showTactics},
    {"tactics.TacticsStudyReq", begin},
    {"tactics.TacticsStudyCancelReq", cancel},
    {"tactics.TacticsStudyFinishReq", finish},
};

const Happening trainingEnds([](const User& user) {
    for (const Value& tactic : tactics(user))
        if (trains(tactic) && user.now() >= endOf(tactic)) {
            end(user, tactic, endOf(tactic));
            user.push("tactics.TacticsStudyFinishRes", standing(tactic));
        }
});

}

}
