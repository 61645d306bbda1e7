/*
 * Plays an effect in the middle of the layer; when it has ended, waits untilGone, removes the
 * layer and then calls next.
 */
#include "match_screens/show_layer.h"

#include <utility>

namespace {

constexpr double untilGone = 0.1; // seconds

}

ShowLayer::ShowLayer(int darkness, court::View::Ended ended)
    : cUIBaseLayer({0, 0, 0}, darkness)
    , next(std::move(ended))
{
}

void ShowLayer::play(const EffectPtr& show)
{
    inMiddle(*this, show);
    cFX::addAnimationEndEventHandle(show, [this] { after(untilGone, [this](const Tick&) { close(); }); });
}

void ShowLayer::close()
{
    removeSelf();
    next();
}
