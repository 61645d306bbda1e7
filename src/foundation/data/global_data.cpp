// Loading the design tables, and what is derived from them.
#include "foundation/data/global_data.h"

#include <algorithm>
#include <set>
#include <utility>

#include "core/bridge.h"
#include "core/codecs.h"
#include "core/datafile.h"
#include "core/files.h"
#include "core/json.h"
#include "core/log.h"
#include "core/text.h"
#include "foundation/data/damage.h"
#include "match/simulation/tables.h"

namespace global_data {

// The names in global_data.h are references to members of this one object. Loading therefore
// assigns to it, which keeps them valid and makes them show the new tables.
State state;

namespace {

// Tables may come from an update over the network; the largest real one is far below this.
constexpr std::size_t largestTable = 64u << 20;
constexpr int deepestTable = 32;

// The order counts: the first file becomes all_formation_data[1], the last one [6].
constexpr std::array<std::string_view, 6> formationFiles{"off_storminside.txt", "off_outsideshot.txt",
    "off_pickandroll.txt", "off_princeton.txt", "off_runandgun.txt", "off_triangle.txt"};

// Nothing reads these, and some packages do without them.
constexpr std::array<std::string_view, 16> unread{"player_relation.txt", "battle_formula.txt", "language.txt",
    "team_jingying_scheduleteam.txt", "sta_lv.txt", "percent.txt", "shop_honor.txt", "shop_star.txt",
    "shop.txt", "advertisement.txt", "shop_diamond.txt", "shop_back.txt", "spring_recharge.txt",
    "count_down.txt", "shop_guild.txt", "lotto_shop.txt"};

// Kept outside State because it is set while the tables are still being read, before there is a
// state to assign.
bool hasDamage = false;

bool isDebugVersion()
{
    return bridge::call("cTools", "isDebugVersion").result.truth();
}

void logTime(const std::string& label)
{
    bridge::call("cTools", "showTimeConsume", Value::list({label}));
}

// Thrown before load() touches the state, so tables from an earlier loading survive.
[[noreturn]] void failMissing(std::string_view file)
{
    throw MissingTable("数据文件缺失或损坏：" + std::string(file));
}

// In files an empty table may be written as an empty list.
bool isTable(const Value& value)
{
    return value.kind() == Value::Kind::record || (value.kind() == Value::Kind::list && value.empty());
}

// The tables without which the rest of the game would only fail later and in stranger ways.
void requireTables(const State& tables)
{
    for (const std::size_t id : {DATA::playerlist_pve, DATA::player_data, DATA::censor, DATA::avatar,
             DATA::active_skill, DATA::general_player_map})
        if (!isTable(tables.all_data[id]))
            failMissing(tableFiles[id - 1].file);
    // prepareForbiddenWords empties and refills this list in place, so anything but a list is
    // refused here.
    if (tables.all_data[DATA::censor]["FORBIDDEN"]["TEXT"].kind() != Value::Kind::list)
        failMissing(tableFiles[DATA::censor - 1].file);
}

// Adds the campaign's players to the ordinary ones; where both have an id, the ordinary row wins.
// The table is shared between all_data and fields, so both see the additions.
void mergeCampaignPlayers(State& tables)
{
    const Value players = tables.all_data[DATA::player_data];
    for (const auto& [id, row] : tables.all_data[DATA::playerlist_pve].fields())
        if (!players.has(id))
            players.set(id, row);
    // Only the entry in fields is emptied; all_data still has the campaign's own table.
    tables.fields[DATA::playerlist_pve] = {};
}

// Single letters would forbid nearly every name. The length counts after hyphens were escaped.
void prepareForbiddenWords(const Value& words)
{
    // "x" is dropped, while "-" becomes "%-" and stays. Size is in bytes, so a single Chinese
    // character stays too.
    const Value kept = Value::list();
    for (const Value& word : words)
        if (const std::string escaped = text::replace(word.text(), "-", "%-"); escaped.size() > 1)
            kept.push(escaped);
    // The list is changed in place because the tables hold this very one; a new list assigned here
    // would not reach them.
    words.clear();
    for (const Value& word : kept)
        words.push(word);
}

// Hands the simulation its tables in the order of its own tableNames, found by file name. Each of
// those names must also be in tableFiles, since the place found is used as an index without a
// check.
std::shared_ptr<const simulation::Tables> bindMatchTables(const State& tables)
{
    std::array<Value, simulation::tableNames.size()> source;
    std::ranges::transform(simulation::tableNames, source.begin(), [&](std::string_view wanted) {
        const auto place = std::ranges::find(tableFiles, wanted, &TableFile::file);
        return tables.all_data[std::size_t(place - tableFiles.begin()) + 1];
    });
    return std::make_shared<const simulation::Tables>(simulation::bindTables(source));
}

// Without a skeleton of his own a player cannot show his skill on the court.
void restrictSkills(const Value& skills)
{
    const bool debug = isDebugVersion();
    for (const auto& [id, skill] : skills.fields()) {
        // Only a skill with all three columns at 0 needs the file. Its name comes from the last
        // three digits of the binding: 12045 looks for player045.bin.
        const bool needsSkeleton = skill["pos_restrict"].number() == 0 && skill["ball_owner"].number() == 0
            && skill["is_shoot"].number() == 0;
        if (needsSkeleton
            && !files::exists(text::format("player%03d.bin", {skill["binding"].integer() % 1000}))) {
            skill.set("pos_restrict", -1);
            logging::write("active skill: " + std::string(id));
        }
        if (debug && skill["ATT"].number() == 1 && skill["ball_owner"].number() == 0)
            logging::write(
                text::format("caution: 进攻技能 %s，不需要持球，请确认正确性质", {skill["ID"].text()}));
    }
}

// Turns the table round, from general to player into player to general. If two generals name the
// same player, the one that comes later in the table counts.
Value generalsByPlayer(const Value& generals)
{
    const Value byPlayer = Value::record();
    for (const auto& [id, general] : generals.fields())
        byPlayer.set(general["player_id"].text(), Value(id).number());
    return byPlayer;
}

// The map's objects are named by a point (4 digits) or by the two points that a road joins (8).
std::set<std::string, std::less<>> pointsOfMap(std::string_view map)
{
    // The blanks in both patterns matter: they keep out tags such as <objectgroup and attributes
    // that merely end in name. Only leading digits count, so both "1001" and "1001b" give the
    // point 1001.
    constexpr std::string_view element = "<object ", attribute = " name=\"";
    std::set<std::string, std::less<>> points;
    for (std::size_t at = map.find(element); at != std::string_view::npos; at = map.find(element, at + 1)) {
        // For a tag that is never closed the length becomes huge, and substr cuts it off at the
        // end of the map.
        const std::string_view tag = map.substr(at, map.find('>', at) - at);
        const std::size_t name = tag.find(attribute);
        if (name == std::string_view::npos)
            continue;
        const std::string_view text = tag.substr(name + attribute.size());
        const std::size_t digits = std::min(text.find_first_not_of("0123456789"), text.size());
        if (digits == 4 || digits == 8)
            points.emplace(text.substr(0, digits));
    }
    return points;
}

void checkRoad(
    std::string_view city, std::string_view neighbour, const std::set<std::string, std::less<>>& points)
{
    // The smaller number goes first, so a road has one name from either end: 1002 and 1001 give
    // "10011002".
    const double from = Value(city).number(), to = Value(neighbour).number();
    const std::string road = text::number(std::min(from, to)) + text::number(std::max(from, to));
    const bool known = points.contains(road);
    logging::write("pointId name " + road);
    logging::write(sanguo_prestige_name[road]["stage_name"].text());
    logging::write("sanguo city map :" + road + (known ? " true" : " false"));
    if (!known)
        logging::write("三国 tile map 没有以下城池／关卡:" + road);
}

// For the designers: tells of roads that the campaign has and its map lacks.
void checkCampaignMap()
{
    // A missing map counts as an empty one, and then every road is reported.
    const std::optional<std::string> map = files::read("sanguoMap.tmx");
    logging::write(std::to_string(map.value_or("").size()));
    const auto points = pointsOfMap(map.value_or(""));
    for (const auto& [city, row] : pve_sanguo_stage.fields())
        for (const std::string& neighbour : text::split(row["stronghold"].text(), ","))
            if (!neighbour.empty())
                checkRoad(city, neighbour, points);
}

Value loadTable(std::string_view name)
{
    const std::string file(name);
    Value table = load_datafile(file);
    if (!table.isNone())
        return table;
    const bool isRead = std::ranges::find(unread, name) == unread.end();
    // A table that nothing reads counts as damaged only if its file is there but can't be loaded;
    // any other counts when it is missing as well.
    hasDamage = hasDamage || isRead || files::exists(file);
    return {};
}

State loadAll()
{
    State tables;
    hasDamage = false;
    for (std::size_t i = 0; i < tableFiles.size(); ++i)
        tables.all_data[i + 1] = loadTable(tableFiles[i].file);
    for (std::size_t i = 0; i < formationFiles.size(); ++i)
        tables.all_formation_data[i + 1] = loadTable(formationFiles[i]);
    requireTables(tables);
    return tables;
}

void derive(State& tables)
{
    // This copies references to the same tables, not their rows, so later changes to rows in
    // all_data show in fields too.
    tables.fields = tables.all_data;
    // A real copy, taken before the campaign's players are merged in.
    tables.player_only_data = tables.all_data[DATA::player_data].copy();
    mergeCampaignPlayers(tables);
    prepareForbiddenWords(tables.all_data[DATA::censor]["FORBIDDEN"]["TEXT"]);
    // The server plays every match again and knows nothing of this device's skeletons.
    tables.matchTables = bindMatchTables(tables);
    restrictSkills(tables.all_data[DATA::active_skill]);
    tables.player_general_mapping_data = generalsByPlayer(tables.all_data[DATA::general_player_map]);
    tables.loaded = true;
}

}

// Reads the file, unwraps it, inflates it and parses the JSON. Each step runs only if the one
// before gave something, so a failure anywhere ends in the same log line and an empty result. The
// limits on size and depth keep a bad file from using up memory or stack.
Value load_datafile(const std::string& fileName)
{
    logTime(fileName);
    const std::optional<std::string> stored = files::read(fileName);
    const auto stream = stored ? datafile::stream(*stored) : std::nullopt;
    logTime("decoded " + fileName);
    const auto text = stream ? codecs::inflate(*stream, largestTable) : std::nullopt;
    logTime("inflated " + fileName);
    std::optional<Value> table
        = text ? json::parse(*text, {.bytes = largestTable, .depth = deepestTable}).value : std::nullopt;
    logTime("parsed " + fileName);
    if (!table) {
        logging::write("table " + fileName + " is missing or damaged");
        return {};
    }
    if (isDebugVersion())
        logging::write(text::format("load data: %s %d", {fileName, text->size()}));
    return *std::move(table);
}

void load()
{
    State tables = loadAll();
    derive(tables);
    // Everything is built aside and put in place at once, so an exception before this line changes
    // no table. The map check comes after it because it reads the tables by their global names.
    state = std::move(tables);
    if (isDebugVersion())
        checkCampaignMap();
}

bool loaded()
{
    return state.loaded;
}

bool takeDamage()
{
    return std::exchange(hasDamage, false);
}

// Whoever holds the pointer keeps his tables alive when others are loaded meanwhile.
std::shared_ptr<const simulation::Tables> matchTables()
{
    return state.matchTables;
}

}
