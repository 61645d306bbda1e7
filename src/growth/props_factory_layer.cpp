/*
 * Shows the user's bag as a grid, with the details of the chosen thing and a button that suits it.
 * `cells` and `entries` run side by side, but cells count from 0 and places from 1; `selected` is
 * a place, or 0 for none. Touches and server events both lead to showInfo(), which moves the mark
 * and sets the buttons. After a change in the bag refreshUI() has to run first, so that the place
 * is judged by the new entries and its cell exists.
 */
#include "growth/props_factory_layer.h"

#include <algorithm>
#include <string_view>

#include "core/text.h"
#include "engine/layouts/layout.h"
#include "foundation/data/global_data.h"
#include "foundation/data/thing_ids.h"
#include "foundation/effects/effects.h"
#include "foundation/icons/icon_manager.h"
#include "foundation/popups/ui_property.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/screens/controls.h"
#include "foundation/tips/tips_layer.h"
#include "foundation/user/kept.h"
#include "growth/props_sale_layer.h"
#include "growth/thing_detail.h"
#include "protocol/actions/items.h"
#include "protocol/actions/user.h"

namespace {

// Even a nearly empty bag gets 100 cells, which makes 25 rows of four.
constexpr std::size_t fewestCells = 100;
constexpr int abreast = 4;
constexpr double gap = 5; // points
constexpr Vec2 markMoved{-1, 0};

// What the user can do with it.
std::string_view buttonFor(int id)
{
    // Chests and the jersey voucher are tested first, then GP cards. Whatever is left gets the
    // selling button, even a thing without a price, for which showInfo() makes the button
    // unavailable.
    const bool isChest = thing_ids::chests.holds(id), isGPCard = thing_ids::peakCards.holds(id);
    return isChest || id == thing_ids::jerseyVoucher ? "Button_Use"
        : isGPCard                                   ? "Button_Detail"
                                                     : "Button_Sold";
}

}

PropsFactoryLayer::PropsFactoryLayer()
    : BasicLayer("Props_Information.json")
    , grid(get<ScrollView>("ScrollView_Equip"))
    , detail(inMiddle(get<Widget>("ImageView_Detail"), layouts::get("Props_Information_Detail.json")))
{
    detail->setAnchor({0.5, 0.5});
    maybe<Widget>("Image_Background_Shadow_Mask").setVisible(false);
    cUIProperty::createUserPropertyOn(*this);
    get<Widget>("Button_Close").onTap([] { SceneManager::tranforScene(scene_mode::main); });
    get<Widget>("Button_Use").onTap([this] { use(); });
    get<Widget>("Button_Detail").onTap([this] { view(); });
    get<Widget>("Button_Sold").onTap([this] { showSellLayer(); });

    // The cells have to exist before the first one is chosen, since showInfo() hangs its mark into
    // a cell. In an empty bag the same call chooses nothing and shows the hint.
    refreshUI();
    grid.jumpTo({.y = 0});
    listenToCells();
    showInfo(1);
}

// --- the cells

// There are more of them when chests have filled the bag.
void PropsFactoryLayer::makeCells()
{
    // Cells are added but never taken away: 130 things make 130 cells, and if 120 things are left
    // later, refreshUI() blanks the ten spare ones.
    const std::size_t wanted = std::max(fewestCells, entries.size());
    if (cells.size() == wanted)
        return;
    while (cells.size() < wanted) {
        const auto cell = layouts::get("Item_Icon.json");
        // The grid holds the cell; this is only a bare pointer beside it.
        cells.push_back(cell.get());
        grid.add(cell);
    }
    grid.lineUp(gap, abreast);
}

void PropsFactoryLayer::refreshUI()
{
    entries = kept::items();
    makeCells();
    for (std::size_t n = 0; n < cells.size(); ++n) {
        // Cell 0 shows entry 1. Behind the last thing the entry is empty, and the cell loses the
        // icon and count it may have had.
        const Value entry = entries.at(n + 1);
        auto& count = cells[n]->get<Widget>("Account");
        IconManager::setVisible(*cells[n], bool(entry));
        count.setVisible(bool(entry));
        if (!entry)
            continue;
        IconManager::loadItem(*cells[n], entry["item_template_id"]);
        count.setText(text::number(entry["item_count"].number()));
    }
}

