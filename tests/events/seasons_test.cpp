// The events of Christmas and the New Year, each in its own edition of the game.
#include "core/json.h"
#include "engine/widgets/scroll_view.h"
#include "foundation/device/game_config.h"
#include "hub/town/event_windows.h"
#include "hub/town/support.h"
#include "protocol/actions/events.h"
#include "protocol/actions/user.h"
#include "startup/services.h"

using testing::HasSubstr;
using testing::StartsWith;

namespace {

// Edition stands first among the bases, so the season is chosen before the town is built.
class SeasonTest : Edition, public InTownTest {
protected:
    explicit SeasonTest(std::string_view season)
        : Edition(season)
    {
    }

    // Only these are on.
    void setEvents(const Value& events) { (*server.world())["activity"].set("activity_list", events); }

    // Tabs are found by their place, so a test must know which events are on: with fewer of them
    // the places change.
    static void showTab(std::size_t place) // counted from 1
    {
        const auto& row = widget("ScrollView_Menu");
        tapOn(*row.child(int(place)));
        pass(0.1);
    }
    // Children without a positive tag are no tabs and aren't counted.
    static std::size_t tabs()
    {
        std::size_t count = 0;
        for (const auto& child : widget("ScrollView_Menu").children())
            count += child->tag() > 0;
        return count;
    }
    // The point is child 10 of the tab's button.
    static bool hasRedDot(int tab) // counted from 1
    {
        return widget("ScrollView_Menu").child(tab)->child(10)->visible();
    }
    static Widget& part(std::string_view list, std::size_t row, std::string_view name) // rows from 0
    {
        return widget(list).children().at(row)->get<Widget>(name);
    }
    // The words on the button tell the state of a reward: to be taken, taken, not yet due or sold
    // out.
    static std::string caption(std::string_view list, std::size_t row)
    {
        return part(list, row, "Button_Receive/Get_Label").text();
    }
    // The pause lets the answer arrive, so that counts and captions can be checked right after it.
    static void claim(std::string_view list, std::size_t row)
    {
        tapOn(part(list, row, "Button_Receive"));
        pass(0.2);
    }
};

class ChristmasTest : public SeasonTest {
protected:
    ChristmasTest()
        : SeasonTest(game_config::christmas)
    {
    }

    // Closes the frame from an earlier call, so that the pages are built anew from what the server
    // says now.
    void open()
    {
        if (stage::runningScene()->findNode("chr_Activitie_Frame"))
            tapOn("chr_Activitie_Frame/Button_close");
        eventWindows::openChristmas();
        pass(0.2);
        server.requests();
    }

    // The button has no name of its own to look for, so it is found by its caption among the
    // neighbours of Button_Activity.
    static void tapOnItsButton()
    {
        for (const auto& each : widget("Button_Activity").parent()->children())
            if (const auto* const name = each->find<Widget>("Text_Name"); name && name->text() == "圣诞")
                tapOn(*each);
    }

