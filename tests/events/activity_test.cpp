// The list of running events, the window with a page for each, and what the pages give.
#include "core/clock.h"
#include "core/tcp.h"
#include "engine/widgets/button.h"
#include "engine/widgets/scroll_view.h"
#include "events/activity/activitie_main_layer.h"
#include "foundation/data/event_ids.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/user/user_data.h"
#include "hub/town/event_windows.h"
#include "hub/town/support.h"
#include "protocol/actions/events.h"
#include "protocol/actions/user.h"
#include "server/tables.h"

using testing::ElementsAre;

namespace {

// Checks the list of running events, the window with a page for each and what the pages give, by
// tapping as a user would and comparing captions and red dots with what the server has counted.
// openWindow() closes a window left from before, replaces the server's list of events and opens
// the window, at a given event if one is named. Tests first change the user on the server; where
// the client must know of it, a request such as UserInfoReq or currencyReq follows before the
// window opens. claim(), captionIn() and hasRedDot() then work on rows and tabs counted from 0.
class ActivityTest : public InTownTest {
protected:
    // Only these are on.
    void openWindow(const std::vector<Value>& events, int at = 0)
    {
        if (stage::runningScene()->findNode("Activitie_Frame"))
            tapOn("Activitie_Frame/Button_close");
        // A failed ASSERT leaves this helper but not the test that called it, so later failures in
        // the same test may only follow from this one.
        ASSERT_FALSE(stage::runningScene()->findNode("Activitie_Frame"))
            << "something lies over the last one";
        const Value list = Value::list();
        // The list is built anew and replaces the old one, so events from an earlier call in the
        // same test are off.
        for (const Value& event : events)
            list.push(event);
        (*server.world())["activity"].set("activity_list", list);
        // 0 means that no page is asked for and the window chooses by itself.
        if (at > 0)
            eventWindows::jump_activitie_main_layer(at);
        else
            eventWindows::openActivities();
        pass(0.2);
        server.requests();
    }

    static std::string captionIn(std::string_view list, std::size_t row)
    {
        // at() throws for a row that isn't there, which ends the test instead of reading past the
        // list.
        return widget(list).children().at(row)->get<Widget>("Button_Receive/Get_Label").text();
    }
    static void claim(std::string_view list, std::size_t row)
    {
        tapOn(widget(list).children().at(row)->get<Widget>("Button_Receive"));
        pass(0.2);
    }
    static bool hasRedDot(std::size_t tab) // counted from 0
    {
        // The menu also holds children that aren't tabs, such as the frame around the chosen one.
        // Only those with a child(10) are counted, so index 0 is the first real tab.
        std::vector<const Node*> tabs;
        for (const auto& child : widget("Activitie_Frame/ScrollView_Menu").children())
            if (const Node* const dot = child->child(10))
                tabs.push_back(dot);
        return tabs.at(tab)->visible();
    }
};

}

TEST_F(ActivityTest, ALostConnectionCostsOneWait)
{
    server.disconnect();
    // Three attempts in a row fail, yet the whole call must take less than four seconds. The time
    // is taken around the call because the waiting happens inside it.
    tcp::failNext(3);
    const double start = clocks::monotonic();
    eventWindows::openActivities();
    EXPECT_LT(clocks::monotonic() - start, 4);
    EXPECT_EQ(text("Mention_Text"), "连接已经关闭");
    pass(0.5);
    tapOn("Button_Sure");
    pass(1);
    EXPECT_EQ(stage::runningScene()->name(), "LoginScene");
}

