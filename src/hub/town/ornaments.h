// What moves in the town: the sea, the Ferris wheel, steam and lights; and how it is dressed for feasts.
#pragma once

#include "engine/stage/node.h"

void adornTown(const Node& layout);
