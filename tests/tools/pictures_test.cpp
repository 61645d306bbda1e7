// How the lists of pictures are read, and how sheets are packed.
#include <gmock/gmock.h>

#include "core/json.h"
#include "lists.h"
#include "sheet.h"

using testing::HasSubstr;

namespace {

// Turns the JSON that a test writes into a value, for what goes in as well as for what is
// expected.
Value read(std::string_view text)
{
    return json::parse(text).value.value();
}

TEST(PictureLists, BracesStandForAllTheirNames)
{
    struct Case {
        std::string pattern, names, lastValue;
    };
    // A range keeps its leading zeros, as in 008 to 010. Of two braces the latter runs faster. $1
    // is the word of the first brace, so it is Blue for B-Blue-2.png; without braces it stays as
    // it is.
    const Case cases[]{
        {"Plain.png", "Plain.png", R"({"colour":"$1"})"},
        {"Logo-{9..11}.png", "Logo-9.png Logo-10.png Logo-11.png", R"({"colour":"11"})"},
        {"head_{008..010}.png", "head_008.png head_009.png head_010.png", R"({"colour":"010"})"},
        {"B-{Red,Blue}-{1..2}.png", "B-Red-1.png B-Red-2.png B-Blue-1.png B-Blue-2.png",
            R"({"colour":"Blue"})"},
    };
    for (const Case& expected : cases) {
        std::string names;
        const auto entries = lists::expand(expected.pattern, read(R"({"colour":"$1"})"));
        for (const lists::Entry& entry : entries)
            names += (names.empty() ? "" : " ") + entry.name;
        EXPECT_EQ(names, expected.names);
        // Just the last entry's value is compared, which shows that $1 was filled in for that
        // entry and not once for all.
        EXPECT_EQ(json::write(entries.back().wanted), expected.lastValue) << expected.pattern;
    }
}

TEST(PictureLists, FamiliesFillInWhatAnEntryLeavesOut)
{
    const Value families = read(R"({
        "names": {"Button-*": {"draw": "button", "size": [146, 48], "colour": "gold"}, "Button-Close-*": {"draw": "round-button"}},
        "words": {"Blue": {"colour": "blue"}, "Press": {"state": "pressed"}},
        "generals": {"all": {"hair": "bun", "beard": "none"}, "7": {"beard": "long", "main": "green"}}})");
    struct Case {
        std::string name, wanted, complete;
    };
    // An entry's own fields win over those of the words in its name, and these over its family's:
    // Button-Blue.png is red by its own wish, where blue would replace the family's gold. Words
    // count as a whole, so Bluebird.png gets nothing from Blue. General "007" is looked up as "7",
    // whose beard replaces the one for all.
    const Case cases[]{
        {"Button-Blue-Press-ip.png", "{}",
            R"({"draw":"button","size":[146,48],"colour":"blue","state":"pressed"})"},
        {"Button-Blue.png", R"({"colour":"red"})", R"({"draw":"button","size":[146,48],"colour":"red"})"},
        // The size was meant for long buttons.
        {"Button-Close-Press.png", "{}", R"({"draw":"round-button","colour":"gold","state":"pressed"})"},
        {"Bluebird.png", R"({"draw":"icon"})", R"({"draw":"icon"})"},
        {"hero.png", R"({"general":"007","main":"red"})",
            R"({"seed":"7","hair":"bun","beard":"long","general":"007","main":"red"})"},
    };
    for (const Case& expected : cases)
        EXPECT_EQ(
            lists::complete({expected.name, read(expected.wanted), ""}, families), read(expected.complete))
            << expected.name;
}

TEST(PictureSheets, TrimmedPicturesKeepTheirPlace)
{
    std::vector<std::pair<std::string, Canvas>> pictures;
    pictures.emplace_back("corner.png", Canvas(40, 30));
    // The box is counted from the top left. Its middle is at 2 + 5 = 7 and 20 + 3 = 23, that of
    // the canvas at 20 and 15. This gives the -13, and the -8 because the list counts upwards.
    pictures.back().second.box(2, 20, 10, 6).fill(colours::white);
    pictures.emplace_back("clear & small.png", Canvas(8, 8));
    const auto files = sheet::pack("ui/all_things.plist", pictures);

    ASSERT_EQ(files.size(), 2u);
    EXPECT_EQ(files[0].name, "ui/all_things.plist");
    EXPECT_EQ(files[1].name, "ui/all_things.png");
    const std::string& list = files[0].bytes;
    // The list names its picture without the folder, although both files lie in ui.
    EXPECT_THAT(list, HasSubstr("<key>picture</key><string>all_things.png</string>"));
    // 10 x 6 points, whose middle lies 13 to the left of the whole's and 8 below it.
    EXPECT_THAT(list,
        HasSubstr("<key>corner.png</key><dict><key>area</key><string>2 2 10 6</string>"
                  "<key>trim</key><string>-13 -8</string><key>size</key><string>40 30</string>"));
    // A picture with nothing on it keeps its entry, and the & in its name is escaped for XML.
    EXPECT_THAT(list, HasSubstr("<key>clear &amp; small.png</key>"));
}

}
