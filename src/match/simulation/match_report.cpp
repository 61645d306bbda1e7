/*
 * Runs matches for the rest of the game on one shared state: tables, seed, pace and the current
 * match. Beginning a match loads the tables, reseeds what is merely cosmetic and builds a
 * Simulation, which is then stepped to its end for a report or left to the caller. Where the
 * court's players sit is answered by the current match or, when there is none, by a list of seats
 * that the server's records keep up to date.
 */
#include "match/simulation/match_report.h"

#include <algorithm>
#include <array>
#include <exception>
#include <memory>
#include <utility>
#include <vector>

#include "core/files.h"
#include "core/json.h"
#include "core/log.h"
#include "match/simulation/active_skills.h"
#include "match/simulation/player_values.h"
#include "match/simulation/report_text.h"

namespace match_report {

using simulation::Seat;
using simulation::Simulation;
using simulation::Tables;

namespace {

using Seats = std::vector<Seat>;

// The tables are shared, so a running match keeps the ones it began with when a later load
// replaces them here. serverMatch counts just while `match` is empty.
struct State {
    std::array<Value, simulation::tableNames.size()> source;
    std::shared_ptr<const Tables> tables;
    simulation::Pace pace;
    double seed = 0;
    std::unique_ptr<Simulation> match;
    std::array<Seats, 2> serverMatch;
};

State state;
// Outside of State, so reset() leaves them in place.
std::function<std::shared_ptr<const Tables>()> tableSource;
std::function<void(double)> cosmeticRandom;

const Tables& boundTables()
{
    if (!state.tables)
        loadAllData();
    return *state.tables;
}

std::unique_ptr<Simulation> newMatch(std::string inputText, std::optional<double> given)
{
    loadAllData();
    // A given seed is for this match alone. The stored one isn't used up: without a new
    // setRandomSeed the next match gets it again.
    const double seed = given.value_or(state.seed);
    if (cosmeticRandom)
        cosmeticRandom(seed);
    return std::make_unique<Simulation>(state.tables, std::move(inputText), seed, std::nullopt, state.pace);
}

Simulation& running()
{
    if (!state.match)
        throw std::logic_error("no match is being played");
    return *state.match;
}

Seats seatsOf(const simulation::Match& match, std::size_t team)
{
    Seats seats;
    for (const simulation::Player* player : match.teams.at(team).players)
        seats.push_back({player->oriSlot, simulation::remainingCooldown(match, *player)});
    return seats;
}

}

void setTableSource(std::function<std::shared_ptr<const Tables>()> source)
{
    tableSource = std::move(source);
}

void setCosmeticRandom(std::function<void(double)> reseed)
{
    cosmeticRandom = std::move(reseed);
}

void loadAllData()
{
    if (auto tables = tableSource ? tableSource() : nullptr) {
        state.tables = std::move(tables);
        return;
    }
    // Files that gave nothing are tried again at each call, those that were read are not. The
    // tables are bound anew when there were none or when another file turned up.
    bool more = !state.tables;
    for (std::size_t i = 0; i < state.source.size(); ++i) {
        if (!state.source[i].isNone())
            continue;
        state.source[i] = load_datafile(simulation::tableNames[i]);
        more = more || !state.source[i].isNone();
    }
    if (more)
        state.tables = std::make_shared<const Tables>(simulation::bindTables(state.source));
}

Value load_datafile(std::string_view name)
{
    const std::optional<std::string> text = files::readExact("../zReport/" + std::string(name));
    return text ? json::parse(*text).value.value_or(Value()) : Value();
}

void reset()
{
    state = {};
}

void setRandomSeed(double seed)
{
    state.seed = seed;
}

simulation::Pace& pace()
{
    return state.pace;
}

std::string genMatchReport(std::string inputText, std::optional<double> seed)
{
    // The old match goes when the new one has been built, so a failure to build leaves it current.
    // The new one stays current after its end, also when its error is thrown.
    state.match = newMatch(std::move(inputText), seed);
    while (state.match->step(false)) { }
    if (!state.match->error().empty())
        throw std::runtime_error(state.match->error());
    return simulation::writeReport(state.match->report());
}

Simulation& beginMatch(std::string inputText, std::optional<double> seed)
{
    state.match = newMatch(std::move(inputText), seed);
    return *state.match;
}

Simulation* currentMatch()
{
    return state.match.get();
}

bool checkMatchReport(std::string_view reportText, std::string inputText)
{
    const json::Parsed report = json::parse(reportText);
    if (!report.value)
        return false;
    try {
        loadAllData();
        // Replays with the seed of setRandomSeed, which must be the one that the match was played
        // with; a seed handed to genMatchReport isn't stored there.
        return simulation::replayAgrees(state.tables, *report.value, std::move(inputText), state.seed);
    } catch (const std::exception& error) {
        logging::write(std::string("verify match: ") + error.what());
        return false;
    }
}

double preCalcPlayer(const Value& player, bool noStore, bool attrsOnly)
{
    const Tables& tables = boundTables();
    const Value own = player["pos_1"];
    // Slot 8 gives position (8 - 1) % 5 + 1 = 3.
    const int position = own.isNone() ? (player["ori_slot"].integer() - 1) % 5 + 1 : own.integer();
    simulation::AttributeValues values;
    for (std::size_t key = 0; key < simulation::baseAttributeCount; ++key) {
        const std::string_view name = simulation::attributeNames[key];
        if (!player.has(name))
            throw std::runtime_error("battle power: the player has no " + std::string(name));
        values[key] = player[name].number();
    }
    double power = simulation::attributePower(values, tables.powerWeights.at(position));
    if (attrsOnly)
        return power;
    for (const Value& skill : player["passiveSkills"])
        power += simulation::passiveSkillPower(skill.at(2).number(), tables);
    if (!noStore)
        player.set("power", power);
    return power;
}

bool manuelReleaseActiveSkill(int type, int team, int slot, simulation::TurnRecord& record, bool noReroll)
{
    return simulation::manuelReleaseActiveSkill(
        running().state(), {.type = type, .team = team, .slot = slot, .noReroll = noReroll}, record);
}

void useJunshiSkill(int team, int skillId, double level)
{
    simulation::Match& match = running().state();
    simulation::useJunshiSkill(match, team, skillId, level);
    if (team != 0) // only the user's calls are reported
        return;
    // Notes how many casts by hand the turn has had, so that a replay puts the call in the same
    // place: 1 means after the first and before the second. The report must hold a turn already,
    // or back() has nothing to refer to.
    const auto& casts = match.report.turns.back().activeSkillTriggered[0];
    match.report.strategistCalls.push_back(
        {match.turn.inMatch, int(std::ranges::count(casts, true, &simulation::ActiveCast::manuel))});
}

void applyActiveSkillEffect(const simulation::CourtCast& cast, const simulation::CourtTargets& teams)
{
    simulation::applyActiveSkillEffect(cast, teams, boundTables());
}

void buff_fade(simulation::SkillTarget& player)
{
    simulation::buff_fade(player);
}

void createPVPMatchTeams(const simulation::MatchReport& report)
{
    // Without a match syncTeam falls back on these seats, which start as slots 1, 2, 3 and so on
    // with no cooldown.
    state.match.reset();
    for (std::size_t team = 0; team < 2; ++team) {
        state.serverMatch[team].clear();
        for (std::size_t slot = 1; slot <= report.reportPlayers[team].size(); ++slot)
            state.serverMatch[team].push_back({int(slot), 0});
    }
}

void syncTeam(
    simulation::CourtTeam& team, bool serverDecided, const simulation::TurnRecord& record, bool noPanelUpdate)
{
    const auto t = std::size_t(team.teamId());
    if (state.match) {
        simulation::seatPlayers(team, seatsOf(state.match->state(), t), serverDecided, !noPanelUpdate);
        return;
    }
    Seats& seats = state.serverMatch.at(t);
    if (seats.empty()) // there is no match
        return;
    // Swaps in the stored seats, so a record may be applied once per team: out 2 and in 7 exchange
    // the seats at 1 and 6, and the same pair again would exchange them back.
    if (serverDecided && record.subs)
        for (const simulation::Substitution& pair : (*record.subs)[t])
            std::swap(seats.at(std::size_t(pair.out) - 1), seats.at(std::size_t(pair.in) - 1));
    simulation::seatPlayers(team, seats, serverDecided, !noPanelUpdate);
}

}
