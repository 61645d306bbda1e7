// The game's own assets: layouts have room for what they say, and what tables name is there.
#include <functional>
#include <map>
#include <set>

#include <gmock/gmock.h>

#include "core/files.h"
#include "core/text.h"
#include "facts.h"
#include "layouts.h"
#include "lists.h"
#include "sounds.h"
#include "style.h"
#include "tables/rows.h"

namespace {

using testing::HasSubstr;

const std::string assets = PROJECT_DIR "/assets";

TEST(Assets, LayoutsHaveRoomForAllThatStandsInThem)
{
    style::load(assets + "/pictures/style/palette.json");
    for (const Product& layout : layouts::products(assets))
        for (const PackageFile& file : layout.make())
            EXPECT_EQ(file.remarks, "");
}

// Every text in a table's rows, whatever lists it stands in.
void forEachText(const Value& value, const std::function<void(std::string_view)>& visit)
{
    if (value.kind() != Value::Kind::text) {
        for (const Value& item : value)
            forEachText(item, visit);
        return;
    }
    const std::string joined = value.text();
    for (const std::string_view part : text::split(joined, ","))
        visit(part);
}

TEST(Assets, PicturesAndSoundsOfTheTablesAreThere)
{
    std::set<std::string> there, missing;
    for (const auto& [name, fact] : readPictureFacts(assets))
        there.insert(name.substr(name.rfind('/') + 1)); // screens know the folder
    for (const Product& sound : sounds::products(assets))
        there.insert(sound.name);
    const auto need = [&](const std::string& name) {
        if (!there.contains(name))
            missing.insert(name);
    };

    for (const tables::Table& table : tables::readColumns(assets + "/tables/columns.txt")) {
        const auto file = files::readExact(assets + "/tables/" + table.file + ".tsv");
        const Value rows = tables::readRows(table, file.value_or("id\n")).rows;
        forEachText(rows, [&](std::string_view text) {
            if (text.ends_with(".png"))
                need(std::string(text));
        });
        for (const auto& [id, row] : rows.fields()) {
            if (table.name == "skill_fx")
                need(row["SOUND"].text() + ".wav");
            if (table.name == "military")
                need(std::string(id) + ".wav");
            // Sparring partners, from 120000 on, show the faces of those whom they imitate.
            if (table.name == "player_data" || (table.name == "playerlist_pve" && id < "120000"))
                need("jrvhead_ip_" + std::string(id) + ".png");
        }
    }
    EXPECT_THAT(missing, testing::IsEmpty());
}

// Three lists know the generals: by the wrong number one of the great beauties would get a beard.
TEST(Assets, GeneralsLookLikeThemselves)
{
    std::map<std::string, Value> rows;
    for (const tables::Table& table : tables::readColumns(assets + "/tables/columns.txt"))
        if (table.file == "general_player_mapping" || table.file == "item")
            rows[table.file]
                = tables::readRows(table, *files::readExact(assets + "/tables/" + table.file + ".tsv")).rows;
    const Value looks = lists::read(assets + "/pictures/campaign.json")["generals"];
    for (const auto& [id, general] : rows["general_player_mapping"].fields()) {
        EXPECT_EQ(looks[id]["name"], general["sanguo"]) << id;
        const std::string soul = rows["item"][500'000 + Value(id).integer()]["DESCRIBE"].text();
        EXPECT_THAT(soul, HasSubstr(looks[id]["woman"].truth() ? "她的技能" : "他的技能")) << id;
    }
}

}
