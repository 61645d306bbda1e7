// What the tutorial lays over the running scene: darkness with a hole in it, hands that point, and a sheet
// that takes touches.
#pragma once

#include <functional>
#include <optional>
#include <string_view>

#include "core/value.h"
#include "engine/stage/stage.h"

Rect onScreen(const Node& node);

class GuideOverlay : public Layer {
public:
    static GuideOverlay& lay(); // over the running scene, in the place of the one before

    void dimAround(const Rect& target); // on the screen, as all rectangles here
    void pointAt(const Rect& target);   // a hand beside it, from the side where there is room
    // Takes all touches but those that begin in the opening; `tapped` is called when one is over.
    void blockTouches(std::function<void()> tapped = {}, std::optional<Rect> opening = {});
};

namespace GuideManager {

// What screens hear of, for as long as something lies over them.
void updateGUide(std::string_view event, const Value& data);
// The scene has changed, and what lay over it has gone with it.
void forgetGuideLayer();

}
