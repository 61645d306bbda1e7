/*
 * Runs a shop of one of six kinds: a grid of goods, a head with the balance, and a change of goods
 * that is free or paid for. ShopInfoRes must be kept before the scene is made, since the
 * constructor draws from it. A tap leads through showDetail and detailOf to the popup, whose
 * answer calls buy; this asks the server, marks the record as sold and redraws the prices. refresh
 * puts the new list into `renewed`, which then outranks the one in ShopInfoRes when detailOf looks
 * up a cell.
 */
#include "shop/goods/shop_scene.h"

#include <algorithm>
#include <array>
#include <string>

#include "core/clock.h"
#include "core/text.h"
#include "engine/layouts/layout.h"
#include "engine/widgets/image.h"
#include "foundation/data/global_data.h"
#include "foundation/data/guide_ids.h"
#include "foundation/icons/icon_manager.h"
#include "foundation/popups/ui_property.h"
#include "foundation/scenes/price_question.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/screens/game_common.h"
#include "foundation/screens/mylib.h"
#include "foundation/tips/tips_layer.h"
#include "foundation/user/kept.h"
#include "foundation/user/lists.h"
#include "foundation/user/user_data.h"
#include "protocol/actions/items.h"
#include "protocol/actions/rivals.h"
#include "protocol/actions/shops.h"
#include "protocol/actions/team.h"
#include "protocol/actions/user.h"
#include "shop/goods/junk_sale_layer.h"
#include "shop/goods/price.h"
#include "tutorial/guide_manager.h"
#include "tutorial/new_guide_manager.h"

using sceneShop::SHOP_TYPE;

namespace {

constexpr int abreast = 4, rowsInView = 2;
constexpr double mostOfAnItem = 999;
constexpr double untilPricesChange = 0.1; // seconds after a balance has

// How the shops differ, in the order of SHOP_TYPE.
struct Shop {
    int currency = 0; // whose balance is shown; 0 for none
    bool hasFreeRefreshes = false, hasPlayers = false;
    std::string_view icon = {}, title = {}, currencyIcon = {}; // those of the layout when empty
};
// shopOf indexes this by the number of the kind, and at() throws for one beyond the last row.
// Fields left out keep their defaults, as all do in the second row.
constexpr std::array<Shop, 6> shops{{
    {.hasFreeRefreshes = true, .icon = "JRV-Store-Icon-ip.png", .title = "JRV-Store-ArtText-Title-ip.png"},
    {},
    {.currency = Actions::CURRENCY_ID::honor, .hasPlayers = true},
    {.currency = Actions::CURRENCY_ID::backtoback,
        .hasPlayers = true,
        .icon = "Back-To-Back-Icon-ip.png",
        .title = "Peakedness-Shop-ArtText-Title-ip.png",
        .currencyIcon = "Icon-Back-To-Back-ip.png"},
    {.currency = Actions::CURRENCY_ID::quiz,
        .hasFreeRefreshes = true,
        .icon = "JRV-Store-Icon-ip.png",
        .title = "Guess-Store-ArtText-Title-ip.png"},
    {.currency = Actions::CURRENCY_ID::guild,
        .icon = "JRV-Store-Icon-ip.png",
        .title = "Alliance-Store-ArtText-Title-ip.png",
        .currencyIcon = "Icon-Conference-Currency-Liveness-ip.png"},
}};

const Shop& shopOf(SHOP_TYPE kind)
{
    return shops.at(std::size_t(kind));
}

Value shopInfo()
{
    return SceneManager::getKeepData("ShopInfoRes");
}

int refreshesMade()
{
    return shopInfo()["refresh_cnt"].integer();
}

int freeRefreshes()
{
    return shopInfo()["free_cnt_left"].integer();
}

// What the next change of goods costs. The count made so far is raised by one: after two changes
// the price is that of the third. While free ones are left the count doesn't matter.
double refreshPrice()
{
    return freeRefreshes() > 0
        ? 0
        : global_data::diamondBuyingCost(refreshesMade() + 1, global_data::shopRefresh);
}

int guildLevel()
{
    return kept::guildBrief()["lv"].integer();
}

// The server renews all goods at these times of the day. They are numbers like 1830.
std::string nextRenewal()
{
    std::vector<int> times;
    for (const Value& row : global_data::shoptime_auto_refresh)
        times.push_back(row["hour"].integer() * 100 + row["minute"].integer());
    if (times.empty())
        return "";
    std::ranges::sort(times);
    const clocks::Date date = clocks::date(std::int64_t(cUserData::serverNow()), clocks::Zone::device);
    const int now = date.hour * 100 + date.minute;
    // This finds the first time strictly after now. With 900, 1230 and 2100, at 12:30 it is 2100,
    // today; at 22:00 none is left, so it wraps to 900, which is less than 2200 and therefore
    // tomorrow. The wrap needs a sorted list that isn't empty.
    const auto later = std::ranges::upper_bound(times, now);
    const int next = later == times.end() ? times.front() : *later;
    return text::format("%s%02d:%02d", {now <= next ? "今日" : "明日", next / 100, next % 100});
}

// The first equipment and the first player that he can recruit are announced. All that others read of the
// thing is asked for anew.
void receive(const Value& id)
{
    if (IconManager::isEquippment(id)) {
        if (NewGuideManager::isNew(guide_ids::firstEquipment))
            NewGuideManager::open(guide_ids::firstEquipment, id);
        Actions::EquipInfoReq();
    } else if (IconManager::isItem(id)) {
        // ShopItemInfoLayer looks for an item in three lists, so all three are asked for,
        // whichever of them holds the thing.
        Actions::ItemInfoReq();
        Actions::EquipPieceInfoReq();
        Actions::PracticeInfoReq();
    } else if (IconManager::isGodPiece(id))
        Actions::GodEquipCenterInfoReq();
    else if (IconManager::isJRVPlayer(id)) {
        NewGuideManager::offerNewCard(id);
        Actions::RoleInfoReq();
    }
}

}

