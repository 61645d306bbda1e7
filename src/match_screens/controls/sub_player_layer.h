// Who of a team is on the court, how strong and how tired.
#pragma once

#include "match_screens/controls/pausing_layer.h"

class SubPlayerLayer : public PausingLayer {
public:
    SubPlayerLayer(court::Match& match, int team); // 0 or 1, as the match counts them
    void onEnter() override;

private:
    void showPlayer(const court::Player& player);
};
