/*
 * Draws two gauges from a percentage: one filling from the left, one uncovered as a sector or
 * upward. Setters that succeed store their value and call changed(); draw() turns the percentage
 * into a share from 0 to 1. Clamping on the way in keeps that share in range, so drawing doesn't
 * check it again.
 */
#include "engine/widgets/bars.h"

double clampedPercent(double percent)
{
    if (percent >= 100)
        return 100;
    return percent > 0 ? percent : 0; // false for what is no number
}

LoadingBar::LoadingBar(std::string_view picture, From from)
{
    setPicture(picture, from);
}

void LoadingBar::setPercent(double percent)
{
    shown = clampedPercent(percent);
    changed();
}

bool LoadingBar::setPicture(std::string_view name, From from)
{
    if (!skin.load(name, from))
        return false;
    takePictureSize(skin.size(), true);
    changed();
    return true;
}

void LoadingBar::setInsets(std::optional<Insets> borders)
{
    insets = borders;
    changed();
}

void LoadingBar::draw(Painter& painter)
{
    const double share = shown / 100;
    const Rect filled{{}, {size().width * share, size().height}};
    if (shown == 0)
        return;
    // A nine-slice is laid out anew in the shortened box. Otherwise picture and widget are cut by
    // the same share, so nothing is squeezed: at 25 percent a picture 200 wide in a widget 100
    // wide shows its left 50 in 25 points.
    if (insets)
        skin.draw(painter, filled, insets);
    else
        skin.drawPart(painter, {{}, {skin.size().width * share, skin.size().height}}, filled);
}

std::shared_ptr<Node> LoadingBar::copy() const
{
    auto twin = std::make_shared<LoadingBar>();
    copyWidgetTo(*twin);
    twin->skin = skin;
    twin->insets = insets;
    twin->shown = shown;
    return twin;
}

Progress::Progress(std::string_view picture, Way uncovered, From from)
    : way(uncovered)
{
    setPicture(picture, from);
}

void Progress::setPercent(double percent)
{
    shown = clampedPercent(percent);
    changed();
}

bool Progress::setPicture(std::string_view name, From from)
{
    if (!skin.load(name, from))
        return false;
    // Unlike the loading bar, this follows the size of later pictures too, unless the size was
    // fixed.
    takePictureSize(skin.size());
    changed();
    return true;
}

void Progress::setWay(Way uncovered)
{
    way = uncovered;
    changed();
}

void Progress::setReversed(bool on)
{
    reversed = on;
    changed();
}

void Progress::draw(Painter& painter)
{
    const double share = shown / 100;
    if (way == Way::radial) {
        skin.drawSector(painter, {{}, size()}, reversed ? 1 - share : 0, reversed ? 1 : share);
        return;
    }
    const Size picture = skin.size();
    // Reversed at 25 percent this is 0.75, so the top quarter shows, in place.
    const double from = reversed ? 1 - share : 0;
    skin.drawPart(painter, {{0, picture.height * from}, {picture.width, picture.height * share}},
        {{0, size().height * from}, {size().width, size().height * share}});
}

std::shared_ptr<Node> Progress::copy() const
{
    auto twin = std::make_shared<Progress>();
    copyWidgetTo(*twin);
    twin->skin = skin;
    twin->shown = shown;
    twin->way = way;
    twin->reversed = reversed;
    return twin;
}