ShopScene::ShopScene(const Value& type)
    : BasicScene("sceneShop")
    , kind(SHOP_TYPE(type.integer()))
    , layer(make<BasicLayer>("Honour_Shop.json"))
    , list(layer.get<ScrollView>("ScrollView"))
    , label_honor(layer.get<Widget>("Shop_Frame/Honour_Number"))
    , pattern(layouts::get("Honour_Shop_Goods.json"))
{
    cUIProperty::createUserPropertyOn(layer);
    layer.maybe<Widget>("Background_Shadow").setVisible(false); // some packages have it
    showHead();
    showFreeRefreshes();
    updateHonor();
    recreateItemList(shopInfo()["item_list"]);

    layer.get<Widget>("Button_Stage_Normal").onTap([this] { offerRefresh(); });
    auto& players = layer.get<Widget>("Button_Stage_Normal_0");
    players.setVisible(shopOf(kind).hasPlayers);
    players.onTap([] { SceneManager::openLayer("honorShopPlayerViewLayer"); });
    auto& closeButton = layer.get<Widget>("Button_Close_Normal");
    closeButton.onTap([this] { close(); });
    GuideManager::offer("sceneShop.closeButton", closeButton);
    if (kind == SHOP_TYPE::quiz)
        sceneShop::isEnterQuizShop() = true;
}

// --- what stands around the goods

void ShopScene::showHead()
{
    const Shop& own = shopOf(kind);
    const auto& frame = layer.get<Widget>("Shop_Frame");
    const auto show = [&](std::string_view widget, std::string_view picture) {
        if (!picture.empty())
            frame.get<Image>(widget).setPicture(picture);
    };
    show("Honour_Store_Icon", own.icon);
    show("Honour_Store_ArtText_Title", own.title);
    show("Honour_Icon", own.currencyIcon);
    const bool inDice = kind == SHOP_TYPE::quiz;
    for (const std::string_view part : {"Slice9_Data_Background", "Honour_Number"})
        frame.get<Widget>(part).setVisible(own.currency > 0);
    frame.get<Widget>("Honour_Icon").setVisible(own.currency > 0 && !inDice);
    frame.get<Widget>("Dice_Icon").setVisible(inDice);
    frame.get<Widget>("Text_2").setText(nextRenewal());
}

