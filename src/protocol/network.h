// The one connection to the game server. A request waits here until its reply has come; what the server sends
// without being asked is picked up frame by frame; and a lost connection is replaced before the next request.
#pragma once

#include <string_view>

#include "core/value.h"

namespace cNetwork {

// Call it when the stage is open. It registers the server's messages, listens for pushes, and makes
// SceneManager::sendMessage send over this connection.
void install();
void registerProtoFiles(); // again after an asset update

// Sends a request and waits for its outcome, at most 8 to 9 s. Every message that has come by then has been
// dispatched, in order. True when the reply came or the server reported success; false without a connection.
bool send_request(std::string_view name, std::string_view body);
bool send(std::string_view name, const Value& fields); // the same, and encodes the fields

// Logs in with the saved account on the chosen server, then on the game server that this one names.
void login();
// Logs in again over a new connection, which then replaces the lost one.
bool reLogin();
void closeConnection(); // the user has logged out
bool isConnected();

void showConnection(); // by a spinner above all scenes
void hideConnection();

}
