/*
 * Shows a piece or a pile of fragments beside what it can be exchanged for, and carries out the
 * exchange that the user confirms. The constructor finds out which of the two it is: `piece` holds
 * an id only for whole equipment, and the other methods branch on that. A tap on a target leads
 * through showinfo to the prompt, whose answer goes to exchange; this sends the request, tells the
 * caller through `upfun` and closes the layer.
 */
#include "equipment/equip_change_layer.h"

#include <string>
#include <utility>

#include "core/text.h"
#include "engine/widgets/text_label.h"
#include "equipment/attributes.h"
#include "equipment/exchange_prompt.h"
#include "foundation/data/global_data.h"
#include "foundation/icons/icon_manager.h"
#include "foundation/screens/mylib.h"
#include "foundation/tips/tips_layer.h"
#include "foundation/user/kept.h"
#include "players/worn_piece.h"
#include "protocol/actions/items.h"

namespace {

constexpr int positions = 5;
constexpr double maskScale = 0.95;
constexpr double nameSize = 18;

// Takes the name and icon from the id, but the colour from the grade, which the caller has to look
// up.
void showThing(Node& box, const Value& id, int grade)
{
    auto& icon = box.get<Widget>("Icon");
    IconManager::setVisible(icon, true);
    IconManager::loadItem(icon, id);
    auto& name = box.get<TextLabel>("Equip_Name");
    name.setText(IconManager::getItemName(id));
    IconManager::colourName(name, IconManager::equipColor(grade));
}

}

// The order of the members counts: `id` is read from the record of `piece`, and `held` is counted
// for `id`. For a piece `held` stays 0.
EquipChangeLayer::EquipChangeLayer(const Value& source, SceneManager::Answer answer)
    : BasicLayer("Equipment_Change.json")
    , piece(source["equip_id"])
    , id(piece ? record()["equip_template_id"] : source["id"])
    , held(piece ? 0 : kept::countOf(id))
    , upfun(std::move(answer))
{
    get<Widget>("Button_Close").onTap([this] { removeSelf(); });
    showSource();
    const Value targets = piece ? global_data::equip_exchange[id]["relation_id"]
                                : global_data::fragment_exchange[id]["new_id"];
    // The table gives the targets as one text, with commas between the ids.
    for (const std::string& target : mylib::split(targets.text(), ","))
        showTarget(target);
    // The first function tells whether the exchange has already happened: the piece is of another
    // kind than at the opening, or there are fewer fragments than then.
    offers([this] { return piece ? !(record()["equip_template_id"] == id) : kept::countOf(id) < held; },
        [this] { removeSelf(); });
}

Value EquipChangeLayer::record() const
{
    return kept::equipment(piece);
}

// There are as many fragments of every make as the user could exchange.
void EquipChangeLayer::showCount(const Node& box) const
{
    auto& count = box.get<Widget>("Icon/Label");
    count.setVisible(!piece);
    count.setText(text::number(held));
}

void EquipChangeLayer::showSource()
{
    auto& box = get<Node>("Present_Equip");
    // Fragments have the colour of grade 1 here, whatever they belong to.
    showThing(box, id, piece ? equipment::rowOfKind(id)["grade"].integer() : 1);
    showCount(box);
    if (piece)
        get<Widget>("Label_2").setText("当前装备");
}

// The boxes stand from the point guard's to the centre's.
void EquipChangeLayer::showTarget(const Value& target)
{
    const Value equipment = equipment::rowOfKind(target);
    const int position = equipment["position"].integer();
    // Skipped before the box is looked up, since there are only boxes for positions 1 to 5.
    if (position < 1 || position > positions)
        return;
    // Runs backwards: position 1 goes to Present_Equip_05 and position 5 to Present_Equip_01.
    auto& box = get<Node>(text::format("Present_Equip_%02d", {positions + 1 - position}));
    showThing(box, target, equipment["grade"].integer());
    showCount(box);
    box.get<TextLabel>("Equip_Name").setFontSize(nameSize);
    auto& icon = box.get<Widget>("Icon");
    if (!isOutOfPlace(equipment))
        return icon.onTap([this, target] { showinfo(target); });
    // A target that doesn't suit the wearer stays visible under a mask, and a tap explains why
    // instead of opening the prompt.
    if (const auto mask = inMiddle(icon, mylib::createSprite("Item_mask.png")))
        mask->setScale(maskScale);
    icon.onTap([] { mylib::showAlert("当前物品已经被球员装备，只能更换装备球员对应位置的物品。"); });
}

// Who wears the piece must be able to wear what it becomes.
bool EquipChangeLayer::isOutOfPlace(const Value& equipment) const
{
    // The wearer's row is looked up only when there is a wearer; a piece that nobody wears can
    // become any of the targets.
    return equipment::isWorn(record())
        && !players::suits(equipment, global_data::player_data[record()["role_template_id"]]);
}

void EquipChangeLayer::showinfo(const Value& target)
{
    // Calls back into this layer, which therefore has to be there as long as the prompt can be
    // confirmed.
    const auto confirmed = [this, target](int count) { exchange(target, count); };
    SceneManager::openLayer(
        [=, source = id] { return std::make_shared<ExchangePrompt>(target, source, confirmed); },
        heights::popup);
}

void EquipChangeLayer::exchange(const Value& target, int count)
{
    // The count matters only for fragments, as a piece is exchanged whole. The layer closes even
    // when the exchange has failed, just without the message.
    if (piece ? exchangePiece(target) : exchangeFragments(target, count))
        tips_layer::createFadeTips("更换成功", mylib::greenColor);
    removeSelf();
}

bool EquipChangeLayer::exchangePiece(const Value& target)
{
    if (!Actions::ExchangeEquipReq(piece, target))
        return false;
    // The answer to the request is kept under its name, so it can be read only after the request
    // has succeeded.
    const Value told = SceneManager::getKeepData("equip.ExchangeEquipRes"),
                changed{{"equip_id", told["equip_id"]}, {"equip_template_id", told["equip_template_id"]}};
    if (upfun)
        upfun(changed);
    return true;
}

// Fragments can't become a whole piece here: the server has no request for it.
bool EquipChangeLayer::exchangeFragments(const Value& target, int count)
{
    // The request comes last in the condition, so nothing is sent for a count of 0 or for a target
    // that is a whole piece.
    if (count <= 0 || IconManager::isEquippment(target) || !Actions::ExchangeEquipPieceReq(id, target, count))
        return false;
    if (upfun) {
        // The fragments are asked for again before the caller is told, so that it can draw the new
        // counts. Without a caller that wants an answer this is spared.
        Actions::EquipPieceInfoReq();
        upfun(true);
    }
    return true;
}
