// What a user may field: his own players where they play, within his salary cap, and tactics that they know.
#pragma once

#include "server/user.h"

namespace server {

// Editors send only their part of a lineup. What comes empty stays as it was.
void changeLineup(const User& user, const Value& lineup, const Value& asked);

}
