// How the design tables are loaded, and what screens ask of them.
#include "foundation/data/global_data.h"

#include <vector>

#include <gmock/gmock.h>

#include "core/bridge.h"
#include "core/log.h"
#include "foundation/data/offers.h"
#include "foundation/data/support_tables.h"
#include "foundation/data/table_cells.h"
#include "foundation/data/user_table_manager.h"
#include "match/simulation/tables.h"

namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;

class GlobalData : public TablesTest { };

TEST_F(GlobalData, CampaignPlayersJoinTheOthersButNotTheCatalogue)
{
    table("player_data", R"({"100001": {"name": "林跃"}})");
    // 100001 stands in both tables and keeps the name from player_data; 110002 is added. That
    // makes two players in the joined table and one in player_only_data.
    table("playerlist_pve", R"({"100001": {"name": "影子"}, "110002": {"name": "张飞"}})");
    global_data::load();

    EXPECT_EQ(global_data::player_data["100001"]["name"].text(), "林跃");
    EXPECT_EQ(global_data::player_data["110002"]["name"].text(), "张飞");
    EXPECT_TRUE(global_data::player_data.is(global_data::all_data[global_data::DATA::player_data]));
    EXPECT_EQ(global_data::player_only_data.size(), 1u);
    EXPECT_TRUE(global_data::playerlist_pve.isNone());
    EXPECT_EQ(global_data::all_data[102].size(), 2u);
}

TEST_F(GlobalData, ATableIsTheSameUnderAllItsNames)
{
    table("salary", R"({"1": {"salary_cap": 50}})");
    global_data::load();
    const Value kept = global_data::salary;
    // A Value is a handle, so writing through kept reaches the table under its other names. The
    // next load() builds new tables and leaves the old one, note included, to whoever still holds
    // it.
    kept["1"].set("note", 7);
    EXPECT_EQ(global_data::salarycap["1"]["note"].number(), 7);
    EXPECT_EQ(global_data::all_data[39]["1"]["note"].number(), 7);

    global_data::load();
    EXPECT_FALSE(global_data::salarycap["1"].has("note"));
    EXPECT_EQ(kept["1"]["note"].number(), 7);
}

TEST_F(GlobalData, ForbiddenWordsArePlainTexts)
{
    // One-character entries such as "a" and "%" are dropped, while "-" stays and is stored as
    // "%-". Only the hyphen is escaped: "[0-9]+" becomes "[0%-9]+".
    table("censor", R"({"FORBIDDEN": {"TEXT": ["a", "", "坏词", "x-y", "%", "b", "[0-9]+", "-"]}})");
    global_data::load();
    std::vector<std::string> words;
    for (const Value& word : global_data::censor["FORBIDDEN"]["TEXT"])
        words.push_back(word.text());
    EXPECT_THAT(words, ElementsAre("坏词", "x%-y", "[0%-9]+", "%-"));

    // Matching ignores case. A text in which a word is found comes back in lower case, but one
    // without a match is returned as it was; the digits that remain there show that "[0-9]+" is no
    // pattern.
    EXPECT_EQ(global_data::withoutForbiddenWords("大X-Y王"), "大王");
    EXPECT_EQ(global_data::withoutForbiddenWords("A坏词B坏词"), "ab");
    EXPECT_EQ(global_data::withoutForbiddenWords("Xy123%."), "Xy123%.");
}