TEST_F(ActivityTest, ANewUserIsGivenSomethingOnEachOfHisFirstDays)
{
    const double now = double(server.world()->clock.now());
    // Two days back makes today the third day, and the status 1 says that the first gift was
    // taken. So row 0 is claimed, rows 1 and 2 are open, and row 3 has to wait for tomorrow.
    server.user("1")->info().set("create_time", now - 86400 * 2); // this is his third day
    (*server.user("1"))["activity"].set("con_login_status", 1);
    openWindow({10008});
    look("activity-login-days");
    EXPECT_EQ(captionIn("ScrollView_Check_In", 0), "已领取");
    EXPECT_EQ(captionIn("ScrollView_Check_In", 1), "领取");
    EXPECT_EQ(captionIn("ScrollView_Check_In", 3), "待领取");
    EXPECT_TRUE(hasRedDot(0));

    const int tickets = server.user("1")->count(406014);
    claim("ScrollView_Check_In", 1);
    EXPECT_GT(server.user("1")->count(406014), tickets);
    EXPECT_EQ(captionIn("ScrollView_Check_In", 1), "已领取");
    EXPECT_TRUE(hasRedDot(0)) << "for the third day";
    EXPECT_TRUE(SceneManager::getKeepData("activitePoint").truth());
    claim("ScrollView_Check_In", 2);
    // With the second and third gifts taken nothing is left for today, so the dot goes out
    // although later days are still to come.
    EXPECT_FALSE(hasRedDot(0));
    EXPECT_FALSE(SceneManager::getKeepData("activitePoint").truth()) << "the town's goes out, too";
}

// As when a purchase wasn't answered.
TEST_F(ActivityTest, TheWindowShowsWhatTheServerTellsAnew)
{
    // Gifts for levels are on only in a user's first month, so he has to be new for the page to
    // appear.
    server.user("1")->info().set("create_time", double(server.world()->clock.now()));
    Actions::UserInfoReq();
    openWindow({event_ids::levelGifts});
    // The server moves on while the window is open and the client still holds the old values; only
    // the requests below bring it the new ones.
    server.user("1")->info().set("level", 50);
    (*server.user("1"))["activity"].set("cur_level_award", 2);
    tellAnew([] {
        Actions::UserInfoReq();
        Actions::ActivityInfoReq();
    });
    // Collecting from all windows finds two faults at once: an old window left beside a new one
    // gives two numbers, and one that wasn't refreshed gives a wrong number.
    std::vector<double> taken; // in each such window
    for (const auto& child : stage::runningScene()->children())
        if (const auto* const window = dynamic_cast<ActivitieMainLayer*>(child.get()))
            taken.push_back(window->activities["cur_level_award"].number());
    EXPECT_THAT(taken, ElementsAre(2));
}

TEST_F(ActivityTest, TheChosenTabIsInSight)
{
    // Thirteen events make a long row of tabs; the first and the last two are tried, since those
    // at the ends are the likeliest to be out of sight.
    const std::vector<Value> events{
        10003, 10008, 10009, 10011, 10012, 10013, 10014, 10016, 20011, 20012, 20014, 20019, 20020};
    for (const int event : {10003, 20019, 20020}) {
        openWindow(events, event);
        const auto& row = stage::runningScene()->get<ScrollView>("ScrollView_Menu");
        const Node& frame = *row.children().front();
        // The frame's position is counted inside the scrolled content, so the content's own offset
        // is added: a frame at 900 with the content moved by -600 stands at 300 in the view.
        const double place = frame.position().x + row.innerPosition().x;
        EXPECT_GT(place, 50) << event;
        EXPECT_LT(place, row.size().width - 50) << event;
    }
}

TEST_F(ActivityTest, AnEventThatIsOverLeavesTheList)
{
    (*server.world())["activity"].set("activity_list", Value::list({10008, 10009}));
    Actions::ActivityInfoReq();
    eventWindows::showActivityList();
    pass(0.5);
    look("activity-list");
    EXPECT_EQ(widget("Image_Background/ScrollView").children().size(), 2u);

    (*server.world())["activity"].set("activity_list", Value::list({10009}));
    // The client's list still has both rows when the server has already dropped 10008. The tap on
    // it has to find that out, say so, and take the row away.
    tapOn(widget("Image_Background/ScrollView").children().at(0)->get<Widget>("Image"));
    EXPECT_EQ(alert(), "该活动已经结束");
    EXPECT_EQ(widget("Image_Background/ScrollView").children().size(), 1u);
}

TEST_F(ActivityTest, EachMealIsEatenOnceWhileItIsServed)
{
    // At half past twelve lunch is served and supper isn't, which gives one button of each kind.
    // The clock is held so that the test doesn't depend on the hour it runs at.
    server.world()->clock.hold({2015, 6, 10, 12, 30});
    openWindow({10009});
    look("activity-meals");
    const int points = server.user("1")->count(server::id::actionPoints);
    cUserData::user().task_flag = true; // since it waits among the missions, too
    // The missions' reply is empty, so nothing in it can keep the flag on after the meal.
    server.setReply("task.TaskInfoRes", Value::record());
    tapOn("Button_Receive_Lunch");
    pass(0.1);
    EXPECT_GT(server.user("1")->count(server::id::actionPoints), points);
    EXPECT_EQ(text("Button_Receive_Lunch/Get_Label"), "已领取");
    EXPECT_FALSE(hasRedDot(0));
    EXPECT_FALSE(widget("Button_Receive_Supper").touchable()) << "not yet";
    EXPECT_FALSE(cUserData::user().task_flag);
}

