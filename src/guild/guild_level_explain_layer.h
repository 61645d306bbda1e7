// What each level brings to a guild, and which ones the user's guild has reached.
#pragma once

#include "foundation/screens/basic_layer.h"

class GuildLevelExplainLayer : public BasicLayer {
public:
    GuildLevelExplainLayer();
};
