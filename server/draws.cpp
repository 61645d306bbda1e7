/*
 * Rolls the chances in a row of the table `draw`, gives the user what falls, and writes the same
 * into the lists of the reply. A call hands out the row's gift, makes its draws one by one and
 * then adds a bonus. An ordinary draw can end in a player, in fragments or in a thing of the
 * package; a user's first of a kind ends in a player.
 */
#include "server/draws.h"

#include <algorithm>
#include <string>

#include "core/text.h"
#include "server/events.h"
#include "server/matches.h"
#include "server/tables.h"

namespace server {

namespace {

constexpr int highestRank = 1, ranks = 4;
constexpr int drawsAtOnce = 10; // of every second kind

void addThing(const User& user, const Value& things, int id, int count)
{
    user.give(id, count);
    things.push({{"item_template_id", id}, {"item_count", count}});
}

enum class Wanted { anybody, somebodyNew };

// Of the highest rank only the stars are drawn, if there are any.
bool isDrawn(const Value& player, int id, int rank, const Value& stars)
{
    return player["rank_id"].integer() == rank
        && (rank != highestRank || !stars || std::find(stars.begin(), stars.end(), Value(id)) != stars.end());
}

int playerOf(const User& user, int rank, const Value& stars, Wanted wanted = Wanted::anybody)
{
    const Value players = Value::list();
    for (const auto& [key, player] : table("player_data").fields())
        if (const int id = Value(key).integer();
            isDrawn(player, id, rank, stars) && (wanted == Wanted::anybody || !user.owns(id)))
            players.push(id);
    // When he owns everybody who fits, the list for somebodyNew stays empty. The second search
    // then takes anybody, and addPlayer turns him into fragments.
    return players.empty() ? playerOf(user, rank, stars) : user.world.oneOf(players).integer();
}

// Whom the user has already comes as the fragments that would recruit him.
void addPlayer(const User& user, const Value& reply, int player)
{
    if (user.owns(player))
        return addThing(
            user, reply["item_template_vec"], player, table("player_data")[player]["star_favor"].integer());
    user.sign(player);
    reply["role_card_vec"].push({{"template_id", player}, {"num", 1}, {"stars", user.role(player)["stars"]}});
}

// The rank on which a number from 1 on falls, or 0 when it lies beyond all chances; the number is counted
// down.
int rankFor(const Value& chances, int& luck)
{
    // With chances of 5, 15, 30 and 0 the number 18 leaves 13, then -2, which is rank 2. 60 leaves
    // 10 and gives 0, and drawOne goes on counting that 10 down through the fragments.
    for (int rank = 1; rank <= ranks; ++rank)
        if (luck -= chances.at(std::size_t(rank)).integer(); luck <= 0)
            return rank;
    return 0;
}

void drawOne(const User& user, const Value& row, const Value& stars, const Value& reply)
{
    int luck = user.world.chance.random(1, 100);
    if (const int rank = rankFor(row["players"], luck))
        addPlayer(user, reply, playerOf(user, rank, stars));
    else if (const int rankOfFragments = rankFor(row["fragments"], luck))
        addThing(user, reply["item_template_vec"], playerOf(user, rankOfFragments, stars),
            row["fragment_num"].integer());
    else
        addThing(user, reply["item_template_vec"], thingOf(user.world, row["package"]).integer(), 1);
}

// Whoever draws for the first time gets somebody new, so that a newcomer has somebody for his bench.
void drawFirst(const User& user, const Value& row, const Value& stars, const Value& reply)
{
    int chances = 0;
    for (const Value& percent : row["players"])
        chances += percent.integer();
    // Drawn up to the sum instead of 100: chances of 5, 15 and 30 give 1 to 50, so the ranks keep
    // their proportions and no share is left for fragments.
    int luck = user.world.chance.random(1, chances);
    addPlayer(user, reply, playerOf(user, rankFor(row["players"], luck), stars, Wanted::somebodyNew));
}

void addBonus(const User& user, const Value& row, int draws, const Value& reply)
{
    const Value things = Value::list(), ofSeason = seasonsThing(user, "draw");
    // The season's thing comes once for each draw and takes the place of the row's own bonus, an
    // "id,count" that is given once however many draws there are.
    if (ofSeason && row["diamond"].integer() > 0)
        addThing(user, things, ofSeason.integer(), draws);
    else if (const auto bonus = text::split(row["bonus"].text(), ","); bonus.size() == 2)
        addThing(user, things, Value(bonus[0]).integer(), Value(bonus[1]).integer());
    if (!things.empty())
        reply.set("operation_item_vec", things);
}

}

Value drawCards(const User& user, int kind, const Value& stars)
{
    const Value row = table("draw")[kind];
    const int count = kind % 2 == 0 ? drawsAtOnce : 1;
    const Value reply{{"item_template_vec", Value::list()}, {"role_card_vec", Value::list()}};
    addThing(user, reply["item_template_vec"], row["gift"].integer(), count);
    const std::string drawn = "drawn_" + std::to_string(kind);
    // The mark is looked at anew in each round: of a newcomer's ten draws the first is drawFirst
    // and nine are ordinary. Another kind has a mark of its own.
    for (int n = 0; n < count; ++n) {
        (user["card"][drawn] ? drawOne : drawFirst)(user, row, stars, reply);
        user["card"].set(drawn, true);
    }
    addBonus(user, row, count, reply);
    return reply;
}

}
