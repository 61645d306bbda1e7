/*
 * Fills one cell of a shop's grid from the record of the thing on sale. The constructor draws
 * picture, frame, count, name and currency icon, and hides the dice and the cover of locked goods,
 * which the shop scene may then bring out through priceInDice and lock. The price alone is drawn
 * again later: showPrice reads the record anew, so a purchase noted there turns the cell to sold
 * out.
 */
#include "shop/goods/goods_cell.h"

#include <string>
#include <utility>

#include "core/text.h"
#include "engine/widgets/image.h"
#include "engine/widgets/text_label.h"
#include "foundation/data/global_data.h"
#include "foundation/icons/icon_manager.h"
#include "foundation/screens/mylib.h"
#include "shop/goods/price.h"

namespace {

constexpr double portraitScale = 0.65, portraitShift = 2; // the others are drawn as they are
constexpr std::string_view part = "部件";                 // long names end in it and get a second line for it
constexpr double partScale = 0.9, partAnchor = 0.7;

// For an id that belongs to none of the four kinds no name is looked up; the cell then says that
// the thing is unknown.
std::string nameOf(const Value& id)
{
    using namespace IconManager;
    return isEquippment(id) || isItem(id) || isGodPiece(id) || isJRVPlayer(id) ? getItemName(id) : "未知物品";
}

}

GoodsCell::GoodsCell(std::shared_ptr<Widget> cell, const Value& thing)
    : root(std::move(cell))
    , goods(thing)
{
    showThing();
    showName();
    root->get<Image>("Icon_Honour")
        .setPicture(global_data::getCurrencyIconByType(goods["price_type"].number()));
    root->get<Widget>("Icon_Dice").setVisible(false);
    root->get<Widget>("JRV_Shop_Not_Unlock_Background").setVisible(false);
    showPrice();
}

void GoodsCell::showThing()
{
    const Value id = goods["item_id"];
    const bool isPlayer = IconManager::isJRVPlayer(id);
    auto& ground = root->get<Image>("Icon_SanGuo_Soul_Background");
    if (!IconManager::isSanguoSoul(id))
        ground.setPicture("Icon-Background-ip.png");
    const auto [quality, frame, grade] = IconManager::getQuality(id);
    if (!quality.empty())
        inMiddle(ground, mylib::createSprite(quality));
    auto& border = root->get<Image>("Icon_Add_Background");
    border.setVisible(!frame.empty());
    if (!frame.empty())
        border.setPicture(frame);
    root->get<Widget>("Icon_SanGuo_Soul").setVisible(isPlayer);
    IconManager::showPieceMark(root->get<Image>("Icon_ItemPatch"), id);

    auto& picture = root->get<Image>("Icon_SanGuo_Demol_Background");
    IconManager::showPicture(picture, id);
    if (isPlayer) {
        picture.setScale(portraitScale);
        picture.setPosition(picture.position() + Vec2{0, portraitShift});
    }

    const Value count = goods["item_num"];
    auto& label = root->get<Widget>("Text_Count");
    // A single thing carries no number; two of them read "x2".
    label.setVisible(count.number() > 1);
    label.setText("x" + count.text());
}

void GoodsCell::showName()
{
    auto& label = root->get<Widget>("Text_Honour");
    std::string name = nameOf(goods["item_id"]);
    // The break goes in before the match, so "篮球鞋部件" becomes "篮球鞋" above "部件". Other names keep
    // the scale and anchor of the layout.
    if (const auto place = name.find(part); place != std::string::npos) {
        name.insert(place, "\n");
        label.setScale(partScale);
        label.setAnchor({label.anchor().x, partAnchor});
    }
    label.setText(name);
}

void GoodsCell::showPrice()
{
    price::show(root->get<TextLabel>("Text_Price"), goods, goods["has_buy"].truth());
}

void GoodsCell::lock(int guildLevel)
{
    // This only shows the cover, with "联盟等级5解锁" for level 5. The cell's tap is set by the shop
    // scene, which has to turn the user away itself.
    auto& cover = root->get<Widget>("JRV_Shop_Not_Unlock_Background");
    cover.setVisible(true);
    cover.get<Widget>("Label").setText(text::format("联盟等级%d解锁", {guildLevel}));
}

void GoodsCell::priceInDice()
{
    root->get<Widget>("Icon_Honour").setVisible(false);
    root->get<Widget>("Icon_Dice").setVisible(true);
}
