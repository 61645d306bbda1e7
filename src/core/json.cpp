#include "core/json.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <memory>

#include <simdjson.h>

#include "core/text.h"
#include "core/value_parts.h"

namespace json {

namespace {

using simdjson::simdjson_error;
using simdjson::ondemand::json_type;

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

// What is wrong with a text is thrown as a simdjson_error.
class Reader {
public:
    explicit Reader(int depth)
        : depthLeft(depth)
    {
    }

    Value whole(simdjson::ondemand::document& document)
    {
        read(document);
        return std::move(items.back());
    }

private:
    // Each value that is read goes to the end of `items`.
    template <class Json> void read(Json& json)
    {
        switch (json.type().value()) {
        case json_type::array:
            goDeeper();
            list(json.get_array().value());
            ++depthLeft;
            return;
        case json_type::object:
            goDeeper();
            record(json.get_object().value());
            ++depthLeft;
            return;
        case json_type::number:
            items.emplace_back(json.get_double().value());
            return;
        case json_type::string:
            items.emplace_back(json.get_string().value());
            return;
        case json_type::boolean:
            items.emplace_back(json.get_bool().value());
            return;
        case json_type::null:
            if (!json.is_null())
                throw simdjson_error(simdjson::N_ATOM_ERROR);
            items.emplace_back();
        }
    }

    void goDeeper()
    {
        if (depthLeft-- == 0)
            throw simdjson_error(simdjson::DEPTH_ERROR);
    }

    void list(simdjson::ondemand::array array)
    {
        const std::size_t first = items.size();
        for (auto item : array)
            read(item.value());
        Value list = ValueBuilder::list(std::span(items).subspan(first));
        items.resize(first);
        items.push_back(std::move(list));
    }

    void record(simdjson::ondemand::object object)
    {
        const std::size_t first = items.size();
        const std::size_t firstName = names.size();
        bool gaps = false;
        for (auto next : object) {
            if (next.error())
                throw simdjson_error(next.error());
            simdjson::ondemand::field& field = next.value_unsafe(); // a copy would take a quarter of all time
            names.push_back(field.unescaped_key().value());
            read(field.value());
            gaps |= items.back().isNone();
        }
        Value record = assemble(std::span(names).subspan(firstName), std::span(items).subspan(first), gaps);
        items.resize(first);
        names.resize(firstName);
        items.push_back(std::move(record));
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

    int depthLeft;
    KnownKeys known;
    // Items and names of all lists and records that are still open, the innermost last.
    std::vector<Value> items;
    std::vector<std::string_view> names;
};

// Where the damage stands that simdjson finds before it looks at single values.
std::size_t placeOf(simdjson::error_code error, std::string_view text)
{
    if (error == simdjson::UTF8_ERROR)
        return text::soundBytes(text);
    // Else the quotes don't match up, or a control character stands between them.
    std::size_t opened = text.npos;
    for (std::size_t n = 0; n < text.size(); ++n) {
        if (text[n] == '"')
            opened = opened == text.npos ? n : text.npos;
        else if (opened != text.npos && text[n] == '\\')
            ++n;
        else if (opened != text.npos && static_cast<unsigned char>(text[n]) < 0x20)
            return n;
    }
    return std::min(opened, text.size());
}

// Where it stands when simdjson came upon it under way.
std::size_t placeOf(simdjson::error_code error, std::string_view text, simdjson::ondemand::document& document)
{
    const char* reached = nullptr;
    if (error == simdjson::INCOMPLETE_ARRAY_OR_OBJECT || document.current_location().get(reached))
        return text.size();
    const auto place = std::size_t(reached - text.data());
    // It tells of a damaged string only when it has gone past it.
    return error == simdjson::STRING_ERROR ? text.rfind('"', place - 1) : place;
}

Parsed damaged(std::string_view text, std::size_t place, std::string_view what)
{
    const std::string_view before = text.substr(0, place);
    const auto line = std::ranges::count(before, '\n') + 1;
    const std::size_t column = before.size() - (before.rfind('\n') + 1) + 1;
    return {
        {}, "line " + std::to_string(line) + ", byte " + std::to_string(column) + ": " + std::string(what)};
}

}

Parsed parse(std::string_view original, const Limits& limits)
{
    if (original.size() > limits.bytes)
        return damaged(original, 0, "the text is too long");
    // Kept for the next text, since fresh memory would cost more than the reading; a giant's is let go then.
    constexpr std::size_t giant = 16u << 20;
    thread_local std::string text; // simdjson looks a little beyond the end
    thread_local simdjson::ondemand::parser parser;
    if (text.capacity() > giant) {
        text = std::string();
        parser = simdjson::ondemand::parser();
    }
    text.reserve(original.size() + simdjson::SIMDJSON_PADDING);
    text = original;

    simdjson::ondemand::document document;
    if (const auto error = parser.iterate(text).get(document))
        return damaged(text, placeOf(error, text), simdjson::error_message(error));
    try {
        Value value = Reader(limits.depth).whole(document);
        if (document.current_location().error() != simdjson::OUT_OF_BOUNDS)
            throw simdjson_error(simdjson::TRAILING_CONTENT);
        return {std::move(value), {}};
    } catch (const simdjson_error& error) {
        return damaged(text, placeOf(error.error(), text, document), error.what());
    }
}

namespace {

// More than any reader takes, and few enough for the stack: a record that holds itself ends here.
constexpr int deepest = 500;

// What is written with a backslash, and the letter behind it.
constexpr std::string_view escaped = "\"\\\b\f\n\r\t";
constexpr std::string_view escapes = "\"\\bfnrt";

void writeEscape(std::string& out, char letter)
{
    constexpr std::string_view hex = "0123456789abcdef";
    out += '\\';
    if (const std::size_t code = escaped.find(letter); code != escaped.npos) {
        out += escapes[code];
        return;
    }
    out += "u00";
    out += hex[std::size_t(letter) / 16];
    out += hex[std::size_t(letter) % 16];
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
