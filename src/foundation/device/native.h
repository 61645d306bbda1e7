// What the game asks of the device it runs on: kind of build, distribution channel, app store. Much of it
// exists only on phones.
#pragma once

#include <string>

#include "core/bridge.h"

namespace cTools {
bool isDebugVersion();
bool isPubAdminVersion();                     // made for the publication review
bool runningIsTransition();                   // one scene is fading into another
void showTimeConsume(std::string_view label); // logs how long it took since the last call
void exitGame_android();
}

namespace SdkManager {
std::string getLoginChannel(); // "plon" for the maker's own accounts
std::string getDownloadChannel();
std::string getPaymentChannel();
std::string urlEncode(std::string_view text);
std::string urlDecode(std::string_view text);
// Where a purchase is paid, or an order for it is made. The user's id and the extra parameters come encoded.
std::string buildPaymentUrl(std::string_view paymentCode, std::string_view user, std::string_view server,
    std::string_view channel, std::string_view extra);
std::string buildOrderSign(
    std::string_view order, std::string_view commodity, std::string_view user, std::string_view time);
}

namespace ffi_func {
bool openAppStore(const std::string& address); // in the user's browser; web addresses only
bool setPasteboard(const std::string& text);   // for other programs to paste
}

namespace native {
// What the bridge calls on Android: the app, and the channel's logins and payments.
inline constexpr std::string_view androidApp = "com/maker/korvan/KorvanMain",
                                  androidChannel = "com/maker/pay/Parvel";
void install(); // at start-up: the bridge can then tell whether scenes are fading, and end the game
}