// The cells themselves leave all touches to the list. Whatever the finger has done, the thing on which it is
// lifted is chosen.
void PropsFactoryLayer::listenToCells()
{
    grid.listen({
        .began = [this](const Touch& touch) { return grid.holds(touch.point); },
        .ended =
            [this](const Touch& touch) {
                // Asked again because the finger may have left the grid since the touch began; a
                // cell scrolled out of sight could otherwise be chosen.
                if (!grid.holds(touch.point))
                    return;
                // Only places with a thing are tried, so lifting the finger on a blank cell keeps
                // the selection.
                for (std::size_t place = 1; place <= entries.size(); ++place)
                    if (cells[place - 1]->holds(touch.point))
                        return showInfo(place);
            },
        .beforeSubtree = true,
    });
}

// --- the chosen thing

void PropsFactoryLayer::showInfo(std::size_t place)
{
    const Value entry = entries.at(place);
    // A place without an entry becomes 0, for which use() and showSellLayer() find nothing and do
    // nothing.
    selected = entry ? place : 0;
    // The old mark usually hangs in another cell, so it has to be taken off there before a new one
    // is made.
    if (mark)
        mark->removeSelf();
    mark = nullptr;
    const std::string_view action = entry ? buttonFor(entry["item_template_id"].integer()) : "";
    for (const std::string_view button : {"Button_Use", "Button_Detail", "Button_Sold"})
        get<Widget>(button).setVisible(button == action);
    if (entry) {
        const double price = global_data::item[entry["item_template_id"]]["GOLD"].number();
        setAvailable(get<Widget>("Button_Sold"), price > 0); // nobody buys the others
        mark = inMiddle(cells[place - 1]->get<Widget>("Panel_FX"), cFX::createSelectItem(), markMoved);
    }
    showThing(*detail, entry);
    // Comes after showThing(), which has just been given the empty entry and would otherwise
    // overwrite the hint.
    if (entries.empty()) {
        auto& description = detail->get<Widget>("Label_Equipment_Detail");
        description.setText("背包里还没有道具");
        description.setVisible(true);
    }
}

// Asks for one piece and changes nothing here; the bag follows when UseItemRes arrives.
void PropsFactoryLayer::use()
{
    if (const Value entry = entries.at(selected))
        Actions::UseItemReq(entry["item_template_id"], 1);
}

void PropsFactoryLayer::view()
{
    const Value card = entries.at(selected)["item_template_id"];
    // A card without a row in the table opens nothing.
    if (global_data::gp_player_data[card])
        SceneManager::openLayer("PlayerGPLayer", {{"item", card}}, {}, heights::overScreen);
}

void PropsFactoryLayer::showSellLayer()
{
    const Value entry = entries.at(selected);
    if (!entry)
        return;
    SceneManager::openLayer<PropsSaleLayer>(entry["item_template_id"]);
}

// --- what the server has done

void PropsFactoryLayer::updateUI(std::string_view event, const Value& data)
{
    if (event == "SellItemRes") {
        kept::setItemCount(data["item_template_id"], data["item_count"].number()); // what is left
        showChange();
    } else if (event == "UseItemRes") {
        const Value id = data["item_id"];
        if (id.number() == thing_ids::jerseyVoucher && data["err_code"].number() == 0)
            tips_layer::createFadeTips("兑换成功,请到邮箱查看!", {0, 255, 0});
        else if (id.number() == thing_ids::jerseyVoucher)
            tips_layer::createFadeTips("活动已结束!", {255, 0, 0});
        // Here the count is what has been used, not what is left as after a sale: 5 held and 1
        // used leave 4.
        kept::changeItemCount(id, -data["item_count"].number());
        // Place 8 with only 7 entries becomes 7, so that a thing received next, as the new eighth,
        // isn't chosen by accident.
        selected = std::min(selected, entries.size()); // before anything new comes behind it
        kept::receive(data["res_list"]);
        showChange();
    } else if (event == "updateItem") { // what is new stands behind the chosen thing
        showAnew();
    }
}

bool PropsFactoryLayer::showAnew()
{
    refreshUI();
    // Unlike showChange(), this turns no selection into the first thing: 0 becomes 1, and 9 of 6
    // becomes 6. The inner max keeps the upper bound at 1 for an empty bag, because std::clamp
    // needs bounds in order.
    showInfo(std::clamp<std::size_t>(selected, 1, std::max<std::size_t>(entries.size(), 1)));
    return true;
}

// The selection stays where it is, on whatever has moved up to there.
void PropsFactoryLayer::showChange()
{
    refreshUI();
    // When the last of five things goes, place 5 becomes 4. An emptied bag gives 0, so nothing is
    // chosen.
    showInfo(std::min(selected, entries.size()));
    // The item counts don't cover the currencies, so these are asked for separately.
    Actions::currencyReq(Value::list());
}
