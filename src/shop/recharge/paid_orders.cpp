#include "shop/recharge/paid_orders.h"

#include <algorithm>
#include <string_view>
#include <vector>

#include "core/credentials.h"
#include "core/store.h"
#include "core/text.h"

namespace paidOrders {

namespace {

// An order never moves from one place to another, so none can be lost on the way. Where nothing can be
// encrypted, and in earlier versions, they stand in the store, which only the user can read.
struct Place {
    std::string_view key;
    bool isEncrypted;
};
constexpr Place forFirst[]{{"velmor_payment_info", true}, {"velmor_payment_info", false}};
constexpr Place forOthers[]{{"velmor_payment_info_waiting", true}, {"velmor_payment_info_waiting", false}};
constexpr Place places[]{forFirst[0], forFirst[1], forOthers[0], forOthers[1]};

std::vector<std::string> ordersIn(const Place& place)
{
    std::vector<std::string> orders
        = text::split(place.isEncrypted ? credentials::get(place.key, credentials::Keeper::file).value_or("")
                                        : store::get(place.key).text(),
            "\n");
    std::erase(orders, "");
    return orders;
}

bool write(const Place& place, const std::vector<std::string>& orders)
{
    std::string lines;
    for (const std::string& order : orders)
        lines += (lines.empty() ? "" : "\n") + order;
    return place.isEncrypted ? credentials::set(place.key, lines, credentials::Keeper::file)
                             : store::set(place.key, lines);
}

std::string_view idOf(std::string_view order)
{
    return order.substr(0, order.find(','));
}

bool isKnown(const std::string& order)
{
    return std::ranges::any_of(places, [&](const Place& place) {
        const auto orders = ordersIn(place);
        return std::ranges::find(orders, idOf(order), idOf) != orders.end();
    });
}

}

std::string first()
{
    for (const Place& place : places)
        if (const auto orders = ordersIn(place); !orders.empty())
            return orders.front();
    return "";
}

void removeFirst()
{
    for (const Place& place : places)
        if (auto orders = ordersIn(place); !orders.empty()) {
            orders.erase(orders.begin());
            write(place, orders);
            return;
        }
}

bool add(const std::string& order)
{
    if (isKnown(order))
        return true;
    return std::ranges::any_of(first().empty() ? forFirst : forOthers, [&](const Place& place) {
        auto orders = ordersIn(place);
        orders.push_back(order);
        return write(place, orders);
    });
}

}
