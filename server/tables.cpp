/*
 * Reads design tables from the package folder on first use, unpacks and parses them, and keeps the
 * rows for the whole process. usePackage() has to set the folder before the first lookup. Lookups
 * by name and the tables bound for matches are kept apart, so a table that serves both is read
 * once for each.
 */
#include "server/tables.h"

#include <algorithm>
#include <array>
#include <map>
#include <stdexcept>

#include "core/datafile.h"
#include "core/files.h"
#include "core/json.h"
#include "core/text.h"
#include "foundation/data/global_data.h"

namespace server {

namespace {

// Values may not be shared between threads, so the game's own tables in global_data are not for the server.
struct Tables {
    std::string package, season;
    std::map<std::string, Value, std::less<>> read;
    std::shared_ptr<const simulation::Tables> ofMatches;
};

Tables& tables()
{
    static Tables& tables = *new Tables;
    return tables;
}

// Some tables are stored under another name. Those that the game doesn't load at start have only that one.
std::string fileOf(std::string_view name)
{
    const auto* file = std::ranges::find(global_data::tableFiles, name, &global_data::TableFile::name);
    return file == global_data::tableFiles.end() ? std::string(name) + ".txt" : std::string(file->file);
}

Value readFile(std::string_view file)
{
    const std::string folder = tables().package + "/", path = folder + std::string(file);
    std::optional<std::string> bytes; // a season's own table goes first, as in the game
    if (!tables().season.empty())
        bytes = files::readExact(folder + tables().season + "_Resources/" + std::string(file));
    // A season replaces just the tables that its folder contains; for the others the package's own
    // file is read.
    if (!bytes)
        bytes = files::readExact(path);
    const auto text = datafile::unpack(bytes.value_or(""));
    const auto rows = text ? json::parse(*text).value : std::nullopt;
    if (!rows)
        throw std::runtime_error(path + " is no design table");
    return *rows;
}

Value items(const Value& cell)
{
    if (cell.kind() == Value::Kind::list)
        return cell;
    const Value list = Value::list();
    for (const std::string& item : text::split(cell.text(), ","))
        list.push(Value(item).number());
    return list;
}

}

void usePackage(const std::string& folder, std::string_view season)
{
    // Repeating the same folder and season keeps what has been read; a change of either drops it
    // all, the match tables included.
    if (folder != tables().package || season != tables().season)
        tables() = {folder, std::string(season), {}, {}};
}

Value table(std::string_view name)
{
    auto& read = tables().read;
    auto found = read.find(name);
    // readFile() throws before anything is inserted, so a table that failed is tried again at the
    // next call.
    if (found == read.end())
        found = read.emplace(name, readFile(fileOf(name))).first;
    return found->second;
}

std::shared_ptr<const simulation::Tables> matchTables()
{
    auto& bound = tables().ofMatches;
    if (!bound) {
        std::array<Value, simulation::tableNames.size()> source;
        // The position in `source` is all that tells bindTables() which table is which, so the
        // order must stay that of tableNames.
        std::ranges::transform(simulation::tableNames, source.begin(), readFile);
        bound = std::make_shared<const simulation::Tables>(simulation::bindTables(source));
    }
    return bound;
}

double setting(std::string_view name)
{
    return table("initial")[name]["value"].number();
}

int price(std::string_view prices, int made, int count)
{
    double sum = 0;
    // Purchases are numbered from 1: with 2 made and a count of 3, the costs of numbers 3, 4 and 5
    // are added.
    for (int n = made + 1; n <= made + count; ++n)
        sum += global_data::diamondBuyingCost(n, table(prices));
    return int(sum);
}

Value amounts(const Value& ids, const Value& counts)
{
    const Value named = items(ids), many = items(counts), list = Value::list();
    // at() counts from 1, and the ids set the length: "9,406023" with "60,3" gives {9, 60} and
    // {406023, 3}.
    for (std::size_t n = 1; n <= named.size(); ++n)
        list.push({{"res_id", named.at(n).number()}, {"res_val", many.at(n).number()}});
    return list;
}

}
