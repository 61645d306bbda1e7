// The president writes the guild's manifesto. Whoever opens the popup has asked for the guild's record
// before.
#pragma once

#include "engine/widgets/edit_box.h"
#include "guild/guild_editor.h"

class GuildNoticeLayer : public GuildEditor {
public:
    GuildNoticeLayer();

private:
    void confirm();

    EditBox& manifesto;
};
