// The phone's side of the game, as far as this platform has one: the device, the distribution
// channel, the app store.
#pragma once

#include <string>

#include "core/bridge.h"

namespace cTools {
bool isDebugVersion();
bool runningIsTransition();                   // one scene is fading into another
void showTimeConsume(std::string_view label); // logs how long it took since the last call
void exitGame_android();
}

namespace SdkManager {
std::string getLoginChannel(); // "plon" for the maker's own accounts
std::string getDownloadChannel();
std::string getPaymentChannel();
std::string urlDecode(std::string_view text);
}

namespace ffi_func {
bool openAppStore(const std::string& address); // in the user's browser; web addresses only
}

namespace native {
void install(); // answers what only this client can: whether scenes are fading, and how the game ends
}
