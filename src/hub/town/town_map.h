// The town's map, which the user drags, and whose buildings he taps. Bay and sky follow the land more slowly,
// so that all three reach their ends together.
#pragma once

#include <functional>
#include <vector>

#include "engine/widgets/widget.h"

class TownMap {
public:
    static constexpr double INIT_SCROLL_X = -138; // the offset after each login

    explicit TownMap(const Node& layout);

    struct Building {
        Widget* place; // where it is tapped
        std::function<void()> open;
        Node* pulsing = nullptr; // what shows that it has been tapped; else all that stands on its place
        bool opensAtOnce = false;
    };
    void add(Building building); // where two overlap, the earlier one is tapped

    // Offsets are 0 at the map's left end, and negative to the right of that. It never goes beyond its ends.
    void show(double offset);
    void keep(double offset); // shows it, at the next visits, too
    double end() const;       // shows the land's right edge
    double endAt(const Widget& building) const;

private:
    void drag(const Touch& touch);
    void moveBy(double way);
    void tap(Vec2 point);

    const Value visit; // its ui_scroll_x: the offset at which he has left the map
    Widget &sky, &bay, &land;
    const double landWidth;
    std::vector<Building> buildings;
    bool hasMoved = false;  // too far for a tap
    bool isOpening = false; // a building has been tapped and opens in a moment
};
