// The diamond shop: what offers and packs cost and when they are sold out, and the way from the quiz and
// back.
#include "app/support.h"
#include "core/clock.h"
#include "engine/widgets/scroll_view.h"
#include "foundation/user/kept.h"
#include "foundation/user/user_data.h"
#include "protocol/actions/items.h"
#include "protocol/actions/shops.h"
#include "protocol/actions/user.h"
#include "tutorial/new_guide_manager.h"

namespace {

// Pages of the shop, as choose() takes them: the number ends the name of the check box, so packs
// is Check_Box_01.
constexpr int packs = 1, props = 2;
constexpr int drink = 403003, quizTicket = 406029;
constexpr std::string_view soldOut = "今日不可以再买了哦！！英雄请明日再来。",
                           tooPoor = "钻石不足，赶紧去购买吧";

Value numbers(std::initializer_list<int> given)
{
    const Value list = Value::list();
    for (const int number : given)
        list.push(number);
    return list;
}

// Makes one entry of the server's offer list. Each price gets the number of the purchase it
// belongs to as its key, counted from 1. limits holds one value per VIP level, beginning with
// level 0. The order falls as the id rises, and the tests count on offer n standing in row n.
Value offer(int id, int kind, std::initializer_list<int> limits, std::initializer_list<int> prices)
{
    const Value list = Value::list();
    for (const int price : prices)
        list.push({{"key", int(list.size()) + 1}, {"value", price}});
    return {{"id", id}, {"item_id", drink}, {"item_number", 5}, {"name", "饮料"}, {"desc", "补充体力"},
        {"item_type", kind}, {"vip_limit", numbers(limits)}, {"item_prices", list}, {"order", 100 - id}};
}

// Opens the shop as a layer, keeps it in window and counts in answers how often it calls back.
// What is on sale must be set with sell() or setReply() before open(), which fetches the shop's
// data. A test may open several times, and window is then the latest one.
class VipShopTest : public TownTest {
protected:
    void open(const Value& forQuizTickets = {})
    {
        Actions::UserInfoReq();
        // The second request is sent only if the first succeeds.
        ASSERT_TRUE(Actions::VipShopInfoReq() && Actions::DiamondShopInfoReq());
        window = SceneManager::openLayer(
            "vip_shop", forQuizTickets, [this](const Value&) { ++answers; }, 999);
        pass(0.3);
        // Empties the record of requests, so that a later look at it shows only what was sent
        // after opening.
        server.requests();
    }

    void sell(const Value& offers)
    {
        server.world()->operator[]("diamond_shop").set("item_cfg_list", offers);
    }

    ScrollView& list() const { return window->get<ScrollView>("ScrollView"); }
    Widget& row(int number) const // of the page that is shown
    {
        // Hidden children don't count: number goes down only at visible ones, and the row at which
        // it reaches 0 is the one wanted.
        for (const auto& each : list().children())
            if (each->visible() && --number == 0)
                return dynamic_cast<Widget&>(*each);
        throw std::runtime_error("no such row");
    }
    // A hidden label reads as an empty string, so an expected "" means that nothing is shown.
    std::string shown(int number, std::string_view label) const
    {
        const auto& widget = row(number).get<Widget>(label);
        return widget.visible() ? widget.text() : "";
    }
    // What the user is told.
    std::string buy(int number) const
    {
        pass(2.5);
        tapOn(row(number).get<Widget>("Button_Buy"));
        frames(2);
        return toast();
    }
    void choose(int page) const
    {
        tapOn(window->get<Widget>("Check_Box_0" + std::to_string(page)));
        pass(0.2);
    }

