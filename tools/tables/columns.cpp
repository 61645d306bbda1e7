/*
 * Turns the text that lists the tables into Table records. A line is cut at its comment and sent
 * on by its first sign: indented lines add columns or needed rows to the last table, lines with =
 * name a group of words, and others begin a table. Groups are looked up as soon as a line uses
 * them, so they have to stand above it. References to tables are checked after the last line and
 * may point forward. A mistake throws, so no half-read list gets out.
 */
#include "columns.h"

#include <algorithm>
#include <cctype>
#include <map>
#include <stdexcept>

#include "core/files.h"
#include "core/text.h"

namespace tables {

namespace {

using Words = std::vector<std::string>;

Words wordsOf(std::string_view line)
{
    Words words;
    for (const std::string_view word : text::split(line, " "))
        if (!word.empty())
            words.emplace_back(word);
    return words;
}

// A sign, a point or an empty word makes it no number. The parameter is unsigned because
// std::isdigit is undefined for negative values, which a char can have.
bool isNumber(std::string_view word)
{
    return !word.empty() && std::ranges::all_of(word, [](unsigned char c) { return std::isdigit(c) != 0; });
}

class Reader {
public:
    explicit Reader(std::string givenFile)
        : file(std::move(givenFile))
    {
    }

    // Works once for a Reader, because the tables are moved out of it.
    std::vector<Table> read()
    {
        const std::optional<std::string> all = files::readExact(file);
        if (!all)
            throw std::runtime_error(file + ": cannot be read");
        for (const std::string_view whole : text::split(*all, "\n")) {
            ++lineNumber;
            const std::string_view line = whole.substr(0, whole.find('#'));
            if (!text::trim(line).empty())
                readLine(line);
        }
        finishReferences();
        return std::move(tables);
    }

private:
    [[noreturn]] void fail(const std::string& what) const
    {
        throw std::runtime_error(file + ":" + std::to_string(lineNumber) + ": " + what);
    }

    void readLine(std::string_view line)
    {
        // Blank lines never get here, so front() has something to read. The indent must be a
        // blank: a line that begins with a tab is taken for a group or a heading.
        if (line.front() == ' ')
            readColumns(line);
        else if (const std::size_t equals = line.find('='); equals != std::string_view::npos)
            groups[std::string(text::trim(line.substr(0, equals)))] = commaList(line.substr(equals + 1));
        else
            readHeading(wordsOf(line));
    }

    static Words commaList(std::string_view line)
    {
        Words names;
        for (const std::string_view name : text::split(line, ","))
            names.emplace_back(text::trim(name));
        return names;
    }

    // NUMBER NAME [FILE.txt] [keyless]
    void readHeading(const Words& words)
    {
        if (words.size() < 2 || (words[0] != "-" && !isNumber(words[0])))
            fail("expected a table's number, or - for none, and its name");
        Table table;
        table.number = isNumber(words[0]) ? std::stoi(words[0]) : 0;
        table.name = table.file = words[1];
        for (std::size_t i = 2; i < words.size(); ++i)
            if (words[i] == "keyless")
                table.hasModule = false;
            else if (words[i].ends_with(".txt"))
                table.file = words[i].substr(0, words[i].size() - 4);
            else
                fail("\"" + words[i] + "\" is neither a .txt file nor \"keyless\"");
        tables.push_back(std::move(table));
    }

    // [+] NAME, NAME ... TYPE; a blank inside braces is part of the name.
    void readColumns(std::string_view line)
    {
        if (tables.empty())
            fail("a column stands before the first table");
        std::string_view rest = text::trim(line);
        const bool extra = rest.starts_with("+ ");
        if (extra)
            rest = text::trim(rest.substr(2));
        if (rest.starts_with("row ")) {
            std::ranges::copy(commaList(rest.substr(4)), std::back_inserter(tables.back().neededRows));
            return;
        }
        // The last blank parts the names from the type, since blanks may also follow the commas
        // between names. A type can therefore hold none itself.
        const std::size_t gap = rest.rfind(' ');
        if (gap == std::string_view::npos)
            fail("expected a column's name and what it holds");
        const CellType type = readType(rest.substr(gap + 1));
        // With a, b{1..2} number this adds the columns a, b1 and b2, which share one type.
        for (const std::string& pattern : splitNames(rest.substr(0, gap)))
            for (std::string& name : expand(pattern))
                add({.name = std::move(name), .type = type, .hasConstant = !extra});
    }

