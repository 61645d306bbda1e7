// What a draw brings, by the chances in the table `draw`: for the scouts and for the events that have draws
// of their own.
#pragma once

#include "core/value.h"
#include "server/user.h"

namespace server {

// Gives it to the user, and the fields of the reply that tell of it. With `stars`, a list of players' ids,
// whoever of the highest rank is drawn is one of them.
Value drawCards(const User& user, int kind, const Value& stars = {});

}
