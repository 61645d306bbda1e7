/*
 * Reads the settings from a JSON file when they are first asked for and hands out one shared
 * object, which callers change in place. Changes stay in memory until save_record() writes the
 * whole object; reload() replaces them with what the file says. Each saved value is checked by
 * itself, so a bad one costs only its own setting.
 */
#include "foundation/settings/game_save.h"

#include <utility>

#include "core/files.h"
#include "core/json.h"
#include "core/log.h"
#include "core/text.h"
#include "foundation/screens/mylib.h"

namespace {

constexpr std::string_view file = "save.bin";

// A file may be damaged or from another version: what isn't as it should be keeps its default.
void readTruth(const Value& saved, std::string_view key, bool& setting)
{
    if (const Value value = saved[key]; value.kind() == Value::Kind::boolean)
        setting = value.truth();
}

// Refuses fractions too: for 1 to 3, 2 passes while 2.5 and 4 don't. The range is tested before
// integer() is asked, so a huge number from the file is never converted.
bool isWhole(const Value& value, double lowest, double highest)
{
    return value.kind() == Value::Kind::number && value.number() >= lowest && value.number() <= highest
        && value.number() == value.integer();
}

void write(const cGameSave::Settings& settings)
{
    const std::string text
        = json::write({{"cur_server", Value::list({settings.cur_server[0], settings.cur_server[1]})},
            {"bMusic", settings.bMusic}, {"bSfx", settings.bSfx}, {"bAutoSkill", settings.bAutoSkill},
            {"match_speed", settings.match_speed}, {"serverid", settings.serverid}});
    logging::write(text::format("record file len: %d", {text.size()}));
    if (files::write(file, text))
        logging::write("file saved");
}

cGameSave::Settings read()
{
    cGameSave::Settings settings;
    logging::write("load_record");
    const std::optional<std::string> text = files::read(files::writableFolder() + std::string(file));
    if (!text) {
        logging::write("no save record find !!");
        return settings;
    }
    // Text that can't be parsed loses all settings at once, unlike a single bad value.
    const json::Parsed parsed = json::parse(*text);
    if (!parsed.value) {
        errors::report(std::string(file) + ": " + parsed.error);
        mylib::showAlert("设置文件已损坏，\n已恢复默认设置。");
        write(settings); // the next start has nothing to complain of
        return settings;
    }

    const Value& saved = *parsed.value;
    readTruth(saved, "bMusic", settings.bMusic);
    readTruth(saved, "bSfx", settings.bSfx);
    readTruth(saved, "bAutoSkill", settings.bAutoSkill);
    if (isWhole(saved["match_speed"], 1, 3))
        settings.match_speed = saved["match_speed"].integer();
    if (saved["serverid"].kind() == Value::Kind::text)
        settings.serverid = saved["serverid"].text();
    const Value server = saved["cur_server"];
    // Both numbers are taken or neither, as an area from the file with a default place would point
    // to some other server.
    if (server.size() == 2 && isWhole(server.at(1), 1, 1e6) && isWhole(server.at(2), 1, 1e6))
        settings.cur_server = {server.at(1).integer(), server.at(2).integer()};
    return settings;
}

}

namespace cGameSave {

Settings& settings()
{
    static Settings settings;
    static bool loaded = false;
    // A nested call during read() gets the defaults instead of reading again without end.
    if (!std::exchange(loaded, true)) // first, as what goes wrong in there may ask for them too
        settings = read();
    return settings;
}

void reload()
{
    // Assigns into the same object, so references handed out earlier stay valid and show the new
    // values.
    settings() = read();
}

void save_record()
{
    write(settings());
}

}
