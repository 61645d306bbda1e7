/*
 * Keeps a column of buttons in the order of their adding, and sets all positions anew after each
 * change.
 */
#include "hub/town/side_column.h"

#include <algorithm>

namespace {

constexpr double left = 5, firstBelow = 190; // from the corner to the first button's side and middle

}

void SideColumn::add(Node& button)
{
    buttons.push_back(button.weak_from_this());
    lineUp();
}

void SideColumn::remove(Node& button)
{
    std::erase_if(buttons, [&](const auto& each) { return each.lock().get() == &button; });
    button.removeSelf();
    lineUp();
}

void SideColumn::lineUp() const
{
    const Size each = buttons.front().lock()->size();
    // The first button's size serves for all: at a height of 80 the middles lie at -190, -270 and
    // -350.
    double y = -firstBelow;
    for (const auto& button : buttons) {
        if (const auto shown = button.lock())
            shown->setPosition(left + each.width / 2, y);
        y -= each.height;
    }
}
