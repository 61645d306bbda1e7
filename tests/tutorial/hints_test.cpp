// What the tutorial lays over a screen: hints, chats, stories, and what they lead to.
#include "core/log.h"
#include "core/text.h"
#include "foundation/effects/effect.h"
#include "tutorial/guide_overlay.h"
#include "tutorial/support.h"

using GuideManager::mode;
using GuideManager::state;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

// The tests write their own rows under this number before they begin the section.
constexpr int section = 19; // has no rows of its own

// One line of the tutorial's table. Type 6 runs its script without words, type 5 may play
// animations first, and 101 and 104 speak from the right.
struct Row {
    int type;
    std::string script;
};

// With the rows that a test gives the tutorial, and what their scripts call.
class HintTest : public TutorialTest {
protected:
    // The log is kept for the tests on faulty scripts. The three names are offered on behalf of a
    // node of the running scene, and each notes its own call, so that a test can check which
    // scripts ran and in what order.
    HintTest()
    {
        logging::setListener([this](std::string_view line) { log.emplace_back(line); });
        auto& screen = stage::runningScene()->make<Node>();
        for (const std::string name : {"one", "two", "three"})
            GuideManager::offer("Test." + name, screen, [this, name] { called.push_back(name); });
    }
    void TearDown() override
    {
        // The listener writes into this test's log, so it has to go before the test does.
        logging::setListener({});
        TutorialTest::TearDown();
    }

    static void giveRows(const Value& table, int id, const std::vector<Row>& rows)
    {
        // The table keeps a row's parts in lists side by side, so entry n of each belongs to the
        // same line. The sentences are numbered from 1, by which said() shows the line that is
        // reached. The types also fill "step".
        const Value types = Value::list(), scripts = Value::list(), texts = Value::list();
        for (const Row& row : rows) {
            types.push(row.type);
            scripts.push(row.script);
            texts.push("第" + std::to_string(texts.size() + 1) + "句");
        }
        table.set(id, {{"type", types}, {"script", scripts}, {"desc", texts}, {"step", types}});
    }
    static void begin(const std::vector<Row>& rows)
    {
        // The rows must be in the table before the section is entered, as its scripts are checked
        // then.
        giveRows(global_data::guide, section, rows);
        GuideManager::gotoGuide(mode(section));
        GuideManager::guideScript();
    }
    static void tapAnywhere() { stage::tap({700, 500}); }
    static std::string said()
    {
        // Without a label on the screen nothing is being said, which reads as an empty text.
        const auto* const words = stage::runningScene()->find<Widget>("Label_Text");
        return words ? words->text() : "";
    }

    std::vector<std::string> called, log;
};

TEST_F(HintTest, OnlyTheTargetCanBeReached)
{
    int taps = 0, others = 0;
    const Rect place{{400, 300}, {200, 100}};
    auto& target = addButton(place, taps);
    addButton({{100, 100}, {100, 100}}, others);
    GuideManager::guideMainScene(target);
    pass(0.5);
    look("hint");

    // The opening keeps 8 % away from the left and lower sides, 12 % from the others.
    for (const Vec2 part : {Vec2{0.07, 0.5}, {0.5, 0.07}, {0.89, 0.5}, {0.5, 0.89}})
        stage::tap(place.origin + Vec2{part.x * place.size.width, part.y * place.size.height});
    // All four taps hit the button itself but miss the opening. At the left, for instance, 0.07 of
    // 200 is x = 414, while the opening begins at 416.
    EXPECT_EQ(taps, 0);
    stage::tap({150, 150});
    EXPECT_EQ(others, 0);
    // x = 570 lies within the opening, which ends at 400 + 0.88 * 200 = 576. The tap reaches the
    // button and moves the step on.
    stage::tap({400 + 0.85 * 200, 350});
    EXPECT_EQ(taps, 1);
    EXPECT_EQ(state().guideStep, 2);

    GuideManager::removeGuide();
    stage::tap({150, 150});
    EXPECT_EQ(others, 1);
}

TEST_F(HintTest, ANewHintTakesThePlaceOfOneThatLedNowhere)
{
    int first = 0, second = 0;
    GuideManager::guideMainScene(addButton({{100, 100}, {100, 100}}, first));
    server.next({.fail = 1});
    SceneManager::tranforScene(scene_mode::player_cover); // fails: the scene stays, and with it the hint
    GuideManager::guideChangeScene(addButton({{400, 100}, {100, 100}}, second));
    stage::frame();
    // The failed change leaves an alert on top, which has to go before the button can be tapped.
    stage::runningScene()->get<Node>("cAlertLayer").removeSelf();
    stage::tap({450, 150});
    EXPECT_EQ(second, 1);
}

