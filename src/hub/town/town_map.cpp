/*
 * Moves the town's three layers by one offset and turns touches on the land into drags or taps. A
 * touch starts with hasMoved cleared, drag sets it once the finger has strayed, and tap then
 * ignores the touch. Changes of the offset go through show, which clamps them; keep also records
 * the result, from which the next map starts.
 */
#include "hub/town/town_map.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "core/log.h"
#include "engine/stage/stage.h"
#include "foundation/scenes/scene_manager.h"
#include "tutorial/guide_manager.h"

namespace {

constexpr double tapReach = 32;                  // a finger that strays further drags the map
constexpr double untilOpen = 0.2;                // seconds from a tap
constexpr double largest = 1.11;                 // of a building that has been tapped
constexpr double growing = 0.2, shrinking = 0.6; // seconds

double viewWidth()
{
    return stage::visibleSize().width;
}

void pulse(Node& node)
{
    // A tap during a running pulse would otherwise leave two scalings at work on the same node.
    // The sequence ends at scale 1, which is taken to be the node's normal size.
    node.stopActions();
    node.run(act::sequence({act::scaleTo(growing, largest), act::scaleTo(shrinking, 1)}));
}

void pulse(const TownMap::Building& building)
{
    if (building.pulsing)
        return pulse(*building.pulsing);
    for (const auto& part : building.place->children())
        pulse(*part);
}

}

TownMap::TownMap(const Node& layout)
    : visit(SceneManager::lastVisit("MainScene"))
    , sky(layout.get<Widget>("Image_sky_bg"))
    , bay(layout.get<Widget>("SanGuo"))
    , land(layout.get<Widget>("ScrollView"))
    , landWidth(layout.get<Widget>("Image_land_bg").size().width)
{
    land.listen({.began =
                     [this](const Touch&) {
                         hasMoved = false;
                         return true;
                     },
        .moved = [this](const Touch& touch) { drag(touch); },
        .ended = [this](const Touch& touch) { tap(touch.point); },
        .wheel =
            [this](Vec2 way) {
                moveBy(way.x);
                return way.x != 0;
            },
        .swallow = true});
    // Only shown, not kept: as long as nothing has been recorded, the default offset applies
    // again.
    show(visit["ui_scroll_x"].number(INIT_SCROLL_X));
}

void TownMap::add(Building building)
{
    buildings.push_back(std::move(building));
}

void TownMap::keep(double offset)
{
    show(offset);
    // Records where the land really stands after clamping, not what was asked for, so pulling
    // beyond an end does not add up.
    visit.set("ui_scroll_x", land.position().x);
}

void TownMap::show(double offset)
{
    // With a view of 1136 and land of 2136, end() is -1000; offset -250 gives progress -0.25, and
    // a bay 1536 wide goes to -0.25 * 400 = -100. Land that fits the view has end() 0, which must
    // not be divided by.
    const double shown = std::clamp(offset, end(), 0.0), progress = end() < 0 ? -shown / end() : 0;
    const auto place = [](Widget& layer, double at) { layer.setPosition(at, layer.position().y); };
    place(land, shown);
    place(bay, progress * (bay.size().width - viewWidth()));
    place(sky, progress * (sky.size().width - viewWidth()));
}

double TownMap::end() const
{
    // Never above 0, as clamp needs its lower bound not to exceed the upper one.
    return std::min(0.0, viewWidth() - landWidth);
}

double TownMap::endAt(const Widget& building) const
{
    // A building at 1500 that is 200 wide gives -(1700 - 1136) = -564 in a view of 1136. The
    // result may lie beyond the map's ends; show corrects that.
    return -(building.position().x + building.size().width - viewWidth());
}

void TownMap::drag(const Touch& touch)
{
    const Vec2 way = touch.point - touch.start;
    // Once set it stays set until the next touch, so a finger that returns to its start does not
    // tap. The reach is measured from the start, the movement from the previous point.
    hasMoved = hasMoved || std::abs(way.x) > tapReach || std::abs(way.y) > tapReach;
    moveBy(touch.point.x - touch.previous.x);
}

// The tutorial holds the map still.
void TownMap::moveBy(double way)
{
    if (!GuideManager::isGuide())
        keep(land.position().x + way);
}

void TownMap::tap(Vec2 point)
{
    // While one building is about to open, further taps are dropped, or two could open from one
    // moment.
    if (isOpening || hasMoved)
        return;
    const auto tapped
        = std::ranges::find_if(buildings, [&](const Building& each) { return each.place->holds(point); });
    if (tapped == buildings.end())
        return;
    pulse(*tapped);
    if (tapped->opensAtOnce)
        return tapped->open();
    isOpening = true;
    // The action is copied, so it does not depend on the list of buildings later. isOpening is
    // cleared before it runs, so the map takes taps again even if opening fails.
    land.after(untilOpen, [this, open = tapped->open] {
        isOpening = false;
        errors::guardTap("building", open);
    });
}
