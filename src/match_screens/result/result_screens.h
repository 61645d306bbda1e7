// What follows a match: how it ended, what it brought, who did what in it, and the way back to its mode.
#pragma once

#include "match/court/kinds.h"

namespace match_screens {

void installResults(); // match_screens::install() calls it

// Leads to the screen that matches of this mode are started from. When the server refuses what that screen
// needs, the user stays where he is.
void returnToMode(court::MATCH_MODE mode);

}
