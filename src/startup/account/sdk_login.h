// Accounts of distributors. Their SDK, which exists only on phones, logs the user in and tells who he is.
#pragma once

#include <cstdint>
#include <string>

#include "foundation/device/game_config.h"

namespace SdkLogin {

using game_config::Platform;

// What the login scene does with such accounts when it opens, and when the user wants to play.
void open(Platform platform = game_config::targetPlatform);
void start(Platform platform = game_config::targetPlatform);

void doSDKLogin(); // Android's; the user then starts the game himself
void relogin();    // elsewhere; goes on into the game

std::int64_t getSDKLoginTime(const std::string& channel); // seconds since 1970; 0 for never
void saveSDKLoginTime(const std::string& channel);        // that is now
bool isSDKTimeout(const std::string& channel);            // the distributor wants him to log in again

// Asks the SDK for the user's identity, and tells it to the game server and to the verification server.
void getVelmorParam();

}
