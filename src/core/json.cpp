// The reader takes the places of all tokens, the soundness of the UTF-8 and of the quotes from
// simdjson's first pass (which needs neither a copy nor padding) and builds the values straight from
// the text, with no tree of simdjson's own in between.
#include "core/json.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <cmath>
#include <memory>
#include <optional>

#include <simdjson.h>

#include "core/text.h"
#include "core/value_parts.h"

namespace json {

namespace {

// What may follow a backslash, and what it stands for. The slash is only read so, never written.
constexpr std::string_view escapes = "\"\\/bfnrt";
constexpr std::string_view escaped = "\"\\/\b\f\n\r\t";

struct Damage {
    std::size_t at;
    std::string_view what;
};

bool isBlank(char letter)
{
    return letter == ' ' || letter == '\n' || letter == '\r' || letter == '\t';
}

// Four hexadecimal digits, or none.
std::optional<char32_t> hexUnit(std::string_view digits)
{
    std::uint32_t unit = 0;
    const auto four = digits.substr(0, 4);
    const auto [end, error] = std::from_chars(four.data(), four.data() + four.size(), unit, 16);
    return four.size() == 4 && error == std::errc() && end == four.data() + 4 ? std::optional(unit)
                                                                              : std::nullopt;
}

// The field names that records had so far, to share them with the next record that has the same.
class KnownKeys {
public:
    KnownKeys() = default;
    KnownKeys(const KnownKeys&) = delete;
    KnownKeys& operator=(const KnownKeys&) = delete;
    ~KnownKeys() { std::ranges::for_each(known, ValueBuilder::release); }

    // None when a name occurs twice.
    ValueBuilder::Keys* find(std::span<const std::string_view> names)
    {
        ValueBuilder::Keys*& place = known[hash(names) % known.size()];
        if (!place
            || !std::ranges::equal(place->names, names, {}, [](const Value& name) { return name.bytes(); })) {
            ValueBuilder::release(std::exchange(place, nullptr));
            auto keys = std::make_unique<ValueBuilder::Keys>();
            keys->names.reserve(names.size());
            for (const std::string_view name : names) {
                if (keys->find(name) != ValueBuilder::Keys::missing)
                    return nullptr;
                keys->add(name);
            }
            place = keys.release();
        }
        return place;
    }

private:
    static std::size_t hash(std::span<const std::string_view> names)
    {
        std::size_t hash = names.size();
        for (const std::string_view name : names)
            if (!name.empty())
                hash = hash * 31 + name.size() * 7 + static_cast<unsigned char>(name.front()) * 3u
                    + static_cast<unsigned char>(name.back());
        return hash ^ hash >> 17;
    }

    std::array<ValueBuilder::Keys*, 256> known{};
};

class Reader {
public:
    Reader(std::string_view t, const std::uint32_t* starts, std::size_t count, int depth)
        : text(t)
        , token(starts)
        , end(starts + count)
        , depthLeft(depth)
        , anyEscapes(t.find('\\') != t.npos)
    {
    }

    Value whole()
    {
        read();
        if (token != end)
            throw Damage{*token, "expected the end of the text"};
        return std::move(items.back());
    }

private:
    char peek() const { return token == end ? '\0' : text[*token]; }

    // The current token without the blanks behind it. (Behind the last one stands the text's length.)
    std::string_view take()
    {
        std::string_view taken = text.substr(token[0], token[1] - token[0]);
        ++token;
        while (isBlank(taken.back()))
            taken.remove_suffix(1);
        return taken;
    }

    [[noreturn]] void fail(std::string_view what) const
    {
        throw Damage{token == end ? text.size() : *token, what};
    }
    // The same for the token that has been taken.
    [[noreturn]] void refuse(std::string_view what) const { throw Damage{token[-1], what}; }

    // Each value that is read goes to the end of `items`.
    void read()
    {
        switch (peek()) {
        case '"':
            return string();
        case '{':
            return nested(&Reader::record);
        case '[':
            return nested(&Reader::list);
        case 't':
            return word("true", true);
        case 'f':
            return word("false", false);
        case 'n':
            return word("null", {});
        default:
            return number();
        }
    }

