// The older screen for the training of tactics.
#include <algorithm>

#include "engine/widgets/scroll_view.h"
#include "foundation/user/user_data.h"
#include "skills/support.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Helpers for the layer named old_tactics_layer. They go through the running scene by widget name
// and keep no state, so each call sees the rows as they are at that moment.
class OldTacticsTest : public TrainingTest {
protected:
    // The answer of requests() is dropped here, and the tests then expect asked() to name nothing
    // that the opening itself sent.
    void openOld()
    {
        SceneManager::addLayerClass("old_tactics_layer");
        pass(0.1);
        server.requests();
    }
    static const std::vector<std::shared_ptr<Node>>& rows(std::string_view list)
    {
        return stage::runningScene()->get<ScrollView>(list).children();
    }
    // The texts stand in row order, so an index into them is also the row that tapRow() takes.
    static std::vector<std::string> marks()
    {
        std::vector<std::string> marks;
        for (const auto& row : rows("Player_ScrollView_01"))
            marks.push_back(row->get<Widget>("Train_Text").text());
        return marks;
    }
    // at() throws for a row past the end, so a wrong index fails the test.
    static void tapRow(std::size_t row)
    {
        rows("Player_ScrollView_01").at(row)->get<Widget>("Button_Already_Stage_Normal").tap();
    }
};

TEST_F(OldTacticsTest, PlayersAreChosenForEachPosition)
{
    endTraining();
    openOld();
    tapTactic(strongInside);
    look("tactics-old");
    EXPECT_EQ(text("Training_Text_02"), "等级 3");
    EXPECT_EQ(text("Training_Text_04"), "16");
    EXPECT_EQ(text("Training_Up_Text_01") + text("Training_Add_Text_01"), "C+6%");
    // Both taps are for the same position, so the second player replaces the first: "训练" for row 0
    // and "训练中" for row 1, joined.
    tapRow(0);
    tapRow(1);
    EXPECT_EQ(marks().at(0) + marks().at(1), "训练训练中") << "one for each position";
    tapRow(1);
    EXPECT_EQ(marks().at(1), "训练");
    // With positions still empty the start is refused, and no request goes out: the list expected
    // further down holds just the one from the filled team.
    tapOn("Button_Blue_Normal");
    EXPECT_EQ(text("Mention_Text"), "球员位置不能为空，请补满!");
    pass(0.5);
    tapOn("Button_Sure");
    pass(0.5);

    // Tapping a position comes first, then the marks are read anew and the first free player is
    // taken. If none were free, the index would equal the size and tapRow() would throw.
    for (std::size_t position = 0; position < 5; ++position) {
        dynamic_cast<Widget&>(*rows("Player_ScrollView_02").at(position)).tap();
        const auto all = marks();
        tapRow(std::size_t(std::ranges::find(all, "训练") - all.begin()));
    }
    look("tactics-old-filled");
    tapOn("Button_Blue_Normal");
    EXPECT_THAT(asked(), ElementsAre("tactics.TacticsStudyReq"));
    EXPECT_EQ(text("Button_Blue_Normal/Train_Text"), "终止训练");
    EXPECT_EQ(text("Training_Text_02"), "正在升至等级 4");
    EXPECT_EQ(text("Trainimg_Remain_Time"), "02:00:00");
    server.next({.fail = 2});
    tapOn("Button_Blue_Normal");
    EXPECT_EQ(text("Button_Blue_Normal/Train_Text"), "终止训练") << "it goes on";
}

TEST_F(OldTacticsTest, ItAsksForTheEndWhenItsCountIsOver)
{
    openOld();
    tapTactic(outsideShot);
    // The test relies on this Value sharing its table with the user data, so that the new end time
    // reaches the screen.
    const Value tactic = cUserData::user().user_tactics_inuse[outsideShot];
    tactic.set("study_end_time", cUserData::serverNow());
    SceneManager::updateTime();
    EXPECT_EQ(text("Trainimg_Remain_Time"), "00:00:00");
    EXPECT_THAT(asked(), IsEmpty());
    // With the update above this makes thirty in all.
    for (int second = 0; second < 29; ++second)
        SceneManager::updateTime();
    EXPECT_THAT(asked(), ElementsAre("tactics.TacticsStudyFinishReq")) << "the server counts on";
    server.setReply("tactics.TacticsStudyFinishRes",
        {{"tactics_id", outsideShot}, {"tactics_lv", 3}, {"tactics_exp", 0}});
    for (int second = 0; second < 9; ++second)
        SceneManager::updateTime();
    EXPECT_THAT(asked(), ElementsAre("tactics.TacticsStudyFinishReq", "role.RoleInfoReq"));
    EXPECT_EQ(text("Training_Text_02"), "等级 3");
}

}
