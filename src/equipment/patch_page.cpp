/*
 * Shows either fragments or training items in a grid, with the details of the chosen one beside
 * it. Both lists live in replies kept by SceneManager, and the page reads them anew each time it
 * draws. Each list has its own chosen cell, so switching between them loses neither. Server
 * replies arrive in updateUI, which corrects the kept lists and then redraws the cells, the
 * details and the buttons.
 */
#include "equipment/patch_page.h"

#include "engine/layouts/layout.h"
#include "foundation/data/global_data.h"
#include "foundation/data/guide_ids.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/user/lists.h"
#include "growth/props_sale_layer.h"
#include "growth/thing_detail.h"
#include "protocol/actions/items.h"
#include "protocol/actions/user.h"
#include "tutorial/new_guide_manager.h"

namespace {

constexpr int cellCount = 280; // more kinds are not shown
constexpr std::string_view fragmentReply = "EquipPieceInfoRes", trainingReply = "item.PracticeInfoRes";

// Gives the list inside the kept reply, so a count set through it is seen by the next drawing.
Value itemsOf(std::string_view reply)
{
    return SceneManager::getKeepData(reply)["item_info_vec"];
}

// Such a fragment is exchanged for others instead of being composed. This decides which of the two
// buttons is shown.
bool isExchangeable(const Value& fragment)
{
    return bool(global_data::fragment_exchange[fragment["item_template_id"]]);
}

}

PatchPage::PatchPage(const std::function<void(EquipTab)>& onTab, const std::function<void(int)>& onFilter)
    : BasicLayer("Patch.json")
    , boxes(*this, onTab, onFilter)
    , grid(get<ScrollView>("ScrollView_Equip"), [this](int cell) { choose(cell); })
    , detail(inMiddle(get<Node>("ImageView_Detail"), layouts::get("EqptPatch_Information_Detail.json")))
{
    get<Widget>("Button_Use").onTap([this] { compose(); });
    get<Widget>("Button_Change").onTap([this] { changePatch(); });
    get<Widget>("Button_Sold").onTap([this] { showSellLayer(); });
    get<Widget>("Button_Sold_Train").onTap([this] { showSellLayer(); });
    get<Widget>("Button_Close").onTap([] { SceneManager::tranforScene(scene_mode::main); });
}

Value PatchPage::items() const
{
    return itemsOf(training ? trainingReply : fragmentReply);
}

void PatchPage::showItems(bool trainingItems)
{
    training = trainingItems;
    get<Widget>("Image_Title_1").setVisible(training);
    get<Widget>("Image_Title").setVisible(!training);
    // The cells are made once, at the first showing, and then reused for both lists.
    if (grid.size() == 0)
        grid.resetList(cellCount);
    grid.scrollToTop();
    showCells();
}

void PatchPage::showCells()
{
    const Value all = items();
    // Cells and items both count from 1. With 5 items, cells 1 to 5 are filled and the rest are
    // cleared, which also removes what the other list had left there.
    for (int cell = 1; cell <= grid.size(); ++cell)
        if (const Value item = all.at(std::size_t(cell)))
            grid.at(cell).showItem(item);
        else
            grid.at(cell).clear();
    showDetail();
}

void PatchPage::choose(int cell)
{
    // A tap on an empty cell keeps the earlier choice.
    if (!items().at(std::size_t(cell)))
        return;
    (training ? trainIndex : pieceIndex) = cell;
    showDetail();
}

void PatchPage::showDetail()
{
    const Value item = selected();
    // Without an item no cell is marked, even though the index still has a value.
    for (int cell = 1; cell <= grid.size(); ++cell)
        grid.at(cell).setChosen(item && cell == index());
    const bool exchangeable = item && isExchangeable(item);
    // At most one of use and change is visible, and neither is for training items. Each kind of
    // item has its own sell button, though both open the same layer.
    get<Widget>("Button_Use").setVisible(item && !training && !exchangeable);
    get<Widget>("Button_Change").setVisible(!training && exchangeable);
    get<Widget>("Button_Sold").setVisible(item && !training);
    get<Widget>("Button_Sold_Train").setVisible(item && training);
    showThing(*detail, item);
    // Comes after showThing, so that this hint replaces the text in the detail label when the
    // whole list is empty.
    if (items().empty())
        detail->get<Widget>("Label_Equipment_Detail").setText(training ? "还没有训练道具" : "还没有装备碎片");
}

void PatchPage::compose()
{
    if (const Value fragment = selected(); fragment && !isExchangeable(fragment))
        Actions::ComposeEquipPieceReq(fragment["item_template_id"]);
}

void PatchPage::changePatch()
{
    const Value fragment = selected();
    if (!fragment || !isExchangeable(fragment))
        return;
    SceneManager::openLayer(
        "equip_change_layer", {{"id", fragment["item_template_id"]}}, [this](const Value& done) {
            // Nothing is redrawn when the layer gives back an empty answer or the page has turned
            // to training items.
            if (done && !training)
                showCells();
        });
}

void PatchPage::showSellLayer()
{
    const Value item = selected();
    if (!item)
        return;
    SceneManager::openLayer<PropsSaleLayer>(item["item_template_id"]);
}

void PatchPage::updateUI(std::string_view event, const Value& data)
{
    if (event == "equip.ComposeEquipPieceRes")
        afterComposing(data);
    else if (event == "SellItemRes")
        afterSale(data);
    else if (event == "updateItem")
        showCells();
}

// The chosen fragments stay chosen when others before them have been used up.
void PatchPage::afterComposing(const Value& reply)
{
    const Value fragments = itemsOf(fragmentReply), used = reply["itemplate_id"];
    // Place and size must be read before setCount, which can take the used-up kind out of this
    // same list.
    const std::size_t place = lists::placeOf(fragments, "item_template_id", used), kinds = fragments.size();
    lists::setCount(fragments, used, reply["count"].number());
    // With cell 5 chosen, using up the kind in cell 3 moves the choice to 4, where the same
    // fragment now stands. If the chosen kind itself is used up, the index stays and the next kind
    // moves into it.
    if (fragments.size() < kinds && int(place) < pieceIndex)
        --pieceIndex;
    showCells();
    if (NewGuideManager::isNew(guide_ids::firstEquipment))
        NewGuideManager::open(guide_ids::firstEquipment, used);
}

void PatchPage::afterSale(const Value& reply)
{
    // The reply gives only an id and a count, not which list was sold from, so both are gone
    // through.
    for (const std::string_view list : {fragmentReply, trainingReply})
        lists::setCount(itemsOf(list), reply["item_template_id"], reply["item_count"].number());
    showCells();
    Actions::currencyReq(Value::list());
}
