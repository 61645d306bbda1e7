#include "players/attribute_bonus.h"

#include <cmath>
#include <string>

#include "foundation/data/global_data.h"
#include "foundation/icon_manager.h"
#include "foundation/mvp_badges.h"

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

double bonusOf(const Value& role, const std::string& attribute)
{
    double bonus = 0;
    for (const Value& piece : role["equipped_info_vec"]) {
        const Value row = global_data::equip[piece["equip_template_id"]];
        bonus += IconManager::isGodMysical(row) ? godPiece(piece, row, attribute)
                                                : usualPiece(piece, row, attribute);
    }
    for (const int title : getMVPInfo(role["role_template_id"]))
        bonus += global_data::mvp_buff[title][attribute].number();
    if (const Value superstar = global_data::legend[role["superstar_level"].number()])
        bonus = std::floor((role[attribute].number() + bonus) * superstar["value"].number() + bonus);
    return bonus;
}

}

Bonuses bonusesOf(const Value& role)
{
    Bonuses bonuses{};
    for (std::size_t n = 0; n < bonuses.size(); ++n)
        bonuses[n] = bonusOf(role, std::string(role_update::attributes[n]));
    return bonuses;
}

}
