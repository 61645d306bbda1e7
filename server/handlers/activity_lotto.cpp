// Six prizes lie open on the table. They are shuffled face down, and then the user turns some of them, each
// for more diamonds than the one before, also after he has had new ones dealt. Each day begins with new
// cards. Lotto slips stay, and each time that the event runs its shop has everything again.
#include <algorithm>

#include "foundation/data/event_ids.h"
#include "server/calendar.h"
#include "server/events.h"
#include "server/handlers.h"
#include "server/tables.h"

namespace server {

namespace {

constexpr std::size_t cards = 6;
constexpr int open = 0, faceDown = 1, turned = 2; // states of a card

Value plan(const User& user)
{
    return user.world["activity"]["lotto"];
}

void shuffle(const User& user, const Value& list)
{
    for (std::size_t last = list.size(); last > 1; --last) {
        const auto other = std::size_t(user.world.chance.random(1, int(last)));
        const Value moved = list.at(last);
        list.setAt(last, list.at(other));
        list.setAt(other, moved);
    }
}

// Prizes are {res_id, res_val}, each of them on no more than one card.
void deal(const User& user, const Value& game)
{
    const Value prizes = plan(user)["prizes"].copy();
    shuffle(user, prizes);
    const Value dealt = Value::list();
    for (std::size_t place = 1; place <= cards; ++place) {
        const Value prize = prizes.at(place);
        dealt.push({{"key", prize["res_id"]}, {"value", prize["res_val"]}, {"status", open}});
    }
    game.set("cards", dealt);
}

Value gameOf(const User& user)
{
    const Value game = begun(user.today(), "lotto", Value::record());
    if (!game.has("cards"))
        deal(user, game);
    return game;
}

// Beyond the table its last row goes on.
Value rowFor(std::string_view name, int number)
{
    return table(name)[std::min(number, int(table(name).size()))];
}

Value exchanges(const User& user)
{
    const Value own = user["activity"], period = periodOf(user.world, event_ids::lotto)->number;
    if (begun(own, "lotto_period", period) != period) {
        own.set("lotto_period", period);
        own.set("lotto_exchanges", {});
    }
    return begun(own, "lotto_exchanges", Value::list());
}

// What lies on a card that is face down is nobody's business yet.
Value told(const User& user)
{
    const Value game = gameOf(user), shown = Value::list();
    for (const Value& card : game["cards"])
        shown.push(card["status"] == Value(faceDown) ? Value{{"status", faceDown}} : card);
    return {{"lottery_num", user.count(id::lottoSlips)}, {"lottery_refresh", game["redeals"].integer()},
        {"flop_count", game["turned"].integer()}, {"lottery_exchange_vec", exchanges(user)},
        {"lottery_card_vec", shown}};
}

// Nobody is sold a voucher for a jersey when there are none left.
Value offers(const User& user)
{
    const bool hasJerseys = !user.world["item"]["jersey_codes"].empty();
    const Value sold = Value::list();
    for (const Value& offer : plan(user)["offers"])
        if (hasJerseys || offer["item_id"] != Value(id::jerseyVoucher))
            sold.push(offer);
    return sold;
}

Value showTable(const User& user, const Value&)
{
    needsEvent(user, event_ids::lotto);
    return {{"lottery_info", told(user)}, {"shop_item_vec", offers(user)}};
}

Value redeal(const User& user, const Value&)
{
    needsEvent(user, event_ids::lotto);
    const Value game = gameOf(user);
    const int made = game["redeals"].integer();
    require(made < table("lotto_vip_limit")[user.info()["vip_level"].number()]["refresh_limit"].integer(),
        Refusal::noRefreshesLeft);
    user.pay(id::diamonds, rowFor("lotto_diamond_cost", made + 1)["cost"].integer());
    game.set("redeals", made + 1);
    deal(user, game);
    return {{"lottery_info", told(user)}};
}

Value turnFaceDown(const User& user, const Value&)
{
    needsEvent(user, event_ids::lotto);
    const Value dealt = gameOf(user)["cards"];
    for (const Value& card : dealt) {
        require(card["status"] == Value(open), Refusal::badRequest);
        card.set("status", faceDown);
    }
    shuffle(user, dealt);
    return {{"lottery_info", told(user)}};
}

Value turn(const User& user, const Value& request)
{
    needsEvent(user, event_ids::lotto);
    const Value game = gameOf(user);
    const Value card = game["cards"].at(std::size_t(std::max(fromOne(request["index"]), 0)));
    require(card["status"] == Value(faceDown), Refusal::badRequest);
    const int before = game["turned"].integer();
    const bool isVip = user.info()["vip_level"].integer() > 0;
    user.pay(
        id::diamonds, rowFor("lotto_flop", before + 1)[isVip ? "flop_cost_v" : "flop_cost_v0"].integer());
    card.set("status", turned);
    game.set("turned", before + 1);
    user.give(card["key"].integer(), card["value"].integer());
    return {{"lottery_info", told(user)},
        {"item_info", {{"item_template_id", card["key"]}, {"item_count", card["value"]}}}};
}

Value exchange(const User& user, const Value& request)
{
    needsEvent(user, event_ids::lotto);
    const Value offer = require(find(offers(user), "id", request["id"].number()), Refusal::noSuchGoods);
    Value made = find(exchanges(user), "key", offer["id"].number());
    if (!made) {
        made = {{"key", offer["id"]}, {"value", 0}};
        exchanges(user).push(made);
    }
    require(made["value"].number() < offer["times"].number(), Refusal::noExchangesLeft);
    made.set("value", made["value"].number() + 1);
    user.pay(id::lottoSlips, offer["total_price"].integer());
    const Value things = user.give(amounts(offer["item_id"], offer["num"]));
    return {{"lottery_info", told(user)}, {"items", things}};
}

const Handlers handlers{
    {"activity.LotteryCardInfoReq", showTable},
    {"activity.LotteryRefreshReq", redeal},
    {"activity.LotteryShuffleReq", turnFaceDown},
    {"activity.LotteryFlopReq", turn},
    {"activity.LotteryExchangeReq", exchange},
};

const Event event{{.id = event_ids::lotto}};

}

}