// The server gives out the lowest, whichever the user taps.
TEST_F(ActivityTest, GiftsForLevelsComeInTheirOrder)
{
    server.user("1")->info().set("create_time", double(server.world()->clock.now()));
    server.user("1")->info().set("level", 12);
    (*server.user("1"))["activity"].set("cur_level_award", 0);
    Actions::UserInfoReq();
    openWindow({10010});
    look("activity-levels");
    // The second row is tapped, but the first becomes claimed and the second stays open. The third
    // needs a higher level than 12.
    claim("ScrollView_Level_Up", 1);
    EXPECT_EQ(captionIn("ScrollView_Level_Up", 0), "已领取");
    EXPECT_EQ(captionIn("ScrollView_Level_Up", 1), "领取");
    EXPECT_EQ(captionIn("ScrollView_Level_Up", 2), "待领取");

    // The user was created at the start of the test, so 31 days put him past his first month.
    // 10009 stays on to give the window another page.
    server.world()->clock.advance(31 * 86400);
    openWindow({10009, 10010});
    EXPECT_FALSE(stage::runningScene()->findNode("ScrollView_Level_Up")) << "his first month is over";
}

TEST_F(ActivityTest, PaymentsAreRewarded)
{
    (*server.user("1"))["activity"].set("paid_yuan", 300);
    (*server.user("1"))["activity"].set("paid_diamonds", 100);
    openWindow({10004, 50000, 10011, 10014}, 10004);
    look("activity-rebate");
    claim("ScrollView_Level_Up", 0);
    EXPECT_EQ(captionIn("ScrollView_Level_Up", 0), "已领取");
    // One reward was claimed and a further one is open, so the dot stays; the third row below
    // isn't reached by what he has paid.
    EXPECT_TRUE(hasRedDot(0));
    EXPECT_FALSE(widget("Activitie_Putaway/ScrollView_Level_Up")
                     .children()
                     .at(2)
                     ->get<Widget>("Button_Receive")
                     .touchable());

    openWindow({50000, 10011}, 50000);
    look("activity-present");
    // More than one page has a list called ScrollView_Level_Up, so the page's name goes in front
    // to pick the right one.
    claim("Activitie_Brisco/ScrollView_Level_Up", 0);
    EXPECT_EQ(captionIn("Activitie_Brisco/ScrollView_Level_Up", 0), "已领取");

    // The payment is set on the server, so the client has to ask for the user again before the
    // window is opened.
    server.user("1")->info().set("pay_info", 6);
    Actions::UserInfoReq();
    openWindow({10011});
    look("activity-first-payment");
    tapOn("Activitie_First_Recharge/Button_Receive");
    pass(0.1);
    EXPECT_EQ(text("Activitie_First_Recharge/Get_Label"), "领取完毕");
}

TEST_F(ActivityTest, TheFundPaysBackWhatWasPaid)
{
    server.user("1")->give(server::id::diamonds, 5000);
    Actions::currencyReq(Value::list());
    openWindow({10016});
    look("activity-fund");
    // Before the fund is bought there is nothing to claim, so no dot may show.
    EXPECT_FALSE(hasRedDot(0));
    tapOn("Panel_Buy/Button_Receive");
    pass(0.1);
    EXPECT_EQ(text("Panel_Buy/Get_Label"), "已购买");
    // Counted after the purchase, so that the price doesn't enter the difference and the 500 are
    // the first repayment alone.
    const int diamonds = server.user("1")->count(server::id::diamonds);
    claim("ScrollView_Level_Up", 0);
    EXPECT_EQ(server.user("1")->count(server::id::diamonds), diamonds + 500);
    look("activity-fund-bought");
}

