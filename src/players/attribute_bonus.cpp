/*
 * Sums up for each attribute what equipment and titles add, then lets the superstar level multiply
 * the result.
 */
#include "players/attribute_bonus.h"

#include <cmath>
#include <string>

#include "foundation/data/global_data.h"
#include "foundation/user/mvp_badges.h"
#include "players/worn_piece.h"

namespace players {

namespace {

double bonusOf(const Role& role, const std::string& attribute)
{
    double bonus = 0;
    for (const Value& piece : role.equipment())
        bonus += addedBy(piece, attribute);
    for (const int title : getMVPInfo(role.id()))
        bonus += global_data::mvp_buff[title][attribute].number();
    // The level multiplies his own value as well as the bonus. With 101 of his own, a bonus of 20
    // and a factor of 0.5, it is 60.5 + 20, rounded down to 80.
    if (const Value superstar = global_data::legend[role.superstarLevel()])
        bonus = std::floor((role[attribute].number() + bonus) * superstar["value"].number() + bonus);
    return bonus;
}

}

Bonuses bonusesOf(const Role& role)
{
    Bonuses bonuses{};
    for (std::size_t n = 0; n < bonuses.size(); ++n)
        bonuses[n] = bonusOf(role, std::string(role_update::attributes[n]));
    return bonuses;
}

}
