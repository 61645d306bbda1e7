/*
 * Starts payments and follows velmor's paid orders until the game server acknowledges them.
 * doCharge chooses the way by platform, bridge and channel. What velmor reports becomes an order
 * line that paidOrders keeps before it is sent. confirmOnce sends a line and waits, while the
 * network's hooks write what they hear into the shared hearing() and the stored status, from which
 * it then reads the answer. Both have room for one order, so orders are sent one after another.
 */
#include "shop/recharge/recharge_manager.h"

#include <algorithm>
#include <array>
#include <cstdint>
#include <string_view>
#include <utility>
#include <vector>

#include "core/bridge.h"
#include "core/clock.h"
#include "core/http.h"
#include "core/json.h"
#include "core/log.h"
#include "core/store.h"
#include "core/text.h"
#include "core/wait.h"
#include "foundation/device/game_config.h"
#include "foundation/device/native.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/screens/alert_layer.h"
#include "foundation/screens/mylib.h"
#include "foundation/settings/chosen_server.h"
#include "foundation/user/kept.h"
#include "foundation/user/user_data.h"
#include "protocol/actions/shops.h"
#include "protocol/doubt.h"
#include "protocol/hooks.h"
#include "shop/recharge/paid_orders.h"
#include "startup/account/login_manager.h"
#include "startup/account/sdk_login.h"
#include "startup/services.h"

