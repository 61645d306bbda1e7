/*
 * Puts teams together, begins and ends users' matches, and works out scores by simulating them.
 * beginMatch keeps mode, stage, seed and both teams in the user's match record. endMatch plays
 * exactly these again with the inputs from the client's report, lets a function of the mode settle
 * the score and keeps its answer for repeated requests. Matches without a client go through
 * decideMatch, and PastMatches keeps their reports. Teams of users and rivals share usersTeam,
 * while the strength of both is measured by powerOf, so that they can be compared.
 */
#include "server/matches.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <ranges>
#include <stdexcept>

#include "core/codecs.h"
#include "core/json.h"
#include "core/messages.h"
#include "foundation/data/battle_power.h"
#include "foundation/data/unlock_ids.h"
#include "match/simulation/report_text.h"
#include "match/simulation/simulation.h"
#include "server/roles.h"
#include "server/tables.h"

namespace server {

namespace {

constexpr std::size_t starters = 5;
constexpr std::size_t longestReport = 1u << 20; // bytes; usual ones have some twenty thousand
constexpr int clearWin = 10, highWin = 20;      // points ahead that bring the second star and the third
constexpr std::size_t mostRemembered = 10;      // past matches
constexpr double winsPerLevel = 10;             // of players who are as good as their opponents

constexpr std::size_t choices = 2; // clubs of his strength for each that he finds, so that searches differ
constexpr int levelsPerStar = 12, mostStars = 5; // of rivals from the file
constexpr int levelsPerTacticLevel = 16;         // of theirs, too: with it equal strength is an even match

// Of rivals from the file, too, nobody has more than one before users can add some.
int starsAt(int level)
{
    const bool canHaveMore = level >= table("unlock")[unlock_ids::stars]["level"].integer();
    // Once stars are unlocked, level 24 gives 1 + 24 / 12 = 3, and from level 48 on it is 5.
    return canHaveMore ? std::min(1 + level / levelsPerStar, mostStars) : 1;
}

// How far a player of this level can bring his talents. Strength counts them: with untrained ones those
// rivals would be better than theirs tells.
int talentsAt(int level)
{
    const Value steps = table("passive_skill_up");
    int talents = 1;
    // The climb ends at the first step that is absent or asks for a higher level, so the steps
    // must be numbered without gaps from 2 on.
    while (steps.has(talents + 1) && steps[talents + 1]["lev_limit"].number() <= level)
        ++talents;
    return talents;
}

double levelOf(const Value& stage)
{
    // Tables name this column differently. The first name that a row has wins, and a row with none
    // of them counts as level 1.
    for (const std::string_view column : {"LEVEL", "LEV", "level"})
        if (stage.has(column))
            return stage[column].number();
    return 1;
}

Value identified(const Value& team, const Value& name, const Value& club)
{
    team.set("name", name);
    team.set("team_id", match_teams::clubNumber(club.number()));
    return team;
}

// What the court shows of a player beside what decides the match.
void setLooks(const Value& player, const Value& level, const Value& stars, const Value& trainingTier)
{
    player.set("level", level);
    player.set("star", stars);
    player.set("train_lv", trainingTier);
}

Value usersTeam(World& world, const Value& info, const Value& lineup, const Value& roles, const Value& skills)
{
    const Value team = match_teams::userTeam(lineup, roles, skills, teamSource(world));
    for (const Value& player : team["players"])
        if (const Value role = find(roles, "role_template_id", player["player_id"].number()))
            setLooks(player, role["level"], role["stars"], match_teams::trainingTier(role["practice_list"]));
    return identified(team, info["user_name"], info["jrv_team_id"]);
}

int powerOf(World& world, const std::vector<Value>& players)
{
    return int(battle_power::ofTeam(players,
        {.players = table("player_data"),
            .equipment = table("equip"),
            .godStrength = table("god_strength"),
            .godRefine = table("god_refine"),
            .badgeBonuses = table("mvp_buff"),
            .superstarLevels = table("legend"),
            .badgeHolders = world["user"]["mvps"],
            .rules = *matchTables()}));
}

Score scoreOf(const simulation::Simulation& match)
{
    return {match.report().scores[0], match.report().scores[1]};
}

// Plays the match again. Nothing in the report is believed but who cast skills, who was substituted and when
// the strategist was called on.
Score judge(const Value& match, const Value& sent)
{
    // The limit keeps a small packed text from growing without end. A report that can't be
    // unpacked or parsed goes on as an empty one, and it is left to the simulation whether the
    // match can be played with that.
    const auto text = codecs::inflate(sent["report"].text(), longestReport);
    const Value report = text ? json::parse(*text).value.value_or(Value()) : Value();
    // Teams and seed are those that beginMatch has stored; from the client come only the inputs.
    simulation::Simulation played(
        matchTables(), match["input"].text(), match["seed"].number(), simulation::readReplay(report));
    while (played.step(false)) { }
    require(played.error().empty(), Refusal::matchIsVoid); // the report lacks something
    const Score told{sent["attack_score"].integer(), sent["defend_score"].integer()}, score = scoreOf(played);
    // Only the winner has to agree. If the client tells 88:80 and the simulation ends 90:79, the
    // match counts, with 90:79.
    require(score.won() == told.won(), Refusal::matchIsVoid);
    return score;
}

// A match that is begun again has tired the players already: they play it as they were before.
void restoreEnergies(const Value& team, const Value& before)
{
    // Players who weren't in the former team keep the energy they have now.
    for (const Value& player : team["players"])
        if (const Value former = find(before["players"], "player_id", player["player_id"].number()))
            player.set("energy", former["energy"]);
}

Value toldMatch(const Value& match)
{
    // The client needs both the seed and the teams to play the same match that judge will play
    // again.
    return {
        {"rand_seed", match["seed"]}, {"data", {{"prepare_data", codecs::deflate(match["input"].text())}}}};
}

}

int Score::stars() const
{
    const int ahead = own - other;
    // 98:88 is 10 ahead and brings two stars, 97:88 brings one. A draw or a defeat brings none.
    return ahead >= highWin ? 3 : ahead >= clearWin ? 2 : ahead > 0 ? 1 : 0;
}

match_teams::Source teamSource(World& world)
{
    return {.players = table("player_data"),
        .campaignPlayers = table("playerlist_pve"),
        .clubs = table("club"),
        .equipment = table("equip"),
        .badgeBonuses = table("mvp_buff"),
        .badgeHolders = world["user"]["mvps"],
        .fullEnergy = setting("INIT_PLAYER_HP"),
        .godStrength = table("god_strength"),
        .godRefinement = table("god_refine"),
        .superstars = table("legend")};
}

Value ownTeam(const User& user, std::string_view lineup)
{
    const Value places = user.lineup(lineup)["role_info_vec"], roles = Value::list();
    const bool isAttacked = lineup == "kTeamDefend"; // nobody asks then who is free
    for (std::size_t place = 1; place <= places.size(); ++place) {
        const int player = places.at(place)["role_template_id"].integer();
        // Places count from 1 here, so 1 to 5 must be filled and the later ones may be empty.
        require(player != 0 || place > starters, Refusal::fewerThanFiveStarters);
        if (player != 0)
            roles.push(user.told(isAttacked ? user.role(player) : user.freeRole(player)));
    }
    return ownTeam(user, user.lineup(lineup), roles);
}

Value ownTeam(const User& user, const Value& lineup, const Value& roles)
{
    return usersTeam(
        user.world, user.info(), user.toldLineup(lineup), roles, user.list("skill", "skill_info_vec"));
}

Value clubTeam(World& world, const Value& club, const match_teams::Opposition& match, const Value& stage)
{
    const Value row = table("club")[club];
    match_teams::Opposition opponents = match;
    // The caller's opposition is constant, so the stage's level goes into a copy.
    opponents.level = levelOf(stage);
    return computerTeam(match_teams::computerTeam(row, opponents, teamSource(world)), row["CLUB"],
        row["Icon_id"].number(club.number()), stage);
}

Value computerTeam(const Value& team, const Value& name, const Value& club, const Value& stage)
{
    for (const Value& player : team["players"])
        setLooks(player, levelOf(stage), stage["star"].number(1), stage["frame"].number(1));
    return identified(team, name, club);
}

Rival rival(World& world, const Value& userId)
{
    // A user of this server comes before the clubs from the file, and he meets others with his
    // defending lineup. An id that is neither is refused.
    if (const std::optional<User> user = world.find(userId))
        return {user->info(), ownTeam(*user, "kTeamDefend")};
    const Value info
        = require(find(rivals(world), "user_id", messages::number64(userId)), Refusal::noSuchUser);
    // A rival of level 40 has tactics of level 1 + 40 / 16 = 3, the same in all four places. No
    // tactics_id is set.
    const Value roles = rivalRoles(info),
                tactic{{"level", 1 + info["level"].integer() / levelsPerTacticLevel}}; // the usual ones
    const Value lineup{
        {"role_info_vec", roles}, {"tactics_info_vec", Value::list({tactic, tactic, tactic, tactic})}};
    return {info, usersTeam(world, info, lineup, roles, Value::list())};
}

Value publicInfo(const User& user)
{
    const Value told{{"fighting_capacity", teamPower(user)}}, info = user.info();
    for (const char* const field : {"user_id", "user_name", "level", "head", "jrv_team_id"})
        told.set(field, info[field]);
    return told;
}

int teamPower(const User& user)
{
    std::vector<Value> players;
    for (const Value& place : user.lineup("kTeamAttack")["role_info_vec"]) {
        // The role is searched for instead of asked from the user, since a place may be empty.
        // Such a place goes in as an empty value, which keeps the others in their positions.
        const Value role = find(
            user.list("role", "role_info_vec"), "role_template_id", place["role_template_id"].number());
        players.push_back(role ? user.told(role) : role);
    }
    return powerOf(user.world, players);
}

Value rivals(World& world)
{
    const Value all = world["rival"]["list"];
    // The strength is worked out once and then kept in the rival's record. Whoever changes a
    // rival's level or club has to remove the field, or the old strength stays.
    for (const Value& info : all)
        if (!info.has("fighting_capacity")) {
            const Value roles = rivalRoles(info);
            info.set("fighting_capacity", powerOf(world, {roles.begin(), roles.end()}));
        }
    return all;
}

Value rivalsByStrength(World& world)
{
    const Value all = rivals(world), sorted = Value::list();
    std::vector<Value> clubs(all.begin(), all.end());
    // The order is from weak to strong, and equals stay as they are in the file, so that a place
    // in it is the same each time. The stored list itself isn't moved.
    std::ranges::stable_sort(clubs, {}, [](const Value& club) { return club["fighting_capacity"].number(); });
    for (const Value& club : clubs)
        sorted.push(club);
    return sorted;
}

Value knownRival(World& world, const Value& userId)
{
    return find(rivals(world), "user_id", messages::number64(userId));
}

Value anyRivals(World& world, std::size_t count)
{
    // The draw works on a copy, so the world's own list keeps its order whatever someOf does with
    // what it gets.
    return world.someOf(rivals(world).copy(), count);
}

Value equalRivals(const User& user, std::size_t count)
{
    const int power = teamPower(user);
    const Value all = rivals(user.world), near = Value::list();
    std::vector<Value> clubs(all.begin(), all.end());
    // The nearest in strength come first, whether weaker or stronger. For a count of 3 the draw is
    // then made among the first 6.
    std::ranges::stable_sort(
        clubs, {}, [=](const Value& club) { return std::abs(club["fighting_capacity"].number() - power); });
    for (const Value& club : clubs | std::views::take(choices * count))
        near.push(club);
    return user.world.someOf(near.copy(), count);
}

std::vector<User> anyOthers(
    const User& user, std::size_t most, const std::function<bool(const User& other)>& mayBeMet)
{
    // The draw is made among account names, which fit into a Value; the users are fetched
    // afterwards for those drawn.
    const Value accounts = Value::list();
    for (const User& other : user.world.users())
        if (other.account != user.account && mayBeMet(other))
            accounts.push(other.account);
    std::vector<User> drawn;
    for (const Value& account : user.world.someOf(accounts, most))
        drawn.push_back(user.world.user(account.text()));
    return drawn;
}

Value foundTarget(const Value& targets, const Value& userId)
{
    for (const Value& target : targets)
        if (target["user_info"]["user_id"].number() == messages::number64(userId))
            return target;
    throw Refusal::opponentHasChanged;
}

Value rivalRoles(const Value& info)
{
    const int level = info["level"].integer(), stars = starsAt(level), talents = talentsAt(level);
    const Value roles = Value::list();
    for (const Value& player : table("club")[info["jrv_team_id"]]["Num"]) {
        const Value role = newRole(player.integer());
        role.set("level", level);
        role.set("stars", stars);
        for (const Value& talent : role["passive_skill_vec"])
            talent.set("level", talents);
        // This comes after level, stars and talents are set, so that the attributes are worked out
        // from the final values.
        updateAttributes(role);
        roles.push(role);
    }
    return roles;
}

bool isUnderWay(const User& user, std::string_view mode, const Value& stage)
{
    const Value match = user["match"];
    // A match is under way from beginMatch until endMatch stores its answer. Callers ask this
    // before they begin one, to know whether it has been paid for.
    return match["mode"] == Value(mode) && match["stage"] == stage && !match.has("answer");
}

Value beginMatch(
    const User& user, std::string_view mode, const Value& stage, const Value& own, const Value& other)
{
    const Value match = user["match"];
    if (isUnderWay(user, mode, stage)) {
        const Value before = json::parse(match["input"].text()).value.value_or(Value()).at(1);
        // The energies have to be put back before the teams are compared. Otherwise the tiredness
        // from the first beginning would look like a change of the lineup.
        restoreEnergies(own, before);
        // With the same team a user gets the same seed and opponent again, however often he
        // begins. Another lineup or a spoilt match leads to a new seed, but still with the former
        // energies.
        if (!match["is_spoilt"].truth() && json::write(own) == json::write(before))
            return toldMatch(match);
    } else
        match.clear();
    match.set("mode", mode);
    match.set("stage", stage);
    match.set("seed", user.world.chance.random(1, 999'999'999));
    // The teams are kept as text, so later changes to the roles don't reach a match that has
    // begun. The own team has to be first: the replay above reads it from place 1.
    match.set("input", json::write(Value::list({own, other})));
    match.set("is_spoilt", false);
    return toldMatch(match);
}

void spoilMatch(const User& user)
{
    user["match"].set("is_spoilt", true);
}

Value endMatch(const User& user, std::string_view mode, const Value& battleReport, Settle settle)
{
    const Value match = user["match"];
    require(match["mode"] == Value(mode), Refusal::matchNotStarted);
    // Settling hands out the rewards, so it must happen once per match. A repeated request gets
    // the stored answer, and its report isn't looked at. When judge refuses, no answer is stored
    // and the match stays under way.
    if (!match.has("answer")) {
        const Score score = judge(match, battleReport);
        match.set("scores", Value::list({score.own, score.other}));
        match.set("answer", settle(user, match["stage"], score));
    }
    return match["answer"];
}

Decided decideMatch(World& world, const Value& first, const Value& second)
{
    simulation::Simulation match(
        matchTables(), json::write(Value::list({first, second})), world.chance.random(1, 999'999'999));
    while (match.step(false)) { }
    // Nobody's request is at fault when a match between two given teams can't be played, so this
    // is an error and no Refusal.
    if (!match.error().empty())
        throw std::runtime_error(match.error());
    return {scoreOf(match), codecs::deflate(simulation::writeReport(match.report()))};
}

Value battleRecord(World& world, const Value& rivalInfo, bool won)
{
    return {{"user_id", rivalInfo["user_id"]}, {"user_name", rivalInfo["user_name"]},
        {"user_level", rivalInfo["level"]}, {"head_id", rivalInfo["head"]}, {"begin_time", world.clock.now()},
        {"win_flag", won}};
}

PastMatches::PastMatches(const User& user, std::string_view ownPackage, std::string_view name)
    : package(user[ownPackage])
    , matches(user.list(ownPackage, name))
    , newestTold(std::string(name) + "_told")
{
}

void PastMatches::remember(const Value& record, const Decided& match) const
{
    // The newest match is first and gets the number after the one that was first till now,
    // beginning with 1. Numbers go on when old matches are dropped, so they name a match for good.
    matches.insertAt(
        1, {{"number", matches.at(1)["number"].number() + 1}, {"record", record}, {"report", match.report}});
    if (matches.size() > mostRemembered)
        matches.removeAt(matches.size());
}

// Remembers the number of the newest match told here, because the client later names a match by
// its row in this list. inRow depends on it.
Value PastMatches::tell() const
{
    package.set(newestTold, matches.at(1)["number"].number());
    const Value records = Value::list();
    for (const Value& match : matches)
        records.push(match["record"]);
    return records;
}

Value PastMatches::inRow(const Value& row) const
{
    // Row 0 is the newest match that was told. If that had number 7, row 2 is number 5, even when
    // an eighth was added since. One that has been dropped in the meantime is refused.
    return require(
        find(matches, "number", package[newestTold].number() - row.number()), Refusal::opponentHasChanged);
}

void tire(const User& user, std::string_view lineup)
{
    for (const Value& place : user.lineup(lineup)["role_info_vec"])
        if (const int player = place["role_template_id"].integer()) {
            const Value role = user.role(player);
            // The energy never falls below 0, however little is left.
            role.set("energy", std::max(0.0, role["energy"].number() - setting("BATTLE_CONSUME_HP")));
        }
}

void Winnings::add(const Value& id, int count)
{
    // Tables fill unused reward columns with nothing, so an id or a count that isn't positive adds
    // no item.
    if (id.number() > 0 && count > 0)
        items.push({{"res_id", id.number()}, {"res_val", count}});
}

double roleExperience(const Value& stage)
{
    // A row with 1255 gives 125 for each match, rounded down.
    return std::floor(table("player_exp")[levelOf(stage)]["exp"].number() / winsPerLevel);
}

Value thingOf(World& world, const Value& package)
{
    return world.oneOf(table("drop_package")[package]["item_id"]);
}

bool isLucky(World& world, const Value& percent)
{
    // With 30 the draws from 1 to 30 are lucky. 0 never is, 100 always.
    return world.chance.random(1, 100) <= percent.number();
}

Winnings give(const User& user, Winnings winnings, std::string_view lineup)
{
    user.give(id::gold, winnings.gold);
    user.give(id::prestige, winnings.prestige);
    // Only what giveWhatFits hands back is kept, so that replies made from the result tell what
    // the user has got.
    winnings.items = user.giveWhatFits(winnings.items);
    user.give(id::userExperience, winnings.userExperience);
    for (const Value& place : user.lineup(lineup)["role_info_vec"])
        if (const int player = place["role_template_id"].integer())
            addExperience(user.role(player), winnings.roleExperience, user.info()["level"].number());
    return winnings;
}

Value settlement(const Winnings& winnings, int stars)
{
    const Value items = Value::list();
    for (const Value& item : winnings.items)
        items.push({{"item_template_id", item["res_id"]}, {"item_count", item["res_val"]}});
    return {{"battle_star_rating", stars}, {"award_money", winnings.gold},
        {"award_user_exp", winnings.userExperience}, {"award_role_exp", winnings.roleExperience},
        {"award_prestige", winnings.prestige}, {"item_tempalte_id_vec", items}};
}

Value settled(const User& user, const Winnings& winnings, const Score& score)
{
    // The winnings are given first, and the reply is made from what give returns.
    return {{"settlement_info", settlement(give(user, winnings), score.stars())}};
}

Value rewardBox(const User& user)
{
    // One box is drawn, and when it doesn't fit, the list comes back without a first entry and the
    // answer is an empty value.
    const Value found = user.giveWhatFits(Value::list({user.world.oneOf(user.world["pvp"]["boxes"])})).at(1);
    if (!found)
        return {};
    return {{"item_template_id", found["res_id"]}, {"item_count", found["res_val"]}};
}

}
