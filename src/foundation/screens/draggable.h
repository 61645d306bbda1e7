// What the user takes with his finger and drops elsewhere on the screen. It has a place of its own and always
// returns there: whoever takes it in shows for himself what he has got.
//
//     auto& card = make<Draggable>(*this);
//     card.onDrag({.dropped = [this](Vec2 finger) { return basket.holds(finger) && fill(basket); }});
#pragma once

#include <functional>

#include "engine/stage/node.h"

class Draggable : public Node {
public:
    struct Handlers {
        std::function<void()> taken = [] {};
        std::function<void()> moved = [] {};
        // The finger has let go, and the thing is back in its place.
        std::function<void()> returned = [] {};
        // After that: true when something takes it in at that point of the screen.
        std::function<bool(Vec2 finger)> dropped = [](Vec2) { return false; };
        // Nothing did, or the touch was taken away. It is then seen to fly back.
        std::function<void()> refused = [] {};
    };
    explicit Draggable(Node& screen); // which it stands on: away from its place it is drawn above all of it
    void onDrag(Handlers handlers);

    Vec2 droppedAt() const { return last; } // where it lay under the finger, in its parent
    void flyHome(Vec2 from);                // from a point in its parent

private:
    bool take(const Touch& touch);
    void follow(const Touch& touch);
    void letGo(const Touch* lifted); // none: the touch was taken away
    void leaveHome();
    void comeHome();
    void raise(int orders);

    Node& screen;
    Handlers handlers;
    Vec2 home, last;
    bool away = false;
};
