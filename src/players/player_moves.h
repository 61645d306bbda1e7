// A player shows what he can do: he dribbles, and now and then he dunks, shoots or plays his skill.
#pragma once

#include "engine/stage/node.h"

// He performs until the node that is answered is removed.
Node& showPlayerSkeletonAnimation(int player, Node& parent, Vec2 position);
