/*
 * Types, presses keys, pastes and touches as a player would, and compares an EditBox's text with
 * the events it raised. The fixture collects those events: changes gets the whole text after an
 * edit, returns gets it when the input ends, be it by the Enter key, Tab, a touch elsewhere or
 * removal. Input goes through the stage helpers, or as raw SDL events where an input method
 * matters, and a frame is run to deliver what was queued. Typing reaches a box only after a tap on
 * it or beginInput().
 */
#include "engine/widgets/edit_box.h"

#include <SDL.h>

#include "engine/support.h"
#include "engine/widgets/panel.h"

namespace {

struct EditBoxTest : StageTest {
    EditBoxTest()
    {
        box.setPosition(480, 320);
        box.onChange([this](const std::string& text) { changes.push_back(text); });
        box.onReturn([this](const std::string& text) { returns.push_back(text); });
        frames(1);
    }

    // Made after StageTest's constructor has set up the scene, which owns the box. Once a test
    // removes the box, this reference may no longer be used.
    EditBox& box = scene->make<EditBox>(Size{200, 40});
    std::vector<std::string> changes, returns;
};

TEST_F(EditBoxTest, TakesWhatIsTypedWhileItHasTheFocus)
{
    stage::typeText("无人");
    frames(1);
    EXPECT_EQ(box.text(), "");
    stage::tap({480, 320});
    stage::typeText("猛虎队");
    frames(1);
    // The caret moves from the end to before 队, so the backspace takes away 虎. The move itself
    // raises no change, and the three characters typed at once raised a single one.
    stage::pressKey(SDLK_LEFT);
    stage::pressKey(SDLK_BACKSPACE);
    frames(1);
    EXPECT_EQ(box.text(), "猛队");
    EXPECT_EQ(changes, (std::vector<std::string>{"猛虎队", "猛队"}));
    stage::pressKey(SDLK_RETURN);
    frames(1);
    EXPECT_EQ(returns, std::vector<std::string>{"猛队"});
    EXPECT_FALSE(box.typing());
}

TEST_F(EditBoxTest, OnlyTheEnterKeyConfirms)
{
    auto& next = scene->make<EditBox>(Size{200, 40});
    int confirmed = 0;
    box.onConfirm([&] {
        // The order counts: onReturn has to come before onConfirm, so that a handler which opens
        // the next box finds this one finished.
        EXPECT_EQ(returns, std::vector<std::string>{"你"}) << "the input has ended";
        ++confirmed;
        next.beginInput();
    });
    next.onConfirm([&] { ++confirmed; });
    const auto send = [](Uint32 type, std::string_view text = "", bool repeats = false) {
        // Zeroed because text.copy() writes no terminator; the zeros behind the copied bytes end
        // the text, which must be shorter than SDL's array.
        SDL_Event event{};
        event.type = type;
        if (type == SDL_KEYDOWN) {
            event.key.keysym.sym = SDLK_RETURN;
            event.key.repeat = repeats;
        } else
            text.copy(type == SDL_TEXTINPUT ? event.text.text : event.edit.text, text.size());
        SDL_PushEvent(&event);
    };
    box.beginInput();
    // While "ni" is being composed, the Enter key belongs to the input method. The empty editing
    // event closes the composition, and only an Enter after that confirms.
    send(SDL_TEXTEDITING, "ni");
    send(SDL_KEYDOWN); // it chooses one of the characters that the input method offers
    send(SDL_TEXTINPUT, "你");
    send(SDL_TEXTEDITING);
    frames(1);
    EXPECT_TRUE(box.typing());
    EXPECT_EQ(confirmed, 0);

    send(SDL_KEYDOWN);
    // By now the handler has passed the input to the next box, so this repeat arrives there and
    // must not confirm it too.
    send(SDL_KEYDOWN, "", true);
    frames(1);
    EXPECT_EQ(confirmed, 1) << "held down, it isn't meant for the next box";
    // Ending the input by code isn't a confirmation either.
    next.endInput();
    EXPECT_EQ(confirmed, 1);
}

TEST_F(EditBoxTest, CountsCharactersNotBytes)
{
    box.setMaxLength(3);
    box.beginInput();
    stage::typeText("一二三四\n五");
    frames(1);
    // Three characters are nine bytes in UTF-8; a limit in bytes would leave just one.
    EXPECT_EQ(box.text(), "一二三");
}

TEST_F(EditBoxTest, TakesWhatIsPastedAsOneLine)
{
    box.setMaxLength(7);
    box.beginInput();
    stage::typeText("我");
    ASSERT_TRUE(stage::copyText("\tJIA\r\nYOU 2015"));
    stage::pressKey(SDLK_v, KMOD_LCTRL);
    frames(1);
    // The tab and the line break drop out, then 我 and JIAYOU make up the 7 characters allowed, and
    // the blank with 2015 is cut off.
    EXPECT_EQ(box.text(), "我JIAYOU");
    EXPECT_EQ(changes.back(), "我JIAYOU");

    box.setText("");
    ASSERT_TRUE(stage::copyText("好\xe5\xa5")); // cut off by another program
    // Shift and Insert paste like Ctrl and V. The last two bytes only begin a character of three,
    // so they are dropped and the whole one before them stays.
    stage::pressKey(SDLK_INSERT, KMOD_RSHIFT);
    frames(1);
    EXPECT_EQ(box.text(), "好");
}

TEST_F(EditBoxTest, BlanksAroundWhatIsPastedCountOnlyBesideOtherText)
{
    ASSERT_TRUE(stage::copyText(" me@club.example \n"));
    box.beginInput();
    // The first paste fills an empty box and loses both blanks. The second follows other text and
    // keeps both, while the line break goes each time.
    for (const char* const text : {"me@club.example", "me@club.example me@club.example "}) {
        stage::pressKey(SDLK_v, KMOD_LCTRL);
        frames(1);
        EXPECT_EQ(box.text(), text);
    }
}

TEST_F(EditBoxTest, TabGoesToTheNextBoxThatCanBeReached)
{
    const auto add = [this](double y) -> EditBox& {
        auto& made = scene->make<EditBox>(Size{200, 40});
        made.setPosition(480, y);
        return made;
    };
    EditBox &hidden = add(260), &password = add(200);
    add(100);
    hidden.setVisible(false);
    // Touchable, it covers the box at 100 but not the password at 200, so with the hidden one left
    // out Tab has just two boxes to go round.
    auto& popup = scene->make<Panel>(Size{960, 150});
    popup.setTouchable(true);
    password.setText("ab");
    box.beginInput();
    const auto press = [](int modifiers) {
        stage::pressKey(SDLK_TAB, modifiers);
        frames(1);
    };
    stage::typeText("me");
    press(0);
    // The caret stands behind the text already there, so "ab" becomes "abc".
    stage::typeText("c");
    frames(1);
    EXPECT_EQ(box.text(), "me");
    EXPECT_EQ(returns, std::vector<std::string>{"me"});
    EXPECT_EQ(password.text(), "abc");
    press(KMOD_LSHIFT);
    EXPECT_TRUE(box.typing());
    // Going back from the topmost box leads round to the lowest one that can be reached.
    press(KMOD_LSHIFT);
    EXPECT_TRUE(password.typing()) << "round and round";

    // This runs while Tab is ending the input. The popup then covers the whole stage, so whether a
    // box can be reached has to be decided after the handler, not before.
    password.onReturn([&](const std::string&) { popup.setSize({960, 640}); });
    press(0);
    EXPECT_FALSE(box.typing()) << "something has opened above it";
}

// The window system offers a key to the input method when SDL reports texts.
TEST_F(EditBoxTest, APasswordIsTypedWithoutAnInputMethod)
{
    const auto send = [](Uint32 type, char key) {
        SDL_Event event{};
        event.type = type;
        if (type == SDL_TEXTINPUT)
            event.text.text[0] = key;
        else
            event.key.keysym.sym = key;
        SDL_PushEvent(&event);
    };
    const auto isOffered = [&](char key) {
        // Read before the key is sent, as that is the state in which the key would be offered.
        const bool offered = SDL_IsTextInputActive();
        // Plays the window system: a key always comes down, but its text follows only while SDL
        // reports texts, and a backspace has none. The password box must therefore take its
        // letters from the keys alone.
        send(SDL_KEYDOWN, key);
        if (SDL_IsTextInputActive() && key >= ' ')
            send(SDL_TEXTINPUT, key);
        return offered;
    };
    box.setPassword(true);
    box.beginInput();
    for (const char key : {'a', 'b', char(SDLK_BACKSPACE), 'c'})
        EXPECT_FALSE(isOffered(key)) << key;
    frames(1);
    EXPECT_EQ(box.text(), "ac");

    auto& name = scene->make<EditBox>(Size{200, 40});
    name.beginInput();
    // An ordinary box turns the texts on again. It gets both events for this key and has to end up
    // with "d", not "dd".
    EXPECT_TRUE(isOffered('d'));
    frames(1);
    EXPECT_EQ(name.text(), "d");
}

TEST_F(EditBoxTest, ATextSetByCodeRaisesNoEvent)
{
    box.beginInput();
    box.setText("经理");
    EXPECT_TRUE(changes.empty());
    stage::typeText("人");
    frames(1);
    // The only event is the one for the typed character, and it carries the whole text, including
    // the part set by code.
    EXPECT_EQ(changes, std::vector<std::string>{"经理人"});
}

TEST_F(EditBoxTest, ATouchElsewhereEndsTheInput)
{
    box.beginInput();
    stage::typeText("a");
    stage::tap({100, 100});
    // No frame is run in between: the typed letter has to arrive before the touch ends the input,
    // or it would be missing here.
    EXPECT_EQ(returns, std::vector<std::string>{"a"});
    EXPECT_FALSE(box.typing());
}

TEST_F(EditBoxTest, LeavingTheStageEndsTheInputOnce)
{
    box.beginInput();
    stage::typeText("a");
    frames(1);
    box.removeSelf();
    // The second frame would bring to light an end that is reported twice.
    frames(2);
    EXPECT_EQ(returns.size(), 1u);
}

}
