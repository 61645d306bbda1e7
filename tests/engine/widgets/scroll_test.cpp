// Lists under the finger and under the game's hand.
#include "engine/sprites/sprite.h"
#include "engine/support.h"
#include "engine/widgets/page_view.h"
#include "engine/widgets/scroll_view.h"
#include "engine/widgets/slider.h"

using testing::Each;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Drives scroll views, their sliders and page views with simulated touches, wheel turns and
// elapsed time, then reads back positions, percentages and recorded events. The shared fixture
// holds an upright list of 200 x 200 points over 1000 points of content. y grows upwards, so the
// inner position is -800 at the top, which is 0 percent, and 0 at the bottom, which is 100
// percent. Touches take effect when a frame runs, while jumps and size changes can be read at
// once. The slider tests extend the same fixture and bind their slider to the list themselves.
constexpr Size viewSize{200, 200};

struct ScrollTest : StageTest {
    ScrollTest()
        : list(scene->make<ScrollView>(viewSize))
    {
        // Leaves 1000 - 200 = 800 points to scroll, so one percent is 8 points in the tests that
        // keep this size.
        list.setInnerSize({200, 1000});
    }

    // Anchored at its lower left corner, so y is the lower edge in the parent's coordinates. With
    // the list at its top, a row at y = 900 lies between 100 and 200 on the screen, where a touch
    // at y = 150 meets it.
    Widget& row(Node& parent, double y, double height = 100)
    {
        auto& made = parent.make<Widget>();
        made.setAnchor({0, 0});
        made.setPosition(0, y);
        made.setSize({200, height});
        made.onTouch([this](TouchEvent event, const Touch&) { touches.push_back(event); });
        return made;
    }

    ScrollView& list;
    // Shared by the rows of a test: the record tells which events came and in what order, but not
    // from which row.
    std::vector<TouchEvent> touches;
};

}

TEST_F(ScrollTest, InnerSizeAndPositionsHoldTheirRules)
{
    EXPECT_EQ(list.percentY(), 0);
    EXPECT_EQ(list.innerPosition(), (Vec2{0, -800}));
    // A quarter of the 800 points is 200, counted down from the top: -800 + 200 = -600.
    list.jumpTo({.y = 25});
    EXPECT_EQ(list.innerPosition(), (Vec2{0, -600}));
    // The range grows to 1200 while 200 points stay scrolled away above: -1200 + 200 = -1000.
    list.setInnerSize({200, 1400}); // the distance from the top stays
    EXPECT_EQ(list.innerPosition(), (Vec2{0, -1000}));
    // A position above 0 would lift the content's lower edge into the view, so it is held at 0.
    list.setInnerPosition({0, 50});
    EXPECT_EQ(list.innerPosition(), (Vec2{0, 0}));
    EXPECT_EQ(list.percentY(), 100);
    // An inner size smaller than the view is raised to the view's. Nothing is left to scroll then:
    // the percentage reads 0, and the jump below changes nothing.
    list.setInnerSize({0, 0});
    EXPECT_EQ(list.innerSize(), viewSize);
    EXPECT_EQ(list.innerPosition(), (Vec2{0, 0}));
    EXPECT_EQ(list.percentY(), 0);
    list.jumpTo({.x = 50, .y = 50});
    EXPECT_EQ(list.innerPosition(), (Vec2{0, 0}));
}

TEST_F(ScrollTest, MovesNoFurtherThanToSeeAChild)
{
    Widget& panel = row(list, 300, 400);
    // In the list's coordinates this child spans 400 to 450, as its panel starts at 300. A reveal
    // therefore has to add up the positions of the parents between the child and the list.
    const Widget& inside = row(panel, 100, 50);
    const struct {
        // At -800 the view shows 800 to 1000, so the lower edge at 400 needs -400. At 0 it shows 0
        // to 200, so the upper edge at 450 needs 200 - 450 = -250. At -300 the child is already in
        // view and nothing moves. The panel's top is at 700, which gives 200 - 700 = -500.
        double from, to;
        const Node& shown;
    } rows[]{
        {-800, -400, inside},                      // its lower edge comes to the view's
        {0, -250, inside},                         // and its upper edge
        {-300, -300, inside}, {-800, -500, panel}, // what is higher than the view is seen from its top
    };
    for (const auto& [from, to, shown] : rows) {
        list.setInnerPosition({0, from});
        list.reveal(shown);
        EXPECT_EQ(list.innerPosition().y, to) << from;
    }
}

