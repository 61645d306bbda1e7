#include "players/worn_piece.h"

#include <string>

#include "foundation/data/global_data.h"
#include "foundation/data/match_teams.h"

namespace players {

namespace {

double usualPiece(const Value& piece, const Value& row, const std::string& attribute)
{
    const double own = row[attribute].number(), level = piece["level"].number();
    return own > 0 ? own + row[attribute + "_value"].number() * level + match_teams::extraAt(row, level)
                   : own;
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
    return match_teams::isGodEquipment(row) ? match_teams::addedByGodPiece(
               piece, row, attribute, global_data::god_strength, global_data::god_refine)
                                            : usualPiece(piece, row, std::string(attribute));
}

}
