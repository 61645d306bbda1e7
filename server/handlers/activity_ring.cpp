// Three materials are forged into a championship ring, one for each time that the event runs.
#include "foundation/data/event_ids.h"
#include "server/calendar.h"
#include "server/events.h"
#include "server/ids.h"
#include "server/tables.h"

namespace server {

namespace {

// Ties an item that is paid to the column of operations_shop that holds its amount, so that forge
// can charge the materials in one loop.
struct Material {
    int item;
    std::string_view count; // the column that says how many a ring needs
};
constexpr Material materials[]{
    {id::ringBlank, "total_price2"}, {id::ringInscription, "total_price3"}, {id::luckStone, "total_price"}};

// The start of the running period serves as its mark. When the event runs again with another
// start, an old ring_time no longer matches, and nothing has to be reset.
Value thisTime(const User& user)
{
    return periodOf(user.world, event_ids::ring)->start;
}

bool hasForged(const User& user)
{
    return user["activity"]["ring_time"] == thisTime(user);
}

Value describe(const User& user)
{
    const Value forged = Value::list();
    if (hasForged(user))
        forged.push({{"key", user["activity"]["ring"]}, {"value", 2}});
    return {{"item_list", forged}};
}

Value forge(const User& user, const Value& request)
{
    const Value offer = require(table("operations_shop")[request["item_id"]], Refusal::noSuchGoods);
    // Refused before anything is paid, so a second attempt in the same period costs no materials.
    require(!hasForged(user), Refusal::noExchangesLeft);
    for (const auto& [item, count] : materials)
        user.pay(item, offer[count].integer(), Refusal::notEnoughEventItems);
    // The ring and its time belong together: describe shows the ring while ring_time matches the
    // period, and passes over an older one.
    user["activity"].set("ring", request["item_id"]);
    user["activity"].set("ring_time", thisTime(user));
    return user.give(amounts(offer["item_id"], offer["num"]));
}

const Event event{{.id = event_ids::ring, .describe = describe, .take = forge}};

}

}
