// More tries for today, which the modes sell for diamonds. Each costs more than the one before, and the
// user's VIP level says how many he may buy.
#pragma once

#include <functional>
#include <string_view>

#include "core/value.h"

namespace modes {

struct MoreTries {
    std::string_view question;   // its row in the table `game_text`
    std::string_view privilege;  // the column of `vip_function` with how many there are
    Value prices;                // a table
    std::function<int()> bought; // today
    std::function<bool()> request;
    std::function<void()> done; // takes over what the reply tells
};
void offerTries(const MoreTries& offer);

}
