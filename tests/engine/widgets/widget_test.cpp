// What the finger does to widgets, and what their copies take over.
#include "engine/sprites/canvas.h"
#include "engine/support.h"
#include "engine/support_pictures.h"
#include "engine/widgets/bars.h"
#include "engine/widgets/button.h"
#include "engine/widgets/digits.h"
#include "engine/widgets/image.h"
#include "engine/widgets/panel.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Checks how widgets answer touches, what their copies carry over and what pictures, bars, digits
// and texts make of their input. Touch tests put widgets on the scene, write their events into one
// shared list and compare its order. Drawing tests render a node into a small canvas and look at
// single pixels, with y growing upwards from the lower edge. Pictures are made in memory or
// written to the temporary folder, which has to be started as the file root before they are loaded
// by name.
struct WidgetTest : StageTest {
    // The anchor in the lower left corner makes the area cover exactly origin to origin + size in
    // the parent, which the touch points of the tests rely on.
    Widget& add(Node& parent, Rect area)
    {
        auto& made = parent.make<Widget>();
        made.setAnchor({0, 0});
        made.setPosition(area.origin);
        made.setSize(area.size);
        return made;
    }

    // The name is copied into the handler, so it may be a temporary. An event that the table does
    // not list would throw in at() and not pass unnoticed.
    void record(Widget& widget, const std::string& name)
    {
        widget.onTouch([this, name](TouchEvent event, const Touch&) {
            static const std::map<TouchEvent, std::string> names{{TouchEvent::began, " began"},
                {TouchEvent::moved, " moved"}, {TouchEvent::ended, " ended"},
                {TouchEvent::cancelled, " cancelled"}};
            seen.push_back(name + names.at(event));
        });
    }

    std::vector<std::string> seen;
};

// Opaque white with four bytes per pixel; the tests using it look only at the size.
Picture picture(int width, int height)
{
    return pictureOf({width, height, std::vector<std::uint8_t>(std::size_t(width * height * 4), 255)});
}

}

TEST_F(WidgetTest, EndsInsideAndCancelsOutsideOrWhenOutOfReach)
{
    Widget& button = add(*scene, {{100, 100}, {50, 50}});
    record(button, "button");
    // Shows and enables the button again before each touch, as the cases below hide or disable it.
    // The change under test runs between the frame of the beginning and the end of the touch.
    const auto touch = [&](Vec2 to, const std::function<void()>& meanwhile) {
        seen.clear();
        button.setVisible(true);
        button.setEnabled(true);
        stage::touchBegan({110, 110});
        stage::frame();
        meanwhile();
        stage::touchEnded(to);
        stage::frame();
        return seen.back();
    };
    EXPECT_EQ(touch({140, 140}, [] {}), "button ended");
    // Still the point where the finger came down, though it left at 140.
    EXPECT_EQ(button.touchStart(), (Vec2{110, 110}));
    EXPECT_EQ(touch({160, 110}, [] {}), "button cancelled");
    EXPECT_EQ(touch({110, 110}, [&] { button.setVisible(false); }), "button cancelled");
    EXPECT_EQ(touch({110, 110}, [&] { button.setEnabled(false); }), "button cancelled");
    // Scaled to a tenth from its lower left corner, the button covers 100 to 105 and no longer
    // holds 110. This case has to be the last: the scale is not reset, so a further touch would
    // not begin on the button.
    EXPECT_EQ(touch({110, 110}, [&] { button.setScale(0.1); }), "button cancelled")
        << "tests use the scale of the moment";
}

TEST_F(WidgetTest, TouchableChildrenWinAndUntouchableOnesLeaveItToTheParent)
{
    Widget& parent = add(*scene, {{0, 0}, {200, 200}});
    Widget& child = add(parent, {{0, 0}, {100, 100}});
    record(parent, "parent");
    record(child, "child");
    stage::tap({50, 50});
    // The same point is tapped twice: first the child keeps the touch to itself, then it lets it
    // through to the parent below.
    child.setTouchable(false);
    stage::tap({50, 50});
    EXPECT_THAT(seen, ElementsAre("child began", "child ended", "parent began", "parent ended"));

    seen.clear();
    child.setTouchable(true);
    // Disabling reaches down the tree: the child is touchable and enabled itself, but hears
    // nothing. The parent does not take its place either.
    parent.setEnabled(false);
    stage::tap({50, 50});
    EXPECT_THAT(seen, IsEmpty());
}

