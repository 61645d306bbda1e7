// The test server's reply files against the messages.
#include <algorithm>
#include <filesystem>
#include <map>

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "core/files.h"
#include "core/json.h"
#include "core/messages.h"
#include "foundation/data/global_data.h"
#include "server/replies.h"

namespace {

// The tables in which the ids of a field are to be found.
const std::map<std::string_view, std::vector<const char*>> tablesOf{
    {"role_template_id", {"player_data.txt"}},
    {"equip_template_id", {"equip.txt"}},
    {"tactics_id", {"tactics.txt"}},
    {"skill_template_id", {"skill.txt", "passiveskill.txt", "military.txt"}},
    {"item_template_id", {"item.txt", "equip.txt", "player_data.txt"}},
    {"item_id", {"item.txt", "equip.txt", "player_data.txt", "currency.txt"}},
};

bool isKnown(std::string_view field, const Value& id)
{
    const auto tables = tablesOf.find(field);
    if (tables == tablesOf.end() || id.kind() != Value::Kind::number || id == Value(0))
        return true;
    return std::any_of(tables->second.begin(), tables->second.end(), [&](const char* table) {
        static std::map<std::string, Value> loaded;
        const Value rows = loaded.try_emplace(table, global_data::load_datafile(table)).first->second;
        return rows.has(id.number());
    });
}

// Checks the fields of a record and then calls itself for the parts of the value, so that ids deep
// inside lists of records are reached too. A failure is reported with field and id, and the search
// goes on.
void expectKnownIds(const Value& value)
{
    if (value.kind() == Value::Kind::record) {
        for (const auto& [field, id] : value.fields())
            EXPECT_TRUE(isKnown(field, id)) << field << " " << id.text();
    }
    for (const Value& part : value)
        expectKnownIds(part);
}

}

TEST(Replies, NameWhatTheTablesHold)
{
    // The files are started on the built kit before the first table is loaded from it.
    files::start(BUILD_DIR "/kit", testing::TempDir() + "replies");
    for (const auto& file : std::filesystem::directory_iterator(PROJECT_DIR "/server/replies"))
        expectKnownIds(*json::parse(*files::readExact(file.path())).value);
}

TEST(Replies, FitTheirMessages)
{
    // A catalogue of its own, filled from the files that proto_list.txt names. The test stops at
    // the first one that can't be registered, since messages would be missing afterwards.
    messages::Catalogue catalogue;
    const Value names = *json::parse(*files::readExact(BUILD_DIR "/kit/proto_list.txt")).value;
    for (const Value& name : names)
        ASSERT_TRUE(catalogue.registerFile(*files::readExact(BUILD_DIR "/kit/" + name.text())));

    const std::string folder = PROJECT_DIR "/server/replies";
    const Replies replies(folder);
    for (const auto& file : std::filesystem::directory_iterator(folder)) {
        const Value records = *json::parse(*files::readExact(file.path())).value;
        for (const auto& [message, pattern] : records.fields()) {
            // The patterns are resolved against an empty request, and each value of the moment is
            // given as 1. What comes out must still fit the types of the message, or encode
            // throws.
            const Value fields = replies.fields(
                std::string(message), Value::record(), [](std::string_view) { return Value(1); });
            EXPECT_NO_THROW(catalogue.encode(message, fields)) << message;
        }
    }
}

TEST(Replies, TakeValuesFromTheRequestAndTheMoment)
{
    Replies replies(PROJECT_DIR "/server/replies");
    // One reply with each kind of value. "$request.team.id" follows the path into the request and
    // gives 7, "$now" is asked of the function by its name without the sign, and "$request.absent"
    // becomes null. The plain 5 and "x" stay as they are.
    replies.set("a.BRes",
        {{"id", "$request.team.id"}, {"list", Value::list({"$now", "$request.absent", 5})}, {"name", "x"}});
    const Value fields = replies.fields(
        "a.BRes", {{"team", {{"id", 7}}}}, [](std::string_view name) { return "the " + std::string(name); });
    EXPECT_EQ(json::write(fields), R"({"id":7,"list":["the now",null,5],"name":"x"})");
    // A message that no reply file knows gives an empty value instead of an error.
    EXPECT_FALSE(replies.fields("a.Unknown", {}, {}));
}
