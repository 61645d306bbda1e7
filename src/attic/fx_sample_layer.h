// The developers' showcase of effects. Some play all the time, the others when their caption is tapped. No
// screen leads to it.
#pragma once

#include <map>
#include <memory>

#include "engine/widgets/scroll_view.h"
#include "foundation/effects/samples.h"
#include "foundation/screens/basic_layer.h"

class FX_sample_layer : public cUIBaseLayer {
public:
    FX_sample_layer();

private:
    void addCell(const cFX::Sample& sample, Vec2 middle);
    void show(const cFX::Sample& sample);
    EffectPtr next(const cFX::Sample& sample); // when there are several, each call gives the next one

    ScrollView& list;
    Node& display; // holds the effect that was tapped last
    std::map<std::string_view, std::size_t> turns;
    int skill = 0; // the number of the last skill shown
};
