#include "server/robot/market.h"

#include <algorithm>

#include "server/ids.h"
#include "server/tables.h"

namespace server {

namespace {

// Fragments of all players of a rank are worth as much, and share a number.
int kindOf(int thing)
{
    if (thing == id::giftDiamonds)
        return id::diamonds;
    return id::players.holds(thing) ? -table("player_data")[thing]["rank_id"].integer() : thing;
}

}

// Of packs nobody can say what each thing in them costs.
void Market::look(const Offer& offer)
{
    if (offer.things.size() != 1)
        return;
    const Value thing = offer.things.at(1);
    const double price = offer.price / thing["res_val"].number();
    const auto [known, isNew] = lowest[offer.currency].try_emplace(kindOf(thing["res_id"].integer()), price);
    if (!isNew && known->second <= price)
        return;
    known->second = price;
    compare();
}

// Diamonds buy gold, so both have prices that can be compared. Any other currency is worth what it usually
// buys of things that have such prices, and that tells what the rest in its shop is worth.
void Market::compare()
{
    worths = lowest[id::diamonds];
    worths[id::diamonds] = 1;
    for (const auto& [thing, price] : lowest[id::gold]) {
        const double inGold = price * worths[id::gold];
        double& worth = worths.try_emplace(thing, inGold).first->second;
        worth = std::min(worth, inGold);
    }
    for (const auto& [currency, prices] : lowest) {
        if (currency == id::diamonds || currency == id::gold)
            continue;
        double sum = 0, count = 0;
        for (const auto& [thing, price] : prices)
            if (const auto known = worths.find(thing); known != worths.end()) {
                sum += known->second / price;
                ++count;
            }
        const double unit = count > 0 ? sum / count : 0;
        worths[currency] = unit;
        for (const auto& [thing, price] : prices)
            worths.try_emplace(thing, price * unit);
    }
}

double Market::worthOf(int thing) const
{
    const auto found = worths.find(kindOf(thing));
    return found == worths.end() ? 0 : found->second;
}

}
