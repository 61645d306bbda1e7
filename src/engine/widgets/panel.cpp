/*
 * Paints a backdrop behind its children and can confine them to its own rectangle. The clip is
 * pushed in beforeChildren() and popped in afterChildren(), and shows() tests points against the
 * same rectangle.
 */
#include "engine/widgets/panel.h"

Panel::Panel()
{
    setAnchor({0, 0});
}

Panel::Panel(Size size)
    : Panel()
{
    Widget::setSize(size);
}

bool Panel::setPicture(std::string_view name, From from)
{
    if (!backdrop.skin.load(name, from))
        return false;
    takePictureSize(backdrop.skin.size(), true);
    changed();
    return true;
}

void Panel::setInsets(std::optional<Insets> borders)
{
    backdrop.insets = borders;
    changed();
}

void Panel::setFill(Colour colour, int opacity)
{
    backdrop.fill = colour;
    backdrop.fillOpacity = opacity;
    changed();
}

void Panel::setClipping(bool on)
{
    backdrop.clips = on;
    changed();
}

void Panel::draw(Painter& painter)
{
    if (backdrop.fill)
        painter.fill(Rect{{}, size()}.corners(), *backdrop.fill, backdrop.fillOpacity);
    backdrop.skin.draw(painter, {{}, size()}, backdrop.insets);
}

void Panel::beforeChildren(Painter& painter)
{
    // Kept for afterChildren(), so that push and pop stay paired even if setClipping() is called
    // while the children are drawn.
    clipping = backdrop.clips;
    if (clipping)
        painter.pushClip(Rect{{}, size()}.corners());
}

void Panel::afterChildren(Painter& painter)
{
    if (clipping)
        painter.popClip();
}

bool Panel::shows(Vec2 ownPoint) const
{
    return !backdrop.clips || Rect{{}, size()}.contains(ownPoint);
}

void Panel::copyPanelTo(Panel& twin) const
{
    copyWidgetTo(twin);
    // Copied as a whole, so a new field in Backdrop needs no line here.
    twin.backdrop = backdrop;
}

std::shared_ptr<Node> Panel::copy() const
{
    auto twin = std::make_shared<Panel>();
    copyPanelTo(*twin);
    return twin;
}