    void nested(Value (Reader::*readIt)())
    {
        if (depthLeft-- == 0)
            fail("nested too deeply");
        ++token;
        items.push_back((this->*readIt)());
        ++depthLeft;
    }

    void word(std::string_view spelling, const Value& value)
    {
        if (take() != spelling)
            refuse("expected a value");
        items.push_back(value);
    }

    void number()
    {
        if (token == end)
            fail("expected a value");
        const std::string_view spelling = take();
        if (const std::optional<std::uint64_t> whole = shortWhole(spelling)) {
            items.emplace_back(*whole);
            return;
        }
        if (!isNumber(spelling))
            refuse("expected a value");
        const char* const stop = spelling.data() + spelling.size();
        double value = 0;
        if (std::from_chars(spelling.data(), stop, value).ec != std::errc())
            value = simdjson::internal::from_chars(spelling.data(), stop); // it tells tiny from huge
        if (!std::isfinite(value))
            refuse("the number is too large");
        items.emplace_back(value);
    }

    // Most numbers are whole and short; they need no general reading.
    static std::optional<std::uint64_t> shortWhole(std::string_view digits)
    {
        constexpr std::size_t exactDigits = 15;
        if (digits.size() > exactDigits || (digits.front() == '0' && digits.size() > 1))
            return std::nullopt;
        std::uint64_t whole = 0;
        for (const char digit : digits) {
            if (digit < '0' || digit > '9')
                return std::nullopt;
            whole = whole * 10 + static_cast<std::uint64_t>(digit - '0');
        }
        return whole;
    }

    // from_chars is more generous than JSON.
    static bool isNumber(std::string_view text)
    {
        const auto digits = [&text] {
            const std::size_t count = std::min(text.find_first_not_of("0123456789"), text.size());
            text.remove_prefix(count);
            return count;
        };
        const auto skip = [&text](std::string_view any) {
            const bool there = !text.empty() && any.find(text.front()) != any.npos;
            text.remove_prefix(there);
            return there;
        };
        skip("-");
        const bool zero = text.starts_with('0');
        const std::size_t before = digits();
        if (before == 0 || (zero && before > 1) || (skip(".") && digits() == 0))
            return false;
        if (skip("eE")) {
            skip("+-");
            if (digits() == 0)
                return false;
        }
        return text.empty();
    }

    // What stands between the quotes, as written.
    std::string_view quoted()
    {
        const std::string_view taken = take();
        return taken.substr(1, taken.size() - 2);
    }

    bool isEscaped(std::string_view letters) const
    {
        return anyEscapes && letters.find('\\') != letters.npos;
    }

    void string()
    {
        const std::string_view letters = quoted();
        if (isEscaped(letters))
            items.emplace_back(unescaped(letters));
        else
            items.emplace_back(letters);
    }

    std::string unescaped(std::string_view letters) const
    {
        std::string plain;
        plain.reserve(letters.size());
        while (!letters.empty()) {
            const std::size_t next = std::min(letters.find('\\'), letters.size());
            plain += letters.substr(0, next);
            letters.remove_prefix(next);
            if (letters.empty())
                break;
            const std::size_t code = escapes.find(letters[1]); // a backslash is never the last letter
            if (code != escapes.npos) {
                plain += escaped[code];
                letters.remove_prefix(2);
            } else {
                letters.remove_prefix(appendUnit(plain, letters));
            }
        }
        return plain;
    }

    // One character written as \uXXXX, or as two of them. Answers how many letters that took.
    std::size_t appendUnit(std::string& plain, std::string_view letters) const
    {
        const auto at = static_cast<std::size_t>(letters.data() - text.data());
        const auto first = letters[1] == 'u' ? hexUnit(letters.substr(2)) : std::nullopt;
        if (!first)
            throw Damage{at, "unknown escape"};
        if (*first < 0xd800 || *first > 0xdfff) {
            plain += text::utf8(*first);
            return 6;
        }
        const auto second = letters.substr(6).starts_with("\\u") ? hexUnit(letters.substr(8)) : std::nullopt;
        if (*first > 0xdbff || !second || *second < 0xdc00 || *second > 0xdfff)
            throw Damage{at, "half a character"};
        plain += text::utf8(0x10000 + ((*first - 0xd800) << 10) + (*second - 0xdc00));
        return 12;
    }

