/*
 * Follows one touch from take through follow to letGo, which puts the node home and then asks
 * whether something takes it in. If not, flyHome sets it back where it was dropped and lets it
 * glide home. The flag away tells whether home holds the true place and the drawing orders are
 * raised, so leaveHome and comeHome must stay a pair.
 */
#include "foundation/screens/draggable.h"

#include <utility>

namespace {

constexpr int topmost = 1000;       // drawing orders
constexpr double heldScale = 1.08;  // it grows a little under the finger
constexpr double flightTime = 0.15; // seconds
constexpr int flight = 1;           // the action's tag

}

Draggable::Draggable(Node& ownScreen)
    : screen(ownScreen)
{
    listen({
        .began = [this](const Touch& touch) { return take(touch); },
        .moved = [this](const Touch& touch) { follow(touch); },
        .ended = [this](const Touch& touch) { letGo(&touch); },
        .cancelled = [this](const Touch&) { letGo(nullptr); },
        .swallow = true,
        .beforeSubtree = true,
        .keeps = true,
    });
}

void Draggable::onDrag(Handlers given)
{
    handlers = std::move(given);
}

bool Draggable::take(const Touch& touch)
{
    if (!holds(touch.point))
        return false;
    // Caught in mid-flight, it is still away: leaveHome then changes nothing, and home stays the
    // true place instead of a point on the way.
    stopActions(flight);
    leaveHome();
    setScale(heldScale);
    handlers.taken();
    return true;
}

void Draggable::follow(const Touch& touch)
{
    const Node& ground = *parent();
    // Both points are turned into the parent's space, so the step fits even where the parent is
    // scaled or moved.
    setPosition(position() + ground.ownPoint(touch.point) - ground.ownPoint(touch.previous));
    handlers.moved();
}

void Draggable::letGo(const Touch* lifted)
{
    // Read before comeHome, which overwrites the position.
    last = position();
    comeHome();
    handlers.returned();
    // A touch that was taken away has no point, so dropped is not asked.
    if (lifted && handlers.dropped(lifted->point))
        return;
    handlers.refused();
    flyHome(last);
}

void Draggable::flyHome(Vec2 from)
{
    stopActions(flight);
    leaveHome();
    setPosition(from);
    run(act::sequence(
            {act::eased(ease::out, act::moveTo(flightTime, home)), act::call([this] { comeHome(); })}),
        flight);
}

void Draggable::leaveHome()
{
    if (std::exchange(away, true))
        return;
    home = position();
    raise(topmost);
}

void Draggable::comeHome()
{
    setPosition(home);
    setScale(1);
    if (std::exchange(away, false))
        raise(-topmost);
}

// What it stands in is drawn with it.
void Draggable::raise(int orders)
{
    // The walk ends at the screen, which must therefore be an ancestor.
    for (Node* node = this; node != &screen; node = node->parent())
        node->setZ(node->z() + orders);
}
