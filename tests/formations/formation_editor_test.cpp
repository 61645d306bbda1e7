// Drawing a set play by hand: what the document says afterwards.
#include "formations/formation_editor.h"

#include "core/json.h"
#include "formations/play_back.h"
#include "foundation/device/game_config.h"
#include "foundation/support.h"

namespace {

class FormationEditorTest : public GameTest {
protected:
    FormationEditorTest()
    {
        stage::close(); // it needs much room
        stage::open({.headless = true, .designWidth = 2048, .designHeight = 1536});
        open();
    }

    // Starts a fresh editor, so a play found in it afterwards was read from what had been saved.
    void open()
    {
        editor = std::make_shared<cFormationEditor>();
        stage::replace(editor);
        frames(2);
    }
    // The slot has to be selected first, since newFormation() is not told which one to fill. Index
    // 2 is the third slot, hence the default name "3".
    void newPlay()
    {
        editor->formations[2]->selectFormation();
        editor->newFormation();
    }
    // Entry 1 of pos is not a step, so step 1 is at(2), the index some tests use directly.
    std::string frame(int step) const { return json::write(editor->play()["pos"].at(std::size_t(step) + 1)); }
    // Posts count from 1: the first five are the defenders, and 6 to 11 are spots 1 to 6 of the
    // play, so post 9 is spot 4. The point 20, 20 lies in the post's own space and is turned into
    // screen units, in which way is given.
    void dragPost(int post, Vec2 way) const
    {
        const Vec2 from = editor->posts[std::size_t(post) - 1]->toScreen().apply({20, 20});
        drag(from, from + way);
    }

    std::shared_ptr<cFormationEditor> editor;
};

}

TEST_F(FormationEditorTest, ANewPlayHasOneStepWithTheUsualSpots)
{
    EXPECT_TRUE(editor->formations[2]->isEmptyFormation());
    newPlay();
    EXPECT_EQ(frame(1), "[[0.4,0.5],[0.4,0],[0.4,-0.5],[0.8,0.33],[0.8,-0.33],[0.8,-0.33]]");
    EXPECT_EQ(editor->play()["name"].text(), "3");
    EXPECT_EQ(editor->formation_data["def"]["pos"].at(1).size(), 5u);
    EXPECT_EQ(editor->steps(), 1);
    EXPECT_FALSE(editor->formations[2]->isEmptyFormation());
}

TEST_F(FormationEditorTest, StepsAreClonedWithoutScreensAndDeleted)
{
    newPlay();
    editor->deleteStep(); // the only one stays
    EXPECT_EQ(editor->steps(), 1);
    editor->selectPost(9);
    editor->chooseScreen(3);
    // A chosen screen is a third element after the two coordinates; choosing it again takes it
    // away, back to size 2.
    EXPECT_EQ(editor->play()["pos"].at(2).at(4).at(3).integer(), 3);
    editor->cloneStep();
    EXPECT_EQ(editor->currentStep, 2);
    EXPECT_EQ(frame(2), "[[0.4,0.5],[0.4,0],[0.4,-0.5],[0.8,0.33],[0.8,-0.33],[0.8,-0.33]]");
    // Twenty clones on top of 2 steps would make 22; the editor stops at 12.
    for (int n = 0; n < 20; ++n)
        editor->cloneStep();
    EXPECT_EQ(editor->steps(), 12);
    editor->selectTimeLine(1);
    editor->selectPost(9);
    editor->chooseScreen(3); // once more: nobody's
    EXPECT_EQ(editor->play()["pos"].at(2).at(4).size(), 2u);
    // Step 1 was selected again before this. Deleting it keeps currentStep at 1, where the former
    // step 2 now stands.
    editor->deleteStep();
    EXPECT_EQ(editor->steps(), 11);
    EXPECT_EQ(editor->currentStep, 1);
}

TEST_F(FormationEditorTest, MarksKeepToTheirHalf)
{
    newPlay();
    dragPost(1, {3000, 0});
    // The Value shares the document's entry, so it also shows where the second drag ends.
    const Value defender = editor->formation_data["def"]["pos"].at(1).at(1);
    EXPECT_NEAR(defender.at(1).number(), -1.88, 0.01); // the middle of the court
    EXPECT_NEAR(defender.at(2).number(), 0.5, 0.01);
    dragPost(1, {-3000, 0});
    EXPECT_LT(defender.at(1).number(), 0) << "0 would be the other end line";
    dragPost(11, {-3000, 3000});
    EXPECT_NEAR(editor->play()["pos"].at(2).at(6).at(1).number(), 1.88, 0.01);
    EXPECT_NEAR(editor->play()["pos"].at(2).at(6).at(2).number(), 1, 0.01);
}

TEST_F(FormationEditorTest, WhatIsSavedIsThereTheNextTime)
{
    newPlay();
    editor->play().set("name", "边线球");
    editor->cloneStep();
    editor->save_record();
    open();
    EXPECT_FALSE(editor->formations[2]->isEmptyFormation());
    editor->formations[2]->selectFormation();
    EXPECT_EQ(editor->play()["name"].text(), "边线球");
    EXPECT_EQ(editor->steps(), 2);
}

TEST_F(FormationEditorTest, SavingTheGamesOwnPlaysChangesOnlyWhatWasEdited)
{
    const std::string file = folder + "/plays.json";
    for (const std::string family :
        {"storminside", "outsideshot", "pickandroll", "princeton", "runandgun", "triangle"}) {
        const auto plays = files::readExact(PROJECT_DIR "/assets/tables/off_" + family + ".json");
        ASSERT_TRUE(plays && files::writeExact(file, *plays));
        // Loading and saving without an edit must give back the same bytes, so key order, number
        // format and spacing all have to survive. Only the copy in the test folder is written, not
        // the asset.
        cFormationEditor(file).save_record();
        EXPECT_EQ(files::readExact(file), plays) << family;
    }
}

TEST_F(FormationEditorTest, WhatCannotBeReadIsKeptBesideWhatIsSaved)
{
    const std::string file = folder + "/plays.json", plays = R"({"1": {"name": "a comma too many",}})";
    files::writeExact(file, plays);
    cFormationEditor(file).save_record();
    EXPECT_EQ(files::readExact(file), "{\n}\n");
    EXPECT_EQ(files::readExact(file + ".damaged"), plays);
    // Exactly one error is reported, and std::exchange empties the list while counting it.
    EXPECT_EQ(std::exchange(errors, {}).size(), 1U);
}

TEST_F(FormationEditorTest, ThePreviewPlaysItUntilSomebodyScores)
{
    newPlay();
    editor->playFormation();
    frames(2);
    const auto preview = std::dynamic_pointer_cast<cFormation_playBack>(stage::runningScene());
    ASSERT_TRUE(preview);
    EXPECT_TRUE(preview->running().ball.owner) << "the play's first holder has the ball";
    pass(31);
    EXPECT_EQ(stage::runningScene(), editor);
    // This switch is global and would carry over into later tests.
    game_config::B_USE_FULL_3D = false;
}
