/*
 * Answers questions about pieces of equipment by joining a player's piece with the tables in
 * global_data. A piece holds its own level and ids, while a row holds what its whole kind has in
 * common; rowOf() leads from the one to the other. Functions that take a row therefore need the
 * level passed beside it.
 */
#include "equipment/attributes.h"

#include <algorithm>
#include <cmath>
#include <string>

#include "foundation/data/global_data.h"
#include "foundation/data/match_teams.h"
#include "foundation/icons/icon_manager.h"
#include "foundation/user/kept.h"
#include "foundation/user/lists.h"

namespace equipment {

namespace {

constexpr int mostOfMaterials = 10; // pieces from this level on aren't used up

}

Value rowOf(const Value& piece)
{
    return global_data::equip[piece["equip_template_id"]];
}

Value rowOfKind(const Value& id)
{
    // An id that isn't one of equipment is taken as an item's, whose row names the equipment.
    return global_data::equip[IconManager::isEquippment(id) ? id : global_data::item[id]["equipment_id"]];
}

bool isWorn(const Value& piece)
{
    return piece["role_template_id"].number() > 0;
}

bool isExchangeable(const Value& piece)
{
    return bool(global_data::equip_exchange[piece["equip_template_id"]]);
}

std::size_t placeOf(const Value& pieces, const Value& id)
{
    return lists::placeOf(pieces, "equip_id", id);
}

int highestLevel(const Value& row)
{
    // A grade of 3.5 is rounded down and looks up "strength_3".
    const int grade = int(std::floor(row["grade"].number()));
    return global_data::strength_rule["strength_" + std::to_string(grade)]["value"].integer();
}

int strengtheningCost(const Value& row, int level)
{
    // The list is read one place past the level: level 4 takes entry 5. A negative entry costs 0.
    return std::max(0, global_data::strength[row["grade"]]["gold"].at(std::size_t(level) + 1).integer());
}

Value materialFor(const Value& piece)
{
    Value material;
    // Starting at the limit leaves out level 10 and above. Of levels 12, 4, 2 and 2 the first 2 is
    // chosen, as an equal level doesn't replace it. With no match the answer is an empty Value.
    int below = mostOfMaterials;
    for (const Value& other : kept::equipment())
        if (other["equip_id"] != piece["equip_id"] && !isWorn(other)
            && other["equip_template_id"] == piece["equip_template_id"] && other["level"].integer() < below) {
            material = other;
            below = other["level"].integer();
        }
    return material;
}

std::vector<AttributeLine> attributeLines(const Value& row, int level, int gain)
{
    std::vector<AttributeLine> lines;
    for (const IconManager::EquipAttribute& attribute : IconManager::equipAttributes(row)) {
        const auto at
            = [&](int any) { return match_teams::addedBy(row, any, attribute.base, attribute.perLevel); };
        lines.push_back({attribute.name, at(level), {}});
        // At the highest level `next` stays empty. Below it the gain is cut off: level 8 with a
        // gain of 5 and a highest level of 10 shows the value at 10.
        if (level < highestLevel(row))
            lines.back().next = at(std::min(level + gain, highestLevel(row)));
    }
    return lines;
}

double sellingPrice(const Value& piece)
{
    const Value row = rowOf(piece);
    // With 100 for the piece, 20 a level and 50 a refinement, level 3 refined twice brings 100 +
    // 60 + 100 = 260.
    return row["sell"].number() + row["sell_strength"].number() * piece["level"].number()
        + row["sell_refine"].number() * piece["refine_level"].number();
}

}
