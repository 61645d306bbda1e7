#include "tables.h"

#include <filesystem>
#include <memory>
#include <stdexcept>

#include "core/datafile.h"
#include "core/files.h"
#include "core/json.h"
#include "tables/rows.h"

namespace tables {

namespace {

std::vector<PackageFile> stored(const std::string& file, const std::string& text)
{
    const json::Parsed parsed = json::parse(text);
    if (!parsed.value)
        throw std::runtime_error(parsed.error);
    return {{file + ".txt", datafile::pack(text)}};
}

// A record without fields would be written as a list.
std::string tableText(const Value& rows)
{
    return rows.empty() ? "{}" : json::write(rows);
}

// Some editions have rows of their own, in tables/XMAS/ and the folders beside it: they are added to the
// usual ones or take their places.
void addSeason(std::vector<Product>& products, const std::shared_ptr<const std::vector<Table>>& columns,
    const std::filesystem::path& season)
{
    for (const Table& table : *columns) {
        const std::string name = table.file + ".tsv", own = files::readExact(season / name).value_or("");
        if (own.empty())
            continue;
        const std::string usual = files::readExact(season.parent_path() / name).value_or("");
        const std::string file = season.filename().string() + "_Resources/" + table.file;
        products.push_back({file + ".txt", table.file + usual + own, [columns, &table, usual, own, file] {
                                const Value rows = readRows(table, usual).rows;
                                for (const auto& [id, row] : readRows(table, own).rows.fields())
                                    rows.set(id, row);
                                return stored(file, tableText(rows));
                            }});
    }
}

}

std::vector<Product> products(const std::string& assets)
{
    const std::string folder = assets + "/tables/";
    const std::string list = files::readExact(folder + "columns.txt").value_or("");
    const auto columns = std::make_shared<const std::vector<Table>>(readColumns(folder + "columns.txt"));
    std::vector<Product> products;
    for (const Table& table : *columns) {
        // Tables that nobody reads may have no rows; the game loads them all the same.
        const std::string rows = files::readExact(folder + table.file + ".tsv").value_or("");
        if (table.number > 0 || !rows.empty())
            products.push_back({table.file + ".txt", list + rows, [columns, &table, rows] {
                                    return stored(table.file, tableText(readRows(table, rows).rows));
                                }});
    }
    // Set plays and whatever else has no rows and columns.
    for (const auto& entry : std::filesystem::directory_iterator(folder))
        if (entry.is_directory())
            addSeason(products, columns, entry.path());
        else if (entry.path().extension() == ".json") {
            const std::string text = files::readExact(entry.path()).value_or(""), name = entry.path().stem();
            products.push_back({name + ".txt", text, [name, text] { return stored(name, text); }});
        }
    return products;
}

}
