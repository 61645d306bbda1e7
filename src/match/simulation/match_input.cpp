/*
 * Turns the JSON text of a match input into two teams, with the table rows, weights and skill
 * effects of their players already looked up. The text is read once, from front to back: the
 * teams, each team's fields, its players, then their equipment and skills. Because fields may come
 * in any order, a player's plain values are gathered over their defaults and put to use after his
 * record has ended. The reader keeps its place as it goes, so that errors can name team, player
 * and field.
 */
#include "match/simulation/match_input.h"

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <limits>
#include <string>
#include <utility>
#include <vector>

#include "match/simulation/json_scanner.h"
#include "match/simulation/player_values.h"

namespace simulation {

namespace {

constexpr std::size_t fewestPlayers = 5;
constexpr std::size_t usualSkills = 3;
// NaN equals nothing, not even itself, so it can't be mistaken for a number that was given, and
// whole() refuses it without a test of its own.
constexpr double missing = std::numeric_limits<double>::quiet_NaN();

// The fields of a player. The attributes come first, in their own order.
enum Field : std::uint8_t {
    playerId = attributeCount,
    position,
    energy,
    maxEnergy,
    starBuff,
    shift2,
    shift3,
    equipPlus,
    passiveSkills,
    activeSkill,
    onlyShown, // this one and those behind it
    unknown = onlyShown + 6,
};
// Found by position, so the names have to stand in the order of the attributes and then of Field.
constexpr std::array<std::string_view, unknown> fieldNames{"dribble", "pass", "disturb", "steal", "point2",
    "point3", "dunk", "block", "rebound", "atk", "def", "hit_rate", "hit_rate3", "hit_dunk", "player_id",
    "pos_1", "energy", "max_energy", "star_buff", "shift_2", "shift_3", "equip_plus", "passiveSkills",
    "activeSkill", "rank_id", "star", "level", "train_lv", "pos_property", "max_speed"};

// Players list their fields in the same order, so each is first looked for where it came the last time.
class FieldFinder {
public:
    std::size_t find(std::string_view name)
    {
        // The guess is the field that followed the previous one last time. Once `pass` has come
        // after `dribble`, following[0] is 1, and the next player's `pass` takes one comparison.
        // Other names are stored as `unknown`, which has to be ruled out before the names are
        // indexed with it.
        std::uint8_t& next = following[previous];
        if (next == unknown || fieldNames[next] != name)
            next = std::uint8_t(std::ranges::find(fieldNames, name) - fieldNames.begin());
        return previous = next;
    }

private:
    std::array<std::uint8_t, unknown + 1> following{};
    std::size_t previous = unknown;
};

// Reads field after field, in whatever order they come. Null reads as absent.
class InputReader {
public:
    InputReader(const std::string& text, const Tables& boundTables)
        : json(text)
        , tables(boundTables)
    {
    }

    MatchInput read();

private:
    [[noreturn]] void fail(std::string_view what) const;
    int whole(double number) const;
    template <class Read> void record(const Read& read);
    template <std::size_t Count> std::array<double, Count> numbers();

    void readTeam();
    void readTactics(const Value& halves);
    void readPlayers();
    void readPlayer(Player& player);
    void readEquipment(AttributeValues& bonuses);
    void readPassiveSkills(std::vector<LearntSkill>& skills);
    LearntSkill readPassiveSkill();
    ActiveSkillState readActiveSkill();

    JsonScanner json;
    const Tables& tables;
    MatchInput input;
    FieldFinder playerFields;
    FieldFinder equipmentFields;

    // Where the reader is, counted from 1.
    std::size_t teamIndex = 0;
    std::size_t playerIndex = 0;
    std::string_view field;

