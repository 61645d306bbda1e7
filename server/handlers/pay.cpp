// What the user has bought for money.
#include "server/handlers.h"
#include "server/payments.h"

namespace server {

namespace {

// Answers the client's requests about purchases for money by handing the user to payments, then
// builds each reply from the request, from what payments returns, or from the user's info read
// after the payback.
Value confirmOrder(const User& user, const Value& request)
{
    payments::confirm(user, request);
    return {{"order_id", request["order_id"]}};
}

Value payBack(const User& user, const Value&)
{
    payments::payBack(user);
    return {{"user_info", user.info()}};
}

const Handlers handlers{
    {"pay.CommodityBuyInfoReq",
        [](const User& user, const Value&) {
            return Value{{"data_list", payments::bought(user)}};
        }},
    {"pay.OrderPaidReq", confirmOrder},
    {"pay.ReceivePayBackReq", payBack},
};

}

}
