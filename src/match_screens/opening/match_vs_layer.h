// The versus screen: before the jump ball the starters of both teams meet, card against card.
#pragma once

#include "match/court/match.h"
#include "match_screens/show_layer.h"

class MatchVsLayer : public ShowLayer {
public:
    // Removes itself when the show is over, and then calls `ended`.
    MatchVsLayer(const court::Match& match, court::View::Ended ended);
};
