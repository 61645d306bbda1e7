// The developers' showcase of effects: some play all the time, the others when their caption is tapped. No
// screen opens it; SceneManager::addLayer(std::make_shared<FX_sample_layer>()) does.
#pragma once

#include <map>
#include <memory>

#include "engine/scroll_view.h"
#include "foundation/basic_layer.h"
#include "foundation/effects/samples.h"

class FX_sample_layer : public cUIBaseLayer {
public:
    FX_sample_layer();

private:
    void addCell(const cFX::Sample& sample, Vec2 middle);
    void show(const cFX::Sample& sample);
    EffectPtr next(const cFX::Sample& sample); // of several they take turns

    ScrollView& list;
    Node& display; // what was asked for last
    std::map<std::string_view, std::size_t> turns;
    int skill = 0; // the last one shown, from 1; showing the court skips one
};
