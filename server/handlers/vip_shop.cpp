// The packs for VIPs, each of which a user can buy once.
#include "server/handlers.h"
#include "server/tables.h"

namespace server {

namespace {

Value soldPacks(const User& user)
{
    return user.list("vip_shop", "data_list");
}

bool mayBuy(const User& user, const Value& pack)
{
    return user.info()["vip_level"].number() >= pack["vip_level"].number();
}

bool hasNewPack(const User& user)
{
    // A pack is new when the user's VIP level reaches it and soldPacks has no record with its id
    // as key. The table's keys are turned into numbers first, as the search in the list goes by
    // number.
    for (const auto& [id, pack] : table("shop_vip").fields())
        if (mayBuy(user, pack) && !find(soldPacks(user), "key", Value(id).number()))
            return true;
    return false;
}

Value sellPack(const User& user, const Value& request)
{
    const Value id = request["id"], pack = require(table("shop_vip")[id], Refusal::noSuchGoods);
    require(!find(soldPacks(user), "key", id.number()), Refusal::goodsLimitReached);
    require(mayBuy(user, pack), Refusal::vipLevelTooLow);
    user.pay(id::diamonds, pack["price"].integer());
    // The record goes into the user's own list once the payment has gone through, and before the
    // notification is made: hasNewPack reads the same list and would otherwise still count this
    // pack as new.
    soldPacks(user).push({{"key", id}, {"value", 1}});
    const Value things = user.give(amounts(pack["item_id"], pack["num"]));
    user.push("notify.GameInfoNotify", {{"diamond_shop", hasNewPack(user)}});
    return {{"res_value_list", things}};
}

const Handlers handlers{
    {"vip_shop.VipShopInfoReq",
        [](const User& user, const Value&) {
            return Value{{"data_list", soldPacks(user)}};
        }},
    {"vip_shop.TakeShopItemReq", sellPack},
};

const News news{[](const User& user, const Value& told) { told.set("diamond_shop", hasNewPack(user)); }};

}

}
