// The league campaign: a season of matches against clubs, and a harder one beside it.
#include <algorithm>
#include <utility>

#include "server/handlers.h"
#include "server/matches.h"
#include "server/tables.h"

namespace server {

namespace {

constexpr int firstElite = 3000, usualCost = 6; // action points

// Stages that the user has reached stand in two lists of the map, in the order in which they are played.
struct Stage {
    explicit Stage(const Value& stageId)
        : id(stageId.integer())
        , elite(id >= firstElite)
        , row(table(elite ? "elite_stage" : "jrv_stage")[id])
        , schedule(table(elite ? "team_jingying_schedule31" : "team_schedule31")[id])
    {
    }

    int id;
    bool elite;
    Value row, schedule;

    Value opponent() const { return schedule["AWAY"].number() > 0 ? schedule["AWAY"] : schedule["HOME"]; }
};

Value map(const User& user)
{
    return begun(user["pve"], "league", Value::record());
}

Value reached(const User& user, const Stage& stage)
{
    return begun(map(user), stage.elite ? "elite_stage_info_vec" : "normal_stage_info_vec", Value::list());
}

Value battlesToday(const User& user)
{
    return begun(user.today(), "league_battles", Value::record());
}

Value showMap(const User& user, const Value&)
{
    const Value told = map(user).copy();
    for (const std::string_view list : {"normal_stage_info_vec", "elite_stage_info_vec"})
        for (const Value& stage : told[list])
            stage.set("stage_action_count", battlesToday(user)[stage["stage_id"]].integer());
    return told;
}

Value begin(const User& user, const Value& request)
{
    const Stage stage(request["stage_id"]);
    require(stage.row, Refusal::noSuchStage);
    require(find(reached(user, stage), "stage_id", stage.id), Refusal::stageIsLocked);
    const int battles = battlesToday(user)[stage.id].integer();
    require(!stage.elite || battles < stage.row["Times"].integer(), Refusal::noTriesLeftToday);

    auto opposition = match_teams::opposition(stage.row);
    opposition.usesSkills = true;
    const Value reply = beginMatch(user, "league", stage.id, ownTeam(user),
        clubTeam(user.world, stage.opponent(), opposition, stage.row));
    user.pay(id::actionPoints, stage.row["move_cost"].integer(usualCost));
    tire(user);
    battlesToday(user).set(stage.id, battles + 1);
    return reply;
}

bool isWon(const User& user, const Value& id)
{
    return find(reached(user, Stage(id)), "stage_id", id.number())["star_rating"].number() > 0;
}

void open(const Value& stages, int id)
{
    std::size_t place = 1;
    while (place <= stages.size() && stages.at(place)["stage_id"].integer() < id)
        ++place;
    if (stages.at(place)["stage_id"] != Value(id))
        stages.insertAt(place, {{"stage_id", id}, {"star_rating", 0}});
}

// A stage opens when the one before it in its chapter is won, and the one that its row names.
void openStages(const User& user)
{
    for (const std::string_view stages : {"jrv_stage", "elite_stage"}) {
        Value before, chapter;
        for (const auto& [id, row] : table(stages).fields()) {
            const bool first = row["StageID"] != chapter, free = row["Unlock"].integer() == 0;
            if ((first || isWon(user, before)) && (free || isWon(user, row["Unlock"])))
                open(reached(user, Stage(id)), Value(id).integer());
            before = id;
            chapter = row["StageID"];
        }
    }
}

Winnings winnings(const User& user, const Stage& stage)
{
    Winnings won{.gold = stage.row["GOLD"].integer(),
        .userExperience = stage.row["EXP"].integer(),
        .roleExperience = roleExperience(stage.row)};
    won.add(user.world.oneOf(Value::list({stage.row["ITEM01"], stage.row["ITEM02"]})));
    for (const auto& [package, percent] :
        {std::pair("BAG01", "drop_pro01"), std::pair("BAG02", "drop_pro02")})
        if (isLucky(user.world, stage.row[percent]))
            won.add(thingOf(user.world, stage.row[package]));
    won.add(thingOf(user.world, stage.schedule["drop"]));
    return won;
}

Value settle(const User& user, const Value& id, const Score& score)
{
    if (!score.won())
        return {{"settlement_info", settlement({}, 0)}};
    const Stage stage(id);
    const Value record = find(reached(user, stage), "stage_id", stage.id);
    record.set("star_rating", std::max(record["star_rating"].integer(), score.stars()));
    openStages(user);
    const Winnings won = winnings(user, stage);
    give(user, won);
    return {{"settlement_info", settlement(won, score.stars())}};
}

const Handlers handlers{
    {"pve.JRVStageMapReq", showMap},
    {"pve.JRVBattleBeginReq", begin},
    {"pve.JRVBattleEndReq",
        [](const User& user, const Value& request) {
            return endMatch(user, "league", request["battle_report"], settle);
        }},
};

}

}
