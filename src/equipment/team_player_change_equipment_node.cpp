/*
 * Fills one list row with a piece of equipment: icon, name in the colour of its grade, level
 * needed, holder, bonuses and upgrade levels. The row keeps the piece's id rather than its data,
 * and setData looks the piece up again, so calling it after a change brings the whole row up to
 * date. The bonuses are sorted and shortened before findaddValue spreads them over the fixed lines
 * of the layout.
 */
#include "equipment/team_player_change_equipment_node.h"

#include <algorithm>
#include <array>
#include <functional>
#include <string_view>
#include <utility>
#include <vector>

#include "core/text.h"
#include "engine/widgets/text_label.h"
#include "equipment/attributes.h"
#include "foundation/data/global_data.h"
#include "foundation/icons/icon_manager.h"
#include "foundation/screens/mylib.h"
#include "foundation/user/kept.h"
#include "players/attribute_names.h"
#include "players/holder.h"
#include "players/worn_piece.h"

namespace {

constexpr std::size_t lineCount = 6; // attributes that are shown

constexpr Colour white{255, 255, 255}, grey{205, 210, 214}, green{70, 215, 60}, blue{55, 170, 255},
    violet{230, 90, 245}, orange{255, 190, 15};
constexpr std::array<Colour, 8> gradeColours{grey, green, blue, blue, violet, violet, orange, orange};

// Grades count from 1: grade 1 takes the first colour, grey, while 0 or 9 lies outside the table
// and gives white.
Colour gradeColour(int grade)
{
    return grade >= 1 && grade <= int(gradeColours.size()) ? gradeColours[std::size_t(grade) - 1] : white;
}

struct Addition {
    std::string_view name;
    double value;
};

// The greatest first.
std::vector<Addition> additionsOf(const Value& piece)
{
    std::vector<Addition> additions;
    for (const auto& [attribute, name] : players::attributeNames)
        if (const double value = players::addedBy(piece, attribute); value > 0)
            additions.push_back({name, value});
    // Stable, so equal bonuses keep the order of the attribute table.
    std::ranges::stable_sort(additions, std::greater(), &Addition::value);
    // If no attribute was dropped and, after sorting, the first value equals the last, all are
    // equal. One line then stands for the lot: +5 on each becomes a single +5.
    if (additions.size() == players::attributeNames.size()
        && additions.front().value == additions.back().value)
        return {{"全属性", additions.front().value}};
    return additions;
}

void showLevel(Widget& label, std::string_view format, const Value& level)
{
    label.setVisible(level.number() > 0);
    label.setText(text::format(format, {level.integer()}));
}

}

TeamPlayerChangeEquipmentNode::TeamPlayerChangeEquipmentNode(
    std::shared_ptr<Widget> row, const Value& piece, const Value& wouldBeWearer)
    : root(std::move(row))
    , id(piece)
    , player(wouldBeWearer)
    , icon(root->get<Widget>("Equipment-Icon-level-01"))
    , takeOffButton(root->get<Widget>("Button_Blue_Normal_01"))
    , putOnButton(root->get<Widget>("Button_Blue_Normal_02"))
{
    icon.get<Widget>("Account").setVisible(false);
    // Both buttons now share one spot, so one would cover the other if both were visible.
    putOnButton.setPosition(takeOffButton.position());
    setData();
}

void TeamPlayerChangeEquipmentNode::setData()
{
    const Value piece = kept::equipment(id), row = equipment::rowOf(piece);
    IconManager::loadItem(icon, piece["equip_template_id"]);
    auto& name = root->get<TextLabel>("Skill_Text");
    name.setText(IconManager::getItemName(piece["equip_template_id"]));
    name.setColour(gradeColour(row["grade"].integer()));
    auto& limit = root->get<TextLabel>("use_level");
    limit.setText(row["require"].text("0"));
    // Red only above his level: at level 30, a piece for 30 stays white and one for 31 turns red.
    limit.setColour(row["require"].number() > kept::role(player)["level"].number() ? mylib::redColor : white);
    players::showHolder(*root, piece["role_template_id"], player);
    findaddValue(piece);
}

void TeamPlayerChangeEquipmentNode::findaddValue(const Value& piece)
{
    const std::vector<Addition> additions = additionsOf(piece);
    // Unused lines are hidden as well, since a refresh can leave fewer bonuses than before. With
    // more than six, the smallest are left out.
    for (std::size_t line = 0; line < lineCount; ++line) {
        auto& name = root->get<Widget>(text::format("Skill_Text_%02d", {line + 1}));
        auto& value = root->get<Widget>(text::format("Skill_Number_%02d", {line + 1}));
        const bool used = line < additions.size();
        name.setVisible(used);
        value.setVisible(used);
        if (used) {
            name.setText(additions[line].name);
            value.setText("+" + text::number(additions[line].value));
        }
    }
    showLevel(root->get<Widget>("Level_Number"), "+%d", piece["level"]);
    showLevel(root->get<Widget>("Mystical_Text_01_Value"), "%d阶", piece["refine_level"]);
}
