/*
 * Lets the user put materials into slots, previews the result and strengthens the piece with them.
 * Every change of the selection goes through apply(), which brings the slots into line with it and
 * then calls preview() for the bars, gains and price. showPiece() starts with an empty selection,
 * while renew() keeps the chosen pieces that still exist. A successful request ends with an empty
 * selection and tells the opener which pieces were used.
 */
#include "equipment/god/god_strength_page.h"

#include <algorithm>
#include <cmath>
#include <memory>
#include <string>
#include <utility>

#include "core/text.h"
#include "equipment/god/god_rules.h"
#include "equipment/god/material_chooser.h"
#include "foundation/effects/effects.h"
#include "foundation/icons/icon_manager.h"
#include "foundation/screens/game_common.h"
#include "foundation/tips/tips_layer.h"
#include "foundation/user/lists.h"
#include "foundation/user/user_data.h"
#include "protocol/actions/items.h"

using namespace god_equipment;

namespace {

constexpr double blink = 0.8; // seconds, each way
constexpr int blinking = 1;   // the action's tag
constexpr std::string_view isStrongestText = "强化等级已达上限";

// What is only a preview fades in and out, or isn't there.
void fadeAction(Widget& part, bool on)
{
    part.setVisible(on);
    if (!on)
        part.stopActions(blinking);
    else if (!part.acting(blinking))
        part.run(act::forever(act::sequence({act::fadeIn(blink), act::fadeOut(blink)})), blinking);
}

double percentOf(double exp, double needed)
{
    // Rounding up makes the smallest progress visible: 1 of 300 shows as 1 percent. 450 of 300
    // stops at 100, and a need of 0 gives 0 instead of a division by zero.
    return needed > 0 ? std::min(100.0, std::ceil(exp * 100 / needed)) : 0;
}

}

GodStrengthPage::GodStrengthPage(const Value& ownId, SceneManager::Answer openersAnswer)
    : GodPage(Kind::strengthening, "Mystical_Equipment_Update_01.json", ownId, std::move(openersAnswer))
    , currentBar(get<LoadingBar>("ProgressBar_02"))
    , previewBar(get<LoadingBar>("ProgressBar_01"))
    , price(get<TextLabel>("Figure_Property_Background/Text"))
{
    for (int number = 1; number <= int(mostMaterials); ++number)
        slots.push_back({get<Widget>(text::format("Background_Icon_%02d", {number})),
            get<Widget>(text::format("Upgrade_Close_%02d", {number})), {}});
    // The handlers keep references to slots, so they are set only after the vector is complete.
    // Adding a slot later could move the others and leave those references dangling.
    for (Slot& slot : slots) {
        slot.icon.onTap([this] { chooseMaterials(); });
        slot.removeButton.onTap([this, &slot] { takeOut(slot); });
    }
    get<Widget>("Button_Add").onTap([this] { addPlainMaterials(); });
    get<Widget>("Button_Update").onTap([this] { strengthen(); });
    showPiece();
}

void GodStrengthPage::showPiece()
{
    showStrength();
    apply(Value::list());
}

void GodStrengthPage::renew()
{
    showStrength();
    apply(asKeptNow(selection));
}

void GodStrengthPage::showStrength()
{
    get<Widget>("Blue_Half_Transparent_Background/Equipment_Text_02")
        .setText(std::to_string(piece()["level"].integer()));
    own("Equipment_Text_02").setText(std::to_string(piece()["refine_level"].integer()));
    for (const Line& line : lines)
        line.now.setText(text::number(strengthBonus(piece())));
    // The strongest piece has no next level to measure against, so its bar is simply full.
    currentBar.setPercent(
        isStrongest(piece()) ? 100 : percentOf(piece()["exp"].number(), expToNextLevel(piece()).number()));
}

// --- the materials

void GodStrengthPage::chooseMaterials()
{
    if (isStrongest(piece()))
        return;
    // The page stays hidden until the chooser calls back. A result that tests false leaves the
    // selection as it was.
    setVisible(false);
    SceneManager::openLayer<MaterialChooser>(id, asKeptNow(selection), [this](const Value& chosen) {
        setVisible(true);
        if (chosen)
            apply(chosen);
    });
}