TEST_F(ScrollTest, ScrollsInTimeAndAJumpEndsThat)
{
    // With false as the last argument, half the time brings the list about half the way.
    list.scrollTo({.y = 100}, 0.5, false);
    pass(0.25);
    EXPECT_NEAR(list.percentY(), 50, 5);
    pass(0.3);
    EXPECT_EQ(list.percentY(), 100);
    list.scrollTo({.y = 0}, 0.5);
    pass(0.1);
    // Resized in the middle of the movement: the range is now 400, so the jump to 50 percent lands
    // at -200. The second that passes afterwards shows that the scroll begun before no longer
    // pulls the list to the top.
    list.setInnerSize({200, 600});
    list.jumpTo({.y = 50});
    EXPECT_EQ(list.innerPosition().y, -200);
    pass(1);
    EXPECT_EQ(list.innerPosition().y, -200);
}

TEST_F(ScrollTest, ReportsMovementsAndEndsToEveryListener)
{
    std::vector<ScrollEvent> first, second;
    list.onScroll([&](ScrollEvent event) { first.push_back(event); });
    // The number returned is the key for dropping this one listener; the other one stays.
    const int dropped = list.onScroll([&](ScrollEvent event) { second.push_back(event); });
    list.jumpTo({.y = 50});
    // Jumping to where the list already stands reports nothing, which is why the second listener
    // has heard a single movement when it is dropped.
    list.jumpTo({.y = 50});
    list.dropScrollHandler(dropped);
    list.jumpTo({.y = 100});
    list.jumpTo({.y = 0});
    // Reaching an end is reported after the movement that led there, and only the jumps to 100 and
    // 0 do so. No frame has to run in between.
    EXPECT_THAT(first,
        ElementsAre(ScrollEvent::moved, ScrollEvent::moved, ScrollEvent::bottom, ScrollEvent::moved,
            ScrollEvent::top));
    EXPECT_THAT(second, ElementsAre(ScrollEvent::moved));
}

TEST_F(ScrollTest, TakesATouchOverAfterEightPoints)
{
    row(list, 900);
    int outside = 0;
    // Hears touches before the nodes below it and claims them by returning true, so it would
    // notice if the list cut a touch off for everyone.
    scene->listen({.began = [](const Touch&) { return true; },
        .ended = [&](const Touch&) { ++outside; },
        .beforeSubtree = true});
    // Exactly 8 points are still a touch of the row, so it gets its end and the list stays where
    // it is.
    drag({50, 150}, {50, 158});
    EXPECT_THAT(touches, testing::Contains(TouchEvent::ended));
    EXPECT_EQ(list.percentY(), 0);

    touches.clear();
    stage::touchBegan({50, 150});
    // The ninth point makes the list take over: the row is told of a cancel and hears nothing
    // more, not even the end of the touch.
    stage::touchMoved({50, 159});
    stage::frame();
    EXPECT_EQ(touches.back(), TouchEvent::cancelled);
    stage::touchMoved({50, 199});
    stage::frame();
    // The move that crosses the limit counts in full: 9 points up to 159 and 40 more up to 199
    // make 49.
    EXPECT_EQ(list.innerPosition().y, -800 + 49);
    EXPECT_EQ(list.lastDrag(), DragDirection::up);
    stage::touchEnded({50, 199});
    stage::frame();
    EXPECT_EQ(touches.back(), TouchEvent::cancelled);
    // Both touches of this test end for the outer listener, the one that was taken over as well.
    EXPECT_EQ(outside, 2) << "listeners around the view keep their touch";
}

TEST_F(ScrollTest, FollowsTheFingerAtTheScaleOfItsLayout)
{
    list.setScale(0.4);
    stage::touchBegan({20, 20});
    // The limit is measured on the screen. Measured in the list's own points, 17.5 would already
    // be past it and a shrunken list would take touches over too early.
    stage::touchMoved({20, 27}); // 17.5 of its own points, but 7 on the screen
    stage::frame();
    EXPECT_EQ(list.percentY(), 0);
    stage::touchMoved({20, 47});
    stage::frame();
    // Once scrolling, screen points are divided by the scale: 20 / 0.4 = 50. The 7 points moved
    // before the takeover are not made up for, otherwise this would be 67.5.
    EXPECT_NEAR(list.innerPosition().y, -800 + 50, 1e-9);
}

