// The player himself: how he moves on the court, what is told of him, and his attributes with what equipment,
// titles and superstar level add to them.
#pragma once

#include "players/player_page.h"

class PlayerShowPage : public PlayerPage {
public:
    explicit PlayerShowPage(TeamPlayerInfo& screen);

    void showAttributes();

private:
    void showPlayer();
    void showEnergy();
};
