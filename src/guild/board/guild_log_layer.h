// What has happened in the guild, in sentences. Whoever opens the popup has asked for the log before.
#pragma once

#include "foundation/screens/basic_layer.h"

class GuildLogLayer : public BasicLayer {
public:
    GuildLogLayer();
};
