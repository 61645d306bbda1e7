// The shops of a season's events. They take its own items (10006) or currencies (10005) for their goods, and
// of some a user may buy only so many.
#include "foundation/data/event_ids.h"
#include "server/events.h"
#include "server/handlers.h"
#include "server/tables.h"

namespace server {

namespace {

constexpr int currencies = 100; // have ids up to here

Value bought(const User& user)
{
    return begun(user["activity"], "shop", Value::record());
}

Value show(const User& user, const Value&)
{
    const Value counts = Value::list();
    for (const auto& [id, times] : bought(user).fields())
        counts.push({{"key", Value(id).number()}, {"value", times}});
    return {{"data_list", counts}};
}

Value buy(const User& user, const Value& request)
{
    const std::string id = request["index_id"].text();
    const Value goods = require(table("operations_shop")[id], Refusal::noSuchGoods);
    needsEvent(user,
        goods["price_type"].integer() > currencies ? event_ids::shopForItems : event_ids::shopForCurrencies);
    const int times = bought(user)[id].integer(), allowed = goods["times"].integer();
    require(allowed == 0 || times < allowed, Refusal::goodsLimitReached);
    user.needsRoom(goods["item_id"].integer(), goods["num"].integer());
    for (const auto& [currency, price] :
        {std::pair("price_type", "total_price"), std::pair("price_type2", "total_price2")})
        if (goods[currency])
            user.pay(goods[currency].integer(), goods[price].integer());
    bought(user).set(id, times + 1);
    return {{"item_list", user.give(amounts(goods["item_id"], goods["num"]))}};
}

const Handlers handlers{{"activity.OptShopInfoReq", show}, {"activity.BuyXmasItemReq", buy}};

}

}
