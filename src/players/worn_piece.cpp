#include "players/worn_piece.h"

#include <cmath>
#include <string>

#include "foundation/data/global_data.h"
#include "foundation/icon_manager.h"

namespace players {

namespace {

using global_data::atLevel;

double godPiece(const Value& piece, const Value& row, const std::string& attribute)
{
    const double own = row[attribute].number();
    if (own <= 0)
        return own;
    const Value strength
        = atLevel(global_data::god_strength[row["grade"]], "strength_value_total", piece["level"].number());
    const Value refinement = atLevel(
        global_data::god_refine[row["grade"]], "refine_value_total", piece["refine_level"].number());
    const double sum = own + strength.number();
    // Refining replaces the share that the piece comes with.
    const double share = (refinement.isNone() ? row[attribute + "_percentage"] : refinement).number();
    return sum + std::floor(sum * share);
}

double usualPiece(const Value& piece, const Value& row, const std::string& attribute)
{
    const double own = row[attribute].number();
    return own > 0 ? own + row[attribute + "_value"].number() * piece["level"].number() : own;
}

}

bool suits(const Value& equipment, const Value& card)
{
    const double position = equipment["position"].number();
    return position == 0 || position == card["pos_1"].number() || position == card["pos_2"].number();
}

double addedBy(const Value& piece, std::string_view attribute)
{
    const Value row = global_data::equip[piece["equip_template_id"]];
    const std::string column(attribute);
    return IconManager::isGodMysical(row) ? godPiece(piece, row, column) : usualPiece(piece, row, column);
}

}
