/*
 * Checks the way of touches, keys and typed text from the window to the listeners. Input is queued
 * and handed out in the next frame, from the topmost node down, until a listener swallows it;
 * whoever claims a touch in began gets exactly one ended or cancelled for it. The click tests lay
 * widgets over one another to see which clicks of a quick series count and which are dropped.
 * Further tests cover input that arrives during a scene change or a wait, and which field typed
 * text goes to.
 */
#include "engine/support.h"

#include <SDL.h>

#include "core/clock.h"
#include "core/wait.h"
#include "engine/support_witness.h"
#include "engine/widgets/widget.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

struct TouchTest : StageTest {
    std::vector<std::string> events;
    std::vector<std::string> taken() { return std::exchange(events, {}); }

    // A listener that claims every touch and notes what it hears.
    TouchListener note(const std::string& name, bool swallow = false)
    {
        const auto tell = [this, name](const char* event) {
            return [this, name, event](const Touch&) { events.push_back(name + " " + event); };
        };
        TouchListener listener;
        // Returning true claims the touch; without it the listener would hear neither moves nor
        // the end.
        listener.began = [tell](const Touch& touch) { return tell("began")(touch), true; };
        listener.moved = tell("moved");
        listener.ended = tell("ended");
        listener.cancelled = tell("cancelled");
        listener.swallow = swallow;
        return listener;
    }
    Node& listening(Node& parent, const std::string& name, bool swallow = false)
    {
        Node& node = parent.make<Node>();
        node.listen(note(name, swallow));
        return node;
    }
};

// Shows only what lies left of x = 100.
struct LeftHalf : Node {
    // The point is in the node's own coordinates: under a scale of 2, a tap at 150 arrives as 75
    // and is shown, one at 250 as 125 and is not.
    bool shows(Vec2 point) const override { return point.x < 100; }
};

struct Disabled : Node {
    bool takesTouches() const override { return false; }
};

}

TEST_F(TouchTest, GoFromTheTopmostDownUntilSwallowed)
{
    listening(*scene, "below");
    Node& parent = listening(*scene, "parent", true);
    parent.setZ(3);
    listening(parent, "child");
    listening(parent, "behind").setZ(-1);
    listening(*scene, "above").setZ(5);
    listening(stage::notificationNode(), "notification");
    stage::touchBegan({10, 10});
    stage::frame();
    // The child lies over its parent, and the child with z -1 under it. The parent swallows, so
    // neither that one nor below hears anything.
    EXPECT_THAT(taken(), ElementsAre("notification began", "above began", "child began", "parent began"));
    // Who hears a touch is settled when it begins. A listener added later stays out of it, and
    // those who claimed it follow it even far outside the window.
    parent.listen(note("too late"));
    stage::touchMoved({5000, 10});
    stage::frame();
    EXPECT_THAT(taken(), ElementsAre("notification moved", "above moved", "child moved", "parent moved"));
    stage::touchEnded({5000, 10});
    stage::frame();
    EXPECT_THAT(taken(), ElementsAre("notification ended", "above ended", "child ended", "parent ended"));
}

TEST_F(TouchTest, AListenerBeforeItsSubtreeHearsWhatIsTakenInside)
{
    TouchListener first = note("scene");
    first.beforeSubtree = true;
    scene->listen(first);
    Node& popup = scene->make<Node>();
    first = note("popup");
    first.beforeSubtree = true;
    popup.listen(first);
    listening(popup, "button", true);
    Node& cover = listening(*scene, "cover", true);
    stage::tap({10, 10});
    // Going before its subtree does not lift a listener above other branches: cover lies over
    // popup and swallows, so popup hears nothing until cover is gone.
    EXPECT_THAT(taken(), ElementsAre("scene began", "cover began", "scene ended", "cover ended"));
    cover.removeSelf();
    stage::tap({10, 10});
    EXPECT_THAT(taken(),
        ElementsAre(
            "scene began", "popup began", "button began", "scene ended", "popup ended", "button ended"));
}

