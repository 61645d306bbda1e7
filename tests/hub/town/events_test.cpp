// The buttons over the town: which events have one, what each opens, and how they give up their places.
#include "core/bridge.h"
#include "foundation/user/user_data.h"
#include "hub/town/support.h"
#include "tutorial/level_up_layer.h"

using testing::ElementsAre;
using testing::ElementsAreArray;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

// Sets what the server says about events, then reads and taps the buttons that the town makes of
// it. The answer set by openEvents() is seen only when the client asks for it, either on enter()
// or when the activities' button is tapped. The column is read from the buttons' real positions,
// so its order and its gaps are tested as the user sees them.
class TownEventsTest : public InTownTest {
protected:
    TownEventsTest()
    {
        for (const std::string_view layer : {"checkin_layer", "activitie_main_layer", "vip_shop",
                 "recharge_layer", "scroll_activitie_main_layer"})
            SceneManager::registerLayer(layer, [layer](const Value& argument, const SceneManager::Answer&) {
                const auto made = std::make_shared<Layer>();
                made->setName(layer);
                // Keeps the argument the window was opened with, so a test can see which event a
                // button passed on.
                made->setTag(argument.integer());
                return made;
            });
    }

    // Replaces the answer for the activities from now on, with further fields taken from the
    // second argument. It tells the town nothing by itself.
    void openEvents(const Value& ids, const Value& more = Value::record())
    {
        const Value reply{{"activity_list", ids}};
        for (const auto& [name, value] : more.fields())
            reply.set(name, value);
        server.setReply("activity.ActivityInfoRes", reply);
    }

    // The captions of the column from the top.
    static std::vector<std::string> column()
    {
        // Sorted by height with the greatest first, which is from the top down. Two buttons at the
        // same height would share one entry, so an overlap shows as a missing caption.
        std::map<double, std::string, std::greater<>> captions;
        for (const auto& button : widget("sign_charge_interface").children())
            captions[button->position().y] = button->get<Widget>("Text_Name").text();
        std::vector<std::string> texts;
        for (const auto& [y, text] : captions)
            texts.push_back(text);
        return texts;
    }

    // True when the buttons of the column follow each other without a gap.
    static bool isClosed()
    {
        const auto& buttons = widget("sign_charge_interface").children();
        const auto [low, high]
            = std::ranges::minmax(buttons, {}, [](const auto& b) { return b->position().y; });
        // Between the lowest and the highest of n buttons there must be n - 1 heights: five
        // buttons 80 high span 320. This takes the height of the first for all and needs at least
        // one button.
        return high->position().y - low->position().y
            == double(buttons.size() - 1) * buttons.front()->size().height;
    }

    // Searches the column only, so an equal caption elsewhere in the town is not hit. It throws
    // when the button is missing; a test that expects it to be gone compares column() instead.
    static Widget& button(std::string_view caption)
    {
        for (const auto& each : widget("sign_charge_interface").children())
            if (each->get<Widget>("Text_Name").text() == caption)
                return dynamic_cast<Widget&>(*each);
        throw std::runtime_error("no button " + std::string(caption));
    }
};

TEST_F(TownEventsTest, EachButtonAsksForWhatItsWindowShows)
{
    openEvents(Value::list({10008, 20008, 20012}), {{"total_pay_list", Value::list({1})}});
    enter();
    look("events");
    struct Case {
        std::string_view caption, window;
        std::vector<std::string> requests;
    };
    for (const auto& [caption, window, requests] : {
             Case{"签到", "checkin_layer",
                 {"sign.SignInfoReq", "server_time.ServerTimeReq", "sign.MoneySignInfoReq"}},
             Case{"活动", "activitie_main_layer",
                 {"activity.ActivityInfoReq", "activity.TotalPayRewardInfoReq", "activity.OptActivityInfoReq",
                     "task.RewardTaskInfoReq"}},
             Case{"充值", "recharge_layer", {"pay.CommodityBuyInfoReq", "server_time.ServerTimeReq"}},
             Case{"商店", "vip_shop", {"vip_shop.VipShopInfoReq", "diamond_shop.DiamondShopInfoReq"}},
             Case{"狂欢", "scroll_activitie_main_layer",
                 {"opt_open_server.OptOpenServerInfoReq", "server_time.ServerTimeReq"}},
         }) {
        SCOPED_TRACE(caption);
        tapOn(button(caption));
        EXPECT_THAT(asked(), ElementsAreArray(requests));
        EXPECT_TRUE(stage::runningScene()->findNode(window));
        // Queued for the second tap. The window is removed before that tap, or the one from the
        // first would still be found and pass for a new one.
        server.next({.fail = 1});
        stage::runningScene()->findNode(window)->removeSelf();
        tapOn(button(caption));
        EXPECT_FALSE(alert().empty());
        // One comparison covers both outcomes: after a refusal the window must be there for the
        // activities and absent for the others.
        EXPECT_EQ(stage::runningScene()->findNode(window) != nullptr, caption == "活动")
            << "the activities go on with what is known";
        server.requests();
    }
}

TEST_F(TownEventsTest, WithoutActivitiesNoneOpens)
{
    // No enter() is needed here, since the tap itself asks for the activities and meets the empty
    // list.
    openEvents(Value::list());
    tapOn(button("活动"));
    EXPECT_EQ(alert(), "暂无开放活动");
    EXPECT_FALSE(stage::runningScene()->findNode("activitie_main_layer"));
}

