// Announces a quarter.
#pragma once

#include "foundation/popups/show_layer.h"

class MatchQuarterLoadingLayer : public ShowLayer {
public:
    // Removes itself when the show is over, and then calls `ended`. Quarter 5 is the moment that decides.
    MatchQuarterLoadingLayer(int quarter, Ended ended);
};