TEST_F(TouchTest, HiddenClippedAndDisabledPartsGetNone)
{
    Node& hidden = listening(*scene, "hidden");
    hidden.setVisible(false);
    listening(hidden, "in hidden");
    listening(scene->make<Disabled>(), "in disabled");
    Node& clip = scene->make<LeftHalf>();
    clip.setScale(2);
    listening(clip, "clipped");
    // Full transparency does not hide a node from touches; only setVisible does.
    listening(*scene, "transparent").setOpacity(0);
    stage::tap({250, 10});
    EXPECT_THAT(taken(), ElementsAre("transparent began", "transparent ended"));
    stage::tap({150, 10});
    EXPECT_THAT(
        taken(), ElementsAre("transparent began", "clipped began", "transparent ended", "clipped ended"));
}

TEST_F(TouchTest, TellsStartPreviousAndCurrentPoint)
{
    std::vector<Vec2> points;
    TouchListener listener;
    listener.began = [](const Touch&) { return true; };
    listener.moved = listener.ended = [&](const Touch& touch) {
        points.insert(points.end(), {touch.start, touch.previous, touch.point});
    };
    scene->listen(listener);
    stage::touchBegan({1, 1});
    stage::touchMoved({2, 2});
    stage::touchMoved({3, 3}); // only the last place in a frame counts
    stage::touchEnded({4, 4});
    stage::frame();
    // The two moves arrive as one, from (1, 1) to (3, 3). The end then has (3, 3) as its previous
    // point, and start stays (1, 1) throughout.
    EXPECT_THAT(points, ElementsAre(Vec2(1, 1), Vec2(1, 1), Vec2(3, 3), Vec2(1, 1), Vec2(3, 3), Vec2(4, 4)));
}

TEST_F(TouchTest, SwallowingMayBeSwitchedOnInBegan)
{
    listening(*scene, "below");
    TouchListener& top = scene->make<Node>().listen({});
    // The assignment sets the flag on the stored listener and returns true as the claim, so
    // swallow must be read after began has run.
    top.began = [&](const Touch&) { return top.swallow = true; };
    stage::tap({1, 1});
    EXPECT_THAT(events, IsEmpty());
}

struct ClickTest : TouchTest {
    static void click(double way = 0, double length = 0)
    {
        stage::touchBegan({600, 40});
        pass(length);
        stage::touchEnded({600, 40 + way});
    }
    static void clickEach(double seconds, int times)
    {
        constexpr double length = 0.08; // of a press
        // The press counts towards the interval, so the time from one press to the next is exactly
        // the given one, which must not be below 0.08.
        for (int n = 0; n < times; ++n)
            click(0, length), pass(seconds - length);
    }
    // Over all that lies there.
    void lay(
        const std::string& name, const std::function<void()>& tapped = [] {})
    {
        auto& button = layer.make<Widget>();
        button.setName(name);
        button.setSize({2000, 2000});
        // The name is noted before the deed runs, so the list stays in order when the deed lays
        // something new. What is laid last lies on top.
        button.onTap([this, name, tapped] { events.push_back(name), tapped(); });
    }
    Node& layer = scene->make<Node>();
};

TEST_F(ClickTest, ADoubleOneNeverHitsTwoThings)
{
    lay("exchange all", [this] {
        click();
        // The second click is already queued and the clock then runs on by a second before the
        // question appears. It was still made without seeing the question, so it must not answer
        // it.
        clocks::advance(1); // a slow machine hears of that click only when the question is there
        lay("for 1220 diamonds?");
    });
    clickEach(0.12, 4);
    EXPECT_THAT(taken(), ElementsAre("exchange all"));
    pass(0.3);
    clickEach(0.2, 1);
    EXPECT_THAT(taken(), ElementsAre("for 1220 diamonds?"));
}

