/*
 * Parses the server's lists into Value records from left to right, with a method for each kind of
 * value; nested lists lead back to value(). The methods share the text and one position, place,
 * which stands on the next character to be read and doesn't go past the end. next() skips blanks
 * before it looks, so the methods that build on it needn't care for them. Whatever doesn't fit
 * ends in fail(), which throws, so read() returns everything or nothing.
 */
#include "startup/update/table_text.h"

#include <algorithm>
#include <charconv>
#include <stdexcept>
#include <string>

namespace table_text {

namespace {

constexpr std::size_t longest = 64u << 20; // bytes
constexpr int deepest = 16;
constexpr std::string_view blanks = " \t\r\n\f\v";

bool isLetter(char c)
{
    return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || c == '_';
}

bool isDigit(char c)
{
    return c >= '0' && c <= '9';
}

class Reader {
public:
    explicit Reader(std::string_view whole)
        : text(whole)
    {
    }

    Value statements()
    {
        const Value found = Value::record();
        while (skipBlanks(), place < text.size()) {
            std::string target = name();
            if (target == "local") { // such a line has no data for us
                place = std::min(text.find('\n', place), text.size());
                continue;
            }
            // Dotted names stay one key, so "global_data.game_servers" is set as a single entry
            // and not as nested records.
            while (takes('.'))
                target += "." + name();
            expect('=');
            found.set(target, value(0));
        }
        return found;
    }

private:
    [[noreturn]] void fail(const std::string& wanted) const
    {
        const auto line = 1 + std::count(text.begin(), text.begin() + std::ptrdiff_t(place), '\n');
        throw std::runtime_error("line " + std::to_string(line) + ": " + wanted + " is missing");
    }

    void skipBlanks() { place = std::min(text.find_first_not_of(blanks, place), text.size()); }

    char next()
    {
        skipBlanks();
        // The end reads as a null character, which no rule asks for, so takes() can't step past
        // it.
        return place < text.size() ? text[place] : '\0';
    }

    bool takes(char wanted)
    {
        const bool there = next() == wanted;
        place += there;
        return there;
    }

    void expect(char wanted)
    {
        if (!takes(wanted))
            fail(std::string(1, wanted));
    }

    std::string name()
    {
        const char first = next();
        std::size_t end = place;
        while (end < text.size() && (isLetter(text[end]) || isDigit(text[end])))
            ++end;
        if (!isLetter(first))
            fail("a name");
        const std::string_view found = text.substr(place, end - place);
        place = end;
        return std::string(found);
    }

    Value value(int depth)
    {
        const char first = next();
        if (first == '"')
            return quoted();
        if (first == '{')
            return list(depth + 1);
        if (first == '-' || isDigit(first))
            return number();
        if (isLetter(first))
            return truth(name());
        fail("a value");
    }

    Value truth(const std::string& word) const
    {
        if (word != "true" && word != "false")
            fail("a value");
        return word == "true";
    }

    Value number()
    {
        double number = 0;
        const char* const begin = text.data() + place;
        // Takes digits and a fraction but no exponent: in a list, "1e5" gives 1, and the "e5" left
        // over fails where a comma is expected.
        const auto [end, error]
            = std::from_chars(begin, text.data() + text.size(), number, std::chars_format::fixed);
        if (error != std::errc())
            fail("a number");
        place += std::size_t(end - begin);
        return number;
    }

    Value quoted()
    {
        std::string content;
        for (++place; place < text.size() && text[place] != '"'; ++place) {
            // A backslash takes the next character along, so an escaped quote doesn't end the
            // text. As the very last character it has nothing to take, and the text counts as
            // unfinished.
            const bool escaped = text[place] == '\\' && place + 1 < text.size();
            if (escaped)
                ++place;
            content += escaped && text[place] == 'n' ? '\n' : text[place];
        }
        if (place >= text.size())
            fail("the end of a text");
        ++place;
        return content;
    }

    // Whether a name and its "=" come next, and no value. Only true and false look like names, too.
    bool isField()
    {
        const std::size_t start = place;
        // The test for a letter comes first because name() would throw on a number or a quoted
        // text. What name() and takes() have consumed is given back below.
        const bool found = isLetter(next()) && (name(), takes('='));
        place = start;
        return found;
    }

    Value list(int depth)
    {
        // Limits the recursion, and with it the use of the stack: 16 braces within each other
        // pass, the 17th fails.
        if (depth > deepest)
            fail("a value that is less deep");
        const Value items = Value::list(), fields = Value::record();
        for (expect('{'); !takes('}');) {
            if (isField()) {
                const std::string key = name();
                expect('=');
                fields.set(key, value(depth));
            } else
                items.push(value(depth));
            // A comma may also stand before the closing brace, as the loop looks for the brace
            // again after it.
            if (next() != '}')
                expect(',');
        }
        if (fields.empty())
            return items;
        // Nameless items are numbered among themselves: {5, a = 1, 7} becomes a record with 5
        // under 1, 7 under 2 and 1 under "a".
        for (std::size_t n = 1; n <= items.size(); ++n)
            fields.set(double(n), items.at(n));
        return fields;
    }

    std::string_view text;
    std::size_t place = 0;
};

}

Value read(std::string_view text)
{
    if (text.size() > longest)
        throw std::runtime_error("it is too long");
    return Reader(text).statements();
}

}
