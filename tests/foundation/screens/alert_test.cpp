// The alert popup, and texts with coloured runs.
#include "foundation/screens/alert_layer.h"

#include "engine/widgets/button.h"
#include "foundation/screens/mylib.h"
#include "foundation/support.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Checks how alerts open, close and run their actions, even with no scene to lie on or with a
// damaged layout, and how marked-up text is split into coloured labels. The alert tests find the
// popup by the names of its widgets and tap it after half a second. The colour test compares each
// label's text and colour with what a table expects.
struct AlertTest : GameTest { };

struct Shown {
    std::string text;
    Colour colour;
    bool operator==(const Shown&) const = default;
};

// The cast to a reference throws for a child that isn't a text label, so a node of another kind
// fails the test instead of being skipped.
std::vector<Shown> shownBy(const Node& node)
{
    std::vector<Shown> shown;
    for (const auto& child : node.children()) {
        const auto& label = dynamic_cast<const TextLabel&>(*child);
        shown.push_back({label.text(), label.style().colour});
    }
    return shown;
}

constexpr Colour white{255, 255, 255};

}

TEST_F(AlertTest, OneButtonClosesItBeforeItsActionRuns)
{
    bool closed = false;
    // Looks for the popup at the moment the action runs, so closed becomes true only if the alert
    // had already gone.
    mylib::showAlert("金币不足", [&] { closed = !stage::runningScene()->findNode("Mention_Text"); });
    pass(0.5);
    EXPECT_EQ(stage::runningScene()->get<Widget>("Mention_Text").size(), (Size{270, 210}));
    stage::tap({20, 20}); // beside it
    EXPECT_TRUE(stage::runningScene()->findNode("Mention_Text"));
    tapOn("Button_Sure");
    EXPECT_TRUE(closed);
}

TEST_F(AlertTest, WithTwoActionsTheLeftButtonCancels)
{
    for (const bool right : {false, true}) {
        std::vector<std::string> ran;
        cAlertLayer::showAlert(
            "重新进行比赛?", [&] { ran.emplace_back("left"); }, [&] { ran.emplace_back("right"); }, {},
            "领取");
        pass(0.5);
        const auto& left = stage::runningScene()->get<Button>("Button_Sure");
        std::vector<std::string> captions;
        Vec2 rightMiddle;
        for (const auto& child : left.parent()->children())
            if (const auto* button = dynamic_cast<const Button*>(child.get())) {
                captions.push_back(button->text());
                // Overwritten for each button, so after the loop it holds the middle of the last
                // one, on the right.
                rightMiddle = button->screenPoint({button->size().width / 2, button->size().height / 2});
            }
        EXPECT_THAT(captions, ElementsAre("取消", "领取"));
        if (right)
            stage::tap(rightMiddle);
        else
            tapOn("Button_Sure");
        EXPECT_THAT(ran, ElementsAre(right ? "right" : "left"));
        // Nothing may be left over, as the second round opens its alert on the same scene.
        EXPECT_THAT(stage::runningScene()->children(), IsEmpty());
    }
}

TEST_F(AlertTest, WaitsForTheFirstScene)
{
    stage::close();
    mylib::showAlert("save.bin");
    stage::open({.headless = true});
    // A frame without a scene passes first, and the alert has to outlast it.
    stage::frame();
    stage::replace(std::make_shared<Scene>());
    frames(2);
    EXPECT_TRUE(stage::runningScene()->findNode("Mention_Text"));
}

TEST_F(AlertTest, IsReadableEvenWithoutItsLayout)
{
    files::insertSearchPath(files::writableFolder() + "tmp/");
    // The first text isn't valid JSON. The second is, but has just a bare root without the text
    // and button that an alert needs.
    for (const auto* damaged : {"{", R"({"root": {"kind": "widget"}})"}) {
        files::write("tmp/Global_Mention.json", damaged);
        // Drops what was read before, so that each round gets its own damaged file.
        files::forget();
        bool closed = false;
        mylib::showAlert("游戏文件损坏", [&] { closed = true; });
        pass(0.5);
        EXPECT_EQ(stage::runningScene()->get<Widget>("Mention_Text").text(), "游戏文件损坏");
        tapOn("Button_Sure");
        EXPECT_TRUE(closed);
        EXPECT_THAT(scene->children(), IsEmpty());
    }
    // Two damaged layouts, but a single error in all.
    EXPECT_EQ(errors.size(), 1U);
    errors.clear();
}

TEST_F(AlertTest, ColoursRunsInLines)
{
    const TextLabel pattern("字");
    const double height = pattern.size().height;
    // Text before and after a run gets its own label even when it is empty. Colours are read in
    // pairs of hex digits: [ff00] lacks the last pair and gives 255, 0, 0, while [FDC3001] gives
    // 253, 195, 0 and its seventh digit is ignored. Without hex digits, or without an end on the
    // same line, the marks stay visible as text. plainText makes brackets full-width, so they
    // can't end the run around them.
    const struct {
        std::string markup;
        std::vector<Shown> shown;
    } cases[]{
        {"a[ff0000]b[-]c", {{"a", white}, {"b", {255, 0, 0}}, {"c", white}}},
        {"[ff00]x[-]", {{"", white}, {"x", {255, 0, 0}}, {"", white}}},
        {"[FDC3001]x[-]", {{"", white}, {"x", {253, 195, 0}}, {"", white}}},
        {"[vip]x[-]", {{"", white}, {"[vip]x[-]", white}, {"", white}}},
        {"[ff0000]x", {{"[ff0000]x", white}}},
        {"[ff0000]x\ny[-]", {{"", white}, {"[ff0000]x", white}, {"y[-]", white}, {"", white}}},
        {"[ff0000]" + cAlertLayer::plainText("[-]小[00ff00]") + "[-]",
            {{"", white}, {"［-］小［00ff00］", {255, 0, 0}}, {"", white}}},
    };
    for (const auto& [markup, shown] : cases)
        EXPECT_EQ(shownBy(*cAlertLayer::richLable(pattern, markup).node), shown) << markup;

    const auto lines = cAlertLayer::richLable(pattern, "左右\n下");
    const auto& children = lines.node->children();
    // Each line lies one label height below the one before.
    EXPECT_EQ(children[0]->position().y - children[1]->position().y, height);
    // Lines are centred on 0, and a position is the label's left edge: a width of 40 would give
    // -20.
    EXPECT_EQ(children[0]->position().x, -children[0]->size().width / 2);
    EXPECT_EQ(lines.right - lines.left, children[0]->size().width);
}
