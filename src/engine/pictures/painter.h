// Turns what nodes draw into as few OpenGL calls as possible: quads that share texture, program and
// blend factors go out together, unless something between them would come to lie wrongly.
#pragma once

#include <cstdint>
#include <memory>
#include <span>

#include "engine/pictures/geometry.h"
#include "engine/pictures/pixels.h"

class Node;
class Texture;
class Program;
struct Picture;

// How the present node draws: set by the tree walk before Node::draw.
struct Look {
    Transform place; // the node's own space to the screen
    Colour tint;
    int opacity = 255;
    Blend blend = Blend::normal;
    const Program* program = nullptr; // none: the plain one
    const Texture* second = nullptr;
};

struct Vertex {
    float x, y; // in the node's own space
    float u, v; // 0..1, v down, as pictures are stored
    // Times the look's.
    std::uint8_t red = 255, green = 255, blue = 255, alpha = 255;
};

class Painter {
public:
    virtual ~Painter() = default;

    const Look& look() const { return current; }
    void setLook(const Look& look) { current = look; }

    // A picture filling the area of the node's own space. Trim and sheet rotation are taken care of.
    virtual void picture(const Picture& picture, const Rect& area) = 0;
    virtual void triangles(
        const Texture& texture, std::span<const Vertex> corners, std::span<const std::uint16_t> order)
        = 0;
    // A convex shape; the look's tint and opacity apply.
    virtual void fill(const Polygon& shape, Colour colour, int opacity) = 0;

    // Until popClip, only the inside (or outside) of the shape is drawn on; it stands in the node's own
    // space and may be concave. Clips nest.
    virtual void pushClip(const Polygon& shape, bool inside = true) = 0;
    virtual void popClip() = 0;
    // The area of the screen that can be seen inside the present clips, to leave out what is not in view.
    virtual Rect visibleArea() const = 0;
    bool shows(const Rect& area) const { return look().place.bounds(area).intersects(visibleArea()); }
    // A list that has moved since the last frame is drawn next.
    virtual void scrolled() { }

    // Pixels per design point, set when a frame or canvas begins: texts are drawn sharp at any window size.
    double density = 1;

protected:
    Look current;
};

namespace painting {

// The painter of the window; the stage begins and ends its frames. The area, in points from {0, 0}, fills
// the viewport that the stage has set; clearing reaches the whole window. The context needs 8 bits of
// stencil for clipping.
Painter& begin(Size area, bool clear = true);
void end();
Pixels readWindow(int width, int height); // what was drawn last, before it is shown; in pixels
void close(); // the window's context goes: pictures and programs are made again in the next one

// Draws one node with its subtree, as the stage does: the one walk for screen and images.
void paint(Node& node, Painter& painter, const Transform& parent, Colour tint = {}, int opacity = 255);

}
