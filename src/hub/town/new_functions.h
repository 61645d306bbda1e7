// Once the user has read that something has opened, the town marks the building that leads there, or explains
// the new thing on a page. Then he reads of the next.
#pragma once

#include "hub/town/town_buildings.h"
#include "hub/town/town_map.h"

void explainNextGuide(TownMap& map, const TownControls& controls);
