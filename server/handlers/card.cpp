// The scouts: what the user draws for gold or diamonds, by the chances in the table `draw`. Now and then a
// single draw is free.
#include <algorithm>
#include <string>

#include "core/text.h"
#include "server/handlers.h"
#include "server/matches.h"
#include "server/tables.h"

namespace server {

namespace {

constexpr int kinds = 4, ranks = 4;
constexpr int drawsAtOnce = 10; // of every second kind
constexpr int secondsInDay = 86400;

std::string ofKind(std::string_view field, int kind)
{
    return std::string(field) + std::to_string(kind);
}

int freeUsed(const User& user, int kind)
{
    return user.today()[ofKind("free_draws_", kind)].integer();
}

double nextFree(const User& user, int kind)
{
    return user["card"][ofKind("next_free_", kind)].number();
}

Value told(const User& user, int kind)
{
    return {{"draw_card_type", kind}, {"free_count", freeUsed(user, kind)},
        {"timeout", std::max(nextFree(user, kind) - double(user.world.clock.now()), 0.0)}};
}

Value show(const User& user, const Value&)
{
    const Value all = Value::list();
    for (int kind = 1; kind <= kinds; ++kind)
        all.push(told(user, kind));
    return {{"card_info_vec", all}};
}

void pay(const User& user, int kind)
{
    const Value row = table("draw")[kind];
    const double now = double(user.world.clock.now());
    const int used = freeUsed(user, kind);
    if (used < row["free_times"].integer() && nextFree(user, kind) <= now) {
        user.today().set(ofKind("free_draws_", kind), used + 1);
        user["card"].set(ofKind("next_free_", kind), now + row["CD"].number());
    } else if (const int gold = row["gold"].integer())
        user.pay(id::gold, gold);
    else
        user.pay(id::diamonds, row["diamond"].integer());
}

// --- what is drawn

void addThing(const User& user, const Value& things, int id, int count)
{
    user.give(id, count);
    things.push({{"item_template_id", id}, {"item_count", count}});
}

enum class Wanted { anybody, somebodyNew };

int playerOf(const User& user, int rank, Wanted wanted = Wanted::anybody)
{
    const Value players = Value::list();
    for (const auto& [key, player] : table("player_data").fields())
        if (const int id = Value(key).integer();
            player["rank_id"].integer() == rank && (wanted == Wanted::anybody || !user.owns(id)))
            players.push(id);
    return players.empty() ? playerOf(user, rank) : user.world.oneOf(players).integer();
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
    for (int rank = 1; rank <= ranks; ++rank)
        if (luck -= chances.at(std::size_t(rank)).integer(); luck <= 0)
            return rank;
    return 0;
}

void drawOne(const User& user, const Value& row, const Value& reply)
{
    int luck = user.world.chance.random(1, 100);
    if (const int rank = rankFor(row["players"], luck))
        addPlayer(user, reply, playerOf(user, rank));
    else if (const int rankOfFragments = rankFor(row["fragments"], luck))
        addThing(
            user, reply["item_template_vec"], playerOf(user, rankOfFragments), row["fragment_num"].integer());
    else
        addThing(user, reply["item_template_vec"], thingOf(user.world, row["package"]).integer(), 1);
}

// Whoever draws for the first time gets somebody new, so that a newcomer has somebody for his bench.
void drawFirst(const User& user, const Value& row, const Value& reply)
{
    int chances = 0;
    for (const Value& percent : row["players"])
        chances += percent.integer();
    int luck = user.world.chance.random(1, chances);
    addPlayer(user, reply, playerOf(user, rankFor(row["players"], luck), Wanted::somebodyNew));
}

Value draw(const User& user, const Value& request)
{
    const int kind = request["draw_card_type"].integer();
    require(kind >= 1 && kind <= kinds, Refusal::badRequest);
    pay(user, kind);
    const Value row = table("draw")[kind];
    const int count = kind % 2 == 0 ? drawsAtOnce : 1;
    const Value reply{{"item_template_vec", Value::list()}, {"role_card_vec", Value::list()}};
    addThing(user, reply["item_template_vec"], row["gift"].integer(), count);
    const std::string drawn = ofKind("drawn_", kind);
    for (int n = 0; n < count; ++n) {
        (user["card"][drawn] ? drawOne : drawFirst)(user, row, reply);
        user["card"].set(drawn, true);
    }
    if (const auto bonus = text::split(row["bonus"].text(), ","); bonus.size() == 2) {
        reply.set("operation_item_vec", Value::list());
        addThing(user, reply["operation_item_vec"], Value(bonus[0]).integer(), Value(bonus[1]).integer());
    }
    reply.set("card_info", told(user, kind));
    return reply;
}

const Handlers handlers{
    {"card.CardInfoReq", show},
    {"card.DrawCardReq", draw},
};

// When there is a free draw again. Those of a day begin anew at midnight.
const News news{[](const User& user, const Value& told) {
    const clocks::Date date = user.world.clock.date();
    const double now = double(user.world.clock.now()),
                 midnight = now + secondsInDay - (date.hour * 60 + date.minute) * 60 - date.second;
    double next = midnight + secondsInDay;
    for (int kind = 1; kind <= kinds; kind += 2) {
        const bool isUsedUp = freeUsed(user, kind) >= table("draw")[kind]["free_times"].integer();
        next = std::min(next, std::max(nextFree(user, kind), isUsedUp ? midnight : 0));
    }
    told.set("next_free_draw_card_time", next);
}};

}

}
