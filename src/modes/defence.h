// The lineup that defends the user's things, on the screens of modes in which others attack him.
#pragma once

#include "engine/stage/node.h"

namespace modes {
// Its starters and how strong it is, with the way to change it. Called anew when lineups have changed.
void showDefence(const Node& screen);
}
