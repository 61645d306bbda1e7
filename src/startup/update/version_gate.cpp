/*
 * Compares the version that the app tells with the oldest one allowed, which the update server
 * keeps in a text file for the channel, and answers whether the start may go on. isPassed runs its
 * checks in order and stops at the first that decides. A refusal returns false at once while its
 * alert comes later, so callers must go by the answer and not wait for the alert.
 */
#include "startup/update/version_gate.h"

#include <string>

#include "core/bridge.h"
#include "core/http.h"
#include "foundation/device/native.h"
#include "foundation/screens/alert_layer.h"
#include "foundation/screens/mylib.h"
#include "startup/services.h"

namespace versionGate {

namespace {

using game_config::Platform;

constexpr double alertDelay = 0.3; // seconds; the scene is there by then

bool isAsked(Platform platform)
{
    return game_config::isApple(platform)
        || (platform == Platform::android && bridge::has("cTools", "canAccessPasteboard_android"));
}

// "" when the device doesn't tell.
std::string appVersion(Platform platform)
{
    if (!game_config::isApple(platform))
        return bridge::call(native::androidApp, "getBundleVersion").result.text();
    // ffi_func is asked only if the first call was not made; a call that was made but answered
    // nothing counts as an unknown version.
    const bridge::Answer answer = bridge::call("AppController", "getBundleVersion", Value::record());
    return (answer.made ? answer : bridge::call("ffi_func", "getBundleVersion")).result.text();
}

void openStore(Platform platform)
{
    const std::string page = game_config::isApple(platform) ? services::settings()["appStorePage"].text()
                                                            : services::storePage();
    if (!page.starts_with("https://"))
        return;
    if (!game_config::isApple(platform))
        bridge::call(native::androidApp, "openAppStore", Value::list({page}));
    else if (!bridge::call("AppController", "openAppStore", {{"url", page}}).made)
        ffi_func::openAppStore(page);
}

// It answers false so that isPassed can return it directly. The texts are copied, since the views
// may be gone when the alert comes.
bool refuse(std::string_view why, const cAlertLayer::Action& action = {}, std::string_view button = "")
{
    mylib::callLater(
        [=, why = std::string(why), button = std::string(button)] {
            cAlertLayer::showStartAlert(why, action, {}, button);
        },
        alertDelay);
    return false;
}

bool refuseUnknown()
{
    return refuse("无法获取app版本号");
}

// A line break left in would shut out the very version that is allowed, as "1.2" is less than
// "1.2\n".
std::string oldestAllowed(const std::string& body)
{
    std::string version = body;
    std::erase_if(
        version, [](char c) { return std::string_view(" \t\r\n\f\v").find(c) != std::string_view::npos; });
    return version;
}

std::string_view unreachable(Stage stage, Platform platform)
{
    if (stage == Stage::update)
        return "网络连接错误,ID:4\n请检查网络";
    return game_config::isApple(platform) ? "网络连接错误,ID:4.1 \n请检查网络"
                                          : "网络连接错误,ID:4.1\n请检查网络";
}

}

bool isPassed(Stage stage, Platform platform)
{
    if (!isAsked(platform))
        return true;
    // Here an unknown version is refused without waiting for the server; elsewhere a failed
    // request is reported first.
    const bool knowsFirst = stage == Stage::launch && game_config::isApple(platform);
    if (knowsFirst && appVersion(platform).empty())
        return refuseUnknown();
    const http::Reply reply = http::get(services::updateServer() + "/download/upload/"
        + services::pathChannel() + "/asset_check_version.txt");
    // A debug build goes on without the server, and || keeps it from raising the alert.
    if (!reply.succeeded())
        return cTools::isDebugVersion() || refuse(unreachable(stage, platform));
    const std::string version = appVersion(platform);
    if (version.empty())
        return refuseUnknown();
    if (version >= oldestAllowed(reply.body)) // as texts: "1.10" is older than "1.9"
        return true;
    return refuse(
        stage == Stage::launch && game_config::isApple(platform) ? "为能正常游戏, 请尽快更新到最新版本。"
                                                                 : "为能正常游戏,请尽快更新到最新版本。",
        [platform] { openStore(platform); }, "更新");
}

}
