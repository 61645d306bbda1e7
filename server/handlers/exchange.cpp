// Gift codes. Some are for everybody, others for whoever is the first.
#include <algorithm>
#include <cctype>
#include <string>

#include "core/text.h"
#include "server/handlers.h"

namespace server {

namespace {

// The client sends what the user has typed. All codes are in capitals.
std::string asPrinted(std::string_view typed)
{
    std::string code(text::trim(typed));
    std::ranges::transform(code, code.begin(), [](unsigned char letter) { return std::toupper(letter); });
    return code;
}

// Many codes may lead to one gift; each user gets it once.
Value redeem(const User& user, const Value& request)
{
    const Value shared = user.world["exchange"], taken = begun(user["exchange"], "taken", Value::record());
    const Value code
        = require(shared["codes"][asPrinted(request["code_id"].text())], Refusal::noSuchGiftCode);
    require(!code.has("end") || user.now() < code["end"].number(), Refusal::giftCodeIsOutdated);
    require(!code["is_used"], Refusal::giftCodeIsUsed);
    const std::string gift = code["gift"].text();
    require(!taken[gift], Refusal::giftTakenBefore);
    taken.set(gift, true);
    if (code["for_one"])
        code.set("is_used", true);
    return {{"res_value_list", user.give(shared["gifts"][gift])}};
}

const Handlers handlers{{"exchange.ExchangeCodeActiveReq", redeem}};

}

}