TEST_F(ScrollTest, LeavesTouchesThatAreKept)
{
    Widget& card = row(list, 900);
    // Without this the move of 40 points below would go to the list and the card would be
    // cancelled.
    card.keepTouch(true);
    stage::touchBegan({50, 150});
    stage::frame();
    scene->add(card.shared_from_this()); // lifted out of the list
    stage::touchMoved({50, 190});
    stage::frame();
    EXPECT_EQ(list.percentY(), 0);
    EXPECT_EQ(touches.back(), TouchEvent::moved);
    // In the scene the card keeps its position of 900, so it now spans 900 to 1000 on the screen.
    // The touch has to finish in there to count as ended and not as cancelled.
    stage::touchEnded({50, 950});
    stage::frame();
    EXPECT_EQ(touches.back(), TouchEvent::ended);
}

TEST_F(ScrollTest, RunsOnBouncesAndComesToRest)
{
    drag({50, 50}, {50, 190}, 3);
    const double released = list.innerPosition().y;
    pass(3);
    const double rested = list.innerPosition().y;
    // The list runs on for more than 100 points after the finger has left. Checking again 0.1
    // seconds later shows that it has stopped and is not merely slow.
    EXPECT_GT(rested, released + 100);
    pass(0.1);
    EXPECT_EQ(list.innerPosition().y, rested);

    std::vector<double> way;
    list.onScroll([&](ScrollEvent) { way.push_back(list.innerPosition().y); });
    // 5 percent is 40 points from the top, so dragging down by 180 pulls the content past its end.
    // It may overshoot by less than a view's height and must return to exactly -800.
    list.jumpTo({.y = 5});
    drag({50, 190}, {50, 10}, 3); // beyond the top
    pass(3);
    EXPECT_LT(*std::ranges::min_element(way), -800);
    EXPECT_GT(*std::ranges::min_element(way), -1000);
    EXPECT_EQ(list.innerPosition().y, -800);

    way.clear();
    list.setBounce(false);
    list.setInertia(false);
    // Without bounce the drag down stops at the top. Without inertia the next one moves the list
    // by just its own 50 points, and the second that passes adds nothing.
    drag({50, 190}, {50, 10}, 3);
    drag({50, 10}, {50, 60}, 3);
    pass(1);
    EXPECT_EQ(list.innerPosition().y, -750);
    EXPECT_THAT(way, Each(testing::Ge(-800)));
}

TEST_F(ScrollTest, UntouchableViewsStandStillButTheirButtonsWork)
{
    row(list, 900);
    list.setTouchable(false);
    // The row reaches from 100 to 200 on the screen, so a drag of 80 points begins and ends on it.
    // Since the list does not take part, the row is given a normal end.
    drag({50, 110}, {50, 190});
    EXPECT_EQ(list.percentY(), 0);
    EXPECT_EQ(touches.back(), TouchEvent::ended);
}

TEST_F(ScrollTest, NestedViewsShareTheirTouchesByAxis)
{
    auto& strip = list.make<ScrollView>(Size{200, 100}, ScrollDirection::horizontal);
    strip.setPosition(0, 900);
    strip.setInnerSize({600, 100});
    // 100 points sideways against 20 upwards: the inner, flat view wins although the touch lies on
    // both.
    drag({150, 150}, {50, 170});
    EXPECT_GT(strip.percentX(), 0);
    EXPECT_EQ(list.percentY(), 0);
    const double before = strip.percentX();
    // Lets the strip run out first, so that its own motion does not mix with the next drag.
    pass(3);
    drag({150, 110}, {160, 190});
    EXPECT_GT(list.percentY(), 0);
    // The 10 points to the right would have lowered the strip's percentage if it had followed the
    // second drag. Running on from the first one can only have raised it.
    EXPECT_GE(strip.percentX(), before);
}

