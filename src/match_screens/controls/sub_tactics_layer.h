// Sets one of the user's tactics against the opponent's answer to it: whom the match-up favours, and what
// each does for the five positions.
#pragma once

#include "match_screens/controls/pausing_layer.h"

class SubTacticsLayer : public PausingLayer {
public:
    // Of this half. The icon of team 0 stands for its attack against the others' defence, that of team 1 for
    // their attack against its defence.
    SubTacticsLayer(court::Match& match, int icon);
    void onEnter() override;
};
