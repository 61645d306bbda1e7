/*
 * Draws one picture or one plain colour over the node's own area, and clips the drawing of a
 * subtree. A sprite takes its size from its picture, but draw() goes by size(), so a size set
 * afterwards holds until the next setPicture. A clip is pushed before the children and popped
 * after them, so those two calls must stay paired.
 */
#include "engine/sprites/sprite.h"

#include <algorithm>
#include <utility>

#include "core/log.h"
#include "engine/pictures/painter.h"
#include "engine/stage/stage.h"

Sprite::Sprite(const Picture& picture)
{
    setPicture(picture);
}

std::shared_ptr<Sprite> Sprite::create(std::string_view name, From from)
{
    auto sprite = std::make_shared<Sprite>();
    return sprite->setPicture(name, from) ? sprite : nullptr;
}

void Sprite::setPicture(const Picture& picture)
{
    shown = picture;
    setSize(picture.original);
    changed();
}

bool Sprite::setPicture(std::string_view name, From from)
{
    // A missing picture leaves the old one and its size in place. Only a search limited to frames
    // logs the miss here.
    const std::optional<Picture> found = pictures::find(name, from);
    if (found)
        setPicture(*found);
    else if (from == From::frame)
        logging::write("no sheet has the frame " + std::string(name));
    return found.has_value();
}

void Sprite::draw(Painter& painter)
{
    if (shown)
        painter.picture(*shown, {{0, 0}, size()});
}

std::shared_ptr<Node> Sprite::copy() const
{
    auto twin = std::make_shared<Sprite>();
    twin->shown = shown;
    copyTo(*twin);
    return twin;
}

ColourLayer::ColourLayer(Colour colour, int opacity)
{
    setSize(stage::visibleSize());
    setAnchor({0, 0});
    setTint(colour);
    setOpacity(opacity);
}

void ColourLayer::draw(Painter& painter)
{
    painter.fill(Rect{{}, size()}.corners(), {}, 255);
}

std::shared_ptr<Node> ColourLayer::copy() const
{
    auto twin = std::make_shared<ColourLayer>();
    copyTo(*twin);
    return twin;
}

void ColourLayer::blockTouches()
{
    TouchListener blocker;
    blocker.swallow = true;
    // True takes the touch, so a touch inside any opening answers false. The openings are read at
    // each touch, so letThrough also works after blockTouches.
    blocker.began = [this](const Touch& touch) {
        return std::ranges::none_of(
            openings, [&](const Rect& opening) { return opening.contains(touch.point); });
    };
    listen(std::move(blocker));
}

void ColourLayer::letThrough(const Rect& opening)
{
    openings.push_back(opening);
}

ClipNode::ClipNode(Polygon area, bool showsInside)
    : shape(std::move(area))
    , inside(showsInside)
{
}

void ClipNode::setShape(Polygon area)
{
    shape = std::move(area);
    changed();
}

void ClipNode::setInside(bool showsInside)
{
    inside = showsInside;
    changed();
}

void ClipNode::beforeChildren(Painter& painter)
{
    painter.pushClip(shape, inside);
}

void ClipNode::afterChildren(Painter& painter)
{
    painter.popClip();
}

bool ClipNode::shows(Vec2 ownPoint) const
{
    // Equal flags mean shown: a point outside the shape gives false, which matches when inside is
    // false.
    return vec::inside(shape, ownPoint) == inside;
}

std::shared_ptr<Node> ClipNode::copy() const
{
    auto twin = std::make_shared<ClipNode>(shape, inside);
    copyTo(*twin);
    return twin;
}
