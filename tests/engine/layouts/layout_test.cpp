// Layout files: how they are found, what they may say, and what is said of damaged ones.
#include "engine/layouts/layout.h"

#include <filesystem>

#include "core/files.h"
#include "core/log.h"
#include "engine/support.h"
#include "engine/widgets/bars.h"
#include "engine/widgets/button.h"
#include "engine/widgets/digits.h"
#include "engine/widgets/edit_box.h"
#include "engine/widgets/image.h"
#include "engine/widgets/page_view.h"
#include "engine/widgets/slider.h"

using testing::HasSubstr;
using testing::IsEmpty;

namespace {

// Layouts come from two places: the fixtures that belong to the project, and the files a test
// writes into a folder of its own. What is logged is gathered line by line, as many tests check
// the complaints as well as the tree.
struct LayoutTest : StageTest {
    LayoutTest()
    {
        std::filesystem::create_directories(folder);
        files::start(PROJECT_DIR "/tests/engine/fixtures", folder);
        logging::setListener([this](std::string_view line) { log += std::string(line) + "\n"; });
    }

    ~LayoutTest() override
    {
        // Timelines, the listener and what is remembered of files all outlast a single test, so
        // they are cleared here. The listener also points to this fixture's log.
        layouts::releaseTimelines();
        logging::setListener({});
        files::forget();
        std::filesystem::remove_all(folder);
    }

    void write(const std::string& name, const std::string& text) const
    {
        // Written below "tmp/" but loaded by the bare name. A failed assertion here leaves this
        // helper alone; the test itself goes on.
        ASSERT_TRUE(files::write("tmp/" + name, text));
    }

    // The process id keeps test programs that run at the same time out of each other's folder.
    const std::string folder = testing::TempDir() + "layouts_" + std::to_string(getpid());
    std::string log;
};

}

TEST_F(LayoutTest, MakesEveryKindOfWidget)
{
    const auto root = layouts::load("widgets.json");
    ASSERT_TRUE(root);
    // Other lines may be logged, but none that names this layout.
    EXPECT_THAT(log, testing::Not(HasSubstr("widgets.json")));
    EXPECT_EQ(root->layoutSize(), (Size{2048, 1536}));
    EXPECT_EQ(root->size(), (Size{2048, 1536}));

    auto& button = root->get<Button>("Button_Sure");
    EXPECT_EQ(button.size(), (Size{146, 48}));
    EXPECT_EQ(button.tag(), 7);
    EXPECT_EQ(button.position(), (Vec2{480, 60}));
    EXPECT_EQ(button.text(), "确定");
    EXPECT_EQ(button.caption().style().size, 24);
    EXPECT_FALSE(button.touchable());
    // Names are taken exactly as they are, with the dot and the space at the end.
    EXPECT_TRUE(root->get<CheckBox>("2.tab ").checked());

    auto& panel = root->get<Panel>("Panel-Left");
    // The panel differs from a plain widget in many fields at once, among them a negative scale
    // that mirrors it from top to bottom, so a field that is not applied shows up here.
    EXPECT_EQ(panel.anchor(), (Vec2{0, 0}));
    EXPECT_EQ(panel.z(), -1);
    EXPECT_TRUE(panel.clips());
    EXPECT_EQ(panel.scaleX(), 1);
    EXPECT_EQ(panel.scaleY(), -1);
    EXPECT_FALSE(panel.visible());
    EXPECT_FALSE(panel.enabled());
    EXPECT_EQ(panel.opacity(), 128);
    EXPECT_EQ(panel.tint(), (Colour{255, 128, 0}));

    auto& text = root->get<TextLabel>("Text");
    EXPECT_EQ(text.size(), (Size{200, 60}));
    EXPECT_EQ(text.style().alignX, AlignX::centre);
    EXPECT_EQ(text.style().outlineColour, (Colour{16, 32, 48}));

    auto& list = root->get<ScrollView>("List");
    EXPECT_EQ(list.innerSize(), (Size{300, 900}));
    // The row counts as a child of the list itself, so code that walks up from a row meets the
    // scroll view directly.
    EXPECT_EQ(list.findNode("Row")->parent(), &list);
    EXPECT_EQ(root->get<PageView>("Pages").innerSize(), (Size{600, 100}));
    EXPECT_EQ(root->get<LoadingBar>("Bar").percent(), 62.5);
    EXPECT_EQ(root->get<Slider>("Slider").rotation(), 90);
    EXPECT_EQ(root->get<EditBox>("Edit").mode(), InputMode::number);
    EXPECT_EQ(root->get<TextField>("Field").text(), "输入名字");
    EXPECT_TRUE(root->find<RichText>("Rich"));
    EXPECT_TRUE(root->find<Digits>("Digits"));
    EXPECT_TRUE(root->find<Image>("Image"));
    EXPECT_TRUE(root->find<Progress>("Clock"));
}

