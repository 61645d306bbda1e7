// The sports quiz: what can be bet on, how a bet is made, and what it has brought.
#include "engine/widgets/edit_box.h"
#include "engine/widgets/scroll_view.h"
#include "events/quiz/quiz.h"
#include "hub/town/event_windows.h"
#include "hub/town/support.h"

namespace {

// The item that bets are paid with; its count on the server shows whether a stake was taken.
constexpr int ticket = 406029;
// This is 04:00 UTC, so the server's day runs eight hours ahead. A match at now + 3600 reads
// 13时00分.
constexpr double now = 1433908800; // 12:00 on the 10th of June 2015, where the server is

// A quiz that starts in an hour and can be bet on; the fields given replace these or are added.
// Odds are in ten thousandths, so 16700 pays 1.67 times the stake.
Value match(const Value& fields)
{
    const Value quiz{{"quiz_id", 1}, {"start_time", now + 3600}, {"can_confirm", true}, {"left_id", 1},
        {"right_id", 2}, {"left_desc", "客队胜"}, {"right_desc", "主队胜"}, {"left_odds", 16700},
        {"right_odds", 20000}, {"context", "焦点之战"}, {"quiz_type", 1}};
    for (const auto& [key, value] : fields.fields())
        quiz.set(key, value);
    return quiz;
}

// Some tests play against the quizzes the server has itself; openWith() gives it fixed ones, so
// that rows, odds and income can be worked out by hand.
class QuizTest : public InTownTest {
protected:
    QuizTest() { (*server.world())["activity"].set("activity_list", Value::list({10003})); }

    // Clears the layer in front and closes the frame if one is shown, so that a test can open the
    // page again and see what the server says now.
    static void openPage()
    {
        SceneManager::removeCurLayer();
        if (stage::runningScene()->findNode("Activitie_Frame"))
            tapOn("Activitie_Frame/Button_close");
        eventWindows::jump_activitie_main_layer(10003);
        pass(0.2);
    }
    // The server tells of these, whatever it knows.
    void openWith(const std::vector<Value>& quizzes, int tickets = 10, int limit = 5)
    {
        const Value list = Value::list();
        for (const Value& quiz : quizzes)
            list.push(quiz);
        server.setReply(
            "newquiz.NewQuizInfoRes", {{"quiz_list", list}, {"ticket_count", tickets}, {"bet_limit", limit}});
        // The odds asked for before a bet are those of the first quiz given, so press that one;
        // the list must not be empty.
        server.setReply("newquiz.NewQuizOddsRes", {{"quiz_info", quizzes.front()}});
        openPage();
    }

    // Rows are counted as the page shows them, which may differ from the order given to
    // openWith().
    static Widget& row(std::size_t n) // from 0
    {
        return widget("Activitie_Quiz/ScrollView").children().at(n)->get<Widget>("Activitie_Quiz_ScrollView");
    }
    static std::string of(std::size_t quiz, std::string_view label)
    {
        return row(quiz).get<Widget>(label).text();
    }
    static void press(std::size_t quiz, std::string_view button)
    {
        tapOn(row(quiz).get<Widget>(button));
        pass(0.2);
    }
    // The box is emptied after the tap, so that the typed text stands alone and isn't added to the
    // old number.
    static void type(const std::string& text)
    {
        auto& box = stage::runningScene()->get<EditBox>("EditBox_Count");
        tapOn(box);
        box.setText("");
        stage::typeText(text);
        pass(0.1);
    }
};

}

TEST_F(QuizTest, ABetIsMadeAndPaid)
{
    openPage();
    look("quiz-page");
    const int tickets = server.user("1")->count(ticket);
    press(0, "Button_01");
    // One ticket is the number it begins with; this makes it two, as the confirmation says below.
    tapOn("Activitie_Quiz_Tips1/Button_Right");
    look("quiz-bet");
    const std::string expected = text("Activitie_Quiz_Tips1/Title_05");
    tapOn("Activitie_Quiz_Tips1/Button");
    pass(0.1);
    look("quiz-confirm");
    EXPECT_EQ(text("Text_02_0"), "2");
    tapOn("Button_Sure");
    pass(0.1);
    look("quiz-staked");
    EXPECT_FALSE(stage::runningScene()->findNode("Global_Shadow_Layer"));
    EXPECT_EQ(server.user("1")->count(ticket), tickets - 2);
    EXPECT_EQ(of(0, "Label_2"), "2");
    // After a bet on the first side, the button of the second side speaks of adding to it as well.
    EXPECT_EQ(of(0, "Button_02/Button_Text"), "追 加");

    // The row has worked this out after the bet; reopening the page compares it with the server's
    // figures.
    const std::string income = of(0, "Label_Income01");
    openPage();
    EXPECT_EQ(of(0, "Label_Income01"), income) << "as the server knows it";
}

