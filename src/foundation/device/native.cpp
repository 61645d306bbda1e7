/*
 * Carries requests from the game to the platform through the bridge and turns the answers into
 * plain C++ types. Most functions name a class and a method, pack their arguments into a list and
 * read the result as truth or text. Opening the store and copying text go to a bridge function and
 * to the stage directly. Two of the cTools methods get their handlers from install, which answers
 * them out of the state of the stage.
 */
#include "foundation/device/native.h"

#include "core/log.h"
#include "core/value.h"
#include "engine/stage/stage.h"

namespace {

// Passes on only the result of the bridge's answer, so callers see nothing else of how the call
// went.
Value ask(std::string_view className, std::string_view method, const Value& arguments = Value::list())
{
    return bridge::call(className, method, arguments).result;
}

}

namespace cTools {

bool isDebugVersion()
{
    return ask("cTools", "isDebugVersion").truth();
}

bool isPubAdminVersion()
{
    return ask("cTools", "isPubAdminVersion").truth();
}

bool runningIsTransition()
{
    return ask("cTools", "runningIsTransition").truth();
}

void showTimeConsume(std::string_view label)
{
    ask("cTools", "showTimeConsume", Value::list({label}));
}

void exitGame_android()
{
    ask("cTools", "exitGame_android");
}

}

namespace SdkManager {

std::string getLoginChannel()
{
    return ask("SdkManager", "getLoginChannel").text();
}

std::string getDownloadChannel()
{
    return ask("SdkManager", "getDownloadChannel").text();
}

std::string getPaymentChannel()
{
    return ask("SdkManager", "getPaymentChannel").text();
}

std::string urlEncode(std::string_view text)
{
    return ask("SdkManager", "urlEncode", Value::list({text})).text();
}

std::string urlDecode(std::string_view text)
{
    return ask("SdkManager", "urlDecode", Value::list({text})).text();
}

// The arguments travel by position, and all are strings: swapping two still compiles but changes
// what the receiver reads.
std::string buildPaymentUrl(std::string_view paymentCode, std::string_view user, std::string_view server,
    std::string_view channel, std::string_view extra)
{
    return ask("SdkManager", "buildPaymentUrl", Value::list({paymentCode, user, server, channel, extra}))
        .text();
}

std::string buildOrderSign(
    std::string_view order, std::string_view commodity, std::string_view user, std::string_view time)
{
    return ask("SdkManager", "buildOrderSign", Value::list({order, commodity, user, time})).text();
}

}

namespace ffi_func {

bool openAppStore(const std::string& address)
{
    logging::write("ffi openAppStore");
    return bridge::openWebPage(address);
}

bool setPasteboard(const std::string& text)
{
    logging::write("ffi setPasteboard");
    return stage::copyText(text);
}

}

namespace native {

void install()
{
    // The handler asks the stage at each call, so the answer follows a fade as it begins and ends.
    bridge::answer("cTools", "runningIsTransition", [](const Value&, const bridge::Callback&) {
        return bridge::Answer{true, stage::fading()};
    });
    bridge::answer("cTools", "exitGame_android", [](const Value&, const bridge::Callback&) {
        stage::quit();
        return bridge::Answer{true, {}};
    });
}

}
