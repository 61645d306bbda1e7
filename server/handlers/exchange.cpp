// Gift codes. Some are for everybody, others for whoever is the first.
#include "server/handlers.h"

namespace server {

namespace {

// Many codes may lead to one gift; each user gets it once.
Value redeem(const User& user, const Value& request)
{
    const Value shared = user.world["exchange"], taken = begun(user["exchange"], "taken", Value::record());
    const Value code = require(shared["codes"][request["code_id"].text()], Refusal::noSuchGiftCode);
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