TEST_F(ClickTest, ADoubleOneMayBeSlowAndItsAnswerLate)
{
    lay("exchange all", [this] {
        // The answer alone takes 0.3 s, so by the clock the second click looks late. The time the
        // game needed must not pass for a pause of the player.
        clocks::advance(0.3);
        lay("for 1220 diamonds?");
    });
    click(0, 0.2);
    frames(2);
    click();
    pass(1);
    EXPECT_THAT(taken(), ElementsAre("exchange all"));
}

TEST_F(ClickTest, WhoGoesOnClickingGetsOn)
{
    int page = 0;
    const std::function<void()> turn = [&] { lay("page " + std::to_string(++page), turn); };
    turn();
    for (const double pause : {0.1, 0.2, 0.25, 0.3}) {
        const int before = page;
        clickEach(pause, int(6 / pause));
        // Dropping every click that follows another too closely would stop a steady clicker for
        // ever. At 0.1 s about 60 clicks are made, and at least 9 of them have to turn a page.
        EXPECT_GE(page - before, 9) << "in six seconds, with " << pause << " s between the clicks";
        pass(1);
    }
    page = 0;
    clickEach(0.4, 5);
    EXPECT_EQ(page, 5) << "these are single ones";
}

TEST_F(ClickTest, SpeechesTurnAsFastAsHeCanFollow)
{
    int read = 0;
    const std::function<void()> speak = [&] {
        auto& speech = scene->make<Layer>();
        speech.listen({.began = [](const Touch&) { return true; },
            .ended = [&](const Touch&) { speech.removeSelf(), ++read, speak(); },
            .swallow = true});
    };
    speak();
    clickEach(0.15, 2);
    EXPECT_EQ(read, 1);
    pass(1);
    // Of these three the first and the third count, half a second apart; the one at 0.25 s is
    // dropped.
    clickEach(0.25, 3);
    EXPECT_EQ(read, 3) << "only the second click was too early";
}

TEST_F(ClickTest, ATripleOneBuysOnce)
{
    int bought = 0;
    double late = 0;
    lay("buy", [&] {
        // The button stays as it was after a purchase, so nothing on the screen marks a second
        // click as a mistake. The handler has to ask for it to be ignored.
        stage::ignoreDoubleClick();
        ++bought;
        clocks::advance(late);
    });
    for (const double pause : {0.1, 0.2, 0.25})
        for (late = 0; late < 1; late += 0.5) {
            bought = 0;
            clickEach(pause, 3);
            EXPECT_EQ(bought, 1) << pause << " s between the clicks, " << late
                                 << " s until he sees the first";
            pass(1);
        }
    bought = 0;
    click(), click(), click(); // in one frame
    pass(1);
    EXPECT_EQ(bought, 1);
}

TEST_F(ClickTest, WhoGoesOnBuyingGetsOn)
{
    int bought = 0;
    lay("buy", [&] { stage::ignoreDoubleClick(), ++bought; });
    for (const double pause : {0.12, 0.2, 0.3, 0.4}) {
        bought = 0;
        clickEach(pause, 20);
        // Unlike the quick triple, a long steady series has to get through, with a few clicks lost
        // at most.
        EXPECT_GE(bought, 15) << "of 20, with " << pause << " s between the clicks";
        pass(1);
    }
}

TEST_F(ClickTest, ADoubleOneOnTheNextRowBuysOnce)
{
    std::vector<int> bought(2);
    for (int row = 0; row < 2; ++row) {
        auto& button = layer.make<Widget>();
        button.setAnchor({0, 0});
        button.setPosition(0, 100 * row);
        button.setSize({960, 100});
        button.onTap([&, row] { stage::ignoreDoubleClick(), ++bought[std::size_t(row)]; });
    }
    // A drag that ends where it began is a click, here at the middle of the row: y = 50 or 150.
    const auto clickOn = [](int row) { drag({600, 100 * row + 50.0}, {600, 100 * row + 50.0}); };
    clickOn(0);
    pass(0.2);
    clickOn(1);
    clickOn(1);
    EXPECT_THAT(bought, ElementsAre(1, 1));
}