    // Comes after the expansion, so a name that two patterns both yield is caught too.
    void add(Column column)
    {
        std::vector<Column>& columns = tables.back().columns;
        if (std::ranges::any_of(columns, [&](const Column& other) { return other.name == column.name; }))
            fail("the column " + column.name + " is there twice");
        columns.push_back(std::move(column));
    }

    // A comma inside braces belongs to the pattern, so a{x,y}, b gives a{x,y} and b.
    static Words splitNames(std::string_view names)
    {
        Words all(1);
        int depth = 0;
        for (const char c : names) {
            depth += (c == '{') - (c == '}');
            if (c == ',' && depth == 0)
                all.emplace_back();
            else if (c != ' ')
                all.back() += c;
        }
        return all;
    }

    // Puts the choices of the first pair of braces between what stands before and after it:
    // skill{1..2}_id becomes skill1_id and skill2_id. A pattern without braces is its own single
    // name.
    Words expand(const std::string& pattern) const
    {
        const std::size_t open = pattern.find('{');
        if (open == std::string::npos)
            return {pattern};
        const std::size_t close = pattern.find('}', open);
        if (close == std::string::npos)
            fail("a brace isn't closed in " + pattern);
        Words names;
        for (const std::string& choice : choices(pattern.substr(open + 1, close - open - 1)))
            names.push_back(pattern.substr(0, open) + choice + pattern.substr(close + 1));
        return names;
    }

    // {01..05} counts with that many digits.
    Words choices(const std::string& braces) const
    {
        // The name of a group goes before a range, and a range before a plain list.
        if (const auto group = groups.find(braces); group != groups.end())
            return group->second;
        const std::size_t dots = braces.find("..");
        if (dots == std::string::npos)
            return commaList(braces);
        const std::string first = braces.substr(0, dots), last = braces.substr(dots + 2);
        if (!isNumber(first) || !isNumber(last))
            fail("{" + braces + "} is no range of numbers");
        Words numbers;
        // The width is that of the first number: {08..10} gives 08, 09, 10 and {8..10} gives 8, 9,
        // 10. At 10 in the second case std::min keeps the unsigned difference at 0, where 1 - 2
        // would wrap around.
        for (int n = std::stoi(first); n <= std::stoi(last); ++n) {
            const std::string digits = std::to_string(n);
            numbers.push_back(
                std::string(first.size() - std::min(first.size(), digits.size()), '0') + digits);
        }
        return numbers;
    }

    // Peels off a pair of brackets for each level of list, then takes the first , or ; as the
    // separator. [[number]] gives depth 2 and one part; [skill;number] gives depth 1, the
    // separator ; and two parts.
    CellType readType(std::string_view word) const
    {
        CellType type;
        while (word.starts_with("[") && word.ends_with("]")) {
            ++type.depth;
            word = word.substr(1, word.size() - 2);
        }
        if (const std::size_t at = word.find_first_of(",;"); at != std::string_view::npos)
            type.separator = word[at];
        const std::string_view separator(&type.separator, 1);
        // The word comes from a single line and holds no line break, so splitting at one leaves a
        // single type whole.
        for (const std::string_view part : text::split(word, type.separator ? separator : "\n"))
            type.parts.push_back(readContent(std::string(part)));
        return type;
    }

    // The three fixed words go first, so a table or group of such a name can't be referred to.
    // Another word becomes the tables of its group, or else one table that isn't checked yet.
    Content readContent(const std::string& word) const
    {
        if (word == "number")
            return {Content::Kind::number, {}};
        if (word == "text")
            return {Content::Kind::text, {}};
        if (word == "any")
            return {Content::Kind::any, {}};
        const auto group = groups.find(word);
        return {Content::Kind::row, group == groups.end() ? Words{word} : group->second};
    }

    // Runs after the last line, as a table may refer to one further down. It names the table and
    // column instead of using fail, whose line number would by now be that of the file's end.
    void finishReferences() const
    {
        for (const Table& table : tables)
            for (const Column& column : table.columns)
                for (const Content& part : column.type.parts)
                    for (const std::string& name : part.tables)
                        if (std::ranges::none_of(
                                tables, [&](const Table& other) { return other.name == name; }))
                            throw std::runtime_error(
                                file + ": " + table.name + " " + column.name + ": there is no table " + name);
    }

    std::string file;
    int lineNumber = 0;
    std::map<std::string, Words, std::less<>> groups;
    std::vector<Table> tables;
};

}

std::vector<Table> readColumns(const std::string& file)
{
    return Reader(file).read();
}

}
