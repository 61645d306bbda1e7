/*
 * Offers pieces that can be used up to give another piece experience. The constructor refreshes
 * the caller's list of ticked pieces in place, then builds a row for each candidate and marks
 * those already in the list. A tap on a row goes through choose and toggle, which change the list
 * and bring the totals up to date. Both buttons end in close, which hands the result to the
 * callback.
 */
#include "equipment/god/material_chooser.h"

#include <string>
#include <utility>

#include "core/text.h"
#include "engine/layouts/layout.h"
#include "engine/widgets/scroll_view.h"
#include "equipment/attributes.h"
#include "equipment/god/god_rules.h"
#include "foundation/icons/icon_manager.h"
#include "foundation/screens/controls.h"
#include "foundation/screens/mylib.h"
#include "foundation/tips/tips_layer.h"
#include "foundation/user/kept.h"

using namespace god_equipment;
using equipment::placeOf;

namespace {

constexpr Colour fewEnough{255, 180, 0};

// The same list, as the pieces in it are now.
Value withoutLost(const Value& choice)
{
    // Taken before the clear, because the list is emptied and refilled in place. The caller's list
    // therefore changes too, not just a copy of it.
    const Value still = asKeptNow(choice);
    choice.clear();
    for (const Value& piece : still)
        choice.push(piece);
    return choice;
}

}

MaterialChooser::MaterialChooser(
    const Value& id, const Value& choice, std::function<void(const Value&)> whenDone)
    : BasicLayer("Mystical_Equipment_Material.json")
    , ticked(withoutLost(choice))
    , done(std::move(whenDone))
    , count(get<TextLabel>("Slice9_Data_Background_03/Text_02"))
{
    const Value piece = kept::equipment(id), needed = expToNextLevel(piece);
    // Shows what is still missing: with 500 needed and 120 already gathered, it says 380. When
    // there is no next level to reach, the text is 满 instead.
    get<Widget>("Slice9_Data_Background_02/Text_02")
        .setText(needed ? text::format("%d", {needed.number() - piece["exp"].number()}) : "满");
    for (const Value& material : materialsFor(piece))
        addRow(material);
    auto& list = get<ScrollView>("ScrollView");
    list.lineUp(4);
    sayWhenEmpty(list, "没有可以消耗的神装");
    get<Widget>("Button_Update").onTap([this] { confirm(); });
    get<Widget>("Button_Close").onTap([this] { close({}); });
    showTotals();
}

void MaterialChooser::addRow(const Value& material)
{
    const auto row = layouts::get("Mystical_Equipment_Material_ScrollView.json");
    const Value kind = equipment::rowOf(material);
    IconManager::loadItem(row->get<Widget>("Background_Icon_Main"), material["equip_template_id"]);
    auto& name = row->get<TextLabel>("Name_01");
    name.setText(kind["equip"].text());
    IconManager::colourName(name, IconManager::god_equip_font_color(kind["grade"].integer()));
    row->get<Widget>("Text_02_0").setText(std::to_string(material["level"].integer()));
    row->get<Widget>("Text_02").setText(std::to_string(material["refine_level"].integer()));
    row->get<Widget>("Text_04").setText(text::format("%d", {getExp(material)}));
    auto& mark = row->get<Widget>("Icon_Completed_Check");
    mark.setVisible(placeOf(ticked, material["equip_id"]) > 0);
    // The mark and the tapped widget belong to the same row, so each tap changes the mark of its
    // own row.
    row->get<Widget>("Icon_Completed").onTap([this, material, &mark] { choose(material, mark); });
    get<ScrollView>("ScrollView").add(row);
}

// Unticking, and ticking a piece that was never improved, happen at once. Ticking an improved
// piece first asks, showing both of its levels, and changes nothing until the user agrees.
void MaterialChooser::choose(const Value& material, Widget& mark)
{
    if (placeOf(ticked, material["equip_id"]) > 0 || !isImproved(material))
        return toggle(material, mark);
    const std::string question = text::format("装备强化等级:%d\n装备精炼等级:%d\n确定消耗该装备?",
        {material["level"].integer(), material["refine_level"].integer()});
    mylib::showAlert(question, {}, [this, material, &mark] { toggle(material, mark); });
}

void MaterialChooser::toggle(const Value& material, Widget& mark)
{
    stage::ignoreDoubleClick();
    // Places count from 1, and 0 means that the piece isn't ticked. Pieces are compared by
    // equip_id, as two of the same kind can both be in the list.
    const std::size_t place = placeOf(ticked, material["equip_id"]);
    if (place > 0)
        ticked.removeAt(place);
    else
        ticked.push(material);
    // The place was found before the change, so 0 here means that the piece has just been added.
    mark.setVisible(place == 0);
    showTotals();
}

void MaterialChooser::showTotals()
{
    count.setText(text::format("%d/%d", {ticked.size(), mostMaterials}));
    // The user may tick more than the limit. The count then turns red, and confirm refuses the
    // choice until enough is unticked.
    count.setColour(ticked.size() > mostMaterials ? mylib::redColor : fewEnough);
    get<Widget>("Slice9_Data_Background_01/Text_02").setText(text::format("%d", {totalExp(ticked)}));
}

void MaterialChooser::confirm()
{
    if (ticked.size() > mostMaterials)
        tips_layer::createFadeTips(text::format("最多只能选择%d件消耗装备", {mostMaterials}));
    else
        close(ticked);
}

void MaterialChooser::close(const Value& chosen)
{
    removeSelf();
    done(chosen);
}
