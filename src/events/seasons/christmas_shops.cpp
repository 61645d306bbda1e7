/*
 * Puts goods from operations_shop on two pages of the Christmas window and sells them. Both pages
 * take their rows through offer, which picks them by what they are paid with. A tap on a cell then
 * leads through ask and buy to paid, where the pages differ: the ball page takes the price off the
 * kept items itself, while the equipment page counts purchases against a row's limit and asks for
 * the currencies anew. The handlers of the cells refer to entries of assortment, so that vector
 * must not grow after offer has filled it.
 */
#include "events/seasons/christmas_shops.h"

#include <string>

#include "core/text.h"
#include "engine/widgets/text_label.h"
#include "events/seasons/rewards.h"
#include "events/seasons/sheet_layer.h"
#include "foundation/data/global_data.h"
#include "foundation/data/table_cells.h"
#include "foundation/data/thing_ids.h"
#include "foundation/device/game_config.h"
#include "foundation/icons/icon_manager.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/screens/mylib.h"
#include "foundation/tips/tips_layer.h"
#include "foundation/user/kept.h"
#include "protocol/actions/events.h"
#include "protocol/actions/items.h"
#include "protocol/actions/team.h"
#include "protocol/actions/user.h"

namespace {

using thing_ids::christmasBall;
constexpr int currencies = 100; // have ids up to here
constexpr std::size_t ballPlaces = 6, equipmentPlaces = 10;
constexpr Colour pureGreen{0, 255, 0};
constexpr std::string_view chapterTask = "1601"; // what the chapters of the league give

constexpr std::string_view ballShopText = "1、活动期间，通关JRV联赛普通赛的一章，可获得钻石奖励。\n\n"
                                          "2、活动期间，赢下普通赛还可获得圣诞篮球，可在这里兑换礼物。";

// Asks again for the one list the goods belong to, since a purchase changes it. Goods of none of
// these three kinds lead to no request.
void refreshInventory(const Value& goods)
{
    if (IconManager::isEquippment(goods))
        Actions::EquipInfoReq();
    else if (IconManager::isItem(goods))
        Actions::ItemInfoReq();
    else if (IconManager::isJRVPlayer(goods))
        Actions::RoleInfoReq();
}

}

// --- what both shops do

ChristmasShopPage::ChristmasShopPage(ChristmasLayer& shownIn, std::string_view layout)
    : EventPage(layout)
    , window(shownIn)
{
}

// What the page has no place for isn't on sale.
void ChristmasShopPage::offer(bool forItems, std::size_t places)
{
    assortment.reserve(places); // cells keep references to their goods
    for (const auto& [id, row] : global_data::inOrder(global_data::operations_shop)) {
        // Price types up to 100 are currencies and those above are items: a row with 100 goes to
        // the equipment page, one with 101 to the ball page. The check of the size also keeps
        // emplace_back within the reserved room, without which the references in the handlers
        // would dangle.
        if ((row["price_type"].integer() > currencies) != forItems || assortment.size() == places)
            continue;
        // Cells are numbered from 1, and the size is read before the new entry is added, so the
        // first goods land in Item_Background_1.
        auto& cell = get<Widget>("Item_Background_" + std::to_string(assortment.size() + 1));
        show(assortment.emplace_back(Goods{id, row, Value::record(), &cell}));
    }
}

void ChristmasShopPage::show(const Goods& goods)
{
    auto& icon = goods.cell->get<Widget>("Icon_Background");
    IconManager::loadItem(icon, goods.row["item_id"]);
    icon.onTap([this, &goods] { ask(goods); });
    goods.cell->get<Widget>("Text_Price").setText(goods.row["total_price"].text());
    goods.cell->get<Image>("Image_Price")
        .setPicture(global_data::getCurrencyIconByType(goods.row["price_type"].number()));
}

void ChristmasShopPage::ask(const Goods& goods)
{
    const Value offered{{"id", goods.row["item_id"]}, {"price_type", goods.row["price_type"]},
        {"price", goods.row["total_price"]}, {"item_num", goods.row["num"]}, {"linked_obj", goods.state},
        {"compact", game_config::IS_XMAS_VERSION}};
    SceneManager::openLayer(
        "shop_item_info_layer", offered, [this, &goods](const Value&) { buy(goods); }, window.z());
}

// Nothing is marked as bought or paid unless the request succeeds.
void ChristmasShopPage::buy(const Goods& goods)
{
    if (Actions::BuyXmasItemReq(goods.id))
        paid(goods);
}

// --- for balls

BallShopPage::BallShopPage(ChristmasLayer& shownIn)
    : ChristmasShopPage(shownIn, "chr_Activitie_Ball_Shop.json")
{
    get<Widget>("Text").setText(ballShopText);
    get<Widget>("Button_Check_Reward").onTap([this] { window.openPopup(chapterRewards); });
    showBalls();
    offer(true, ballPlaces);
}

void BallShopPage::showBalls()
{
    get<Widget>("Background_Ball/Text_Ball").setText(text::number(kept::itemCount(christmasBall)));
}

void BallShopPage::paid(const Goods& goods)
{
    tips_layer::createFadeTips("购买成功", pureGreen);
    // The price type is an item's id here, as offer(true, ...) lets no currency through. The kept
    // count has to be lowered before showBalls, which reads it from there.
    kept::changeItemCount(goods.row["price_type"], -goods.row["total_price"].number());
    showBalls();
    refreshInventory(goods.row["item_id"]);
}

std::shared_ptr<Node> BallShopPage::chapterRewards()
{
    auto sheet = std::make_shared<SheetLayer>("Check_Reward.json", "title",
        "活动期间通关JRV联赛普通赛可获得如下对应奖励，奖励将以邮件形式发送到邮箱");
    const Value task = global_data::operations_task[chapterTask];
    // Lists of the table count from 1, like the lines of the layout. The sheet ends with whichever
    // is shorter, the task's entries or the lines it has room for.
    for (std::size_t n = 1; n <= task["Num_id"].size(); ++n) {
        const auto* const line = sheet->find<Widget>("Pass_Level_" + std::to_string(n));
        if (!line)
            break;
        line->get<Widget>("Label").setText(task["Details"].at(n).text());
        line->get<Widget>("Label_num").setText("x" + task["Diamond"].at(n).text());
    }
    return sheet;
}

// --- for gold and diamonds

EquipmentShopPage::EquipmentShopPage(ChristmasLayer& shownIn)
    : ChristmasShopPage(shownIn, "chr_Activitie_Equipment.json")
{
    // Has to be filled before showState runs below, which compares these counts with the limits.
    // Goods without a record count as bought 0 times.
    for (const Value& record : SceneManager::getKeepData("OptShopInfoRes"))
        bought[record["key"].integer()] = record["value"].integer();
    offer(false, equipmentPlaces);
    for (const Goods& goods : assortment)
        showState(goods);
}

// With a limit of 3, counts of 0 to 2 leave the cell alone and the third purchase turns its price
// into the sold-out mark.
void EquipmentShopPage::showState(const Goods& goods)
{
    if (bought[goods.id] < goods.row["times"].integer())
        return;
    goods.state.set("has_buy", true);
    auto& price = goods.cell->get<TextLabel>("Text_Price");
    price.setText("售空");
    price.setColour(mylib::redColor);
}

void EquipmentShopPage::paid(const Goods& goods)
{
    tips_layer::createFadeTips("购买成功", mylib::greenColor);
    // Counted before showState, so that the last permitted purchase shows as sold out at once.
    ++bought[goods.id];
    showState(goods);
    refreshInventory(goods.row["item_id"]);
    Actions::currencyReq();
}