TEST_F(HintTest, TheDraggingHandGoesWhereTheCardBelongs)
{
    int taps = 0;
    const auto& card = addButton({{400, 300}, {100, 100}}, taps);
    // The goals lie to the right, above, close by and up to the left, from 100 to about 283 and
    // 300 away. The hand has to arrive in the same time for each.
    for (const Vec2 goal : {Vec2{700, 300}, {400, 500}, {500, 300}, {200, 500}}) {
        const auto& place = addButton({goal, {100, 100}}, taps);
        // The hand is the overlay's last child. It is measured at the skeleton's "hand", since the
        // node's own position doesn't tell where the drawing has moved.
        const auto awayFrom = [](const Node& target) {
            const auto hand = GuideManager::state().guideLayer.lock()->children().back();
            const auto& skeleton = dynamic_cast<const Effect&>(*hand).skeleton;
            return vec::distance(
                skeleton.screenPoint(skeleton.placeOf("hand").value()), onScreen(target).centre());
        };
        for (const bool isTaken : {false, true}) {
            // The two calls take card and place in opposite order, but the hand goes from the card
            // to the place in both.
            isTaken ? GuideManager::guideDrop(place, card) : GuideManager::guideChangeScene(card, place);
            pass(0.2);
            EXPECT_LT(awayFrom(card), 1);
            pass(1);
            EXPECT_LT(awayFrom(place), 1);
        }
    }
}

TEST_F(HintTest, ATapReadsARowAndRunsItsScript)
{
    begin({{2, "Test.one"}, {1, "Test.two"}, {4, ""}, {104, "Test.three"}});
    EXPECT_EQ(said(), "第1句");
    tapAnywhere();
    EXPECT_EQ(said(), "第2句");
    // The first line has a script, but as type 2 it just gives way to the next line.
    EXPECT_TRUE(called.empty());
    tapAnywhere();
    EXPECT_THAT(called, ElementsAre("two"));
    // A script ends the talk, though two more lines are left. They wait for the next
    // guideScript().
    EXPECT_EQ(said(), "");
    EXPECT_EQ(state().guideStep, 2);

    GuideManager::guideScript();
    look("chat-item");
    tapAnywhere(); // without a script the next one follows
    EXPECT_EQ(said(), "第4句");
    look("chat-right");
    tapAnywhere();
    EXPECT_THAT(called, ElementsAre("two", "three"));
    EXPECT_EQ(state().guideStep, 3);

    // All four lines are used up. A further guideScript() says nothing and just moves the step on.
    EXPECT_FALSE(GuideManager::isScript());
    GuideManager::guideScript();
    EXPECT_EQ(said(), "");
    EXPECT_EQ(state().guideStep, 4);
}

TEST_F(HintTest, ARowWithoutWordsRunsAtOnce)
{
    // Operations are separated by semicolons and run in order. The script sets 8 and 4, and the
    // counters are moved on after it, to 9 and 5.
    begin({{6, "Test.one;guideStep 8; guideID 4"}});
    EXPECT_THAT(called, ElementsAre("one"));
    EXPECT_EQ(said(), "");
    EXPECT_EQ(state().guideStep, 9); // the counters move behind the script
    EXPECT_EQ(state().guideID, 5);
}

TEST_F(HintTest, AnimationsComeBeforeTheScript)
{
    begin({{5, "Test.one;removeGuide"}, {5, "Test.two"}});
    pass(1);
    look("champion");
    pass(4);
    look("caption");
    // After 5 seconds the caption is still to be seen and the script has to wait; after 9 it has
    // run.
    EXPECT_TRUE(called.empty());
    pass(4);
    EXPECT_THAT(called, ElementsAre("one"));
    EXPECT_EQ(state().guideStep, 2);

    GuideManager::guideScript(); // later ones just speak
    EXPECT_TRUE(stage::runningScene()->get<Widget>("Label_Text").parent()->parent()->visible());
    tapAnywhere();
    EXPECT_THAT(called, ElementsAre("one", "two"));
}

