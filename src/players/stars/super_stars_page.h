// What the player's superstar level adds to all his attributes, and the stones that raise it.
#pragma once

#include "players/player_page.h"

class SuperStarsPage : public PlayerPage {
public:
    SuperStarsPage(TeamPlayerInfo& screen, std::function<void()> train);
};
