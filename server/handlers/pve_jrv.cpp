// The league campaign: a season of matches against clubs, and a harder one beside it.
#include <algorithm>
#include <string>
#include <utility>

#include "foundation/data/event_ids.h"
#include "foundation/device/game_config.h"
#include "server/events.h"
#include "server/handlers.h"
#include "server/mails.h"
#include "server/matches.h"
#include "server/sweeps.h"
#include "server/tables.h"

namespace server {

namespace {

// Runs the league campaign: tells the map, begins and settles matches, opens stages, hands out
// chests, sells tries and sweeps stages. Progress lies in the user's league map, one record for a
// stage reached, while battles and purchases are counted in today's data and joined to copies for
// the client. A match goes from begin to endMatch, which is given settle; a win raises the
// record's stars first, since the opening of further stages reads them. A sweep needs no match,
// yet draws the same winnings and counts as battles.
constexpr int firstElite = 3000, usualCost = 6; // action points
constexpr int mostStars = 3, chests = 3;
constexpr int chapterTask = 1601; // at Christmas, in the table `operations_task`

// Stages that the user has reached stand in two lists of the map, in the order in which they are played.
struct Stage {
    explicit Stage(const Value& stageId)
        : id(stageId.integer())
        , elite(id >= firstElite)
        , row(table(elite ? "elite_stage" : "jrv_stage")[id])
        , schedule(table(elite ? "team_jingying_schedule31" : "team_schedule31")[id])
    {
    }

    // Members are initialised in the order declared here: elite needs id, and both rows need id
    // and elite, so this order has to stay. Id 2999 is looked up in the league's tables, 3000 in
    // the elite ones.
    int id;
    bool elite;
    Value row, schedule;

