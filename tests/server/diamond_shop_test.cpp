// What is sold for diamonds: props by the day, and packs for VIPs.
#include "server/support.h"

namespace {

struct DiamondShopTest : WorldTest { };

}

TEST_F(DiamondShopTest, EveryOfferIsSoldAtItsPrice)
{
    for (const Value& offer : ask("diamond_shop.DiamondShopInfoReq")["item_cfg_list"]) {
        // The first price in the list is that of the first purchase. He is given just this amount
        // before the counts are read, so each offer can be paid whatever the earlier ones cost.
        const int item = offer["item_id"].integer(), price = offer["item_prices"].at(1)["value"].integer();
        user().give(id::diamonds, price);
        const int diamonds = user().count(id::diamonds), owned = user().count(item);
        // What the request calls item_id is the id of the offer, not that of the thing sold.
        ask("diamond_shop.BuyItemReq", {{"item_id", offer["id"]}});
        EXPECT_EQ(user().count(id::diamonds), diamonds - price) << item;
        EXPECT_EQ(user().count(item), owned + offer["item_number"].integer());
    }
}

TEST_F(DiamondShopTest, TheLimitBeginsAnewEachDay)
{
    const Value tickets{{"item_id", 1}};
    user().give(id::diamonds, 10000);
    int bought = 0;
    // The condition itself buys, so the body counts purchases that went through. The bound ends
    // the test if no refusal ever comes.
    while (refusal("diamond_shop.BuyItemReq", tickets) == 0)
        ASSERT_LT(++bought, 100);
    EXPECT_EQ(bought, 8) << "at VIP 3";
    EXPECT_EQ(refusal("diamond_shop.BuyItemReq", tickets), int(Refusal::noPurchasesLeftToday));
    EXPECT_EQ(ask("diamond_shop.DiamondShopInfoReq")["data_list"].at(1)["value"], Value(8));
    world.clock.hold({2015, 6, 11});
    EXPECT_EQ(refusal("diamond_shop.BuyItemReq", tickets), 0);
    EXPECT_EQ(refusal("diamond_shop.BuyItemReq", {{"item_id", 99}}), int(Refusal::noSuchGoods));
}

TEST_F(DiamondShopTest, PacksAreRefusedToWhoMayNotBuyThem)
{
    // The grown club has had pack 1 before, so with pack 2 its list holds two.
    const auto take = [this](int pack) { return refusal("vip_shop.TakeShopItemReq", {{"id", pack}}); };
    EXPECT_EQ(take(1), int(Refusal::goodsLimitReached));
    EXPECT_EQ(take(4), int(Refusal::vipLevelTooLow));
    EXPECT_EQ(take(99), int(Refusal::noSuchGoods));
    EXPECT_EQ(take(2), 0);
    EXPECT_EQ(take(2), int(Refusal::goodsLimitReached));
    EXPECT_EQ(ask("vip_shop.VipShopInfoReq")["data_list"].size(), 2u);
    user().pay(id::diamonds, user().count(id::diamonds));
    // Pack 3 is within his VIP level, as pack 4 isn't, so that the lack of diamonds is what he
    // hears of.
    EXPECT_EQ(take(3), int(Refusal::notEnoughDiamonds));
}