TEST_F(LayoutTest, EachLoadGivesAFreshTree)
{
    const auto first = layouts::load("widgets.json");
    // Changes the first tree before the second is loaded. If both shared nodes, or the change
    // reached what is kept of the file, the second would show the new caption.
    first->get<Button>("Button_Sure").setText("取消");
    EXPECT_EQ(layouts::load("widgets.json")->get<Button>("Button_Sure").text(), "确定");
}

TEST_F(LayoutTest, TriesNamesWithAndWithoutTheLargeSuffix)
{
    // The root is named after its file, so the name that found() returns tells which of the files
    // was loaded.
    const auto put = [this](const std::string& name) {
        write(name, R"({"root": {"kind": "widget", "name": ")" + name + R"("}})");
    };
    const auto found = [](std::string_view name) {
        const auto root = layouts::load(name);
        return root ? root->name() : "none";
    };
    put("Both.json");
    put("Both_2048x1536.json");
    put("Large_2048x1536.v2.json");
    put("Small.json");
    // With both files present, the exact name wins in either direction.
    EXPECT_EQ(found("Both.json"), "Both.json");
    EXPECT_EQ(found("Both_2048x1536.json"), "Both_2048x1536.json");
    // The suffix belongs before the first dot, not before the extension: Large.v2.json leads to
    // Large_2048x1536.v2.json.
    EXPECT_EQ(found("Large.v2.json"), "Large_2048x1536.v2.json");
    EXPECT_EQ(found("Small_2048x1536.json"), "Small.json");
    EXPECT_EQ(found("None.json"), "none");
    EXPECT_THAT(log, HasSubstr("None.json"));
}

TEST_F(LayoutTest, DamageIsNamedAndTheRestCounts)
{
    // Each row is one damaged child and a part of the complaint it has to cause. The complaints
    // name the node and the field, and the first row also shows that the file comes before them.
    struct {
        const char *text, *complaint;
    } const rows[] = {
        {R"({"kind": "text", "name": "A", "at": [1]})", "Damaged.json: A.at: expected two numbers"},
        {R"({"kind": "text", "name": "A", "tag": "x"})", "A.tag: expected a number"},
        {R"({"kind": "text", "name": "A", "visible": 1})", "A.visible: expected true or false"},
        {R"({"kind": "text", "name": "A", "colour": "#12345"})", "A.colour: expected a colour"},
        {R"({"kind": "text", "name": "A", "align": ["middle", "top"]})",
            "A.align: expected one of left, centre, right"},
        {R"({"kind": "text", "name": "A", "fontsize": 20})", "A.fontsize: unknown field"},
        {R"({"kind": "image", "name": "A", "picture": 3})", "A.picture: expected a picture"},
        {R"({"kind": "image", "name": "A", "insets": [1, 2]})", "A.insets: expected four numbers"},
        {R"({"kind": "widget", "name": "A", "size": [1e9, 5]})",
            "A.size: expected a number, at most a million"},
        {R"({"kind": "digits", "name": "A", "strip": {"picture": "a.png", "digit": [0.001, 9]}})",
            "A.strip: expected digits of at least one point"},
        {R"({"kind": "buton", "name": "A"})", "A.kind: expected a kind of widget, not \"buton\""},
        {R"(7)", "expected a kind of widget"},
    };
    for (const auto& row : rows) {
        // Puts the damaged child before a sound one named B, which must still be loaded.
        write("Damaged.json",
            R"({"root": {"kind": "panel", "children": [)" + std::string(row.text)
                + R"(, {"kind": "widget", "name": "B"}]}})");
        // The same file name is used for each row, so what is remembered of the row before has to
        // go first. The second load below leaves this out on purpose.
        files::forget();
        log.clear();
        const auto root = layouts::load("Damaged.json");
        ASSERT_TRUE(root) << row.text;
        EXPECT_TRUE(root->findNode("B")) << row.text;
        EXPECT_THAT(log, HasSubstr(row.complaint));
        log.clear();
        layouts::load("Damaged.json");
        EXPECT_THAT(log, IsEmpty()) << "said once: lists load the same row again and again";
    }

    // Here nothing usable is left: the text is empty, cut off, of the wrong kind or without a
    // root, or the root is of a kind that can't be one. Such a file gives no tree at all, but
    // still a complaint with its name.
    for (const char* text : {"", "{\"root\": ", "[]", "{}", R"({"root": {"kind": "richText"}})"}) {
        write("Damaged.json", text);
        files::forget();
        log.clear();
        EXPECT_FALSE(layouts::load("Damaged.json")) << text;
        EXPECT_THAT(log, HasSubstr("Damaged.json")) << text;
    }
}

TEST_F(LayoutTest, WhatFollowsTheEdgesMovesAndGrowsInAWiderWindow)
{
    // The two numbers of "wider" are shares of the extra width: the first moves a node to the
    // right, the second makes it wider. A scroll view passes its growth on to its inner area, and
    // a node without the field stays where it is.
    write("wide.json", R"({"root": {"kind": "panel", "size": [960, 640], "wider": [0, 1], "children": [
        {"kind": "button", "name": "Corner", "at": [900, 600], "size": [60, 40], "wider": [1, 0]},
        {"kind": "text", "name": "Text", "at": [480, 20], "box": [400, 0], "wider": [0.5, 0.25]},
        {"kind": "scrollView", "name": "List", "size": [900, 100], "inner": [900, 500], "wider": [0, 1]},
        {"kind": "widget", "name": "Still", "at": [9, 9]}]}})");
    // With 0 the layout has to come out as written. With 176 the window is 1136 wide: the corner
    // button moves from 900 to 1076, and the text moves by 88 to 568 and grows by 44 to 444.
    for (const double more : {0, 176}) {
        stage::open({.width = int(960 + more), .height = 640, .headless = true});
        // The file has already been loaded for the first width, so it is forgotten before it is
        // fitted to the new one.
        files::forget();
        const auto root = layouts::load("wide.json");
        EXPECT_EQ(root->size(), (Size{960 + more, 640}));
        EXPECT_EQ(root->get<Widget>("Corner").position(), (Vec2{900 + more, 600}));
        EXPECT_EQ(root->get<Widget>("Text").position(), (Vec2{480 + more / 2, 20}));
        EXPECT_EQ(root->get<Widget>("Text").size().width, 400 + more / 4);
        EXPECT_EQ(root->get<ScrollView>("List").innerSize(), (Size{900 + more, 500}));
        EXPECT_EQ(root->get<Widget>("Still").position(), (Vec2{9, 9}));
    }
    EXPECT_THAT(log, testing::Not(HasSubstr("wide.json")));
}

