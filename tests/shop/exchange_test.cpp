// Gold and action points for diamonds, from the "+" of the currency bar.
#include <algorithm>

#include "app/support.h"
#include "foundation/data/global_data.h"
#include "foundation/effects/effect.h"
#include "foundation/screens/game_common.h"
#include "foundation/user/user_data.h"
#include "protocol/actions/user.h"

namespace {

class ExchangeTest : public TownTest {
protected:
    static bool isOpen(std::string_view widget) { return stage::runningScene()->find<Widget>(widget); }
    // Answers a question. Its Button_Sure is the no, and the yes is the last child of the same
    // parent, while an alert that only tells has Button_Sure to close it. The wait lets the alert
    // come up before it is touched.
    static void answer(bool yes)
    {
        pass(0.5);
        auto& no = stage::runningScene()->get<Widget>("Button_Sure");
        tapOn(yes ? *no.parent()->children().back() : no);
        frames(3);
    }
    // In an alert that only tells.
    static std::string told()
    {
        pass(0.5);
        const std::string words = text("Mention_Text");
        tapOn("Button_Sure");
        pass(0.5);
        return words;
    }
    static bool isLucky() // a number shines over the dialog
    {
        return std::ranges::any_of(stage::runningScene()->children(),
            [](const auto& child) { return dynamic_cast<const Effect*>(child.get()) != nullptr; });
    }
    static std::string sentence(std::string_view key) { return global_data::game_text[key]["TEXT"].text(); }
    // Reading the server's requests also empties the list, so a call whose result is dropped
    // serves to forget what was sent before.
    int purchases() // since the last call
    {
        const auto requests = server.requests();
        return int(
            std::ranges::count(requests, "user.BuyUserAttrReq", [](const auto& each) { return each.name; }));
    }

    const server::User user = *server.user("1");
};

TEST_F(ExchangeTest, GoldIsBoughtOnceOrAsOftenAsTheDayAllows)
{
    tapOn("Button_gold_add");
    pass(0.5);
    look("exchange");
    const int each = Value(text("Label_Gold_Buy")).integer();
    EXPECT_EQ(each % 10, 0);
    EXPECT_EQ(text("Label_Diamond_Pay"), "10");
    tapOn("Button_Buy");
    look("exchange-question");
    answer(false);
    EXPECT_EQ(purchases(), 0);

    const double gold = cUserData::user().gold, diamonds = cUserData::diamonds();
    // The price rises from the third purchase on. The three together cost the 40 that are checked
    // below.
    for (const int price : {10, 10, 20}) {
        EXPECT_EQ(text("Label_Diamond_Pay"), std::to_string(price));
        tapOn("Button_Buy");
        answer(true);
    }
    look("exchange-bought");
    // At least, since a lucky purchase brings more than the dialog promised.
    EXPECT_GE(cUserData::user().gold, gold + 3 * each);
    EXPECT_EQ(cUserData::diamonds(), diamonds - 40);

    pass(3);
    // The two purchases that are left cost 40 together and go out as one request, so there are 4
    // requests for 5 purchases.
    tapOn("Button_Continuous_Buy"); // VIP 3 may buy five times
    answer(true);
    EXPECT_EQ(cUserData::diamonds(), diamonds - 80);
    EXPECT_TRUE(isLucky());
    EXPECT_EQ(text("Label_Diamond_Pay"), "40");
    EXPECT_EQ(purchases(), 4);

    pass(3);
    tapOn("Button_Continuous_Buy");
    // Buying on is refused at once, while the single purchase below still asks its question and is
    // refused after the yes. Neither reaches the server.
    EXPECT_EQ(told(), sentence("NOT_ENOUGH_TIMES"));
    tapOn("Button_Buy");
    answer(true);
    EXPECT_EQ(told(), sentence("NOT_ENOUGH_TIMES"));
    EXPECT_EQ(purchases(), 0);

    // Changed on the server alone, so the client has to ask for the user again before the dialog
    // shows the first price.
    user.today().set("buy_coin_count", 0); // another day has begun
    Actions::UserInfoReq();
    frames(2);
    EXPECT_EQ(text("Label_Diamond_Pay"), "10");
}

TEST_F(ExchangeTest, WhoGoesOnClickingHasNotSaidYes)
{
    tapOn("Button_gold_add");
    pass(0.5);
    for (const char* const button : {"Button_Buy", "Button_Continuous_Buy"}) {
        // The first click brings up the question, and the others fall on whatever lies there now.
        // None of them may count as a yes.
        for (int clicks = 0; clicks < 3; ++clicks, pass(0.5))
            tapOn(button); // its place, over which the question lies by now
        EXPECT_EQ(purchases(), 0) << button;
        answer(false);
    }
}

TEST_F(ExchangeTest, ActionPointsAreBoughtAfterAQuestion)
{
    const double points = cUserData::getActionPoint();
    tapOn("Button_tili_add");
    pass(0.3);
    look("exchange-points");
    answer(true);
    EXPECT_EQ(told(), "购买成功");
    EXPECT_GT(cUserData::getActionPoint(), points);

    // He spends the diamonds on the server. The next line tells the client, and the one after it
    // forgets the requests so far.
    user.pay(server::id::diamonds, user.count(server::id::diamonds));
    Actions::currencyReq(Value::list());
    purchases();
    tapOn("Button_tili_add");
    answer(true);
    EXPECT_EQ(told(), sentence("NOT_ENOUGH_GEM"));
    EXPECT_EQ(purchases(), 0);
}

TEST_F(ExchangeTest, OnlyOneIsOpenAtATime)
{
    const auto& show = game_common::hooks().exchangeLayer.showExchange;
    show(7);
    show(1);
    // 2 is the question about action points, which is turned away while the gold dialog is open.
    // Further down the order is reversed, and the question keeps the dialog away until it has been
    // answered.
    show(2);
    pass(0.3);
    EXPECT_TRUE(isOpen("Label_Gold_Buy"));
    EXPECT_FALSE(isOpen("Mention_Text"));
    tapOn("Button_Close");
    EXPECT_FALSE(isOpen("Label_Gold_Buy"));
    show(2);
    show(1);
    EXPECT_FALSE(isOpen("Label_Gold_Buy"));
    answer(false);
    show(1);
    EXPECT_TRUE(isOpen("Label_Gold_Buy"));
}

}