TEST_F(ClickTest, AListThatMakesItsRowsAnewIsStillTheSame)
{
    // Each tap replaces the row by a new widget of the same name, place and size. That counts as
    // the same thing, so clicks 0.2 s apart all get through, where one on a new question would be
    // dropped.
    const std::function<void()> layAnew = [&] { layer.removeChildren(), lay("row", layAnew); };
    layAnew();
    clickEach(0.2, 3);
    EXPECT_THAT(taken(), ElementsAre("row", "row", "row"));
}

TEST_F(ClickTest, SwipesAreNoDoubleClicks)
{
    lay("card", [this] { lay("list"); });
    clickEach(0.2, 1);
    for (int swipes = 0; swipes < 2; ++swipes)
        click(200), pass(0.2);
    EXPECT_THAT(taken(), ElementsAre("card", "list")) << "only the first swipe began as a double click";
}

TEST_F(TouchTest, EveryTouchEndsExactlyOnce)
{
    struct {
        const char* name;
        std::function<void(Node&)> meanwhile;
        const char* end;
    } const rows[] = {
        {"nothing", [](Node&) {}, "card ended"},
        {"removed", [](Node& card) { card.removeSelf(); }, "card cancelled"},
        {"parent removed", [](Node& card) { card.parent()->removeSelf(); }, "card cancelled"},
        {"listener removed", [](Node& card) { card.stopListening(); }, "card cancelled"},
        {"moved", [](Node& card) { stage::runningScene()->add(card.shared_from_this()); }, "card ended"},
        {"restacked", [](Node& card) { card.setZ(7); }, "card ended"},
        {"detached", [](Node& card) { card.detach(); }, "card cancelled"},
        {"taken by another window",
            [](Node&) {
                SDL_Event event{};
                event.type = SDL_WINDOWEVENT;
                event.window.event = SDL_WINDOWEVENT_LEAVE;
                SDL_PushEvent(&event);
                stage::frame();
            },
            "card cancelled"},
        {"scene changed", [](Node&) { stage::replace(std::make_shared<Scene>()), stage::frame(); },
            "card cancelled"},
        {"scene faded", [](Node&) { stage::replace(std::make_shared<Scene>(), 1), stage::frame(); },
            "card cancelled"},
    };
    for (const auto& row : rows) {
        SCOPED_TRACE(row.name);
        // Each row needs a fresh scene, since some rows remove, replace or empty the last one. Two
        // frames let the change finish before the touch begins.
        stage::replaceAll(scene = std::make_shared<Scene>());
        frames(2);
        const auto card = listening(scene->make<Node>(), "card").shared_from_this();
        stage::touchBegan({1, 1});
        stage::frame();
        row.meanwhile(*card);
        stage::touchEnded({1, 1});
        // Waits longer than needed, so that a second end after a cancel would show up in the list.
        frames(2);
        EXPECT_THAT(taken(), ElementsAre("card began", row.end));
    }
}

TEST_F(TouchTest, CleanUpCancelsBeforeExit)
{
    Witness<>& card = scene->make<Witness<>>(events, "card");
    card.listen(note("touch"));
    stage::touchBegan({1, 1});
    stage::frame();
    taken();
    card.removeSelf();
    // The listener hears of the cancel while its node is still whole and on stage.
    EXPECT_THAT(taken(), ElementsAre("touch cancelled", "card exit", "card cleanup"));
}

TEST_F(TouchTest, AHandlerMayRemoveItselfInBegan)
{
    Node& node = scene->make<Node>();
    TouchListener listener = note("node", true);
    // The claim comes from a node that is already gone. It is answered with a cancel, and the
    // touch still counts as swallowed, so the other node below hears nothing.
    listener.began = [&](const Touch&) { return node.removeSelf(), true; };
    node.listen(listener);
    listening(*scene, "other").setZ(-1);
    stage::tap({1, 1});
    EXPECT_THAT(taken(), ElementsAre("node cancelled"));
}

