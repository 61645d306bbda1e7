/*
 * Reads JSON directly from a text, moving `at` towards `last`, and throws on the first thing that
 * doesn't fit. Plain numbers and strings are read in one pass; the rest goes to slower methods
 * that begin again or carry on where the pass stopped. The quick loops don't compare with `last`,
 * so the character there must be readable and neither a digit nor a plain letter, as a closing
 * zero is.
 */
#include "match/simulation/json_scanner.h"

#include <array>
#include <charconv>
#include <cstdint>

#include "core/json.h"

namespace simulation {

namespace {

// Limits how deep value() can call itself. Empty lists and records don't count.
constexpr int deepest = 128;

// So few digits and so small a power of ten are held exactly, and their quotient is rounded only once.
constexpr std::ptrdiff_t exactLetters = 15;
// The point counts as a letter: 2.75 is read as 275 with three letters from the point on, and
// entry 3 divides it by 100.
constexpr std::array<double, exactLetters> powersOfTen{1, 1, 1e1, 1e2, 1e3, 1e4, 1e5, 1e6, 1e7, 1e8, 1e9,
    1e10, 1e11, 1e12, 1e13}; // by letters from the point on

// What a text can hold as it stands: ASCII without quotes, backslashes and control characters.
constexpr std::array<bool, 256> plainLetters = [] {
    std::array<bool, 256> plain{};
    for (std::size_t letter = ' '; letter < 0x80; ++letter)
        plain[letter] = letter != '"' && letter != '\\';
    return plain;
}();

// A letter below '0' wraps round to a large number, so one comparison checks both ends.
bool isDigit(char letter)
{
    return static_cast<unsigned char>(letter - '0') < 10;
}

}

void JsonScanner::fail(std::string_view wanted) const
{
    throw Error("expected " + std::string(wanted));
}

// An empty list passes for an empty record and the other way round, but a filled one of the wrong
// kind fails. True means that an element follows and the depth was raised; more() lowers it again
// at the closing bracket.
bool JsonScanner::enter(Brackets own, Brackets other, std::string_view name)
{
    if (take(other.open)) {
        expect(other.close, name);
        return false;
    }
    expect(own.open, name);
    if (take(own.close))
        return false;
    if (++depth > deepest)
        fail("less nesting");
    return true;
}

bool JsonScanner::more(char close)
{
    if (take(','))
        return true;
    expect(close, "a comma or the end of a list or record");
    --depth;
    return false;
}

void JsonScanner::expectWord(std::string_view word)
{
    if (!std::string_view(at, last).starts_with(word))
        fail("a value");
    at += word.size();
}

double JsonScanner::number()
{
    const bool negative = take('-');
    const char* letter = at;
    std::uint64_t whole = 0; // without the point; may overflow when there are too many digits
    const auto readDigits = [&] {
        for (; isDigit(*letter); ++letter)
            whole = whole * 10 + std::uint64_t(*letter - '0');
    };
    readDigits();
    const char* const point = letter;
    if (*point == '.') {
        ++letter;
        readDigits();
    }

    // A digit must come first, which also makes letter[-1] a letter of this number. Turned away
    // are "5.", "012", exponents and anything beyond 15 letters. The blank's bit turns 'E' into
    // 'e'.
    const bool plain = isDigit(*at) && isDigit(letter[-1]) && letter - at <= exactLetters
        && (*letter | ' ') != 'e' && !(*at == '0' && isDigit(at[1]));
    if (!plain)
        return unusualNumber(negative);
    auto size = double(std::int64_t(whole));
    if (letter != point)
        size /= powersOfTen[std::size_t(letter - point)];
    at = letter;
    return negative ? -size : size;
}

// Starts again from the first letter after the sign. from_chars would also take "inf", ".5" or a
// second minus, so the first letter must be a digit. A number too large for a double fails.
double JsonScanner::unusualNumber(bool negative)
{
    double number = 0;
    const auto [stop, error] = std::from_chars(at, last, number);
    const bool leadingZero = *at == '0' && isDigit(at[1]);
    if (error != std::errc() || !isDigit(*at) || leadingZero || *(stop - 1) == '.')
        fail("a number");
    at = stop;
    return negative ? -number : number;
}

// The answer points into the scanned text and is valid only as long as that is.
std::string_view JsonScanner::string()
{
    expect('"', "a text in quotes");
    const char* const start = at;
    const char* letter = start;
    while (plainLetters[static_cast<unsigned char>(*letter)])
        ++letter;
    at = letter;
    if (*letter != '"')
        return unusualString(start);
    ++at;
    return {start, letter};
}

std::string_view JsonScanner::unusualString(const char* start)
{
    for (; *at != '"'; ++at) {
        // A backslash is skipped here and the letter after it by the loop, so an escaped quote
        // doesn't end the text.
        at += *at == '\\';
        if (at >= last)
            fail("the end of a text");
    }
    ++at;
    const json::Parsed parsed = json::parse({start - 1, at});
    if (!parsed.value)
        throw Error(parsed.error);
    // The answer is a view, so the unescaped text has to be kept in the scanner.
    return unescaped.emplace_front(parsed.value->text());
}

// The first letter decides the kind. Whatever fits none is left to number(), which fails if it
// isn't one.
Value JsonScanner::value()
{
    switch (peek()) {
    case '{': {
        const Value fields = Value::record();
        record([&](std::string_view name) { fields.set(name, value()); });
        return fields;
    }
    case '[': {
        const Value items = Value::list();
        list([&] { items.push(value()); });
        return items;
    }
    case '"':
        return string();
    case 't':
        return expectWord("true"), Value(true);
    case 'f':
        return expectWord("false"), Value(false);
    case 'n':
        return expectWord("null"), Value();
    default:
        return number();
    }
}

void JsonScanner::end()
{
    // Called for what it does to `at`; the letter itself isn't needed.
    peek();
    if (at != last)
        fail("the end of the text");
}

}
