// What the guild's members write to each other. Whoever opens the board has asked for the messages before.
#pragma once

#include "engine/edit_box.h"
#include "engine/scroll_view.h"
#include "foundation/basic_layer.h"

class GuildMessageLayer : public BasicLayer {
public:
    explicit GuildMessageLayer(const Value& guildId);

    bool showAnew() override { return true; } // it shows nothing that is the user's

private:
    void upMessageList();
    void post();

    const Value guildId;
    const int level; // the user's
    ScrollView& list;
    EditBox& input;
};