TEST_F(TouchTest, AScrollViewTakesOverWhatLiesInside)
{
    listening(*scene, "around");
    Node& outer = scene->make<Node>();
    Node& view = listening(outer, "view");
    Node& card = view.make<Node>();
    TouchListener& inside = card.listen(note("card"));
    inside.keeps = true;
    stage::touchBegan({1, 1});
    stage::frame();
    taken();
    // A listener inside that keeps its touch makes the view's request fail, and nobody is told.
    // Once it lets go, only what lies inside the view is cancelled; around lies outside and hears
    // the end as usual.
    EXPECT_FALSE(touches::takeOver(view));
    EXPECT_THAT(taken(), IsEmpty());
    inside.keeps = false;
    EXPECT_TRUE(touches::takeOver(view));
    EXPECT_THAT(taken(), ElementsAre("card cancelled"));
    stage::touchEnded({1, 1});
    stage::frame();
    EXPECT_THAT(taken(), ElementsAre("view ended", "around ended"));
}

TEST_F(TouchTest, TouchesThatBeginDuringASceneChangeAreDroppedWhole)
{
    const auto next = std::make_shared<Scene>();
    listening(*next, "next");
    listening(stage::notificationNode(), "notification");
    TouchListener changing;
    // The change is asked for while the first touch is being handed out. The notification node
    // lies above and has claimed it already, so it also hears its end.
    changing.began = [&](const Touch&) { return stage::replace(next, stage::usualFade), false; };
    scene->listen(changing);
    stage::touchBegan({1, 1});
    stage::touchEnded({1, 1});
    stage::touchBegan({1, 1}); // in the same frame as the request
    frames(5);
    stage::touchMoved({2, 2});
    stage::touchEnded({2, 2});
    stage::frame();
    // Begins during the fade and is lifted after it. The beginning decides, so its end is dropped
    // too and next never hears an end without a start.
    stage::touchBegan({3, 3});
    frames(10);
    EXPECT_FALSE(stage::fading());
    stage::touchEnded({3, 3});
    stage::frame();
    EXPECT_THAT(taken(), ElementsAre("notification began", "notification ended"));
    stage::tap({1, 1});
    EXPECT_THAT(taken(), ElementsAre("notification began", "next began", "notification ended", "next ended"));
}

TEST_F(TouchTest, ATouchLiftedDuringAWaitEndsBeforeAnyTimerAndNewOnesAreDropped)
{
    listening(*scene, "card");
    int keys = 0;
    stage::setKeyHook([&](int, bool) { ++keys; });
    stage::touchBegan({1, 1});
    stage::frame();
    timers::after(0, [&] {
        // All this arrives while the callback is waiting. The touch that was already down gets its
        // move and end in the next frame, before the timer; the new touch and the key are dropped.
        stage::touchMoved({2, 2});
        stage::touchEnded({2, 2});
        stage::touchBegan({3, 3});
        stage::pressKey('a');
        sleepFor(0.1);
        events.push_back("reply");
        timers::after(0, [&] { events.push_back("timer"); });
    });
    stage::frame();
    stage::frame();
    // The dropped touch ends without a word as well.
    stage::touchEnded({3, 3});
    stage::frame();
    EXPECT_THAT(taken(), ElementsAre("card began", "reply", "card moved", "card ended", "timer"));
    EXPECT_EQ(keys, 0);
    stage::pressKey('a');
    stage::frame();
    // Down and up count as one each.
    EXPECT_EQ(keys, 2);
}

