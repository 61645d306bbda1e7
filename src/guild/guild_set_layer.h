// The president changes the guild's name, its sign and who may join it. Whoever opens the popup has asked for
// the guild's record before.
#pragma once

#include "engine/widgets/edit_box.h"
#include "guild/guild_editor.h"
#include "guild/guild_terms.h"

class GuildSetLayer : public GuildEditor {
public:
    GuildSetLayer();

private:
    void confirm();

    EditBox& name;
    GuildTerms terms;
};
