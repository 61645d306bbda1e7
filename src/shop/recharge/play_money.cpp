/*
 * Answers the bridge calls with which RechargeManager pays: an alert asks the user, and the
 * payment service is then told to charge the order. For velmor the service's result goes back to
 * the game through the bridge's callback, and until that is done the order's id lies in the store,
 * so that the next start can catch up on it. For the other channels the game hears nothing back.
 * The address of the service comes from the settings, so these have to be loaded before install.
 */
#include "shop/recharge/play_money.h"

#include <string_view>
#include <utility>

#include "core/background.h"
#include "core/bridge.h"
#include "core/codecs.h"
#include "core/http.h"
#include "core/json.h"
#include "core/store.h"
#include "foundation/device/native.h"
#include "foundation/screens/alert_layer.h"
#include "foundation/screens/mylib.h"
#include "shop/recharge/paid_orders.h"
#include "shop/recharge/recharge_manager.h"
#include "startup/account/login_manager.h"
#include "startup/account/sdk_login.h"
#include "startup/services.h"

namespace playMoney {

namespace {

constexpr std::string_view untoldKey = "play_money_order"; // paid, but the game hasn't taken notice yet

constexpr std::string_view unreachable = "网络连接错误，请重试";

bool isAsking = false;

std::string service()
{
    return services::settings()["paymentServer"].text();
}

// What the service says; nothing when it can't be reached.
Value ask(const std::string& address)
{
    const http::Reply reply = http::get(address);
    // A body that isn't JSON counts as no answer too. Callers rely on the difference between this
    // empty value and a reply that says something other than success.
    return reply.succeeded() ? json::parse(reply.body).value.value_or(Value()) : Value();
}

bool hasSucceeded(const Value& reply)
{
    return reply["status"] == Value("success");
}

Value takeMoney(const std::string& order)
{
    return ask(service() + "/charge?order=" + codecs::urlEncode(order));
}

void askUser(const std::string& what, cAlertLayer::Action pay)
{
    isAsking = true;
    mylib::showAlert(
        "模拟支付\n" + cAlertLayer::plainText(what), [] { isAsking = false; },
        [pay = std::move(pay)] {
            // The flag falls first, because pay can show an alert of its own, and isPlaying would
            // take that one for the question.
            isAsking = false;
            pay();
        });
}

std::string priced(const std::string& name, const Value& yuan)
{
    return name + "，" + yuan.text() + "元";
}

// --- velmor: the game hears of a payment and tells the server

// What the last run didn't get to. Answers whether nothing is left.
bool tellOfUntold()
{
    const std::string order = store::get(untoldKey).text();
    if (order.empty())
        return true;
    const Value paid = takeMoney(order);
    // A reply without success leaves nothing to tell, so it counts as told. No reply at all also
    // gets here as true, but then the empty paid in the last line keeps the order for another try,
    // as does a result that couldn't be kept.
    const bool isTold = !hasSucceeded(paid)
        || RechargeManager::keepResult(paid["payment"].text(), paid["user"].text(), paid["result"].text());
    return paid && isTold && store::set(untoldKey, {});
}

// Each game on one's own machine has a server of its own, which doesn't know the orders of earlier ones.
void forgetOrdersOfOtherServers()
{
    for (const auto& orders : {paidOrders::waiting(), paidOrders::refused()})
        for (const std::string& order : orders) {
            const std::string number = paidOrders::numberOf(order);
            const Value known = takeMoney(number);
            // Only a reply that denies the order removes it. When the service can't be reached,
            // the order stays.
            if (known && !hasSucceeded(known))
                paidOrders::remove(number);
        }
}

void pay(const std::string& order, const bridge::Callback& tellGame)
{
    // Written before the service is asked: if the game stops between the charge and the callback,
    // tellOfUntold finds the order at the next start.
    store::set(untoldKey, order);
    const Value paid = takeMoney(order);
    if (!hasSucceeded(paid))
        return mylib::showAlert(unreachable);
    tellGame(paid["result"]);
    background::post([] { store::set(untoldKey, {}); }); // comes after that call
}

bridge::Answer charge(const Value& arguments, const bridge::Callback& tellGame)
{
    // The store has room for one untold order only, and pay would overwrite it. So no new order is
    // made until the earlier one is settled.
    const Value order = tellOfUntold() ? ask(arguments.at(1).text()) : Value();
    if (hasSucceeded(order))
        askUser(priced(codecs::urlDecode(order["body"].text()), order["total_fee"]),
            [id = order["order_id"].text(), tellGame] { pay(id, tellGame); });
    else
        mylib::showAlert(unreachable);
    return {true, {}};
}

// The channel vouches for the account that plays already.
bridge::Answer logIn(const Value&, const bridge::Callback& tellGame)
{
    tellGame(LoginManager::getUid() + "," + LoginManager::getToken() + "," + LoginManager::getChannel());
    return {true, {}};
}

void playVelmor()
{
    bridge::answer(native::androidChannel, "doCharge", charge);
    bridge::answer(native::androidChannel, "isPlaying", [](const Value&, const bridge::Callback&) {
        // Asks for the alert as well, so that a flag left standing after the alert has gone
        // doesn't hold up further payments.
        return bridge::Answer{true, isAsking && cAlertLayer::isOpen()};
    });
    bridge::answer(native::androidChannel, "login", logIn);
    SdkLogin::saveSDKLoginTime(std::string(LoginManager::ownChannel));
    // This may add an order to paidOrders, so it runs first and the next step checks that order
    // too.
    tellOfUntold();
    forgetOrdersOfOtherServers();
}

// --- the others: the server hears of payments by itself

void payOrder(const std::string& order)
{
    if (!hasSucceeded(takeMoney(order)))
        mylib::showAlert(unreachable);
}

void playOthers()
{
    bridge::answer("SdkManager", "payOrder", [](const Value& arguments, const bridge::Callback&) {
        // The places count from 1, in the order in which payOnIos sends them: body, order_id,
        // total_fee.
        askUser(priced(arguments.at(1).text(), arguments.at(3)),
            [order = arguments.at(2).text()] { payOrder(order); });
        return bridge::Answer{true, {}};
    });
    bridge::answer("IapManager", "purchase", [](const Value& arguments, const bridge::Callback&) {
        askUser(arguments["productId"].text(), [order = arguments["orderId"].text()] { payOrder(order); });
        return bridge::Answer{true, {}};
    });
}

}

void install(const std::string& channel)
{
    isAsking = false;
    bridge::settings().paymentChannel = channel;
    bridge::settings().paymentUrl = service() + "/order";
    bridge::settings().orderKey = services::settings()["orderKey"].text();
    // Whatever isn't velmor gets the answers for both other bridges; RechargeManager::doCharge
    // picks between them by the channel.
    channel == "velmor" ? playVelmor() : playOthers();
}

}
