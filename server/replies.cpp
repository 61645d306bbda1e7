/*
 * Turns stored patterns into answers. The constructor gathers the messages of a folder's .json
 * files in one map; `fields` finds a message there and lets `fill` build the answer anew, with the
 * placeholders replaced, so one pattern serves for many requests.
 */
#include "server/replies.h"

#include <filesystem>
#include <stdexcept>

#include "core/files.h"
#include "core/json.h"

namespace {

constexpr std::string_view fromRequest = "request.";

Value field(Value record, std::string_view path)
{
    // Follows one name per round: "user.id" takes `user` from the record, then `id` from that. An
    // empty path gives the record itself.
    while (!path.empty()) {
        const std::size_t dot = path.find('.');
        record = record[path.substr(0, dot)];
        path = dot == std::string_view::npos ? "" : path.substr(dot + 1);
    }
    return record;
}

Value fill(const Value& pattern, const Value& request, const Replies::Moment& moment)
{
    if (pattern.kind() == Value::Kind::text && pattern.bytes().starts_with('$')) {
        const std::string_view name = pattern.bytes().substr(1);
        return name.starts_with(fromRequest) ? field(request, name.substr(fromRequest.size())) : moment(name);
    }
    if (pattern.kind() == Value::Kind::list) {
        Value list = Value::list();
        for (const Value& item : pattern)
            list.push(fill(item, request, moment));
        return list;
    }
    if (pattern.kind() == Value::Kind::record) {
        Value record = Value::record();
        for (const auto& [name, value] : pattern.fields())
            record.set(name, fill(value, request, moment));
        return record;
    }
    return pattern;
}

}

Replies::Replies(const std::string& folder)
{
    for (const auto& entry : std::filesystem::directory_iterator(folder)) {
        if (entry.path().extension() == ".json")
            load(entry.path());
    }
}

void Replies::load(const std::string& path)
{
    const json::Parsed parsed = json::parse(files::readExact(path).value_or(""));
    if (!parsed.value)
        throw std::runtime_error(path + ": " + parsed.error);
    // A message that stands in two files keeps the fields read last, and the order of a directory
    // walk is unspecified.
    for (const auto& [message, fields] : parsed.value->fields())
        messages[std::string(message)] = fields;
}

Value Replies::fields(const std::string& message, const Value& request, const Moment& moment) const
{
    const auto found = messages.find(message);
    return found == messages.end() ? Value() : fill(found->second, request, moment);
}

void Replies::set(const std::string& message, const Value& fields)
{
    // Replaces what a file gave for the message; the copy keeps later changes by the caller out of
    // it.
    messages[message] = fields.copy();
}
