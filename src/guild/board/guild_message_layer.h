// What the guild's members write to each other. Whoever opens the board has asked for the messages before.
#pragma once

#include <cstddef>
#include <string>

#include "engine/widgets/edit_box.h"
#include "engine/widgets/scroll_view.h"
#include "foundation/screens/basic_layer.h"

class GuildMessageLayer : public BasicLayer {
public:
    explicit GuildMessageLayer(const Value& guildId);

    bool showAnew() override; // with what he is writing

private:
    void showMessages();
    void upMessageList();
    void post();

    const Value guildId;
    ScrollView& list;
    EditBox& input;
    std::string sent;              // the last message, as long as nobody knows whether it has arrived
    std::ptrdiff_t sentBefore = 0; // how often he had written the same
};
