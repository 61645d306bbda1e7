// The walk over a tree of nodes that draws it, on the screen and into images.
#include "engine/pictures/painter.h"
#include "engine/stage/node.h"

namespace {

int product(int a, int b)
{
    // 255 counts as one and leaves the other factor as it is. Adding 127 rounds to the nearest:
    // 100 and 150 give 15127 / 255 = 59, where cutting off would give 58.
    return a == 255 ? b : b == 255 ? a : (a * b + 127) / 255;
}

Colour product(Colour a, Colour b)
{
    const auto part = [](int x, int y) { return std::uint8_t(product(x, y)); };
    return {part(a.red, b.red), part(a.green, b.green), part(a.blue, b.blue)};
}

// Mirrored inside the node's area, its own picture only.
Look flipped(const Node& node, Look look)
{
    const double x = node.flippedX() ? -1 : 1, y = node.flippedY() ? -1 : 1;
    // Mirroring comes before placing, and adding the size brings the picture back into its area:
    // at width 100, own x 10 lands at 90.
    if (x < 0 || y < 0)
        look.place = look.place
            * Transform{x, 0, 0, y, x < 0 ? node.size().width : 0, y < 0 ? node.size().height : 0};
    return look;
}

}

void painting::paint(Node& node, Painter& painter, const Transform& parent, Colour tint, int opacity)
{
    if (!node.visible())
        return;
    const Look look{parent * node.toParent(), product(tint, node.tint()), product(opacity, node.opacity()),
        node.blend(), node.program().get(), node.secondTexture().get()};
    painter.setLook(look);
    const bool seen = painter.shows(node.pictureArea());
    if (!seen && !painter.shows(node.subtreeArea())) // as most cells of a long list
        return;
    node.beforeChildren(painter);

    const Transform inner = look.place.shifted(node.innerOffset());
    // Without passing on, children get what this node inherited: under 255, a node of opacity 128
    // still hands down 255.
    const Colour innerTint = node.passesTint() ? look.tint : tint;
    const int innerOpacity = node.passesOpacity() ? look.opacity : opacity;
    const auto& children = node.children();
    std::size_t next = 0;
    for (; next < children.size() && children[next]->z() < 0; ++next)
        paint(*children[next], painter, inner, innerTint, innerOpacity);
    // The children below left their own looks in the painter. The flip enters only here, after
    // `inner` was taken, so it never reaches the children.
    painter.setLook(flipped(node, look));
    if (seen)
        node.draw(painter);
    for (; next < children.size(); ++next)
        paint(*children[next], painter, inner, innerTint, innerOpacity);

    painter.setLook(look);
    node.afterChildren(painter);
}
