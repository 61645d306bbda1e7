// The president writes the guild's manifesto. Whoever opens the popup has asked for the guild's record
// before.
#pragma once

#include "engine/edit_box.h"
#include "foundation/basic_layer.h"

class GuildNoticeLayer : public BasicLayer {
public:
    GuildNoticeLayer();

private:
    void save();

    EditBox& manifesto;
};
