// The rows in assets/tables/ against the list of columns, and how rows are read.
#include "tables/rows.h"

#include <algorithm>

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "core/datafile.h"
#include "core/json.h"
#include "core/support_files.h"
#include "foundation/data/global_data.h"

namespace {

using tables::Rows;
using tables::Table;

// Checks the packaged tables against their list of columns and against each other, then the reader
// itself with small tables written by the tests. The asset tests read rows through rowsOf, or
// through allRows where a season's own rows have to be laid over the common ones. They hold texts,
// prices and references in one table against the values in another, so a change to a single table
// can fail here. The TableRows tests go through a written columns.txt and look at the values, the
// error messages and the list of problems.
const std::string folder = PROJECT_DIR "/assets/tables/";

std::vector<Rows> allRows(const std::vector<Table>& list, const std::string& season)
{
    std::vector<Rows> all;
    for (const Table& table : list) {
        // A missing file is a failure only for a table that has both a number above 0 and columns.
        if (const auto text = files::readExact(folder + table.file + ".tsv"))
            all.push_back(tables::readRows(table, *text));
        else if (table.number > 0 && !table.columns.empty())
            ADD_FAILURE() << table.file << ".tsv is missing";
        // A season's file holds only what differs: its rows are set by id over the common ones.
        // This has to follow the push above, since all.back() is the table they go to.
        if (const auto own = files::readExact(folder + season + "/" + table.file + ".tsv"))
            for (const auto& [id, row] : tables::readRows(table, *own).rows.fields())
                all.back().rows.set(id, row);
    }
    return all;
}

TEST(AssetTables, FitTheListOfColumnsAndEachOther)
{
    const std::vector<Table> list = tables::readColumns(folder + "columns.txt");
    for (const std::string season : {"", "XMAS", "NewYear", "Review"})
        for (const std::string& problem : tables::problems(allRows(list, season)))
            ADD_FAILURE() << season << " " << problem;
}

Value rowsOf(std::string_view file)
{
    const std::vector<Table> list = tables::readColumns(folder + "columns.txt");
    const auto table = std::ranges::find(list, file, &Table::file);
    return tables::readRows(*table, files::readExact(folder + table->file + ".tsv").value()).rows;
}

TEST(AssetTables, WhoSweepsWithoutTicketsReadsWhatEachCosts)
{
    // Taken as text, because it is looked for as it stands within the sentence, colour marks
    // included.
    const std::string price = rowsOf("initail")["SWEEP_TICKET_DIAMONDS"]["value"].text();
    EXPECT_THAT(rowsOf("game_text")["SWEEP_CHALLENGE_TIMES"]["TEXT"].text(),
        testing::HasSubstr("每张[fdc300]" + price + "[-]钻石"));
}

TEST(AssetTables, ATacticIsCounteredByThoseThatCounterIt)
{
    // Each relation is spread over two columns, ending in 1 and 2, and either may name the other
    // tactic.
    const auto names = [](const Value& tactic, const std::string& column, std::string_view other) {
        return tactic[column + "1"].text() == other || tactic[column + "2"].text() == other;
    };
    // Each ordered pair is compared, so the relation is checked both ways: if tactic 1 names 2
    // under suppress_id, 2 has to name 1 under restrained_id, and if it doesn't, 2 must not
    // either.
    const Value tactics = rowsOf("tactics");
    for (const auto& [id, tactic] : tactics.fields())
        for (const auto& [other, rival] : tactics.fields())
            EXPECT_EQ(names(tactic, "suppress_id", other), names(rival, "restrained_id", id))
                << id << " against " << other;
}

TEST(AssetTables, ANewLevelPromisesWhatOpensThen)
{
    const Value unlocks = rowsOf("unlock");
    for (const auto& [level, row] : rowsOf("levelup_prompt").fields())
        for (const auto& [id, unlock] : unlocks.fields()) {
            const std::string text = row["detail"].text(), name = unlock["content"].text();
            // Levels still to go: something that opens at 12 is 2 away in the prompt of level 10.
            const int away = unlock["level"].integer() - Value(level).integer();
            // Two wordings are recognised. One says that the thing is open now, so its level has
            // to be this one.
            if (text.starts_with(name + "已开放")) {
                EXPECT_EQ(away, 0) << level << ": " << text;
            } else if (text.ends_with("开放" + name + "。")) {
                // The other says how many levels are missing, and the whole sentence is compared,
                // number included. Prompts in neither wording pass unchecked.
                EXPECT_EQ(text, "再升" + std::to_string(away) + "级，就能开放" + name + "。") << level;
            }
        }
}

bool isDropped(const Value& thing)
{
    // Read at the first call and then kept, since the tests below ask for one thing after another.
    static const Value packages = rowsOf("drop_package");
    // Things are compared as values, so callers turn the text of a row's id into a number first.
    for (const auto& [id, package] : packages.fields())
        if (const Value things = package["item_id"];
            std::find(things.begin(), things.end(), thing) != things.end())
            return true;
    return false;
}

TEST(AssetTables, FragmentsAreWhereTheGameSendsForThem)
{
    constexpr int lastRankOfScouts = 4, topRanks = 8; // these come with an event
    for (const auto& [id, player] : rowsOf("player_data").fields()) {
        const int rank = player["rank_id"].integer();
        const std::string from = player["from"].text();
        // A 6 anywhere in the text counts, and then the rank may be 4 at most.
        if (from.find('6') != std::string::npos) {
            EXPECT_LE(rank, lastRankOfScouts) << id << ": scouts don't find him";
        } else if (rank < topRanks && from.empty()) {
            // With no source named, some package has to hold him. Rank 7 is still checked, rank 8
            // no longer.
            EXPECT_TRUE(isDropped(Value(id).number())) << id << " can't be had";
        }
    }
    for (const auto& [id, exchange] : rowsOf("fragment_exchange").fields())
        EXPECT_TRUE(isDropped(Value(id).number())) << id << ", for which five others can be had";
}

// Screens show what a level adds to each attribute, matches go by one number for all. Players read whole
// ones.
TEST(AssetTables, StrengtheningAddsInMatchesWhatScreensShow)
{
    constexpr int god = 7;
    for (const auto& [id, piece] : rowsOf("equip").fields())
        for (const char* const attribute :
            {"dunk", "disturb", "pass", "point2", "point3", "dribble", "rebound", "steal", "block"})
            if (piece["type_id"].integer() < god && piece[attribute].number() > 0) {
                // Only attributes that the piece has are compared. The one number in value has to
                // equal each of them, so a piece can't gain 3 in one attribute and 4 in another.
                const Value gain = piece[std::string(attribute) + "_value"];
                EXPECT_EQ(gain, piece["value"]) << id << " " << attribute;
                // A gain of 2.5 fails here, as it differs from its own whole number.
                EXPECT_TRUE(gain.integer() > 0 && gain == Value(gain.integer())) << id << " " << attribute;
            }
}

// Or else everybody strengthens what he is about to sell.
TEST(AssetTables, StrengtheningCostsAsMuchAsItSellsFor)
{
    constexpr int god = 7;
    // Rows go by grade, and gold lists the costs of the steps. Each is compared, so the cheapest
    // step of a grade limits what its pieces may sell for.
    const Value steps = rowsOf("strength");
    for (const auto& [id, piece] : rowsOf("equip").fields())
        for (const Value& gold : steps[piece["grade"]]["gold"])
            EXPECT_TRUE(piece["type_id"].integer() == god || piece["sell_strength"].number() <= gold.number())
                << id;
}

TEST(AssetTables, AMissionPaysNoMoreThanItsTwoPlacesShow)
{
    for (const char* const missions : {"main_task", "daily_task"})
        for (const auto& [id, mission] : rowsOf(missions).fields()) {
            // An item counts as one kind and so does each amount above 0: an item with gold and
            // diamonds makes 3 and fails.
            int kinds = !mission["item"].text().empty();
            for (const char* const amount : {"Team_EXP", "Gold", "Diamond"})
                kinds += mission[amount].number() > 0;
            EXPECT_LE(kinds, 2) << id;
        }
}

// Reads tables that the test writes itself. The single table is called prices, the name that error
// messages then begin with, and its columns are given as indented lines under it.
class TableRows : public FilesTest {
protected:
    // Reads rows of a table that has these columns.
    Value read(const std::string& columns, const std::string& text)
    {
        pack("columns.txt", "1 prices\n" + columns);
        list = tables::readColumns(folder + "package/columns.txt");
        return tables::readRows(list.front(), text).rows;
    }

