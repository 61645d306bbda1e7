// The scouts: what the user draws for gold or diamonds, by the chances in the table `draw`. Now and then a
// single draw is free.
#include <algorithm>
#include <string>

#include "server/draws.h"
#include "server/handlers.h"
#include "server/tables.h"

namespace server {

namespace {

// Kinds run from 1 to 4. drawFor refuses other numbers before one gets into a field name or picks
// a row of `draw`.
constexpr int kinds = 4;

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

// Tells the time that is left, not the moment: with the next free draw at 500 and the clock at 440
// it is 60, and from 500 on it is 0.
Value told(const User& user, int kind)
{
    return {{"draw_card_type", kind}, {"free_count", freeUsed(user, kind)},
        {"timeout", std::max(nextFree(user, kind) - user.now(), 0.0)}};
}

Value show(const User& user, const Value&)
{
    const Value all = Value::list();
    for (int kind = 1; kind <= kinds; ++kind)
        all.push(told(user, kind));
    return {{"card_info_vec", all}};
}

// Takes the place of diamonds.
int ticketFor(int kind)
{
    constexpr int single = 3, ten = 4;
    return kind == single ? id::scoutTicket : kind == ten ? id::tenScoutsTicket : 0;
}

// Tries the ways to pay in a fixed order: a free draw, a ticket, gold, and diamonds last. A row
// with a price in gold is therefore never charged in diamonds.
void pay(const User& user, int kind)
{
    const Value row = table("draw")[kind];
    const double now = user.now();
    const int used = freeUsed(user, kind);
    // Both have to hold: free draws are left today, and the wait since the last one is over.
    if (used < row["free_times"].integer() && nextFree(user, kind) <= now) {
        user.today().set(ofKind("free_draws_", kind), used + 1);
        // The wait is kept in `card` and not with the day's count, so it goes on over midnight.
        user["card"].set(ofKind("next_free_", kind), now + row["CD"].number());
    } else if (const int ticket = ticketFor(kind); ticket != 0 && user.count(ticket) > 0)
        user.pay(ticket, 1);
    else if (const int gold = row["gold"].integer())
        user.pay(id::gold, gold);
    else
        user.pay(id::diamonds, row["diamond"].integer());
}

Value drawFor(const User& user, const Value& request)
{
    const int kind = request["draw_card_type"].integer();
    require(kind >= 1 && kind <= kinds, Refusal::badRequest);
    pay(user, kind);
    // The draw comes after the payment, and told comes last, so that the reply has the count and
    // the wait that pay has just changed.
    const Value reply = drawCards(user, kind);
    reply.set("card_info", told(user, kind));
    return reply;
}

const Handlers handlers{
    {"card.CardInfoReq", show},
    {"card.DrawCardReq", drawFor},
};

// When there is a free draw again. Those of a day begin anew at midnight.
const News news{[](const User& user, const Value& told) {
    const double midnight = Clock::timeOn(user.world.clock.today() + 1);
    // An upper limit to start from: the midnight after the next one.
    double next = Clock::timeOn(user.world.clock.today() + 2);
    // Steps by two, so only kinds 1 and 3 count here.
    for (int kind = 1; kind <= kinds; kind += 2) {
        const bool isUsedUp = freeUsed(user, kind) >= table("draw")[kind]["free_times"].integer();
        // A kind that is used up has to wait for midnight and for its own wait, hence the later of
        // the two; the earliest kind wins. With midnight at 1000, a used-up kind whose wait ends
        // at 1200 gives 1200, and one with draws left and a wait until 300 gives 300.
        next = std::min(next, std::max(nextFree(user, kind), isUsedUp ? midnight : 0));
    }
    told.set("next_free_draw_card_time", next);
}};

}

}
