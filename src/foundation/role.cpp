#include "foundation/role.h"

#include "foundation/data/global_data.h"
#include "foundation/global_config.h"

Value Role::card() const
{
    return global_data::player_data[id()];
}

double Role::power() const
{
    return Global_Config::getPlayerZhanDouLi(id(), *this);
}
