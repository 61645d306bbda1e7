/*
 * Colours the logos on the map and brings the chosen one into view. show() takes the met clubs
 * from the open stages and repaints the logos; choose() puts the former logo back, lights up the
 * new one and moves the view to it. For a new chapter show() must come first, as paint() goes by
 * the set that it fills.
 */
#include "modes/league/league_map.h"

#include <algorithm>

#include "core/text.h"
#include "engine/layouts/layout.h"
#include "engine/pictures/program.h"
#include "foundation/device/shader.h"

namespace league {

namespace {

constexpr int logos = 31;
constexpr double scrollSeconds = 0.5;
constexpr double pull = 2.5; // clubs off the middle are moved further in, so that more of their side is seen

double percent(double place, double length)
{
    const double plain = place / length * 100;
    // A place at 25 percent gives 15 and one at 75 gives 85; the middle stays at 50, and the clamp
    // catches what runs past the edges.
    return std::clamp(plain + (plain - 50) / pull, 0.0, 100.0);
}

Widget& addMap(ScrollView& view)
{
    const auto map = layouts::get("JRV_Map.json");
    map->setAnchor({0, 0});
    map->setPosition(0, 0);
    map->setTouchable(false);
    view.setInnerSize(map->size());
    view.setTouchable(false);
    view.add(map);
    return *map;
}

}

LeagueMap::LeagueMap(ScrollView& ownView)
    : view(ownView)
    , map(addMap(ownView))
{
}

Image* LeagueMap::logo(int number) const
{
    return map.find<Image>("Team/" + text::number(number));
}

void LeagueMap::paint(int number) const
{
    if (Image* const shown = logo(number))
        shown->setProgram(met.contains(number) ? nullptr : programs::get(cShader::gray));
}

void LeagueMap::show(const Chapter& chapter)
{
    chosen = 0;
    met.clear();
    for (const Stage& stage : chapter.stages)
        if (stage.isOpen())
            met.insert(stage.opponent().integer());
    for (int number = 1; number <= logos; ++number)
        paint(number);
}

void LeagueMap::choose(const Value& club, bool atOnce)
{
    // Without this the former logo would keep the bright program.
    paint(chosen);
    chosen = club["Icon_id"].integer();
    Image* const shown = logo(chosen);
    if (!shown)
        return;
    shown->setProgram(programs::get(cShader::sinBrightness));
    const Vec2 centre = map.ownPoint(shown->screenPoint({shown->size().width / 2, shown->size().height / 2}));
    // The height is turned round: the percentage counts from the top, y from the bottom.
    const ScrollPercent place{
        percent(centre.x, map.size().width), percent(map.size().height - centre.y, map.size().height)};
    atOnce ? view.jumpTo(place) : view.scrollTo(place, scrollSeconds);
}

}
