// The props that are sold for diamonds, at prices that rise with the purchases of the day.
#include <algorithm>

#include "foundation/data/event_ids.h"
#include "foundation/device/game_config.h"
#include "server/events.h"
#include "server/handlers.h"

namespace server {

namespace {

constexpr int unlimited = 0, limited = 1; // kinds of offers; the others are sold beyond the limit, too

// Nobody is sold tickets for a quiz that isn't held. The one at Christmas takes others.
Value offers(const User& user)
{
    const bool hasQuiz = user.world.season != game_config::christmas && isOn(user, event_ids::quiz);
    const Value sold = Value::list();
    for (const Value& offer : user.world["diamond_shop"]["item_cfg_list"])
        if (hasQuiz || offer["item_id"] != Value(id::quizTicket))
            sold.push(offer);
    return sold;
}

// By the offer's id.
Value purchases(const User& user)
{
    return begun(user.today(), "diamond_shop", Value::record());
}

int allowed(const User& user, const Value& offer)
{
    const Value limits = offer["vip_limit"];
    const std::size_t level = std::size_t(user.info()["vip_level"].integer());
    return limits.at(std::min(level + 1, limits.size())).integer();
}

int nextPrice(const User& user, const Value& offer, int made)
{
    const Value prices = offer["item_prices"];
    const int kind = offer["item_type"].integer();
    std::size_t number = std::min(std::size_t(made) + 1, prices.size());
    if (kind == unlimited)
        number = 1;
    else if (made >= allowed(user, offer))
        number = prices.size();
    return prices.at(number)["value"].integer();
}

Value showOffers(const User& user, const Value&)
{
    const Value made = Value::list();
    for (const auto& [id, count] : purchases(user).fields())
        made.push({{"key", Value(id).number()}, {"value", count}});
    return {{"data_list", made}, {"item_cfg_list", offers(user)}};
}

Value sell(const User& user, const Value& request)
{
    const Value offer = require(find(offers(user), "id", request["item_id"].number()), Refusal::noSuchGoods);
    const int made = purchases(user)[offer["id"]].integer();
    require(
        offer["item_type"] != Value(limited) || made < allowed(user, offer), Refusal::noPurchasesLeftToday);
    user.pay(id::diamonds, nextPrice(user, offer, made));
    purchases(user).set(offer["id"].number(), made + 1);
    const Value bought = Value::list({{{"res_id", offer["item_id"]}, {"res_val", offer["item_number"]}}});
    return {{"res_value_list", user.give(bought)}};
}

const Handlers handlers{
    {"diamond_shop.DiamondShopInfoReq", showOffers},
    {"diamond_shop.BuyItemReq", sell},
};

}

}