TEST_F(GlobalData, SkillsWithoutSkeletonAreRestrictedOnTheCourtOnly)
{
    // Only 500001 meets every condition for -1: no skeleton for its player, pos_restrict 0 and
    // ball_owner 0. 500002 has a skeleton in player124.bin, named by the last digits of 100124;
    // 500003 keeps its own 2, and 500004 has ball_owner 1.
    table("skill", R"({
        "500001": {"binding": 100123, "pos_restrict": 0, "ball_owner": 0, "is_shoot": 0},
        "500002": {"binding": 100124, "pos_restrict": 0, "ball_owner": 0, "is_shoot": 0},
        "500003": {"binding": 100125, "pos_restrict": 2, "ball_owner": 0, "is_shoot": 0},
        "500004": {"binding": 100125, "pos_restrict": 0, "ball_owner": 1, "is_shoot": 0}})");
    pack("player124.bin", "");
    global_data::load();
    std::vector<double> restrictions;
    for (const Value& skill : global_data::activeSkill_data)
        restrictions.push_back(skill["pos_restrict"].number());
    EXPECT_THAT(restrictions, ElementsAre(-1, 0, 2, 0));
    // The simulation's tables keep the 0; the -1 must not reach them.
    EXPECT_EQ(global_data::matchTables()->activeSkills.at(500001).posRestrict, 0);
}

TEST_F(GlobalData, AMissingTableIsNamedAndWhatWasLoadedStays)
{
    table("player_data", R"({"100001": {"name": "林跃"}})");
    global_data::load();

    // This table is sound, so if a failing load() replaced anything before it threw, 高山 would show
    // up at the end.
    table("player_data", R"({"100001": {"name": "高山"}})");
    for (const std::string file : {"censor", "general_player_mapping"}) {
        pack(file + ".txt", "damaged");
        files::forget();
        try {
            global_data::load();
            FAIL() << "loaded without " << file;
        } catch (const global_data::MissingTable& error) {
            EXPECT_THAT(error.what(), HasSubstr(file + ".txt"));
        }
        // Repairs this table so that the next round can fail only on the next name, and the last
        // load() only on player_data, which is a list by then.
        table(file, R"({"FORBIDDEN": {"TEXT": []}})");
    }
    table("player_data", "[1, 2]");
    EXPECT_THROW(global_data::load(), global_data::MissingTable);
    EXPECT_TRUE(global_data::loaded());
    EXPECT_EQ(global_data::player_data["100001"]["name"].text(), "林跃");
}

TEST_F(GlobalData, HostileTablesAreNothing)
{
    // Both texts are well-formed JSON; it is the depth of 5000 and the 70 MiB of spaces (70u <<
    // 20) that must be refused, with none as the result.
    table("deep", std::string(5000, '[') + std::string(5000, ']'));
    table("long", "[" + std::string(70u << 20, ' ') + "]");
    EXPECT_TRUE(global_data::load_datafile("deep.txt").isNone());
    EXPECT_TRUE(global_data::load_datafile("long.txt").isNone());
}

TEST_F(GlobalData, GeneralsAreFoundByTheirCard)
{
    table("general_player_mapping", R"({"7": {"player_id": 100045, "sanguo": "魏延"}})");
    global_data::load();
    // The mapping is turned round: row 7 has player_id 100045, so 100045 leads to 7, a number
    // although the row's key was text.
    EXPECT_EQ(global_data::player_general_mapping_data["100045"], Value(7));
}

TEST_F(GlobalData, SchedulesAreKeptOnceTheyAreThere)
{
    global_data::load();
    // An absent schedule is not remembered as absent: the file added afterwards is found without
    // another load(), and from then on the same object is returned.
    EXPECT_TRUE(global_data::data_match_schedule().isNone());
    table("team_schedule31", R"({"1001": {"HOME": 3}})");
    const Value schedule = global_data::data_match_schedule();
    EXPECT_EQ(schedule["1001"]["HOME"].number(), 3);
    EXPECT_TRUE(global_data::data_match_schedule().is(schedule));
}

