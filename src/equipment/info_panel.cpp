/*
 * Shows one piece of equipment in a panel placed in the middle of the given node. The panel is
 * visible only while it is open and a piece has been shown since the last clear; these two
 * conditions are kept apart, so closing it doesn't forget the piece. The show method fills in
 * everything and places the lower texts by the number of attribute lines. Ordinary and god
 * equipment share the panel, but each has its own part for the name and levels.
 */
#include "equipment/info_panel.h"

#include <string>

#include "core/text.h"
#include "engine/layouts/layout.h"
#include "equipment/attributes.h"
#include "foundation/data/global_data.h"
#include "foundation/icons/icon_manager.h"
#include "foundation/user/game_texts.h"

namespace {

constexpr Colour unlocked{255, 255, 255}, locked{127, 127, 127};
constexpr double lockGap = 25;        // points, from the end of the text to the lock's middle
constexpr double descriptionGap = 16; // points, from the attributes

// Level 0 gives an empty text, so a piece that was never strengthened has no "+0" beside its name.
std::string levelText(int level)
{
    return level > 0 ? text::format("+%d", {level}) : "";
}

}

InfoPanel::InfoPanel(Node& place)
    : panel(layouts::get("Equipment_4.json"))
    , ordinary(panel->get<Widget>("Panel_NormalEqpt"))
    , god(panel->get<Widget>("Panel_MysticalEqpt"))
{
    inMiddle(place, panel);
    update();
}

void InfoPanel::setOpen(bool on)
{
    // Only the visibility changes. A piece shown while the panel is closed is filled in all the
    // same and appears when it opens.
    open = on;
    update();
}

void InfoPanel::clear()
{
    filled = false;
    update();
}

void InfoPanel::show(const Value& piece)
{
    filled = true;
    update();
    const Value row = equipment::rowOf(piece), kind = piece["equip_template_id"];
    const int level = piece["level"].integer();
    IconManager::loadItem(panel->get<Widget>("ImageView_icon_0"), kind);
    showNames(row, piece);
    // The player is looked up only for a worn piece. For a free one the text is emptied, or the
    // name of the last wearer would stay.
    panel->get<Widget>("Label_User_Name_0")
        .setText(equipment::isWorn(piece) ? global_data::player_data[piece["role_template_id"]]["name"].text()
                                          : "");
    panel->get<Widget>("Label_2197").setText(text::format("%d", {equipment::sellingPrice(piece)}));

    // The number of lines comes with the text, and both the extra line and the description are
    // placed by it.
    const auto attributes = IconManager::getEquipDesc(kind, level, piece["refine_level"].integer());
    panel->get<Widget>("Label_2188").setText(attributes.text);
    showExtra(row, level, attributes.lines);
    auto& description = panel->get<Widget>("Label_2190");
    description.setVisible(IconManager::isGodMysical(row));
    description.setText(row["dec"].text());
    description.setPosition(below(attributes.lines) - Vec2{0, descriptionGap});
}

// The attributes have a line each.
Vec2 InfoPanel::below(int lines) const
{
    // Heights count upwards, so going down means subtracting. Three lines of height 20 lead to a
    // point 60 below the start of the attributes.
    return panel->get<Widget>("Label_2188").position()
        - Vec2{0, lines * panel->get<Widget>("Label_2188_0").size().height};
}

void InfoPanel::showNames(const Value& row, const Value& piece)
{
    const bool isGod = IconManager::isGodMysical(row);
    const int grade = row["grade"].integer(), level = piece["level"].integer();
    ordinary.setVisible(!isGod);
    god.setVisible(isGod);
    // Both parts use the same widget names, so the lookups below must go through the part that is
    // shown, not the whole panel.
    Widget& shown = isGod ? god : ordinary;
    auto& name = shown.get<TextLabel>("Label_name");
    name.setText(piece ? IconManager::getItemName(piece["equip_template_id"]) : row["equip"].text());
    IconManager::colourName(
        name, isGod ? IconManager::god_equip_font_color(grade) : IconManager::equipColor(grade));
    auto& strengthening = shown.get<Widget>("Label_name_Update");
    auto& limit = shown.get<Widget>("Use_Level_Value");
    // The same two widgets mean different things: for god equipment the strengthening and refining
    // levels, for ordinary equipment the strengthening level and the level required of the wearer.
    if (isGod) {
        strengthening.setText(std::to_string(level));
        limit.setText(std::to_string(piece["refine_level"].integer()));
    } else {
        strengthening.setText(levelText(level));
        limit.setText(std::to_string(row["require"].integer(1)));
        shown.get<Widget>("Use_Place_Value").setText(Global_Config::getUserOccupationText(row["position"]));
    }
}

// Some pieces give more from a certain level on. That stands below the other attributes.
void InfoPanel::showExtra(const Value& row, int level, int linesAbove)
{
    auto& line = panel->get<TextLabel>("Label_2188_0");
    auto& lock = panel->get<Widget>("Button_Lock_01");
    const double bonus = row["act_value"].number();
    // A level equal to act_level already counts as reached. An act_value of 0 means there is no
    // such bonus, and both the line and the lock are hidden.
    const bool told = bonus != 0, reached = level >= row["act_level"].number();
    line.setVisible(told);
    lock.setVisible(told && !reached);
    if (!told)
        return;
    // All the attributes share one bonus, so their names are joined and the number stands once at
    // the end.
    std::string names;
    for (const IconManager::EquipAttribute& attribute : IconManager::equipAttributes(row))
        names += (names.empty() ? "" : "、") + std::string(attribute.name);
    line.setText(names + ": +" + text::number(bonus) + (reached ? "" : "           强化+10 解锁"));
    line.setColour(reached ? unlocked : locked);
    line.setPosition(below(linesAbove));
    lock.setPosition(line.position() + Vec2{line.size().width + lockGap, -line.size().height / 2});
}