    // Gives the message of the failure, or an empty text if the rows were read without one, which
    // then fails the comparison. Exceptions other than runtime_error pass through.
    std::string error(const std::string& columns, const std::string& text)
    {
        try {
            read(columns, text);
        } catch (const std::runtime_error& failure) {
            return failure.what();
        }
        return "";
    }

    std::vector<Table> list;
};

TEST_F(TableRows, HoldWhatTheirColumnsSay)
{
    // The heading has the columns in another order than the list, so cells have to be matched by
    // name. Rows may also end early, as the third does.
    const Value rows = read(" cost number\n names [text]\n item, more number,number\n plays.in [[number]]\n",
        "id\tnames\tcost\titem\tplays.in\n"
        "# the first one\n"
        "1\ta|b\\|c\\n\t2.5\t7\t1,2|3\n"
        "2\t{1..10}级{5..50}%\t\t\n"
        "3\tfirst\t4\n"
        "\tsecond\n");
    // A bar parts the entries of a list and a backslash takes that meaning from it, so the cell
    // gives two names and not three. The dot in plays.in makes an object within the row.
    EXPECT_EQ(rows["1"],
        *json::parse(R"({"names": ["a", "b|c\n"], "cost": 2.5, "item": "7", "plays": {"in": [[1, 2], [3]]}})")
             .value);
    // An empty cell leaves a number out, but gives an empty text where the column holds text.
    EXPECT_FALSE(rows["2"].has("cost"));
    EXPECT_EQ(rows["2"]["item"], Value(""));
    // Both ranges advance together over ten entries, the second by 5 each time, so the third entry
    // has 3 and 15. Entries count from 1.
    EXPECT_EQ(rows["2"]["names"].size(), 10u);
    EXPECT_EQ(rows["2"]["names"].at(3).text(), "3级15%");
    // A line without an id continues the row above it: its name joins the list of row 3.
    EXPECT_EQ(rows["3"]["names"], Value::list({"first", "second"}));
}

TEST_F(TableRows, NameTheLineOfAMistake)
{
    EXPECT_EQ(error(" cost number\n", "id\tprice\n"), "prices.tsv:1: the table has no column \"price\"");
    EXPECT_EQ(
        error(" cost number\n", "id\tcost\n1\t5\n2\tfive\n"), "prices.tsv:3: cost: \"five\" is no number");
    // The second of two equal ids is the one reported.
    EXPECT_EQ(error(" cost number\n", "id\tcost\n1\t5\n1\t6\n"), "prices.tsv:3: the row 1 is there twice");
    EXPECT_EQ(error(" item number,number\n", "id\titem\n1\t5,x\n"), "prices.tsv:2: item: \"x\" is no number");
}

TEST_F(TableRows, MissWhatOthersReferTo)
{
    // The club table demands a row 3, and its players refer to rows of the table player.
    pack("columns.txt", "1 club\n row 3\n players [player]\n name text\n2 player\n club club\n");
    list = tables::readColumns(folder + "package/columns.txt");
    const std::vector<Rows> all{
        tables::readRows(list[0], "id\tplayers\n1\t7|0|8\n"), tables::readRows(list[1], "id\tclub\n7\t1\n")};
    // The order of the messages is checked too. Of 7, 0 and 8 only 8 is reported: 7 has a row, and
    // 0 refers to nobody. Player 7's club 1 exists and gives no message.
    EXPECT_THAT(tables::problems(all),
        testing::ElementsAre("club: the column name is missing", "club: the row 3 is missing",
            "club 1 players: there is no player 8"));
}

}