    std::shared_ptr<Node> window;
    int answers = 0;
};

TEST_F(VipShopTest, OffersGrowDearerUntilTheyAreSoldOut)
{
    struct Step {
        std::string left, price;
    };
    // At VIP level 1 the second limit counts. The first offer can be bought 3 times, for 10, 20
    // and 50, and then stays at 0 left. The second has no limit and never leaves its first price.
    // The third can be bought on without end, but after its limit of 2 the price jumps from 20 to
    // the last one, 80, past the 40.
    struct Case {
        std::string name;
        Value offer;
        std::vector<Step> steps; // before the first purchase and after each
        bool endless;
    };
    const Case cases[]{
        {"limited", offer(1, 1, {2, 3, 5}, {10, 20, 50}),
            {{"3", "10"}, {"2", "20"}, {"1", "50"}, {"0", "50"}}, false},
        {"unlimited", offer(2, 0, {}, {10, 20}), {{"", "10"}, {"", "10"}, {"", "10"}}, true},
        {"dearest", offer(3, 2, {1, 2}, {10, 20, 40, 80}), {{"", "10"}, {"", "20"}, {"", "80"}, {"", "80"}},
            true},
    };
    const Value offers = Value::list();
    for (const Case& each : cases)
        offers.push(each.offer);
    sell(offers);
    const server::User user = *server.user("1");
    // Set on the server's user before open(), whose UserInfoReq brings the level to the client.
    user.info().set("vip_level", 1);
    Actions::ItemInfoReq(); // as the screen below has done
    open();
    for (int number = 1; const auto& [name, sold, steps, endless] : cases) {
        SCOPED_TRACE(name);
        for (std::size_t step = 0; step < steps.size(); ++step) {
            EXPECT_EQ(shown(number, "Label_Buy_Times_Value"), steps[step].left);
            EXPECT_EQ(shown(number, "Label_Number"), steps[step].price);
            const int diamonds = user.count(server::id::diamonds), drinks = user.count(drink);
            const std::string told = buy(number);
            // Each step tries one purchase, the last one too. For a limited offer that last try
            // has to be refused, with neither diamonds nor drinks changing hands.
            const bool bought = endless || step + 1 < steps.size();
            EXPECT_EQ(told == soldOut, !bought) << told;
            EXPECT_EQ(
                diamonds - user.count(server::id::diamonds), bought ? Value(steps[step].price).integer() : 0);
            EXPECT_EQ(user.count(drink) - drinks, bought ? 5 : 0);
            // The client's own counts must follow the server's after each try, without being asked
            // for again.
            EXPECT_EQ(kept::itemCount(drink), user.count(drink));
            EXPECT_EQ(cUserData::diamonds(), user.count(server::id::diamonds));
        }
        ++number;
    }
    // A new window starts from what the server says, so this shows that the purchases are
    // remembered there and not just in the old window.
    window->removeSelf();
    open();
    EXPECT_EQ(shown(1, "Label_Buy_Times_Value"), "0") << "until the next day";
    EXPECT_EQ(shown(3, "Label_Number"), "80");
}

TEST_F(VipShopTest, TheNextDayBeginsAtTheFirstPrice)
{
    constexpr int halfADay = 12 * 3600; // it is noon
    sell(Value::list({offer(1, 1, {5}, {10, 20})}));
    open();
    buy(1);
    EXPECT_EQ(shown(1, "Label_Number"), "20");
    // Server and client have clocks of their own, and both must pass midnight. The time after that
    // lets the open shop notice the new day.
    server.world()->clock.advance(halfADay);
    clocks::advance(halfADay);
    pass(5);
    EXPECT_EQ(text("Diamond_Shop/Label_Number"), "10");
}

TEST_F(VipShopTest, PacksNeedTheirLevelAndAreSoldOnce)
{
    open();
    look("diamond-shop");
    choose(packs);
    look("diamond-shop-packs");
    // Looks the row up at each call, so it also holds after a purchase has changed the list.
    const auto button = [&](int pack) -> Widget& { return row(pack).get<Widget>("Button_Buy"); };
    const auto caption = [&](int pack) { return button(pack).get<Widget>("Button_Text_01").text(); };
    EXPECT_EQ(caption(1), "已购买");
    EXPECT_FALSE(button(1).touchable());
    EXPECT_TRUE(button(2).touchable());
    EXPECT_EQ(caption(4), "购买") << "but not at VIP 3";
    EXPECT_FALSE(button(4).touchable());
    EXPECT_TRUE(row(3).get<Widget>("Icon_Background_3").visible());
    EXPECT_FALSE(row(3).get<Widget>("Icon_Background_4").visible());

    const server::User user = *server.user("1");
    const int tickets = user.count(406014), diamonds = user.count(server::id::diamonds);
    buy(2);
    look("diamond-shop-bought");
    EXPECT_EQ(caption(2), "已购买");
    EXPECT_FALSE(button(2).touchable());
    EXPECT_EQ(user.count(406014), tickets + 10);
    EXPECT_EQ(cUserData::diamonds(), diamonds - 100);

    // The server turns down the next request, so pack 3 must remain on sale. The message has to be
    // closed before the test can go on.
    server.next({.fail = 1});
    tapOn(button(3));
    EXPECT_EQ(caption(3), "购买") << "refused";
    pass(1);
    tapOn("Button_Sure");
    user.pay(server::id::diamonds, user.count(server::id::diamonds));
    Actions::currencyReq(Value::list());
    // Clears the record, so that the empty one below proves that the shop refuses by itself when
    // diamonds are lacking, without asking the server.
    server.requests();
    EXPECT_EQ(buy(3), tooPoor);
    EXPECT_TRUE(server.requests().empty());

    // Scrolled to the end on purpose: otherwise the check below could not tell that changing the
    // page returns the list to its top.
    list().jumpTo({.y = 100});
    look("diamond-shop-last-packs");

    choose(props);
    EXPECT_EQ(list().percentY(), 0);
    EXPECT_EQ(shown(1, "Label_Tittle"), "扫荡券");
}

TEST_F(VipShopTest, APackWithAPlayerAnnouncesWhoCanBeSigned)
{
    (*server.user("1"))["guide"].set("all_process", Value::list());
    // This list outlives a single test. It is emptied here so that the count of 1 is reliable, and
    // at the end so that nothing is left to others.
    NewGuideManager::newGuideId().clear();
    const int card = 100229; // not signed yet
    server.user("1")->give(card, 100);
    const Value rewards
        = Value::list({{{"res_id", 1}, {"res_val", 5}}, {{"res_id", card}, {"res_val", 100}}});
    // With the reply fixed, it doesn't matter what pack 2 holds. Of the two rewards only the card
    // may be announced.
    server.setReply("vip_shop.TakeShopItemRes", {{"res_value_list", rewards}});
    open();
    choose(packs);
    buy(2);
    ASSERT_EQ(NewGuideManager::newGuideId().size(), 1u);
    EXPECT_EQ(NewGuideManager::next()->parameter, Value(card));
    look("diamond-shop-player");
    NewGuideManager::newGuideId().clear();
}

TEST_F(VipShopTest, TheQuizHearsOfBoughtTickets)
{
    const Value offers = Value::list();
    for (int id = 1; id <= 10; ++id)
        offers.push(offer(id, 1, {5}, {10}));
    // Counts from 1, so this is the offer with id 5, in row 5.
    offers.at(5).set("item_id", quizTicket);
    sell(offers);
    open();
    EXPECT_EQ(list().percentY(), 0);
    buy(5);
    tapOn(window->get<Widget>("Button_Close"));
    EXPECT_EQ(answers, 0) << "it wasn't opened for them";

    open(true);
    // Opened for tickets, the list scrolls to them by itself: the fifth of ten offers lies half
    // way down.
    EXPECT_NEAR(list().percentY(), 50, 0.1);
    buy(6);
    tapOn(window->get<Widget>("Button_Close"));
    EXPECT_EQ(answers, 0) << "other things";

    // Only both together bring the answer: being opened for tickets and buying some. The two
    // rounds before each lacked one of them.
    open(true);
    buy(5);
    tapOn(window->get<Widget>("Button_Close"));
    EXPECT_EQ(answers, 1);
    EXPECT_FALSE(window->parent());
}

TEST_F(VipShopTest, ItGivesWayToTheRechargeScreen)
{
    int recharges = 0;
    // Puts a plain node in place of the recharge screen and counts how often it is asked for.
    SceneManager::registerLayer("recharge_layer", [&](const Value&, const auto&) {
        ++recharges;
        return std::make_shared<Node>();
    });
    // The refused round comes first because recharges adds up over both. The shop closes either
    // way, but only the granted request opens the recharge screen.
    for (const bool refused : {true, false}) {
        open();
        if (refused)
            server.next({.fail = 1});
        tapOn(window->get<Widget>("Button_Receive"));
        EXPECT_FALSE(window->parent());
        EXPECT_EQ(recharges, refused ? 0 : 1);
        pass(0.5);
        // The refusal leaves a message that has to be closed before the shop is opened again.
        if (refused)
            tapOn("Button_Sure");
    }
}

}
