// Finds the places of widgets that stand beside, below or upon each other, so that whoever writes a layout
// computes no coordinates.
#pragma once

#include <optional>
#include <vector>

struct Extent {
    double width = 0, height = 0;
};

struct Edges {
    double left = 0, bottom = 0, right = 0, top = 0;
    double across() const { return left + right; }
    double along() const { return bottom + top; }
};

enum class Flow { stack, row, column, grid };
enum class Side { low, centre, high }; // left or bottom, middle, right or top

// One widget as the flow sees it.
class FlowBox {
public:
    virtual ~FlowBox() = default;

    // The room that the content needs by itself; a text needs more height when it gets less width.
    virtual Extent content(std::optional<double> width) const = 0;
    virtual std::vector<FlowBox*> inside() const = 0;

    std::optional<double> width, height; // when it is said
    bool fillX = false, fillY = false;   // takes what is left
    bool free = false;                   // stands above the flow, in the whole of what holds it
    std::optional<Side> sideX, sideY;
    Edges margin;
    double scaleX = 1, scaleY = 1;

    Flow flow = Flow::stack;
    int columns = 1; // of a grid
    double gapX = 0, gapY = 0;
    Edges pad;
    std::optional<Side> childSide; // across the flow
    bool scrollsX = false, scrollsY = false;

    // What arrange() finds out: the lower left corner, counted from that of the inside of what holds it, the
    // size, that of its inside when it scrolls, and the side to which a text in it grows.
    double x = 0, y = 0;
    Extent size, inner;
    Side grows = Side::centre;
    Extent missing; // by how much what is inside needs more room

    void arrange(const Extent& room);                      // itself and all inside
    Extent natural(std::optional<double> room = {}) const; // scaled, without the margin

private:
    void lacks(const Extent& more);
    void arrangeLine();
    void arrangeGrid();
    void place(FlowBox& child, double left, double top, const Extent& cell, Side x, Side y) const;
    Extent needed(std::optional<double> room) const;
    std::vector<FlowBox*> flowing() const;
    std::vector<double> widthsInRow(const std::vector<FlowBox*>& row, std::optional<double> room) const;
};
