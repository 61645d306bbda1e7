// The shops for goods: what is on sale, what buying and refreshing do, and the junk that a shop buys.
#include "core/clock.h"
#include "foundation/data/global_data.h"
#include "foundation/user/kept.h"
#include "modes/support.h"
#include "protocol/actions/guild.h"
#include "protocol/actions/items.h"
#include "protocol/actions/shops.h"
#include "protocol/actions/user.h"
#include "protocol/mode_entries.h"

using sceneShop::SHOP_TYPE;
using testing::HasSubstr;

namespace {

struct GoodsTest : ModeTest {
    void enter(SHOP_TYPE kind, int currency = 3)
    {
        sceneShop::tryEnterShop(currency, kind);
        pass(1);
    }
    // Junk in the bag brings up an offer to sell it when a shop opens, and that would lie over the
    // goods. So the junk that the user starts with is taken away first.
    void enterWithoutJunk(SHOP_TYPE kind, int currency = 3)
    {
        for (const int junk : {401001, 401004, 401008})
            server.user("1")->pay(junk, server.user("1")->count(junk));
        enter(kind, currency);
    }
    // Puts these on sale, and nothing else.
    void sell(SHOP_TYPE kind, const Value& goods)
    {
        // The request comes first, so that the server has a record for this shop whose goods can
        // be replaced. The client sees the new ones when it asks again.
        Actions::ShopInfoReq(int(kind));
        (*server.user("1"))["shop"][int(kind)].set("item_list", goods);
    }
    static Value thing(int id, int count, int price, int priceType)
    {
        return {{"item_id", id}, {"item_num", count}, {"price", price}, {"price_type", priceType}};
    }
    // Gives the goods their cell numbers from 1 on. It changes the records that it is given, so
    // one record mustn't stand in the list twice.
    static Value numbered(const Value& goods)
    {
        for (std::size_t n = 1; n <= goods.size(); ++n)
            goods.at(n).set("cell_id", n);
        return goods;
    }

    static const auto& cells() { return stage::runningScene()->get<Widget>("ScrollView").children(); }
    // Counted from 0, unlike the cell numbers. A child that is no Widget would end the test with
    // std::bad_cast.
    static Widget& at(std::size_t n) { return dynamic_cast<Widget&>(*cells().at(n)); }
    static std::string price(std::size_t n) { return at(n).get<Widget>("Text_Price").text(); }
    static void closeAlert()
    {
        pass(0.3); // it pops in
        tapOn("Button_Sure");
    }
    // What the server has on record, which may differ from what the client shows.
    int owned(int id) { return server.user("1")->count(id); }
};

}

TEST_F(GoodsTest, WhatIsBoughtIsSoldOut)
{
    // Price type 1 is gold and 2 is diamonds. The third costs 99,999 diamonds, more than the user
    // has, for the refusal at the end.
    sell(SHOP_TYPE::jrv,
        numbered(Value::list({thing(403001, 5, 3000, 1), thing(350016, 1, 28000, 1),
            thing(100013, 5, 99999, 2), thing(407001, 3, 15000, 1), thing(600001, 1, 200, 2)})));
    enterWithoutJunk(SHOP_TYPE::jrv);
    look("shop-few");
    ASSERT_EQ(cells().size(), 5u);
    // Four to a row, so the fifth stands below the first.
    EXPECT_EQ(at(4).position().x, at(0).position().x);
    EXPECT_LT(at(4).position().y, at(0).position().y);

    const int drinks = owned(403001), gold = owned(1);
    tapOn(at(0));
    pass(0.3);
    look("shop-detail-item");
    EXPECT_EQ(text("Label_User_Name_0"), "  " + std::to_string(drinks));
    tapOn("Button_upgrade");
    EXPECT_EQ(text("Mention_Text"), "购买成功");
    closeAlert();
    EXPECT_FALSE(isOpen("Button_upgrade")) << "the popup has closed";
    EXPECT_EQ(owned(403001), drinks + 5);
    // The price is for the whole pile: five drinks for 3000, not for 3000 each.
    EXPECT_EQ(owned(1), gold - 3000);
    EXPECT_EQ(price(0), "售空");

    // What is sold out can still be looked at, but its button does nothing, and so the popup stays
    // open.
    tapOn(at(0));
    tapOn("Button_upgrade");
    look("shop-detail-sold");
    EXPECT_TRUE(isOpen("Button_upgrade")) << "it takes no touches";
    tapOn("Button_back");

    tapOn(at(1));
    pass(0.3);
    look("shop-detail-equipment");
    EXPECT_THAT(text("Label_2188"), HasSubstr("装备属性"));
    tapOn("Button_back");

    tapOn(at(2));
    pass(0.3);
    look("shop-detail-player");
    tapOn("Button_upgrade");
    EXPECT_EQ(toast(), "钻石不足");
    tapOn("Button_Detail");
    EXPECT_TRUE(isOpen("Honour_Shop_02"));
}

