// Who did what in a match, on the three pages of its statistics.
#include "engine/layouts/layout.h"
#include "engine/widgets/bars.h"
#include "support_result.h"

using court::MATCH_MODE;
using simulation::FailId;

namespace {

// expScore is what the throw was worth and score what it brought, so a miss still counts as an
// attempt at three points.
const Told three{.expScore = 3, .score = 3};
const Told missed{.expScore = 3, .score = 0, .failId = FailId::defensiveRebound, .failRelPos = 1};
const Told stolen{.score = 0, .failId = FailId::steal, .failRelPos = 2};
const Told blocked{.score = 0, .failId = FailId::block, .failRelPos = 3};

class StatisticsTest : public ResultTest {
protected:
    StatisticsTest()
    {
        // Gives the 122 of the second page: (100 + 11) * 110 / 100 = 122.1, cut to a whole number.
        const Value player{{"rebound", 100}, {"equip_plus", {{"rebound", 11}}}, {"star_buff", 110}};
        input = Value::list({{{"players", Value::list({player})}}, {{"players", Value::list({player})}}});
    }

    void open(MATCH_MODE mode)
    {
        // The teams attack by turns, the first one beginning. It makes two of four threes and
        // loses the ball to two steals; the second makes one of four, loses one ball to a steal
        // and is blocked once.
        end({.mode = mode,
            .ownPlayers = 7,
            .turns = {three, three, missed, missed, three, missed, missed, missed, stolen, stolen, stolen,
                blocked}});
        tapOn("Button_Report");
    }
};

TEST_F(StatisticsTest, ComparesTeamsStartersAndPlayers)
{
    open(MATCH_MODE::TRIAL);
    look("statistics-1");
    const auto& page = stage::runningScene()->get<Widget>("Game_Report_Total_ScrollView_01");
    const auto number = [&](const std::string& name) { return page.get<Widget>(name + "_Value").text(); };
    EXPECT_EQ(number("Panel_Content_Data_A/Defeng"), "2/4");
    EXPECT_EQ(number("Panel_Content_Data_A/Mingzhong"), "1") << "steals, and not the blocks";
    EXPECT_EQ(number("Panel_Content_Data_A/3fen"), "1");
    EXPECT_EQ(number("Panel_Content_Data_B/Mingzhong"), "2");

    // Each bar is as long as its share of what the layout says, and the second team's number follows it.
    const auto layout = layouts::get("Game_Report_Total_ScrollView_01.json");
    // The layout gives the full width, untouched by the screen. The second team's single hit fills
    // 1/15 of it, so its number moves left by the other 14/15.
    const double whole = layout->get<Widget>("Panel_Content_Data_B/Defeng_DataBar").size().width;
    EXPECT_DOUBLE_EQ(page.get<Widget>("Panel_Content_Data_B/Defeng_DataBar").size().width, whole * 1 / 15);
    EXPECT_DOUBLE_EQ(page.get<Widget>("Panel_Content_Data_B/Defeng_Value").position().x,
        layout->get<Widget>("Panel_Content_Data_B/Defeng_Value").position().x - whole * 14 / 15);

    tapOn("CheckBox_Bendui");
    look("statistics-2");
    const auto red = [](const std::string& row) {
        return stage::runningScene()->get<LoadingBar>("Progress_0" + row + "/ProgressBar_Red").percent();
    };
    // The rates are 50 and 25 percent, so the second team's part is 25 of 75, shown as 34. With
    // nothing on either side the bar stays in the middle.
    EXPECT_EQ(red("3"), 34) << "two of four against one of four";
    EXPECT_EQ(red("4"), 50) << "no dunks";
    EXPECT_EQ(text("Player_01/Num_01"), "122");
    // Page_Mark_01 is hidden until the drag turns the page; then 02 is the hidden one.
    EXPECT_FALSE(isVisible("Page_Mark_01"));
    drag({700, 300}, {200, 300});
    pass(1);
    EXPECT_TRUE(isVisible("Page_Mark_01"));
    EXPECT_FALSE(isVisible("Page_Mark_02"));

    tapOn("CheckBox_Duishou");
    look("statistics-3");
    EXPECT_EQ(text("Game_Report_Team_Data_01/Data_Team_3fen"), "50%");
    // Player 2 hasn't tried any, which reads as 0%. The eighth place has no player, so its text
    // stays empty.
    EXPECT_EQ(text("Game_Report_Team_Data_02/Data_Team_3fen"), "0%");
    EXPECT_EQ(text("Game_Report_Team_Data_08/Data_Team_Time"), "");
    const auto& columns = stage::runningScene()->get<Widget>("Game_Report_Total_ScrollView_03_ScrollView");
    tapOn("Button_Right_0");
    look("statistics-4");
    // The same button moves the columns aside and, at the next tap, back.
    EXPECT_EQ(columns.position().x, -632);
    tapOn("Button_Right_0");
    EXPECT_EQ(columns.position().x, 0);
    tapOn("Button_Close");
    EXPECT_FALSE(isThere("Panel_CheckBox"));
}

TEST_F(StatisticsTest, SayWhichPlayersAreTheUsers)
{
    // The title has to follow the side on which the user's club 11 stands.
    for (const bool isFirst : {true, false}) {
        end({.clubs = isFirst ? std::array<Value, 2>{11, 5} : std::array<Value, 2>{5, 11}});
        tapOn("Button_Report");
        tapOn("CheckBox_Duishou");
        EXPECT_EQ(text("Panel_Player/Title"), isFirst ? "本方阵容" : "对方阵容");
    }
}

// In this mode the tabs of the second and third page are hidden, which leaves the comparison of
// the teams.
TEST_F(StatisticsTest, OfAnArmyOnlyTheWholeIsKnown)
{
    open(MATCH_MODE::SANGUO);
    EXPECT_TRUE(isVisible("CheckBox_Tongji"));
    EXPECT_FALSE(isVisible("CheckBox_Bendui"));
    EXPECT_FALSE(isVisible("CheckBox_Duishou"));
}

}
