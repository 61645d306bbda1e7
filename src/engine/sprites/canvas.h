// Images drawn at run time: a transparent one that nodes are drawn into, at once.
#pragma once

#include <memory>
#include <string_view>

#include "engine/pictures/pixels.h"
#include "engine/sprites/sprite.h"

class Canvas {
public:
    Canvas(int width, int height); // pixels, one to a point
    ~Canvas();
    void clear();
    void draw(Node& node);                  // as placed in its parent
    void drawChildren(Node& node);          // only its children, in its own space
    std::shared_ptr<Sprite> sprite() const; // shows the canvas, later changes too
    Picture picture() const;
    Pixels pixels() const;
    // PNG, upright, straight alpha, complete on disk afterwards; the folder is created, a cached picture of
    // that name dropped.
    bool save(std::string_view file) const;

private:
    class Image;
    std::shared_ptr<Image> image;
};
