/*
 * Lays a marker over the campaign's tile map for each named object in one of its layers, and puts
 * the map into a scroll view. The markers start hidden; reveal shows those that have a record,
 * sets their stars and takes away their clouds. It can be called again with newer records, since
 * it replaces what it drew before. Taps are passed out through `choose`, while select and centre
 * work the other way and find a marker by its stage.
 */
#include "modes/sanguo/empire_map.h"

#include <algorithm>
#include <stdexcept>
#include <utility>

#include "core/text.h"
#include "foundation/effects/effects.h"
#include "modes/sanguo/stages.h"

namespace sanguo {

namespace {

constexpr int selectionOrder = 99, markerOrder = 100, newsOrder = 101;
constexpr Vec2 markerMiddle{45, 50};
constexpr int mostStars = 3;
constexpr int mostClouds = 20; // of a stage
constexpr double scrollSeconds = 0.5;
constexpr double pull = 2.5;          // stages off the middle are moved further in
constexpr double newsAboveStars = 25; // for a city
constexpr double newsAboveWalls = 5;  // for a stronghold, which has no stars
constexpr double newsToTheRight = 10;
constexpr const char* middleStar = "Image_43";

std::shared_ptr<TileMap> load()
{
    auto map = TileMap::load("sanguoMap.tmx");
    if (!map)
        throw std::runtime_error("the campaign has no map");
    return map;
}

// 70 becomes 70 + 20 / 2.5 = 78, and 30 becomes 22. Near the edges the result would leave the
// range, as 90 would become 106, so it is held at 100.
double pulled(double percent)
{
    return std::clamp(percent + (percent - 50) / pull, 0.0, 100.0);
}

// The node may lie several levels deep in another parent, so the way goes through screen
// coordinates into those of `on`.
Vec2 middleOf(const Node& node, const Node& on)
{
    return on.ownPoint(node.screenPoint({node.size().width / 2, node.size().height / 2}));
}

}

EmpireMap::EmpireMap(
    ScrollView& ownView, Widget& marker, std::function<void(const std::string& stage)> onChoose)
    : view(ownView)
    , choose(std::move(onChoose))
    , map(load())
    , selection(cFX::createSanguoSelected_City())
{
    view.setDirection(ScrollDirection::both);
    view.setInnerSize(map->size());
    view.add(map);
    selection->setVisible(false); // until something is selected
    map->add(selection, selectionOrder);
    // Done before the loop, so that the copies start hidden as well.
    marker.setVisible(false);
    marker.setTouchable(false);
    for (const TileMap::Object& place : map->objects("objectID_layer"))
        if (!place.name.empty())
            addMarker(place, marker);
}

// The map can be dragged from a marker, too.
void EmpireMap::addMarker(const TileMap::Object& place, const Widget& model)
{
    const auto marker = model.clone();
    marker->setAnchor({0, 0});
    // With the anchor in the corner, the position is that of the corner: for a centre at (500,
    // 300) it is (455, 250).
    marker->setPosition(place.area.centre() - markerMiddle);
    map->add(marker, markerOrder, Value(place.name).integer());
    Widget& shown = *marker;
    marker->listen({.began =
                        [this, &shown](const Touch& touch) {
                            // A marker that has been scrolled out of the view must not take
                            // touches meant for what is drawn there. Lifting the finger elsewhere
                            // chooses nothing.
                            return shown.holds(touch.point) && view.visibleArea().contains(touch.point);
                        },
        .ended =
            [this, &shown, stage = place.name](const Touch& touch) {
                if (shown.holds(touch.point))
                    choose(stage);
            }});
    // The map's node keeps the marker alive; here is just a pointer to it.
    markers[place.name] = &shown;
}

void EmpireMap::reveal(const Value& stages)
{
    for (const auto& [id, record] : stages.fields()) {
        const auto found = markers.find(id);
        if (found == markers.end())
            continue;
        const Target stage{.stage = std::string(id), .record = record};
        found->second->setVisible(true);
        showStars(*found->second, stage.beaten(), stage.guardians());
        partClouds(stage.stage);
    }
}

// A star for each guardian of a city that has been beaten.
void EmpireMap::showStars(const Widget& marker, int beaten, int guardians)
{
    // Multiplied before the division, which drops fractions: 1 of 3 guardians gives 1 star, and
    // the single one of a stronghold gives 3. Any star ends the news.
    const int stars = beaten * mostStars / guardians;
    const bool isCity = guardians > 1;
    for (int n = 1; n <= mostStars; ++n) {
        marker.get<Widget>(text::format("SanGuo-Evaluate-Star-%02d", {n})).setVisible(n <= stars);
        // These are Image_42 to Image_44. A stronghold hides them, but the middle one still tells
        // where the news and the selection go.
        marker.get<Widget>(text::format("Image_%d", {41 + n})).setVisible(isCity);
    }
    // Takes away the effect of an earlier call, which would otherwise lie under the new one or
    // outlast the first victory.
    if (const auto shown = std::exchange(news[&marker], nullptr))
        shown->removeSelf();
    if (stars > 0)
        return;
    const auto& star = marker.get<Widget>(middleStar);
    const EffectPtr shown = cFX::createSanguoNewEffect();
    shown->setPosition(middleOf(star, *map)
        + Vec2{newsToTheRight, star.size().height / 2 + (isCity ? newsAboveStars : newsAboveWalls)});
    map->add(shown, newsOrder);
    news[&marker] = shown;
}

void EmpireMap::partClouds(const std::string& stage) const
{
    // The pieces are numbered from 1 without gaps, so the first that is missing ends the search:
    // for stage 12 they are 121, 122 and so on.
    for (int n = 1; n <= mostClouds; ++n) {
        Node* const cloud = map->piece(stage + std::to_string(n));
        if (!cloud)
            return;
        cloud->setVisible(false);
    }
}

void EmpireMap::select(std::string_view stage)
{
    // The stage must have a marker, which is not checked here; callers ask `has` first.
    selection->setPosition(middleOf(markers.find(stage)->second->get<Widget>(middleStar), *map));
    selection->setVisible(true);
}

void EmpireMap::centre(std::string_view stage, bool atOnce) const
{
    const auto found = markers.find(stage);
    if (found == markers.end())
        return;
    const Vec2 middle = middleOf(*found->second, *map);
    // Vertical scrolling counts from the top and the map's height from the bottom, so y is turned
    // over. At 80 percent of the height, 105 - 80 = 25, which is then pulled to 15.
    const ScrollPercent place{.x = pulled(100 * middle.x / map->size().width),
        .y = pulled(105 - 100 * middle.y / map->size().height)};
    atOnce ? view.jumpTo(place) : view.scrollTo(place, scrollSeconds);
}

}
