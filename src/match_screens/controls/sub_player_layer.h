// Who of a team is on the court, how strong and how tired.
#pragma once

#include "match_screens/controls/pausing_layer.h"

class SubPlayerLayer : public PausingLayer {
public:
    SubPlayerLayer(court::Match& match, int team, int userTeam = 0); // as the match counts them
    void onEnter() override;

private:
    void showPlayer(const court::Player& player);
};
