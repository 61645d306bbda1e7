// The menu of those who lead the guild. What it offers depends on the user's role and on how many members
// there are.
#pragma once

#include "foundation/screens/basic_layer.h"

class GuildManagermentLayer : public BasicLayer {
public:
    GuildManagermentLayer();

    void updateUI(std::string_view event, const Value& data) override;
    bool showAnew() override;

private:
    void showRights();
};