TEST_F(WidgetTest, PanelsKeepTouchesFromWhatTheyClip)
{
    auto& panel = scene->make<Panel>(Size{100, 100});
    // The child reaches from 50 to 150 and so sticks out of the panel, which ends at 100.
    record(add(panel, {{50, 50}, {100, 100}}), "child");
    stage::tap({120, 120});
    // From here on 120 is cut away and only the tap at 80 arrives. Of the two pairs expected, the
    // first comes from the tap before clipping.
    panel.setClipping(true);
    stage::tap({120, 120});
    stage::tap({80, 80});
    EXPECT_THAT(seen, ElementsAre("child began", "child ended", "child began", "child ended"));
}

TEST_F(WidgetTest, HandlersMayRemoveTheirWidgetWhichAnswersAgainWhenAddedAgain)
{
    Widget& button = add(*scene, {{0, 0}, {50, 50}});
    // The scene lets go of the button when it is removed. This pointer keeps it alive for the rest
    // of the handler and for adding it again.
    const auto held = button.shared_from_this();
    int taps = 0;
    button.onTap([&] {
        button.removeSelf();
        ++taps;
    });
    stage::tap({10, 10});
    // The button is off the stage now, so this tap meets nothing and the count stays at 1.
    stage::tap({10, 10});
    EXPECT_EQ(taps, 1);
    scene->add(held);
    stage::tap({10, 10});
    // The tap before has removed the button once more; tap() runs the handler all the same and
    // makes it 3.
    button.tap(); // by code, off stage too
    EXPECT_EQ(taps, 3);
}

TEST_F(WidgetTest, ListenersOfScreensEndWithoutTheWidgetsOwn)
{
    Widget& button = add(*scene, {{0, 0}, {50, 50}});
    int taps = 0;
    button.onTap([&] { ++taps; });
    // Ends listeners registered on the node, but not the handling of touches that belongs to the
    // widget, so the handler set by onTap still runs.
    button.stopListening();
    button.keepTouch(true);
    stage::tap({10, 10});
    EXPECT_EQ(taps, 1);
}

TEST_F(WidgetTest, CopiesTakeOverLooksButNoHandlers)
{
    auto& cell = scene->make<Panel>(Size{300, 200});
    cell.setName("cell");
    cell.setTag(600001);
    auto& box = cell.make<CheckBox>();
    box.setName("box");
    box.setSize({20, 20});
    box.setChecked(true);
    box.setZ(5);
    int events = 0;
    box.onChange([&](bool) { ++events; });
    auto& text = cell.make<TextLabel>("one");
    text.setName("text");
    auto& bar = cell.make<LoadingBar>();
    bar.setName("bar");
    bar.setPercent(12.5);
    cell.make<Node>().setName("effect"); // added by code: stays behind
    // Values attached to a widget are data of its owner and stay behind, unlike the name, tag,
    // depth, check mark and percentage.
    cell.values().set("id", 7);

    const auto copy = cell.clone();
    EXPECT_EQ(copy->kind(), WidgetKind::panel);
    EXPECT_EQ(copy->name(), "cell");
    EXPECT_EQ(copy->tag(), 600001);
    EXPECT_FALSE(copy->values().has("id"));
    EXPECT_EQ(copy->findNode("effect"), nullptr);
    EXPECT_EQ(copy->get<LoadingBar>("bar").percent(), 12.5);
    auto& copiedBox = copy->get<CheckBox>("box");
    EXPECT_TRUE(copiedBox.checked());
    EXPECT_EQ(copiedBox.z(), 5);
    // Toggles the copy. The count of 0 events shows that the handler of the original was not
    // copied, and the original stays checked, so the two share no state.
    copiedBox.tap();
    EXPECT_FALSE(copiedBox.checked());
    EXPECT_TRUE(box.checked());
    EXPECT_EQ(events, 0);

    // Texts are changed on both sides in turn, so sharing in either direction would show.
    copy->get<TextLabel>("text").setText("two");
    EXPECT_EQ(text.text(), "one");
    text.setText("three");
    EXPECT_EQ(copy->get<TextLabel>("text").text(), "two");
}

TEST_F(WidgetTest, PicturesGiveTheirSizeUnlessItIsFixed)
{
    Image image;
    image.setPicture(picture(30, 40));
    EXPECT_EQ(image.size(), (Size{30, 40}));
    image.setPicture(picture(50, 60));
    EXPECT_EQ(image.size(), (Size{50, 60}));
    // With insets a picture is stretched to fit the widget, so a new one must not dictate the
    // size: the 50 x 60 of the last picture remains.
    image.setInsets(Insets{10, 10, 10, 10});
    image.setPicture(picture(20, 20));
    EXPECT_EQ(image.size(), (Size{50, 60})) << "a nine-slice keeps its size";
    image.setInsets({});
    // A size set explicitly is fixed from then on, also after the insets are gone.
    image.setSize({146, 48});
    image.setPicture(picture(20, 20));
    EXPECT_EQ(image.size(), (Size{146, 48}));
}

