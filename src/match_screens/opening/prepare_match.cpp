/*
 * Builds the match input, a JSON list of two team records, from the tables and what is kept of the
 * user. Each mode has its own way to an opponent, and the stage found with him also shapes the
 * user's team. The result is what gets submitted. Outside the demo, the description in the
 * server's begin reply normally takes its place as the input that decides the match. Missing rows
 * and an unreadable description end in an exception from fail.
 */
#include "match_screens/opening/prepare_match.h"

#include <array>
#include <initializer_list>
#include <optional>
#include <stdexcept>
#include <string_view>

#include "core/codecs.h"
#include "core/json.h"
#include "foundation/data/global_data.h"
#include "foundation/data/match_teams.h"
#include "foundation/data/sanguo_stages.h"
#include "foundation/device/game_config.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/user/kept.h"
#include "foundation/user/user_data.h"
#include "match/court/kinds.h"

namespace match_screens {

namespace {

using court::MATCH_MODE;

constexpr std::size_t longestInput = 1u << 20; // bytes; real ones have some ten thousand
constexpr double firstEliteStage = 3000;

// Stand in for the user's team, which the server knows better, and for opponents whom only it knows.
constexpr std::initializer_list<int> somePlayers{100250, 100134, 100229, 100357, 100354, 100168, 100461};
constexpr std::initializer_list<int> someOpponents{
    100007, 100060, 100136, 100070, 100357, 100112, 100278, 100250, 100134, 100229};

// A team of the tutorial's match: its starters, and the skill that each of them has.
struct DemoPlayer {
    int id;
    // Empty for a player without a skill; demoTeam then writes an empty value beside the level.
    std::optional<int> skill;
};
using DemoTeam = std::array<DemoPlayer, 5>;
constexpr DemoTeam purpleMartens{
    {{100013, {}}, {100060, 500025}, {100229, 500001}, {100461, 500011}, {100089, {}}}};
constexpr DemoTeam blackStorks{
    {{100417, 500049}, {100134, 500014}, {100168, 500044}, {100178, 500059}, {100354, 500015}}};
constexpr int demoSkillLevel = 3;

[[noreturn]] void fail(const std::string& what)
{
    throw std::runtime_error("the match can't be prepared: " + what);
}

// Finds a row or throws, so that callers can read its fields without a check. The last argument
// only serves the message, as in "there is no club 12".
Value row(const Value& table, const Value& id, std::string_view what)
{
    const Value found = table[id];
    if (!found)
        fail("there is no " + std::string(what) + " " + id.text());
    return found;
}

// Put together anew at each call, so it holds the badge reply that is kept at that moment. The
// tables of gods and superstars stay unset here; ownTeam adds them for the all-star challenge
// alone.
match_teams::Source source()
{
    return {.players = global_data::player_data,
        .campaignPlayers = {},
        .clubs = global_data::all_club_data,
        .equipment = global_data::equip,
        .badgeBonuses = global_data::mvp_buff,
        .badgeHolders = SceneManager::getKeepData("user.GetEastWestMvpInfoRes"),
        .fullEnergy = global_data::initial["INIT_PLAYER_HP"]["value"].number()};
}

// Changes the very record it is given and hands it back: a Value shares its contents, so setting a
// field works through a const reference too.
Value named(const Value& team, const std::string& name, double id)
{
    team.set("name", name);
    team.set("team_id", match_teams::clubNumber(id));
    return team;
}

constexpr double unknownClub = 1;

Value demoTeam(const DemoTeam& players, const std::string& name, double id)
{
    // The list goes into the team while it is still empty and is filled below. That works because
    // the team shares the list instead of holding a copy.
    const Value list = Value::list(), team{{"players", list}, {"junshiSkill", Value::list()}};
    const match_teams::Source tables = source();
    for (const auto& [player, skill] : players) {
        const Value described = match_teams::player(player, tables);
        if (!described)
            fail("there is no player " + std::to_string(player));
        // The demo's players start with full energy, whatever their own record says.
        described.set("energy", tables.fullEnergy);
        described.set("max_energy", tables.fullEnergy);
        described.set("activeSkill", Value::list({skill ? Value(*skill) : Value(), demoSkillLevel}));
        list.push(described);
    }
    team.set("tactics", match_teams::tactics({}));
    return named(team, name, id);
}

struct Opponent {
    Value team;
    match_teams::Opposition stage{};
};

Value clubRow(const Value& entry)
{
    return row(global_data::all_club_data, entry["club_id"], "club");
}

Opponent club(const Value& entry, const match_teams::Opposition& stage)
{
    const Value club = clubRow(entry);
    // The team's number comes from the club's Icon_id, and from the entry's club_id when the row
    // has none.
    return {named(match_teams::computerTeam(club, stage, source()), club["CLUB"].text(),
                club["Icon_id"].number(entry["club_id"].number())),
        stage};
}

Opponent leagueClub(const Value& entry)
{
    const Value id = entry["stage"];
    // Stage 2999 is looked up in the ordinary league table, stage 3000 already in the elite one.
    const bool elite = id.number() >= firstEliteStage;
    auto stage = match_teams::opposition(
        row(elite ? global_data::elite_stage : global_data::pve_jrv_data, id, "league stage"));
    // Must be set before club is called, which builds the team from this stage and keeps it for
    // the user's team as well.
    stage.usesSkills = true;
    return club(entry, stage);
}

Opponent trialClub(const Value& entry)
{
    return club(
        entry, match_teams::trialOpposition(row(global_data::week_match, entry["stage"], "weekly trial")));
}

// As the campaign's map shows them, or, before the user has seen it, as the server has told them.
Value campaignStages()
{
    const Value revealed = SceneManager::getKeepData(sanguo_stages::revealed);
    return revealed ? revealed : SceneManager::getKeepData("SanGuoStageMapRes")["stage_info_vec"];
}

// A city has three guardians. What has no row of its own is a stronghold between two cities.
Opponent guardian(const Value& entry)
{
    // An empty city isn't an error but the sign of a stronghold, and decides below which table and
    // which name are used.
    const Value id = entry["stage"], city = global_data::pve_sanguo_stage[id];
    const double difficulty = sanguo_stages::getDifficultOfCity(
        campaignStages(), sanguo_stages::convertStageIdToData(id.number()));
    // Counts for a city only, where the difficulty and the chosen general, the first if none is
    // named, lead to a row. A stronghold is found by its difficulty alone.
    const double guardian = sanguo_stages::guardianRow(difficulty, entry["select_general_index"].number(1));
    auto stage
        = match_teams::opposition(city ? row(global_data::pve_sanguo_stage_config, guardian, "guardian")
                                       : row(global_data::sanguo_stronghold, difficulty, "stronghold"));
    stage.usesSkills = true;
    stage.tires = false;
    // The opponent bears the name of the place, though the players come from the entry's club.
    const Value name = city ? city["NAME"] : global_data::sanguo_prestige_name[id]["stage_name"];
    return {named(match_teams::computerTeam(clubRow(entry), stage, source()), name.text("不知名据点"),
                entry["club_id"].number()),
        stage};
}

Opponent allStars(const Value& entry)
{
    // One stage number opens two tables: all_star tells who plays, east_west under which
    // conditions.
    const Value id = entry["stage"], stars = row(global_data::all_star, id, "all-star team");
    auto stage = match_teams::opposition(row(global_data::east_west, id, "all-star stage"));
    stage.tires = false;
    return {named(match_teams::allStarTeam(stars, stage, source()), stars["ps"].text(), unknownClub), stage};
}

// Only the server knows who it is.
Opponent ladderTeam()
{
    // These players reach only the submitted input. For the ladder, prepareMatch takes the
    // deciding one from the server's reply or throws.
    const Value players = Value::list();
    for (const int player : someOpponents)
        players.push(player);
    return {named(match_teams::computerTeam({{"Num", players}}, {}, source()), "team2", unknownClub)};
}

Opponent opponent(MATCH_MODE mode, const Value& entry)
{
    switch (mode) {
    case MATCH_MODE::JRV:
        return leagueClub(entry);
    case MATCH_MODE::SANGUO:
        return guardian(entry);
    case MATCH_MODE::EAST_WEST:
        return allStars(entry);
    case MATCH_MODE::TRIAL:
        return trialClub(entry);
    case MATCH_MODE::VIP_TRIAL:
        return club(entry, {});
    case MATCH_MODE::BB:
        return ladderTeam();
    default:
        // The demo doesn't get here, because bothTeams has two fixed teams for it.
        fail("mode " + entry["match"].text() + " isn't decided here");
    }
}

// The server knows the user's team, so it needn't be told, unless that is what decides the match.
Value ownTeam(MATCH_MODE mode, const match_teams::Opposition& stage)
{
    // Here the team described by the client may decide the match, so it is built with the
    // additional tables of gods and superstars.
    if (mode == MATCH_MODE::EAST_WEST) {
        match_teams::Source tables = source();
        tables.godStrength = global_data::god_strength;
        tables.godRefinement = global_data::god_refine;
        tables.superstars = global_data::legend;
        return match_teams::userTeam(kept::team(), kept::roles(), kept::skills(), tables);
    }
    // Unless NO_VERIFY_PVE is set, the user's real team is described. With it, the players of
    // somePlayers go out in its place, and one whom the tables don't know is left out without an
    // error.
    if (!game_config::NO_VERIFY_PVE)
        return match_teams::userTeam(kept::team(), kept::roles(), kept::skills(), source());
    const Value players = Value::list();
    for (const int id : somePlayers)
        if (const Value player = match_teams::player(id, source()))
            players.push(player);
    return {{"players", players}, {"tactics", match_teams::tactics(stage)}, {"junshiSkill", Value::list()}};
}

Value bothTeams(MATCH_MODE mode, const Value& entry)
{
    if (mode == MATCH_MODE::DEMO)
        return Value::list({demoTeam(purpleMartens, "紫貂", 17), demoTeam(blackStorks, "黑鹳", 1)});
    const cUserData::User& user = cUserData::user();
    // The opponent comes first, since ownTeam needs his stage for the tactics. In the list the
    // order is reversed: the user's team is at 1, the opponent at 2.
    const Opponent other = opponent(mode, entry);
    return Value::list({named(ownTeam(mode, other.stage), user.user_name.empty() ? "team1" : user.user_name,
                            user.jrv_team_id),
        other.team});
}

// The key under which the reply to the mode's begin request is kept; asServerSays also names it in
// its error. Only the league reaches the default: opponent has already thrown for modes it doesn't
// know, and the demo asks for no reply.
std::string_view beginReply(MATCH_MODE mode)
{
    switch (mode) {
    case MATCH_MODE::SANGUO:
        return "pve.SanGuoBattleBeginRes";
    case MATCH_MODE::EAST_WEST:
        return "pve.AllStarBattleBeginRes";
    case MATCH_MODE::TRIAL:
        return "wematch.BattleBeginRes";
    case MATCH_MODE::VIP_TRIAL:
        return "pve.VipTrainBattleBeginRes";
    case MATCH_MODE::BB:
        return "pve.BackToBackBattleBeginRes";
    default:
        return "pve.JRVBattleBeginRes";
    }
}

// The server's description of the teams decides the match. For the court its opponent gets the name that he
// has in the tables; only the ladder's opponents bring one of their own.
std::string asServerSays(MATCH_MODE mode, const Value& stream, const Value& opponent)
{
    // Text that can't be inflated or parsed becomes an empty value, which the check below rejects
    // just like a wrong number of teams.
    const auto text = codecs::inflate(stream.text(), longestInput);
    const Value teams = text ? json::parse(*text).value.value_or(Value()) : Value();
    // Shares its record with teams, so the name and number set on it below are part of the text
    // written at the end.
    const Value other = teams.at(2);
    if (teams.size() != 2 || other.kind() != Value::Kind::record)
        fail(std::string(beginReply(mode)) + " doesn't say who plays");
    if (mode != MATCH_MODE::BB)
        for (const std::string_view field : {"name", "team_id"})
            other.set(field, opponent[field]);
    return json::write(teams);
}

}

PreparedMatch prepareMatch(const Value& entry)
{
    const auto mode = static_cast<MATCH_MODE>(entry["match"].integer());
    const Value teams = bothTeams(mode, entry);
    PreparedMatch match;
    // Both start out the same, and stay so in the demo and in an all-star challenge that the
    // server hasn't described.
    match.submitted = match.simulated = json::write(teams);
    // A stage without a row, or a row without a court, keeps the default design.
    match.sanguoPitch = global_data::pve_sanguo_stage[entry["stage"]]["court_id"].integer(match.sanguoPitch);
    if (mode == MATCH_MODE::DEMO)
        return match;

    // The all-star challenge may leave the description to the client.
    const Value stream = SceneManager::getKeepData(beginReply(mode))["data"]["prepare_data"];
    // An all-star challenge without a description goes on with the client's teams. Other modes
    // enter asServerSays even with an empty stream, and it throws there.
    if (stream || mode != MATCH_MODE::EAST_WEST)
        match.simulated = asServerSays(mode, stream, teams.at(2));
    return match;
}

}
