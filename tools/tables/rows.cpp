/*
 * Turns tab-separated text into records by id and then tells what the tables lack. RowReader
 * gathers a row's cells as text, because later lines without an id may add to them, and converts
 * them when the next id or the end comes. readCell follows the column's type through the lists
 * down to single values; its errors know no place, so finishRow adds the column and line.
 * Inspector comes afterwards, as it needs the rows of the other tables to check references, and it
 * collects messages instead of throwing.
 */
#include "rows.h"

#include <algorithm>
#include <charconv>
#include <map>
#include <optional>
#include <stdexcept>

#include "core/text.h"

namespace tables {

namespace {

// Takes the whole text or nothing: 12 and -0.5 are numbers, 12a and an empty text are none.
std::optional<double> decimal(std::string_view text)
{
    double number = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    return error == std::errc() && end == text.data() + text.size() ? std::optional(number) : std::nullopt;
}

// A backslash gives way to the sign after it, so a\|b becomes a|b; one at the very end stays.
std::string plainText(std::string_view cell)
{
    std::string text;
    for (std::size_t i = 0; i < cell.size(); ++i) {
        const bool escape = cell[i] == '\\' && i + 1 < cell.size();
        const char c = escape ? cell[++i] : cell[i];
        text += escape && c == 'n' ? '\n' : escape && c == 't' ? '\t' : c;
    }
    return text;
}

// At "|", but not at "\|"; without the empty items at the end.
std::vector<std::string_view> listItems(std::string_view cell, char separator = '|')
{
    std::vector<std::string_view> items;
    std::size_t start = 0;
    // The index goes up to cell.size() so that a|b yields b as well. Backslashes stay in the
    // items: if they were taken out here, an escaped comma would part the items of an inner list.
    for (std::size_t i = 0; i <= cell.size(); ++i)
        if (i == cell.size() || cell[i] == separator) {
            items.push_back(cell.substr(start, i - start));
            start = i + 1;
        } else if (cell[i] == '\\')
            ++i;
    // An empty item between others stays, to keep the places: a||b| gives a, an empty one and b.
    while (!items.empty() && items.back().empty())
        items.pop_back();
    return items;
}

struct Steps {
    std::size_t begin = 0, end = 0; // in the cell, braces included
    double first = 0, last = 0;
    int count = 10;
};

std::optional<Steps> findSteps(std::string_view cell, std::size_t from)
{
    const std::size_t open = cell.find('{', from), close = cell.find('}', open);
    if (close == std::string_view::npos)
        return std::nullopt;
    const std::string_view range = cell.substr(open + 1, close - open - 1);
    // In 5..50x20 dots is 1 and times is 5, which leaves 5, 50 and 20. Missing dots are npos and
    // fail the test below.
    const std::size_t dots = range.find(".."), times = std::min(range.find('x'), range.size());
    if (dots >= times)
        return std::nullopt;
    const auto first = decimal(range.substr(0, dots)),
               last = decimal(range.substr(dots + 2, times - dots - 2));
    const auto count = times < range.size() ? decimal(range.substr(times + 1)) : 10;
    // A count of 1 would make itemOfSteps divide by zero.
    if (!first || !last || !count || *count < 2)
        return std::nullopt;
    return Steps{open, close + 1, *first, *last, static_cast<int>(*count)};
}

// place runs from 0 to count - 1, so both ends are reached: {5..50} gives 5 + 45 * 3 / 9 = 20 at
// place 3. Several ranges in an item move together, so {1..10},{2..20} gives 2,4 at place 1.
std::string itemOfSteps(std::string_view cell, int place)
{
    std::string item;
    std::size_t done = 0;
    while (const std::optional<Steps> steps = findSteps(cell, done)) {
        const double number = steps->first + (steps->last - steps->first) * place / (steps->count - 1);
        item += std::string(cell.substr(done, steps->begin - done)) + text::number(number);
        done = steps->end;
    }
    return item + std::string(cell.substr(done));
}

// "{1..10}" written out as "1|2|3|4|5|6|7|8|9|10".
std::string withSteps(std::string_view cell)
{
    const std::optional<Steps> steps = findSteps(cell, 0);
    if (!steps || listItems(cell).size() != 1)
        return std::string(cell);
    std::string items;
    for (int place = 0; place < steps->count; ++place)
        items += (place > 0 ? "|" : "") + itemOfSteps(cell, place);
    return items;
}

// A text stays one even if it looks like a number, while row and any become a number where they
// can.
Value readSingle(const Content& content, std::string_view cell)
{
    const std::optional<double> number = decimal(cell);
    switch (content.kind) {
    case Content::Kind::text:
        return plainText(cell);
    case Content::Kind::number:
        if (!number)
            throw std::runtime_error("\"" + std::string(cell) + "\" is no number");
        return *number;
    case Content::Kind::row:
    case Content::Kind::any:
        break;
    }
    return number ? Value(*number) : Value(plainText(cell));
}

// With the parts number and text, place 0 is a number and places 1, 2 and on are texts. Without a
// part, size() - 1 would wrap around.
const Content& partAt(const CellType& type, std::size_t place)
{
    return type.parts[std::min(place, type.parts.size() - 1)];
}

Value readJoined(const CellType& type, std::string_view cell)
{
    std::size_t place = 0;
    for (const std::string_view part : text::split(cell, std::string_view(&type.separator, 1)))
        if (!part.empty())
            readSingle(partAt(type, place++), part); // only to see whether it is one
    return plainText(cell);
}

bool isText(const CellType& type)
{
    return type.separator != 0 || type.parts.front().kind == Content::Kind::text;
}

// depth counts the lists already opened; the value itself is read when it reaches type.depth. With
// a type of depth 2, 1,2|3 becomes a list of [1, 2] and [3].
Value readCell(const CellType& type, std::string_view cell, int depth)
{
    if (depth == type.depth) {
        // An empty item that is no text becomes 0 to hold its place, so 1||3 is 1, 0, 3; outside a
        // list it is none.
        if (cell.empty())
            return isText(type) ? Value("") : depth > 0 ? Value(0) : Value();
        return type.separator ? readJoined(type, cell) : readSingle(type.parts.front(), cell);
    }
    const Value list = Value::list();
    // The items below are views into this string, so it has to outlive the loop.
    const std::string items = depth == 0 ? withSteps(cell) : std::string(cell);
    for (const std::string_view item : listItems(items, depth == 0 ? '|' : ','))
        list.push(readCell(type, item, depth + 1));
    // An empty inner list stays, since dropping it would shift the lists after it.
    return depth == 0 && list.empty() ? Value() : list;
}

// A cell of kind any becomes a list when it has two items or more. The type belongs to the table,
// so a copy gets the changed depth.
Value readCell(const CellType& type, std::string_view cell)
{
    const bool isAny = type.parts.front().kind == Content::Kind::any;
    const std::size_t items = isAny && type.depth == 0 ? listItems(cell).size() : 0;
    if (items < 2)
        return readCell(type, cell, 0);
    CellType list = type;
    list.depth = 1;
    return readCell(list, cell, 0);
}

// The column a.b goes into a record a, which is made with its first filled cell, so a row without
// such cells gets no a. cellOf takes names apart in the same way and has to stay in step.
void setColumn(const Value& row, const std::string& name, const Value& cell)
{
    const std::size_t dot = name.find('.');
    if (dot == std::string::npos)
        return row.set(name, cell);
    const std::string outer = name.substr(0, dot);
    if (cell.isNone())
        return;
    if (!row.has(outer))
        row.set(outer, Value::record());
    row[outer].set(name.substr(dot + 1), cell);
}

class RowReader {
public:
    explicit RowReader(const Table& wanted)
        : table(wanted)
    {
    }

