#include "server/drinks.h"

#include <algorithm>
#include <array>

#include "server/ids.h"
#include "server/tables.h"

namespace server {

namespace {

using id::energyDrinks;

// How many of each size it takes: as many large ones as fit, then one more for the rest, which makes some of
// the smaller ones superfluous.
std::array<int, energyDrinks.size()> drinksFor(const User& user, double energy)
{
    constexpr std::size_t sizes = energyDrinks.size();
    std::array<int, sizes> taken{};
    std::array<double, sizes> worth{};
    for (std::size_t size = sizes; size-- > 0;) {
        worth[size] = table("item")[energyDrinks[size]]["PARAMETER"].number();
        taken[size] = std::min(user.count(energyDrinks[size]), int(energy / worth[size]));
        energy -= taken[size] * worth[size];
    }
    for (std::size_t size = 0; size < sizes && energy > 0; ++size)
        if (user.count(energyDrinks[size]) > taken[size]) {
            ++taken[size];
            energy -= worth[size];
        }
    require(energy <= 0, Refusal::notEnoughItems);
    for (std::size_t size = sizes; size-- > 0;) {
        const int spare = std::min(taken[size], int(-energy / worth[size]));
        taken[size] -= spare;
        energy += spare * worth[size];
    }
    return taken;
}

}

Value payEnergy(const User& user, double energy)
{
    const std::array drinks = drinksFor(user, energy);
    const Value costs = Value::list();
    for (std::size_t size = 0; size < drinks.size(); ++size) {
        user.pay(energyDrinks[size], drinks[size]);
        costs.push({{"item_template_id", energyDrinks[size]}, {"item_count", drinks[size]}});
    }
    return costs;
}

}