TEST_F(GoodsTest, WhatIsNotOnSaleAnyMoreIsNotOffered)
{
    const Value drinks = thing(403001, 5, 3000, 1), fragments = thing(100013, 5, 10, 2);
    sell(SHOP_TYPE::jrv, numbered(Value::list({drinks, fragments})));
    enterWithoutJunk(SHOP_TYPE::jrv);
    // Copies, because numbered writes the cell number into each record: one record listed twice
    // would have the number 2 in both places. In the first round the goods in the open popup keep
    // their cell, in the second others take it, and the popup has to close.
    for (const auto& [goods, isStillThere] : {std::pair(Value::list({drinks.copy(), drinks.copy()}), true),
             std::pair(Value::list({fragments.copy(), drinks.copy()}), false)}) {
        tapOn(at(0));
        sell(SHOP_TYPE::jrv, numbered(goods));
        tellAnew([] { Actions::ShopInfoReq(int(SHOP_TYPE::jrv)); });
        EXPECT_EQ(isOpen("Button_upgrade"), isStillThere);
        if (isStillThere)
            tapOn("Button_back");
        pass(0.1);
        // In both rounds the drinks stand in the second cell, so their price there shows that the
        // list behind the popup was drawn anew.
        EXPECT_EQ(price(1), "3000");
    }
}

TEST_F(GoodsTest, WhatHasNoRoomIsRefusedBeforeTheServerIsAsked)
{
    // Brings the drinks to 990. Ten more would be 1000, one over the limit of 999.
    server.user("1")->give(403001, 990 - owned(403001));
    sell(SHOP_TYPE::jrv, numbered(Value::list({thing(403001, 10, 1, 1), thing(350016, 1, 1, 1)})));
    enterWithoutJunk(SHOP_TYPE::jrv);
    // Tells the client that the bag has no room for equipment, which the second of the goods
    // needs. At a price of 1 gold, money is no reason to refuse either of them.
    cUserData::user().bag_flag = true;
    // Forgets the requests made so far, so that the check after the loop sees those of the two
    // attempts.
    asked();
    const std::string_view sentences[]{
        "该物品已经达到上限，请处理后再进行操作！", "装备已经达到上限，请处理后再进行操作！"};
    for (std::size_t n = 0; n < 2; ++n) {
        tapOn(at(n));
        tapOn("Button_upgrade");
        EXPECT_EQ(text("Mention_Text"), sentences[n]);
        closeAlert();
    }
    EXPECT_THAT(asked(), testing::IsEmpty());

    // Client and server are both set to 989, so that ten more make exactly 999, which is still
    // allowed.
    kept::setItemCount(403001, 989);
    server.user("1")->pay(403001, 1);
    tapOn(at(0));
    tapOn("Button_upgrade");
    EXPECT_EQ(owned(403001), 999);
}

TEST_F(GoodsTest, RefreshesCostMoreFromTimeToTime)
{
    enterWithoutJunk(SHOP_TYPE::jrv);
    look("shop");
    EXPECT_EQ(text("Label_02"), "2");
    const int diamonds = owned(2);
    const std::string free = "更换新一批需要消耗0钻石 是否需要?(今天剩余免费刷新次数";
    // Two refreshes are free, and their questions count down what is left. The third has the price
    // of row 3, as the rows are numbered by the refreshes of the day, the free ones included.
    for (const std::string& question : {free + "2次)", free + "1次)",
             "更换新一批需要消耗" + global_data::shopRefresh[3]["Cost"].text()
                 + "钻石 是否需要?(今天已刷新2次)"}) {
        tapOn("Button_Stage_Normal");
        pass(0.3);
        look("shop-refresh");
        EXPECT_EQ(alertText(), question);
        confirm();
        EXPECT_EQ(text("Mention_Text"), "刷新成功");
        closeAlert();
    }
    EXPECT_EQ(text("Label_02"), "0");
    // Of the three refreshes, the last alone was paid for.
    EXPECT_EQ(owned(2), diamonds - global_data::shopRefresh[3]["Cost"].integer());
}

