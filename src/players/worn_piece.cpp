/*
 * Answers whether a piece fits a player's positions and how much it adds to an attribute.
 */
#include "players/worn_piece.h"

#include <string>

#include "foundation/data/global_data.h"
#include "foundation/data/match_teams.h"

namespace players {

bool suits(const Value& equipment, const Value& card)
{
    const double position = equipment["position"].number();
    // A position of 0 fits everybody.
    return position == 0 || position == card["pos_1"].number() || position == card["pos_2"].number();
}

double addedBy(const Value& piece, std::string_view attribute)
{
    const Value row = global_data::equip[piece["equip_template_id"]];
    if (match_teams::isGodEquipment(row))
        return match_teams::addedByGodPiece(
            piece, row, attribute, global_data::god_strength, global_data::god_refine);
    // Ordinary pieces take two columns of their row: for an attribute "x" these are "x" and
    // "x_value", combined with the piece's level.
    return match_teams::addedBy(row, piece["level"].number(), attribute, std::string(attribute) + "_value");
}

}
