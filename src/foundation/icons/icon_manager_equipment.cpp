// What a piece of equipment adds to its player, in words.
#include <array>
#include <cmath>

#include "core/text.h"
#include "foundation/icons/icon_manager.h"

namespace {

using global_data::atLevel, global_data::Listed;

// A row's place is its bit in `flag`, so rows must not be moved: the first is bit 0, the last bit
// 9.
constexpr std::array<IconManager::EquipAttribute, 10> attributes{{
    {"干扰", "disturb", "disturb_value", "disturb_percentage"},
    {"抢断", "steal", "steal_value", "steal_percentage"},
    {"盖帽", "block", "block_value", "block_percentage"},
    {"篮板", "rebound", "rebound_value", "rebound_percentage"},
    {"扣篮", "dunk", "dunk_value", "dunk_percentage"},
    {"控球", "dribble", "dribble_value", "dribble_percentage"},
    {"传球", "pass", "pass_value", "pass_percentage"},
    {"两分", "point2", "point2_value", "point2_percentage"},
    {"三分", "point3", "point3_value", "point3_percentage"},
    {"全属性", "disturb", "value", "dribble_percentage"},
}};

// How much there is beyond the base, and whether it is told.
struct Gain {
    double amount;
    // False leaves out the brackets in the text; the amount still counts in the total.
    bool told;
};

// The share applies to base and strengthening together, and only that part is rounded down. With
// base 100, strengthening 21 and a share of 0.25, floor(121 * 0.25) is 30 and the gain is 51.
Gain sacredGain(const Value& row, const IconManager::EquipAttribute& attribute, int level, int refinement)
{
    const std::string grade = row["grade"].text();
    const double strengthening
        = atLevel(global_data::god_strength[grade], "strength_value_total", level, Listed::last).number();
    // Here the refinement adds to the piece's own share; in the combat power it replaces it.
    const double share = row[attribute.percentage].number()
        + atLevel(global_data::god_refine[grade], "refine_value_total", refinement).number();
    const double strengthened = row[attribute.base].number() + strengthening;
    return {strengthening + std::floor(strengthened * share), level > 0 || share > 0};
}

}

std::vector<IconManager::EquipAttribute> IconManager::equipAttributes(const Value& equipRow)
{
    // Flag 5 has bits 0 and 2 set and gives the first and the third attribute. Bits beyond the
    // table are ignored.
    const int flags = int(std::floor(equipRow["flag"].number()));
    std::vector<EquipAttribute> own;
    for (std::size_t bit = 0; bit < attributes.size(); ++bit)
        if (flags >> bit & 1)
            own.push_back(attributes[bit]);
    return own;
}

IconManager::EquipDesc IconManager::getEquipDesc(const Value& id, int level, int refinement)
{
    const Value row = global_data::equip[id];
    EquipDesc shown;
    for (const EquipAttribute& attribute : equipAttributes(row)) {
        const double base = row[attribute.base].number();
        // Refinement counts for sacred equipment only. Otherwise the gain is linear: base 50 with
        // 4 per level gives 12 at level 3, shown as "+62 ( 50+ 12 )".
        const auto [gain, told] = isGodMysical(row)
            ? sacredGain(row, attribute, level, refinement)
            : Gain{row[attribute.perLevel].number() * level, level > 0};
        shown.text += std::string(attribute.name) + ": +" + text::number(base + gain);
        if (told)
            shown.text += " ( " + text::number(base) + "+ " + text::number(gain) + " )";
        // The last line ends with a break too, so `lines` equals the number of breaks.
        shown.text += '\n';
        ++shown.lines;
    }
    return shown;
}