TEST_F(QuizTest, ABetThatComesTooLateChangesNothing)
{
    openPage();
    const int tickets = server.user("1")->count(ticket);
    press(0, "Button_02");
    tapOn("Activitie_Quiz_Tips1/Button");
    pass(0.1);
    // The server's clock alone moves on, past the start, while the confirmation is still on the
    // screen. The server has to refuse the bet, and neither tickets nor row may change.
    server.world()->clock.advance(12 * 3600);
    tapOn("Button_Sure");
    EXPECT_NE(alert(), "");
    EXPECT_EQ(server.user("1")->count(ticket), tickets);
    EXPECT_EQ(of(0, "Label_02"), "0");
    EXPECT_EQ(of(0, "Button_02/Button_Text"), "竞 猜");
}

TEST_F(QuizTest, ItsPointsAreSpentInAShopOfItsOwn)
{
    // The reply has no quiz_list at all, and the page must open without it.
    server.setReply("newquiz.NewQuizInfoRes", {{"ticket_count", 0}}); // no quizzes today
    openPage();
    look("quiz-none");
    server.requests();
    tapOn("Activitie_Quiz/Button_02");
    EXPECT_THAT(asked(), testing::Contains("shop.ShopInfoReq"));
}

TEST_F(QuizTest, RowsSayHowQuizzesStand)
{
    const Value stakes = Value::list({{{"con_count", 2}, {"odds", 18000}}});
    const Value one = Value::list({{{"con_count", 1}, {"odds", 20000}}});
    // Given as finished, open, running and long past, they appear as open, running, finished and
    // long past. The finished one was won by the left: 2 tickets * 10 points * 1.8 = 36, and the
    // stake on the right brings 0.
    openWith({match({{"create_time", 1000}, {"result", 1}, {"left_confirm", stakes}, {"right_confirm", one}}),
        match({{"create_time", 1100}, {"left_id", 40}, {"left_name", "扣篮王"}, {"right_id", 12}}),
        match({{"create_time", 900}, {"start_time", now - 60}, {"can_confirm", false}}),
        match({{"start_time", 1000}, {"result", 1}, {"left_confirm", stakes}})});
    look("quiz-rows");
    EXPECT_EQ(of(0, "Label_Team_01"), "扣篮王");
    EXPECT_EQ(of(0, "Label_Time_0"), "13时00分 开始");
    EXPECT_EQ(of(0, "Button_01/Button_Text"), "竞 猜");
    EXPECT_EQ(of(1, "Label_Team_01"), "黑鹳(客)");
    EXPECT_EQ(of(1, "Label_Time_0"), "比赛进行中");
    EXPECT_EQ(of(1, "Button_01/Button_Text"), "查 看");
    EXPECT_EQ(of(2, "Label_Time_0"), "已结束");
    EXPECT_EQ(of(2, "Label_Income01"), "获得收益:36竞猜点");
    EXPECT_EQ(of(2, "Label_Income02"), "获得收益:0竞猜点");
    EXPECT_EQ(of(2, "Button_02/Button_Text"), "查 看");
    // By those rules a ticket counts fivefold, so 2 become 10.
    EXPECT_EQ(of(3, "Label_2"), "10") << "by the old rules";
}

TEST_F(QuizTest, TheNumberOfTicketsStaysInItsLimits)
{
    // With 3 tickets staked and a limit of 5, there is room for 2 more.
    openWith({match({{"left_confirm", Value::list({{{"con_count", 3}, {"odds", 16700}}})}})});
    press(0, "Button_01");
    EXPECT_EQ(text("Activitie_Quiz_Tips1/Title"), "黑鹳(客) VS 长空鹰(主)");
    struct Case {
        std::string typed, count;
    };
    // Too much becomes 2, too little becomes 1, and 1.9 is cut to 1. What is no number ends at 2
    // as well.
    for (const auto& [typed, count] : {Case{"9", "2"}, Case{"0", "1"}, Case{"1e9", "2"}, Case{"nan", "2"},
             Case{"x", "2"}, Case{"1.9", "1"}, Case{"-3", "1"}}) {
        type(typed);
        EXPECT_EQ(text("EditBox_Count"), count) << typed;
    }
    // The last entry left 1 in the box: the first tap makes it 2, the second finds the limit.
    tapOn("Activitie_Quiz_Tips1/Button_Right");
    tapOn("Activitie_Quiz_Tips1/Button_Right");
    EXPECT_EQ(text("EditBox_Count"), "2");
    // 2 tickets * 10 points * 1.67.
    EXPECT_EQ(text("Activitie_Quiz_Tips1/Title_05"), "34竞猜点") << "33.4, rounded up";

    // The limit is used up, so the window opens but refuses to go on to the confirmation.
    openWith({match({{"left_confirm", Value::list({{{"con_count", 5}, {"odds", 16700}}})}})});
    press(0, "Button_01");
    tapOn("Activitie_Quiz_Tips1/Button");
    EXPECT_EQ(alert(), "可竞猜次数不足");
}