TEST_F(TownEventsTest, AnEventThatHasEndedGivesUpItsPlace)
{
    openEvents(Value::list({10003, 20008}));
    enter();
    const Value paid{{"pay_money", 30}, {"vip_level", 2}, {"pay_back_diamond", 1500}, {"vip_exp", 300}};
    (*server.user("1"))["pay"].set("pay_back", paid.copy());
    // The running town hears of it by this push, and later visits by the copy in the server's
    // record. The copy keeps the two from sharing one value.
    server.push("pay.PayBackNotify", paid);
    pass(0.2);
    enter();
    look("all-events");
    EXPECT_THAT(column(), ElementsAre("签到", "活动", "充值", "商店", "竞猜", "返利", "狂欢"));

    tapOn(button("竞猜"));
    EXPECT_EQ(stage::runningScene()->findNode("activitie_main_layer")->tag(), 10003);
    stage::runningScene()->findNode("activitie_main_layer")->removeSelf();
    // The button still stands, as the town has not been told. Only the tap finds out that 10003 is
    // missing, and then the button goes and the rest close up.
    openEvents(Value::list({20008}));
    tapOn(button("竞猜"));
    EXPECT_EQ(alert(), "该活动已经结束");
    EXPECT_THAT(column(), ElementsAre("签到", "活动", "充值", "商店", "返利", "狂欢"));
    EXPECT_TRUE(isClosed());

    // Raised on the server before the tap, so that the 12 seen afterwards proves that the client
    // has fetched the user again.
    server.user("1")->info().set("vip_level", 12);
    tapOn(button("返利"));
    EXPECT_THAT(alert(), HasSubstr("5倍钻石返还"));
    EXPECT_EQ(alert(), "您封测期间共充值30元，VIP等级为2。可返还钻石1500，VIP经验300");
    EXPECT_EQ(text("AtlasLabel_6"), "12");
    EXPECT_THAT(column(), ElementsAre("签到", "活动", "充值", "商店", "狂欢"));
    EXPECT_TRUE(isClosed());
    // The button must not return with a new visit, so the payment may not be offered a second
    // time.
    enter();
    EXPECT_THAT(column(), ElementsAre("签到", "活动", "充值", "商店", "狂欢"));
    SceneManager::notifyUpdateUI("activityEnded", 20008); // as the carnival's window says
    EXPECT_THAT(column(), ElementsAre("签到", "活动", "充值", "商店"));
}

TEST_F(TownEventsTest, NewcomersCantSignInYet)
{
    server.user("1")->info().set("level", 2);
    enter();
    tapOn("Button_comment");
    EXPECT_THAT(asked(), IsEmpty());
    // From level 3 on the same tap sends three requests, as many as the sign-in's row in the table
    // above lists.
    server.user("1")->info().set("level", 3);
    enter();
    tapOn("Button_comment");
    EXPECT_EQ(asked().size(), 3u);
}

TEST_F(TownEventsTest, ALevelWonInAWindowOverTheTownOpensItsParts)
{
    server.user("1")->info().set("level", 2);
    enter();
    EXPECT_FALSE(isShown("Achievement/Icon_Prompt_Point"));
    // Raised on the server only, with no enter() after it: the running town has to learn of the
    // level from the celebration's button.
    server.user("1")->info().set("level", 6);
    const auto& celebration = stage::runningScene()->make<LevelUpLayer>(5, 6);
    const auto send = SceneManager::hooks().send;
    // Wraps the sending so that the check runs at the very moment of each request, before its
    // answer, and then passes the request on to the former hook.
    SceneManager::hooks().send = [&](std::string_view request, const Value& fields) {
        EXPECT_FALSE(::isShown("Team_Level_Upgrade")) << "until the server has answered";
        return send(request, fields);
    };
    celebration.get<Widget>("Button_Sure").tap();
    pass(1);
    // The wrapper refers to variables of this test, so it has to be taken out before they go out
    // of scope.
    SceneManager::hooks().send = send;
    EXPECT_TRUE(isShown("Achievement/Icon_Prompt_Point")) << "he has some to take";
    server.requests();
    tapOn("Button_comment");
    EXPECT_EQ(asked().size(), 3u);
}

TEST_F(TownEventsTest, DoubleExperienceTakesThePlaceOfStarCards)
{
    // Gives the position of a visible entry, or nothing if it is missing or hidden. Hidden ones
    // are left out because they may still have a position.
    const auto place = [](std::string_view caption) -> std::optional<Vec2> {
        for (const auto& each : widget("Panel_menu").children())
            if (const auto* name = each->find<Widget>("Text_Name");
                name && name->text() == caption && each->visible())
                return each->position();
        return {};
    };
    // The server's clock, not the computer's, decides whether the double experience still runs;
    // 3600 seconds ahead it does.
    const std::int64_t now = server.world()->clock.now();
    openEvents(Value::list({20018}));
    server.user("1")->info().set("double_exp_end", now + 3600);
    enter();
    look("right-events");
    const std::optional<Vec2> starCards = place("巨星"), beside = place("双倍");
    EXPECT_TRUE(beside);
    EXPECT_NE(starCards, beside);
    openEvents(Value::list());
    enter();
    alert(); // that the carnival has ended, too
    EXPECT_FALSE(place("巨星"));
    // With the star cards gone, the entry must stand exactly where they stood and not beside the
    // gap.
    EXPECT_EQ(place("双倍"), starCards);
    // Zero and a time a minute past both mean that nothing runs now.
    for (const double end : {0.0, double(now - 60)}) {
        server.user("1")->info().set("double_exp_end", end);
        enter();
        EXPECT_FALSE(place("双倍")) << end;
    }
}

}
