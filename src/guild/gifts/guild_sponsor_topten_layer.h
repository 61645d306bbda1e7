// Which members have given most for their guild.
#pragma once

#include "core/value.h"
#include "foundation/screens/basic_layer.h"

class GuildSponsorToptenLayer : public BasicLayer {
public:
    GuildSponsorToptenLayer();

private:
    void createToptenList(const Value& members);
};
