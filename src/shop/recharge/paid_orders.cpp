/*
 * Keeps each paid order in an encrypted entry of its own and goes on reading the older lists
 * beside them. The queries all go through all(), which merges both kinds into one list without
 * repeated numbers. That the server has refused an order is a separate mark in the store, found by
 * the order's number, so the order itself stays untouched when it is set aside.
 */
#include "shop/recharge/paid_orders.h"

#include <algorithm>

#include "core/credentials.h"
#include "core/store.h"
#include "core/text.h"

namespace paidOrders {

namespace {

constexpr std::string_view orderKey = "velmor_order_", refusedKey = "velmor_refused_"; // and its number

// Earlier versions kept them in these lists, a line each; and where nothing can be encrypted they still stand
// in the store, which only the user can read.
struct List {
    std::string_view key;
    bool isEncrypted;
};
constexpr List lists[]{{"velmor_payment_info", true}, {"velmor_payment_info", false},
    {"velmor_payment_info_waiting", true}, {"velmor_payment_info_waiting", false}};
// Tied to the order of the lists above: add falls back on this one.
constexpr const List& unencrypted = lists[1];

std::vector<std::string> ordersIn(const List& list)
{
    std::vector<std::string> orders = text::split(
        list.isEncrypted ? credentials::get(list.key).value_or("") : store::get(list.key).text(), "\n");
    // Empty lines would otherwise count as orders with the number "".
    std::erase(orders, "");
    return orders;
}

bool write(const List& list, const std::vector<std::string>& orders)
{
    std::string lines;
    for (const std::string& order : orders)
        lines += (lines.empty() ? "" : "\n") + order;
    return list.isEncrypted ? credentials::set(list.key, lines) : store::set(list.key, lines);
}

std::string keyOf(std::string_view beginning, const std::string& number)
{
    return std::string(beginning) + number;
}

std::vector<std::string> all()
{
    std::vector<std::string> orders;
    const auto take = [&](const std::string& order) {
        // The first line found for a number wins: of "17,a" in a list and "17,b" in an entry only
        // "17,a" is kept.
        if (std::ranges::find(orders, numberOf(order), numberOf) == orders.end())
            orders.push_back(order);
    };
    for (const List& list : lists)
        std::ranges::for_each(ordersIn(list), take);
    for (const std::string& key : credentials::keys(orderKey))
        if (const auto order = credentials::get(key))
            take(*order);
    return orders;
}

std::vector<std::string> all(bool areRefused)
{
    std::vector<std::string> orders = all();
    std::erase_if(orders, [&](const std::string& order) {
        // An order without a mark counts as waiting.
        return store::get(keyOf(refusedKey, numberOf(order))).truth() != areRefused;
    });
    return orders;
}

}

std::string numberOf(std::string_view order)
{
    // Without a comma the whole text is the number, so a bare number may be passed too.
    return std::string(order.substr(0, order.find(',')));
}

std::vector<std::string> waiting()
{
    return all(false);
}

std::vector<std::string> refused()
{
    return all(true);
}

bool add(const std::string& order)
{
    const std::vector<std::string> known = all();
    // A number that is known already is a success and its line stays as it was. The list below is
    // tried only when the encrypted entry couldn't be written.
    if (std::ranges::find(known, numberOf(order), numberOf) != known.end()
        || credentials::set(keyOf(orderKey, numberOf(order)), order))
        return true;
    std::vector<std::string> orders = ordersIn(unencrypted);
    orders.push_back(order);
    return write(unencrypted, orders);
}

void setAside(const std::string& number)
{
    store::set(keyOf(refusedKey, number), true);
}

void remove(const std::string& number)
{
    if (credentials::get(keyOf(orderKey, number)))
        credentials::remove(keyOf(orderKey, number));
    // One number can stand in several places, so no list is skipped, but only those that lost a
    // line are written again. The mark goes last; left behind, it would put a later order with
    // this number among the refused.
    for (const List& list : lists) {
        std::vector<std::string> orders = ordersIn(list);
        if (std::erase_if(orders, [&](const std::string& order) { return numberOf(order) == number; }) > 0)
            write(list, orders);
    }
    if (store::get(keyOf(refusedKey, number)))
        store::set(keyOf(refusedKey, number), {});
}

}