    Rows read(std::string_view all)
    {
        for (const std::string_view line : text::split(all, "\n")) {
            ++lineNumber;
            if (!text::trim(line).empty() && !line.starts_with("#"))
                readLine(text::split(line, "\t"));
        }
        finishRow();
        Rows result{&table, rows, {}};
        for (const Column& column : table.columns)
            if (std::ranges::find(columns, &column) == columns.end())
                result.missingColumns.push_back(column.name);
        return result;
    }

private:
    using Cells = std::vector<std::string_view>;

    [[noreturn]] void fail(const std::string& what, int line) const
    {
        throw std::runtime_error(table.file + ".tsv:" + std::to_string(line) + ": " + what);
    }

    void readLine(const Cells& line)
    {
        // The one more is the id, which has no entry in columns. Fewer cells are fine: the rest
        // count as empty.
        if (!columns.empty() && line.size() > columns.size() + 1)
            fail("more cells than columns", lineNumber);
        if (columns.empty() && line.front() == "id")
            readHeading(line);
        else if (columns.empty())
            fail("the first line has to name the columns, \"id\" first", lineNumber);
        else if (!line.front().empty())
            beginRow(line);
        else if (id.empty())
            fail("there is no row to go on with", lineNumber);
        else
            continueRow(line);
    }

