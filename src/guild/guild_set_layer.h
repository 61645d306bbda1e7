// The president changes the guild's name, its sign and who may join it. Whoever opens the popup has asked for
// the guild's record before.
#pragma once

#include "engine/edit_box.h"
#include "foundation/basic_layer.h"
#include "guild/guild_terms.h"

class GuildSetLayer : public BasicLayer {
public:
    GuildSetLayer();

private:
    void save();

    EditBox& name;
    GuildTerms terms;
};