void ShopScene::showFreeRefreshes()
{
    auto& prompt = layer.get<Widget>("Slice9_Store_Prompt_Show_Background");
    prompt.setVisible(shopOf(kind).hasFreeRefreshes);
    prompt.get<Widget>("Label_02").setText(std::to_string(freeRefreshes()));
}

void ShopScene::updateHonor()
{
    if (const int currency = shopOf(kind).currency)
        label_honor.setText(text::number(cUserData::balance(currency)));
}

void ShopScene::refleshAllItemStatus()
{
    updateHonor();
    for (const auto& cell : cells)
        cell->showPrice();
}

void ShopScene::updateUI(std::string_view event, const Value&)
{
    // Goods told anew replace those of the last refresh, so detailOf has to turn to ShopInfoRes
    // again. A changed balance may alter what is affordable, hence the redraw of all prices.
    if (event == "toldAnew")
        renewed = {};
    else if (event == "currencyChanged")
        after(untilPricesChange, [this](const Tick&) { refleshAllItemStatus(); });
}

// --- the goods

// The scene itself would offer once more to sell what the user has no use for.
bool ShopScene::showAnew()
{
    showFreeRefreshes();
    // The place must be read before the list is rebuilt, because recreateItemList jumps to the
    // top.
    const double place = list.percentY();
    recreateItemList(shopInfo()["item_list"]);
    list.jumpTo({.y = place});
    return true;
}

// In the guild's shop those come first that the guild has unlocked first.
void ShopScene::recreateItemList(const Value& goods)
{
    const Value sorted = kind == SHOP_TYPE::guild ? mylib::sorted(goods,
                             [](const Value& a, const Value& b) {
                                 return a["unlock_level"].number() < b["unlock_level"].number();
                             })
                                                  : goods;
    const Size view = list.size(), cell = pattern->size();
    // The gap is what two rows leave of the view's height, split in three. With a view of 820 by
    // 460 and cells of 180 by 200 it is 20, so a column takes 200 and a row 220.
    const double gap = (view.height - rowsInView * cell.height) / (rowsInView + 1), column = cell.width + gap,
                 row = cell.height + gap;
    // Rounds up: nine goods give (9 + 3) / 4 = 3 rows, and in the same example an inner height of
    // 3 * 220 + 20 = 680.
    const int rows = (int(sorted.size()) + abreast - 1) / abreast;
    cells.clear();
    list.removeChildren();
    list.setInnerSize({view.width, rows * row + gap});
    list.jumpTo({.y = 0});
    int n = 0;
    for (const Value& thing : sorted) {
        GoodsCell& made = *cells.emplace_back(std::make_unique<GoodsCell>(pattern->clone(), thing));
        made.root->setAnchor({0, 0});
        // Columns are measured from the right edge, rows from the top. In that example n = 5 is
        // the second cell of the second row: x = 820 - 3 * 200 = 220, y = 680 - 2 * 220 = 240.
        made.root->setPosition(
            view.width - (abreast - n % abreast) * column, list.innerSize().height - (n / abreast + 1) * row);
        list.add(made.root);
        offer(made);
        ++n;
    }
}

void ShopScene::offer(GoodsCell& cell)
{
    if (kind == SHOP_TYPE::quiz)
        cell.priceInDice();
    const int needed = cell.goods["unlock_level"].integer();
    // Levels bind only in the guild's shop, and one equal to the guild's is open: at level 4 a
    // thing that needs 5 is locked. The tap keeps the record and not the cell, for cells are
    // destroyed when the list is rebuilt.
    if (kind != SHOP_TYPE::guild || needed <= guildLevel())
        return cell.root->onTap([this, goods = cell.goods] { showDetail(goods); });
    cell.lock(needed);
    cell.root->onTap([] { tips_layer::createFadeTips("联盟等级不足"); });
}

void ShopScene::showDetail(const Value& goods)
{
    SceneManager::openLayer([this, goods] { return detailOf(goods); });
}

