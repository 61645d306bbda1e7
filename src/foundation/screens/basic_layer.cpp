/*
 * Builds a screen from a layout file, which is added as a child and then fitted to the display.
 * The static helpers work on widgets handed to them and keep no state. The sheet for popups only
 * adds the blocking of touches to a coloured layer.
 */
#include "foundation/screens/basic_layer.h"

#include <algorithm>

#include "core/clock.h"
#include "core/text.h"
#include "engine/layouts/layout.h"
#include "engine/widgets/image.h"
#include "foundation/icons/icon_manager.h"
#include "foundation/screens/mylib.h"

BasicLayer::BasicLayer(std::string_view layoutFile)
{
    const std::shared_ptr<Widget> layout = layouts::get(layoutFile);
    add(layout);
    mylib::autoScaleWidget4DifferentResolution(*layout);
}

void BasicLayer::removeSelf()
{
    mylib::selfRemove(*this);
}

void BasicLayer::replaceRankSpriteWithIndex(Widget& image, int rank)
{
    const std::string_view letter = IconManager::playerQualityIcon(rank);
    auto* const picture = dynamic_cast<Image*>(&image);
    if (picture && !letter.empty())
        picture->setPicture(letter);
}

std::shared_ptr<Sprite> BasicLayer::replaceSpriteWithPicName(Widget& widget, std::string_view picture)
{
    auto sprite = Sprite::create(picture);
    if (!sprite)
        return nullptr;
    // Only the position is carried over. The widget goes last, because its parent is needed to add
    // the sprite.
    sprite->setPosition(widget.position());
    widget.parent()->add(sprite);
    widget.removeSelf();
    return sprite;
}

std::string BasicLayer::getTimeDurationInHours(double startSeconds)
{
    const double seconds = double(clocks::microseconds()) / 1e6 - startSeconds;
    // A start that lies in the future counts as no time at all.
    const std::string hours = text::number(std::max(seconds, 0.0) / 3600);
    if (hours.find('e') != std::string::npos)
        return "0.0"; // moments ago, written with an exponent
    const std::size_t point = hours.find('.');
    // Cut, not rounded: 5000 seconds are 1.388... hours and give "1.3".
    return point == std::string::npos ? hours : hours.substr(0, point + 2);
}

cUIBaseLayer::cUIBaseLayer(Colour colour, int opacity)
    : ColourLayer(colour, opacity)
{
    blockTouches();
}
