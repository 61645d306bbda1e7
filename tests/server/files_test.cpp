// What the server's files say, against the messages and the design tables.
#include <algorithm>
#include <filesystem>
#include <map>
#include <regex>

#include "core/files.h"
#include "server/patterns.h"
#include "server/support.h"

namespace {

// The tables in which the ids of a field are to be found.
const std::map<std::string_view, std::vector<const char*>> tablesOf{
    {"role_template_id", {"player_data"}},
    {"equip_template_id", {"equip"}},
    {"tactics_id", {"tactics"}},
    {"skill_template_id", {"active_skill", "passive_skill", "military"}},
    {"item_template_id", {"item", "equip", "player_data"}},
    {"item_id", {"item", "equip", "player_data", "currency", "god_component"}},
    {"res_id", {"item", "equip", "player_data", "currency", "god_component"}},
};

// Fields without an entry in the map pass, and so do ids that aren't numbers and 0, which stands
// for none. Otherwise one table that has the id is enough: an item_id may be found in any of five.
bool isKnown(std::string_view field, const Value& id)
{
    const auto tables = tablesOf.find(field);
    if (tables == tablesOf.end() || id.kind() != Value::Kind::number || id == Value(0))
        return true;
    return std::ranges::any_of(
        tables->second, [&](const char* name) { return table(name).has(id.number()); });
}

// Checks the fields of a record, then goes into the parts of whatever it is, so that ids are found
// at any depth. A failed check doesn't stop the walk, and one run shows all unknown ids.
void expectKnownIds(const Value& value)
{
    if (value.kind() == Value::Kind::record) {
        for (const auto& [field, id] : value.fields())
            EXPECT_TRUE(isKnown(field, id)) << field << " " << id.text();
    }
    for (const Value& part : value)
        expectKnownIds(part);
}

struct FilesTest : WorldTest { };

}

TEST_F(FilesTest, NameWhatTheTablesHold)
{
    for (const char* folder : {"start/world", "start/newcomer", "start/grown"})
        expectKnownIds(server::readFolder(std::string(PROJECT_DIR "/server/") + folder));
}

TEST_F(FilesTest, EveryRefusalHasItsSentence)
{
    // The numbers are read from the source text of the enumeration. The pattern wants a number
    // that begins with 1 to 9 and has a comma after it, so 0, which is no refusal, is left out.
    // The text has to outlive the search, as the matches point into it.
    const std::string names = files::readExact(PROJECT_DIR "/server/refusal.h").value();
    const std::regex code(" = ([1-9][0-9]*),");
    for (std::sregex_iterator found(names.begin(), names.end(), code), end; found != end; ++found)
        EXPECT_TRUE(table("result").has(found->str(1))) << found->str(1);
}

TEST(Patterns, TakeValuesFromTheMoment)
{
    // A text that begins with $ is replaced by what the function gives for the name after it, also
    // within lists. Other values stay as they are.
    const Value filled = server::fill({{"id", "$token"}, {"list", Value::list({"$now", 5})}, {"name", "x"}},
        [](std::string_view name) { return "the " + std::string(name); });
    EXPECT_EQ(json::write(filled), R"({"id":"the token","list":["the now",5],"name":"x"})");
    // Dots divide the path, and positions in lists begin at 1, so list.2 is the 5. A path that
    // leads nowhere gives an empty value.
    EXPECT_EQ(server::part(filled, "list.2"), Value(5));
    EXPECT_FALSE(server::part(filled, "absent.2"));
}
