/*
 * Finds what the user may as well sell, shows it in a row on a panel and sells the row with one
 * tap. showAutoSellLayer asks for the items first and makes a layer just when junk is among them.
 * The constructor then fills `shown` cell by cell; this one list gives the next cell's place and
 * is what sell sends.
 */
#include "shop/goods/junk_sale_layer.h"

#include "core/text.h"
#include "engine/layouts/layout.h"
#include "foundation/data/global_data.h"
#include "foundation/icons/icon_manager.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/screens/game_common.h"
#include "foundation/user/kept.h"
#include "protocol/actions/items.h"
#include "protocol/actions/user.h"

namespace {

constexpr double gap = 10;
constexpr Vec2 first{5, 20}; // the first cell's lower left corner

// Junk is whatever has a positive auto_sale in the item table. The list gets copies, so the layer
// works on records of its own.
Value junk()
{
    const Value all = Value::list();
    for (const Value& item : kept::items())
        if (global_data::item[item["item_template_id"]]["auto_sale"].number() > 0)
            all.push(item.copy());
    return all;
}

}

void JunkSaleLayer::showAutoSellLayer()
{
    kept::askItems();
    // The junk is gathered in here, after the items have been asked for; with none there is a null
    // node in place of a layer.
    const auto offer = []() -> std::shared_ptr<Node> {
        const Value all = junk();
        return all.empty() ? nullptr : std::make_shared<JunkSaleLayer>(all);
    };
    SceneManager::openLayer(offer, heights::popup);
}

JunkSaleLayer::JunkSaleLayer(const Value& things)
    : BasicLayer("JRV_Shop_Sold.json")
{
    const double room = get<Widget>("Panel").size().width,
                 step = layouts::get("JRV_Shop_Sold_Equip.json")->size().width + gap;
    double gold = 0;
    for (const Value& item : things) {
        // With cells 90 wide the left edges lie at 5, 105 and 205, so a panel 200 wide takes two;
        // the third is neither shown nor counted in the gold.
        if (first.x + step * double(shown.size()) > room)
            break;
        showThing(item);
        gold += global_data::item[item["item_template_id"]]["GOLD"].number() * item["item_count"].number();
    }
    get<Widget>("Text_2").setText(text::number(gold));
    get<Widget>("Button_upgrade_0").onTap([this] { sell(); });
    get<Widget>("Button_Close").onTap([this] { removeSelf(); });
}

void JunkSaleLayer::showThing(const Value& item)
{
    const auto cell = layouts::get("JRV_Shop_Sold_Equip.json");
    const Value id = item["item_template_id"];
    auto& icon = cell->get<Widget>("Equipment_Icon");
    IconManager::setVisible(icon, true);
    IconManager::loadItem(icon, id);
    icon.get<Widget>("Account_0").setText(text::format("X%d", {item["item_count"]}));
    cell->get<Widget>("Label").setText(global_data::item[id]["NAME"].text());
    cell->setAnchor({0, 0});
    // The item must not be in `shown` yet: the size is the number of cells to the left of this
    // one.
    cell->setPosition(first.x + (cell->size().width + gap) * double(shown.size()), first.y);
    get<Widget>("Panel").add(cell);
    shown.push(item);
}

void JunkSaleLayer::sell()
{
    if (!Actions::SellGarbageReq(shown))
        return;
    Actions::currencyReq(Value::list());
    removeSelf();
    game_common::updateItemInfoRes(shown);
}
