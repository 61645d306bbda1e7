// The cards of a draw on a ring that turns before the user: five in front, the others behind them. A single
// card just stands in the middle.
#pragma once

#include <memory>
#include <vector>

#include "engine/widgets/widget.h"

namespace scouting {

class CardRing {
public:
    enum class Way { left, right };

    explicit CardRing(Widget& ownArea)
        : area(ownArea)
    {
    }

    void clear();
    void show(std::shared_ptr<Widget> card);
    // Hidden, and in the order in which they come to the middle when the ring turns left. The last one stands
    // there.
    void show(const std::vector<std::shared_ptr<Widget>>& ring);

    bool turns() const { return isRing; }
    bool isCentred() const; // a card stands exactly in the middle
    void turn(Way way);     // a little: nine times bring the next card to the middle
    void centreFromRight(); // the card that comes from there, at once

    Vec2 middle(const Widget& card) const; // where it stands in the area when it is the nearest

private:
    void place();

    Widget& area;
    std::vector<std::shared_ptr<Widget>> cards;
    bool isRing = false;
    int turned = 0; // to the left, in points
};

}
