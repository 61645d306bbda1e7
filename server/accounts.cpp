/*
 * Answers requests to the account service and settles which user a login token belongs to. A path
 * picks a handler from a table; the handler gives back a record, or throws a Problem that becomes
 * a failure with the number of its text. Accounts, codes, verified phones and tokens are parts of
 * the world's "account" package, so the handlers share their state through the world alone. An
 * account name leads to a user name, and the two may differ once a guest has bound his account.
 * Each login or registration ends in a new token, which the game later hands back to be turned
 * into its user.
 */
#include "server/accounts.h"

#include <algorithm>
#include <cstdio>
#include <map>
#include <random>
#include <vector>

#include "core/codecs.h"
#include "server/names.h"
#include "server/passwords.h"
#include "server/refusal.h"

namespace server::accounts {

namespace {

constexpr int codeIsValid = 600, codePause = 60, reportIsValid = 300; // seconds
constexpr std::size_t shortestPassword = 6, longestPassword = 15, phoneNumber = 11;
constexpr std::size_t longestName = 254; // as of any mail address
constexpr std::size_t mostTokens = 50;   // of one user, whose devices use one for half an hour
constexpr std::string_view ownChannel = "plon";

// As the game has texts for them.
enum class Problem {
    noSuchAccount = 1001,
    wrongPassword = 1002,
    nameIsTaken = 1003,
    wrongCode = 1007,
    badName = 1009,
    badPassword = 1010,
    wrongSign = 1012,
    outdated = 1013,
    codeIsMissing = 1017,
    codeTooSoon = 1019,
};

// Only answer() catches a Problem, so what uses this has to run beneath it. The functions that
// serve the game itself call server::require with a Refusal instead.
void require(bool allowed, Problem otherwise)
{
    if (!allowed)
        throw otherwise;
}

// Needs at least one character to choose from: with none, size() - 1 would wrap around to a huge
// index.
std::string random(std::size_t length, std::string_view characters)
{
    std::random_device device;
    std::uniform_int_distribution<std::size_t> any(0, characters.size() - 1);
    std::string result;
    while (result.size() < length)
        result += characters[any(device)];
    return result;
}

// What comes back is the world's own record, not a copy: a set() on it changes the world.
Value part(World& world, std::string_view name)
{
    return begun(world["account"], name, Value::record());
}

Value accountOf(World& world, std::string_view name)
{
    return part(world, "accounts")[name];
}

bool isPhone(std::string_view name)
{
    return name.size() == phoneNumber && name.find_first_not_of("0123456789") == std::string_view::npos;
}

// Whoever takes a phone number has to have shown that it is his.
void checkNew(World& world, const std::string& name, const std::string& password)
{
    // The first rule that fails decides which text the player sees, so the form of the name is
    // judged before the question whether it is taken.
    require(isPhone(name) || name.find('@') != std::string::npos, Problem::badName);
    require(name.size() <= longestName && isOneLine(name), Problem::badName);
    require(!accountOf(world, name), Problem::nameIsTaken);
    require(!isPhone(name) || part(world, "verified").has(name), Problem::wrongCode);
    require(password.size() >= shortestPassword && password.size() <= longestPassword, Problem::badPassword);
}

// A user keeps his things when his account gets another name. Whoever takes the old name is somebody else.
std::string newUser(World& world, const std::string& name)
{
    const Value accounts = part(world, "accounts");
    // Both places have to be asked. When the account "ann" was bound to "bob", no account is
    // called "ann" any more, but the account "bob" still has the user "ann". Whoever registers
    // "ann" then becomes "ann#2", or "ann#3" if that is in use, too.
    const auto isTaken = [&](const std::string& user) {
        return world.knows(user) || std::any_of(accounts.begin(), accounts.end(), [&](const Value& account) {
            return account["user"] == Value(user);
        });
    };
    std::string user = name;
    for (int n = 2; isTaken(user); ++n)
        user = name + "#" + std::to_string(n);
    return user;
}

Value enter(World& world, const std::string& user)
{
    return {{"user_token", newToken(world, user)}};
}

Value open(World& world, const std::string& name, const std::string& password)
{
    const std::string user = newUser(world, name);
    part(world, "accounts").set(name, {{"lock", passwords::lock(password)}, {"user", user}});
    return enter(world, user);
}

Value registerQuick(World& world, const Value&)
{
    // Devices remember guests for longer than a world may last: nobody gets the name of an earlier one.
    const std::string name = "sys" + random(12, "0123456789");
    // The reply is the only place where the guest's password appears as it is, since open() stores
    // just its lock. His device has to keep it in order to log in or bind later.
    const std::string password = random(8, "0123456789");
    const Value reply = open(world, name, password);
    reply.set("user_account", name);
    reply.set("password", password);
    return reply;
}

// The accounts of the start data have their passwords as they are.
bool opens(const Value& account, const Value& password)
{
    return account.has("lock") ? passwords::opens(account["lock"].text(), password.text())
                               : account["password"] == password;
}

Value checked(World& world, const Value& request)
{
    // Proves that the caller owns the account before logIn or bind go on. An unknown name and a
    // wrong password get different texts.
    const Value account = accountOf(world, request["user_account"].text());
    require(bool(account), Problem::noSuchAccount);
    require(opens(account, request["password"]), Problem::wrongPassword);
    return account;
}

Value logIn(World& world, const Value& request)
{
    return enter(world, checked(world, request)["user"].text());
}

Value registerNew(World& world, const Value& request)
{
    const std::string name = request["user_account"].text();
    checkNew(world, name, request["password"].text());
    return open(world, name, request["password"].text());
}

// The guest keeps all he has, under a name of his own.
Value bind(World& world, const Value& request)
{
    const Value account = checked(world, request);
    const std::string name = request["new_user_account"].text();
    // This also refuses a new name that equals the old one, as that is taken. Otherwise the last
    // step below would remove the account that has just been written.
    checkNew(world, name, request["new_password"].text());
    part(world, "accounts")
        .set(name, {{"lock", passwords::lock(request["new_password"].text())}, {"user", account["user"]}});
    // The old name goes only now that the new one leads to the same user. Tokens name the user and
    // not the account, so those given earlier still work.
    part(world, "accounts").set(request["user_account"].text(), {});
    return Value::record();
}

// Nobody here has a phone: the code can be read where the server writes.
Value sendCode(World& world, const Value& request)
{
    const std::string phone = request["phone"].text();
    require(isPhone(phone), Problem::badName);
    const Value last = part(world, "codes")[phone];
    // After a code at second 1000 the next is refused until 1059 and sent from 1060 on. It takes
    // the place of the earlier one, which is then worth nothing.
    require(!last || last["time"].number() + codePause <= double(world.clock.now()), Problem::codeTooSoon);
    const std::string code = random(6, "0123456789");
    part(world, "codes").set(phone, {{"code", code}, {"time", world.clock.now()}});
    std::printf("A message to %s: the code is %s\n", phone.c_str(), code.c_str());
    std::fflush(stdout);
    return Value::record();
}

Value checkCode(World& world, const Value& request)
{
    const std::string phone = request["phone"].text();
    // Asked first, as an empty code would otherwise be reported as a wrong one.
    require(!request["code"].text().empty(), Problem::codeIsMissing);
    const Value sent = part(world, "codes")[phone];
    // A code sent at second 1000 is good up to 1599 and too old at 1600.
    const bool isFresh = sent["time"].number() + codeIsValid > double(world.clock.now());
    require(sent && isFresh && sent["code"] == request["code"], Problem::wrongCode);
    // A code works once. What stays is the mark under "verified", which checkNew() wants to see
    // before a phone number can become an account name.
    part(world, "codes").set(phone, {});
    part(world, "verified").set(phone, true);
    return {{"user_account", phone}};
}

// Signed are the values as they were before they were put into an address.
Value takeReport(World& world, const Value& request, std::string_view key)
{
    std::string signedText;
    // The order of the names is part of the signature, as the values are joined without anything
    // between them and the key comes last.
    for (const char* name : {"user_id", "session_id", "pay_token", "pf", "pfkey", "channel", "timestamp"})
        signedText += request[name].text();
    require(codecs::md5(signedText + std::string(key)) == request["sign"].text(), Problem::wrongSign);
    const double age = double(world.clock.now()) - request["timestamp"].number();
    // Counts in both directions, so that a sender's clock may be ahead as well as behind: 300
    // seconds pass, 301 don't.
    require(std::abs(age) <= reportIsValid, Problem::outdated);
    return Value::record();
}

// Both ways of binding share one handler, because checkNew() tells phone numbers from mail
// addresses by itself.
const std::map<std::string_view, Value (*)(World&, const Value&)> requests{
    {"/auth/registerQuick", registerQuick},
    {"/auth/login", logIn},
    {"/auth/register", registerNew},
    {"/auth/bindEmail", bind},
    {"/mobileauth/bindMobile", bind},
    {"/mobileauth/getVerification", sendCode},
    {"/mobileauth/verify", checkCode},
};

}

Value answer(World& world, std::string_view path, const Value& parameters, std::string_view reportKey)
{
    const auto request = requests.find(path);
    // Not in the table, since its handler needs the key as a third argument.
    const bool isReport = path == "/auth/saveUserInfo";
    if (request == requests.end() && !isReport)
        return {};
    try {
        const Value reply
            = isReport ? takeReport(world, parameters, reportKey) : request->second(world, parameters);
        // Handlers have to return a record, even an empty one, for the status to be put into it.
        reply.set("status", "success");
        return reply;
    } catch (const Problem problem) {
        // Other exceptions pass through to the caller.
        return {{"status", "failure"}, {"message", int(problem)}};
    }
}

std::string userOf(World& world, const Value& login)
{
    const std::string channel = login["channel"].text(), id = login["uid"].text();
    if (channel == ownChannel)
        return holderOf(world, login["token"]);
    server::require(!channel.empty() && !id.empty(), Refusal::notLoggedIn);
    // Encoding turns a colon within a part into %3A, so that the one between them stays unique:
    // channel "a:b" with id "c" gives "a%3Ab:c", while "a" with "b:c" gives "a:b%3Ac".
    return codecs::urlEncode(channel) + ":" + codecs::urlEncode(id); // as none of our own is called
}

std::string newToken(World& world, const std::string& user)
{
    const std::string token = random(32, "0123456789abcdef");
    admit(world, user, token);
    return token;
}

// Those of the start data last for ever.
std::string holderOf(World& world, const Value& token)
{
    const Value given = part(world, "given_tokens")[token];
    return server::require(given ? given : part(world, "tokens")[token], Refusal::notLoggedIn).text();
}

void admit(World& world, const std::string& user, const std::string& token)
{
    const Value tokens = part(world, "given_tokens");
    // The names are gathered first, so that nothing is removed from the record while the loop
    // walks through it.
    std::vector<std::string> earlier;
    for (const auto& [given, holder] : tokens.fields())
        if (holder == Value(user))
            earlier.emplace_back(given);
    // Makes room for the new token: of 50 earlier ones the first goes, of 53 the first four, and
    // 49 stay either way. The sum stands on the left because size() - mostTokens would wrap around
    // for a user with fewer.
    for (std::size_t n = 0; n + mostTokens <= earlier.size(); ++n)
        tokens.set(earlier[n], {});
    tokens.set(token, user);
}

bool enterGame(World& world, const std::string& user, const Value& token, bool isReturn)
{
    // Say a phone entered with token A and then a tablet with B. When the phone returns with A,
    // the last token is B: A is withdrawn, the answer is false, and the tablet's entry stays. Had
    // the phone begun anew instead of returning, it would have taken over.
    const Value entered = part(world, "entered"), last = entered[user];
    const bool isOver = isReturn && last && last != token;
    if (isOver) // he is told so once, however often his device tries
        part(world, "given_tokens").set(token.text(), {});
    else
        entered.set(user, token);
    return !isOver;
}

}
