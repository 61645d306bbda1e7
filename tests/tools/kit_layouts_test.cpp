// What the texts of layouts become: places, sizes, pictures, definitions; and what mistakes say.
#include "layouts.h"

#include <algorithm>
#include <stdexcept>

#include <gmock/gmock.h>

#include "core/json.h"
#include "style.h"

using testing::HasSubstr;

namespace {

// The two pictures that each text here is compiled against. Icon.png is 40 by 30 and stands on no
// sheet; Key.png is 100 by 40, lies on Keys.plist and has insets of 9. Several expected places
// below are worked out from these sizes, so changing one moves the other.
const PictureFacts pictures{
    {"Icon.png", {40, 30, "", {}}}, {"Key.png", {100, 40, "Keys.plist", Value::list({9, 9, 9, 9})}}};

// Compiles one text as Mail.ui beside a style.ui with shared definitions, then reads the JSON
// back. The name Mail.ui returns in the messages that the last test expects. Mistakes in the text
// come out as std::runtime_error.
Value compiled(const std::string& text, const std::string& shared = "")
{
    style::load(PROJECT_DIR "/assets/pictures/style/palette.json");
    return *json::parse(layouts::compile({"Mail.ui", text}, {{"style.ui", shared}}, pictures).json).value;
}

// By its name, wherever it stands.
Value find(const Value& widget, std::string_view name)
{
    // The widget itself is tried before its children, and each child's whole branch before the
    // next child, so of two widgets with one name the first in the text is found.
    if (widget["name"].text() == name)
        return widget;
    for (const Value& child : widget["children"])
        if (const Value found = find(child, name); !found.isNone())
            return found;
    return {};
}

// Writes place and size one behind the other, as in "[10,170][50,20]", so that one comparison
// covers both.
std::string at(const Value& layout, std::string_view name)
{
    const Value widget = find(layout["root"], name);
    return json::write(widget["at"]) + json::write(widget["size"]);
}

TEST(KitLayouts, FindPlacesInRowsAndColumns)
{
    const Value layout = compiled(R"(
widget Root 300x200 column pad=10 gap=5
  panel Top 50x20 left
  row *x40 gap=10
    panel A 30x
    panel B fill
    panel C 20x10 margin=5,0,0,0 top
  panel Rest fill
)");
    // Places count from the parent's lower left corner, so a column fills from above: 200 high,
    // less 10 of padding and 20 of its own height, puts Top at 170.
    EXPECT_EQ(at(layout, "Top"), "[10,170][50,20]");
    // B takes what the row's 280 leave: 280 - 30 for A - two gaps of 10 - C's margin of 5 - C's 20
    // = 205. It begins at 30 + 10 = 40.
    EXPECT_EQ(at(layout, "B"), "[40,0][205,40]");
    // 40 + 205 + a gap of 10 + the left margin of 5 = 260; at the top of a row 40 high, C's 10
    // begin at 30.
    EXPECT_EQ(at(layout, "C"), "[260,30][20,10]");
    // Of 200, padding takes 20, Top 20, the row 40 and the two gaps 10, which leaves 110.
    EXPECT_EQ(at(layout, "Rest"), "[10,10][280,110]");
}

TEST(KitLayouts, FindPlacesInGridsAndOutsideOfTheFlow)
{
    const Value layout = compiled(R"(
widget Root 200x100 row
  widget Grid columns=2 gap=4,2
    panel Cell_{1..3} 20x10
  panel Badge 10x10 free top right margin=0,0,3,1
  panel Spot 10x10 at=150,60 move=1,-1
)");
    // The grid is 20 + 4 + 20 wide and 10 + 2 + 10 high. A plain widget is placed by its middle,
    // hence 22 and 50, where a panel is placed by its lower left corner. Badge and Spot take no
    // room in the row.
    EXPECT_EQ(at(layout, "Grid"), "[22,50][44,22]");
    // Cells fill row by row from above: the second stands one column on, at 20 + 4, and in the
    // upper row, at 10 + 2.
    EXPECT_EQ(at(layout, "Cell_2"), "[24,12][20,10]");
    EXPECT_EQ(at(layout, "Cell_3"), "[0,0][20,10]");
    // The margin's third number is the right side and its fourth the top: 200 - 10 - 3 = 187 and
    // 100 - 10 - 1 = 89.
    EXPECT_EQ(at(layout, "Badge"), "[187,89][10,10]");
    EXPECT_EQ(at(layout, "Spot"), "[151,59][10,10]");
}

TEST(KitLayouts, WhatKeepsToAnEdgeFollowsTheWindow)
{
    const Value root = compiled(R"(
widget Root fill
  panel Left 50x20 free left
  panel Middle 50x20 free
  panel Right 50x20 free right
  row *x30 free bottom
    panel Fixed 60x
    text Half "x" *x
    panel Other fill
)")["root"];
    // In "wider", the first number is the share of additional window width by which a widget
    // moves, the second the share by which it grows. Half and Other divide the row's growth, so
    // each grows by 0.5 and Other also moves by 0.5.
    const std::pair<const char*, const char*> cases[] = {
        {"Root", "[0,1]"},
        {"Left", ""},
        {"Middle", "[0.5,0]"},
        {"Right", "[1,0]"},
        {"Fixed", ""},
        {"Half", "[0,0.5]"},
        {"Other", "[0.5,0.5]"},
    };
    // What neither moves nor grows has no such field, and a missing field is written as null.
    for (const auto& [name, wider] : cases)
        EXPECT_EQ(json::write(find(root, name)["wider"]), *wider ? wider : "null") << name;
    // Beneath a root of fixed size nothing follows the window, not even what keeps to the right.
    // Lists count from 1 here.
    EXPECT_FALSE(
        compiled("panel Root 960x640\n  panel A free right 9x9")["root"]["children"].at(1).has("wider"));
}

TEST(KitLayouts, TextsKeepRoomForTheirLongestAndGrowFromTheirSide)
{
    const Value root = compiled(R"(
row Root 400x40
  text Name "一" longest="一二三" font=20
  panel Next 10x10
  space
  text End "二" longest="一二三" font=20
)")["root"];
    // Three characters of font size 20 keep 60 free although Name shows just one, so Next begins
    // at 60. Its height of 10 is centred in 40, at 15.
    EXPECT_EQ(json::write(find(root, "Next")["at"]), "[60,15]");
    EXPECT_EQ(
        json::write(find(root, "Name")["at"]) + json::write(find(root, "Name")["anchor"]), "[0,20][0,0.5]");
    // The space pushes End to the right side. It is anchored there, so a longer text grows to the
    // left.
    EXPECT_EQ(
        json::write(find(root, "End")["at"]) + json::write(find(root, "End")["anchor"]), "[400,20][1,0.5]");
}

TEST(KitLayouts, ScrollViewsAreAsLongInsideAsTheirRows)
{
    const Value list = find(compiled(R"(
widget Root 100x100
  scrollView List fill gap=10
    panel Row_{1..4} *x40
)")["root"],
        "List");
    // Four rows of 40 and three gaps of 10 make 190, more than the 100 that are seen. The first
    // row lies at the top, at 190 - 40 = 150.
    EXPECT_EQ(json::write(list["inner"]), "[100,190]");
    EXPECT_EQ(json::write(find(list, "Row_1")["at"]), "[0,150]");
}

TEST(KitLayouts, ListsNameTheirSliders)
{
    const Value layout = compiled("row\n  scrollView List 90x90 slider=Bar\n  slider Bar 10x90");
    EXPECT_EQ(json::write(layout["sliders"]), R"({"List":"Bar"})");
}

TEST(KitLayouts, PicturesBringSizeInsetsAndSheet)
{
    const Value layout
        = compiled("column\n  image Icon picture=Icon.png\n  button Key \"好\" picture=Key.png 200x");
    EXPECT_FALSE(find(layout["root"], "Icon").has("size")); // takes that of whatever picture it is given
    // The width is the text's own 200, the height the picture's 40. A button is placed by its
    // middle, hence half of each.
    EXPECT_EQ(at(layout, "Key"), "[100,20][200,40]");
    EXPECT_EQ(json::write(find(layout["root"], "Key")["insets"]), "[9,9,9,9]");
    EXPECT_EQ(json::write(layout["sheets"]), "[\"Keys.plist\"]");
}

TEST(KitLayouts, DigitsAreATenthOfTheirStrip)
{
    const Value layout = compiled("row\n  digits Power \"120\" strip=Icon.png\n  panel Next 10x10");
    // The strip is 40 wide, so a digit is 4. The three digits of "120" take 12, which is where
    // Next begins.
    EXPECT_EQ(json::write(find(layout["root"], "Power")["strip"]["digit"]), "[4,30]");
    EXPECT_EQ(at(layout, "Next"), "[12,10][10,10]");
}

TEST(KitLayouts, DefinitionsTakeParametersWordsAndChildren)
{
    const Value layout = compiled(R"(
define mailRow icon=Icon.png : card $name z=1
  image Icon_$name picture=$icon
  text Text_Title "$caption"
  column slot
widget Root
  mailRow Row_{A,B} "邮件 $1" z=7 gap=3
    panel Inside_$1 10x10
    panel More 10x10
)",
        "define card : panel 200x100 row");
    // mailRow builds on card, which comes from the shared text and is a panel in the end. The
    // words of the line that uses a definition win over its own, so z is 7 and not 1.
    const Value row = find(layout["root"], "Row_B");
    EXPECT_EQ(row["kind"].text(), "panel");
    EXPECT_EQ(row["z"].number(), 7);
    EXPECT_EQ(find(row, "Text_Title")["text"].text(), "邮件 B");
    EXPECT_EQ(find(row, "Icon_Row_B")["picture"].text(), "Icon.png");
    // Children of a mailRow stand in its slot. More lies at the bottom, 10 high, and the gap of 3
    // puts Inside_B at 13.
    EXPECT_EQ(
        json::write(find(row, "Inside_B")["at"]), "[0,13]"); // the gap went to the slot, with the children
}

