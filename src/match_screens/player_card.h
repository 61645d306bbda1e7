// A court player as the screens around the match show him, with what his team's manager has made of him.
#pragma once

#include "engine/widgets/widget.h"
#include "match/court/player.h"

// His name, and in "Players_Avatar_Background" his portrait in the frame of his training, his stars and
// level.
void showPlayerCard(Widget& card, const court::Player& player);