TEST_F(ScrollTest, FollowsTheWheelWithoutATouch)
{
    row(list, 900);
    const auto turn = [this](Vec2 point, double notches) {
        stage::turnWheel(point, notches);
        pass(0.3);
        // Distance from the top, so 0 means that the list has not moved or is back at its start.
        return list.innerPosition().y + 800;
    };
    const double notch = turn({50, 150}, -1);
    EXPECT_GT(notch, 0);
    EXPECT_THAT(touches, IsEmpty());
    // A second notch arrives before the first has been carried out. It is added to the goal of
    // that movement, not to the place reached so far, so three notches are complete in the end.
    stage::turnWheel({50, 50}, -1);
    EXPECT_NEAR(turn({50, 50}, -1), 3 * notch, 1e-9) << "faster than it moves";
    EXPECT_EQ(turn({50, 50}, 9), 0) << "no further than to its end";
    EXPECT_EQ(turn({250, 50}, -1), 0) << "beside it";

    auto& popup = scene->make<ColourLayer>(Colour{}, 0);
    popup.blockTouches();
    EXPECT_EQ(turn({50, 50}, -1), 0) << "below a popup";
    // The popup must go before the next cases, or it would explain on its own why nothing moves.
    popup.removeSelf();
    list.setTouchable(false);
    EXPECT_EQ(turn({50, 150}, -1), 0) << "it stands still";
    Slider& slider = scene->make<Slider>();
    slider.setSize({200, 20});
    slider.setPosition(400, 100);
    // A bound slider lets the wheel move a list that takes no touches. The slider lies beside the
    // list, so the turn over it shows that it passes the wheel on.
    list.bindSlider(slider);
    EXPECT_NEAR(turn({50, 150}, -1), notch, 1e-9) << "what only its slider moves";
    EXPECT_NEAR(turn({400, 100}, -1), 2 * notch, 1e-9) << "over the slider";
}

// An ordinary wheel turns upright only.
TEST_F(ScrollTest, TheWheelMovesAFlatListOnlyWhereNoneIsUpright)
{
    auto& inside = list.make<ScrollView>(Size{200, 100}, ScrollDirection::horizontal);
    inside.setPosition(0, 900);
    auto& alone = scene->make<ScrollView>(Size{200, 100}, ScrollDirection::horizontal);
    alone.setPosition(300, 0);
    auto& pages = scene->make<PageView>(Size{200, 100});
    pages.setPosition(600, 0);
    for (ScrollView* const strip : {&inside, &alone})
        strip->setInnerSize({600, 100});
    // Three pages, so that one notch could overshoot: it has to turn exactly one page and stop at
    // 1.
    for (int i = 0; i < 3; ++i) {
        const auto page = std::make_shared<Panel>(Size{200, 100});
        page->setTouchable(true);
        pages.addPage(page);
    }
    for (const double x : {50, 350, 650}) {
        // The strip within the list appears between 100 and 200 on the screen, hence y = 150
        // there. The other two views stand at the bottom and are met at y = 50.
        stage::turnWheel({x, x < 300 ? 150.0 : 50.0}, -1);
        pass(1);
    }
    EXPECT_GT(list.percentY(), 0);
    EXPECT_EQ(inside.percentX(), 0);
    EXPECT_GT(alone.percentX(), 0);
    EXPECT_EQ(pages.currentPage(), 1);

    pages.setTouchable(false);
    stage::turnWheel({650, 50}, -1);
    pass(1);
    EXPECT_EQ(pages.currentPage(), 1) << "it stands still";
}

TEST_F(ScrollTest, LinesUpWhatItHolds)
{
    row(list, 7, 100).setSize({80, 100});
    // Hidden children take neither space nor a gap, and the position of 7 given to the rows has no
    // influence: the order of the children decides.
    row(list, 7).setVisible(false);
    auto& middle = list.make<Widget>(); // anchored in its middle
    middle.setSize({80, 140});
    row(list, 7, 60).setSize({60, 60});
    // Compares lower left corners, which makes the child anchored in its middle comparable with
    // the others.
    const auto corners = [this] {
        std::vector<Vec2> all;
        for (const auto& child : list.children())
            if (child->visible())
                all.push_back(child->box().origin);
        return all;
    };

    list.lineUp(10);
    // 100 + 140 + 60 and two gaps of 10 make 320. The column is as wide as its widest child, 80,
    // and centred at (200 - 80) / 2 = 60; the child of 60 starts at that left edge too.
    EXPECT_EQ(list.innerSize(), (Size{200, 320}));
    EXPECT_THAT(corners(), ElementsAre(Vec2{60, 220}, Vec2{60, 70}, Vec2{60, 0}));
    // Two columns of 80 and a gap are 170 wide and start at 15 and 105. The first line is as high
    // as its highest child, so the height is 140 + 10 + 60 = 210, and children hang from the top
    // of their line: 210 - 100 = 110.
    list.lineUp(10, 2);
    EXPECT_EQ(list.innerSize(), (Size{200, 210}));
    EXPECT_THAT(corners(), ElementsAre(Vec2{15, 110}, Vec2{105, 70}, Vec2{15, 0}));
    list.setDirection(ScrollDirection::horizontal);
    list.lineUp(10);
    // Widths add up now: 80 + 10 + 80 + 10 + 60 = 240. The line is 140 high and centred, so the
    // upper edges meet at 170: 70 + 100, 30 + 140, 110 + 60.
    EXPECT_EQ(list.innerSize(), (Size{240, 200}));
    EXPECT_THAT(corners(), ElementsAre(Vec2{0, 70}, Vec2{90, 30}, Vec2{180, 110}));
}

