/*
 * Plays the announcement of the given quarter in the middle of a darkened screen, the first one
 * slightly less dark than the later ones.
 */
#include "match_screens/opening/match_quarter_loading_layer.h"

#include <utility>

#include "foundation/effects/effects.h"

namespace {

constexpr int firstDarkness = 220, laterDarkness = 250;

}

MatchQuarterLoadingLayer::MatchQuarterLoadingLayer(int quarter, Ended ended)
    : ShowLayer(quarter == 1 ? firstDarkness : laterDarkness, std::move(ended))
{
    play([quarter](Node& stand) { return inMiddle(stand, cFX::createMatchQuarterLoading(quarter)); });
}
