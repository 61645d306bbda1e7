/*
 * Sells packs and props for diamonds on two tabs that share one scroll view. Packs come from the
 * shop_vip table and props from the kept DiamondShopInfoRes; the rows of a tab are made when it is
 * shown and has none yet. A purchase checks the diamonds, asks the server, and only after success
 * changes the row and tells what has been gained. Purchases of props are counted in the kept
 * answer itself, and the limits and prices of the rows are worked out from that count.
 */
#include "shop/vip_shop.h"

#include <algorithm>
#include <array>
#include <string>
#include <utility>

#include "core/text.h"
#include "engine/layouts/layout.h"
#include "foundation/data/global_data.h"
#include "foundation/data/thing_ids.h"
#include "foundation/icons/icon_manager.h"
#include "foundation/popups/ui_property.h"
#include "foundation/screens/mylib.h"
#include "foundation/tips/tips_layer.h"
#include "foundation/user/kept.h"
#include "foundation/user/lists.h"
#include "foundation/user/user_data.h"
#include "protocol/actions/shops.h"
#include "protocol/actions/user.h"
#include "tutorial/new_guide_manager.h"

namespace {

constexpr int packsTab = 1, propsTab = 2;
constexpr double rowGap = 4;
constexpr int packPlaces = 5; // for the things in a pack
constexpr std::array quizTickets{thing_ids::christmasQuizTicket, thing_ids::quizTicket};
constexpr std::size_t firstScreen = 3; // offers that are seen without scrolling

// Values of an offer's item_type. All others are sold only as often as the user's VIP level allows.
constexpr int unlimited = 0; // always at the first price
constexpr int dearest = 2;   // beyond the limit at the last price

bool isSoldWithoutEnd(const Value& offer)
{
    const int kind = offer["item_type"].integer();
    return kind == unlimited || kind == dearest;
}

// The list begins with VIP 0. Levels that it doesn't know have the rights of its last one.
int allowedToday(const Value& offer, int vipLevel)
{
    // Places count from 1, so VIP 0 reads place 1. With the limits 1, 2, 3 a user on VIP 1 may buy
    // 2, and one on VIP 7 gets min(8, 3) = 3, the last place, and so may buy 3.
    const Value limits = offer["vip_limit"];
    return limits.at(std::min(std::size_t(vipLevel) + 1, limits.size())).integer();
}

// The price goes up with each purchase of the day and stays at the last one. With the prices 10,
// 20, 30 and one bought, the next costs 20; after five it is min(6, 3) = 3, so 30. An unlimited
// offer costs 10 each time. A dearest one whose limit is 1 jumps from 10 straight to 30.
double nextPrice(const Value& offer, int vipLevel, int bought)
{
    const Value prices = offer["item_prices"];
    const int kind = offer["item_type"].integer();
    std::size_t number = std::size_t(bought) + 1;
    if (kind == unlimited)
        number = 1;
    else if (kind == dearest && bought >= allowedToday(offer, vipLevel))
        number = prices.size();
    return prices.at(std::min(number, prices.size()))["value"].number();
}

bool isQuizTicket(const Value& offer)
{
    return std::ranges::find(quizTickets, offer["item_id"].integer()) != quizTickets.end();
}

// Besides answering, it shows the user a tip when he has too few. The buyers call it before their
// request, so that the server isn't asked in vain.
bool hasDiamonds(double price)
{
    if (cUserData::diamonds() >= price)
        return true;
    tips_layer::createFadeTips("钻石不足，赶紧去购买吧");
    return false;
}

void showReward(const Widget& row, int place, const Value& id, const Value& count)
{
    auto& icon = row.get<Widget>("Icon_Background_" + std::to_string(place));
    // The layout has a fixed number of icons, and those without a thing are hidden. A count of 1
    // isn't written out.
    icon.setVisible(bool(id));
    if (!id)
        return;
    IconManager::loadItem(icon, id);
    tips_layer::explainWhileHeld(icon, id);
    auto& account = icon.get<Widget>("Account");
    account.setVisible(count.number() > 1);
    account.setText("x" + count.text());
}

// How often each offer has been bought today, as the server has told it and as purchases have changed it
// since: a new day has begun when it is told otherwise.
Value purchases()
{
    // countPurchase() writes through what is returned here, so it has to be the kept list and not
    // a copy of it. If the answer has no list, an empty one is put in first, to have something to
    // add to.
    const Value info = SceneManager::getKeepData("DiamondShopInfoRes");
    if (!info.has("data_list"))
        info.set("data_list", Value::list());
    return info["data_list"];
}

Value purchasesOf(const Value& offer)
{
    return Global_Config::getTableCell(purchases(), "key", offer["id"]);
}

int boughtToday(const Value& offer)
{
    return purchasesOf(offer)["value"].integer();
}

// An offer that hasn't been bought today may have no entry yet. The first purchase then adds one
// with the value 1, and later ones raise it.
void countPurchase(const Value& offer)
{
    if (const Value known = purchasesOf(offer))
        known.set("value", known["value"].integer() + 1);
    else
        purchases().push({{"key", offer["id"]}, {"value", 1}});
}

void markBought(const Widget& row)
{
    auto& button = row.get<Widget>("Button_Buy");
    button.get<Widget>("Button_Text_01").setText("已购买");
    setAvailable(button, false);
}

void tellRewards(const Value& rewards)
{
    tips_layer::createGetCodeTips(rewards);
    Actions::currencyReq(Value::list());
}

// The first player's card among the rewards may be one that the user can sign now.
void offerNewCard(const Value& rewards)
{
    for (const Value& reward : rewards)
        if (const Value id = reward["res_id"]; global_data::player_data[id])
            return NewGuideManager::offerNewCard(id);
}

}