TEST(KitLayouts, FamiliesShareOutTheWordsOfALine)
{
    const Value root = compiled(R"(
column
  tabs Tab_{Mail,Gift} "{邮件,礼物}" row=Tabs
  widget Row_{1..2} tag={7,9}
    text Text_$1 "第{一,二}行"
    text Cell_$1_{A,B} "{甲,乙}"
)",
        "define tabs row= : row $row\n  text $names \"$caption\"")["root"];
    // The definition is used once for the whole family: one row, in which $names makes a text for
    // each member.
    EXPECT_EQ(find(root, "Tabs")["children"].size(), 2u);
    EXPECT_EQ(find(root, "Tab_Gift")["text"].text(), "礼物");
    EXPECT_EQ(find(root, "Row_2")["tag"].number(), 9);
    // Text_$1 has no braces in its name, so the caption's braces follow the family of the row
    // around it. Cell_$1_{A,B} is a family itself, and there they follow its own members.
    EXPECT_EQ(find(root, "Text_2")["text"].text(), "第二行");
    EXPECT_EQ(find(root, "Cell_2_B")["text"].text(), "乙");
}

TEST(KitLayouts, NamesAreExact)
{
    const Value root = compiled(R"(
widget Root
  text 2.tab-a "一"
  text name="Level " "二"
  text name=gold "三"
)")["root"];
    for (const char* name : {"2.tab-a", "Level ", "gold"})
        EXPECT_FALSE(find(root, name).isNone()) << name;
}