    // AWAY wins when it holds a positive id; otherwise the opponent is the club in HOME.
    Value opponent() const { return schedule["AWAY"].number() > 0 ? schedule["AWAY"] : schedule["HOME"]; }
    int cost() const { return row["move_cost"].integer(usualCost); }
    std::string purchases() const { return "league_tries_" + std::to_string(id); } // as today's are counted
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

// Writes into the record it is given, so callers pass a copy; else today's counts would be kept in
// the map beyond today.
void addToday(const User& user, const Value& record)
{
    const Stage stage(record["stage_id"]);
    record.set("stage_action_count", battlesToday(user)[stage.id].integer());
    record.set("stage_buy", user.today()[stage.purchases()].integer());
}

Value showMap(const User& user, const Value&)
{
    const Value told = map(user).copy();
    for (const std::string_view list : {"normal_stage_info_vec", "elite_stage_info_vec"})
        for (const Value& record : told[list])
            addToday(user, record);
    return told;
}

// Battles at league stages are counted as well, but only elite stages are held to this number.
int triesLeft(const User& user, const Stage& stage)
{
    return stage.row["Times"].integer() - battlesToday(user)[stage.id].integer();
}

void countBattles(const User& user, const Stage& stage, int more)
{
    battlesToday(user).set(stage.id, battlesToday(user)[stage.id].integer() + more);
}

Value begin(const User& user, const Value& request)
{
    const Stage stage(request["stage_id"]);
    require(stage.row, Refusal::noSuchStage);
    require(find(reached(user, stage), "stage_id", stage.id), Refusal::stageIsLocked);
    // A match already under way may be begun again: it skips the limit on tries, and below neither
    // costs points, nor tires, nor counts a second time.
    const bool isPaid = isUnderWay(user, "league", stage.id);
    require(isPaid || !stage.elite || triesLeft(user, stage) > 0, Refusal::noTriesLeftToday);

    auto opposition = match_teams::opposition(stage.row);
    opposition.usesSkills = true;
    const Value reply = beginMatch(user, "league", stage.id, ownTeam(user),
        clubTeam(user.world, stage.opponent(), opposition, stage.row));
    if (isPaid)
        return reply;
    user.pay(id::actionPoints, stage.cost());
    tire(user);
    countBattles(user, stage, 1);
    return reply;
}

// The id itself decides which list is searched, so an elite stage may depend on a league stage.
// One not reached yet has no stars and counts as not won.
bool isWon(const User& user, const Value& id)
{
    return find(reached(user, Stage(id)), "stage_id", id.number())["star_rating"].number() > 0;
}

// Keeps the list sorted by id, with places counted from 1. With 5 and 7 listed, opening 6 stops at
// place 2 and inserts before 7; opening 8 runs to place 3 and appends. A stage already listed is
// left alone and keeps its stars.
void open(const Value& stages, int id)
{
    std::size_t place = 1;
    while (place <= stages.size() && stages.at(place)["stage_id"].integer() < id)
        ++place;
    if (stages.at(place)["stage_id"] != Value(id))
        stages.insertAt(place, {{"stage_id", id}, {"star_rating", 0}});
}

// A stage opens when the one before it is won, and the one that its row names.
void openStages(const User& user)
{
    for (const std::string_view stages : {"jrv_stage", "elite_stage"}) {
        // Empty again for each table, so its first row has no predecessor to wait for. The rows
        // must come in the order of play, as each one becomes the predecessor of the next.
        Value before;
        for (const auto& [id, row] : table(stages).fields()) {
            const bool follows = !before || isWon(user, before);
            // An Unlock of 0 names no stage. Both conditions must hold, and running this again
            // changes nothing for stages that are open.
            if (follows && (row["Unlock"].integer() == 0 || isWon(user, row["Unlock"])))
                open(reached(user, Stage(id)), Value(id).integer());
            before = id;
        }
    }
}

// Draws by chance at each call: one of the two items, then each bag by its own percentage, so
// both, one or neither may fall. What the schedule and the season bring comes on top.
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
    won.add(seasonsThing(user, stage.elite ? "elite" : "league"));
    return won;
}

// At Christmas whoever wins the last match of a chapter is sent diamonds, once for each.
void rewardChapter(const User& user, const Stage& stage)
{
    // The last match of a chapter is the one whose next id has another StageID: if 9 belongs to
    // chapter 1 and 10 to chapter 2, winning 9 ends chapter 1. After the table's last row there is
    // no next one, which also differs.
    const Value next = table("jrv_stage")[stage.id + 1], chapter = stage.row["StageID"];
    if (user.world.season != game_config::christmas || !isOn(user, event_ids::shopForItems) || stage.elite
        || next["StageID"] == chapter)
        return;
    const Value rewarded = begun(user["activity"], "chapters", Value::record());
    const Value diamonds
        = table("operations_task")[chapterTask]["Diamond"].at(std::size_t(chapter.integer()));
    // A chapter without an amount in the task's list sends nothing. The mark set below keeps later
    // wins and sweeps of the same stage from sending the mail again.
    if (!diamonds || rewarded[chapter])
        return;
    rewarded.set(chapter.number(), true);
    sendMail(user, mail_ids::chapterReward, {chapter, diamonds},
        Value::list({{{"item_id", id::diamonds}, {"item_num", diamonds}}}));
}

Value settle(const User& user, const Value& id, const Score& score)
{
    if (!score.won())
        return settled(user, {}, score);
    const Stage stage(id);
    const Value record = find(reached(user, stage), "stage_id", stage.id);
    // The best result stays: three stars followed by a win with one remain three. This has to
    // precede openStages, which reads the rating through isWon.
    record.set("star_rating", std::max(record["star_rating"].integer(), score.stars()));
    openStages(user);
    rewardChapter(user, stage);
    return settled(user, winnings(user, stage), score);
}

// --- chests, which open with the stars of a chapter

Value openChest(const User& user, const Value& request)
{
    const bool elite = request["chapter_type"].text() == "kJRVElite";
    const int chapter = request["chapter_id"].integer(), chest = request["index"].integer();
    const Value rewards = table(elite ? "reward_elite" : "reward_jrv")[chapter];
    require(rewards && chest >= 0 && chest < chests, Refusal::badRequest);

    // Sums the stars over all stages of the chapter, those not reached adding none. With 10 stages
    // the chests 0, 1 and 2 need 10, 20 and 30 stars, so the last one takes three stars
    // everywhere.
    int stages = 0, stars = 0;
    for (const auto& [id, row] : table(elite ? "elite_stage" : "jrv_stage").fields())
        if (row["StageID"].integer() == chapter) {
            ++stages;
            stars += find(reached(user, Stage(id)), "stage_id", Value(id).number())["star_rating"].integer();
        }
    require(stars >= (chest + 1) * stages, Refusal::notEnoughChapterStars);

    // These lists are part of the map that showMap sends, so the keys must stay spelled as they
    // are.
    const Value opened
        = begun(map(user), elite ? "elite_chapter_award_vec" : "narmal_chapter_award_vec", Value::list());
    // A chapter's number is its place in the list, so chapters before it are filled in with 0.
    // Chapter 3 on an empty list adds three zeros.
    while (opened.size() < std::size_t(chapter))
        opened.push(0);
    // Each chest has one bit: with chests 0 and 1 open the number is 3, and chest 2 adds 4 to make
    // 7.
    const int before = opened.at(std::size_t(chapter)).integer(), bit = 1 << chest;
    require((before & bit) == 0, Refusal::chestIsOpen);
    opened.setAt(std::size_t(chapter), before | bit);

    // The request counts chests from 0, the lists of the table from 1.
    const std::size_t place = std::size_t(chest) + 1;
    return {
        {"items", user.give(amounts(rewards["item"].at(place), rewards["num"].at(place)))}, {"index", chest}};
}

// --- elite stages can be tried anew for diamonds

Value buyTries(const User& user, const Value& request)
{
    if (request["stage_type"].text() == "kSanguo")
        return buyCityTries(user, request);
    const Stage stage(request["stage_id"]);
    require(stage.elite && stage.row, Refusal::noSuchStage);
    const Value record = require(find(reached(user, stage), "stage_id", stage.id), Refusal::stageIsLocked);
    if (triesLeft(user, stage) <= 0) { // else he has new ones since midnight, and only has to hear of them
        user.buyToday(stage.purchases(), user.vipAllows("elite_reset"), "diamond_buying_elite_buying");
        // With no battles counted today, triesLeft gives the row's full Times again.
        battlesToday(user).set(stage.id, 0);
    }
    const Value told = record.copy();
    addToday(user, told);
    return {{"stage_info", told}};
}

// --- sweeping what has been won with all stars

Value sweepStage(const User& user, const Value& request)
{
    if (request["stage_type"].text() == "kSanguo")
        return sweepCity(user, request);
    const Stage stage(request["stage_id"]);
    require(stage.row, Refusal::noSuchStage);
    const Value record = require(find(reached(user, stage), "stage_id", stage.id), Refusal::stageIsLocked);
    // The record keeps the best rating, so one win with three stars is enough for good.
    require(record["star_rating"].integer() == mostStars, Refusal::sweepNeedsThreeStars);
    const Value reply = sweep(user,
        {.tries = stage.elite ? triesLeft(user, stage) : sweepsAtOnce,
            .cost = stage.cost(),
            .winnings = [&] { return winnings(user, stage); },
            .extra = stage.row["BAG01"]});
    // Counts the settlements that the sweep answers with, not the tries it was offered, as these
    // are only its upper limit.
    countBattles(user, stage, int(reply["settlement_info_vec"].size()));
    rewardChapter(user, stage);
    return reply;
}

// Buying tries and sweeping arrive here for cities too; both handlers pass requests of type
// kSanguo on to the functions of the other campaign.
const Handlers handlers{
    {"pve.JRVStageMapReq", showMap},
    {"pve.JRVBattleBeginReq", begin},
    {"pve.GetStarRewardReq", openChest},
    {"pve.BuyStageBattleCntReq", buyTries},
    {"pve.SweepBattleReq", sweepStage},
    {"pve.JRVBattleEndReq",
        [](const User& user, const Value& request) {
            return endMatch(user, "league", request["battle_report"], settle);
        }},
};

}

}