    // Goes on to the next item; false after the last one.
    bool more(char closing)
    {
        const char next = peek();
        if (next != ',' && next != closing)
            fail(closing == ']' ? "expected , or ]" : "expected , or }");
        ++token;
        return next == ',';
    }

    Value list()
    {
        const std::size_t first = items.size();
        if (peek() == ']') {
            ++token;
        } else {
            do
                read();
            while (more(']'));
        }
        Value list = ValueBuilder::list(std::span(items).subspan(first));
        items.resize(first);
        return list;
    }

    Value record()
    {
        const std::size_t first = items.size();
        const std::size_t firstName = names.size();
        bool gaps = false;
        if (peek() == '}') {
            ++token;
        } else {
            do {
                names.push_back(key());
                read();
                gaps |= items.back().isNone();
            } while (more('}'));
        }
        Value record = assemble(std::span(names).subspan(firstName), std::span(items).subspan(first), gaps);
        items.resize(first);
        names.resize(firstName);
        return record;
    }

    std::string_view key()
    {
        if (peek() != '"')
            fail("expected a field name");
        std::string_view name = quoted();
        if (isEscaped(name))
            name = *escapedNames.emplace_back(std::make_unique<std::string>(unescaped(name)));
        if (peek() != ':')
            fail("expected :");
        ++token;
        return name;
    }

    Value assemble(std::span<std::string_view> fieldNames, std::span<Value> values, bool gaps)
    {
        if (values.empty())
            return Value::record();
        ValueBuilder::Keys* keys = known.find(fieldNames);
        if (keys && !gaps)
            return ValueBuilder::record(*keys, values);
        Value record = Value::record();
        for (std::size_t n = 0; n < values.size(); ++n)
            record.set(fieldNames[n], std::move(values[n])); // the last of equal names wins
        return record;
    }