TEST_F(WidgetTest, MissingPicturesAskForASubstituteOrLeaveTheOldOne)
{
    Image image;
    image.setPicture(picture(30, 40));
    // Returns false and leaves the former picture in place, so a missing file does not blank the
    // widget.
    EXPECT_FALSE(image.setPicture("no such picture.png"));
    EXPECT_EQ(image.picture()->original, (Size{30, 40}));

    int asked = 0;
    // Counts how often a substitute is asked for; the one-byte name below must not get this far.
    pictures::setSubstitute([&](std::string_view) {
        ++asked;
        return std::string();
    });
    EXPECT_FALSE(image.setPicture("x"));
    EXPECT_EQ(asked, 0) << "names under 2 bytes change nothing and ask nobody";
    EXPECT_FALSE(image.setPicture("no such picture.png"));
    EXPECT_EQ(asked, 1);
    // The function refers to the local counter, so it has to be taken out before the test returns.
    pictures::setSubstitute({});
}

TEST_F(WidgetTest, NineSlicesKeepTheirBordersHoweverLarge)
{
    // A red border of 2 points around a green middle.
    std::vector<Rgba> colours(16 * 16, red);
    for (std::size_t y = 2; y < 14; ++y)
        for (std::size_t x = 2; x < 14; ++x)
            colours[y * 16 + x] = green;
    Image frame;
    frame.setPicture(pictureOf(image(16, 16, colours)));
    frame.setInsets(Insets{2, 2, 2, 2});
    frame.setAnchor({0, 0});
    for (const int size : {20, 40}) {
        frame.setSize({double(size), double(size)});
        Canvas canvas(size, size);
        canvas.draw(frame);
        const Pixels pixels = canvas.pixels();
        // The columns 1 and size - 2 are the innermost pixels of the left and right borders: for
        // 40 those are 1 and 38.
        EXPECT_EQ(at(pixels, 1, size / 2), red);
        EXPECT_EQ(at(pixels, size - 2, size / 2), red);
        EXPECT_EQ(at(pixels, 5, 5), green);
        EXPECT_EQ(at(pixels, size - 6, size - 6), green);
    }
}

TEST_F(WidgetTest, BarsShowTheirShare)
{
    struct {
        // Anything outside 0 to 100 is brought to the nearer end. NaN has no nearer end and
        // becomes 0.
        double asked, shown;
    } const rows[] = {{-5, 0}, {0, 0}, {33.25, 33.25}, {100, 100}, {250, 100}, {std::nan(""), 0}};
    LoadingBar bar;
    for (const auto& row : rows) {
        bar.setPercent(row.asked);
        EXPECT_EQ(bar.percent(), row.shown);
    }

    // Anchoring the node in its lower left corner lets a size of 40 x 40 fill the canvas exactly.
    const auto pixelsOf = [](Node& node) {
        node.setAnchor({0, 0});
        Canvas canvas(40, 40);
        canvas.draw(node);
        return canvas.pixels();
    };
    EXPECT_TRUE(files::start(testing::TempDir(), testing::TempDir()));
    // A single red pixel, stretched over the whole bar, leaves the cut between red and clear as
    // the only thing to see.
    ASSERT_TRUE(files::writeExact(testing::TempDir() + "red.png", image(1, 1, {red}).toPng()));
    bar.setPicture("red.png");
    bar.setSize({40, 40});
    bar.setPercent(50);
    // Half of 40 is 20, so the cut lies between the pixels 19 and 21. Flipping fills the bar from
    // the right.
    EXPECT_EQ(at(pixelsOf(bar), 19, 20), red);
    EXPECT_EQ(at(pixelsOf(bar), 21, 20), clear);
    bar.setFlipped(true, false);
    EXPECT_EQ(at(pixelsOf(bar), 19, 20), clear);
    EXPECT_EQ(at(pixelsOf(bar), 21, 20), red);

    Progress clock("red.png");
    clock.setSize({40, 40});
    // 30 percent of a turn are 108 degrees, clockwise from the top. (30, 30) lies at 45 degrees
    // and (35, 18) a little past 90, both inside; (22, 5) at about 170 and (10, 30) at 315 are
    // outside.
    clock.setPercent(30);
    EXPECT_EQ(at(pixelsOf(clock), 30, 30), red);
    EXPECT_EQ(at(pixelsOf(clock), 35, 18), red);
    EXPECT_EQ(at(pixelsOf(clock), 22, 5), clear);
    EXPECT_EQ(at(pixelsOf(clock), 10, 30), clear);
    clock.setReversed(true);
    EXPECT_EQ(at(pixelsOf(clock), 10, 30), red);
    EXPECT_EQ(at(pixelsOf(clock), 30, 30), clear);
    clock.setReversed(false);
    // Filled from the lower edge, 30 percent of 40 is 12, so row 10 is red and row 14 is clear.
    clock.setWay(Progress::Way::upward);
    EXPECT_EQ(at(pixelsOf(clock), 20, 10), red);
    EXPECT_EQ(at(pixelsOf(clock), 20, 14), clear);
}

