#include "engine/stage/double_click.h"

#include <limits>
#include <utility>

#include "engine/stage/node.h"
#include "engine/stage/touch.h"

namespace {

// In seconds, from what he can see to his next press. Who taps through popups that he knows is slower.
constexpr double longestPause = 0.17;
constexpr double longestMistake = 0.27; // however often he clicks
constexpr double longestWay = 40;       // points

constexpr double notYet = std::numeric_limits<double>::infinity();

// Names count, since a list makes its rows anew after a click. A popup is another one when it has come later.
std::string placeOf(const Node& node)
{
    const Node* const parent = node.parent();
    const bool isPopup = parent && !parent->parent();
    return (parent ? placeOf(*parent) : "") + "/" + node.name()
        + std::to_string(isPopup ? node.arrived() : std::uint32_t(node.tag()));
}

}

void DoubleClick::look(double now)
{
    looked = now;
    for (double* const since : {&seen, &seenHit, &seenFirst})
        if (*since == notYet)
            *since = now;
}

bool DoubleClick::isMeant(Vec2 point, double earliest)
{
    const Node* const node = touches::topmost(point);
    std::string found = node ? placeOf(*node) : "";
    const auto isNear = [point](Vec2 last) { return vec::distance(point, last) < longestWay; };
    const bool isAgain
        = earliest - std::exchange(seen, notYet) < longestPause && isNear(pressed) && isNear(lifted);
    if (isAgain && found != hit && earliest - seenHit < longestMistake)
        return false;
    second = isAgain && found == hit && earliest - seenFirst < longestMistake;
    hit = std::move(found);
    pressed = point;
    return true;
}

void DoubleClick::lift(Vec2 point, bool wasHeard)
{
    lifted = point;
    if (!wasHeard)
        return;
    seen = seenHit = notYet;
    if (!second)
        seenFirst = notYet;
}

void DoubleClick::drop()
{
    seen = seenHit = seenFirst = notYet;
}
