#include "engine/stage/double_click.h"

#include <limits>
#include <utility>

#include "engine/stage/stage.h"
#include "engine/stage/touch.h"

namespace {

// In seconds, from what he can see to his next press. Who taps what he knows is slower.
constexpr double longestPause = 0.17;
constexpr double longestMistake = 0.45; // from the first of several clicks on
constexpr double untilNext = 0.27;      // from the last one on that was heard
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
    earliest = std::exchange(looked, now);
    for (double* const since : {&seen, &seenHit, &seenFirst})
        if (*since == notYet)
            *since = now;
}

bool DoubleClick::press(Vec2 point)
{
    const Node* const node = touches::topmost(point);
    std::string found = node ? placeOf(*node) : "";
    const auto isNear = [point](Vec2 last) { return vec::distance(point, last) < longestWay; };
    const bool isSame = found == hit && isNear(pressed); // the rows of a list have the same names
    const bool isPage = dynamic_cast<const Layer*>(node) != nullptr;
    const bool isQuick = earliest - seen < longestPause && isNear(pressed) && isNear(lifted);
    const bool isAgain
        = isQuick && (earliest - seenHit < untilNext || (!isPage && earliest - seenFirst < longestMistake));
    isOwn = !isAgain || (isSame && !isDone);
    if (!isOwn)
        return isSame;
    isFirst = !isQuick;
    goesOn = isSame && earliest - seen < longestMistake && (isDone || goesOn);
    hit = std::move(found);
    pressed = point;
    return true;
}

// Most things happen only then. What was done while the finger was down, wasn't done by a click.
bool DoubleClick::lift(Vec2 point)
{
    lifted = point;
    seen = notYet;
    if (!std::exchange(isOwn, false))
        return false;
    seenHit = notYet;
    if (isFirst)
        seenFirst = notYet;
    isDone = false;
    return true;
}
