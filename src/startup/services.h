// Where this build finds its servers, and what it trusts. That comes with the app, as a JSON file; no update
// can change it.
#pragma once

#include <string>
#include <string_view>

#include "core/value.h"

namespace services {

void load(const std::string& file); // throws std::runtime_error

// Addresses are "https://update.example:8443"; without a scheme https is meant. The fields:
//
//   updateServer         has versions, manifests and lists of servers
//   updateServers        those of channels that have their own, as {"android_360": "…"}
//   packageServer, backupPackageServer, announcementServer, accountServer, verificationServer
//   innerUpdateServer, innerAnnouncementServer, innerAccountServer: for builds of the inner network
//   reviewServer         the game server of the review build, without scheme and port
//   manifestKey          of whoever may publish updates: an Ed25519 key in base64. Without one, whatever the
//                        update server has counts
//   reportKey            signs what the verification server is told
//   paymentServer        makes orders that are paid with play money
//   orderKey             signs what the game server is told of them
//   account              who is logged in when the game starts, as {"userName": "…", "password": "…"}: for
//                        play on a server of one's own
//   guestDomain          what stands behind the @ of guests' names
//   season               which edition this is: "XMAS" or "NewYear" with these events and their look, or
//                        "Review", which publishers review
//   events               the table `limit_time`, for starts that go past the update which brings it
//   storePages           where channels have new versions, as {"url_360": "…"}; webSite is for the others
//   appStorePage
Value& settings();

std::string loginChannel();
std::string pathChannel(); // its name in paths on the update server

// Each without a slash at its end.
std::string updateServer();
std::string packageServer(bool backup);
std::string announcementServer();
// Passwords travel unencrypted on this machine only: "" when the setting wants it otherwise.
std::string accountServer();
std::string verificationServer();

std::string storePage();

bool isSafeForSecrets(const std::string& address); // encrypted, or on this machine

}
