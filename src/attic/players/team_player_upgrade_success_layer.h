// Shows what a new star has made of a player, and writes it into his record. It follows
// TeamPlayerUpgradeLayer as soon as the server has granted the star.
#pragma once

#include "players/player_screen.h"

class TeamPlayerUpgradeSuccessLayer : public PlayerScreen {
public:
    TeamPlayerUpgradeSuccessLayer(const Value& argument, SceneManager::Answer roster);
    bool showAnew() override { return true; } // what has happened stays so, and is written down only once

private:
    void showHeads(const Value& before, const Value& after);
};