TEST_F(HintTest, WhatATableMayNotDoIsRefused)
{
    int taps = 0;
    GuideManager::offer("Test.button", addButton({{100, 100}, {100, 100}}, taps));
    begin({{1, "os.execute rm"}, {1, "Test.one;format disk"}, {1, "gotoGuide home"}, {1, "guideMainScene"},
        {1, "guideMainScene Test.button"}});
    // All four faults are logged as the section begins, before any of the lines is reached.
    // Printing the list escapes the quotes once more, hence the backslashes in the third text.
    const std::string lines = testing::PrintToString(log);
    for (const char* const fault :
        {"guide 19, row 1: os.execute doesn't take", "row 2: there is no operation",
            "row 3: \\\"home\\\" is no number", "row 4: an argument is missing"})
        EXPECT_THAT(lines, HasSubstr(fault));
    // The second script starts with a valid call, Test.one. That isn't run either: one faulty
    // operation stops the whole script.
    state().guideID = 2;
    GuideManager::guideScript();
    tapAnywhere();
    EXPECT_TRUE(called.empty()); // nothing of such a script is run

    state().guideID = 5;
    GuideManager::guideScript();
    // The fifth script is in order. Reading its line lays the hint over the button, and the next
    // tap goes through the opening.
    tapAnywhere();
    stage::tap({150, 150});
    EXPECT_EQ(taps, 1);
}

TEST_F(HintTest, RowsThatSetOffThemselvesEnd)
{
    // The counters move on after a script, so guideScript inside it would read the same line for
    // ever. This has to end in an exception.
    EXPECT_THROW(begin({{6, "guideScript"}}), std::runtime_error);
}

TEST_F(HintTest, AScreenThatHasGoneIsNotCalled)
{
    auto& screen = stage::runningScene()->make<Node>();
    GuideManager::offer("Test.gone", screen, [this] { called.emplace_back("gone"); });
    // The node on whose behalf the name was offered is gone before the script runs. Its call is
    // left out, and the rest of the script still runs.
    screen.removeSelf();
    begin({{6, "Test.gone;Test.one"}});
    EXPECT_THAT(called, ElementsAre("one"));
}

TEST_F(HintTest, AStoryEndsWithItsLastScript)
{
    giveRows(global_data::story, 9001, {{1, "Test.one"}, {101, "Test.two"}, {1, "Test.three"}});
    EXPECT_FALSE(GuideManager::isStory(9002));
    // Told twice, since a story has to begin at its first line again. The scripts of the lines
    // before the last are passed over each time.
    for (int telling = 1; telling <= 2; ++telling) {
        ASSERT_TRUE(GuideManager::isStory(9001));
        GuideManager::guideStory(9001);
        look("story");
        tapAnywhere();
        EXPECT_EQ(said(), "第2句");
        look("story-right");
        tapAnywhere();
        EXPECT_EQ(said(), "第3句");
        tapAnywhere();
        EXPECT_EQ(said(), "");
    }
    EXPECT_THAT(called, ElementsAre("three", "three"));
}

TEST_F(HintTest, RemarksDuringAMatchAreCounted)
{
    int read = 0;
    GuideManager::hooks().turnEventRead = [&] { ++read; };
    for (const char* const name : {"MainScene", "sceneGame"}) {
        stage::runningScene()->setName(name);
        GuideManager::guideDialog("对手换上了最强的阵容，接下来的几个回合要格外小心。");
        pass(0.3);
        look("dialog");
        tapOn("Button_Next");
        EXPECT_EQ(said(), "");
    }
    // The remark is closed in both scenes, but it counts in sceneGame alone.
    EXPECT_EQ(read, 1);
    // The hook refers to a local variable and must be replaced before that goes.
    GuideManager::hooks().turnEventRead = [] {};
}

TEST_F(HintTest, TheGamesOwnRowsCanAllBeRead)
{
    for (const auto& [id, row] : global_data::guide.fields()) {
        GuideManager::gotoGuide(mode(Value(id).integer()));
        EXPECT_TRUE(GuideManager::isScript()) << id;
    }
    for (const auto& [id, row] : global_data::story.fields())
        EXPECT_TRUE(GuideManager::isStory(id)) << id;
    // Faulty scripts are logged as their section or story is looked at, so an empty log means that
    // each row was understood.
    EXPECT_TRUE(log.empty()) << testing::PrintToString(log);
}

}