TEST_F(GlobalData, DesignersHearOfRoadsThatTheMapLacks)
{
    // A road's name joins both ids, the smaller first, and the map may add a suffix: 1002 to 1001
    // gives 10011002, which is there, and 1002 to 1003 gives 10021003, which is not.
    table("sanguo_stage", R"({"1002": {"stronghold": "1001,1003"}})");
    pack("sanguoMap.tmx",
        R"(<map><objectgroup name="1"><object id="3" name="10011002_a" x="1"/></objectgroup></map>)");
    bridge::settings().debugVersion = true;
    std::vector<std::string> lines;
    logging::setListener([&](std::string_view line) { lines.emplace_back(line); });
    global_data::load();
    // The listener holds the local lines by reference, so it has to go before the test ends.
    logging::setListener({});
    bridge::reset();
    EXPECT_THAT(lines, Contains("sanguo city map :10011002 true"));
    EXPECT_THAT(lines, Contains("三国 tile map 没有以下城池／关卡:10021003"));
}

TEST(DataHelpers, PricesBeyondTheTableAreTheHighest)
{
    // For 7 the answer is 40 from row 2, not 20 from the last row. In the other table row 2 has no
    // price, so it gets the highest, 5; with no table the price is 0.
    const Value rising{{"1", {{"note", 9}, {"gold_buying", 10}}}, {"2", {{"gold_buying", 40}}},
        {"3", {{"gold_buying", 20}}}};
    const Value other{{"1", {{"Cost", 5}}}, {"2", {{"num", 3}}}};
    struct Case {
        double n;
        const Value& table;
        double price;
    };
    const Value none;
    for (const auto& [n, prices, price] : {Case{1, rising, 10}, Case{3, rising, 20}, Case{7, rising, 40},
             Case{1, other, 5}, Case{2, other, 5}, Case{4, none, 0}})
        EXPECT_EQ(global_data::diamondBuyingCost(n, prices), price) << n;
}

TEST(DataHelpers, PicturesOfOthersAreShared)
{
    EXPECT_EQ(global_data::convertTacticsID(301), 301);
    EXPECT_EQ(global_data::convertTacticsID(302), 101);
    EXPECT_EQ(global_data::convertPlayerID4LoadTexture(119999), 119999);
    // Here 20000 is taken off the id, while 119999 still keeps its own picture.
    EXPECT_EQ(global_data::convertPlayerID4LoadTexture(120045), 100045);
    for (const double type : {0, 1, 4, 11})
        EXPECT_EQ(global_data::getCurrencyIconByType(type), "Icon-Gold-ip.png") << type;
    EXPECT_EQ(global_data::getCurrencyIconByType(18), "Icon-Conference-Currency-Liveness-ip.png");
}

TEST_F(GlobalData, CellsListThingsInTheirPlacesAndRowsHaveTheOrderOfTheirIds)
{
    const Value things = global_data::cells("406014,,406015");
    ASSERT_EQ(things.size(), 3u);
    EXPECT_EQ(things.at(3).text(), "406015");
    EXPECT_EQ(global_data::cells(406014).at(1).number(), 406014);
    EXPECT_TRUE(global_data::cells("").empty());

    std::string order;
    // Ids are ordered as numbers; as texts "10" would come before "2" and give "acb".
    for (const auto& [id, row] : global_data::inOrder({{"10", "c"}, {"2", "b"}, {"1", "a"}}))
        order += row.text();
    EXPECT_EQ(order, "abc");
}

TEST_F(GlobalData, PlayersKnowTheirSkillsAndEvolvingItems)
{
    table("skill", R"({"500001": {"binding": 100229, "is_shoot": 1}})");
    table("gp_player_data", R"({"410001": {"relation_id": 100013}, "410002": {"relation_id": 100013}})");
    // The index from players to skills must be built anew after each load(): a row kept from the
    // first round would fail is() in the second, since the tables are new objects.
    for (int update = 0; update < 2; ++update) { // which brings new tables
        global_data::load();
        const Value skill = UserTableManager::getPlayerToSkill()["100229"];
        EXPECT_EQ(skill["id"], Value("500001"));
        EXPECT_TRUE(skill.is(global_data::activeSkill_data["500001"]));
    }

    const Value items = UserTableManager::getPlayerToGP()[100013];
    ASSERT_EQ(items.size(), 2u);
    EXPECT_EQ(items.at(2)["key"].text(), "410002");
}

}