TEST_F(WidgetTest, DigitsDropWhatTheirStripLacks)
{
    EXPECT_TRUE(files::start(testing::TempDir(), testing::TempDir()));
    // "/0123": red, green, blue, white, black
    ASSERT_TRUE(files::writeExact(
        testing::TempDir() + "strip.png", image(5, 1, {red, green, blue, white, black}).toPng()));
    // The strip starts at '/', which stands just before '0' in ASCII, so '2' is its fourth
    // picture. It ends at '3': the 9 leaves no gap, and three digits of one pixel remain.
    Digits digits({"strip.png", From::file, {1, 1}, '/'}, "2/91");
    EXPECT_EQ(digits.size(), (Size{3, 1}));
    digits.setAnchor({0, 0});
    Canvas canvas(4, 1);
    canvas.draw(digits);
    const Pixels pixels = canvas.pixels();
    EXPECT_EQ(at(pixels, 0, 0), white);
    EXPECT_EQ(at(pixels, 1, 0), red);
    EXPECT_EQ(at(pixels, 2, 0), blue);
    EXPECT_EQ(at(pixels, 3, 0), clear);
}

TEST_F(WidgetTest, EveryKindBearsATextAndAnAbsentWidget)
{
    // No widget and a node without text are both accepted and ignored, so callers need no check of
    // their own.
    setText(nullptr, "nobody");
    Node plain;
    setText(plain, "nobody");
    Button button;
    button.setSize({109, 42});
    setText(button, "确定");
    EXPECT_EQ(button.caption().text(), "确定");
    // The caption is centred in the button: 109 / 2 = 54.5 and 42 / 2 = 21. It is also the only
    // child, so setting the text has added nothing else.
    EXPECT_EQ(button.caption().position(), (Vec2{54.5, 21}));
    EXPECT_EQ(button.children().size(), 1u);
    Label label("old");
    setText(label, "new");
    EXPECT_EQ(label.text(), "new");
    RichText rich({{"消耗", {.size = 20}}, {"100", {.size = 40}}});
    // Replaces both runs by one. A single full-width character is as wide as its font size, so 20
    // and not 40 shows whose style was used.
    setText(rich, "球");
    EXPECT_EQ(rich.size().width, 20) << "in the first run's style";
}

TEST_F(WidgetTest, OnlyTheUserRaisesEventsOfCheckBoxes)
{
    auto& box = scene->make<CheckBox>();
    box.setSize({40, 40});
    stage::tap({10, 10});
    EXPECT_TRUE(box.checked()) << "with nobody listening, too";
    std::vector<bool> changes;
    box.onChange([&](bool checked) { changes.push_back(checked); });
    // Set to false and back to true, so each call really changes the state and still nothing is
    // reported. The tap then unchecks it.
    box.setChecked(false);
    box.setChecked(true);
    EXPECT_THAT(changes, IsEmpty());
    stage::tap({10, 10});
    EXPECT_THAT(changes, ElementsAre(false));
    // Let go outside the box, the touch is cancelled: neither the mark nor the number of events
    // changes.
    drag({10, 10}, {100, 10});
    EXPECT_FALSE(box.checked());
    EXPECT_EQ(changes.size(), 1u);
}

TEST_F(WidgetTest, ProgramsOfASubtreeLeaveItsTextsAlone)
{
    Button button;
    button.setText("领取");
    auto& icon = button.make<Image>();
    const auto plain = programs::get(programs::plain);
    setSubtreeProgram(button, plain);
    EXPECT_EQ(button.program(), plain);
    EXPECT_EQ(icon.program(), plain);
    // The caption is skipped even though it is part of the subtree; only a program set on it
    // directly takes effect.
    EXPECT_EQ(button.caption().program(), nullptr);
    button.caption().setProgram(plain);
    // A program given to the caption itself is carried over to the caption of the copy.
    EXPECT_EQ(button.clone()->get<TextLabel>("").program(), plain);
}