// A key held down sends itself again and again.
TEST_F(TouchTest, AKeyCountsByTheMomentInWhichItWasPressed)
{
    stage::setKeyHook(
        [&](int key, bool down) { events.push_back(char(key) + std::string(down ? "+" : "-")); });
    const auto send = [](char key, bool down, bool again = false) {
        SDL_Event event{};
        event.type = down ? SDL_KEYDOWN : SDL_KEYUP;
        event.key.keysym.sym = key;
        event.key.repeat = again;
        SDL_PushEvent(&event);
    };
    send('a', true);
    stage::frame();
    timers::after(0, [&] {
        send('a', true, true);
        // b is first pressed during the wait, so its later repeat and its release are dropped with
        // it. a was down before and still gets a repeat and its release.
        send('b', true);
        sleepFor(0.1);
    });
    stage::frame();
    send('a', true, true);
    send('b', true, true);
    send('a', false);
    send('b', false);
    stage::frame();
    EXPECT_THAT(taken(), ElementsAre("a+", "a+", "a-"));
}

TEST_F(TouchTest, TouchesInTheBarsAreNone)
{
    listening(*scene, "scene");
    stage::tap({-5, 10});
    // The visible height is 640, so 641 lies just above it, as -5 lies left of it.
    stage::tap({10, 641});
    EXPECT_THAT(events, IsEmpty());
}

// --- typing

namespace {

class Field : public TextTarget {
public:
    explicit Field(std::vector<std::string>& list)
        : events(list)
    {
    }
    void typed(std::string_view text) override { events.push_back("typed " + std::string(text)); }
    void composing(std::string_view text) override { events.push_back("composing " + std::string(text)); }
    void keyPressed(int key, bool /*shift*/) override { events.push_back(std::string("key ") + char(key)); }
    void focusLost() override { events.push_back("lost"); }
    // A tap at (150, 120) falls into this area and one at (10, 10) does not, which decides below
    // whether the field keeps the focus.
    Rect textArea() const override { return {{100, 100}, {200, 40}}; }

private:
    std::vector<std::string>& events;
};

void compose(const char* text)
{
    SDL_Event event{};
    event.type = SDL_TEXTEDITING;
    // The event holds a fixed array, so the copy is cut to its size and always ends with a zero.
    SDL_strlcpy(event.edit.text, text, sizeof event.edit.text);
    SDL_PushEvent(&event);
    stage::frame();
}

}

TEST_F(TouchTest, ATouchElsewhereFirstCommitsWhatIsBeingComposed)
{
    listening(*scene, "scene");
    Field field(events);
    stage::focusText(field);
    stage::typeText("王");
    stage::frame();
    compose("xiao");
    stage::pressKey('q'); // the input method's, not the field's
    stage::tap({150, 120});
    EXPECT_THAT(taken(), ElementsAre("typed 王", "composing xiao", "scene began", "scene ended"));
    stage::tap({10, 10});
    // The composition is cleared first, then its text is typed, and only then does the field lose
    // the focus. The scene hears the touch after all that, so a handler there already finds the
    // text complete.
    EXPECT_THAT(taken(), ElementsAre("composing ", "typed xiao", "lost", "scene began", "scene ended"));
    stage::typeText("nobody's");
    stage::frame();
    EXPECT_THAT(taken(), IsEmpty());
}

TEST_F(TouchTest, TheFocusPassesOnAndEndsWithItsField)
{
    Field first(events);
    {
        Field second(events);
        stage::focusText(first);
        stage::focusText(second);
        EXPECT_THAT(taken(), ElementsAre("lost"));
        EXPECT_TRUE(stage::hasTextFocus(second));
        // Ending the text of a field that no longer has the focus must not take it from the one
        // that has it.
        stage::endText(first);
        stage::pressKey('b');
        stage::frame();
        EXPECT_THAT(taken(), ElementsAre("key b"));
    }
    // The second field is destroyed by now and has taken the focus with it. It does not fall back
    // to the first, so the text reaches nobody.
    stage::typeText("gone");
    stage::frame();
    EXPECT_THAT(taken(), IsEmpty());
}
