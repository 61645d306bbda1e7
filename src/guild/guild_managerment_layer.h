// The menu of those who lead the guild. What it offers depends on the user's role and on the members that
// there are when it opens.
#pragma once

#include "foundation/basic_layer.h"

class GuildManagermentLayer : public BasicLayer {
public:
    GuildManagermentLayer();
};
