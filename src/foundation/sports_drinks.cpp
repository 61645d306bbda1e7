/*
 * Pairs each of three drinks with its energy from the item table and the number held, and adds up
 * the stock: 2 of 10 and 1 of 50 make 70.
 */
#include "foundation/sports_drinks.h"

#include "foundation/data/global_data.h"
#include "foundation/kept.h"

namespace sports_drinks {

Drinks held()
{
    const auto drink = [](int id) {
        return Drink{global_data::item[id]["PARAMETER"].number(), kept::itemCount(id)};
    };
    return {drink(403001), drink(403002), drink(403003)};
}

double energyOf(const Drinks& drinks)
{
    double sum = 0;
    for (const Drink& drink : drinks)
        sum += drink.energy * drink.held;
    return sum;
}

}
