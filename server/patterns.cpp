/*
 * Loads JSON files into one record, copies patterns while replacing their "$" texts, and walks
 * down to a part of a value by a dotted path.
 */
#include "server/patterns.h"

#include <filesystem>
#include <stdexcept>

#include "core/files.h"
#include "core/json.h"
#include "core/text.h"

namespace server {

Value readFolder(const std::string& folder)
{
    const Value files = Value::record();
    for (const auto& file : std::filesystem::directory_iterator(folder)) {
        const json::Parsed parsed = json::parse(files::readExact(file.path()).value_or(""));
        if (!parsed.value)
            throw std::runtime_error(file.path().string() + ": " + parsed.error);
        files.set(file.path().stem().string(), *parsed.value);
    }
    return files;
}

// Lists and records are built anew at each level, so the pattern itself stays as it was and can be
// filled again. Names of fields are copied without a look for "$".
Value fill(const Value& pattern, const Moment& moment)
{
    // The callback gets the text without its "$": "$now-86400" arrives as "now-86400", so the
    // subtraction is left to it.
    if (pattern.kind() == Value::Kind::text && pattern.bytes().starts_with('$'))
        return moment(pattern.bytes().substr(1));
    if (pattern.kind() == Value::Kind::list) {
        const Value list = Value::list();
        for (const Value& item : pattern)
            list.push(fill(item, moment));
        return list;
    }
    if (pattern.kind() == Value::Kind::record) {
        const Value record = Value::record();
        for (const auto& [name, value] : pattern.fields())
            record.set(name, fill(value, moment));
        return record;
    }
    return pattern;
}

Value part(Value whole, std::string_view path)
{
    if (path.empty())
        return whole;
    for (const std::string_view step : text::split(path, "."))
        whole
            = whole.kind() == Value::Kind::list ? whole.at(std::size_t(Value(step).integer())) : whole[step];
    return whole;
}

}