TEST_F(ActivityTest, OwnersOfCertainPlayersAreRewarded)
{
    // The player is taken from the server's table, so the test goes on working when the table
    // names another one.
    const Value row = server::table("collect_player")[1];
    server.user("1")->sign(row["player_id"].integer());
    openWindow({20012, 10012, 10013});
    look("activity-players");
    EXPECT_EQ(captionIn("ScrollView_Level_Up", 0), "领取");
    claim("ScrollView_Level_Up", 0);
    EXPECT_EQ(captionIn("ScrollView_Level_Up", 0), "已领取");
    // The same events are opened again at the second of them, to show a page that isn't the first.
    openWindow({20012, 10012, 10013}, 10012);
    look("activity-draws");
}

// --- the lotto

TEST_F(ActivityTest, LottoCardsAreShuffledAndTurned)
{
    // The price of a turn depends on the VIP level; with 0 the column flop_cost_v0 applies, which
    // is read at the end.
    server.user("1")->info().set("vip_level", 0);
    Actions::UserInfoReq();
    openWindow({20019});
    look("activity-lotto");
    EXPECT_TRUE(isShown("Card_03/Card"));
    EXPECT_EQ(text("Panel_Label/Label_08"), "0") << "the first one is free";
    tapOn("Button_03");
    // After 1.5 seconds the shuffling is still under way and the card can't be seen. Two seconds
    // later the cards lie face down and the button that started it is gone.
    pass(1.5);
    look("activity-lotto-shuffled");
    EXPECT_FALSE(isShown("Card_03"));
    pass(2);
    EXPECT_FALSE(isShown("Button_03"));
    EXPECT_FALSE(isShown("Card_03/Card"));

    tapOn("Card_03");
    // Button_01 declines, so the card must stay face down. The same card is then tapped again and
    // accepted with Button_02.
    tapOn("Activitie_LeTou_Card_Tips_02/Button_01");
    EXPECT_FALSE(isShown("Card_03/Card"));
    tapOn("Card_03");
    look("activity-lotto-price");
    tapOn("Activitie_LeTou_Card_Tips_02/Button_02");
    pass(0.6);
    look("activity-lotto-turning");
    pass(1);
    look("activity-lotto-won");
    EXPECT_TRUE(isShown("Card_03/Card"));
    EXPECT_FALSE(isShown("Card_02/Card"));
    // One card has been turned, so the price shown is now that of the second turn, row 2 of the
    // table.
    EXPECT_EQ(text("Panel_Label/Label_08"), server::table("lotto_flop")[2]["flop_cost_v0"].text());
}

TEST_F(ActivityTest, NewLottoCardsCostDiamondsAndAreLimited)
{
    const int allowed = server::table("lotto_vip_limit")[2]["refresh_limit"].integer();
    server.user("1")->info().set("vip_level", 2);
    // One less than the limit leaves a single new deal: the first tap uses it up and the second
    // meets the refusal.
    server.user("1")->today().set("lotto", {{"redeals", allowed - 1}});
    server.user("1")->give(server::id::diamonds, 500);
    Actions::UserInfoReq();
    openWindow({20019});
    const int before = server.user("1")->count(server::id::diamonds);
    // The price is read from the page before the deal, so what is taken from the server's count is
    // held against what the user was told.
    const int price = Value(text("Panel_Label/Label_02")).integer();
    tapOn("Button_01");
    tapOn("Activitie_LeTou_Card_Tips/Button_02");
    EXPECT_EQ(server.user("1")->count(server::id::diamonds), before - price);
    EXPECT_EQ(text("Panel_Label/Label_04"), "0");
    tapOn("Button_01");
    EXPECT_EQ(alert(), "刷新次数不足，可尝试提升VIP等级");
}

