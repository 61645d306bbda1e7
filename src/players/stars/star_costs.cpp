/*
 * Looks up the price of a star. The player's card names his rank, the rank's row holds a list for
 * each kind of cost, and the star picks the entry.
 */
#include "players/stars/star_costs.h"

#include <cstddef>

#include "foundation/data/global_data.h"
#include "foundation/screens/mylib.h"

namespace players {

StarCost starCost(const Value& player, int stars)
{
    const Value card = global_data::player_data[player], prices = global_data::star_num[card["rank_id"]];
    const auto star = std::size_t(stars);
    StarCost cost{.fragments = prices["favor"].at(star).number(),
        .gold = prices["gold"].at(star).number(),
        .material = {},
        .materials = prices["item_num2"].at(star).number(),
        .substitute = {},
        .substitutes = prices["item_num"].at(star).number()};
    // An id of 0 means no substitute and leaves the field empty.
    if (const Value item = prices["item_id"].at(star); item.number() > 0)
        cost.substitute = item;
    // One id for each position, counted from 1: of "a;b;c", position 2 takes b. A position outside
    // the list leaves the material empty.
    const auto byPosition = mylib::split(prices["item_id2"].at(star).text(), ";");
    const auto position = std::size_t(card["pos_1"].integer());
    if (position >= 1 && position <= byPosition.size())
        cost.material = Value(byPosition[position - 1]).number();
    return cost;
}

}