TEST(KitLayouts, MistakesAreNamedWithFileAndLine)
{
    // Lines are counted from 1 with the empty ones. A mistake that shows inside a definition names
    // the line that uses it first, then the definition's in brackets, as in "Mail.ui:4:
    // (Mail.ui:2)".
    const std::pair<const char*, const char*> cases[] = {
        {"widget Root\n  buton A",
            "Mail.ui:2: there is no kind of widget or definition named \"buton\"; did you mean button?"},
        {"widget Root\n  image A picture=Icn.png",
            "Mail.ui:2: no list in assets/pictures has Icn.png; did you mean Icon.png?"},
        {"widget Root\n  text A_{1..3} \"{一,二}\"", "Mail.ui:2: {一,二} holds 2 for a family of 3"},
        {"define a gap= : row\n  row gap=$gap\nwidget\n  a gap=x", "Mail.ui:4: (Mail.ui:2) gap: expected"},
        {"widget Root\n\n  text A \"x\" colour=golt", "Mail.ui:3: colour: expected a colour"},
        {"widget Root\n  text A golt", "Mail.ui:2: there is no option \"golt\""},
        {"widget Root\n  image A percent=5", "Mail.ui:2: image has no \"percent\"; it takes"},
        {"widget Root\n  panel A pad=1,2,3", "Mail.ui:2: pad: expected 1, 2 or 4 numbers"},
        {"widget Root\n  text A \"x", "Mail.ui:2: a text lacks its closing \""},
        {"widget Root\n    panel A\n  panel B", "Mail.ui:3: this line's indentation fits none above it"},
        {"widget A\nwidget B", "Mail.ui:2: expected one outermost widget"},
        {"define a : a\na A", "Mail.ui:2: \"a\" is defined by itself"},
    };
    for (const auto& [text, error] : cases)
        try {
            // A text that is accepted is noted as a failure and the loop goes on, so one run shows
            // every case that went wrong.
            compiled(text);
            ADD_FAILURE() << "accepted:\n" << text;
        } catch (const std::runtime_error& thrown) {
            EXPECT_THAT(thrown.what(), HasSubstr(error));
        }
}

}