// The wish true stands for quiz tickets and opens the props, "packs" opens the packs, and anything
// else the props. A negative VIP level is raised to 0, because allowedToday() turns the level into
// a place in a list.
VipShop::VipShop(const Value& wanted, SceneManager::Answer tellClosed)
    : BasicLayer("Diamond_Shop.json")
    , forQuizTickets(wanted == Value(true))
    , onClose(std::move(tellClosed))
    , vipLevel(std::max(0, kept::vipLevel()))
    , sview(get<ScrollView>("ScrollView"))
    , tabs({&get<Widget>("BackGround/Panel_Cut_Page/Check_Box_01"),
               &get<Widget>("BackGround/Panel_Cut_Page/Check_Box_02")},
          [this](int tab) { showPage(tab); })
{
    get<Widget>("Button_Close").onTap([this] { close(); });
    get<Widget>("Button_Receive").onTap([this] { openRecharge(); });
    tabs.choose(wanted == Value("packs") ? packsTab : propsTab);
    // Making the props may have found where the quiz tickets are. The jump has to come after the
    // tab is chosen, since showPage() itself goes back to the start.
    if (scrollToPercent > 0)
        sview.jumpTo({.y = scrollToPercent});
}

void VipShop::close()
{
    removeSelf();
    // The opener is told only if a quiz ticket was bought in a shop that was opened for them;
    // buyOffer() sets needCallback then.
    if (onClose && needCallback)
        onClose({});
}

void VipShop::openRecharge()
{
    cUIProperty::openChargeLayer();
    close();
}

void VipShop::showPage(int tab)
{
    Rows& shown = tab == packsTab ? VipList : DaojuList;
    if (shown.empty() && tab == packsTab)
        createVIP();
    else if (shown.empty())
        createDaoju();
    // The rows of both tabs stay in the same scroll view, so those of the other tab must be hidden
    // before the lines are laid out.
    for (const Rows* const rows : {&VipList, &DaojuList})
        for (const auto& row : *rows)
            row->setVisible(rows == &shown);
    sview.lineUp(rowGap);
    sview.jumpTo({.y = 0});
}

// --- packs

void VipShop::createVIP()
{
    // The number of a pack is its row in the table, from 1. The same number goes to the server and
    // is looked up among the packs already bought.
    for (int pack = 1; pack <= int(global_data::shop_vip.size()); ++pack) {
        VipList.push_back(layouts::get("Diamond_Shop_Package_ScrollView.json"));
        sview.add(VipList.back());
        showPack(*VipList.back(), pack);
    }
}