namespace RechargeManager {

namespace {

constexpr std::string_view appStoreBridge = "IapManager", iosBridge = "SdkManager";
constexpr std::string_view velmor = "velmor", appStore = "appstore";
constexpr std::array<std::string_view, 4> iosChannels{"itools", "xy", "pp", "i4"};
constexpr std::string_view statusKey = "send_payment_status";

constexpr std::int64_t loginIsGood = 5400; // seconds
constexpr int attempts = 3;
constexpr double pause = 2; // seconds, in which the server's acknowledgement may come
constexpr int fenPerYuan = 100;
// Both lines are read by position. The twelve fields are those that orderOf joins and confirmOnce
// takes apart, so the three have to change together.
constexpr std::size_t resultFields = 8, orderFields = 12;

// Holds references to doCharge's arguments, so it mustn't outlive that call. What a callback needs
// later has to be copied, as payWithVelmor does.
struct Purchase {
    const std::string &paymentCode, &user, &server;
    double price;
};

std::vector<std::string> fieldsOf(std::string text, std::size_t count)
{
    std::vector<std::string> fields = text::split(std::move(text), ",");
    // Makes every index below count valid: "17,a" with a count of 8 gives two fields and six empty
    // ones. Surplus fields are dropped.
    fields.resize(count);
    return fields;
}

// --- paid orders

// "" when the channel tells of no order: then nothing has been paid. A line break at the end of its text
// would part the order in two.
std::string orderOf(const std::string& paymentCode, const std::string& user, const std::string& result)
{
    const std::vector<std::string> paid = fieldsOf(std::string(text::trim(result)), resultFields);
    const std::string &order = paid[0], &commodity = paid[1], &channel = paid[7];
    // Read once, because the same time goes into the signature and into the line; a second reading
    // could differ by a second.
    const std::string time = std::to_string(clocks::now());
    if (order.empty())
        return "";
    std::string text = order;
    for (const std::string& field :
        {commodity, channel, SdkManager::buildOrderSign(order, commodity, user, time), paymentCode, paid[2],
            paid[3], paid[4], paid[5], paid[6], time, user})
        text += "," + field;
    return text;
}

// None means that neither an acknowledgement nor a refusal was heard in time, so the order may
// still go either way.
enum class Answer { acknowledged, refused, none };
enum class Refusal { shown, silent }; // to the user

// What the dispatcher hears of the order that was sent last.
struct Hearing {
    std::string number;
    Refusal refusal = Refusal::shown;
    bool isRefused = false;
};
Hearing& hearing()
{
    static Hearing hearing;
    return hearing;
}

// Carries no number, so a refusal is put down to the order sent last. The result tells the caller
// whether the user is to see it; it is noted in both cases.
bool hearRefusal()
{
    hearing().isRefused = true;
    return hearing().refusal == Refusal::shown;
}

// It may be a late one, of an order before.
void hearAcknowledgement(const std::string& number)
{
    paidOrders::remove(number);
    // The order is settled whichever it is, but the status belongs to the one sent last. If 17 is
    // acknowledged while 18 is under way, "done" would wrongly end the wait for 18.
    if (number == hearing().number)
        saveSendPayStatus("done");
}

// An acknowledgement may also come shortly after the answer.
Answer confirmOnce(const std::string& order, Refusal refusal)
{
    const std::vector<std::string> field = fieldsOf(order, orderFields);
    // Set before sending, so that an answer finds the right number however early it comes. This
    // also clears the refusal of the attempt before.
    hearing() = {field[0], refusal};
    cNetwork::tryAgain();
    Actions::checkOutOrderInfo({.order_id = field[0],
        .commodity_id = field[1],
        .channel = field[2],
        .sign = field[3],
        .paymentcode = field[4],
        .openid = field[5],
        .openkey = field[6],
        .pay_token = field[7],
        .pf = field[8],
        .pfkey = field[9],
        .time = field[10],
        .user_id = field[11]});
    sleepFor(pause);
    // Asked before the refusal: when both were heard, the acknowledgement counts, since the order
    // has been removed by then.
    if (getSendPayStatus() == "done")
        return Answer::acknowledged;
    return hearing().isRefused ? Answer::refused : Answer::none;
}

// Refused it is only when the server has said so each time.
Answer confirm(const std::string& order)
{
    // Clears a "done" left by the order before, which would pass for this one's. It isn't repeated
    // for each attempt, so an acknowledgement that comes late, after an earlier attempt, still
    // counts.
    saveSendPayStatus("sending");
    int refusals = 0;
    for (int attempt = 0; attempt < attempts; ++attempt) {
        const Answer answer = confirmOnce(order, Refusal::shown);
        if (answer == Answer::acknowledged)
            return answer;
        refusals += answer == Answer::refused;
    }
    // Refused, none, refused makes 2 of 3, so the answer is none and the order stays among the
    // waiting ones.
    return refusals == attempts ? Answer::refused : Answer::none;
}

// Each once after a login. The user reads of all that are refused again in one alert.
void retry(const std::vector<std::string>& refused)
{
    const Value visit = SceneManager::lastVisit("RechargeManager");
    if (visit["hasRetried"])
        return;
    // Noted before the first is sent: the round counts as done even if it breaks off below, and a
    // further call doesn't begin another.
    visit.set("hasRetried", true);
    std::string numbers;
    for (const std::string& order : refused) {
        saveSendPayStatus("sending");
        const Answer answer = confirmOnce(order, Refusal::silent);
        // Without an answer the rest isn't tried either. The numbers refused up to here are still
        // shown.
        if (answer == Answer::none)
            break;
        if (answer == Answer::refused)
            numbers += (numbers.empty() ? "" : "、") + paidOrders::numberOf(order);
    }
    if (!numbers.empty())
        mylib::showAlert(
            "订单" + cAlertLayer::plainText(numbers) + "仍未到账。\n请把订单号和经理ID告诉客服。");
}

// --- Android

Value askAndroid(std::string_view method, const Value& arguments = Value::list())
{
    return bridge::call(native::androidChannel, method, arguments).result;
}

// Whatever the user has written into his name, it stays one value.
std::string androidParameters(std::string_view channel)
{
    const Value server = chosenServer();
    const Value fields{{"serverName", server["name"].text()}, {"roleName", cUserData::user().user_name},
        {"userLevel", kept::userInfo()["level"].integer(1)}, {"balance", cUserData::diamonds()}};
    if (channel == velmor)
        fields.set("zoneid", server["zone_id"].integer());
    std::string text = "encode=1";
    for (const auto& [name, value] : fields.fields())
        text += "&" + std::string(name) + "=" + SdkManager::urlEncode(value.text());
    return text;
}

void logInAnew()
{
    SceneManager::tranforScene(scene_mode::login, {}, {}, true);
    askAndroid("setLogin", Value::list({false}));
    SdkLogin::doSDKLogin();
}

void payWithVelmor(const std::string& url, const std::string& paymentCode, const std::string& user)
{
    // As long as an order waits, no new payment starts. The old one is sent again instead, and the
    // user gets this alert whatever comes of it.
    if (const std::string order = getVelmorPayInfo(); !order.empty()) {
        sendVelmorPayInfo(order);
        return mylib::showAlert("支付正在进行中，请等待上一次支付完成，再次发起支付");
    }
    // After 5400 seconds, an hour and a half, the user is sent to log in. The payment isn't kept
    // for afterwards; he has to begin it again.
    if (clocks::now() - SdkLogin::getSDKLoginTime(LoginManager::getChannel()) > loginIsGood)
        return logInAnew();
    // The callback may come after this function has returned, so it holds copies of both strings.
    bridge::call(
        native::androidChannel, "doCharge", Value::list({url}), [paymentCode, user](const Value& result) {
            if (const std::string order = orderOf(paymentCode, user, result.text()); !order.empty())
                sendVelmorPayInfo(order);
        });
}

void payOnAndroid(const Purchase& purchase, const std::string& channel)
{
    if (askAndroid("isPlaying", Value::list({channel})).truth()) {
        askAndroid("hideLoadingDialog");
        return mylib::showAlert("支付正在进行中，请等待这次支付完成，再次发起支付");
    }
    // Encoded once, here. This form goes into the URL and, with velmor, also into the signature
    // and the last field of the order line.
    const std::string user = SdkManager::urlEncode(purchase.user);
    const std::string url = SdkManager::buildPaymentUrl(
        purchase.paymentCode, user, purchase.server, channel, androidParameters(channel));
    // Only velmor's result is awaited here; with the other channels the call passes no callback.
    if (channel == velmor)
        payWithVelmor(url, purchase.paymentCode, user);
    else
        askAndroid("doCharge", Value::list({url}));
}

// --- iOS: an order is made first

struct Order {
    Value fields;
    // Empty means that the order was made. It points at literals, so it stays valid after
    // makeOrder has returned.
    std::string_view problem = ""; // for the user
};

Order makeOrder(const Purchase& purchase, const std::string& channel)
{
    constexpr std::string_view unreachable = "网络连接错误，请重试";
    const std::string url = SdkManager::buildPaymentUrl(
        purchase.paymentCode, SdkManager::urlEncode(purchase.user), purchase.server, channel, "encode=1");
    // The URL already carries the user, so the address is checked before the request is made.
    if (!services::isSafeForSecrets(url)) {
        logging::write("The payment service has no address that is safe for orders");
        return {{}, unreachable};
    }
    const http::Reply reply = http::get(url);
    if (reply.status != 200)
        return {{}, unreachable};
    // A body that can't be read becomes an empty value, fails the test for success and is reported
    // like a refused order, not like a broken connection.
    const Value order = json::parse(reply.body).value.value_or(Value());
    if (order["status"] != Value("success"))
        return {{}, "未能正确获取商品信息，请重试"};
    return {order};
}

void payOnIos(const Purchase& purchase, const std::string& channel)
{
    const auto [order, problem] = makeOrder(purchase, channel);
    if (!problem.empty())
        return mylib::showAlert(problem);
    bridge::call(iosBridge, "payOrder",
        Value::list({SdkManager::urlDecode(order["body"].text()), order["order_id"], order["total_fee"]}));
}

void payInAppStore(const Purchase& purchase, const std::string& channel)
{
    bridge::call(appStoreBridge, "showLoadingDialog", Value::record());
    const auto [order, problem] = makeOrder(purchase, channel);
    if (!problem.empty()) {
        // No purchase follows on this way, so the dialog opened above has to be closed here.
        bridge::call(appStoreBridge, "hideLoadingDialog", Value::record());
        return mylib::showAlert(problem);
    }
    // The total is told in hundredths: a price of 6 yuan becomes 600.
    onDecodeResult(order, purchase.price * fenPerYuan, "CNY");
    bridge::call(
        appStoreBridge, "purchase", {{"orderId", order["orderId"]}, {"productId", order["productId"]}});
}

// Goes by the channel the game was downloaded from, while doCharge goes by the payment channel.
// The two reports to the analytics below depend on it.
bool isFromAppStore()
{
    return SdkManager::getDownloadChannel() == appStore;
}

}

void doCharge(
    const std::string& paymentCode, const std::string& user, const std::string& server, double price)
{
    const Purchase purchase{paymentCode, user, server, price};
    const std::string channel = SdkManager::getPaymentChannel();
    // Asked by bridge as well as by platform: playMoney answers "doCharge" for velmor, and with it
    // any platform takes this way. The later branches need both the right channel and a bridge
    // that answers; otherwise the user reads that payment isn't open.
    if (game_config::targetPlatform == game_config::Platform::android
        || bridge::has(native::androidChannel, "doCharge"))
        payOnAndroid(purchase, channel);
    else if (std::ranges::find(iosChannels, channel) != iosChannels.end()
        && bridge::has(iosBridge, "payOrder"))
        payOnIos(purchase, channel);
    else if (channel == appStore && bridge::has(appStoreBridge, "purchase"))
        payInAppStore(purchase, channel);
    else
        mylib::showAlert("功能暂未开放");
}

// An order that can't be kept is told to the server all the same.
void sendVelmorPayInfo(const std::string& order)
{
    paidOrders::add(order);
    const std::vector<std::string> orders = paidOrders::waiting();
    // Compares whole lines. An order that is in the list is left to sendWaitingOrders, so it isn't
    // sent twice; one that isn't there would never be sent by it.
    if (std::ranges::find(orders, order) == orders.end())
        confirm(order);
    sendWaitingOrders();
}

void sendWaitingOrders()
{
    // Read before the loop, so that an order set aside in this run isn't tried again at once by
    // retry.
    const std::vector<std::string> refused = paidOrders::refused();
    for (const std::string& order : paidOrders::waiting()) {
        const Answer answer = confirm(order);
        // Without an answer the others would have to wait through their attempts as well, so all
        // stay for the next call. The refused ones then keep their retry too, as it hasn't been
        // marked as done.
        if (answer == Answer::none)
            return;
        if (answer == Answer::refused)
            paidOrders::setAside(paidOrders::numberOf(order));
    }
    retry(refused);
}

std::string getVelmorPayInfo()
{
    const std::vector<std::string> orders = paidOrders::waiting();
    return orders.empty() ? "" : orders.front();
}

void saveSendPayStatus(const std::string& status)
{
    store::set(statusKey, status);
}

std::string getSendPayStatus()
{
    return store::get(statusKey).text();
}

bool keepResult(const std::string& paymentCode, const std::string& user, const std::string& result)
{
    const std::string order = orderOf(paymentCode, user, result);
    // True also when the result names no order, as there is nothing to keep; playMoney can then
    // forget its note. False means that a paid order couldn't be written.
    return order.empty() || paidOrders::add(order);
}

void onDecodeResult(const Value& order, double total, const std::string& currency)
{
    // The total serves as the price of a single unit as well.
    onCreateOrder(order["orderId"], total, currency, SdkManager::urlDecode(order["category"].text()),
        SdkManager::urlDecode(order["decription"].text()), total, order["count"]);
}

void onCreateOrder(const Value& order, double total, const std::string& currency, const std::string& category,
    const std::string& name, double unitPrice, const Value& count)
{
    if (isFromAppStore())
        bridge::call("AnalyticsSdk", "onPlaceOrder",
            {{"account", LoginManager::getUserName()}, {"orderId", order}, {"orderTotal", total},
                {"currencyType", currency}, {"itemCategory", category}, {"itemName", name},
                {"unitPrice", unitPrice}, {"itemCount", count}});
}

void onPaySuccess(const Value& order, double amount, const std::string& currency, const std::string& payment)
{
    if (isFromAppStore())
        bridge::call("AnalyticsSdk", "onPay",
            {{"account", LoginManager::getUserName()}, {"orderId", order}, {"amount", amount},
                {"currencyType", currency}, {"payType", payment}});
}

void install()
{
    // Until these are set, no answer of the server reaches hearing() or removes an order, so
    // confirm could only end with none.
    auto& hooks = cNetwork::hooks().RechargeManager;
    hooks.sendWaitingOrders = sendWaitingOrders;
    hooks.hearAcknowledgement = hearAcknowledgement;
    hooks.hearRefusal = hearRefusal;
    hooks.onPaySuccess = onPaySuccess;
}

}