// None when others are on sale in their place, as after midnight.
std::shared_ptr<Node> ShopScene::detailOf(const Value& goods)
{
    // Finds the cell's present record by cell_id and goes on only if it still holds the tapped
    // thing. Price, number and purchase then come from that record, not from the one tapped.
    const Value told = shopInfo()["item_list"], id = goods["item_id"],
                now = Global_Config::getTableCell(renewed ? renewed : told, "cell_id", goods["cell_id"]);
    if (!(now["item_id"] == id))
        return nullptr;
    return SceneManager::createLayer("shop_item_info_layer",
        {{"id", id}, {"price_type", now["price_type"]}, {"price", now["price"]}, {"linked_obj", now},
            {"item_num", now["item_num"]}},
        [this, now](const Value&) { buy(now); });
}

void ShopScene::buy(const Value& goods)
{
    const Value id = goods["item_id"];
    // The whole pack must fit: with 994 held, five more make 999 and pass; with 995 they don't.
    if (kept::itemCount(id) + goods["item_num"].number() > mostOfAnItem)
        return mylib::showAlert("该物品已经达到上限，请处理后再进行操作！");
    if (IconManager::isEquippment(id) && cUserData::user().bag_flag)
        return mylib::showAlert("装备已经达到上限，请处理后再进行操作！");
    if (goods["has_buy"]) {
        mylib::showAlert("该商品已经售空");
        return refleshAllItemStatus();
    }
    if (!price::isAffordable(goods))
        return mylib::showAlert("资金不足");
    if (!Actions::ShopBuyItemReq(int(kind), goods["cell_id"]))
        return;
    // The mark must be set before the redraw, since showPrice reads it from the record. A failed
    // request has returned above and leaves the record as it was.
    goods.set("has_buy", true);
    refleshAllItemStatus();
    receive(id);
}

// --- new goods

void ShopScene::offerRefresh()
{
    // The text is made by a function, so its numbers are those of the moment it is called. With
    // free changes left it names a price of 0 and how many remain; otherwise the price and how
    // many were made.
    const auto question = [] {
        const int free = freeRefreshes();
        return text::format(free > 0
                ? "更换新一批需要消耗\n[fdc300]%d[-]钻石 是否需要?\n(今天剩余免费刷新次数[FF0000]%d[-]次)"
                : "更换新一批需要消耗\n[fdc300]%d[-]钻石 是否需要?\n(今天已刷新[FF0000]%d[-]次)",
            {refreshPrice(), free > 0 ? free : refreshesMade()});
    };
    price_question::ask(question, [this] { refresh(); });
}

void ShopScene::refresh()
{
    // The diamonds are checked first, so that a user who is short of them sends no request.
    if (!game_common::checkGemSufficence(refreshPrice()) || !Actions::RefreshListReq(int(kind)))
        return;
    const Value reply = SceneManager::getKeepData("RefreshListRes");
    // refreshPrice builds on this count, so the next price follows from the reply. The new goods
    // go to `renewed` alone; item_list in ShopInfoRes stays as it was.
    shopInfo().set("refresh_cnt", reply["refresh_cnt"]);
    renewed = reply["item_list"];
    recreateItemList(renewed);
    // The free count is lowered here, from 2 to 1 for instance, and stays at 0 once there. It has
    // to happen before showFreeRefreshes writes it out.
    if (const int free = freeRefreshes(); free > 0)
        shopInfo().set("free_cnt_left", free - 1);
    showFreeRefreshes();
    mylib::showAlert("刷新成功");
}

// --- coming and going

void ShopScene::onEnter()
{
    using GuideManager::mode;
    BasicScene::onEnter();
    if (kind != SHOP_TYPE::quiz
        && (GuideManager::isSection(mode::shop) || GuideManager::isGuide(mode::honor)))
        GuideManager::guideScript();
    JunkSaleLayer::showAutoSellLayer();
}

void ShopScene::close()
{
    using GuideManager::mode;
    // This kind leaves by a change to the main scene; the others go back to the scene they were
    // opened from.
    if (kind == SHOP_TYPE::jrv)
        return SceneManager::tranforScene(scene_mode::main);
    SceneManager::popScene();
    if (kind != SHOP_TYPE::quiz && GuideManager::isSection(mode::honor))
        GuideManager::guideFinish(mode::seven_finish);
}
