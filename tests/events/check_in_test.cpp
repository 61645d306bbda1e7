// Signing in: the month's calendar with its double days, the rounds for those who pay, and the tutorial.
#include "core/clock.h"
#include "engine/widgets/scroll_view.h"
#include "hub/town/event_windows.h"
#include "hub/town/support.h"
#include "protocol/actions/user.h"
#include "server/tables.h"
#include "tutorial/guide_overlay.h"

namespace {

// Writes a player's calendar straight into the server's data, lets the client fetch it again and
// opens the window on it. The helpers then find a cell by its day and its tab, both counted from
// 1.
class CheckInTest : public InTownTest {
protected:
    CheckInTest()
    {
        // The month that open() writes must be the one this clock stands in.
        server.world()->clock.hold({2026, 6, 10, 12}); // it has 30 days, as the table `check_in`
    }

    // He has signed in on so many days, the last time today or long ago.
    void open(int count, bool isToday = false, int lastTimes = 1)
    {
        // A test may call open() repeatedly, so a window still shown from the last time is closed
        // first.
        if (Node* const shown = stage::runningScene()->findNode("Check_In"))
            tapOn(shown->get<Widget>("Button_Close"));
        // One entry for each signed day: open(3) gives 1, 1, 1, and open(0) an empty list.
        const Value days = Value::list();
        for (int day = 1; day <= count; ++day)
            days.push(day == count ? lastTimes : 1);
        // A last signing 86400 seconds ago falls on yesterday, which leaves today's cell to be
        // taken.
        const double now = double(server.world()->clock.now());
        (*server.user("1"))["sign"].set("month", 2026 * 12 + 6);
        (*server.user("1"))["sign"].set("calendar",
            {{"cfg_idx", 0}, {"cur_idx", count}, {"last_sign_time", isToday ? now : now - 86400},
                {"sign_vec", days}});
        // The day's own record has to agree with last_sign_time above.
        server.user("1")->today().set("signed", isToday);
        Actions::UserInfoReq();
        eventWindows::openCheckIn();
        pass(0.1);
        // Clears away what opening has asked for, so that asked() tells of the test's own taps.
        server.requests();
    }
    // The tabs' lists are the scroll views among the panel's children, in child order; the cast
    // skips other nodes. A tab of 0 would wrap around, and at() would throw.
    static ScrollView& list(int tab)
    {
        std::vector<ScrollView*> lists;
        for (const auto& child : widget("Panel_Check_In_List").children())
            if (auto* const found = dynamic_cast<ScrollView*>(child.get()))
                lists.push_back(found);
        return *lists.at(std::size_t(tab) - 1);
    }
    // A row holds six days. Day 8 gives row 7 / 6 = 1, the second, and panel 7 % 6 + 1 = 2; day 6
    // is still in the first row, in panel 6.
    static Widget& cell(int day, int tab = 1)
    {
        const auto& row = list(tab).children().at(std::size_t(day - 1) / 6);
        return row->get<Widget>("Panel_" + std::to_string((day - 1) % 6 + 1))
            .get<Widget>("Check_In_Reward_Unit");
    }
    static bool isMarked(int day, int tab = 1) { return cell(day, tab).get<Widget>("Image_11").visible(); }
    static bool hasRedDot(std::string_view tab)
    {
        return widget(tab).get<Widget>("Icon_Prompt_Point").visible();
    }
};

}

TEST_F(CheckInTest, EachDayIsSignedOnce)
{
    // Four days are signed, the last one yesterday, so the fifth is today's.
    open(4);
    look("check-in");
    EXPECT_EQ(text("Label_Month"), "6");
    EXPECT_TRUE(hasRedDot("Button_Check_In"));
    EXPECT_TRUE(isMarked(4));
    EXPECT_FALSE(isMarked(5));
    // Counted before the tap, which signs at once without a further question.
    const int diamonds = server.user("1")->count(server::id::diamonds);
    tapOn(cell(5));
    const auto& success = widget("Check_In_Success");
    // Measured before any time passes, while the window is still small; the shadow behind it must
    // have its full width already.
    EXPECT_LT(onScreen(success).size.width, 100);
    EXPECT_GT(onScreen(success.parent()->get<Widget>("Background_Shadow")).size.width, 960)
        << "only the window grows";
    pass(0.4);
    look("check-in-success");
    EXPECT_EQ(server.user("1")->count(server::id::diamonds), diamonds + 20);
    EXPECT_EQ(text("Check_In_Success/AtlasLabel_9"), ":20");
    tapOn("Button_OK");
    EXPECT_FALSE(stage::runningScene()->findNode("Check_In_Success"));
    EXPECT_TRUE(isMarked(5));
    EXPECT_FALSE(hasRedDot("Button_Check_In"));
    EXPECT_EQ(text("Label_Check_In_Time"), "5");
    // The signing itself was a request; it is cleared so that the two taps below can be seen to
    // send nothing.
    server.requests();
    tapOn(cell(5));
    tapOn(cell(6));
    EXPECT_TRUE(asked().empty());
}

