/*
 * Keeps the settings that come with the app and works out the servers' addresses from them. load()
 * has to run first, as the other functions read settings() at each call. Builds on the inner
 * network are sent to the inner servers, which is asked anew through the bridge each time. An
 * address that isn't set comes out as an empty string, which the callers have to expect.
 */
#include "startup/services.h"

#include <regex>
#include <stdexcept>

#include "core/bridge.h"
#include "core/files.h"
#include "core/json.h"
#include "core/log.h"
#include "foundation/device/game_config.h"
#include "foundation/device/native.h"

namespace services {

namespace {

constexpr bool isAndroid = game_config::targetPlatform == game_config::Platform::android;

bool usesInnerNetwork()
{
    return bridge::call("cTools", "isLoginInner").result.truth();
}

std::string withScheme(std::string address)
{
    while (address.ends_with('/'))
        address.pop_back();
    return address.empty() || address.find("://") != std::string::npos ? address : "https://" + address;
}

std::string address(std::string_view name)
{
    return withScheme(settings()[name].text());
}

std::string safeAddress(std::string_view name)
{
    // On the inner network accounts and verification share one server, whichever name was asked
    // for.
    const std::string found = address(usesInnerNetwork() ? "innerAccountServer" : name);
    if (isSafeForSecrets(found))
        return found;
    logging::write(std::string(name) + " has no address that is safe for passwords");
    return "";
}

}

void load(const std::string& file)
{
    // A file that can't be read counts as empty text, which is no JSON, so it ends in the
    // exception below. The settings are replaced only after that check, and a failed load leaves
    // the earlier ones.
    const json::Parsed parsed = json::parse(files::readExact(file).value_or(""));
    if (!parsed.value || parsed.value->kind() != Value::Kind::record)
        throw std::runtime_error(file + " holds no settings: " + parsed.error);
    settings() = *parsed.value;
    game_config::setSeason(settings()["season"].text());
}

Value& settings()
{
    // Created at the first call and never deleted, so it can still be used while other static
    // objects are being destroyed.
    static Value& settings = *new Value;
    return settings;
}

std::string loginChannel()
{
    return SdkManager::getLoginChannel();
}

std::string pathChannel()
{
    // On Android the channels share one folder, with a single exception; elsewhere each has its
    // own.
    return isAndroid && loginChannel() != "velmor" ? "android" : loginChannel();
}

std::string updateServer()
{
    if (usesInnerNetwork())
        return address("innerUpdateServer");
    // Channel "360" looks for "android_360" on Android and for "360" elsewhere. Without an entry
    // of its own it gets the common server.
    const std::string key = (isAndroid ? "android_" : "") + loginChannel();
    const std::string own = withScheme(settings()["updateServers"][key].text());
    return own.empty() ? address("updateServer") : own;
}

std::string packageServer(bool backup)
{
    if (usesInnerNetwork())
        return address("innerUpdateServer");
    return address(backup ? "backupPackageServer" : "packageServer");
}

std::string announcementServer()
{
    return address(usesInnerNetwork() ? "innerAnnouncementServer" : "announcementServer");
}

std::string accountServer()
{
    return safeAddress("accountServer");
}

std::string verificationServer()
{
    return safeAddress("verificationServer");
}

bool isSafeForSecrets(const std::string& address)
{
    static const std::regex onThisMachine(R"(http://(127\.0\.0\.1|localhost|\[::1\])(:\d+)?(/.*)?)");
    return address.starts_with("https://") || std::regex_match(address, onThisMachine);
}

std::string storePage()
{
    const std::string own = settings()["storePages"]["url_" + loginChannel()].text();
    return own.empty() ? settings()["webSite"].text() : own;
}

}
