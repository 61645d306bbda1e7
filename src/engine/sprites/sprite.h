// Pictures as nodes: sprites, areas of one colour and shapes that clip.
#pragma once

#include <memory>
#include <optional>
#include <string_view>
#include <vector>

#include "engine/pictures/picture.h"
#include "engine/stage/node.h"

// Shows one picture at its own size.
class Sprite : public Node {
public:
    Sprite() = default;
    explicit Sprite(const Picture& picture);
    // None when the picture is missing.
    static std::shared_ptr<Sprite> create(std::string_view name, From from = From::either);

    const std::optional<Picture>& picture() const { return shown; }
    void setPicture(const Picture& picture);                          // takes the picture's size
    bool setPicture(std::string_view name, From from = From::either); // false when missing: the old one stays

    void draw(Painter& painter) override;
    std::shared_ptr<Node> copy() const override;

private:
    std::optional<Picture> shown;
};

// An area of one colour, as large as the visible area unless sized.
class ColourLayer : public Node {
public:
    explicit ColourLayer(Colour colour = {0, 0, 0}, int opacity = 255); // they are its tint and opacity
    void draw(Painter& painter) override;
    std::shared_ptr<Node> copy() const override;
    // Takes every touch below it, even when fully transparent, and none above it. Touches that begin in
    // one of the openings (screen rectangles) go through.
    void blockTouches();
    void letThrough(const Rect& opening);

private:
    std::vector<Rect> openings;
};

// Draws its subtree only inside, or only outside, a shape in its own space. The shape may change.
class ClipNode : public Node {
public:
    explicit ClipNode(Polygon shape = {}, bool inside = true);
    void setShape(Polygon shape);
    void setInside(bool inside);
    void beforeChildren(Painter& painter) override;
    void afterChildren(Painter& painter) override;
    bool shows(Vec2 ownPoint) const override;
    std::shared_ptr<Node> copy() const override;

private:
    Polygon shape;
    bool inside;
};
