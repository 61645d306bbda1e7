/*
 * Carries an order from its making to its delivery. It is kept in the world's pay record, where
 * answer makes it and marks it as paid; deliver then hands out the package, counts the payment and
 * tells the owner. For one channel that waits until confirm gets a signed message from the game,
 * for others it follows at once. The order's own fields paid and given keep these steps apart, and
 * each step looks the package up again in the table by the id in the order.
 */
#include "server/payments.h"

#include <algorithm>

#include "core/codecs.h"
#include "core/signatures.h"
#include "core/text.h"
#include "foundation/data/event_ids.h"
#include "server/calendar.h"
#include "server/events.h"
#include "server/handlers.h"
#include "server/tables.h"

namespace server::payments {

namespace {

constexpr std::string_view confirmingChannel = "velmor"; // there the game itself tells of paid orders
constexpr int monthlyCard = 2;                           // a reward_type
constexpr std::int64_t month = 30 * 86'400;              // seconds
constexpr int tenths = 10;                               // a yuan brings ten points of VIP experience
constexpr int firstOrder = 10'000'001;

Value packageOf(const Value& order)
{
    return table("vip_buy")[order["package"]];
}

// --- what he gets

void raiseVip(const Value& info, double experience)
{
    info.set("vip_exp", info["vip_exp"].number() + experience);
    const auto reaches = [&](int level) {
        const Value row = table("vip_function")[level];
        return row && info["vip_exp"].number() >= row["diamond_quest"].number();
    };
    // Climbs level by level, since one payment may pass several thresholds. It ends at the first
    // level that has no row or asks for more than vip_exp, so the last row of the table stops it
    // too.
    while (reaches(info["vip_level"].integer() + 1))
        info.set("vip_level", info["vip_level"].integer() + 1);
}

void addTo(const Value& record, std::string_view field, double amount)
{
    record.set(field, record[field].number() + amount);
}

// The first purchases of a package bring a bonus; afterwards it is smaller.
void give(const User& user, const Value& package, bool hasOwnDiamonds)
{
    const Value counts = begun(user["pay"], "bought", Value::record());
    const std::string id = package["item_id"].text();
    // Read before the count is raised below: with an extra_reward_num of 1 the first purchase
    // finds 0 and brings extra_reward, the second finds 1 and brings reward.
    const bool isOffer = counts[id].integer() < package["extra_reward_num"].integer();
    user.give(hasOwnDiamonds ? id::channelDiamonds : id::diamonds, package["item_num"].integer());
    user.give(hasOwnDiamonds ? id::channelGiftDiamonds : id::giftDiamonds,
        package[isOffer ? "extra_reward" : "reward"].integer());
    addTo(counts, id, 1);
    if (package["reward_type"] == Value(monthlyCard)) {
        const double end = user.info()["vip_valid_end"].number();
        // A card bought while another runs extends it: with 10 days left, the new end is 40 days
        // away. Once the old one has run out, the 30 days count from now.
        user.info().set("vip_valid_end", std::max(end, user.now()) + month);
    }
}

void countPayment(const User& user, const Value& package, bool hasOwnDiamonds)
{
    const double yuan = package["price"].number();
    // A package of 30 yuan brings 300 points here, and the same 300 go into the pay info and
    // today's paid, while paid_yuan grows by 30.
    raiseVip(user.info(), yuan * tenths);
    addTo(user.info(), hasOwnDiamonds ? "velmor_pay_info" : "pay_info", yuan * tenths);
    const double diamonds = package["item_num"].number();
    addTo(payRecords(user), "paid_yuan", yuan);
    addTo(payRecords(user), "paid_diamonds", diamonds);
    const auto springDays = periodOf(user.world, event_ids::springDays);
    if (user.now() <= springDays->end)
        addTo(begun(user["activity"], "paid_days", Value::record()),
            std::to_string(springDays->dayOf(user.now())), diamonds);
    addTo(user.today(), "paid", yuan * tenths);
}

void deliver(World& world, const Value& order)
{
    if (order["given"])
        return;
    // What is bought goes to the account that the order names, whoever has caused the delivery.
    const User owner = world.user(order["account"].text());
    const Value package = packageOf(order);
    const bool hasOwnDiamonds = order["channel"] == Value(confirmingChannel);
    // Set before anything is given: should a later step throw, a repeated call returns above and
    // can't give the package twice.
    order.set("given", true);
    give(owner, package, hasOwnDiamonds);
    countPayment(owner, package, hasOwnDiamonds);
    owner.push("notify.PayResultNotify",
        {{"commodity_buy_result", 0}, {"order_id", order["order_id"]}, {"price", package["price"]}});
    owner.push("notify.GameInfoNotify", newsFor(owner)); // of the gifts for who pays
}

// --- the payment service

Value orders(World& world)
{
    return begun(world["pay"], "orders", Value::record());
}

// Code and channel must both fit. Gives the id of the row, not the row itself, or nothing, on
// which makeOrder gives up.
Value packageFor(const Value& request)
{
    for (const auto& [id, package] : table("vip_buy").fields())
        if (package["paymentCode"] == request["payment"] && package["channel_ab"] == request["channel"])
            return Value(id);
    return {};
}

// Each channel's kit reads fields of its own.
Value makeOrder(World& world, const Value& request)
{
    const auto buyer = world.find(Value(codecs::fromBase64(request["user"].text()).value_or("")).number());
    const Value package = packageFor(request);
    if (!buyer || !package)
        return {};
    // The number follows from how many orders there are: the first is 10000001, the third
    // 10000003. So orders must stay in the record, or a new one could get the number of an old one
    // and replace it.
    const std::string id = std::to_string(firstOrder + int(orders(world).size()));
    const Value order{{"order_id", id}, {"account", buyer->account}, {"package", package},
        {"channel", request["channel"]}, {"user", request["user"]}};
    orders(world).set(id, order);
    const Value row = packageOf(order);
    const std::string name = codecs::urlEncode(row["item_name"].text());
    return {{"order_id", id}, {"total_fee", row["price"]}, {"body", name}, {"orderId", id},
        {"productId", row["paymentCode"]}, {"category", codecs::urlEncode("钻石")}, {"decription", name},
        {"count", 1}};
}

// The user has paid. Where the game has to tell of it, it is given what it needs for that.
Value takeMoney(World& world, const Value& request)
{
    const Value order = orders(world)[request["order"].text()];
    if (!order)
        return {};
    order.set("paid", true);
    if (order["channel"] != Value(confirmingChannel))
        deliver(world, order);
    const Value package = packageOf(order);
    const std::string id = order["order_id"].text();
    return {{"payment", package["paymentCode"]}, {"user", codecs::urlEncode(order["user"].text())},
        {"result",
            id + "," + package["item_id"].text() + ",openid-" + id + ",openkey-" + id + ",token-" + id
                + ",desktop,," + std::string(confirmingChannel)}};
}

// Each part is followed by a bar, the last one too, and then comes the key. The user_id is hashed
// in its URL-encoded form, so the signer has to encode it in the same way.
std::string signatureOf(World& world, const Value& request)
{
    std::string text;
    for (const std::string& part : {request["order_id"].text(), request["commodity_id"].text(),
             codecs::urlEncode(request["user_id"].text()), request["time"].text()})
        text += part + "|";
    return codecs::md5(text + key(world));
}

}

// An unknown path gets an empty value, while a known one whose request can't be met gets a status
// of failure, so the caller can tell them apart.
Value answer(World& world, std::string_view path, const Value& parameters)
{
    const bool isOrder = path == "/pay/order";
    if (!isOrder && path != "/pay/charge")
        return {};
    const Value reply = isOrder ? makeOrder(world, parameters) : takeMoney(world, parameters);
    if (!reply)
        return {{"status", "failure"}};
    reply.set("status", "success");
    return reply;
}

// Has to stay the same from call to call, since signatureOf hashes it anew for each message that
// confirm checks.
std::string key(World& world)
{
    return begun(world["pay"], "key", codecs::md5(signatures::newKeys().secret)).text();
}

void confirm(const User& user, const Value& request)
{
    const Value order = require(orders(user.world)[request["order_id"].text()], Refusal::noSuchOrder);
    // Comes before the look at paid, so only a rightly signed request learns that an order is
    // still pending.
    require(request["sign"].text() == signatureOf(user.world, request), Refusal::badRequest);
    require(order["paid"].truth(), Refusal::orderIsPending);
    deliver(user.world, order);
}

void payBack(const User& user)
{
    const Value paid = require(user["pay"]["pay_back"], Refusal::rewardIsTaken);
    user.give(id::giftDiamonds, paid["pay_back_diamond"].integer());
    raiseVip(user.info(), paid["vip_exp"].number());
    // Emptying the field is what makes this happen once: the next call finds nothing there and is
    // refused.
    user["pay"].set("pay_back", {});
}

Value bought(const User& user)
{
    const Value list = Value::list();
    // The counts lie under the item_id as text, which becomes a number again for the list.
    for (const auto& [id, count] : user["pay"]["bought"].fields())
        list.push({{"key", Value(id).number()}, {"value", count}});
    return list;
}

}
