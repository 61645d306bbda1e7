// The nine data tables that decide matches, read once into plain rows. A match only meets rows and
// numbers; what a table lacks is an error at the moment when a match needs it.
#pragma once

#include <array>
#include <optional>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>
#include <unordered_map>
#include <utility>
#include <vector>

#include "core/value.h"
#include "match/simulation/attributes.h"

namespace simulation {

// Names the table's file and what it lacks.
class TableError : public std::runtime_error {
public:
    TableError(std::string_view file, std::string_view what)
        : std::runtime_error(std::string(file) + ": " + std::string(what))
    {
    }
};

inline constexpr std::array<std::string_view, 9> tableNames{"tac_runoff.txt", "passiveskill.txt", "skill.txt",
    "tactics.txt", "military.txt", "initail.txt", "skill_tag_player_data.txt", "formula_data_battle.txt",
    "battlepower_Sheet1.txt"};

using Cell = std::optional<double>;
inline constexpr int absent = -1;          // in a column of choices: fits none of them
inline constexpr int eventCount = 12;      // what can trigger a talent, see Event
using FiveNumbers = std::array<double, 5>; // by slot or position: C, PF, SF, SG, PG

// An amount is absolute from 1 on, and a share of the player's base value below. Only one of the two
// parts is not 0.
struct SkillEffect {
    SkillEffect(Attribute attribute, double amount)
        : key(attribute)
        , absolute(amount >= 1 || amount <= -1 ? amount : 0)
        , share(amount - absolute)
    {
    }
    bool isHarm() const { return absolute + share < 0; }

    Attribute key;
    double absolute;
    double share;
};

// A row's effect columns: for every level what it changes, in the order of the attributes.
class LevelEffects {
public:
    LevelEffects() = default;
    explicit LevelEffects(const Value& row);

    std::span<const SkillEffect> at(double level) const; // lasts as long as the tables

private:
    std::vector<std::vector<SkillEffect>> levels;
};

// Whom a skill helps or harms. With any other number it helps its holder and harms all opponents.
enum class Aim : int {
    teamMate = 1, // the one who takes part in the turn
    wholeTeam = 2,
    opposite = 3, // only the opponent in the holder's slot
};

struct PassiveSkill {
    struct Rule {
        int aura = absent;        // 1 standing, 2 triggered
        int requirement = absent; // 0 always, 1 on court, 2 on the bench, 3 to 6 in quarters 1 to 4
        Aim target{absent};
        int event = 0; // that triggers it, counted from 1; 0 never happens
    };

    Rule rule;
    std::vector<double> chance; // by level
    LevelEffects effects;

    double chanceAt(double level) const;
};

struct ActiveSkill {
    int id = 0;
    int att = absent; // 1 attack, 2 defence
    Cell cooldown;
    Cell last;
    int binding = absent; // the player whose own skill it is
    Cell exclusiveAddition;
    Cell exclusiveCooldown;
    Cell skillTag;
    Cell noTagEffect;
    Aim target{absent};
    int isShoot = absent;
    int shootType = absent;
    std::optional<int> posRestrict; // what a skill's own shot is worth
    LevelEffects effects;
};

struct Tactic {
    FiveNumbers ascending{};         // its effects on the five positions
    std::array<int, 5> ranking{};    // positions by falling effect
    std::array<int, 2> restrained{}; // tactics, 0 for none

    bool restrains(int other) const
    {
        return other > 0 && (restrained[0] == other || restrained[1] == other);
    }
};

struct StrategistSkill {
    LevelEffects effects;
    Cell last;
    Cell cooldown;
};

using BallHandlers = std::array<bool, 5>; // by slot

struct SetPlay {
    int id = 0;
    std::optional<BallHandlers> handlers; // none when the play has no row of its own
};

// How a team attacks under one offence tactic.
struct Formula {
    double outsideShare = 0;
    FiveNumbers insideRate{};
    FiveNumbers outsideRate{};
    std::array<std::vector<SetPlay>, 5> insidePlays; // by attacking position
    std::array<std::vector<SetPlay>, 5> outsidePlays;
};

using PlayerTags = std::array<Cell, 4>;
using PowerWeights = std::array<double, baseAttributeCount>;

template <class Row> class RowTable {
public:
    explicit RowTable(std::string_view fileName)
        : file(fileName)
    {
    }

    const Row* find(int id) const
    {
        const auto row = rows.find(id);
        return row == rows.end() ? nullptr : &row->second;
    }
    const Row& at(int id) const
    {
        if (const Row* row = find(id))
            return *row;
        throw TableError(file, "row " + std::to_string(id) + " is missing or incomplete");
    }
    void add(int id, Row row) { rows.emplace(id, std::move(row)); }

private:
    std::string_view file;
    std::unordered_map<int, Row> rows;
};

// A cell, setting or row that may be missing and is needed now.
template <class Content>
const Content& needed(const std::optional<Content>& content, std::string_view file, std::string_view what)
{
    if (!content)
        throw TableError(file, "no " + std::string(what));
    return *content;
}

struct Tables {
    RowTable<PassiveSkill> passiveSkills{"passiveskill.txt"};
    RowTable<ActiveSkill> activeSkills{"skill.txt"};
    RowTable<Tactic> tactics{"tactics.txt"};
    RowTable<StrategistSkill> strategistSkills{"military.txt"};
    RowTable<PlayerTags> playerTags{"skill_tag_player_data.txt"};
    RowTable<Formula> formulas{"formula_data_battle.txt"};
    RowTable<PowerWeights> powerWeights{"battlepower_Sheet1.txt"};
    std::optional<FiveNumbers> attackFormWeights;
    std::optional<FiveNumbers> reboundWeights;
    Cell fullEnergy;
    Cell restraint;
    Cell passiveSkillPower;
};

// In the order of tableNames. A table that could not be loaded is nothing.
Tables bindTables(const std::array<Value, tableNames.size()>& source);

}
