// The finger on the screen, and who listens to it.
#pragma once

#include <functional>

#include "engine/pictures/geometry.h"

// Points on the screen, in design points.
struct Touch {
    Vec2 start, previous, point;
};

// What a node does with touches; see Node::listen. A listener claims a touch by answering true at
// `began`, else it hears no more of it. Every claimed touch ends with exactly one `ended` or `cancelled`.
struct TouchListener {
    std::function<bool(const Touch&)> began = {}; // ("= {}" lets callers name only the ones they need)
    std::function<void(const Touch&)> moved = {};
    std::function<void(const Touch&)> ended = {};
    std::function<void(const Touch&)> cancelled = {};
    // The mouse wheel was turned over the node, or over what lies in it: the way on which a finger would have
    // taken the list. False when there is nothing to be seen that way, so that the node around it is asked.
    std::function<bool(Vec2 way)> wheel = {};
    bool off = false;           // hears of no new touch
    bool swallow = false;       // read after `began`, so it may be switched on in there
    bool beforeSubtree = false; // hears touches that the node's own descendants take
    bool keeps = false;         // no scroll view may take the touch over, wherever the node has moved by then
};

class Node;

namespace touches {

// For scroll views, in `moved`: what lies inside the node gets `cancelled` and hears no more of the present
// touch; the node's own listeners and those around it keep theirs. False, and nothing done, when one of the
// listeners that claimed the touch keeps it.
bool takeOver(const Node& node);

bool isHeard(); // somebody follows the finger, which is down

// Whom a finger would press there, without asking anybody: none where nobody keeps a touch to himself.
Node* topmost(Vec2 point);

}
