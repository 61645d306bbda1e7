#include "players/attribute_bonus.h"

#include <cmath>
#include <string>

#include "foundation/data/global_data.h"
#include "foundation/mvp_badges.h"
#include "players/worn_piece.h"

namespace players {

namespace {

double bonusOf(const Value& role, const std::string& attribute)
{
    double bonus = 0;
    for (const Value& piece : role["equipped_info_vec"])
        bonus += addedBy(piece, attribute);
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