    std::string_view text;
    const std::uint32_t* token;
    const std::uint32_t* end;
    int depthLeft;
    bool anyEscapes; // most texts have none, and need no second look at each piece
    KnownKeys known;
    // Items and names of all lists and records that are still open, the innermost last.
    std::vector<Value> items;
    std::vector<std::string_view> names;
    std::vector<std::unique_ptr<std::string>> escapedNames;
};

// Where the quotes don't match up, or a control character stands between them.
Damage stringDamage(std::string_view text)
{
    std::size_t opened = text.npos;
    for (std::size_t n = 0; n < text.size(); ++n) {
        if (text[n] == '"')
            opened = opened == text.npos ? n : text.npos;
        else if (opened != text.npos && text[n] == '\\')
            ++n;
        else if (opened != text.npos && static_cast<unsigned char>(text[n]) < 0x20)
            return {n, "control character in a text"};
    }
    return {std::min(opened, text.size()), "this text is never closed"};
}

std::string describe(std::string_view text, const Damage& damage)
{
    const std::string_view before = text.substr(0, damage.at);
    const auto line = std::ranges::count(before, '\n') + 1;
    const std::size_t column = before.size() - (before.rfind('\n') + 1) + 1;
    return "line " + std::to_string(line) + ", byte " + std::to_string(column) + ": "
        + std::string(damage.what);
}

using Scanner = simdjson::internal::dom_parser_implementation;

// One with room for the text's tokens. Tables are read one after the other, so it is kept for the next
// text: fresh memory would cost more than the scan. A giant's is let go then.
Scanner& scannerFor(std::string_view text)
{
    constexpr std::size_t smallest = 1u << 16;
    constexpr std::size_t giant = 16u << 20;
    thread_local std::unique_ptr<Scanner> scanner;
    if (!scanner || scanner->capacity() < text.size() || scanner->capacity() > giant) {
        scanner.reset();
        const std::size_t room = std::max(text.size(), smallest);
        if (simdjson::get_active_implementation()->create_dom_parser_implementation(room, 1, scanner))
            throw std::bad_alloc();
    }
    return *scanner;
}

Value readText(std::string_view text, const Limits& limits)
{
    if (text.size() > std::min<std::size_t>(limits.bytes, simdjson::SIMDJSON_MAXSIZE_BYTES))
        throw Damage{0, "the text is too long"};
    if (text.empty())
        throw Damage{0, "expected a value"};
    Scanner& scanner = scannerFor(text);
    const auto* bytes = reinterpret_cast<const std::uint8_t*>(text.data());
    switch (scanner.stage1(bytes, text.size(), simdjson::stage1_mode::regular)) {
    case simdjson::SUCCESS:
        break;
    case simdjson::UTF8_ERROR:
        throw Damage{text::soundBytes(text), "this is not UTF-8"};
    case simdjson::EMPTY:
        throw Damage{text.size(), "expected a value"};
    default:
        throw stringDamage(text);
    }
    return Reader(text, scanner.structural_indexes.get(), scanner.n_structural_indexes, limits.depth).whole();
}

}

Parsed parse(std::string_view text, const Limits& limits)
{
    try {
        return {readText(text, limits), {}};
    } catch (const Damage& damage) {
        return {{}, describe(text, damage)};
    }
}

namespace {

// More than any reader takes, and few enough for the stack: a record that holds itself ends here.
constexpr int deepest = 500;

void writeEscape(std::string& out, char letter)
{
    constexpr std::string_view hex = "0123456789abcdef";
    out += '\\';
    if (const std::size_t code = escaped.find(letter); code != escaped.npos) {
        out += escapes[code];
        return;
    }
    out += "u00";
    out += hex[static_cast<std::size_t>(letter) / 16];
    out += hex[static_cast<std::size_t>(letter) % 16];
}

void writeText(std::string& out, std::string_view text)
{
    const auto needsEscape = [](char letter) {
        return static_cast<unsigned char>(letter) < ' ' || letter == '"' || letter == '\\';
    };
    out += '"';
    for (auto plain = text.begin(); plain != text.end();) {
        const auto special = std::find_if(plain, text.end(), needsEscape);
        out.append(plain, special);
        if (special == text.end())
            break;
        writeEscape(out, *special);
        plain = special + 1;
    }
    out += '"';
}

void writeSound(std::string& out, std::string_view text)
{
    if (simdjson::validate_utf8(text.data(), text.size()))
        return writeText(out, text);
    // Left as they are, such bytes would make the whole file unreadable.
    std::string sound;
    while (!text.empty()) {
        const std::size_t good = text::soundBytes(text);
        sound += text.substr(0, good);
        if (good < text.size())
            sound += "\uFFFD";
        text.remove_prefix(std::min(good + 1, text.size()));
    }
    writeText(out, sound);
}

void writeValue(std::string& out, const Value& value, int depth);

void writeItems(std::string& out, const Value& value, int depth)
{
    const bool named = value.kind() == Value::Kind::record && !value.empty();
    out += named ? '{' : '[';
    for (std::size_t n = 1; n <= value.size(); ++n) {
        if (n > 1)
            out += ',';
        if (named) {
            writeSound(out, value.keyAt(n));
            out += ':';
        }
        writeValue(out, value.at(n), depth + 1);
    }
    out += named ? '}' : ']';
}

void writeValue(std::string& out, const Value& value, int depth)
{
    switch (value.kind()) {
    case Value::Kind::none:
        out += "null";
        break;
    case Value::Kind::boolean:
        out += value.truth() ? "true" : "false";
        break;
    case Value::Kind::number:
        out += std::isfinite(value.number()) ? text::number(value.number()) : "null";
        break;
    case Value::Kind::text:
        writeSound(out, value.bytes());
        break;
    default:
        if (depth < deepest)
            writeItems(out, value, depth);
        else
            out += "null";
    }
}

}

std::string write(const Value& value)
{
    std::string out;
    writeValue(out, value, 0);
    return out;
}

}
