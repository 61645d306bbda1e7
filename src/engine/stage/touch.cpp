#include "engine/stage/touch.h"

#include <algorithm>
#include <limits>
#include <utility>
#include <vector>

#include "core/log.h"
#include "engine/stage/stage_parts.h"

namespace {

// A listener that has been offered the touch and has not refused it.
struct Claim {
    std::shared_ptr<Node> node;
    std::shared_ptr<TouchListener> listener;
    bool asking = true; // its `began` has not returned yet
    bool over = false;  // its `ended` or `cancelled` has come, or is due as soon as `began` returns
};
using ClaimPtr = std::shared_ptr<Claim>;

struct State {
    Touch touch;
    std::vector<ClaimPtr> claims; // in the order in which they heard of the touch
    // Their owners may still refer to them in this frame.
    std::vector<std::shared_ptr<TouchListener>> forgotten;
};

// Never freed: nodes that end with the program still drop their listeners.
State& state()
{
    static State& state = *new State;
    return state;
}

void tell(const std::function<void(const Touch&)>& handler)
{
    const Touch touch = state().touch;
    if (handler)
        errors::guard("touch", [&] { handler(touch); });
}

void cancel(Claim& claim)
{
    if (!std::exchange(claim.over, true) && !claim.asking)
        tell(claim.listener->cancelled);
}

template <class Condition> void cancelIf(Condition condition)
{
    const std::vector<ClaimPtr> claims = state().claims;
    for (const ClaimPtr& claim : claims)
        if (condition(*claim))
            cancel(*claim);
}

// Answers whether the listener has swallowed the touch.
bool ask(Node& node, const std::shared_ptr<TouchListener>& listener)
{
    if (!listener->began || listener->off)
        return false;
    const auto claim = std::make_shared<Claim>(node.shared_from_this(), listener);
    state().claims.push_back(claim);
    bool claims = false;
    const Touch touch = state().touch;
    errors::guard("touch", [&] { claims = listener->began(touch); });
    claim->asking = false;
    if (!claims) {
        std::erase(state().claims, claim);
        return false;
    }
    if (claim->over) // taken away while it was being asked
        tell(listener->cancelled);
    return listener->swallow;
}

bool askAll(Node& node, bool beforeSubtree)
{
    const auto* life = StageAccess::life(node);
    if (!life || life->listeners.empty())
        return false;
    const auto listeners = life->listeners;
    for (const auto& listener : listeners)
        if (listener->beforeSubtree == beforeSubtree && node.onStage() && ask(node, listener))
            return true;
    return false;
}

// Where the touch lies in the node's own space; nowhere when the node has been scaled to nothing.
Vec2 ownPoint(const Transform& place, Vec2 point)
{
    constexpr double nowhere = std::numeric_limits<double>::quiet_NaN();
    return place.flat() ? Vec2{nowhere, nowhere} : place.inverted().apply(point);
}

// Offers the point to the topmost drawn node and then to those below it, to each once before what it holds
// and once after that, until one takes it. Answers whether one has.
using Taker = std::function<bool(Node&, bool beforeSubtree)>;

bool offer(Node& node, const Transform& parent, Vec2 point, const Taker& takes)
{
    if (!node.visible() || !node.onStage() || !node.takesTouches())
        return false;
    const Transform place = parent * node.toParent();
    if (!node.shows(ownPoint(place, point)))
        return false;
    if (takes(node, true))
        return true;
    const Transform inner = place.shifted(node.innerOffset());
    const std::vector<std::shared_ptr<Node>> children = node.children(); // handlers may change them
    const auto offerChild = [&](const std::shared_ptr<Node>& child) {
        return child->parent() == &node && offer(*child, inner, point, takes);
    };
    const auto front = std::ranges::find_if(children, [](const auto& child) { return child->z() >= 0; });
    for (auto child = children.end(); child != front;)
        if (offerChild(*--child))
            return true;
    if (takes(node, false))
        return true;
    for (auto child = front; child != children.begin();)
        if (offerChild(*--child))
            return true;
    return false;
}

void offer(Vec2 point, const Taker& takes)
{
    for (Node* const root : scenes::touchRoots())
        if (offer(*root, {}, point, takes))
            return;
}

bool rolls(Node& node, Vec2 way)
{
    const auto* life = StageAccess::life(node);
    const auto listeners = life ? life->listeners : std::vector<std::shared_ptr<TouchListener>>{};
    return std::ranges::any_of(listeners, [way](const auto& listener) {
        bool moved = false;
        if (listener->wheel)
            errors::guard("wheel", [&] { moved = listener->wheel(way); });
        return moved;
    });
}

}

namespace touches {

void begin(Vec2 point)
{
    state().touch = {point, point, point};
    offer(point, askAll);
}

Node* topmost(Vec2 point)
{
    Node* found = nullptr;
    offer(point, [&](Node& node, bool beforeSubtree) {
        const auto* life = StageAccess::life(node);
        const bool keeps = life && node.holds(point)
            && std::ranges::any_of(life->listeners, [beforeSubtree](const auto& listener) {
                   return listener->swallow && !listener->off && listener->beforeSubtree == beforeSubtree;
               });
        if (keeps)
            found = &node;
        return keeps;
    });
    return found;
}

void turnWheel(Vec2 point, Vec2 way)
{
    const Vec2 flat{-way.y, 0}; // an ordinary wheel moves flat lists, too, where none is upright
    Node* const under = topmost(point);
    for (const Vec2 each : {way, flat})
        for (Node* node = under; node; node = node->parent())
            if (rolls(*node, each))
                return;
}

bool isHeard()
{
    return std::ranges::any_of(state().claims, [](const ClaimPtr& claim) { return !claim->over; });
}

void move(Vec2 point)
{
    Touch& touch = state().touch;
    touch.previous = std::exchange(touch.point, point);
    const std::vector<ClaimPtr> claims = state().claims;
    for (const ClaimPtr& claim : claims)
        if (!claim->over)
            tell(claim->listener->moved);
}

void end(Vec2 point)
{
    Touch& touch = state().touch;
    touch.previous = std::exchange(touch.point, point);
    const std::vector<ClaimPtr> claims = state().claims;
    for (const ClaimPtr& claim : claims)
        if (!std::exchange(claim->over, true))
            tell(claim->node->onStage() ? claim->listener->ended : claim->listener->cancelled);
    state().claims.clear();
}

void cancelWithin(const Node& node)
{
    if (!state().claims.empty())
        cancelIf([&](const Claim& claim) { return StageAccess::isWithin(*claim.node, node); });
}

void cancelAll()
{
    cancelIf([](const Claim&) { return true; });
    state().claims.clear();
}

void forget(std::vector<std::shared_ptr<TouchListener>> listeners)
{
    if (listeners.empty())
        return;
    if (!state().claims.empty())
        cancelIf([&](const Claim& claim) {
            return std::ranges::find(listeners, claim.listener) != listeners.end();
        });
    std::ranges::move(listeners, std::back_inserter(state().forgotten));
}

void sweep()
{
    std::erase_if(state().claims, [](const ClaimPtr& claim) { return claim->over; });
    const auto freed = std::exchange(state().forgotten, {});
}

bool takeOver(const Node& node)
{
    const std::vector<ClaimPtr> claims = state().claims;
    if (std::ranges::any_of(
            claims, [](const ClaimPtr& claim) { return !claim->over && claim->listener->keeps; }))
        return false;
    cancelIf([&](const Claim& claim) {
        return claim.node.get() != &node && StageAccess::isWithin(*claim.node, node);
    });
    return true;
}

}
