// Makes the C++ names of the design tables and their columns: define COLUMNS.txt FOLDER
#include <algorithm>
#include <cctype>
#include <exception>
#include <iostream>
#include <set>
#include <stdexcept>
#include <string>
#include <vector>

#include "core/files.h"
#include "tables/columns.h"

namespace {

using tables::Column;
using tables::Table;

// The purpose has to be a whole sentence with its full stop, as the next sentence follows it
// directly.
std::string heading(const std::string& purpose)
{
    return "// " + purpose + " Made from assets/tables/columns.txt: change that.\n#pragma once\n\n";
}

std::string upperCase(std::string text)
{
    // The characters go through unsigned char because toupper is undefined for negative values.
    std::ranges::transform(
        text, text.begin(), [](unsigned char c) { return static_cast<char>(std::toupper(c)); });
    return text;
}

// Writes one namespace for a table. A column "level" in the file "exp" would become
// KEY_CONTENT_EXP_LEVEL with the value "level": the name is in capitals, the value stays as it is
// in the table.
std::string columnModule(const Table& table)
{
    std::set<std::string> names;
    std::string text = "namespace define_" + table.file + " {\n";
    for (const Column& column : table.columns) {
        if (!column.hasConstant)
            continue;
        const std::string name = "KEY_CONTENT_" + upperCase(table.file + "_" + column.name);
        // Names that differ only in case become the same in capitals; that stops the tool here
        // rather than the compiler later. The set is new for each table, as each has its own
        // namespace.
        if (!names.insert(name).second)
            throw std::runtime_error(table.name + ": two columns would be called " + name);
        text += "inline constexpr std::string_view " + name + " = \"" + column.name + "\";\n";
    }
    return text + "}\n\n";
}

std::string columnModules(const std::vector<Table>& all)
{
    std::string text = heading("The tables' column names.") + "#include <string_view>\n\n";
    for (const Table& table : all)
        if (table.hasModule)
            text += columnModule(table);
    return text;
}

// Takes its own copy, as it removes and sorts. Number 0 marks a table that isn't loaded.
std::vector<Table> inLoadOrder(std::vector<Table> all)
{
    std::erase_if(all, [](const Table& table) { return table.number == 0; });
    std::ranges::sort(all, {}, &Table::number);
    // The numbers must run from 1 without a gap. Both 1, 2, 4 and 1, 2, 2 fail at the third table,
    // where 3 is expected.
    for (std::size_t i = 0; i < all.size(); ++i)
        if (all[i].number != static_cast<int>(i) + 1)
            throw std::runtime_error("the table numbers have a gap or a double before " + all[i].name);
    return all;
}

// Needs the tables in load order: the constants count from 1, while the array's entries follow the
// order of the list, so table 1 is entry 0.
std::string tableFiles(const std::vector<Table>& all)
{
    std::string ids, files;
    for (const Table& table : all) {
        ids += "inline constexpr std::size_t " + table.name + " = " + std::to_string(table.number) + ";\n";
        files += "    {\"" + table.name + "\", \"" + table.file + ".txt\"},\n";
    }
    return heading("The tables that the game loads, and their places in all_data.")
        + "#include <array>\n#include <cstddef>\n#include <string_view>\n\nnamespace global_data {\n\n"
          "namespace DATA {\n"
        + ids + "}\n\nstruct TableFile {\n    std::string_view name;\n    std::string_view file;\n};\n"
        + "inline constexpr std::array<TableFile, " + std::to_string(all.size()) + "> tableFiles{{\n" + files
        + "}};\n\n}\n";
}

std::string tableFields(const std::vector<Table>& all)
{
    std::string fields;
    // Each name is a reference to its place in state.fields. constinit makes the compiler insist
    // that it is bound before any code runs, so other statics can use it regardless of their
    // order.
    for (const Table& table : all)
        fields
            += "inline constinit const Value& " + table.name + " = state.fields[DATA::" + table.name + "];\n";
    return heading("The loaded tables by name.")
        + "#include \"foundation/data/data_state.h\"\n\nnamespace global_data {\n\n" + fields + "\n}\n";
}

void write(const std::string& file, const std::string& text)
{
    // A file that already has this text isn't touched, so it keeps its time and what includes it
    // needn't be built again. A missing file differs from any text and is written.
    if (files::readExact(file) != text && !files::writeExact(file, text))
        throw std::runtime_error(file + ": cannot be written");
}

}

int main(int count, char** arguments)
{
    if (count != 3) {
        std::cerr << "usage: define COLUMNS.txt FOLDER\n";
        return 2;
    }
    try {
        const std::vector<Table> all = tables::readColumns(arguments[1]);
        // The numbers are checked before anything is written, so a gap leaves the old headers in
        // place.
        const std::vector<Table> loaded = inLoadOrder(all);
        const std::string folder = std::string(arguments[2]) + "/";
        // Column names are made for all tables that ask for them, loaded or not; the other two
        // files get only the loaded ones, in order. The text is complete before its file is
        // opened, so a clash of names writes nothing.
        write(folder + "data_define.h", columnModules(all));
        write(folder + "table_files.h", tableFiles(loaded));
        write(folder + "table_fields.h", tableFields(loaded));
        return 0;
    } catch (const std::exception& error) {
        std::cerr << "define: " << error.what() << '\n';
        return 1;
    }
}
