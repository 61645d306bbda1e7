// The rows of the design tables, assets/tables/FILE.tsv, as the game reads them.
//
// The first line names the columns, "id" first; each further one is a row, with tabs between the cells. The
// items of a list are parted by "|", those of a list in a list by ",". A line without an id goes on with the
// row above: its cells are the next items of their lists. Empty cells are left out, empty texts are "".
// A list whose only item has {5..50} in it stands for ten items with even steps from 5 to 50, as many as a
// skill has levels; {5..50x20} for twenty.
// In texts \n is a line break, \t a tab, \| and \\ the sign itself. Lines that begin with # are comments.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "columns.h"
#include "core/value.h"

namespace tables {

struct Rows {
    const Table* table;
    Value rows; // a record by id
    std::vector<std::string> missingColumns;
};
// Throws std::runtime_error with the line when a cell or column doesn't fit the table.
Rows readRows(const Table& table, std::string_view text);

// What the rows lack: columns, rows that the game asks for, rows that others refer to.
std::vector<std::string> problems(const std::vector<Rows>& all);

}
