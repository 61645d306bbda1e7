// Turns design tables between their JSON text and the form in which the game stores them.
#include <filesystem>
#include <iostream>
#include <string>
#include <string_view>

#include "core/datafile.h"
#include "core/files.h"
#include "core/json.h"

namespace {

// Converts each table in memory and writes it into the folder under its old name with the other
// extension. JSON text has to parse before it is stored. A table that fails is named on stderr and
// the others still get their turn, but the exit code is then 1; it is 2 when arguments are
// missing.
constexpr std::string_view usage
    = "pack_data TABLE.json... FOLDER      stores each table as FOLDER/TABLE.txt\n"
      "pack_data --unpack TABLE.txt FOLDER  writes the JSON text back\n";

std::optional<std::string> converted(const std::string& bytes, bool unpack, const std::string& file)
{
    if (unpack) {
        const std::optional<std::string> text = datafile::unpack(bytes);
        if (!text)
            std::cerr << file << ": not a stored table, or a damaged one\n";
        return text;
    }
    const json::Parsed parsed = json::parse(bytes);
    // The parse is only a check: what gets packed is the file's own bytes, with their spacing and
    // order of keys.
    if (parsed.value)
        return datafile::pack(bytes);
    std::cerr << file << ": " << parsed.error << "\n";
    return std::nullopt;
}

bool convert(const std::filesystem::path& source, const std::filesystem::path& folder, bool unpack)
{
    const std::optional<std::string> bytes = files::readExact(source);
    if (!bytes) {
        std::cerr << source.string() << ": can't be read\n";
        return false;
    }
    const std::optional<std::string> result = converted(*bytes, unpack, source.string());
    const std::filesystem::path target
        = folder / source.filename().replace_extension(unpack ? ".json" : ".txt");
    // An empty result has been reported by converted() already, so only a failed write is named
    // here.
    if (result && !files::writeExact(target, *result)) {
        std::cerr << target.string() << ": can't be written\n";
        return false;
    }
    return result.has_value();
}

}

int main(int count, char** arguments)
{
    const bool unpack = count > 1 && std::string_view(arguments[1]) == "--unpack";
    const int first = unpack ? 2 : 1;
    if (count < first + 2) {
        std::cerr << usage;
        return 2;
    }
    bool done = true;
    // convert() stands left of the && so that it still runs after an earlier table has failed.
    for (int n = first; n < count - 1; ++n)
        done = convert(arguments[n], arguments[count - 1], unpack) && done;
    return done ? 0 : 1;
}