TEST_F(ActivityTest, LottoSlipsAreExchanged)
{
    (*server.user("1"))["user"].set("lotto_slips", 70);
    (*server.world())["activity"]["lotto"].set("offers",
        Value::list({{{"id", 1}, {"item_id", 406014}, {"num", 10}, {"total_price", 50}, {"times", 1}},
            {{"id", 2}, {"item_id", 1}, {"num", 20000}, {"total_price", 30}, {"times", 50}}}));
    openWindow({20019});
    tapOn("Button_01_0");
    look("activity-lotto-shop");
    // The cell is looked up on each call, so it is the current one even if a purchase has rebuilt
    // the list.
    const auto cell = [](std::size_t n) { return widget("Activitie_LeTou/ScrollView").children().at(n); };
    const int tickets = server.user("1")->count(406014);
    tapOn(cell(0)->get<Widget>("Button_01"));
    EXPECT_EQ(server.user("1")->count(406014), tickets + 10);
    // From 70 slips the first offer takes 50. The remaining 20 must show in the shop and also on
    // the page beneath it.
    EXPECT_EQ(text("Activitie_LeTou/Label_02"), "20");
    EXPECT_EQ(text("Panel_Label/Label_06"), "20");
    // This offer could be had once, so none is left and its button is dead.
    EXPECT_EQ(cell(0)->get<Widget>("Label_02_2").text(), "0");
    EXPECT_FALSE(cell(0)->get<Widget>("Button_01").touchable());
    // The second offer may still be taken 50 times, but it costs 30 slips and he has 20, so it is
    // the slips that are missing.
    cell(1)->get<Widget>("Button_01").tap();
    EXPECT_EQ(alert(), "乐透签不足");
}

// --- championship rings

TEST_F(ActivityTest, OneRingIsForgedEachTime)
{
    // The copy refers to the same user on the server: the list read through it after the forging
    // has the new ring in it.
    const server::User user = *server.user("1");
    openWindow({21001});
    look("activity-ring");
    const auto cell = [](std::size_t n) { return widget("Activitie_Ring/ScrollView").children().at(n); };
    // A cell shows Button_01 while its ring can be forged and Button_02 when it can't, either for
    // lack of material or, as at the end, because a ring was already taken.
    EXPECT_TRUE(cell(0)->get<Widget>("Button_01").visible());
    EXPECT_TRUE(cell(3)->get<Widget>("Button_02").visible()) << "needs more than he has";
    const std::size_t pieces = user.list("equip", "equip_info_vec").size();
    tapOn(cell(0)->get<Widget>("Button_01"));
    pass(0.5);
    EXPECT_EQ(text("Mention_Text"), "每期活动只能兑换1枚总冠军戒指，是否确认兑换青铜冠军戒指");
    confirm();
    pass(2); // it is revealed
    look("activity-ring-forged");
    // The reveal lies over the page and has to be tapped away before anything beneath can be used.
    tapOn("Loot_Gift/Button");
    EXPECT_EQ(user.list("equip", "equip_info_vec").size(), pieces + 1);
    EXPECT_EQ(text("Ring_Kings_Reached_Background/Label_04_01"), "1");
    EXPECT_TRUE(cell(0)->get<Widget>("Button_02").visible());

    // With 20 more stones material can't be the reason, so the refusal has to come from the limit
    // of one ring for each event.
    user.give(406026, 20);
    openWindow({21001});
    cell(0)->get<Widget>("Button_01").tap();
    EXPECT_EQ(alert(), "本次活动您已经兑换过了，请下期再来");
}

