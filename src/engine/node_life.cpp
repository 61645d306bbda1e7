// How trees come on stage and leave it, and what moves by itself while it is there.
#include <algorithm>
#include <utility>

#include "core/log.h"
#include "engine/stage_parts.h"

namespace {

// Nodes on stage that run actions or animations; those that leave during a pass leave a gap.
std::vector<Node*> movingNodes;

}

bool StageAccess::isWithin(const Node& node, const Node& tree)
{
    const Node* at = &node;
    while (at && at != &tree)
        at = at->above;
    return at;
}

// Handlers of these events may add, move and remove nodes anywhere, this one included.

void StageAccess::enter(Node& node)
{
    if (node.live)
        return;
    node.live = true;
    const std::vector<std::shared_ptr<Node>> children = node.children();
    for (const auto& child : children)
        if (child->above == &node && node.live)
            enter(*child);
    if (!node.live || node.entered)
        return;
    node.entered = true;
    if (node.animated || (node.life && !node.life->actions.empty()))
        listMoving(node);
    errors::guard("enter", [&] { node.onEnter(); });
}

void StageAccess::finishTransition(Node& node)
{
    const std::vector<std::shared_ptr<Node>> children = node.children();
    for (const auto& child : children)
        if (child->above == &node)
            finishTransition(*child);
    if (node.entered)
        errors::guard("transition", [&] { node.onTransitionFinish(); });
}

void StageAccess::exit(Node& node)
{
    if (!node.live)
        return;
    node.live = false;
    const std::vector<std::shared_ptr<Node>> children = node.children();
    if (std::exchange(node.entered, false)) {
        unlistMoving(node);
        errors::guard("exit", [&] { node.onExit(); });
    }
    if (node.live) // a handler has put it on stage again
        return;
    for (const auto& child : children)
        if (child->above == &node)
            exit(*child);
}

void StageAccess::cleanUp(Node& node)
{
    if (node.hasTimers)
        timers::cancelAll(node);
    node.hasTimers = false;
    node.stopActions();
    node.stopListening();
    errors::guard("clean-up", [&] { node.onCleanup(); });
    const std::vector<std::shared_ptr<Node>> children = node.children();
    for (const auto& child : children)
        if (child->above == &node)
            cleanUp(*child);
}

void StageAccess::listMoving(Node& node)
{
    if (std::exchange(node.moving, true))
        return;
    movingNodes.push_back(&node);
}

void StageAccess::unlistMoving(Node& node)
{
    if (std::exchange(node.moving, false))
        *std::ranges::find(movingNodes, &node) = nullptr;
}

void StageAccess::move(double step)
{
    const std::size_t count = movingNodes.size(); // what is started meanwhile begins in the next frame
    for (std::size_t i = 0; i < count; ++i)
        if (movingNodes[i] && stage::timeRunsFor(*movingNodes[i]))
            advanceActions(*movingNodes[i], step);
    for (std::size_t i = 0; i < count; ++i)
        if (Node* node = movingNodes[i]; node && node->animated && stage::timeRunsFor(*node))
            errors::guard("animation", [&] { node->animate(step); });
    for (Node*& node : movingNodes)
        if (node && !node->animated && (!node->life || node->life->actions.empty())) {
            node->moving = false;
            node = nullptr;
        }
    std::erase(movingNodes, nullptr);
}
