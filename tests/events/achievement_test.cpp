// The achievements: which stage is shown of each, how far the user is, and what he gets.
#include "foundation/data/global_data.h"
#include "foundation/user/user_data.h"
#include "hub/town/support.h"
#include "protocol/actions/events.h"

using testing::ElementsAre;

namespace {

// Opens the achievement window on the test server and checks the order of its rows, their
// progress, the rewards named and given, and the red dots. record() builds one entry of the
// server's reply; open(records) puts such entries into the reply and then calls open(), which asks
// for them and adds the layer. in() and isShownIn() read a row by its place, from the top. They
// look the rows up on each call, because a claim or a new reply changes what stands there.
Value record(int id, int reached, int claimed, int value = 0)
{
    return {{"task_id", id}, {"cur_idx", reached}, {"cur_award_idx", claimed}, {"value", value}};
}

class AchievementTest : public InTownTest {
protected:
    void open()
    {
        // The records are asked for before the layer is added, so the reply set beforehand is what
        // the layer starts with.
        Actions::AchievementInfoReq();
        SceneManager::addLayerClass("achievement_layer");
        pass(0.1);
        server.requests();
    }

    void open(const Value& records)
    {
        server.setReply("task.AchievementInfoRes", {{"finish_num", 7}, {"achievement_vec", records}});
        open();
    }

    static const std::vector<std::shared_ptr<Node>>& rows()
    {
        return widget("BackGround/ScrollView").children();
    }
    static std::string in(std::size_t row, std::string_view name)
    {
        return rows().at(row)->get<Widget>(name).text();
    }
    static bool isShownIn(std::size_t row, std::string_view name)
    {
        return rows().at(row)->get<Widget>(name).visible();
    }
};

TEST_F(AchievementTest, AStageIsClaimedAndTheNextOneFollows)
{
    open();
    // The pages are emptied from the last to the first; each needs at least one row, even when
    // nothing can be claimed on it.
    for (int page = 5; page > 0; --page) {
        tapOn("Check_Box_0" + std::to_string(page));
        pass(0.1);
        look("achievements-" + std::to_string(page));
        EXPECT_FALSE(rows().empty());
        // A claim may bring up the next stage or move another row to the front, so the first row
        // is examined anew each time. Looking only there is enough because claimable rows stand
        // first. The check for an empty list must come before it, as at() throws.
        while (!rows().empty() && isShownIn(0, "Button_Receive")) {
            EXPECT_TRUE(isShown("Check_Box_0" + std::to_string(page) + "/Icon_Prompt_Point"));
            EXPECT_TRUE(cUserData::user().achievement_flag);
            const double gems = cUserData::diamonds();
            tapOn(rows().front()->get<Widget>("Button_Receive"));
            pass(0.1);
            EXPECT_GT(cUserData::diamonds(), gems);
        }
        EXPECT_FALSE(isShown("Check_Box_0" + std::to_string(page) + "/Icon_Prompt_Point"));
    }
    // Only after the claims on all five pages may the user's flag be off; inside the loop it had
    // to be on before each claim.
    EXPECT_FALSE(cUserData::user().achievement_flag);
    tapOn("BackGround/Button_Close");
    pass(0.1);
    EXPECT_FALSE(isShown("Achievement/Icon_Prompt_Point"));
}

TEST_F(AchievementTest, ClaimableStagesComeFirstThenTheLatest)
{
    // A stage can be claimed when more are reached than claimed: 2001 has 1 against 0 and leads.
    // 2004 has 1 against 1, so its next stage is shown, ahead of 2002.
    open(Value::list(
        {record(2001, 1, 0, 9), record(2002, 0, 0, 120), record(2003, 4, 4), record(2004, 1, 1, 2000)}));
    EXPECT_THAT(std::vector({in(0, "Label_Achievement_Title"), in(1, "Label_Achievement_Title"),
                    in(2, "Label_Achievement_Title")}),
        ElementsAre("初出茅庐", "腰缠万贯", "五人小队"));
    EXPECT_EQ(rows().size(), 3u) << "the third is done, the fifth unknown";
    // The value shown stops at the goal: 9 of 5 reads 5/5 and 2000 of 1000 reads 1000/1000, while
    // 120 stays as it is.
    EXPECT_THAT(std::vector({in(0, "Label_NUmber"), in(1, "Label_NUmber"), in(2, "Label_NUmber")}),
        ElementsAre("5/5", "1000/1000", "120/5000"));
    EXPECT_EQ(in(0, "Text_Achievement_Number"), "20");

    // The answer to the claim speaks of 2001 alone. The new first row and the 8 can only come from
    // the second list, so the window has to ask for it after the claim.
    server.setReply("task.GetAchievementRewardRes", {{"task_info", record(2001, 1, 1, 9)}});
    server.setReply("task.AchievementInfoRes",
        {{"finish_num", 8}, {"achievement_vec", Value::list({record(2002, 1, 0, 5000)})}});
    tapOn(*rows()[0]->find<Widget>("Button_Receive"));
    EXPECT_EQ(in(0, "Label_Achievement_Title"), "五人小队") << "what he was given counts for another";
    EXPECT_THAT(text("Text_Achievement_Number"), testing::StartsWith("8/"));
}

TEST_F(AchievementTest, AThingTakesTheFirstPlace)
{
    const auto rewards = [&] {
        return std::vector{in(0, "Text_Achievement_Number"), in(0, "Label_Gold_Number")};
    };
    // A Value shares its contents when copied, so the setAt calls below change the table itself
    // although row is const.
    const Value row = global_data::achievement[2043];
    cUserData::user().jrv_team_id = 15;
    // Two stages of 2043 are claimed, so the third is shown, which is why index 3 is changed
    // below.
    open(Value::list({record(2043, 3, 2), record(2025, 0, 0, 7)}));
    tapOn("Check_Box_05");
    EXPECT_EQ(rewards(), (std::vector<std::string>{"30", "150"}));
    EXPECT_TRUE(isShownIn(0, "Button") && isShownIn(0, "Text_Achievement_Number_Plus_1"));
    look("achievements-west");
    cUserData::user().jrv_team_id = 16;
    row["west_item"].setAt(3, "");
    row["east_item"].setAt(3, "100018,31");
    open();
    tapOn("Check_Box_05");
    EXPECT_EQ(rewards().front(), "31");
    cUserData::user().jrv_team_id = 15;
    open();
    tapOn("Check_Box_05");
    EXPECT_EQ(rewards().front(), "30") << "the one for everybody";
    tapOn("Check_Box_03");
    EXPECT_EQ(in(0, "Label_NUmber"), "0/1") << "only done or not done";
    tapOn("Check_Box_04");
    // A page without achievements holds a single text in place of the rows, so the child itself is
    // read and not a named part of it.
    EXPECT_EQ(dynamic_cast<const Widget&>(*rows().front()).text(), "这里没有待完成的成就");
}

TEST_F(AchievementTest, TheTutorialPointsAtTheFirst)
{
    GuideManager::state() = {.modeSection = GuideManager::mode::achievement};
    open(Value::list({record(2001, 1, 0, 9)}));
    EXPECT_FALSE(GuideManager::state().guideLayer.expired());
    // With the first guide removed, the one found after the claim must be new.
    GuideManager::removeGuide();
    tapOn(rows().front()->get<Widget>("Button_Receive"));
    pass(0.1);
    EXPECT_TRUE(GuideManager::isSection(GuideManager::mode::achievement_finish));
    EXPECT_FALSE(GuideManager::state().guideLayer.expired()) << "somebody says what comes next";
}

}