// As when the answer to an earlier yes comes late.
TEST_F(GoodsTest, WhoSaysYesToARefreshPaysWhatHeHasRead)
{
    const auto setMade = [this](int count) { server.user("1")->today().set("shop_refreshes_0", count); };
    // Whether the open question names the price of the refresh with this number.
    const auto asks = [](int number) {
        return alertText().find(global_data::shopRefresh[number]["Cost"].text() + "钻石")
            != std::string::npos;
    };
    setMade(3);
    enterWithoutJunk(SHOP_TYPE::jrv);
    tapOn("Button_Stage_Normal");
    pass(0.3);
    EXPECT_TRUE(asks(4)) << alertText();
    const int diamonds = owned(2);
    // While the question about the fourth refresh is open, the count goes to nine. The yes was
    // given to the old price, so it must cost nothing and bring up a new question with the price
    // of the tenth.
    setMade(9);
    tellAnew([] { Actions::ShopInfoReq(int(SHOP_TYPE::jrv)); });
    confirm();
    EXPECT_EQ(owned(2), diamonds);
    EXPECT_TRUE(asks(10)) << alertText();
}

TEST_F(GoodsTest, GuildsUnlockTheirGoods)
{
    // Written to the server's record directly, so the client has to ask for the user and then for
    // the guild before the shop knows its level.
    server.user("1")->info().set("guild_id", 100200300001); // of level 3
    Actions::UserInfoReq();
    Actions::GuildInfoReq(100200300001);
    enterWithoutJunk(SHOP_TYPE::guild, 18);
    look("shop-guild");
    EXPECT_EQ(text("Honour_Number"), "150");
    // The visibility of the cover is taken as 0 or 1 and may not fall from one cell to the next,
    // so after the first locked cell the others are locked as well.
    int before = 0, locked = 0;
    for (const auto& one : cells()) {
        const auto& cover = one->get<Widget>("JRV_Shop_Not_Unlock_Background");
        EXPECT_GE(int(cover.visible()), before) << "the locked ones stand behind the others";
        before = cover.visible();
        locked += before;
    }
    EXPECT_EQ(locked, 2);
    // The locked ones are at the end, so the last cell is one of them. Touching it tells that the
    // guild's level is too low, and opens no popup.
    tapOn(at(cells().size() - 1));
    EXPECT_EQ(toast(), "联盟等级不足");
    EXPECT_FALSE(isOpen("Button_upgrade"));
}

// Whoever comes back from there isn't led on by the tutorial, once.
TEST_F(GoodsTest, TheTownKnowsWhoComesFromTheQuiz)
{
    const auto town = stage::runningScene();
    enterWithoutJunk(SHOP_TYPE::quiz, 17);
    look("shop-quiz");
    EXPECT_EQ(text("Honour_Number"), "45");
    EXPECT_TRUE(sceneShop::isEnterQuizShop());
    tapOn("Button_Close_Normal");
    pass(1);
    // The very scene that was left and not a new one like it, so the town keeps its state.
    EXPECT_EQ(stage::runningScene(), town);
    EXPECT_FALSE(sceneShop::isEnterQuizShop());
}

TEST_F(GoodsTest, PlayersOnSaleCanBeLookedAt)
{
    const auto town = stage::runningScene();
    sell(SHOP_TYPE::honor,
        numbered(Value::list({thing(100001, 5, 900, 3), thing(403001, 5, 10, 3), thing(100005, 5, 400, 3),
            thing(100002, 5, 400, 3), thing(100007, 5, 400, 3)})));
    enterWithoutJunk(SHOP_TYPE::honor);
    look("shop-honour");
    tapOn("Button_Stage_Normal_0");
    pass(0.3);
    look("shop-players");
    EXPECT_EQ(text("Button_Player_03/Player_Name"), "亚德温");
    tapOn("Button_Player_03");
    EXPECT_TRUE(isOpen("Honour_Shop_02"));
    // The details lie over the list of players, so they are closed first.
    tapOn("Honour_Shop_02/Button_back");
    tapOn("Honour_Shop_01/Button_back");
    EXPECT_FALSE(isOpen("Honour_Shop_01"));

    tapOn(at(0));
    // 900 honour is more than the user has. The pile for 400 is within his means and leaves 420,
    // on the screen as on the server.
    tapOn("Button_upgrade");
    EXPECT_EQ(toast(), "荣誉不足");
    tapOn("Button_back");
    tapOn(at(2));
    tapOn("Button_upgrade");
    closeAlert();
    EXPECT_EQ(text("Honour_Number"), "420");
    EXPECT_EQ(owned(3), 420);
    tapOn("Button_Close_Normal");
    pass(1);
    EXPECT_EQ(stage::runningScene(), town) << "that opened it";
}

