// The shops for goods: when there are others, what these cost, and what can't be bought.
#include "server/support.h"

namespace {

// Sends shop requests to the server and compares what the user owns before and after. Some tests
// buy from the list the server drew up itself; others use sell() to put one known item on sale, so
// that the price and the expected refusal are settled beforehand. A refusal comes back as a
// number, with 0 for a request that went through. Time matters as well: the clock decides when
// goods are renewed and when free refreshes return.
constexpr int league = 0, honour = 2, quiz = 4, guild = 5;

struct ShopTest : WorldTest {
    Value shop(int kind) { return ask("shop.ShopInfoReq", {{"shop_type", kind}}); }
    int refresh(int kind) { return refusal("shop.RefreshListReq", {{"shop_type", kind}}); }
    int buy(int kind, const Value& cell)
    {
        return refusal("shop.BuyItemReq", {{"shop_type", kind}, {"cell_id", cell}});
    }
    // Puts just this on sale.
    void sell(int kind, const Value& goods)
    {
        // Asking comes first because shop() is what renews the goods. Called after the list is
        // replaced, it could put the server's own goods over these, so the tests also buy without
        // asking again.
        shop(kind);
        user()["shop"][kind].set("item_list", Value::list({goods}));
    }
};

}

TEST_F(ShopTest, AThingIsPaidForOnce)
{
    // This has to cover the whole list, since the loop buys every cell once.
    user().give(id::honour, 10'000);
    for (const Value& goods : shop(honour)["item_list"]) {
        // Both counts are read anew for each cell, so that earlier purchases in the loop don't
        // disturb the comparison.
        const int thing = goods["item_id"].integer(), had = user().count(thing),
                  money = user().count(id::honour);
        EXPECT_EQ(buy(honour, goods["cell_id"]), 0);
        EXPECT_EQ(user().count(thing), had + goods["item_num"].integer());
        EXPECT_EQ(user().count(id::honour), money - goods["price"].integer());
        EXPECT_EQ(buy(honour, goods["cell_id"]), int(Refusal::goodsAreSoldOut));
    }
    for (const Value& goods : shop(honour)["item_list"])
        EXPECT_TRUE(goods["has_buy"].truth());
    EXPECT_EQ(buy(honour, 99), int(Refusal::noSuchGoods));
    EXPECT_EQ(refusal("shop.ShopInfoReq", {{"shop_type", 6}}), int(Refusal::badRequest));
}

TEST_F(ShopTest, WhatHasNoRoomOrPriceStaysThere)
{
    const Value drink{
        {"cell_id", 1}, {"item_id", 403001}, {"item_num", 5}, {"price", 50}, {"price_type", 17}};
    sell(quiz, drink);
    // Paying out all he has leaves 0 points, so a price of 50 can't be met.
    user().pay(id::quizPoints, user().count(id::quizPoints));
    EXPECT_EQ(buy(quiz, 1), int(Refusal::notEnoughQuizPoints));
    user().give(id::quizPoints, 50);
    // Tops the drink up to exactly a full stack. The points now suffice, so the missing room is
    // the only obstacle left.
    user().give(403001, table("item")[403001]["STACK"].integer() - user().count(403001));
    EXPECT_EQ(buy(quiz, 1), int(Refusal::itemStackIsFull));
    // The refusal must come before the payment: the 50 points are still there.
    EXPECT_EQ(user().count(id::quizPoints), 50);

    sell(league, {{"cell_id", 1}, {"item_id", 350016}, {"item_num", 1}, {"price", 1}, {"price_type", 1}});
    // Offers far more equipment than is expected to fit, which leaves the bag full whatever was in
    // it before.
    user().giveWhatFits(Value::list({{{"res_id", 350001}, {"res_val", 300}}}));
    EXPECT_EQ(buy(league, 1), int(Refusal::equipmentBagIsFull));
}

TEST_F(ShopTest, GuildsUnlockTheirGoods)
{
    user().give(id::guildCoins, 1000);
    sell(guild,
        {{"cell_id", 1}, {"item_id", 403001}, {"item_num", 1}, {"price", 1}, {"price_type", 18},
            {"unlock_level", 3}});
    const Value guilds = world["association"]["asso_brief"]; // of the levels 3 and 2
    EXPECT_EQ(buy(guild, 1), int(Refusal::notOpenYet)) << "without a guild";
    // at() counts from 1, so this is the guild of level 2, one short of the unlock_level of 3. The
    // guild at(1) has level 3 and just reaches it.
    user().info().set("guild_id", guilds.at(2)["association_id"]);
    EXPECT_EQ(buy(guild, 1), int(Refusal::notOpenYet));
    user().info().set("guild_id", guilds.at(1)["association_id"]);
    EXPECT_EQ(buy(guild, 1), 0);
}

TEST_F(ShopTest, TheFirstRefreshesAreFree)
{
    const int free = shop(league)["free_cnt_left"].integer(), diamonds = user().count(id::diamonds);
    ASSERT_GT(free, 0);
    for (int n = 1; n <= free; ++n)
        EXPECT_EQ(refresh(league), 0);
    EXPECT_EQ(user().count(id::diamonds), diamonds);
    EXPECT_EQ(shop(league)["free_cnt_left"], Value(0));
    EXPECT_EQ(shop(league)["refresh_cnt"], Value(free));
    EXPECT_EQ(refresh(league), 0);
    // The price is in the row of the refresh's own number: with 3 free ones, the first paid one is
    // the 4th and costs what row 4 says.
    EXPECT_EQ(user().count(id::diamonds), diamonds - table("shopRefresh")[free + 1]["Cost"].integer());

    EXPECT_EQ(shop(honour)["refresh_cnt"], Value(0)) << "each shop counts for itself";
    user().pay(id::diamonds, user().count(id::diamonds));
    // This shop's count is still 0, yet its very first refresh already asks for diamonds: the free
    // ones of the league's shop don't apply here.
    EXPECT_EQ(refresh(honour), int(Refusal::notEnoughDiamonds));
    world.clock.advance(86400);
    EXPECT_EQ(shop(league)["free_cnt_left"], Value(free));
}

// At 9, 12, 18 and 21 o'clock.
TEST_F(ShopTest, GoodsAreRenewedAtFixedTimes)
{
    // One second before the first renewal of the day.
    world.clock.hold({2015, 6, 10, 8, 59, 59});
    shop(league);
    EXPECT_EQ(buy(league, 1), 0);
    world.clock.advance(1);
    // It is 9:00:00 and new goods are due, but buying doesn't renew the list. Only the next shop()
    // does, after which cell 1 is unsold again.
    EXPECT_EQ(buy(league, 2), 0) << "of the goods that he still sees";
    EXPECT_FALSE(shop(league)["item_list"].at(1)["has_buy"]);
    EXPECT_EQ(buy(league, 1), 0);
    // 9:00:00 plus three hours less a second is 11:59:59, so the cell bought just now must still
    // be marked.
    world.clock.advance(3 * 3600 - 1);
    EXPECT_TRUE(shop(league)["item_list"].at(1)["has_buy"].truth());
    world.clock.hold({2015, 6, 10, 22});
    shop(league);
    EXPECT_EQ(buy(league, 1), 0);
    // The last renewal before 8:59 was at 21:00 the evening before, and the purchase at 22:00 came
    // after it. A change of date alone must not renew anything.
    world.clock.hold({2015, 6, 11, 8, 59});
    EXPECT_TRUE(shop(league)["item_list"].at(1)["has_buy"].truth()) << "over midnight";
}
