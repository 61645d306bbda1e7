/*
 * Draws a skin over the whole area of the widget, and takes on the picture's size through
 * takePictureSize() when a picture is set.
 */
#include "engine/widgets/image.h"

Image::Image(std::string_view picture, From from)
{
    setPicture(picture, from);
}

bool Image::setPicture(std::string_view name, From from)
{
    if (!skin.load(name, from))
        return false;
    // Only insets set before this call count here, since setInsets() doesn't go through the size
    // again.
    takePictureSize(skin.size(), borders.has_value());
    changed();
    return true;
}

void Image::setPicture(const Picture& picture)
{
    skin.set(picture);
    takePictureSize(skin.size(), borders.has_value());
    changed();
}

void Image::setInsets(std::optional<Insets> insets)
{
    borders = insets;
    changed();
}

void Image::draw(Painter& painter)
{
    skin.draw(painter, {{}, size()}, borders);
}

std::shared_ptr<Node> Image::copy() const
{
    auto twin = std::make_shared<Image>();
    copyWidgetTo(*twin);
    twin->skin = skin;
    twin->borders = borders;
    return twin;
}
