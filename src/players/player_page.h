// A page of the player's screen. It stands in the screen's scroll view, which is as large as the page.
#pragma once

#include <string_view>

#include "engine/layouts/layout.h"
#include "players/team_player_info.h"

class PlayerPage : public Node {
public:
    PlayerPage(TeamPlayerInfo& owner, std::string_view layoutFile)
        : screen(owner)
        , layout(layouts::get(layoutFile))
    {
        layout->setAnchor({0, 0});
        layout->setPosition({});
        add(layout);
    }

protected:
    TeamPlayerInfo& screen;
    const std::shared_ptr<Widget> layout;
};
