/*
 * Turns nine loosely typed sources into the plain rows of Tables. bindTables() hands sources to
 * readRows(), which checks each key and lets a reader for that row type convert the cells. A
 * reader either marks gaps with empty cells and `absent`, or returns nothing and so drops the row,
 * for which RowTable::at() later throws. The set plays are read before the formulas, which copy
 * their ball handlers.
 */
#include "match/simulation/tables.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <limits>

#include "match/simulation/engine_sort.h"

namespace simulation {

namespace {

// NaN as the fallback keeps a missing number apart from a real 0.
Cell cell(const Value& value)
{
    constexpr double none = std::numeric_limits<double>::quiet_NaN();
    const double number = value.number(none);
    return std::isnan(number) ? Cell() : Cell(number);
}

std::optional<int> wholeCell(const Value& value)
{
    constexpr double most = std::numeric_limits<int>::max();
    const double number = value.number(std::numeric_limits<double>::quiet_NaN());
    // NaN fails the first comparison, and the range is checked before the cast, which would be
    // undefined beyond int. 3.0 gives 3, while 2.5 gives nothing.
    const bool whole = std::abs(number) <= most && number == std::trunc(number);
    return whole ? std::optional(int(number)) : std::nullopt;
}

// Rows are keyed by an id's shortest decimal text: "300", never "300.0" or "0300".
std::optional<int> rowId(std::string_view key)
{
    int id = 0;
    const auto [end, error] = std::from_chars(key.data(), key.data() + key.size(), id);
    // from_chars() stops at the dot of "300.0", which the end check catches. It reads "0300" as
    // 300, and only the way back to text shows the difference.
    if (error != std::errc() || end != key.data() + key.size() || std::to_string(id) != key)
        return std::nullopt;
    return id;
}

// Rows that lack what every use of them needs are left out.
template <class Row, class Read> void readRows(const Value& source, RowTable<Row>& table, const Read& read)
{
    if (source.kind() != Value::Kind::record)
        return;
    for (const auto& [key, cells] : source.fields())
        if (const std::optional<int> id = rowId(key))
            if (std::optional<Row> row = read(*id, cells))
                table.add(*id, std::move(*row));
}

// Levels count from 1 and must be whole: with 3 levels, 0, 2.5 and 4 all fail. Callers check this
// before they cast to an index.
bool isIndex(double level, std::size_t size)
{
    return level >= 1 && level <= double(size) && level == std::trunc(level);
}

// A level that isn't a number becomes 0 and is not skipped, or the levels after it would move down
// by one.
std::vector<double> readLevels(const Value& column)
{
    std::vector<double> levels;
    if (column.kind() == Value::Kind::list)
        for (const Value& level : column)
            levels.push_back(level.kind() == Value::Kind::number ? level.number() : 0);
    return levels;
}

std::optional<FiveNumbers> readFive(const Value& list)
{
    if (list.kind() != Value::Kind::list || list.size() != 5)
        return std::nullopt;
    FiveNumbers five{};
    for (std::size_t i = 0; i < 5; ++i)
        five[i] = list.at(i + 1).number();
    return five;
}

int choice(const Value& value)
{
    return wholeCell(value).value_or(absent);
}

PassiveSkill readPassiveSkill(int, const Value& row)
{
    // A number outside 1 to 12 becomes 0, the event that never happens, so a rule holds nothing
    // beyond that range.
    const int event = choice(row["prefix"]);
    return PassiveSkill{.rule = {.aura = choice(row["aura"]),
                            .requirement = choice(row["requirement"]),
                            .target = Aim{choice(row["target"])},
                            .event = event >= 1 && event <= eventCount ? event : 0},
        .chance = readLevels(row["chance"]),
        .effects = LevelEffects(row)};
}

// A row with gaps is still kept: its missing cells stay empty and its choices become `absent`.
ActiveSkill readActiveSkill(int id, const Value& row)
{
    return {.id = id,
        .att = choice(row["ATT"]),
        .cooldown = cell(row["CD"]),
        .last = cell(row["last"]),
        .binding = choice(row["binding"]),
        .exclusiveAddition = cell(row["exclusive_addition"]),
        .exclusiveCooldown = cell(row["exclusive_cd"]),
        .skillTag = cell(row["SKILL_TAG"]),
        .noTagEffect = cell(row["no_tag_effect"]),
        .target = Aim{choice(row["target"])},
        .isShoot = choice(row["is_shoot"]),
        .shootType = choice(row["skill_shoot_type"]),
        .posRestrict = wholeCell(row["pos_restrict"]),
        .effects = LevelEffects(row)};
}

// All or nothing: a single missing weight drops the row.
std::optional<PowerWeights> readPowerWeights(int, const Value& row)
{
    PowerWeights weights{};
    for (std::size_t key = 0; key < baseAttributeCount; ++key) {
        const Cell weight = cell(row[attributeNames[key]]);
        if (!weight)
            return std::nullopt;
        weights[key] = *weight;
    }
    return weights;
}

struct PositionEffect {
    double effect;
    int position;
};

// With effects 0.1, 0.3, 0.2, 0.5 and 0.4 for C to PG, `ascending` runs from 0.1 to 0.5 and
// `ranking` is 4, 5, 2, 3, 1.
std::optional<Tactic> readTactic(int, const Value& row)
{
    constexpr std::array<std::string_view, 5> columns{
        "C_effect", "PF_effect", "SF_effect", "SG_effect", "PG_effect"};
    Tactic tactic;
    std::array<PositionEffect, 5> effects{};
    for (std::size_t i = 0; i < 5; ++i) {
        const Cell effect = cell(row[columns[i]]);
        if (!effect)
            return std::nullopt;
        effects[i] = {*effect, int(i) + 1};
        tactic.ascending[i] = *effect;
    }
    std::ranges::sort(tactic.ascending);
    // Equal effects look alike in `ascending` but not in `ranking`, where the order that
    // engineSort() leaves them in decides which position comes first.
    engineSort(
        std::span<PositionEffect>(effects), [](const auto& a, const auto& b) { return a.effect > b.effect; });
    for (std::size_t i = 0; i < 5; ++i)
        tactic.ranking[i] = effects[i].position;
    tactic.restrained
        = {wholeCell(row["suppress_id1"]).value_or(0), wholeCell(row["suppress_id2"]).value_or(0)};
    return tactic;
}

StrategistSkill readStrategistSkill(int, const Value& row)
{
    return {.effects = LevelEffects(row), .last = cell(row["last"]), .cooldown = cell(row["cooldown"])};
}

// Slot 1 goes with the digit 5 of the sequence, slot 5 with the digit 1.
RowTable<BallHandlers> readHandlers(const Value& source)
{
    RowTable<BallHandlers> table("tac_runoff.txt");
    readRows(source, table, [](int, const Value& row) -> std::optional<BallHandlers> {
        if (!row.has("Play_Sequence"))
            return std::nullopt;
        const std::string sequence = row["Play_Sequence"].text();
        BallHandlers handlers{};
        // "53" marks slots 1 and 3: slot 1 looks for the digit 6 - 1 = 5, slot 3 for 6 - 3 = 3.
        for (std::size_t slot = 1; slot <= 5; ++slot)
            handlers[slot - 1] = sequence.find(char('0' + 6 - slot)) != std::string::npos;
        return handlers;
    });
    return table;
}

using PlayLists = std::array<std::vector<SetPlay>, 5>;

PlayLists readPlays(const Value& lists, const RowTable<BallHandlers>& handlers)
{
    PlayLists plays;
    if (lists.kind() != Value::Kind::list)
        return plays;
    for (std::size_t i = 0; i < 5; ++i)
        for (const Value& play : lists.at(i + 1)) {
            const int id = play.integer();
            const auto* row = handlers.find(id);
            // A play without a row keeps its id and its place in the list. Handlers are copied, so
            // the table they come from may go afterwards.
            plays[i].push_back({id, row ? std::optional(*row) : std::nullopt});
        }
    return plays;
}

// Decided for each position by itself: a tactic with plays of its own for C alone takes the other
// four lists from the totals.
PlayLists playsOr(PlayLists own, const PlayLists& total)
{
    for (std::size_t i = 0; i < 5; ++i)
        if (own[i].empty())
            own[i] = total[i];
    return own;
}

FiveNumbers shares(FiveNumbers rates)
{
    double sum = 0;
    for (const double rate : rates)
        sum += rate;
    // Rates of 30, 25, 20, 15 and 10 add up to 100 and become 0.3, 0.25, 0.2, 0.15 and 0.1. Sums
    // within 0.001 of 1 leave the rates untouched.
    if (std::abs(sum - 1) > 0.001)
        for (double& rate : rates)
            rate /= sum;
    return rates;
}

void readFormulas(const Value& source, const Value& playTable, Tables& tables)
{
    const RowTable<BallHandlers> handlers = readHandlers(playTable);
    const Value total = source["total_runoff_statis"];
    const PlayLists totalInside = readPlays(total["in"], handlers);
    const PlayLists totalOutside = readPlays(total["out"], handlers);
    // The source mixes formula rows with named entries such as COE_REBOUND. rowId() turns those
    // names down, so only numbered entries are read as rows.
    readRows(source, tables.formulas, [&](int, const Value& row) -> std::optional<Formula> {
        const Value line = row["linerate"];
        const std::optional<FiveNumbers> inside = readFive(row["insiderate"]);
        const std::optional<FiveNumbers> outside = readFive(row["outsiderate"]);
        if (line.size() < 2 || !inside || !outside)
            return std::nullopt;
        Formula formula;
        // The first rate is the outside one: 40 and 60 give 40 / 100 = 0.4.
        formula.outsideShare = line.at(1).number() / (line.at(1).number() + line.at(2).number());
        formula.insideRate = shares(*inside);
        formula.outsideRate = shares(*outside);
        const Value plays = row["runoff_statis"];
        formula.insidePlays = playsOr(readPlays(plays["in"], handlers), totalInside);
        formula.outsidePlays = playsOr(readPlays(plays["out"], handlers), totalOutside);
        return formula;
    });
    tables.attackFormWeights = readFive(source["COE_ATTACH_FORM"]["value"]);
    tables.reboundWeights = readFive(source["COE_REBOUND"]["value"]);
}

}

LevelEffects::LevelEffects(const Value& row)
{
    // With attributes in the outer loop, each level's effects come out in attribute order. The
    // list grows to the longest column, and zeros are left out: a column of 0 and 0.1 adds an
    // effect to level 2 only.
    for (std::size_t key = 0; key < attributeCount; ++key) {
        const std::vector<double> amounts = readLevels(row[attributeNames[key]]);
        if (amounts.size() > levels.size())
            levels.resize(amounts.size());
        for (std::size_t level = 0; level < amounts.size(); ++level)
            if (amounts[level] != 0)
                levels[level].emplace_back(static_cast<Attribute>(key), amounts[level]);
    }
}

std::span<const SkillEffect> LevelEffects::at(double level) const
{
    return isIndex(level, levels.size()) ? std::span(levels[std::size_t(level) - 1])
                                         : std::span<const SkillEffect>();
}

double PassiveSkill::chanceAt(double level) const
{
    return isIndex(level, chance.size()) ? chance[std::size_t(level) - 1] : 0;
}

Tables bindTables(const std::array<Value, tableNames.size()>& source)
{
    // Bound by place, not by name: two names exchanged here would still compile, but each would
    // read the other's table.
    const auto& [plays, passives, actives, tactics, strategists, settings, tags, formulas, weights] = source;
    Tables tables;
    readRows(passives, tables.passiveSkills, readPassiveSkill);
    readRows(actives, tables.activeSkills, readActiveSkill);
    readRows(strategists, tables.strategistSkills, readStrategistSkill);
    readRows(tactics, tables.tactics, readTactic);
    readRows(tags, tables.playerTags, [](int, const Value& row) {
        return PlayerTags{cell(row["skill_tag1"]), cell(row["skill_tag2"]), cell(row["skill_tag3"]),
            cell(row["skill_tag4"])};
    });
    readRows(weights, tables.powerWeights, readPowerWeights);
    readFormulas(formulas, plays, tables);
    tables.fullEnergy = cell(settings["INIT_PLAYER_HP"]["value"]);
    tables.restraint = cell(settings["tacitic_restraint"]["value"]);
    tables.passiveSkillPower = cell(settings["passive_skill_combat_power"]["value"]);
    return tables;
}

}
