// What nodes do over time: Node::run(act::sequence({act::moveTo(0.3, p), act::call(done)})).
#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/pictures/geometry.h"

class Node;
class Action; // one description; it can be run by several nodes, each run has its own clock

using ActionPtr = std::shared_ptr<const Action>;
using Ease = double (*)(double); // progress 0..1 to eased progress

namespace act {

ActionPtr moveTo(double seconds, Vec2 point);
ActionPtr moveBy(double seconds, Vec2 way);
ActionPtr scaleTo(double seconds, double scale);
ActionPtr scaleTo(double seconds, double x, double y);
ActionPtr rotateBy(double seconds, double degrees);
ActionPtr fadeIn(double seconds);
ActionPtr fadeOut(double seconds);
ActionPtr fadeTo(double seconds, int opacity);
ActionPtr place(Vec2 point);
ActionPtr delay(double seconds);
ActionPtr call(std::function<void()> callback);
ActionPtr removeSelf();
ActionPtr sequence(std::vector<ActionPtr> parts);
ActionPtr parallel(std::vector<ActionPtr> parts);
ActionPtr repeat(int times, ActionPtr action);
ActionPtr forever(ActionPtr action);
ActionPtr eased(Ease ease, ActionPtr action);
// Any other change over time: called with the progress 0..1.
ActionPtr change(double seconds, std::function<void(Node&, double progress)> step);

}

namespace ease {
double out(double t);
double backOut(double t);
}
