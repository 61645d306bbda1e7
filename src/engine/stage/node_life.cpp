// How trees come on stage and leave it, and what moves by itself while it is there.
#include <algorithm>
#include <utility>

#include "core/log.h"
#include "engine/stage/stage_parts.h"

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
    timers::cancelAll(node);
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
    if (node.moving > 0)
        return;
    movingNodes.push_back(&node);
    node.moving = std::uint32_t(movingNodes.size());
}

void StageAccess::unlistMoving(Node& node)
{
    if (node.moving > 0)
        movingNodes[std::exchange(node.moving, 0) - 1] = nullptr;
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
    std::erase_if(movingNodes, [](Node* node) {
        const bool rests = node && !node->animated && (!node->life || node->life->actions.empty());
        if (rests)
            node->moving = 0;
        return !node || rests;
    });
    for (std::uint32_t n = 0; n < movingNodes.size(); ++n)
        movingNodes[n]->moving = n + 1;
}
