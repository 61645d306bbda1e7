#include "startup/account/login_manager.h"

#include <algorithm>
#include <map>

#include "core/bridge.h"
#include "core/clock.h"
#include "core/credentials.h"
#include "core/store.h"
#include "foundation/mylib.h"
#include "foundation/native.h"
#include "foundation/notification_center.h"
#include "protocol/network.h"
#include "startup/account/account_service.h"
#include "startup/account/sdk_login.h"
#include "startup/services.h"

namespace LoginManager {

namespace {

constexpr int loginIsGood = 1800; // seconds
constexpr std::string_view guestMark = "sys";

constexpr const char *userNameKey = "channel_login_user", *passwordKey = "channel_login_password",
                     *channelKey = "channel_login_channel", *guestKey = "channel_login_is_temp",
                     *tokenKey = "channel_login_token", *uidKey = "channel_login_uid",
                     *timeKey = "channel_login_time", *countKey = "login_user_count";

struct State {
    bool isLogin = false;
    std::map<std::string, std::string> unsaved; // secrets that the disk has refused, for this run
};

State& state()
{
    static State& state = *new State;
    return state;
}

// Earlier versions kept secrets in the open store. What is still there moves when it is first needed, and is
// deleted only when it has arrived.
std::string secret(const std::string& key)
{
    if (const auto unsaved = state().unsaved.find(key); unsaved != state().unsaved.end())
        return unsaved->second;
    std::optional<std::string> kept = credentials::get(key);
    const Value old = store::get(key);
    if (!kept && old && credentials::set(key, old.text()))
        kept = old.text();
    if (kept && old)
        store::set(key, {});
    return kept.value_or(old.text());
}

void keepSecret(const std::string& key, const std::string& text)
{
    if (!(text.empty() ? credentials::remove(key) : credentials::set(key, text))) {
        state().unsaved[key] = text;
        return;
    }
    state().unsaved.erase(key);
    if (store::get(key))
        store::set(key, {});
}

// --- saved accounts

std::string slot(int tag, std::string_view field)
{
    return "user_" + std::to_string(tag) + "_" + std::string(field);
}

void remember(const std::string& userName, const std::string& password)
{
    const std::vector<SavedAccount> known = getAllUser();
    if (std::ranges::find(known, userName, &SavedAccount::userName) != known.end())
        return;
    const int tag = store::get(countKey).integer() + 1;
    keepSecret(slot(tag, "password"), password);
    store::set(slot(tag, "createTime"), clocks::now());
    store::set(slot(tag, "userName"), userName);
    store::set(countKey, tag);
}

// --- the account service

void tellAnalytics(std::string_view event, const std::string& userName)
{
    if (SdkManager::getDownloadChannel() == "appstore")
        bridge::call("AnalyticsSdk", event, {{"account", userName}});
}

// A success without a token opens nothing.
bool admits(const accountService::Reply& reply)
{
    return reply.succeeded() && !reply.fields["user_token"].text().empty();
}

void enter(const std::string& userName, const std::string& password, bool isGuest, const std::string& token)
{
    store::set(userNameKey, userName);
    store::set(guestKey, isGuest);
    keepSecret(passwordKey, password);
    store::set(channelKey, ownChannel);
    state().isLogin = true;
    keepSecret(tokenKey, token);
    keepSecret(uidKey, token);
    store::set(timeKey, clocks::now());
    remember(userName, password);
}

// Logging in and registering are asked for alike.
std::string enterBy(std::string_view path, const std::string& userName, const std::string& password,
    bool isGuest, std::string_view failure)
{
    const accountService::Reply reply
        = accountService::ask({path, "buildParams", Value::list({userName, password})});
    if (!admits(reply))
        return reply.problem(failure);
    enter(userName, password, isGuest, reply.fields["user_token"].text());
    return std::string(success);
}

std::string bindBy(std::string_view path, const std::string& userName, const std::string& password)
{
    const std::string guest = getUserName();
    const accountService::Reply reply = accountService::ask(
        {path, "buildBindAccountParams", Value::list({guest, getPassword(), userName, password})});
    if (!reply.succeeded())
        return reply.problem("用户绑定失败");
    store::set(guestKey, false);
    for (const SavedAccount& account : getAllUser())
        if (account.userName == guest)
            removeUserBasicInfoByTag(account.tag);
    const std::string outcome = login(userName, password);
    if (outcome == success)
        store::set(guestKey, false); // whatever the name looks like
    return outcome;
}

}

std::string loginQuick()
{
    const accountService::Reply reply
        = accountService::ask({"/auth/registerQuick", "buildFastCreateUserParams"});
    if (!admits(reply))
        return reply.problem("用户快速创建失败");
    const std::string userName = reply.fields["user_account"].text();
    enter(userName, reply.fields["password"].text(), true, reply.fields["user_token"].text());
    tellAnalytics("onRegister", userName);
    return std::string(success);
}

std::string login(const std::string& userName, const std::string& password)
{
    const std::string outcome = enterBy("/auth/login", userName, password, isGuestName(userName), "登录失败");
    if (outcome != success)
        return outcome;
    if (isTemp())
        mylib::showAlert("您当前是临时账号，请绑定正式账号以免账号丢失");
    tellAnalytics("onLogin", userName);
    return outcome;
}

std::string register_(const std::string& userName, const std::string& password)
{
    const std::string outcome = enterBy("/auth/register", userName, password, false, "注册失败");
    if (outcome == success)
        tellAnalytics("onRegister", userName);
    return outcome;
}

std::string bind(const std::string& userName, const std::string& password)
{
    return bindBy("/auth/bindEmail", userName, password);
}

std::string bindPhone(const std::string& userName, const std::string& password)
{
    return bindBy("/mobileauth/bindMobile", userName, password);
}

void relogin()
{
    if (SdkManager::getLoginChannel() != ownChannel)
        return SdkLogin::relogin();
    if (getUserName().empty())
        return;
    const std::string outcome = login(getUserName(), getPassword());
    if (outcome != success)
        return mylib::showAlert(outcome);
    enterGame();
}

void enterGame()
{
    NotificationCenter::initNotificationCenter();
    cNetwork::login();
}

std::string getUserName()
{
    return store::get(userNameKey).text();
}

std::string getPassword()
{
    return secret(passwordKey);
}

std::string getChannel()
{
    return store::get(channelKey).text();
}

std::string getToken()
{
    return secret(tokenKey);
}

std::string getUid()
{
    return secret(uidKey);
}

bool isTemp()
{
    return store::get(guestKey).truth();
}

bool isLogin()
{
    return state().isLogin;
}

void setLogin(bool on)
{
    state().isLogin = on;
}

bool isTimeout()
{
    return store::get(timeKey).number() + loginIsGood <= double(clocks::now());
}

void saveChannelLogin(const std::string& uid, const std::string& token, const std::string& channel)
{
    keepSecret(uidKey, uid);
    keepSecret(tokenKey, token);
    store::set(channelKey, channel);
}

void reset()
{
    store::set(userNameKey, {});
    keepSecret(passwordKey, "");
    saveChannelLogin("", "", "");
    store::set(guestKey, false);
    setLogin(false);
}

std::vector<SavedAccount> getAllUser()
{
    std::vector<SavedAccount> accounts;
    for (int tag = store::get(countKey).integer(); tag > 0; --tag)
        if (const std::string userName = store::get(slot(tag, "userName")).text(); !userName.empty())
            accounts.push_back({userName, std::int64_t(store::get(slot(tag, "createTime")).number()), tag});
    return accounts;
}

void choose(const SavedAccount& account)
{
    store::set(userNameKey, account.userName);
    keepSecret(passwordKey, secret(slot(account.tag, "password")));
    store::set(guestKey, isGuestName(account.userName));
}

void removeUserBasicInfoByTag(int tag)
{
    store::set(slot(tag, "userName"), {});
    store::set(slot(tag, "createTime"), {});
    keepSecret(slot(tag, "password"), "");
}

bool isGuestName(std::string_view userName)
{
    const std::string domain = services::settings()["guestDomain"].text();
    return userName.find(guestMark) != std::string_view::npos
        || (!domain.empty() && userName.find("@" + domain) != std::string_view::npos);
}

std::string captionOf(const SavedAccount& account)
{
    return isGuestName(account.userName) ? std::string(guestCaption) + std::to_string(account.createTime)
                                         : account.userName;
}

std::string currentCaption()
{
    const std::string userName = getUserName();
    if (!isGuestName(userName))
        return userName;
    for (const SavedAccount& account : getAllUser())
        if (account.userName == userName && account.createTime > 0)
            return captionOf(account);
    return "";
}

}