// Whatever comes meanwhile, as at midnight: its buttons call the page.
TEST_F(ActivityTest, AWindowStaysAsLongAsAPagesPopupIsOpen)
{
    (*server.user("1"))["user"].set("lotto_slips", 700);
    (*server.user("1"))["activity"].set("paid_diamonds", 400);
    server.user("1")->today().set("deeds", {{"23", 5}, {"31", 1}, {"32", 2}}); // enough for a box
    Actions::UserInfoReq();
    // opener is on the page and brings up a popup; button is inside that popup, and request is
    // what tapping it must still send after news has arrived.
    struct Case {
        int event;
        std::string_view opener, button, request;
    };
    for (const auto& [event, opener, button, request] :
        {Case{event_ids::lotto, "Activitie_LeTou_Card/Button_01_0", "Activitie_LeTou/ScrollView/Button_01",
             "activity.LotteryExchangeReq"},
            Case{event_ids::lotto, "Activitie_LeTou_Card/Button_01", "Activitie_LeTou_Card_Tips/Button_02",
                "activity.LotteryRefreshReq"},
            Case{event_ids::ring, "Activitie_Ring/Button_01", "Activitie_Ring_Explain/Button_0",
                "activity.GetTotalPayRewardReq"},
            Case{event_ids::activeness, "Activitie_Active/Box_30", "Button_Receive_Lunch",
                "activity.TakeOptActivityRewardReq"}}) {
        SCOPED_TRACE(button);
        // Another event stands in front, so the page under test isn't the first one. A window that
        // is opened anew has to find its way back to it.
        openWindow({event_ids::loginDays, event}, event);
        // Kept only to compare addresses, which tells whether the window is still the same; it
        // isn't used once the window may have gone.
        const Node* const window = widget("Activitie_Frame").parent();
        tapOn(opener);
        // The new diamonds are news that the window would be rebuilt for. With the popup open it
        // has to stay, since the popup's button calls into the page.
        server.user("1")->give(server::id::diamonds, 100);
        tellAnew([] { Actions::currencyReq(Value::list()); });
        EXPECT_EQ(widget("Activitie_Frame").parent(), window);
        // Requests made so far are dropped, so what is found after the tap was sent by the button.
        server.requests();
        tapOn(button);
        EXPECT_THAT(asked(), testing::Contains(request));

        // This is a copy, because removeSelf() changes the scene's own list during the walk. It
        // goes from the topmost child downwards and stops at the one that holds the window, which
        // must therefore be in the scene.
        const auto popups = stage::runningScene()->children();
        for (auto popup = popups.rbegin(); !(*popup)->findNode("Activitie_Frame"); ++popup)
            (*popup)->removeSelf();
        pass(0.3);
        // With the popups gone the delayed change is made up for: another window stands there now.
        EXPECT_NE(widget("Activitie_Frame").parent(), window);
        // The part of opener before the slash names the page, as Activitie_LeTou_Card in
        // Activitie_LeTou_Card/Button_01_0.
        EXPECT_TRUE(widget(opener.substr(0, opener.find('/'))).parent()->visible()) << "with the same page";
    }
}

TEST_F(ActivityTest, TheWindowStaysUntilItsQuestionIsAnswered)
{
    const server::User user = *server.user("1");
    openWindow({21001});
    const std::size_t pieces = user.list("equip", "equip_info_vec").size();
    tapOn(widget("Activitie_Ring/ScrollView").children().at(0)->get<Widget>("Button_01"));
    pass(0.5);
    user.give(server::id::diamonds, 1);
    // The news comes between the question and its answer. If the window were replaced now, the
    // answer would find no page to forge with, and the number of pieces would stay the same.
    tellAnew([] { Actions::currencyReq(Value::list()); });
    pass(0.5);
    confirm();
    EXPECT_EQ(user.list("equip", "equip_info_vec").size(), pieces + 1);
}

TEST_F(ActivityTest, MaterialsFromAnotherPageReachTheRings)
{
    openWindow({event_ids::levelGifts, event_ids::ring}, event_ids::ring);
    const std::string before = text("Ring_Kings_Reached_Background/Label_04_01");
    // The stones come from an achievement while the page of the rings is open, so its number has
    // to rise by 3 without the window being opened again.
    server.setReply("task.GetAchievementRewardRes",
        {{"items", Value::list({{{"res_id", thing_ids::luckStone}, {"res_val", 3}}})}});
    Actions::GetAchievementRewardReq(1);
    EXPECT_EQ(text("Ring_Kings_Reached_Background/Label_04_01"), std::to_string(std::stoi(before) + 3));
}

TEST_F(ActivityTest, RuneStonesAreGivenForPayments)
{
    (*server.user("1"))["activity"].set("paid_diamonds", 400);
    openWindow({21001, 50000}, 21001);
    const int stones = server.user("1")->count(406026);
    tapOn("Activitie_Ring/Button_01");
    look("activity-ring-stones");
    EXPECT_EQ(text("Label_08"), "2");
    EXPECT_EQ(text("Label_05"), "58") << "yuan are missing for the third";
    tapOn("Button_0");
    tapOn("Button_0");
    EXPECT_EQ(text("Label_08"), "0");
    // Both stones that his payments allow are taken, so a third tap gives nothing and only brings
    // the alert.
    tapOn("Button_0");
    EXPECT_EQ(alert(), "没达到领取条件");
    tapOn("Activitie_Ring_Explain/Button_close");
    EXPECT_EQ(text("Ring_Kings_Reached_Background/Label_04_01"), std::to_string(stones + 2));

    (*server.user("1"))["activity"].set("paid_diamonds", 9999);
    tapOn("Activitie_Ring/Button_01");
    // Two stones were taken above and four more follow, which makes the 6 in the text. After that
    // there is no next stone, so the line about missing yuan is gone.
    for (int n = 0; n < 4; ++n)
        tapOn("Button_0");
    look("activity-ring-stones-all");
    EXPECT_EQ(text("Label_04"), "您已经通过累充获得了6个幸运符石");
    EXPECT_FALSE(isShown("Label_05"));
}

