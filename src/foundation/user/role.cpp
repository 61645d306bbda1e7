/*
 * Finds a role's table row by his id, and passes his own record on to be rated.
 */
#include "foundation/user/role.h"

#include "foundation/data/global_data.h"
#include "foundation/user/power.h"

Value Role::card() const
{
    return global_data::player_data[id()];
}

double Role::power() const
{
    return Global_Config::getPlayerZhanDouLi(id(), *this);
}
