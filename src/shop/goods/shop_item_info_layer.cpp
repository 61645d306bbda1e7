/*
 * Describes one thing on sale and passes the user's wish to buy it back to the caller. The
 * constructor draws what stays fixed, while showState draws price, number owned and the buy
 * button, and runs again after a purchase. buy calls onBuy, which does the actual buying, then has
 * the state read anew and closes the popup. ShopScene marks the sale in linked_obj, and that is
 * how showState learns of it.
 */
#include "shop/goods/shop_item_info_layer.h"

#include <algorithm>
#include <string>

#include "core/text.h"
#include "engine/layouts/layout.h"
#include "engine/widgets/image.h"
#include "engine/widgets/text_label.h"
#include "equipment/cell_grid.h"
#include "foundation/data/global_data.h"
#include "foundation/data/thing_ids.h"
#include "foundation/icons/icon_manager.h"
#include "foundation/screens/controls.h"
#include "foundation/screens/mylib.h"
#include "foundation/tips/tips_layer.h"
#include "foundation/user/kept.h"
#include "foundation/user/lists.h"
#include "foundation/user/role.h"
#include "protocol/actions/user.h"
#include "shop/goods/price.h"

namespace {

using SceneManager::getKeepData;
namespace currency = Actions::CURRENCY_ID;

constexpr double besideMiddle = 75; // points, of each of two buttons
constexpr double partNameScale = 0.85;
using thing_ids::christmasBall;

// One sentence for each way to pay, said when buy finds too little of it. A type without a row,
// such as another item, gives no message.
constexpr struct {
    int priceType;
    std::string_view sentence;
} shortages[]{{currency::gold, "金币不足"}, {currency::gem, "钻石不足"}, {currency::honor, "荣誉不足"},
    {christmasBall, "道具不足"}, {currency::backtoback, "巅峰币不足"}, {currency::quiz, "竞猜点不足"},
    {currency::guild, "联盟币不足"}};

constexpr struct {
    std::string_view column, text;
} attributes[]{{"rebound", "篮板 + "}, {"dunk", "灌篮 + "}, {"disturb", "干扰 + "}, {"steal", "抢断 + "},
    {"block", "盖帽 + "}, {"point2", "两分 + "}, {"point3", "三分 + "}, {"pass", "传球 + "},
    {"dribble", "运球 + "}};

// An attribute counts only if its own column is above zero, and each then grows by the same
// `value` per level: with rebound 10, value 2 and level 5 the line reads "篮板 + 20". An attribute
// at zero gets no line, whatever the level.
std::string attributesOf(const Value& equipment, double level)
{
    std::string all = "装备属性: \n";
    for (const auto& [column, text] : attributes)
        if (const double value = equipment[column].number(); value > 0)
            all += std::string(text) + text::number(value + level * equipment["value"].number()) + "\n";
    return all;
}

struct Description {
    std::string name, text;
    Colour colour{255, 255, 255};
    // Only equipment sets this; for the rest the popup shows level 1.
    int neededLevel = 1;
};

// The first kind that fits decides which table is read and how its grade becomes a colour. An id
// of no known kind gives an empty name and text, in white, at level 1.
Description describe(const Value& id, double level)
{
    using namespace IconManager;
    if (isJRVPlayer(id)) {
        const Value row = global_data::player_data[id];
        return {row["name"].text(), row["describe"].text(), player_rank_color(row["rank_id"].integer())};
    }
    if (isEquippment(id)) {
        const Value row = global_data::equip[id];
        return {row["equip"].text(), attributesOf(row, level), equipColor(row["grade"].integer()),
            row["require"].integer()};
    }
    if (isItem(id)) {
        const Value row = global_data::item[id];
        return {row["NAME"].text(), row["DESCRIBE"].text(), equipColor(row["QUALITY"].integer())};
    }
    if (isGodPiece(id)) {
        const Value row = global_data::god_component[id];
        return {row["name"].text(), "", god_equip_font_color(row["quality"].integer())};
    }
    return {};
}

// Fragments and training books have lists of their own.
double itemsOwned(const Value& id)
{
    // The first list with a positive count ends the search, so counts from different lists are
    // never added up.
    for (const Value& list : {kept::items(), getKeepData("EquipPieceInfoRes")["item_info_vec"],
             getKeepData("item.PracticeInfoRes")["item_info_vec"]})
        if (const double count = lists::countOf(list, id); count > 0)
            return count;
    return 0;
}

// Pieces of equipment are kept one by one and must be counted; the other kinds have a number on
// record. What fits none of the three tests is taken for a player, and the fragments of his role
// are given.
double owned(const Value& id)
{
    using Global_Config::getTableCell;
    if (IconManager::isEquippment(id)) {
        const Value pieces = kept::equipment();
        return double(std::count_if(pieces.begin(), pieces.end(),
            [&](const Value& piece) { return piece["equip_template_id"].number() == id.number(); }));
    }
    if (IconManager::isItem(id))
        return itemsOwned(id);
    if (IconManager::isGodPiece(id))
        return kept::sacredPiece(id)["piece_num"].number();
    return Role(getTableCell(kept::roles(), "role_template_id", id)).fragments();
}

}

