/*
 * Turns an amount of energy into energy drinks from the user's stock and takes them from him. The
 * refusal comes before the first payment, so whoever is short loses none.
 */
#include "server/drinks.h"

#include "foundation/data/sports_drinks.h"
#include "server/tables.h"

namespace server {

Value payEnergy(const User& user, double energy)
{
    const auto drinks
        = sports_drinks::needed(energy, table("item"), [&](int drink) { return user.count(drink); });
    require(drinks.has_value(), Refusal::notEnoughItems);
    const Value costs = Value::list();
    for (std::size_t size = 0; size < drinks->size(); ++size) {
        user.pay(id::energyDrinks[size], drinks->at(size));
        costs.push({{"item_template_id", id::energyDrinks[size]}, {"item_count", drinks->at(size)}});
    }
    return costs;
}

}
