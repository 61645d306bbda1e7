/*
 * Chooses drinks from the largest size down, once all that are held prove enough together.
 */
#include "foundation/data/sports_drinks.h"

namespace sports_drinks {

std::optional<Counts> needed(double energy, const Value& items, const std::function<double(int)>& held)
{
    using thing_ids::energyDrinks;
    const auto worth = [&](int drink) { return items[drink]["PARAMETER"].number(); };
    double smaller = 0; // what all those give that are still to come
    for (const int drink : energyDrinks)
        smaller += held(drink) * worth(drink);
    if (energy > smaller)
        return {};
    Counts counts{};
    for (std::size_t size = counts.size(); size-- > 0;) {
        const double most = held(energyDrinks[size]), each = worth(energyDrinks[size]);
        smaller -= most * each;
        // By now `smaller` covers only lesser sizes. With 90 to fill, two drinks of 50 and three
        // of 10, the second 50 is taken because 40 exceeds 30.
        while (counts[size] < most && (energy >= each || energy > smaller)) {
            ++counts[size];
            energy -= each;
        }
    }
    return counts;
}

}