TEST_F(QuizTest, MissingTicketsCanBeBought)
{
    SceneManager::Answer closed;
    bool forTickets = false;
    // Puts an empty node in the shop's place and keeps its argument and its answer, so that the
    // test itself decides when the shop closes.
    SceneManager::registerLayer("vip_shop", [&](const Value& argument, const SceneManager::Answer& answer) {
        forTickets = argument.truth();
        closed = answer;
        return std::make_shared<Node>();
    });
    // One ticket is enough for the number it begins with; the second one has to be bought, and the
    // button changes its words accordingly.
    openWith({match({})}, 1);
    press(0, "Button_02");
    EXPECT_EQ(text("Activitie_Quiz_Tips1/Button_Text"), "立即竞猜");
    tapOn("Activitie_Quiz_Tips1/Button_Right");
    EXPECT_EQ(text("Activitie_Quiz_Tips1/Button_Text"), "购买竞猜券");
    tapOn("Activitie_Quiz_Tips1/Button");
    ASSERT_TRUE(closed);
    EXPECT_TRUE(forTickets);
    // The new count is set before the shop closes, since the closing makes the bet window ask for
    // it.
    server.setReply("newquiz.NewQuizInfoRes", {{"ticket_count", 6}});
    closed({});
    EXPECT_EQ(text("Activitie_Quiz_Tips1/Title_04"), "6");
    EXPECT_EQ(text("Activitie_Quiz_Tips1/Button_Text"), "立即竞猜");
}

TEST_F(QuizTest, TheHistoryListsBetsInTheirOrder)
{
    // The time is given in seconds from now, so -3600 is 11:00.
    const auto bet = [](double time, int side, int count, int odds) {
        return Value{{"bet_time", now + time}, {"side", side}, {"bet_count", count}, {"odds", odds},
            {"rule_desc", side == 1 ? "客队胜" : "主队胜"}, {"quiz_type", 1}};
    };
    // The later bet comes first here; the history must turn them round and begin with the older
    // one.
    const Value bets = Value::list({bet(-60, 2, 1, 20000), bet(-3600, 1, 2, 18000)});
    // Child 1 tells of the match and the bets begin at child 2, in the order of their times.
    const auto part = [](std::size_t n, std::string_view label) -> Widget& {
        return widget("ScrollView_0").children().at(n)->get<Widget>(label);
    };
    // The right side has won. The older bet was on the left and brings 0; the later one brings 1 *
    // 10 * 2.0 = 20, which is the total, too.
    openWith({match({{"result", 2}, {"bet_list", bets}})});
    press(0, "Button_01");
    look("quiz-history");
    EXPECT_EQ(part(1, "Team_01").text(), "已结束");
    EXPECT_EQ(part(1, "Team_01_1").text(), "20竞猜点");
    EXPECT_EQ(part(2, "Quiz_Type_Text").text(), "2015.06.10 11:00:00");
    EXPECT_TRUE(part(2, "Quiz_Type_End2").visible());
    EXPECT_EQ(part(2, "Team_01_1").text(), "0竞猜点");
    EXPECT_TRUE(part(3, "Quiz_Type_End1").visible());
    EXPECT_EQ(part(3, "Team_01_1").text(), "20竞猜点");
    tapOn("Button_Close_0");

    // A start this long ago brings in the old rules: the 2 tickets show as 10, and the single one
    // pays 5 * 10 * 2.0 = 100.
    openWith({match({{"result", 2}, {"bet_list", bets}, {"start_time", 1000}})});
    press(0, "Button_01");
    EXPECT_EQ(part(2, "Game_Opp_1").text(), "10") << "by the old rules";
    EXPECT_EQ(part(3, "Team_01_1").text(), "100竞猜点");
    tapOn("Button_Close_0");

    // No result and no bets: a line says that there are none, and the income is hidden.
    openWith({match({{"can_confirm", false}})});
    press(0, "Button_01");
    look("quiz-history-empty");
    EXPECT_EQ(part(1, "Team_01").text(), "尚未开始");
    EXPECT_TRUE(part(2, "Quiz_Type_None").visible());
    EXPECT_FALSE(part(1, "Income").visible());
}
