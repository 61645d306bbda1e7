/*
 * Works out the numbers behind strengthening and refining from the configuration tables, and
 * selects which of the user's pieces can serve as material. The tables are chosen by the grade of
 * a piece, and their columns are read by level: at(level + 1) is the step that comes next. The
 * material lists share one filter, freePieces(), and one way of sorting, by a key. Nothing is
 * stored here, so results follow the record that is passed in.
 */
#include "equipment/god/god_rules.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <utility>

#include "equipment/attributes.h"
#include "foundation/data/global_data.h"
#include "foundation/icons/icon_manager.h"
#include "foundation/screens/mylib.h"
#include "foundation/user/kept.h"
#include "foundation/user/lists.h"

namespace god_equipment {

using equipment::isWorn;
using equipment::rowOf;

namespace {

constexpr int firstFodder = 390013, lastFodder = 390015; // equipment that is made to be used up
constexpr int plainGrade = 3;

int highest(std::string_view rule)
{
    return global_data::strength_rule[rule]["value"].integer();
}

Value strengthRow(const Value& piece)
{
    return global_data::god_strength[rowOf(piece)["grade"]];
}

Value refineRow(const Value& piece)
{
    return global_data::god_refine[rowOf(piece)["grade"]];
}

std::size_t level(const Value& piece)
{
    // A negative level would wrap round to a huge index when converted to an unsigned type, so it
    // counts as 0. refinement() does the same.
    return std::size_t(std::max(0, piece["level"].integer()));
}

std::size_t refinement(const Value& piece)
{
    return std::size_t(std::max(0, piece["refine_level"].integer()));
}

bool isFodder(const Value& piece)
{
    const int kind = piece["equip_template_id"].integer();
    return kind >= firstFodder && kind <= lastFodder;
}

template <class Condition> Value freePieces(const Value& except, Condition fits)
{
    const Value found = Value::list();
    // The piece itself and worn pieces are left out here, before the caller's condition is asked,
    // so no list of materials can contain them.
    for (const Value& piece : kept::equipment())
        if (piece["equip_id"] != except["equip_id"] && !isWorn(piece) && fits(piece))
            found.push(piece);
    return found;
}

template <class Key> Value sortedBy(const Value& pieces, Key key)
{
    return mylib::sorted(pieces, [&](const Value& a, const Value& b) { return key(a) < key(b); });
}

}

bool isStrongest(const Value& piece)
{
    return int(level(piece)) >= highest("god_strength_level");
}

double getExp(const Value& piece)
{
    // The experience gathered so far and the base worth of the piece are scaled by a factor that
    // depends on the level; the worth of its refinement is added unscaled. With 300 gathered, a
    // base of 100, a factor of 0.8 and 50 for refinement, the result is 400 * 0.8 + 50 = 370.
    const Value steps = strengthRow(piece);
    const double gathered = steps["exp_total"].at(level(piece)).number() + piece["exp"].number();
    return std::floor((gathered + rowOf(piece)["god_exp"].number())
            * steps["strength_exp_factor"].at(level(piece) + 1).number()
        + refineRow(piece)["refine_exp"].at(refinement(piece) + 1).number());
}

double totalExp(const Value& materials)
{
    double exp = 0;
    for (const Value& piece : materials)
        exp += getExp(piece);
    return exp;
}

double getCost(const Value& materials)
{
    // Rounded down once for the whole sum, so adding up the costs of single pieces can give less.
    return std::floor(totalExp(materials) * global_data::initial["god_strength_gold"]["value"].number());
}

Value expToNextLevel(const Value& piece)
{
    return strengthRow(piece)["exp"].at(level(piece) + 1);
}

double strengthBonus(const Value& piece)
{
    return global_data::atLevel(strengthRow(piece), "strength_value_total", double(level(piece))).number();
}

Growth growthBy(const Value& piece, double exp)
{
    const Value steps = strengthRow(piece);
    const int cap = highest("god_strength_level");
    Growth growth;
    // exp counts from the start of the current level, so the caller must include what the piece
    // already has. If the next steps take 100, 200 and 400, then 350 leaves 250, then 50, and
    // fails at the third: two levels. Exactly 300 leaves 0 at the second step and gives one level.
    for (std::size_t next = level(piece) + 1; int(next) <= cap; ++next) {
        exp -= steps["exp"].at(next).number();
        if (exp <= 0)
            break;
        ++growth.levels;
        growth.bonus += steps["strength_value"].at(next).number();
    }
    return growth;
}

bool isMostRefined(const Value& piece)
{
    return int(refinement(piece)) >= highest("god_refine_level");
}

double refinementShare(const Value& piece)
{
    return global_data::atLevel(refineRow(piece), "refine_value_total", double(refinement(piece))).number();
}

Value refiningStep(const Value& piece, std::string_view column)
{
    return refineRow(piece)[column].at(refinement(piece) + 1);
}

Value refiningStone(const Value& piece)
{
    const Value stones = refineRow(piece)["stone_id"];
    // At the highest refinement there may be no further entry, so the index stops at the last
    // stone: with 5 stones and refinement 5, the fifth is taken again.
    return stones.at(std::min(refinement(piece) + 1, stones.size()));
}

Value materialsFor(const Value& piece)
{
    const Value found
        = freePieces(piece, [](const Value& other) { return IconManager::isGodMysical(rowOf(other)); });
    // Pairs compare by their first part, so a piece of lower grade comes first even if it is worth
    // more experience.
    return sortedBy(
        found, [](const Value& other) { return std::pair(rowOf(other)["grade"].number(), getExp(other)); });
}

Value plainMaterialsFor(const Value& piece, const Value& except)
{
    const Value found = freePieces(piece, [&](const Value& other) {
        const Value row = rowOf(other);
        // Fodder passes whatever its grade. Pieces already in except are left out, so the result
        // can be appended to that list without duplicates.
        return IconManager::isGodMysical(row) && (row["grade"].integer() == plainGrade || isFodder(other))
            && !isImproved(other) && !Global_Config::getTableCell(except, "equip_id", other["equip_id"]);
    });
    return sortedBy(found, [](const Value& other) {
        // Fodder is ordered by its kind; all other pieces share the largest key and so come after
        // it.
        return isFodder(other) ? other["equip_template_id"].integer() : std::numeric_limits<int>::max();
    });
}

Value copiesOf(const Value& piece)
{
    const Value found = freePieces(
        piece, [&](const Value& other) { return other["equip_template_id"] == piece["equip_template_id"]; });
    return sortedBy(found, [](const Value& other) { return std::pair(refinement(other), level(other)); });
}

bool isImproved(const Value& piece)
{
    return level(piece) > 0 || refinement(piece) > 0;
}

Value asKeptNow(const Value& pieces)
{
    const Value found = Value::list();
    for (const Value& piece : pieces)
        if (const Value now = kept::equipment(piece["equip_id"]))
            found.push(now);
    return found;
}

}
