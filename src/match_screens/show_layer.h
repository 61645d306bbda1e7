// A dark layer with a show that plays once. A moment after its end the layer is gone, and who waits for that
// hears of it.
#pragma once

#include "foundation/basic_layer.h"
#include "foundation/effects/effect.h"
#include "match/court/view.h"

class ShowLayer : public cUIBaseLayer {
protected:
    ShowLayer(int darkness, court::View::Ended ended);
    void play(const EffectPtr& show); // in the middle

private:
    void close();

    const court::View::Ended next; // is called then
};
