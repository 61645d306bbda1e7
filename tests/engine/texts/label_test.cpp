/*
 * Measures and draws Label, RichText and TextLabel with a real font, which StageTest puts behind
 * the game's font name. Sizes are checked as numbers, from the rule that a Chinese character is as
 * wide as the font size. Where lines break is checked by pictures: a text that the label breaks
 * itself has to give the same pixels as one with the breaks written in. pixelsOf makes those
 * pictures with the node in the middle of a canvas, and ink counts the covered pixels in a part of
 * them.
 */
#include "engine/texts/label.h"

#include <filesystem>

#include <unistd.h>

#include "core/files.h"
#include "core/text.h"
#include "engine/sprites/canvas.h"
#include "engine/support.h"
#include "engine/widgets/text_label.h"

namespace {

// StageTest makes this name an alias of an installed Noto font, so the widths below are those of
// that font.
constexpr std::string_view game = "FZCuYuan.TTF";

struct LabelTest : StageTest { };

TEST_F(LabelTest, IsAsLargeAsItsTextAtOnce)
{
    Label label("冠军", {.size = 20});
    // Two characters of 20 each; at size 40 the widest line, again two characters, gives 80.
    EXPECT_DOUBLE_EQ(label.size().width, 40);
    const double height = label.size().height;
    label.setText("冠军\n球队\n");
    EXPECT_DOUBLE_EQ(label.size().height, 3 * height) << "a line break at the end opens an empty line";
    label.setFontSize(40);
    EXPECT_DOUBLE_EQ(label.size().width, 80);
}

TEST_F(LabelTest, WrapsInABoxAndKnowsItsNaturalWidth)
{
    // The height of one line, so that the cases can count in lines.
    const double line = Label("冠", {.size = 20}).size().height;
    struct Case {
        std::string_view text;
        double box, lines;
    };
    // At size 20 a box of 60 holds three Chinese characters, so six of them need two lines. With
    // three and a blank the characters alone fill the 60, and the blank may hang over without
    // opening a second line.
    const Case cases[] = {
        {"一二三四五六", 60, 2},     // Chinese breaks at any character
        {"one two three", 90, 2},    // other texts between words
        {"一二三四。", 80, 2},       // but no line begins with a closing mark
        {"一二三 ", 60, 1},          // a blank at the end needs no room
        {"abcdefghijklmnop", 60, 4}, // unless a word is wider than the box
        {"一", 5, 1},                // a line takes at least one character
    };
    for (const auto& [text, box, lines] : cases)
        for (const AlignX align : {AlignX::left, AlignX::centre}) {
            // A box height of 0 leaves the height to the lines. The width stays that of the box,
            // even where one character of 20 stands in a box of 5, while naturalWidth is that of
            // the text without wrapping.
            Label label(text, {.size = 20, .alignX = align}, {box, 0});
            EXPECT_DOUBLE_EQ(label.size().height, lines * line) << text;
            EXPECT_DOUBLE_EQ(label.size().width, box);
            EXPECT_NEAR(label.naturalWidth(), fonts::textWidth(text, game, 20), 1e-9);
        }
}

TEST_F(LabelTest, CharactersWithoutAGlyphHaveNoWidth)
{
    EXPECT_DOUBLE_EQ(fonts::textWidth("球", game, 30), 30);
    // A blank draws nothing either, but it has a glyph and so keeps its width.
    EXPECT_GT(fonts::textWidth(" ", game, 30), 0);
    EXPECT_EQ(fonts::textWidth("\U000E0100", game, 30), 0);
    EXPECT_EQ(fonts::textWidth("球", "no such font", 30), 30) << "unknown fonts give way to the game's";
}

TEST_F(LabelTest, AnAssetUpdateMayBringOtherFonts)
{
    const std::string folder = testing::TempDir() + "label_" + std::to_string(getpid()) + "/";
    std::filesystem::create_directories(folder);
    files::start(folder, folder);
    const double before = fonts::textWidth("il", "Mono.TTF", 30);
    // Writing the file changes nothing yet, since the fonts in use stay as they are until
    // files::forget() is called; only then does the new face give another width.
    files::writeExact(folder + "fonts.json",
        R"({"Mono.TTF": {"file": "/usr/share/fonts/opentype/noto/NotoSansCJK-Bold.ttc", "face": 7}})");
    EXPECT_EQ(fonts::textWidth("il", "Mono.TTF", 30), before);
    files::forget();
    EXPECT_NE(fonts::textWidth("il", "Mono.TTF", 30), before);
    std::filesystem::remove_all(folder);
    // Called again once the folder is gone, so that later tests don't measure with this mapping.
    files::forget();
}

// What the node looks like in the middle of a canvas.
auto pixelsOf(Node& node)
{
    Canvas canvas(200, 100);
    node.setPosition(100, 50);
    canvas.draw(node);
    return canvas.pixels().rgba;
}

TEST_F(LabelTest, LinesInTheMiddleAreEvenAndNoneIsLeftWithACharacterOrTwo)
{
    constexpr AlignX left = AlignX::left, centre = AlignX::centre;
    // The box of 120 holds six characters of 20. Nine of them on the left fill the first line, 6
    // and 3, but in the middle they are shared out 5 and 4. Seven would leave one alone, so they
    // go 4 and 3 either way. In the last case the 八 stands alone because its break is written in
    // the text.
    const struct {
        std::string_view text; // with a | where it is broken
        AlignX align;
    } cases[]{
        {"一二三四五六|七八九", left},
        {"一二三四五|六七八九", centre},
        {"一二三四|五六七", left},
        {"一二三四|五六七", centre},
        {"一二三四五，|六七八", centre}, // where the reader pauses
        {"一二，|三四五六七", centre},
        {"一二三四|五，六", centre}, // but not for two characters
        {"一二三1000|四五六七", centre},
        {"一二三|“四五六”七", centre}, // a name
        {"一二“三”→|“四”五", centre},
        {"一二三四|五六七\n八", centre},
    };
    for (const auto& [text, align] : cases) {
        const auto pictureOf = [align = align](const std::string& written) {
            Label label(written, {.size = 20, .alignX = align}, {120, 80});
            return pixelsOf(label);
        };
        // The first picture leaves the breaks to the label, the second has them written in; equal
        // pixels mean that the label chose the same places.
        EXPECT_EQ(pictureOf(text::replace(text, "|", "")), pictureOf(text::replace(text, "|", "\n"))) << text;
    }

    const auto pictureOf = [](std::string_view before) {
        // Plain text of these seven characters breaks after the fourth, as in the cases above.
        // That would split the red run, so the break moves up to its beginning and the lines hold
        // 3 and 4.
        RichText text({{std::string(before), {.size = 20}}, {"四五六", {.size = 20, .colour = {255, 0, 0}}},
                          {"七", {.size = 20}}},
            {120, 80});
        return pixelsOf(text);
    };
    EXPECT_EQ(pictureOf("一二三"), pictureOf("一二三\n")) << "a name in its colour stays whole";
}

// Light pixels of that picture.
int ink(Node& node, const Rect& area)
{
    const auto pixels = pixelsOf(node);
    int count = 0;
    // Goes by alpha, the fourth byte, whatever the colour. y counts from below and rows from the
    // top, so y = 0 is row 99; the 99 and the 200 have to follow the canvas size in pixelsOf.
    for (int y = int(area.bottom()); y < int(area.top()); ++y)
        for (int x = int(area.left()); x < int(area.right()); ++x)
            count += pixels[std::size_t((99 - y) * 200 + x) * 4 + 3] > 127;
    return count;
}

TEST_F(LabelTest, DrawsInsideItsSizeWithOutlineAndShadowAround)
{
    auto label = std::make_shared<Label>("国", TextStyle{.size = 60});
    // The label's own box: 60 wide and 60 * 1.2 = 72 high around the point 100, 50, so it starts
    // at 70, 14. The same count over the whole canvas shows that nothing sticks out.
    const int plain = ink(*label, {{70, 14}, {60, 72}});
    EXPECT_GT(plain, 800);
    EXPECT_EQ(plain, ink(*label, {{0, 0}, {200, 100}}));
    TextStyle style = label->style();
    style.outline = 4;
    label->setStyle(style);
    EXPECT_GT(ink(*label, {{0, 0}, {200, 100}}), plain + 300);
    auto twin = label->copy();
    EXPECT_EQ(ink(*twin, {{0, 0}, {200, 100}}), ink(*label, {{0, 0}, {200, 100}}));
}

TEST_F(LabelTest, IsSharpInEveryPictureOfAGrowingPopup)
{
    const auto pictureOf = [](Node& node, double scale) {
        Canvas canvas(100, 100);
        node.setPosition(50, 50);
        node.setScale(scale);
        canvas.draw(node);
        return canvas.pixels().rgba;
    };
    Label still("国", {.size = 60}), growing("国", {.size = 60});
    const auto sharp = pictureOf(still, 1);
    // Drawn at nothing and at half size first, the label must not stretch those smaller glyphs
    // when it reaches full size; its twin was drawn at full size only.
    pictureOf(growing, 0);
    pictureOf(growing, 0.5);
    EXPECT_EQ(pictureOf(growing, 1), sharp);
}

TEST_F(LabelTest, ShowsLettersLargerThanAPageOfGlyphs)
{
    // At this size the canvas lies within the character, and more than half of its 200 * 100
    // pixels have to be covered.
    Label label("一", {.size = 3000, .outline = 20});
    EXPECT_GT(ink(label, {{0, 0}, {200, 100}}), 10000) << "the middle of its one stroke";
}

TEST_F(LabelTest, CopiesInDifferentSizesComeToRest)
{
    struct Counter : Node {
        void draw(Painter&) override { ++pictures; }
        int pictures = 0;
    };
    const auto& counter = scene->make<Counter>();
    TextLabel& text = scene->make<TextLabel>("国");
    const auto twin = text.copy();
    twin->setScale(2);
    scene->add(twin);
    frames(5);
    const int before = counter.pictures;
    frames(5);
    EXPECT_EQ(counter.pictures, before) << "nothing is drawn while nothing has changed";
}

TEST_F(LabelTest, RichTextFlowsInItsBox)
{
    RichText text(
        {{"消耗", {.size = 20}}, {"100", {.size = 40, .colour = {255, 0, 0}}}, {"钻石", {.size = 20}}},
        {115, 0});
    // The runs don't fit side by side in 115 and make two lines, 24 and 48 high, 72 together. One
    // height for both lines would give 96.
    EXPECT_DOUBLE_EQ(text.size().height, 20 * 1.2 + 40 * 1.2) << "each line is as high as its largest run";
}

}