    // Expects that goods were tapped just before. The first pause lets the confirmation open, the
    // last one lets the purchase be answered.
    static void buy()
    {
        pass(0.3);
        tapOn("chr_Confirm_Buy/Button_upgrade");
        pass(0.2);
    }
};

class NewYearTest : public SeasonTest {
protected:
    NewYearTest()
        : SeasonTest(game_config::newYear)
    {
        // Two days are past, the third is today's and the fourth is tomorrow's; the tests on daily
        // rewards count on it.
        server.world()->clock.advance(2 * 86'400); // to the third day
    }

    // Without an argument the first page is shown; the id of an activity opens the page that
    // belongs to it.
    void open(const Value& activity = {})
    {
        if (stage::runningScene()->findNode("NY_Activitie_Frame"))
            tapOn("NY_Activitie_Frame/Button_close");
        eventWindows::openNewYear(activity);
        pass(0.2);
    }
};

}

TEST_F(ChristmasTest, TheServersSettingsSayWhichEditionItIs)
{
    // The settings go through a real file, as JSON, and are read back by the loader.
    const std::string file = folder + "/settings.json";
    files::writeExact(file, json::write(server.web().clientSettings()));
    // The fixture has chosen Christmas already. Clearing it leaves the loader alone to bring it
    // back.
    game_config::setSeason("");
    services::load(file);
    EXPECT_TRUE(game_config::IS_XMAS_VERSION);
    EXPECT_FALSE(game_config::IS_NEWYEAR_VERSION);
    // Settings are global and must not reach the next test.
    services::settings() = {};
}

TEST_F(ChristmasTest, TheTownLeadsToEachOfItsPages)
{
    enter();
    look("christmas-town");
    tapOnItsButton();
    pass(0.3);
    ASSERT_EQ(tabs(), 5u);
    for (std::size_t tab = 1; tab <= 5; ++tab) {
        showTab(tab);
        look("christmas-" + std::to_string(tab));
    }
    // The loop has left the fifth tab open; its button leads over to the quiz.
    EXPECT_TRUE(isShown("Activitie_Recharge_Cumulation"));
    tapOn("Button_Examine");
    EXPECT_TRUE(widget("chr_Activitie_Quizzes").parent()->visible());
}

TEST_F(ChristmasTest, TheQuizIsThereWithoutTheOtherEvents)
{
    // The quiz has an id of its own among the events, so it can be on while the rest of Christmas
    // is not. It then has the single tab.
    setEvents(Value::list({10003}));
    open();
    EXPECT_EQ(tabs(), 1u);
    EXPECT_FALSE(widget("Button_Blue_Normal_Gain").touchable());
    look("christmas-quiz-alone");
}

TEST_F(ChristmasTest, WhoBacksTheWinnersIsRewarded)
{
    open();
    showTab(2);
    // Counted on the server, so that comparing it with the label shows whether the client keeps
    // up.
    const auto left = [this] { return server.user("1")->count(406016); };
    EXPECT_EQ(text("num"), "剩余竞猜券：" + std::to_string(left()));
    // The free ticket can be had once: the label follows the server's count and the button goes
    // dead.
    tapOn("Button_Blue_Normal_Free");
    EXPECT_EQ(text("num"), "剩余竞猜券：" + std::to_string(left()));
    EXPECT_FALSE(widget("Button_Blue_Normal_Free").touchable());

    tapOn("Button_Blue_Normal_Rules");
    pass(0.3);
    look("christmas-quiz-rules");
    tapOn("Guess_Reward");
    tapOn("Button_Blue_Normal_Awards");
    pass(0.3);
    EXPECT_EQ(text("get_Button/Label_3"), "等待结果");
    look("christmas-quiz-rewards");
    tapOn("Activitie_Quizzes_Reward/Button_close");

    // Both teams of the first match, so that one of them is right.
    const int before = left();
    // Exactly one of the two bets can win, whoever plays better, so the reward below doesn't
    // depend on the result.
    for (const std::string_view team : {"Button_Stage_Normal_01", "Button_Stage_Normal_02"}) {
        tapOn(part("ScrollView_Quizzes", 0, team));
        pass(0.3);
        look("christmas-quiz-bet");
        EXPECT_THAT(text("Label_Text"), StartsWith("您正在押注【"));
        // The first attempt fails and leaves the window open, so the same button can be tapped
        // again; the second one goes through.
        server.next({.fail = 1});
        tapOn("Confirm_Bet/Button_OK");
        EXPECT_FALSE(alert().empty());
        tapOn("Confirm_Bet/Button_OK"); // it has stayed
        EXPECT_EQ(part("ScrollView_Quizzes", 0, std::string(team) + "/Bet_Text").text(), "已下注");
    }
    // Two bets cost two tickets; the refused attempts have cost nothing.
    EXPECT_EQ(left(), before - 2);
    EXPECT_EQ(text("num"), "剩余竞猜券：" + std::to_string(before - 2));

    // Late on the same evening the matches are decided. The page is opened again to fetch the
    // results.
    server.world()->clock.hold({2015, 6, 10, 23, 30});
    open();
    showTab(2);
    look("christmas-quiz-decided");
    // The second match, not backed so far, is over as well: the bet is refused and the window has
    // to be closed by hand.
    tapOn(part("ScrollView_Quizzes", 1, "Button_Stage_Normal_01"));
    pass(0.3);
    tapOn("Confirm_Bet/Button_OK");
    EXPECT_FALSE(alert().empty()) << "it is over";
    tapOn("Confirm_Bet/Button_Cancel");
    tapOn("Button_Blue_Normal_Awards");
    pass(0.3);
    // Two bets were made, but one match is rewarded, with the 5 prizes counted below.
    EXPECT_EQ(text("get_Button/Label_3"), "1场奖励");
    const int prizes = server.user("1")->count(406014);
    tapOn("get_Button");
    pass(0.2);
    EXPECT_EQ(server.user("1")->count(406014), prizes + 5);
    EXPECT_THAT(toast(), HasSubstr("获得"));
    EXPECT_TRUE(part("ScrollView_Quizzes", 0, "Button_Stage_Normal_01").touchable()) << "the next day's";
}

TEST_F(ChristmasTest, ABetWhoseAnswerWasLostIsNotOfferedAgain)
{
    open();
    showTab(2);
    const int tickets = server.user("1")->count(406016);
    tapOn(part("ScrollView_Quizzes", 0, "Button_Stage_Normal_01"));
    pass(0.3);
    // The server takes the bet and the ticket, but the client doesn't hear of it. It has to find
    // out by itself, close the window and show the team as backed.
    server.next({.cut = true});
    tapOn("Confirm_Bet/Button_OK");
    alert();
    pass(1);
    EXPECT_FALSE(stage::runningScene()->findNode("Confirm_Bet"));
    EXPECT_EQ(part("ScrollView_Quizzes", 0, "Button_Stage_Normal_01/Bet_Text").text(), "已下注");
    EXPECT_EQ(server.user("1")->count(406016), tickets - 1);
}

TEST_F(ChristmasTest, WithoutTicketsNobodyBets)
{
    // Pays away whatever he has, so the test doesn't depend on the number he begins with.
    server.user("1")->pay(406016, server.user("1")->count(406016));
    open();
    showTab(2);
    tapOn(part("ScrollView_Quizzes", 0, "Button_Stage_Normal_01"));
    EXPECT_EQ(toast(), "竞猜券不足");
    EXPECT_FALSE(stage::runningScene()->findNode("Confirm_Bet"));
}

TEST_F(ChristmasTest, BallsBuyGoodsAsLongAsTheyLast)
{
    open();
    showTab(3);
    const auto balls = [this] { return server.user("1")->count(406015); };
    const int before = balls();
    // Bought twice, to see that goods can be had more than once; each piece costs 15 balls, 30
    // together.
    for (int n = 0; n < 2; ++n) {
        tapOn("chr_Activitie_Ball_Shop/Item_Background_2/Icon_Background");
        look("christmas-buy");
        buy();
    }
    EXPECT_EQ(balls(), before - 30);
    EXPECT_EQ(text("Text_Ball"), std::to_string(before - 30));
    tapOn("chr_Activitie_Ball_Shop/Item_Background_6/Icon_Background");
    // The price is beyond what is left: nothing is paid, and the confirmation stays until it is
    // closed below.
    buy();
    EXPECT_EQ(balls(), before - 30) << "too dear";
    tapOn("chr_Confirm_Buy/Button_back");

    tapOn("Button_Check_Reward");
    pass(0.3);
    look("christmas-chapters");
    EXPECT_EQ(text("Pass_Level_10/Label_num"), "x100");
    tapOn("Check_Reward");
    EXPECT_FALSE(stage::runningScene()->findNode("Check_Reward"));
}

TEST_F(ChristmasTest, EquipmentSellsOut)
{
    // The diamonds are given behind the client's back, so it has to ask for its currencies before
    // it can spend them.
    server.user("1")->give(server::id::diamonds, 1000);
    Actions::currencyReq();
    // Pieces of equipment are entries of a list, not a count, so its length shows the purchase.
    const std::size_t pieces = server.user("1")->list("equip", "equip_info_vec").size();
    open();
    showTab(4);
    const std::string first = "chr_Activitie_Equipment/Item_Background_1/";
    tapOn(first + "Icon_Background");
    buy();
    EXPECT_EQ(server.user("1")->list("equip", "equip_info_vec").size(), pieces + 1);
    EXPECT_EQ(text(first + "Text_Price"), "售空");
    // The first check saw what the window changed by itself; this one sees what the server tells
    // on a new visit.
    open();
    showTab(4);
    look("christmas-sold-out");
    EXPECT_EQ(text(first + "Text_Price"), "售空");
    tapOn(first + "Icon_Background");
    pass(0.3);
    // Goods that are sold out can still be looked at, but not bought.
    EXPECT_FALSE(widget("chr_Confirm_Buy/Button_upgrade").touchable());
}

TEST_F(ChristmasTest, PaidDiamondsBringTickets)
{
    (*server.user("1"))["activity"].set("paid_diamonds", 1500);
    open();
    // Counted after opening and before the claim, as the reward is paid in these tickets.
    const int tickets = server.user("1")->count(406016);
    showTab(5);
    look("christmas-recharge");
    EXPECT_EQ(part("ScrollView_Reward", 4, "Icon_Background_1/Label").text(), "x100万");
    EXPECT_FALSE(part("ScrollView_Reward", 2, "Button_Receive").touchable());
    // With 1500 paid, the second step has been reached and the third has not.
    claim("ScrollView_Reward", 1);
    EXPECT_EQ(caption("ScrollView_Reward", 1), "已领取");
    EXPECT_GT(server.user("1")->count(406016), tickets);
    // This label belongs to the quiz, another tab, and must follow although the reward was claimed
    // here.
    EXPECT_EQ(text("num"), "剩余竞猜券：" + std::to_string(server.user("1")->count(406016)));
}

TEST_F(NewYearTest, MissedDaysCanStillBeTaken)
{
    (*server.user("1"))["activity"].set("spring_award_status", 0b101);
    enter();
    look("new-year-town");
    open();
    look("new-year-days");
    // 0b101 marks days 1 and 3 as taken. Row 0 is therefore done, row 1 is the missed second day,
    // and row 3 is tomorrow's.
    constexpr std::string_view list = "ScrollView_Check_In";
    EXPECT_EQ(text("Label_3"), "活动截止时间:6月24日 23:59 分");
    EXPECT_EQ(caption(list, 0), "已领取");
    EXPECT_EQ(caption(list, 1), "领取");
    EXPECT_EQ(caption(list, 3), "待领取");
    EXPECT_TRUE(hasRedDot(1));
    const int redBags = server.user("1")->count(406017);
    claim(list, 1);
    EXPECT_EQ(server.user("1")->count(406017), redBags + 5);
    EXPECT_EQ(text("Label_Red_Bag_Number"), std::to_string(redBags + 5));
    EXPECT_EQ(text("Label_Red_Boom_Number"), std::to_string(server.user("1")->count(406018)));
    // The missed day was the last thing to take, so the dot goes with it.
    EXPECT_FALSE(hasRedDot(1));
}

TEST_F(NewYearTest, GoodsCostRedBagsAndFirecrackers)
{
    open(10006);
    look("new-year-shop");
    constexpr std::string_view list = "ScrollView_Level_Up";
    const int redBags = server.user("1")->count(406017), crackers = server.user("1")->count(406018);
    // More than he owns, so the tap brings a hint and no purchase.
    claim(list, 0); // 60 red envelopes
    EXPECT_EQ(toast(), "新年红包不足，赶紧去收集吧。");
    claim(list, 1);
    // The second goods cost 8 red envelopes and 2 firecrackers; the refused purchase before must
    // not show in the counts.
    EXPECT_EQ(server.user("1")->count(406017), redBags - 8);
    EXPECT_EQ(text("Label_Red_Boom_Number"), std::to_string(crackers - 2));

    // Takes the firecrackers left after that purchase, so that he has none for the last goods. The
    // second goods are then written down as bought five times, which sells them out.
    server.user("1")->pay(406018, crackers - 2);
    (*server.user("1"))["activity"]["shop"].set("2", 5);
    open(10006);
    EXPECT_EQ(caption(list, 1), "售空");
    const int tickets = server.user("1")->count(406014);
    tapOn("Button_Red_Boom_Receive_0");
    pass(0.3);
    look("new-year-firecrackers");
    EXPECT_THAT(text("NY_Reward/Label_2"), StartsWith("鞭炮获取方式"));
    tapOn("NY_Reward");
    pass(0.1);
    // The tenth row lies outside the visible part, and a tap needs it on the screen.
    dynamic_cast<ScrollView&>(widget(list)).jumpTo({.y = 100});
    pass(0.1);
    claim(list, 9); // takes no firecrackers
    EXPECT_EQ(server.user("1")->count(406014), tickets + 10);
}

TEST_F(NewYearTest, EachDayOfPaymentsHasItsReward)
{
    (*server.user("1"))["activity"].set("paid_days", {{"1", 60}, {"3", 60}});
    // Opens the ranking straight away; the payments are reached from there by their tab.
    open(20005);
    look("new-year-ranking");
    tapOn("NY_Activitie_Game/Button_Receive");
    pass(0.3);
    look("new-year-ranking-rewards");
    tapOn("NY_Reward");
    pass(0.1);
    showTab(4);
    look("new-year-payments");
    constexpr std::string_view list = "ScrollView_Recharge";
    EXPECT_EQ(text("NY_Activitie_Recharge/Label"), "活动时间:6月10日 0:0 - 6月17日 0:0（7天）");
    // Payments are noted for days 1 and 3, which are rows 0 and 2. Today is the third day, so row
    // 3 is still to come.
    EXPECT_FALSE(part(list, 3, "Button_Receive").touchable()) << "that is tomorrow's";
    EXPECT_FALSE(part(list, 1, "Button_Receive").touchable()) << "he hasn't paid on that day";
    for (const std::size_t day : {0u, 2u})
        claim(list, day);
    EXPECT_EQ(caption(list, 2), "已领取");
    // Both rewards are in, and the label on the other page shows the server's count.
    EXPECT_EQ(text("Label_Red_Bag_Number"), std::to_string(server.user("1")->count(406017)));
}

TEST_F(NewYearTest, WhenTheEventsHaveEndedTheTownSaysSo)
{
    enter();
    // Looked up anew each time, since the button is expected to vanish; null then says that it is
    // gone.
    const auto button = [] {
        for (const auto& each : widget("Button_Activity").parent()->children())
            if (const auto* const name = each->find<Widget>("Text_Name"); name && name->text() == "春节")
                return dynamic_cast<Widget*>(each.get());
        // The cast gives both returns the same type, without which the lambda's return type could
        // not be deduced.
        return static_cast<Widget*>(nullptr);
    };
    ASSERT_TRUE(button());
    // From the 12th of June to the 2nd of July, beyond the end on the 24th.
    server.world()->clock.advance(20 * 86'400);
    tapOn(*button());
    EXPECT_EQ(alert(), "春节活动已经结束");
    EXPECT_FALSE(button());
}

TEST_F(NewYearTest, AWindowDoesNotOutlastItsEvents)
{
    open();
    server.world()->clock.advance(20 * 86'400);
    // Nobody taps anything here: the news about the activities alone must close the open window
    // and say why.
    tellAnew(Actions::ActivityInfoReq); // as when a day begins
    EXPECT_EQ(alert(), "春节活动已经结束");
    EXPECT_FALSE(stage::runningScene()->findNode("NY_Activitie_Frame"));
}

TEST_F(NewYearTest, TheListOfEventsLeadsThere)
{
    Actions::ActivityInfoReq();
    eventWindows::showActivityList();
    pass(0.5);
    look("new-year-list");
    // The second banner is the one that leads to the red envelopes.
    tapOn(widget("Image_Background/ScrollView").children().at(1)->get<Widget>("Image"));
    pass(0.2);
    EXPECT_TRUE(widget("NY_Activitie_Red_Bag").parent()->visible());
}

TEST_F(NewYearTest, TheListHasEachBannerOnceAndSaysWhenItIsOver)
{
    Actions::ActivityInfoReq();
    eventWindows::showActivityList();
    pass(0.5);
    std::set<std::string> seen;
    for (const auto& row : widget("Image_Background/ScrollView").children()) {
        const std::string banner = row->get<Image>("Image").picture()->name;
        // insert() reports false for a name that is there already, so a banner shown twice fails
        // and is named.
        EXPECT_TRUE(seen.insert(banner).second) << banner;
    }
    // The list stays open while its events end, so its first banner leads nowhere by now and must
    // say so.
    server.world()->clock.advance(20 * 86'400);
    tapOn(widget("Image_Background/ScrollView").children().front()->get<Widget>("Image"));
    EXPECT_EQ(alert(), "春节活动已经结束");
}

TEST_F(ChristmasTest, ItsWindowDoesNotOutlastIt)
{
    open();
    // From the 10th to the 23rd of June, when Christmas is over in this edition.
    server.world()->clock.advance(13 * 86'400);
    tellAnew(Actions::ActivityInfoReq); // as when a day begins
    EXPECT_EQ(alert(), "活动已经结束");
    EXPECT_FALSE(stage::runningScene()->findNode("chr_Activitie_Frame"));
}

TEST_F(ChristmasTest, ItsButtonSaysWhenItIsOver)
{
    enter();
    // No news of the activities reaches the town in between, so it is the tap that has to bring
    // out the end.
    server.world()->clock.advance(13 * 86'400);
    tapOnItsButton();
    EXPECT_EQ(alert(), "活动已经结束");
}
