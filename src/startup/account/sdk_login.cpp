/*
 * Logs the user in through a distributor's SDK and lets LoginManager enter the game. On Android a
 * login only stores the account and its time; start() then checks the SDK's state and the age of
 * the session before it enters. On other platforms, handlers registered with the SDK receive the
 * user's data or lead back to the login scene. Apart from this, getVelmorParam() fetches an
 * identity in six parts, and passes it to the game server and, signed, to the verification server.
 */
#include "startup/account/sdk_login.h"

#include <functional>
#include <utility>
#include <vector>

#include "core/bridge.h"
#include "core/clock.h"
#include "core/codecs.h"
#include "core/http.h"
#include "core/store.h"
#include "foundation/device/native.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/screens/mylib.h"
#include "foundation/settings/chosen_server.h"
#include "foundation/user/game_texts.h"
#include "foundation/user/kept.h"
#include "protocol/actions/shops.h"
#include "protocol/network.h"
#include "startup/account/login_manager.h"
#include "startup/services.h"

namespace SdkLogin {

namespace {

constexpr std::string_view otherSdk = "SdkManager";
constexpr std::string_view gameId = "korvan";

// How long a login lasts, in seconds; with other distributors for ever.
constexpr std::pair<std::string_view, int> sessions[]{{"360", 36000}, {"uc", 3600}, {"tembril", 7200}};

// Game logins with what the SDK has last told. It is asked anew when a second one was needed.
int CHECK_TOKEN_FAILURE = 0;

// Each channel has its own entry, such as "uc_sdk_login_time", so a login with one doesn't prolong
// the session of another.
std::string timeKey(const std::string& channel)
{
    return channel + "_sdk_login_time";
}

// The SDK may tell less than it should. What is missing is empty.
std::vector<std::string> partsOf(const Value& answer, std::size_t count)
{
    std::vector<std::string> parts = Global_Config::splitString(answer.text(), ',');
    // Callers index the parts without a check: "u1,t1" with a count of 3 gives "u1", "t1" and "",
    // and surplus parts are dropped.
    parts.resize(count);
    return parts;
}

// --- Android

bridge::Answer askAndroid(std::string_view method, const Value& argument)
{
    return bridge::call(native::androidChannel, method, Value::list({argument}));
}

void startOnAndroid()
{
    SceneManager::state().ENTER_MAIIN_TIMES = 1; // the distributor will be told that the user has entered
    if (!askAndroid("isLogin", SdkManager::getLoginChannel()).result.truth())
        return doSDKLogin();
    // doSDKLogin() files the time under the channel that the SDK's answer names and gives
    // LoginManager the same name, hence the channel is asked for there.
    if (isSDKTimeout(LoginManager::getChannel())) {
        mylib::showAlert("本次登录会话已超时", doSDKLogin);
        askAndroid("setLogin", false);
        return;
    }
    if (CHECK_TOKEN_FAILURE > 0)
        askAndroid("setLogin", false);
    LoginManager::enterGame();
    // The first entry leaves 1. A second start() without a new login finds it and withdraws the
    // SDK's login state before it enters; a completed doSDKLogin() sets it to 0 again.
    ++CHECK_TOKEN_FAILURE;
}

// --- other phones

void leave()
{
    cNetwork::closeConnection();
    SceneManager::tranforScene(scene_mode::login, {}, {}, true);
}

// The SDK hands over {uid, token, channel}.
void save(const Value& user)
{
    // Value::at() counts from 1, unlike the vector of parts in doSDKLogin().
    LoginManager::saveChannelLogin(user.at(1).text(), user.at(2).text(), user.at(3).text());
}

// The handler for relogin(). The other callers of logInWith() pass save(), after which the user
// starts the game himself.
void saveAndEnter(const Value& user)
{
    save(user);
    LoginManager::enterGame();
}

// Both handlers are registered before the login begins, so that its answer finds a receiver.
void logInWith(const bridge::Callback& onLogin)
{
    bridge::call(otherSdk, "registerScriptHandler", Value::list(), onLogin);
    bridge::call(otherSdk, "registerExitScriptHandler", Value::list(), [](const Value&) { leave(); });
    bridge::call(otherSdk, "login");
}

bool isLogined()
{
    return bridge::call(otherSdk, "isLogined").result.truth();
}

void setLogined(bool on)
{
    bridge::call(otherSdk, "setLogined", Value::list({on}));
}

// --- the verification server

struct ChannelUser {
    // getVelmorParam() fills these by position from the SDK's answer, so their order must stay
    // that of the answer.
    std::string openid, openkey, pay_token, pf, pfkey, channel;
};

// The signature covers the plain values; the address has them encoded.
std::string reportOf(const ChannelUser& user, const std::string& key)
{
    // Taken once, because the signed text and the "timestamp" field must hold the same value.
    const std::string time = std::to_string(clocks::now());
    // The values are joined without separators in a fixed order, and the key comes last. The key
    // goes into the hash but is not sent as a field.
    const std::string sign = codecs::md5(
        user.openid + user.openkey + user.pay_token + user.pf + user.pfkey + user.channel + time + key);
    const Value fields{{"user_id", user.openid}, {"session_id", user.openkey}, {"pay_token", user.pay_token},
        {"pf", user.pf}, {"pfkey", user.pfkey}, {"channel", user.channel}, {"timestamp", time},
        {"sign", sign}, {"game", gameId},
        {"player_id", codecs::toBase64(kept::userInfo()["user_id"].text())}};
    if (SdkManager::getPaymentChannel() == "velmor")
        fields.set("zoneid", chosenServer()["zone_id"].integer());
    std::string query;
    // The first pair gets "?" and the others "&", which gives "?name=value&name=value" to put
    // after the path.
    for (const auto& [name, value] : fields.fields())
        query += (query.empty() ? "?" : "&") + std::string(name) + "=" + codecs::urlEncode(value.text());
    return query;
}

void sendUserInfoToPLON(const ChannelUser& user)
{
    const std::string host = services::verificationServer();
    const std::string key = services::settings()["reportKey"].text();
    // Without a host or a key no report is sent. Nothing waits for the reply.
    if (!host.empty() && !key.empty())
        http::get(host + "/auth/saveUserInfo" + reportOf(user, key));
}

}

void open(Platform platform)
{
    if (platform != Platform::android) {
        if (!isLogined())
            logInWith(save);
        return;
    }
    const bridge::Answer answer = askAndroid("isLogin", SdkManager::getLoginChannel());
    // A call that could not be made is not taken for "logged out", so no login is started then.
    if (answer.made && !answer.result.truth())
        doSDKLogin();
}

void start(Platform platform)
{
    if (platform == Platform::android)
        return startOnAndroid();
    // This tap only starts the login; the game is entered at a later start(), when the SDK reports
    // him as logged in.
    if (!isLogined())
        return logInWith(save);
    if (SdkManager::getLoginChannel() == "pp")
        setLogined(false);
    LoginManager::enterGame();
}

void doSDKLogin()
{
    bridge::call(native::androidChannel, "login", Value::list(), [](const Value& answer) {
        // An empty answer changes nothing: the stored account, its time and the counter stay as
        // they were.
        if (answer.text().empty())
            return;
        const std::vector<std::string> user = partsOf(answer, 3);
        LoginManager::saveChannelLogin(user[0], user[1], user[2]);
        saveSDKLoginTime(user[2]);
        CHECK_TOKEN_FAILURE = 0;
    });
}

void relogin()
{
    setLogined(false);
    logInWith(saveAndEnter);
}

std::int64_t getSDKLoginTime(const std::string& channel)
{
    return std::int64_t(store::get(timeKey(channel)).number());
}

void saveSDKLoginTime(const std::string& channel)
{
    store::set(timeKey(channel), clocks::now());
}

bool isSDKTimeout(const std::string& channel)
{
    // With "uc" and a login at 1000, the session still holds at 4600 and has run out at 4601. A
    // channel without a stored time counts from 0 and so has long run out.
    for (const auto& [name, seconds] : sessions)
        if (channel == name)
            return clocks::now() > getSDKLoginTime(channel) + seconds;
    return false;
}

void getVelmorParam()
{
    bridge::call(native::androidChannel, "getVelmorParam", Value::list(), [](const Value& answer) {
        if (answer.text().empty())
            return;
        const std::vector<std::string> user = partsOf(answer, 6);
        Actions::sendUserInfo(user[0], user[1], user[2], user[3], user[4], user[5]);
        sendUserInfoToPLON({user[0], user[1], user[2], user[3], user[4], user[5]});
    });
}

}