TEST_F(GoodsTest, TheNextRenewalIsAnnounced)
{
    // Neither the order in which the times are set nor their keys, 22, 1 and 13, say which comes
    // next. It has to be found by comparing the times themselves.
    const Value times = Value::record();
    for (const int hour : {21, 0, 12})
        times.set(hour + 1, {{"hour", hour}, {"minute", 0}});
    global_data::state.fields[global_data::DATA::shoptime_auto_refresh] = times;
    const struct {
        int hour, minute;
        std::string shown;
    } cases[]{{11, 59, "今日12:00"}, {12, 0, "今日21:00"}, {21, 30, "明日00:00"}};
    for (const auto& [hour, minute, shown] : cases) {
        cUserData::setServerTime(double(clocks::seconds({2015, 6, 10, hour, minute}, clocks::Zone::device)));
        // The shop is entered anew for each case, after the time has been set.
        SceneManager::tranforScene(scene_mode::shop, 0);
        EXPECT_EQ(text("Text_2"), shown);
    }
}

TEST_F(GoodsTest, JunkIsSoldAtOnce)
{
    // Together with the three kinds that enterWithoutJunk would take away, these make seven: five
    // are offered now, and two are left for the next visit.
    for (const int junk : {401002, 401003, 401005, 401006})
        server.user("1")->give(junk, 1);
    enter(SHOP_TYPE::jrv);
    look("shop-junk");
    EXPECT_EQ(stage::runningScene()->get<Widget>("Panel").children().size(), 5u) << "as many as have room";
    const int gold = owned(1), worth = Value(text("Panel_Sold/Text_2")).integer();
    // The first attempt fails at the server. The offer must stay open so that it can be repeated,
    // and the gold must come in once.
    server.next({.fail = 1});
    tapOn("Button_upgrade_0");
    closeAlert();
    tapOn("Button_upgrade_0");
    EXPECT_FALSE(isOpen("Button_upgrade_0"));
    EXPECT_EQ(owned(1), gold + worth);
    EXPECT_EQ(cUserData::user().gold, gold + worth);

    tapOn("Button_Close_Normal");
    pass(1);
    enter(SHOP_TYPE::jrv);
    EXPECT_EQ(stage::runningScene()->get<Widget>("Panel").children().size(), 2u) << "the others";
    // Closing the offer sells nothing, so the gold stays at what the first sale brought.
    tapOn("Panel_Sold/Button_Close");
    EXPECT_FALSE(isOpen("Button_upgrade_0"));
    EXPECT_EQ(owned(1), gold + worth);
}

// Events sell for things, too, and their popup looks different.
TEST_F(GoodsTest, ThingsCanBeThePrice)
{
    server.user("1")->give(406015, 2);
    const int balls = server.user("1")->count(406015);
    // The balls were given on the server, and the client compares the price with what it knows, so
    // it asks for the items first.
    Actions::ItemInfoReq();
    int bought = 0;
    const Value goods = Value::record();
    // Opens the popup with the balls as the price and presses its button at once. The function
    // that is passed counts the purchases that go through.
    const auto open = [&](int cost) {
        SceneManager::openLayer("shop_item_info_layer",
            {{"id", 403001}, {"price_type", 406015}, {"price", cost}, {"item_num", 1}, {"linked_obj", goods},
                {"compact", false}},
            [&](const Value&) { ++bought; });
        tapOn("chr_Confirm_Buy/Button_upgrade");
    };
    // One more than he has is refused, and the popup stays until it is closed. Exactly as many as
    // he has are enough: the count of 1 below also shows that the refused attempt didn't call the
    // function.
    open(balls + 1);
    look("shop-compact");
    EXPECT_EQ(toast(), "道具不足");
    tapOn("Button_back");
    open(balls);
    EXPECT_EQ(bought, 1);
    EXPECT_FALSE(isOpen("chr_Confirm_Buy"));
}
