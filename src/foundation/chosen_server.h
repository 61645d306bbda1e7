// The game server on which the user plays.
#pragma once

#include "core/value.h"

// Its entry in the server list, as the settings name it. A list that has changed since may lack it: then it
// is the default server, or the first. Nothing before there is a list.
Value chosenServer();
