// The versus screen: before the jump ball the starters of both teams meet, card against card.
#pragma once

#include "foundation/popups/show_layer.h"
#include "match/court/match.h"

class MatchVsLayer : public ShowLayer {
public:
    // Removes itself when the show is over, and then calls `ended`.
    MatchVsLayer(const court::Match& match, Ended ended);
};
