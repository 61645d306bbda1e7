// A manager who compares all prices, and what he can make of it.
#include "server/robot/manager.h"
#include "server/support.h"

namespace {

// The account has the manager's name, so that user(), field() and the requests of the tests
// concern the manager's own club.
struct CunningTest : WorldTest {
    CunningTest()
    {
        account = "cunning";
        manager.foundClub(9);
        manager.isCunning = true;
    }

    server::Manager manager{world, "cunning"};
};

// An offer of one kind of thing, for prices that differ in currency and amount; its first two
// fields don't matter here.
server::Offer offer(int currency, double price, int thing, int count)
{
    return {"", {}, currency, price, Value::list({{{"res_id", thing}, {"res_val", count}}})};
}

}

TEST(Market, ThingsAreWorthWhatTheyCostAtTheCheapestPlace)
{
    constexpr int drink = 403003, medal = 404001, book = 421001;
    server::Market market;
    // 60 diamonds for 5 drinks make 12 for each.
    market.look(offer(id::diamonds, 60, drink, 5));
    EXPECT_EQ(market.worthOf(drink), 12);
    EXPECT_EQ(market.worthOf(medal), 0) << "nobody knows";
    // Gold gets a worth of its own: 10 diamonds for 20,000. The drink for 16,000 gold then costs 8
    // diamonds, which is less than 12.
    market.look(offer(id::diamonds, 10, id::gold, 20'000));
    market.look(offer(id::gold, 16'000, drink, 1));
    EXPECT_EQ(market.worthOf(drink), 8);
    // A currency that isn't sold is worth what it buys: 5 drinks at 8 diamonds are 40, for 20
    // coins, so 2 each. Four medals for 6 coins cost 12 diamonds, or 3 each.
    market.look(offer(id::guildCoins, 20, drink, 5));
    market.look(offer(id::guildCoins, 6, medal, 4));
    EXPECT_EQ(market.worthOf(id::guildCoins), 2) << "they buy drinks";
    EXPECT_EQ(market.worthOf(medal), 3);
    market.look(offer(id::gold, 4'000, book, 1));
    // The dearer offer would make it 4 diamonds; the cheaper one seen before stays.
    market.look(offer(id::gold, 8'000, book, 1));
    EXPECT_EQ(market.worthOf(book), 2);
}

TEST_F(CunningTest, PaysForHisVipLevelAndNoMore)
{
    for (const int level : {0, 3, 12}) {
        manager.becomeVip(level);
        EXPECT_EQ(field("vip_level"), level);
    }
}

TEST_F(CunningTest, TheLottoMakesNobodyRich)
{
    constexpr int days = 30, pocketMoney = 500; // diamonds a day
    manager.becomeVip(12);
    user().give(id::diamonds, 1'000'000);
    // Prices are compared before wealth is first measured, as things won have to be counted in
    // diamonds. Over 30 days the gain has to stay below 30 * 500 = 15,000.
    manager.dealer.comparePrices();
    const double before = manager.dealer.wealth();
    const int diamonds = user().count(id::diamonds);
    for (int day = 0; day < days; ++day) {
        world.clock.advance(86'400);
        manager.dealer.playLotto();
    }
    EXPECT_LT(user().count(id::diamonds), diamonds) << "he has played";
    EXPECT_LT(manager.dealer.wealth() - before, days * pocketMoney);
}
