/*
 * Pairs the energy of each bottle size, from the item table, with the number held, and adds up
 * what they give: 2 bottles of 10 and 1 of 50 make 70.
 */
#include "foundation/user/sports_drinks.h"

#include "foundation/data/global_data.h"
#include "foundation/data/thing_ids.h"
#include "foundation/user/kept.h"

namespace sports_drinks {

Drinks held()
{
    const auto drink = [](int id) {
        return Drink{global_data::item[id]["PARAMETER"].number(), kept::itemCount(id)};
    };
    const auto& [small, middle, large] = thing_ids::energyDrinks;
    return {drink(small), drink(middle), drink(large)};
}

double energyOf(const Drinks& drinks)
{
    double sum = 0;
    for (const Drink& drink : drinks)
        sum += drink.energy * drink.held;
    return sum;
}

}
