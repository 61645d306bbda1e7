#include "lineup/drinks.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "foundation/user/role.h"
#include "foundation/user/roster.h"

namespace lineup {

double missingEnergy(const std::vector<Value>& players)
{
    double missing = 0;
    for (const Role player : players)
        if (player && !Global_Config::isTraining(player))
            missing += Global_Config::player_total_tili() - player.energy();
    return missing;
}

// Large ones first, as many as fit.
Portions portionsFor(double energy, const sports_drinks::Drinks& drinks)
{
    Portions portions{};
    for (std::size_t size = drinks.size(); size-- > 0;) {
        portions[size] = std::min(drinks[size].held, std::floor(energy / drinks[size].energy));
        energy -= portions[size] * drinks[size].energy;
    }
    std::size_t last = 0; // one more for the rest, the smallest that is left
    while (last < drinks.size() && portions[last] >= drinks[last].held)
        ++last;
    if (energy <= 0 || last == drinks.size())
        return portions;
    ++portions[last];

    // What it gives beyond that spares smaller ones, when one of the next size fits in: a middle one spares a
    // single small one, a large one as many as fit.
    double spare = drinks[last].energy - energy;
    if (last == 0 || spare < drinks[last - 1].energy)
        return portions;
    const double most = last == 1 ? 1 : std::numeric_limits<double>::infinity();
    for (std::size_t size = last; size-- > 0;) {
        const double spared = std::min({portions[size], most, std::floor(spare / drinks[size].energy)});
        portions[size] -= spared;
        spare -= spared * drinks[size].energy;
    }
    return portions;
}

}
