/*
 * Turns the server's reply to a draw into a plain list that the cards are made from, and counts
 * the tickets for a kind of draw. The list has the things first and the players after them, and
 * the reveal numbers its results by that order.
 */
#include "shop/scouting/drawn.h"

#include <algorithm>

#include "core/text.h"
#include "foundation/data/global_data.h"
#include "foundation/data/thing_ids.h"
#include "foundation/user/kept.h"

namespace scouting {

namespace {

Drawn thing(const Value& entry)
{
    const int id = entry["item_template_id"].integer(), count = entry["item_count"].integer();
    const Value player = global_data::player_data[id];
    // Enough fragments to recruit him make a whole player. He gets at least one star, even where
    // starsFor finds the first step too dear.
    if (player && player["star_favor"].number() <= count)
        return {id, count, Shown::playerAgain, std::max(starsFor(player, count), 1)}; // he is whole
    return {id, count, Shown::thing};
}

}

int starsFor(const Value& player, int fragments)
{
    int stars = 0;
    // Each step is the price of one more star, not a total. With steps of 10, 20 and 50, 35
    // fragments leave 25, then 5, then too few: 2 stars.
    for (const Value& step : global_data::star_num[player["rank_id"]]["favor"]) {
        fragments -= step.integer();
        if (fragments < 0)
            break;
        ++stars;
    }
    return stars;
}

std::vector<Drawn> drawnIn(const Value& reply)
{
    std::vector<Drawn> all;
    const Value things = reply["item_template_vec"];
    for (std::size_t n = 2; n <= things.size();
         ++n) // the first one is what was bought; the others come with it
        all.push_back(thing(things.at(n)));
    for (const Value& card : reply["role_card_vec"]) {
        const int id = card["template_id"].integer();
        // The server knows new players before the client does. Nothing can be told of them.
        const Shown as = global_data::player_data[id] ? Shown::player : Shown::thing;
        // The stars are kept for an unknown player as well: by them his card is told from one of
        // fragments.
        all.push_back({id, card["num"].integer(), as, card["stars"].integer()});
    }
    return all;
}

double ticketsFor(int kind)
{
    constexpr int single = 3, ten = 4; // for diamonds
    // Kinds other than these two have no tickets and give 0, so that their text stays empty.
    return kind == single ? kept::countOf(thing_ids::scoutTicket)
        : kind == ten     ? kept::countOf(thing_ids::tenScoutsTicket)
                          : 0;
}

std::string ticketsText(int kind)
{
    const double left = ticketsFor(kind);
    return left > 0 ? "招募券 x" + text::number(left) : "";
}

}