void VipShop::showPack(Widget& row, int pack)
{
    const Value sold = global_data::shop_vip[pack];
    for (int place = 1; place <= packPlaces; ++place)
        showReward(row, place, sold["item_id"].at(std::size_t(place)), sold["num"].at(std::size_t(place)));
    row.get<Widget>("Icon_Vip_Number").setText(sold["vip_level"].text());
    row.get<Widget>("Label_Number").setText(sold["price"].text());
    auto& before = row.get<Widget>("Label_OldNumber");
    before.setText(sold["cost_price"].text());
    row.get<Widget>("Image_Line").setSize({before.size().width, 2}); // strikes it out

    auto& button = row.get<Widget>("Button_Buy");
    button.onTap([this, &row, pack] { buyPack(row, pack); });
    setAvailable(button, vipLevel >= sold["vip_level"].integer());
    // This comes after setAvailable(), so that a pack already bought stays switched off even
    // though the VIP level would allow it.
    if (Global_Config::getTableCell(SceneManager::getKeepData("VipShopInfoRes"), "key", pack))
        markBought(row);
}

void VipShop::buyPack(Widget& row, int pack)
{
    if (!hasDiamonds(global_data::shop_vip[pack]["price"].number()) || !Actions::TakeShopItemReq(pack))
        return;
    // The button is switched off at once after the server has agreed, without waiting for a new
    // VipShopInfoRes.
    markBought(row);
    const Value rewards = SceneManager::getKeepData("TakeShopItemRes");
    tellRewards(rewards);
    offerNewCard(rewards);
}

// --- props

void VipShop::createDaoju()
{
    // The highest order comes first: 30 stands above 10.
    const Value offers = mylib::sorted(SceneManager::getKeepData("DiamondShopInfoRes")["item_cfg_list"],
        [](const Value& a, const Value& b) { return a["order"].number() > b["order"].number(); });
    for (const Value& offer : offers) {
        DaojuList.push_back(layouts::get("Diamond_Shop_Prop_ScrollView.json"));
        Widget& row = *DaojuList.back();
        sview.add(DaojuList.back());
        showReward(row, 1, offer["item_id"], offer["item_number"]);
        row.get<Widget>("Label_Tittle").setText(offer["name"].text());
        row.get<Widget>("Label_Dec").setText(offer["desc"].text());
        // The offer is captured by value, as the loop's reference ends with this function. The
        // reference to the row is to the widget itself and stays good while the list grows.
        row.get<Widget>("Button_Buy").onTap([this, &row, offer] { buyOffer(row, offer); });
        showOffer(row, offer);
    }
    if (forQuizTickets)
        findQuizTickets(offers);
}

void VipShop::showOffer(const Widget& row, const Value& offer) const
{
    const int bought = boughtToday(offer);
    for (const std::string_view counter : {"Label_Buy_Times", "Label_Buy_Times_Value"})
        row.get<Widget>(counter).setVisible(!isSoldWithoutEnd(offer));
    // The count can exceed the limit, for instance 4 bought with 3 allowed; the user then sees 0
    // left and not -1.
    row.get<Widget>("Label_Buy_Times_Value")
        .setText(std::to_string(std::max(0, allowedToday(offer, vipLevel) - bought)));
    row.get<Widget>("Label_Number").setText(text::number(nextPrice(offer, vipLevel, bought)));
}

void VipShop::buyOffer(const Widget& row, const Value& offer)
{
    const int bought = boughtToday(offer);
    // Offers sold without end skip this check; for them a used up limit can only change the price.
    if (!isSoldWithoutEnd(offer) && bought >= allowedToday(offer, vipLevel)) {
        tips_layer::createFadeTips("今日不可以再买了哦！！英雄请明日再来。");
        return;
    }
    if (!hasDiamonds(nextPrice(offer, vipLevel, bought)) || !Actions::BuyItemReq(offer["id"]))
        return;
    // Counting comes before showOffer(), which reads the new count and so shows the price of the
    // next purchase and the times that are left.
    countPurchase(offer);
    showOffer(row, offer);
    tellRewards(SceneManager::getKeepData("diamond_shop.BuyItemRes"));
    if (forQuizTickets && isQuizTicket(offer))
        needCallback = true;
}

// With several kinds of them the first that isn't seen at once counts, unless the last offer is one, too.
void VipShop::findQuizTickets(const Value& offers)
{
    const std::size_t last = offers.size();
    // Of 10 offers with tickets at 2 and 6, place 2 needs no scrolling and gives 0, then 6 gives 6
    // / 10 * 100 = 60. A further one at 8 is ignored, as a position is already set, but one at 10
    // would replace it with 100.
    for (std::size_t place = 1; place <= last; ++place)
        if (isQuizTicket(offers.at(place)) && (scrollToPercent <= 0 || place == last))
            scrollToPercent = place > firstScreen ? double(place) / double(last) * 100 : 0;
}
