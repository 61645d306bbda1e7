#include "startup/account/login_manager.h"

#include <algorithm>
#include <map>
#include <optional>
#include <utility>

#include "core/bridge.h"
#include "core/clock.h"
#include "core/credentials.h"
#include "core/store.h"
#include "foundation/device/native.h"
#include "foundation/scenes/notification_center.h"
#include "foundation/screens/mylib.h"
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
                     *timeKey = "channel_login_time", *countKey = "login_user_count",
                     *ownerKey = "channel_login_password_of"; // whose password that is

constexpr std::string_view notSaved = "账号未能保存，请检查设备的存储空间";
constexpr int noSuchAccount = 1001; // says the account service

struct Login {
    std::string userName, password, token;
    bool isGuest = false;
    std::string guest = ""; // whom it has been until he was bound to this name
};

struct State {
    bool isLogin = false;
    std::map<std::string, std::string> unsaved; // secrets that the disk has refused, for this run
    // The service has made this account, but the disk has refused it. The user's next try goes on with it.
    std::optional<Login> refused;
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

// A place that no other account has had. The list may have been lost, but not the passwords.
int freeTag()
{
    constexpr std::string_view beginning = "user_";
    int last = store::get(countKey).integer();
    for (const std::string& key : credentials::keys(beginning))
        last = std::max(
            last, Value(key.substr(beginning.size(), key.rfind('_') - beginning.size())).integer());
    return last + 1;
}

// --- what is kept of a login

struct Record {
    std::vector<std::pair<std::string, std::string>> secrets;
    store::Entries fields;
};

// The password that an account first had here stays in its place.
Record recordOf(const Login& login)
{
    Record record{{{passwordKey, login.password}, {ownerKey, login.userName}, {tokenKey, login.token},
                      {uidKey, login.token}},
        {{userNameKey, login.userName}, {guestKey, login.isGuest}, {channelKey, ownChannel},
            {timeKey, clocks::now()}, {passwordKey, {}}, {tokenKey, {}}, {uidKey, {}}}};
    const std::vector<SavedAccount> known = getAllUser();
    if (std::ranges::find(known, login.userName, &SavedAccount::userName) != known.end())
        return record;
    const int tag = freeTag();
    record.secrets.emplace_back(slot(tag, "password"), login.password);
    record.fields.emplace_back(slot(tag, "createTime"), clocks::now());
    record.fields.emplace_back(slot(tag, "userName"), login.userName);
    record.fields.emplace_back(countKey, tag);
    return record;
}

bool save(const Login& login)
{
    const Record record = recordOf(login);
    if (!credentials::setAll(record.secrets) || !store::setAll(record.fields))
        return false;
    for (const auto& [key, secret] : record.secrets)
        state().unsaved.erase(key);
    return true;
}

void keepForThisRun(const Login& login)
{
    const Record record = recordOf(login);
    for (const auto& [key, secret] : record.secrets)
        keepSecret(key, secret);
    for (const auto& [key, value] : record.fields)
        store::set(key, value);
}

// Nobody plays with a new account before it is saved: he might never come back to it.
std::string enterNew(const Login& login)
{
    state().refused = login;
    if (!save(login))
        return std::string(notSaved);
    state().refused.reset();
    state().isLogin = true;
    return std::string(success);
}

bool wasRefused(const std::string& userName, const std::string& password, const std::string& guest = "")
{
    const std::optional<Login>& refused = state().refused;
    return refused && refused->userName == userName && refused->password == password
        && refused->guest == guest;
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

accountService::Reply askFor(std::string_view path, const std::string& userName, const std::string& password)
{
    return accountService::ask({path, "buildParams", Value::list({userName, password})});
}

void forget(const std::string& userName)
{
    for (const SavedAccount& account : getAllUser())
        if (account.userName == userName)
            removeUserBasicInfoByTag(account.tag);
}

std::string logInBound(const std::string& userName, const std::string& password)
{
    const std::string outcome = login(userName, password);
    if (outcome == success)
        store::set(guestKey, false); // whatever the name looks like
    return outcome;
}

// Answers what has gone wrong, or "". An earlier answer may have been lost: then the service doesn't know the
// guest any more, but lets the new name in.
std::string bindGuest(
    std::string_view path, const std::string& guest, const std::string& userName, const std::string& password)
{
    const accountService::Reply reply = accountService::ask(
        {path, "buildBindAccountParams", Value::list({guest, getPassword(), userName, password})});
    const bool mayBeBound = reply.fields["message"].integer() == noSuchAccount;
    if (reply.succeeded() || (mayBeBound && admits(askFor("/auth/login", userName, password))))
        return "";
    return reply.problem("用户绑定失败");
}

// The new name is saved before anything else can fail, as the service knows the old one no longer.
std::string bindBy(std::string_view path, const std::string& userName, const std::string& password)
{
    const std::string guest = getUserName();
    if (guest == userName) // he is bound already: only the login after it has failed
        return logInBound(userName, password);
    if (!wasRefused(userName, password, guest))
        if (const std::string problem = bindGuest(path, guest, userName, password); !problem.empty())
            return problem;
    const bool wasLogin = isLogin();
    const std::string saved = enterNew({userName, password, getToken(), false, guest});
    if (saved != success)
        return saved;
    setLogin(wasLogin);
    forget(guest);
    return logInBound(userName, password);
}

}

std::string loginQuick()
{
    if (const std::optional<Login> refused = state().refused; refused && refused->isGuest)
        return enterNew(*refused);
    const accountService::Reply reply
        = accountService::ask({"/auth/registerQuick", "buildFastCreateUserParams"});
    if (!admits(reply))
        return reply.problem("用户快速创建失败");
    const std::string userName = reply.fields["user_account"].text();
    tellAnalytics("onRegister", userName);
    return enterNew({userName, reply.fields["password"].text(), reply.fields["user_token"].text(), true});
}

std::string login(const std::string& userName, const std::string& password)
{
    const accountService::Reply reply = askFor("/auth/login", userName, password);
    if (!admits(reply))
        return reply.problem("登录失败");
    const Login account{userName, password, reply.fields["user_token"].text(), isGuestName(userName)};
    if (!save(account)) {
        keepForThisRun(account); // he can come back, since he knows his password or this device does
        mylib::showAlert(notSaved);
    }
    state().isLogin = true;
    if (account.isGuest)
        mylib::showAlert("您当前是临时账号，请绑定正式账号以免账号丢失");
    tellAnalytics("onLogin", userName);
    return std::string(success);
}

std::string register_(const std::string& userName, const std::string& password)
{
    if (wasRefused(userName, password))
        return enterNew(Login(*state().refused));
    const accountService::Reply reply = askFor("/auth/register", userName, password);
    if (!admits(reply))
        return reply.problem("注册失败");
    tellAnalytics("onRegister", userName);
    return enterNew({userName, password, reply.fields["user_token"].text()});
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

// When the game was killed while it saved a login, the password is already the new user's.
std::string getPassword()
{
    const std::string userName = getUserName(), owner = secret(ownerKey);
    if (owner.empty() || owner == userName)
        return secret(passwordKey);
    for (const SavedAccount& account : getAllUser())
        if (account.userName == userName)
            return secret(slot(account.tag, "password"));
    return "";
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
    keepSecret(ownerKey, "");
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
    keepSecret(ownerKey, account.userName);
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
    const bool isAddress
        = userName.find('@') != std::string_view::npos; // somebody's own, as "system@club.example"
    return (!isAddress && userName.find(guestMark) != std::string_view::npos)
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
