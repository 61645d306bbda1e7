/*
 * Checks a text field with simulated typing, keys and touches. The fixture puts one box on the
 * stage and records the text of its change and return events, which the tests compare with what
 * the box holds. Input goes to the box after a tap on it or a call of beginInput(), and typed text
 * is checked after a frame has passed.
 */
#include "engine/edit_box.h"

#include <SDL_keycode.h>

#include "engine/support.h"

namespace {

struct EditBoxTest : StageTest {
    EditBoxTest()
    {
        box.setPosition(480, 320);
        box.onChange([this](const std::string& text) { changes.push_back(text); });
        box.onReturn([this](const std::string& text) { returns.push_back(text); });
        frames(1);
    }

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
    // Moves the cursor between 虎 and 队, so the backspace removes the middle character and not the
    // last.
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

TEST_F(EditBoxTest, CountsCharactersNotBytes)
{
    box.setMaxLength(3);
    box.beginInput();
    // The limit of 3 counts characters, though these take nine bytes in UTF-8.
    stage::typeText("一二三四\n五");
    frames(1);
    EXPECT_EQ(box.text(), "一二三");
}

TEST_F(EditBoxTest, ATextSetByCodeRaisesNoEvent)
{
    box.beginInput();
    box.setText("经理");
    EXPECT_TRUE(changes.empty());
    stage::typeText("人");
    frames(1);
    // The one event comes from the typing and carries the whole text, not just the new character.
    EXPECT_EQ(changes, std::vector<std::string>{"经理人"});
}

TEST_F(EditBoxTest, ATouchElsewhereEndsTheInput)
{
    box.beginInput();
    stage::typeText("a");
    stage::tap({100, 100});
    EXPECT_EQ(returns, std::vector<std::string>{"a"});
    EXPECT_FALSE(box.typing());
}

TEST_F(EditBoxTest, LeavingTheStageEndsTheInputOnce)
{
    box.beginInput();
    stage::typeText("a");
    frames(1);
    box.removeSelf();
    // The second frame would bring to light a return event that is raised again after the removal.
    frames(2);
    EXPECT_EQ(returns.size(), 1u);
}

}