TEST_F(ScrollTest, KnowsWhatCanBeSeenOfIt)
{
    auto& strip = list.make<ScrollView>(Size{200, 100}, ScrollDirection::horizontal);
    strip.setPosition(0, 850);
    // Given in the scene's coordinates and cut by the views around it. The strip first stands at
    // 50 to 150; 12.5 percent lifts it by 100 to 150 to 250, of which the list shows 50 points.
    EXPECT_EQ(strip.visibleArea(), (Rect{{0, 50}, {200, 100}}));
    list.jumpTo({.y = 12.5});
    EXPECT_EQ(strip.visibleArea(), (Rect{{0, 150}, {200, 50}}));
}

TEST_F(ScrollTest, DrawsOnlyWhatIsInView)
{
    struct Counting : Widget {
        void draw(Painter&) override { ++drawn; }
        int drawn = 0;
    };
    std::vector<Counting*> cells;
    for (int i = 0; i < 10; ++i) {
        auto& cell = list.make<Counting>();
        cell.setSize({200, 100});
        cell.setAnchor({0, 0});
        // Cell 0 is at the bottom, so at the start only cells 8 and 9 are in view.
        cell.setPosition(0, i * 100);
        cells.push_back(&cell);
    }
    stage::drawFrames(true);
    auto& flag = cells[0]->make<Counting>();
    flag.setSize({10, 10});
    stage::frame();
    EXPECT_EQ(cells[9]->drawn, 1);
    EXPECT_EQ(cells[0]->drawn, 0);
    EXPECT_EQ(flag.drawn, 0);

    // What is skipped is decided node by node: the flag of cell 0 now lies at 900 in the content
    // and is drawn, while its parent is still left out. Skipping whole subtrees would lose it.
    flag.setPosition(0, 900);
    stage::frame();
    EXPECT_EQ(flag.drawn, 1) << "it hangs far out of its cell";
    EXPECT_EQ(cells[0]->drawn, 0);
}

namespace {

struct SliderTest : ScrollTest {
    SliderTest()
        : slider(scene->make<Slider>())
    {
        slider.setPosition(400, 100); // upright, from 200 down to 0
        slider.setSize({200, 20});
        // The turn puts 0 percent at the upper end, so the knob moves down as the list does.
        slider.setRotation(90);
        slider.onChange([this](double percent) { changes.push_back(percent); });
    }

    Slider& slider;
    // Holds only what the slider reports through onChange, so it stays empty as long as code or
    // the list sets the value.
    std::vector<double> changes;
};

}

TEST_F(SliderTest, FollowsItsListWithoutEcho)
{
    int scrolls = 0;
    list.onScroll([&](ScrollEvent event) { scrolls += event == ScrollEvent::moved; });
    list.bindSlider(slider);
    // Binding the same slider again must not double anything: the count of 5 at the end is four
    // jumps and one set position.
    list.bindSlider(slider);
    EXPECT_DOUBLE_EQ(slider.knobLength(), 40) << "a fifth of the content is in view";
    // In doubles 0.29 * 100 and 0.58 * 100 fall just short of 29 and 58, so plain truncation would
    // show 28 and 57. Yet 12.5 below has to become 12.
    for (const double percent : {29, 58, 100, 0}) {
        list.jumpTo({.y = percent});
        EXPECT_EQ(slider.percent(), percent);
    }
    list.setInnerPosition({0, -800 + 100}); // 12.5 percent
    EXPECT_EQ(slider.percent(), 12);
    pass(0.2);
    EXPECT_EQ(scrolls, 5);
    EXPECT_THAT(changes, IsEmpty());
    list.setInnerSize({200, 400});
    // Half of the content is in view now, so the knob takes half of the 200 points.
    EXPECT_DOUBLE_EQ(slider.knobLength(), 100);
}

