// What users buy for money: the orders of the payment service, and what the game gives for those that have
// been paid. An order is given once, however often anybody says that it has been paid.
#pragma once

#include <string>
#include <string_view>

#include "core/value.h"
#include "server/user.h"

namespace server::payments {

// Answers the payment service's requests over HTTP, as /pay/order. Nothing for paths that it doesn't have.
Value answer(World& world, std::string_view path, const Value& parameters);

// The key with which the game signs what it tells of paid orders.
std::string key(World& world);

// Takes the word of the user's game for it that an order has been paid, as a pay.OrderPaidReq says it, and
// gives its owner what he has bought. Refuses orders that don't exist, aren't paid or are signed wrongly.
void confirm(const User& user, const Value& request);

// What he paid before the game opened, as a pay.PayBackNotify tells it, is his user["pay"]["pay_back"]. It
// comes back in diamonds, once.
void payBack(const User& user);

// How often the user has bought each package, as a list of {key, value}.
Value bought(const User& user);

}
