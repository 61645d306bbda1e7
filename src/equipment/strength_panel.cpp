/*
 * Compares a piece of equipment as it is with what it would be after strengthening. The screen
 * that owns the panel calls showStrength, which makes it visible and fills in the piece, the
 * material, the attributes and the price. The panel never hides itself again and gives its buttons
 * no action; both are left to the owner. After each strengthening the owner calls showStrength
 * again, as nothing here follows changes to the piece.
 */
#include "equipment/strength_panel.h"

#include <array>

#include "core/text.h"
#include "engine/widgets/text_label.h"
#include "equipment/attributes.h"
#include "foundation/data/global_data.h"
#include "foundation/effects/effects.h"
#include "foundation/icons/icon_manager.h"
#include "foundation/screens/game_common.h"
#include "foundation/user/user_data.h"

namespace {

constexpr Colour usual{201, 214, 255}, usedUp{255, 155, 92}; // of what is said of the piece on the left

// The widgets of an attribute: its name, its value now and after strengthening, and the arrow between them.
struct Line {
    std::string_view name, now, next, arrow;
};
// The widget names follow no regular pattern, so they are listed rather than put together from the
// row number. A row here is also the place of its attribute on the screen.
constexpr std::array<Line, 4> lines{{
    {"Text_01", "Number_01", "Number_03", "CombatDetailed_Arrows_Green"},
    {"Text_02", "Number_02", "Number_04", "CombatDetailed_Arrows_Green_0_0"},
    {"Text_03", "Number_06_0_1", "Number_05", "CombatDetailed_Arrows_Green_0_1"},
    {"Text_04", "Number_06", "Number_06_0", "CombatDetailed_Arrows_Green_0"},
}};

}

StrengthPanel::StrengthPanel()
    : BasicLayer("Equipment_Update.json")
    , strengthBtn(get<Widget>("Button_Update"))
    , closeButton(get<Widget>("Button_Close"))
{
    for (const std::string_view part : {"Account", "Panel_Cover"})
        get<Widget>("Icon_Background").get<Widget>(part).setVisible(false);
    setVisible(false);
}

void StrengthPanel::showStrength(const Value& piece, const Value& material)
{
    setVisible(true);
    const Value row = equipment::rowOf(piece), kind = piece["equip_template_id"];
    const int level = piece["level"].integer();
    // Name and icon each stand twice, for the piece and for the material. One row of data serves
    // both, since the material is of the same kind.
    for (const std::string_view name : {"Equipment_Title", "Icon_Name"})
        get<Widget>(name).setText(row["equip"].text());
    for (const std::string_view icon : {"Equipment_Icon", "Icon_Background"})
        IconManager::loadItem(get<Widget>(icon), kind);
    get<Widget>("Equipment_Number_01_1").setText(row["require"].text());
    get<Widget>("Equipment_Number_01_2").setText(text::format("+%d", {level}));
    // The space at the end is part of the widget's name and must stay for the lookup to find it.
    get<Widget>("Equipment_Text_04 ")
        .setText(equipment::isWorn(piece) ? global_data::player_data[piece["role_template_id"]]["name"].text()
                                          : "无");
    showMaterial(material);
    // The material adds its own level and one more: at +4 it makes the gain 5. Without a material
    // the gain is 1.
    showAttributes(row, level, material ? material["level"].integer() + 1 : 1);

    // The price depends on the kind and the present level, not on the material, and is set against
    // the user's gold.
    game_common::showPrice(
        get<TextLabel>("Cost_Number"), equipment::strengtheningCost(row, level), cUserData::user().gold);
}

// One of the same kind, so that only its level differs.
void StrengthPanel::showMaterial(const Value& material)
{
    auto& caption = get<TextLabel>("Material");
    caption.setText(material ? "会用掉闲置的一件" : "强化装备");
    caption.setColour(material ? usedUp : usual);
    // Emptied when there is no material, or the level of an earlier one would remain.
    get<Widget>("Material_Level").setText(material ? text::format("+%d", {material["level"].integer()}) : "");
}

void StrengthPanel::showAttributes(const Value& row, int level, int gain)
{
    const auto attributes = equipment::attributeLines(row, level, gain);
    for (std::size_t n = 0; n < lines.size(); ++n) {
        // Checking used first keeps the index inside the list. With two attributes, rows 3 and 4
        // are hidden entirely. An attribute without a next value keeps its name and present value
        // but loses the arrow and the second number.
        const bool used = n < attributes.size(), grows = used && attributes[n].next;
        for (const std::string_view part : {lines[n].name, lines[n].now})
            get<Widget>(part).setVisible(used);
        for (const std::string_view part : {lines[n].next, lines[n].arrow})
            get<Widget>(part).setVisible(grows);
        if (used) {
            get<Widget>(lines[n].name).setText(attributes[n].name);
            get<Widget>(lines[n].now).setText(text::number(attributes[n].now));
        }
        // Only here is next known to hold a value, so it may be read.
        if (grows)
            get<Widget>(lines[n].next).setText(text::number(*attributes[n].next));
    }
}

void StrengthPanel::showStrengthEffect()
{
    cFX::playAlone(get<Widget>("Equipment_Icon"), cFX::createEquipStrengthAni());
}