TEST_F(SliderTest, IsThereOnlyWhileThereIsSomethingToScroll)
{
    EXPECT_TRUE(slider.needed()) << "it is no list's";
    list.bindSlider(slider);
    // 200 is exactly the view's height and 150 is raised to it, so both leave nothing to scroll;
    // 201 leaves one point.
    for (const double height : {1000, 200, 150, 201, 0}) {
        list.setInnerSize({200, height});
        EXPECT_EQ(slider.needed(), height > 200) << height;
        EXPECT_EQ(slider.takesTouches(), height > 200) << height;
    }
    // After the size of 0 the content counts as empty. The view's former height, to which it was
    // filled up, does not become something to scroll when the view shrinks to 100.
    list.setSize({200, 100});
    EXPECT_FALSE(slider.needed());
    list.setInnerSize({200, 150});
    EXPECT_TRUE(slider.needed());
    list.setSize({200, 150});
    EXPECT_FALSE(slider.needed());
}

TEST_F(SliderTest, DrivesItsListWhileTheUserDrags)
{
    list.bindSlider(slider);
    // The knob is 40 long, so at 0 percent its middle is at 200 - 20 = 180. Grasping it there must
    // not move it.
    stage::touchBegan({400, 180}); // in the middle of the knob
    stage::frame();
    EXPECT_THAT(changes, IsEmpty());
    stage::touchMoved({400, 100});
    stage::frame();
    // The middle of the knob can travel 200 - 40 = 160 points, of which 80 are 50 percent.
    EXPECT_THAT(changes, ElementsAre(testing::DoubleNear(50, 1e-9)));
    slider.setPercent(7);
    pass(0.2);
    EXPECT_NEAR(slider.percent(), 50, 1e-9) << "the finger holds it";
    EXPECT_NEAR(list.percentY(), 50, 1e-9);
    stage::touchEnded({400, 100});
    stage::frame();
    // Released, the slider accepts the value, but setting it by code neither raises an event nor
    // moves the list.
    slider.setPercent(7);
    EXPECT_EQ(slider.percent(), 7);
    EXPECT_EQ(changes.size(), 1u);
    EXPECT_NEAR(list.percentY(), 50, 1e-9);

    // At 7 percent the knob spans about 149 to 189, so this touch meets it and does not move it.
    stage::touchBegan({400, 180});
    stage::frame();
    list.jumpTo({.y = 80});
    stage::touchEnded({400, 180});
    stage::frame();
    EXPECT_EQ(slider.percent(), 80) << "the list has changed under the resting finger";
}

// Pages are as wide as the view, so page n stands at -200 * n.
TEST_F(StageTest, PagesTurnOneAtATime)
{
    auto& pages = scene->make<PageView>(Size{200, 100});
    std::vector<int> turned;
    pages.onTurned([&](int page) { turned.push_back(page); });
    int taps = 0;
    for (int i = 0; i < 3; ++i) {
        auto page = std::make_shared<Panel>(Size{200, 100});
        page->onTap([&] { ++taps; });
        pages.addPage(page);
    }
    stage::tap({100, 50});
    EXPECT_EQ(taps, 1);
    // 60 points are less than half a page, so it is the speed that turns the page.
    drag({190, 50}, {130, 50}, 2); // a flick
    pass(1);
    EXPECT_EQ(pages.innerPosition().x, -200);
    drag({100, 50}, {140, 50}, 2);
    pass(1);
    EXPECT_EQ(pages.currentPage(), 0);
    // 10 points exceed the limit of 8, so the page loses its touch and no tap follows.
    drag({190, 50}, {180, 50}, 1);
    pass(1);
    EXPECT_EQ(taps, 1) << "a touch that moves the pages is no tap";
    pages.turnTo(2);
    // The target page is current at once, before the movement has had time to finish.
    EXPECT_EQ(pages.currentPage(), 2);
    pass(1);
    // A page that does not exist changes nothing in the record: the last one reported remains 2.
    pages.turnTo(9);
    pass(1);
    EXPECT_EQ(turned.front(), 1);
    EXPECT_EQ(turned.back(), 2);
    pages.removePages();
    EXPECT_EQ(pages.pageCount(), 0);
    EXPECT_EQ(pages.currentPage(), 0);
}
