/*
 * Both getters look things up by id on every call; nothing is kept here.
 */
#include "foundation/role.h"

#include "foundation/data/global_data.h"
#include "foundation/power.h"

Value Role::card() const
{
    return global_data::player_data[id()];
}

double Role::power() const
{
    return Global_Config::getPlayerZhanDouLi(id(), *this);
}