void GodStrengthPage::addPlainMaterials()
{
    if (isStrongest(piece()))
        return tips_layer::createFadeTips(isStrongestText);
    if (selection.size() == mostMaterials)
        return;
    // The candidates are gathered once, before the loop, and exclude what is already selected, so
    // the selection can grow meanwhile. With 3 chosen and 4 candidates, the first two are added.
    for (const Value& material : plainMaterialsFor(piece(), selection))
        if (selection.size() < mostMaterials)
            selection.push(material);
    apply(selection);
}

// What is chosen already stays in its place.
void GodStrengthPage::apply(const Value& materials)
{
    // The argument may be selection itself, so only the member is used from here on.
    selection = materials;
    // Slots are cleared before any is filled, so that new materials find room. With A, B and C in
    // the slots and A, C and D selected, B goes and D takes the second slot. Empty slots are
    // cleared as well, which gives them their initial look.
    for (Slot& slot : slots)
        if (!slot.id || !Global_Config::getTableCell(selection, "equip_id", slot.id))
            clear(slot);
    for (const Value& material : selection)
        if (std::ranges::find(slots, material["equip_id"], &Slot::id) == slots.end())
            fill(*std::ranges::find(slots, Value(), &Slot::id), material);
    preview();
}

void GodStrengthPage::fill(Slot& slot, const Value& material)
{
    slot.id = material["equip_id"];
    IconManager::setVisible(slot.icon, true);
    IconManager::loadItem(slot.icon, material["equip_template_id"]);
    slot.removeButton.setVisible(true);
}

void GodStrengthPage::clear(Slot& slot)
{
    slot.id = {};
    IconManager::setVisible(slot.icon, false);
    slot.removeButton.setVisible(false);
}

void GodStrengthPage::takeOut(Slot& slot)
{
    // The slot must still have its id here, as that finds the material to remove; apply() then
    // empties the slot.
    lists::remove(selection, "equip_id", slot.id);
    apply(selection);
}

void GodStrengthPage::preview()
{
    const bool strongest = isStrongest(piece());
    // The piece's own progress is included, because both the bar and growthBy() count from the
    // start of the current level.
    const double exp = piece()["exp"].number() + totalExp(selection);
    const double needed = expToNextLevel(piece()).number();
    get<Widget>("Image_546/Label_555")
        .setText(strongest ? text::format("%d/MAX", {exp}) : text::format("%d/%d", {exp, needed}));
    previewBar.setPercent(percentOf(exp, needed));
    fadeAction(previewBar, !strongest);

    // growthBy() is meant for pieces below the limit, so the strongest gets an empty growth, which
    // hides the gains.
    const Growth growth = strongest ? Growth{} : growthBy(piece(), exp);
    for (const Line& line : lines) {
        line.gain.setText(text::number(growth.bonus));
        for (Widget* const part : {&line.marker, &line.gain})
            fadeAction(*part, growth.bonus > 0);
    }
    const auto& levels = get<Widget>("Blue_Half_Transparent_Background");
    levels.get<Widget>("Equipment_Text_04").setText(std::to_string(growth.levels));
    for (const std::string_view part : {"Equipment_Text_03", "Equipment_Text_04"})
        fadeAction(levels.get<Widget>(part), growth.levels > 0);

    game_common::showPrice(price, getCost(selection), cUserData::user().gold);
}

// --- strengthening

void GodStrengthPage::strengthen()
{
    if (isStrongest(piece()))
        return tips_layer::createFadeTips(isStrongestText);
    if (selection.empty())
        return;
    if (getCost(selection) > cUserData::user().gold)
        return tips_layer::createFadeTips("金币不足");
    const Value used = Value::list();
    // The ids are copied out now, since showPiece() replaces the selection before finish() reports
    // them.
    for (const Value& material : selection)
        used.push(material["equip_id"]);
    if (!Actions::StrengthenGoldEquipReq(id, used))
        return;
    celebrate();
    // The effects need the slots that are still filled, so they start before showPiece() clears
    // them.
    for (const Slot& slot : slots)
        if (slot.id)
            inMiddle(slot.icon, cFX::createGodFadeOut());
    // With no materials left the price is 0, so this redraw needn't wait for finish() to request
    // the currency.
    showPiece();
    finish(used);
}