// The fourth day pays twice from VIP 2 on.
TEST_F(CheckInTest, SomeDaysPayTwiceToWhoHasTheLevel)
{
    struct Case {
        int vipLevel;
        bool isToday;
        std::string_view given; // "" when a tap does nothing
    };
    // Day 4 is worth 5. VIP 3 gets 10 at one go; VIP 1 gets 5 and nothing more that day; VIP 2 who
    // has had one share today gets the other 5.
    for (const auto& [vipLevel, isToday, given] :
        {Case{1, false, ":5"}, Case{3, false, ":10"}, Case{1, true, ""}, Case{2, true, ":5"}}) {
        SCOPED_TRACE(vipLevel);
        server.user("1")->info().set("vip_level", vipLevel);
        // Either way the fourth cell is today's: signed once already, or still to be signed after
        // three days.
        open(isToday ? 4 : 3, isToday);
        EXPECT_EQ(hasRedDot("Button_Check_In"), !given.empty());
        tapOn(cell(4));
        pass(0.4);
        EXPECT_EQ(!asked().empty(), !given.empty());
        if (given.empty()) {
            look("check-in-half");
            continue;
        }
        EXPECT_EQ(text("Check_In_Success/AtlasLabel_9"), given);
        tapOn("Button_OK");
        // At VIP 1 the second share is still open to a higher level, so the cell stays unmarked
        // after paying.
        EXPECT_EQ(isMarked(4), vipLevel > 1);
    }
}

TEST_F(CheckInTest, TheListOpensWhereTodayIs)
{
    // Days 17 and 18 share the third row, yet the list stays at its start while 17 is today's and
    // goes to its end once 18 is.
    for (const auto& [count, isToday, percent] :
        {std::tuple(17, true, 0), std::tuple(17, false, 100), std::tuple(29, true, 100)}) {
        open(count, isToday);
        EXPECT_EQ(list(1).percentY(), percent) << count << isToday;
    }
    look("check-in-late");
    EXPECT_FALSE(hasRedDot("Button_Check_In"));
    // The last signing was yesterday, so it is the full month, not today's signing, that takes the
    // dot away.
    open(30);
    EXPECT_FALSE(hasRedDot("Button_Check_In")) << "there is no day left";
}

TEST_F(CheckInTest, LuxuryRoundsAreForThoseWhoPay)
{
    open(1);
    tapOn("Button_Super_Check_In");
    pass(0.1);
    look("check-in-luxury");
    EXPECT_TRUE(isMarked(2, 2)) << "he has had two";
    tapOn(cell(3, 2));
    EXPECT_EQ(toast(), "对不起，你的充值金额未达到领奖要求");
    EXPECT_TRUE(asked().empty());

    // The payment is written on the server, so the window is opened again to learn of it.
    server.user("1")->today().set("paid", 60);
    open(1);
    EXPECT_TRUE(hasRedDot("Button_Super_Check_In"));
    tapOn("Button_Super_Check_In");
    pass(2);
    tapOn(cell(3, 2));
    EXPECT_EQ(toast(), "+60钻石\n+3万能球员碎片");
    EXPECT_TRUE(isMarked(3, 2));
    EXPECT_FALSE(hasRedDot("Button_Super_Check_In"));
    pass(0.1); // the town hears of it, too
    server.requests();
    tapOn(cell(3, 2));
    EXPECT_TRUE(asked().empty());
    tapOn(cell(4, 2));
    look("check-in-luxury-tip");
}

TEST_F(CheckInTest, TheTutorialLeadsThroughIt)
{
    using GuideManager::mode;
    // Set before the window opens, which is to find the tutorial at this section. Closing the
    // success window leads on to sign_finish, and closing the calendar to strength.
    GuideManager::state() = {.modeSection = mode::signed_};
    open(0);
    look("check-in-tutorial");
    tapOn(cell(1));
    pass(0.4);
    tapOn("Button_OK");
    EXPECT_TRUE(GuideManager::isSection(mode::sign_finish));
    pass(0.1);
    look("check-in-tutorial-end");
    tapOn("Button_Close");
    EXPECT_TRUE(GuideManager::isSection(mode::strength));
    EXPECT_FALSE(stage::runningScene()->findNode("Check_In"));
}

// The day's cell says that he has signed in already.
TEST_F(CheckInTest, WhoseAnswerWasLostIsLedOnByTheTutorial)
{
    using GuideManager::mode;
    GuideManager::state() = {.modeSection = mode::third_begin};
    GuideManager::isGuide(mode::signed_); // in the town, which leads here
    open(0);
    // Set after open(), so that it strikes the signing and not the requests of opening. The server
    // signs him, but the client doesn't hear of it.
    server.next({.cut = true});
    tapOn(cell(1));
    pass(1);
    EXPECT_EQ(alert(), "连接超时 !\n");
    // Time for the client to catch up: the cell gets its mark and the tutorial goes on without a
    // second tap.
    pass(1);
    look("check-in-tutorial-lost");
    EXPECT_TRUE(isMarked(1));
    EXPECT_TRUE(GuideManager::isSection(mode::sign_finish));
    tapOn("Button_Close");
    EXPECT_TRUE(GuideManager::isSection(mode::strength));
}

TEST_F(CheckInTest, AfterMidnightTheOpenWindowShowsTheNewDay)
{
    // Moves the server's clock and the client's by the same amount, so that they agree on the day.
    const auto goOn = [this](int seconds) {
        server.world()->clock.advance(seconds);
        clocks::advance(seconds);
        pass(2);
    };
    server.world()->clock.hold({2026, 6, 10, 23, 59, 30});
    open(3, true);
    // 23:59:50, still the old day; the next 20 seconds lead to 00:00:10.
    goOn(20);
    EXPECT_FALSE(hasRedDot("Button_Check_In"));
    goOn(20);
    EXPECT_TRUE(hasRedDot("Button_Check_In"));
    tapOn(cell(4));
    pass(0.3);
    // The server has counted the signing as a fourth day, after the three it began with.
    EXPECT_EQ((*server.user("1"))["sign"]["calendar"]["cur_idx"], Value(4));
}
