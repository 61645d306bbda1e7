// The game server on which the user plays.
#pragma once

#include "core/value.h"

// The server's entry in the server list. The settings say which one it is, by its id and its place; when the
// list has neither, it is the default server or else the first. Nothing before the list has come.
Value chosenServer();
