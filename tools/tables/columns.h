// The list of all design tables with their columns, assets/tables/columns.txt, which also says how it is
// written. The game's column names are made from it, and the tables' rows are packed by it.
#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace tables {

// What one text or number in a cell stands for.
struct Content {
    enum class Kind { number, text, any, row };
    Kind kind = Kind::text;
    std::vector<std::string> tables; // of a row's id: the tables that it may be in
};

struct CellType {
    int depth = 0;              // 1 for a list, 2 for a list of lists
    char separator = 0;         // of a text that joins several; 0 for a single one
    std::vector<Content> parts; // in their order; the last one may come again
};

struct Column {
    std::string name; // "a.b" is column b of a record a
    CellType type;
    bool hasConstant = true; // in the module of column names
};

struct Table {
    int number = 0; // in the order of loading; 0 for files that are not loaded at start
    std::string name;
    std::string file; // without ".txt"
    bool hasModule = true;
    std::vector<Column> columns;
    std::vector<std::string> neededRows;
};

// Throws std::runtime_error with the file and line.
std::vector<Table> readColumns(const std::string& file);

}
