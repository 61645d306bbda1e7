// The shops for goods. Each has a number of places, and for each of these a choice of things
// (start/world/shop.json). Some of them are on sale until the next of the times in the table
// `shoptime_auto_refresh`, or until the user asks for others.
#include <algorithm>
#include <string>

#include "core/text.h"
#include "foundation/data/unlock_ids.h"
#include "server/handlers.h"
#include "server/tables.h"

namespace server {

namespace {

Value assortment(const User& user, const Value& kind)
{
    return require(
        user.world["shop"]["shops"].at(std::size_t(std::max(kind.integer(), -1)) + 1), Refusal::badRequest);
}

double lastRenewal(const Clock& clock)
{
    constexpr double minutes = 60;
    double last = 0;
    for (const Value& time : table("shoptime_auto_refresh"))
        for (const int day : {clock.today() - 1, clock.today()}) {
            const double at = Clock::timeOn(day, time["hour"].number() + time["minute"].number() / minutes);
            if (at <= double(clock.now()))
                last = std::max(last, at);
        }
    return last;
}

// --- what the user finds in a shop

Value shopOf(const User& user, const Value& kind)
{
    return begun(user["shop"], kind.text("0"), Value::record());
}

// Fragments of some player who is said to be found in that shop (the column `from` of the players), at the
// price for his rank.
Value fragmentsFrom(const User& user, const Value& choice)
{
    const Value players = Value::list();
    for (const auto& [id, player] : table("player_data").fields())
        if (const auto shops = text::split(player["from"].text(), ",");
            std::ranges::find(shops, choice["players_from"].text()) != shops.end())
            players.push(Value(id).number());
    const Value player = user.world.oneOf(players), rank = table("player_data")[player]["rank_id"];
    const Value prices = choice["prices_by_rank"];
    return {{"item_id", player}, {"item_num", choice["item_num"]},
        {"price", prices.at(std::min(std::size_t(rank.integer()), prices.size()))},
        {"price_type", choice["price_type"]}, {"unlock_level", choice["unlock_level"]}};
}

void renew(const User& user, const Value& kind)
{
    const Value goods = Value::list();
    for (const Value& choice : assortment(user, kind)["cells"]) {
        const Value chosen = user.world.oneOf(choice),
                    thing = chosen.has("players_from") ? fragmentsFrom(user, chosen) : chosen.copy();
        thing.set("cell_id", goods.size() + 1);
        goods.push(thing);
    }
    shopOf(user, kind).set("item_list", goods);
    shopOf(user, kind).set("renewed", user.world.clock.now());
}

bool isOutdated(const User& user, const Value& kind)
{
    const Value renewed = shopOf(user, kind)["renewed"];
    return !renewed || renewed.number() < lastRenewal(user.world.clock);
}

std::string refreshesOf(const Value& kind)
{
    return "shop_refreshes_" + kind.text("0");
}

Value show(const User& user, const Value& request)
{
    const Value kind = request["shop_type"];
    const int free = assortment(user, kind)["free_refreshes"].integer(),
              made = user.today()[refreshesOf(kind)].integer();
    if (isOutdated(user, kind))
        renew(user, kind);
    return {{"item_list", shopOf(user, kind)["item_list"]}, {"refresh_cnt", made},
        {"free_cnt_left", std::max(free - made, 0)}};
}

// The first ones of a day can be free.
Value refresh(const User& user, const Value& request)
{
    const Value kind = request["shop_type"];
    const int made = user.today()[refreshesOf(kind)].integer();
    if (made >= assortment(user, kind)["free_refreshes"].integer())
        user.pay(id::diamonds, price("shopRefresh", made));
    user.today().set(refreshesOf(kind), made + 1);
    renew(user, kind);
    return {{"item_list", shopOf(user, kind)["item_list"]}, {"refresh_cnt", made + 1}};
}

// --- buying

int guildLevel(const User& user)
{
    return find(
        user.world["association"]["asso_brief"], "association_id", user.info()["guild_id"].number())["lv"]
        .integer();
}

// He buys what he has last been told of, also when the shop would be renewed by now: he may have it open.
Value buy(const User& user, const Value& request)
{
    constexpr int leagueStore = 0;
    const Value kind = request["shop_type"];
    if (kind.integer() == leagueStore)
        user.needsUnlocked(unlock_ids::leagueShop);
    const Value goods = require(
        find(shopOf(user, kind)["item_list"], "cell_id", request["cell_id"].number()), Refusal::noSuchGoods);
    const int id = goods["item_id"].integer(), count = goods["item_num"].integer();
    require(!goods["has_buy"], Refusal::goodsAreSoldOut);
    require(goods["unlock_level"].integer() <= guildLevel(user), Refusal::notOpenYet);
    user.needsRoom(id, count);
    user.pay(goods["price_type"].integer(), goods["price"].integer());
    user.give(id, count);
    goods.set("has_buy", true);
    return {};
}

const Handlers handlers{
    {"shop.ShopInfoReq", show},
    {"shop.RefreshListReq", refresh},
    {"shop.BuyItemReq", buy},
};

}

}