ShopItemInfoLayer::ShopItemInfoLayer(const Value& offered, const SceneManager::Answer& answer)
    : BasicLayer(offered.has("compact") ? "chr_Confirm_Buy.json" : "Shop_Item_Info_Frame.json")
    , offer(offered)
    , id(offered["id"])
    , onBuy(answer)
    , buyButton(get<Widget>("Button_upgrade"))
{
    showThing();
    get<Widget>("Label_2195").setText("数量 x" + offer["item_num"].text());
    auto& currencyIcon = get<Image>("ImageView_2196");
    currencyIcon.setPicture(offer["price_type"].integer() == currency::quiz
            ? "Icon-Dice-Yellow-ip.png"
            : global_data::getCurrencyIconByType(offer["price_type"].number()));
    // The card button is a clone of the buy button, so it is made before showState, which may mark
    // the buy button as sold out and unavailable. The clone doesn't inherit that state.
    if (IconManager::isJRVPlayer(id))
        offerCard();
    get<Widget>("Button_back").onTap([this] { removeSelf(); });
    buyButton.onTap([this] { buy(); });
    showState();
}

void ShopItemInfoLayer::showThing()
{
    const auto part = layouts::get("Equipment_tmp.json");
    inMiddle(get<Widget>("ImageView_rightbg"), part);
    for (const std::string_view unused : {"Image_58", "Label_2190", "Label_name_0_0"})
        part->maybe<Widget>(unused).setVisible(false); // some packages have them

    const Description thing = describe(id, offer["level"].number());
    auto& name = part->get<TextLabel>("Label_name_1");
    name.setText(thing.name);
    IconManager::colourName(name, thing.colour);
    if (thing.name.find("部件") != std::string::npos)
        name.setScale(partNameScale);
    part->get<Widget>("Label_uselevel_0").setText(std::to_string(thing.neededLevel));
    part->get<Widget>("ImageView_equip_level_0/Label_2188").setText(thing.text);

    BagCell cell(layouts::get("backpack5by6.json"));
    cell.showIcon(id);
    mylib::coverWidgetWith(part->get<Widget>("ImageView_icon_0"), cell.root);
}

void ShopItemInfoLayer::showState()
{
    const bool isSoldOut = offer["linked_obj"]["has_buy"].truth();
    price::show(get<TextLabel>("Label_2197"), offer, isSoldOut);
    get<Widget>("Label_User_0").setText("拥有数量:");
    get<Widget>("Label_User_Name_0").setText("  " + text::number(owned(id)));
    if (isSoldOut)
        buyButton.get<Widget>("Label_13").setText("售空");
    setAvailable(buyButton, !isSoldOut);
}

// Beside the button that buys stands one that opens the player's card.
void ShopItemInfoLayer::offerCard()
{
    const auto cardButton = buyButton.clone();
    cardButton->get<Widget>("Label_13").setText("详情");
    makeLesserChoice(*cardButton);
    // Both places are reckoned from the buy button's old one, so that button must move last: from
    // x = 200 the card button goes to 125 and the buy button to 275.
    cardButton->setPosition(buyButton.position() - Vec2{besideMiddle, 0});
    buyButton.setPosition(buyButton.position() + Vec2{besideMiddle, 0});
    cardButton->setName("Button_Detail");
    cardButton->onTap([this] { SceneManager::openLayer("playertips_layer", {{"id", id}}, {}, z() + 1); });
    buyButton.parent()->add(cardButton);
}

void ShopItemInfoLayer::buy()
{
    // The test is made at the tap, as the balance may have changed since the popup was drawn.
    if (price::isAffordable(offer)) {
        onBuy({});
        showState();
        return removeSelf();
    }
    const auto* const shortage = std::ranges::find(
        shortages, offer["price_type"].integer(), [](const auto& row) { return row.priceType; });
    if (shortage != std::end(shortages))
        tips_layer::createFadeTips(shortage->sentence);
}