    Team& team() { return input.teams[teamIndex - 1]; }
};

void InputReader::fail(std::string_view what) const
{
    std::string place;
    if (teamIndex > 0)
        place = "team " + std::to_string(teamIndex) + ": ";
    if (playerIndex > 0)
        place += "player " + std::to_string(playerIndex) + ": ";
    if (!field.empty())
        place += std::string(field) + ": ";
    throw InputError(place + std::string(what));
}

int InputReader::whole(double number) const
{
    // NaN differs from its own trunc, so an absent number fails here; an infinite one fails by its
    // range.
    if (number != std::trunc(number) || std::abs(number) > std::numeric_limits<int>::max())
        fail("expected a whole number");
    return int(number);
}

// Calls `read` for every field that isn't null.
template <class Read> void InputReader::record(const Read& read)
{
    json.record([&](std::string_view name) {
        field = name;
        if (!json.null())
            read(name);
    });
    field = {};
}

// The first numbers of a list; those that it lacks are missing.
template <std::size_t Count> std::array<double, Count> InputReader::numbers()
{
    std::array<double, Count> first;
    first.fill(missing);
    std::size_t place = 0;
    json.list([&] {
        // What lies beyond Count still has to be read, or the scanner would stand in the wrong
        // place. For a Count of 2, [7] gives 7 and NaN, and [7, 2, 9] gives 7 and 2.
        if (place >= Count)
            json.value();
        else if (!json.null())
            first[place] = json.number();
        ++place;
    });
    return first;
}

MatchInput InputReader::read()
{
    try {
        json.list([&] {
            if (++teamIndex > input.teams.size())
                fail("expected only two");
            readTeam();
        });
        json.end();
    } catch (const JsonScanner::Error& error) {
        fail(error.what());
    }
    if (teamIndex != input.teams.size())
        fail("expected a list of two teams");
    // `input` is a member and needs the explicit move. The lists of players point into the
    // rosters, whose buffers a moved vector hands over; a copied roster would leave them pointing
    // into this reader.
    return std::move(input);
}

void InputReader::readTeam()
{
    const std::size_t t = teamIndex - 1;
    record([&](std::string_view name) {
        if (name == "team_id")
            input.teamIds[t] = json.value();
        else if (name == "name")
            input.teamNames[t] = json.value();
        else if (name == "junshiSkill")
            input.junshiSkills[t] = json.value();
        else if (name == "tactics")
            readTactics(input.tactics[t] = json.value());
        else if (name == "position_bufs")
            team().positionBufs = numbers<5>();
        else if (name == "players")
            readPlayers();
        else
            json.value();
    });
    for (double& bonus : team().positionBufs)
        bonus = std::isnan(bonus) ? 0 : bonus;
    if (input.teamIds[t].isNone() || input.teamNames[t].isNone() || input.tactics[t].isNone()
        || team().players.empty())
        fail("expected team_id, name, tactics and players");
}

void InputReader::readTactics(const Value& halves)
{
    for (std::size_t half = 0; half < 2; ++half) {
        const Value choice = halves.at(half + 1);
        const auto number = [&](std::size_t place) { return choice.at(place).number(missing); };
        // Places count from 1. whole() already refuses an absent first or third number, which
        // leaves the second one to the check below.
        team().tactics[half] = {whole(number(1)), number(2), whole(number(3))};
        if (std::isnan(team().tactics[half].offenceLevel))
            fail("expected two lists of four numbers");
    }
}

void InputReader::readPlayers()
{
    std::vector<Player>& roster = team().roster;
    roster.clear(); // should the field come twice
    roster.reserve(mostPlayers);
    json.list([&] {
        if (++playerIndex > mostPlayers)
            fail("expected at most ten players");
        readPlayer(roster.emplace_back());
    });
    playerIndex = 0;
    if (roster.size() < fewestPlayers)
        fail("expected at least five players");
    team().players.clear();
    for (Player& player : roster) {
        team().players.push_back(&player);
        // Every player matches himself, so at least his own bit is set. When places 2 and 7 have
        // the same player_id and skill id, both players get both bits.
        for (const Player& other : roster)
            if (other.playerId == player.playerId && other.activeSkill.id == player.activeSkill.id)
                player.activeSkill.holders |= 1u << other.number();
    }
}

void InputReader::readPlayer(Player& player)
{
    const double fullEnergy = needed(tables.fullEnergy, "initail.txt", "INIT_PLAYER_HP");
    std::array<double, unknown> plain{};
    plain[playerId] = plain[position] = missing;
    plain[maxEnergy] = fullEnergy;
    plain[starBuff] = 100;
    plain[shift2] = plain[shift3] = 1;
    record([&](std::string_view name) {
        const std::size_t which = playerFields.find(name);
        if (which < equipPlus)
            plain[which] = json.number();
        else if (which == equipPlus)
            readEquipment(player.equipPlus);
        else if (which == passiveSkills)
            readPassiveSkills(player.passiveSkills);
        else if (which == activeSkill)
            player.activeSkill = readActiveSkill();
        else
            json.value();
        // An attribute given as 0 counts as 1, while an absent one stays 0. For `unknown` the
        // first test keeps `plain` from being read past its end.
        if (which < baseAttributeCount && plain[which] == 0)
            plain[which] = 1;
    });

    if (std::isnan(plain[playerId]) && playerIndex > fewestPlayers)
        plain[playerId] = 0; // an empty place on the bench
    player.playerId = whole(plain[playerId]);
    player.teamIndex = int(teamIndex);
    player.oriSlot = int(playerIndex);
    // Slot 7 gives (7 - 1) % 5 + 1 = 2, the same position as slot 2.
    const int usualPosition = (player.oriSlot - 1) % 5 + 1;
    player.powerWeights
        = &tables.powerWeights.at(std::isnan(plain[position]) ? usualPosition : whole(plain[position]));
    // Percent of the table's full energy from here on, as energyFactor expects: 150 of 200 becomes
    // 75.
    player.energy = plain[energy] * 100 / fullEnergy;
    player.maxEnergy = plain[maxEnergy] * 100 / fullEnergy;
    player.shift2 = plain[shift2];
    player.shift3 = plain[shift3];
    // Waits until the record has ended because star_buff may come behind the attributes. With 110,
    // an attribute of 80 becomes 88 and an equipment bonus of 10 becomes 11.
    for (std::size_t key = 0; key < attributeCount; ++key) {
        player.baseProperty[key] = plain[key] * plain[starBuff] / 100;
        player.equipPlus[key] = player.equipPlus[key] * plain[starBuff] / 100;
    }
    player.resetValues();
}

void InputReader::readEquipment(AttributeValues& bonuses)
{
    // Uses the scanner directly, so that `field` stays at the player's field for errors; therefore
    // it has to deal with nulls itself.
    json.record([&](std::string_view name) {
        const std::size_t which = equipmentFields.find(name);
        if (json.null())
            return;
        if (which < attributeCount)
            bonuses[which] = json.number();
        else
            json.value();
    });
}

void InputReader::readPassiveSkills(std::vector<LearntSkill>& skills)
{
    skills.clear();
    skills.reserve(usualSkills);
    json.list([&] { skills.push_back(readPassiveSkill()); });
}

LearntSkill InputReader::readPassiveSkill()
{
    // An absent id fails in whole(), an absent level counts as 0. Power, chance and effects are
    // settled for the level here, so recalcPowers and triggerPassiveSkills just read them.
    const auto [id, level] = numbers<2>();
    LearntSkill skill;
    skill.id = whole(id);
    skill.level = std::isnan(level) ? 0 : level;
    skill.power = passiveSkillPower(skill.level, tables);
    const PassiveSkill& row = tables.passiveSkills.at(skill.id);
    skill.rule = row.rule;
    skill.chance = row.chanceAt(skill.level);
    skill.effects = row.effects.at(skill.level);
    return skill;
}

ActiveSkillState InputReader::readActiveSkill()
{
    const auto [id, level] = numbers<2>();
    ActiveSkillState skill;
    if (!std::isnan(level))
        skill.level = level;
    // Returning early leaves id and row at their defaults, so whoever uses the row has to test it
    // first, as shootWithSkill does.
    const ActiveSkill* const row = std::isnan(id) ? nullptr : tables.activeSkills.find(whole(id));
    if (!row) // a newer server may know more skills; their players play without them here
        return skill;
    skill.id = whole(id);
    skill.row = row;
    skill.effects = row->effects.at(skill.level.value_or(0));
    return skill;
}

}

// The players keep pointers to weights and skill rows from `tables`, which therefore has to
// outlive the result.
MatchInput readMatchInput(const std::string& text, const Tables& tables)
{
    return InputReader(text, tables).read();
}

}
