// The old empire's map with a marker for each revealed stage. Clouds lie over all others.
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>

#include "engine/sprites/tile_map.h"
#include "engine/widgets/scroll_view.h"
#include "foundation/effects/effect.h"

namespace sanguo {

class EmpireMap {
public:
    // Markers are copies of the template. `onChoose` is told the id of the one that was tapped.
    EmpireMap(ScrollView& view, Widget& marker, std::function<void(const std::string& stage)> onChoose);

    void reveal(const Value& stages); // by id
    bool has(std::string_view stage) const { return markers.contains(stage); }
    void select(std::string_view stage);
    void centre(std::string_view stage, bool atOnce) const; // brings it into view

private:
    void addMarker(const TileMap::Object& place, const Widget& model);
    void showStars(const Widget& marker, int beaten, int guardians);
    void partClouds(const std::string& stage) const;

    ScrollView& view;
    const std::function<void(const std::string&)> choose;
    const std::shared_ptr<TileMap> map;
    std::map<std::string, Widget*, std::less<>> markers;
    std::map<const Widget*, EffectPtr> news; // beside the markers of stages where nobody is beaten yet
    const EffectPtr selection;
};

}