TEST_F(LayoutTest, SlidersFollowTheirLists)
{
    // "sliders" maps the name of a scroll view to that of its slider. No node is called Lost, so
    // that pair is reported while the other still works.
    write("list.json", R"({"sliders": {"List": "Bar", "Lost": "Bar"}, "root": {"kind": "widget", "children": [
        {"kind": "scrollView", "name": "List", "size": [100, 100], "inner": [100, 500]},
        {"kind": "slider", "name": "Bar", "size": [100, 16]}]}})");
    const auto root = layouts::load("list.json");
    // The place is given in percent. The list can scroll by 500 - 100 = 400 points, so 40 points
    // would put the slider at 10 and not at 40.
    root->get<ScrollView>("List").jumpTo({.y = 40});
    EXPECT_NEAR(root->get<Slider>("Bar").percent(), 40, 0.01);
    EXPECT_THAT(log, HasSubstr("sliders: expected a scroll view and a slider named Lost and Bar"));
}

TEST_F(LayoutTest, TimelinesMoveNamedNodes)
{
    const auto root = layouts::load("widgets.json");
    scene->add(root);
    EXPECT_TRUE(layouts::hasTimeline("widgets.json", "open"));
    EXPECT_FALSE(layouts::hasTimeline("widgets.json", "close"));
    // A name that the layout doesn't have is answered with false, and nothing is played.
    EXPECT_FALSE(layouts::playTimeline(*root, "widgets.json", "close"));

    int done = 0;
    EXPECT_TRUE(layouts::playTimeline(*root, "widgets.json", "open", [&] { ++done; }));
    // Part of the way through: the button is moving and the callback must not have run yet.
    pass(0.5);
    const Node& button = root->get<Button>("Button_Sure");
    EXPECT_NEAR(button.position().x, 150, 15);
    EXPECT_EQ(done, 0);
    pass(0.6);
    // After 1.1 in all the timeline is over. The nodes have to stand exactly on their last values,
    // and the callback has run once.
    EXPECT_EQ(button.position(), (Vec2{200, 50}));
    EXPECT_EQ(root->scaleX(), 2);
    // The panel is hidden when the layout is loaded, so it is the timeline that has shown it.
    EXPECT_TRUE(root->findNode("Panel-Left")->visible());
    EXPECT_EQ(done, 1);

    layouts::playTimeline(*root, "widgets.json", "spin");
    // Long enough for the timeline to pass its end and begin again, so the angle is that of the
    // second round.
    pass(1.25);
    EXPECT_NEAR(button.rotation(), 90, 30) << "it starts over";
    const double turned = button.rotation();
    layouts::stopTimelines(*root);
    pass(0.1);
    // Compared exactly, since a stopped timeline must not turn the button by even a little, nor
    // put it back to where it began.
    EXPECT_EQ(button.rotation(), turned);
}