    // The file may order its columns freely; columns[i] belongs to cell i + 1. The pointers lead
    // into table.columns, which must not change during the reading.
    void readHeading(const Cells& names)
    {
        for (auto name = names.begin() + 1; name != names.end(); ++name) {
            const auto column = std::ranges::find(table.columns, *name, &Column::name);
            if (column == table.columns.end())
                fail("the table has no column \"" + std::string(*name) + "\"", lineNumber);
            columns.push_back(&*column);
        }
    }

    void beginRow(const Cells& line)
    {
        // Has to come first, as it still needs the id and cells that are replaced below.
        finishRow();
        id = line.front();
        firstLine = lineNumber;
        cells.assign(columns.size(), "");
        for (std::size_t i = 1; i < line.size(); ++i)
            cells[i - 1] = line[i];
    }

    void continueRow(const Cells& line)
    {
        for (std::size_t i = 0; i < columns.size(); ++i) {
            const std::string_view more = i + 1 < line.size() ? line[i + 1] : "";
            // A separator is added even for an empty cell, so that lists side by side keep their
            // items in line. An empty cell followed by 2 gives |2, which reads as 0, 2 in a list
            // of numbers.
            if (columns[i]->type.depth > 0)
                cells[i] += '|' + std::string(more);
            else if (!more.empty())
                fail(columns[i]->name + " is no list and can't go on", lineNumber);
        }
    }

    // The first call comes before there is a row and does nothing. A bad cell is reported at the
    // row's first line, even if a later line brought it.
    void finishRow()
    {
        if (id.empty())
            return;
        if (rows.has(id))
            fail("the row " + id + " is there twice", firstLine);
        const Value row = Value::record();
        for (std::size_t i = 0; i < columns.size(); ++i)
            try {
                setColumn(row, columns[i]->name, readCell(columns[i]->type, cells[i]));
            } catch (const std::runtime_error& error) {
                fail(columns[i]->name + ": " + error.what(), firstLine);
            }
        rows.set(id, row);
    }

    const Table& table;
    std::vector<const Column*> columns;
    Value rows = Value::record();
    int lineNumber = 0, firstLine = 0;
    std::string id; // of the row that is being read
    std::vector<std::string> cells;
};

// --- what the tables lack

class Inspector {
public:
    explicit Inspector(const std::vector<Rows>& tables)
    {
        for (const Rows& rows : tables)
            all[rows.table->name] = rows.rows;
    }

    std::vector<std::string> inspect(const Rows& rows)
    {
        found.clear();
        const std::string& file = rows.table->file;
        for (const std::string& column : rows.missingColumns)
            found.push_back(file + ": the column " + column + " is missing");
        for (const std::string& needed : rows.table->neededRows)
            if (!rows.rows.has(needed))
                found.push_back(file + ": the row " + needed + " is missing");
        for (const auto& [id, row] : rows.rows.fields())
            for (const Column& column : rows.table->columns)
                inspect(
                    file + " " + std::string(id) + " " + column.name, column.type, cellOf(row, column.name));
        return found;
    }

private:
    static Value cellOf(const Value& row, const std::string& column)
    {
        const std::size_t dot = column.find('.');
        return dot == std::string::npos ? row[column] : row[column.substr(0, dot)][column.substr(dot + 1)];
    }

    // Goes by the cell's own shape instead of the type's depth, so a list in an any column is
    // walked too.
    void inspect(const std::string& place, const CellType& type, const Value& cell)
    {
        if (cell.kind() == Value::Kind::list)
            for (const Value& item : cell)
                inspect(place, type, item);
        else if (type.separator) {
            std::size_t n = 0;
            for (const std::string& part : text::split(cell.text(), std::string_view(&type.separator, 1)))
                inspect(place, partAt(type, n++), part);
        } else
            inspect(place, type.parts.front(), cell.text());
    }

    void inspect(const std::string& place, const Content& content, const std::string& id)
    {
        // Empty and 0 both mean that the cell refers to nothing.
        if (content.kind != Content::Kind::row || id.empty() || id == "0")
            return;
        // With a group of tables, one that has the id is enough; the message names just the first
        // of them.
        if (std::ranges::none_of(content.tables, [&](const std::string& name) { return all[name].has(id); }))
            found.push_back(place + ": there is no " + content.tables.front() + " " + id);
    }

    std::map<std::string, Value> all;
    std::vector<std::string> found;
};

}

// The result keeps a pointer to table, which has to outlive it.
Rows readRows(const Table& table, std::string_view text)
{
    return RowReader(table).read(text);
}

// The list has to hold the tables that others refer to as well, since references are looked up in
// it alone.
std::vector<std::string> problems(const std::vector<Rows>& all)
{
    std::vector<std::string> found;
    Inspector inspector(all);
    for (const Rows& rows : all)
        std::ranges::move(inspector.inspect(rows), std::back_inserter(found));
    return found;
}

}
