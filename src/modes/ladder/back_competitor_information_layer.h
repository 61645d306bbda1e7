// Who waits in the next round of the ladder, with his players. The match against him begins here.
#pragma once

#include "modes/player_info_layer.h"

class BackCompetitorInformationLayer : public PlayerInfoLayer {
public:
    BackCompetitorInformationLayer();

private:
    void challenge();
    static void beginMatch(const Value& club);

    const Value opponent;
};
