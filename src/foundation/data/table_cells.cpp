/*
 * Splits comma-separated cells into lists and sorts a table's rows by number.
 */
#include "foundation/data/table_cells.h"

#include <string>

#include "core/text.h"

namespace global_data {

Value cells(const Value& cell)
{
    const Value parts = Value::list();
    const std::string listed = cell.text();
    if (!listed.empty())
        for (const std::string_view part : text::split(std::string_view(listed), ","))
            parts.push(part);
    return parts;
}

std::map<int, Value> inOrder(const Value& table)
{
    std::map<int, Value> rows;
    // As integers, 9 comes before 10. Of ids that give the same integer, emplace keeps the first.
    for (const auto& [id, row] : table.fields())
        rows.emplace(Value(id).integer(), row);
    return rows;
}

}