// --- activeness and the sponsor

TEST_F(ActivityTest, ActiveUsersOpenBoxes)
{
    server.user("1")->today().set("deeds", {{"23", 5}, {"31", 1}, {"32", 2}});
    Actions::UserInfoReq();
    openWindow({20011});
    look("activity-active");
    EXPECT_EQ(text("Activitie_Active/Label_5"), "30/120");
    EXPECT_TRUE(hasRedDot(0));
    // Finished tasks go to the end of the list, so the last row is done and the first still offers
    // to lead him to its task.
    const auto rows = widget("Activitie_Active/ScrollView_Level_Up").children();
    EXPECT_EQ(rows.back()->get<Widget>("Get_Label").text(), "已完成");
    EXPECT_EQ(rows.front()->get<Widget>("Get_Label").text(), "前往");

    // His deeds make 30 points, so the box for 60 opens its window but can't be claimed, while the
    // one for 30 can.
    tapOn("Box_60");
    EXPECT_FALSE(widget("Button_Receive_Lunch").touchable());
    tapOn("Image_Background/Button_close");
    tapOn("Box_30");
    look("activity-active-box");
    const int gold = server.user("1")->count(server::id::gold);
    tapOn("Button_Receive_Lunch");
    EXPECT_GT(server.user("1")->count(server::id::gold), gold);
    EXPECT_FALSE(widget("Box_30").touchable());
    // The only box within reach has been emptied, so the dot goes out although others remain
    // closed.
    EXPECT_FALSE(hasRedDot(0));
}

TEST_F(ActivityTest, TheSponsorPaysOnTheSecondDay)
{
    server.world()->clock.hold({2015, 6, 10, 23});
    openWindow({20014, 20020});
    look("activity-sponsor");
    EXPECT_TRUE(hasRedDot(0));
    tapOn("Activitie_Zanzhu/Button");
    // The first call is made once: the button goes dead and the dot with it until the next day.
    EXPECT_FALSE(widget("Activitie_Zanzhu/Button").touchable());
    EXPECT_FALSE(hasRedDot(0));

    // From 23 o'clock two hours lead to one in the morning, which tells a change of date from a
    // full day gone by.
    server.world()->clock.advance(7200); // another day, though not 24 hours later
    openWindow({20014, 20020});
    alert(); // the carnival, too, has ended at midnight
    EXPECT_EQ(text("Activitie_Zanzhu/Text"), "已经为你的球队准备了100000金币，今天记得联络我");
    const int gold = server.user("1")->count(server::id::gold);
    tapOn("Activitie_Zanzhu/Button");
    look("activity-sponsor-paid");
    // The text names 100000 before the tap, but the tap brings 200000, the sum that the text names
    // afterwards.
    EXPECT_EQ(server.user("1")->count(server::id::gold), gold + 200'000);
    EXPECT_EQ(text("Activitie_Zanzhu/Text"), "恭喜获得200000金币，想要金币，记得多联络我哦");
    openWindow({20014, 20020}, 20020);
    look("activity-trials");
}

TEST_F(ActivityTest, TheMockUpMovesItsTabs)
{
    SceneManager::openLayer("activitie_public_layer", {}, {}, 999);
    look("activity-mock-up");
    auto& tabs = stage::runningScene()->get<ScrollView>("ScrollView_Menu");
    tapOn("Activitie_Public_BG/Button_Right");
    pass(0.5);
    // 100 is the far right end of the row and 0 the left, so each arrow moves the tabs all the
    // way.
    EXPECT_EQ(tabs.percentX(), 100);
    tapOn("Activitie_Public_BG/Button_Left");
    pass(0.5);
    EXPECT_EQ(tabs.percentX(), 0);
    tapOn("Activitie_Public_BG/Button_close");
    EXPECT_FALSE(stage::runningScene()->findNode("Activitie_Public_BG"));
}
