// What the files of the stage share with each other; nobody else includes this.
#pragma once

#include <memory>
#include <vector>

#include "engine/stage/node.h"

// Steps such as 1/30 s don't add up exactly; what is this near to its time is due.
constexpr double timeTolerance = 1e-6; // seconds

// One run of an action on a node, with a clock of its own.
class ActionRun;

struct Node::Life {
    struct Acting {
        std::shared_ptr<ActionRun> run;
        int tag;
        unsigned long born; // the frame in which it was started
        bool stopped = false;
    };
    std::vector<std::shared_ptr<Acting>> actions; // oldest first
    std::vector<std::shared_ptr<TouchListener>> listeners;
    std::vector<std::shared_ptr<Node>> standIns;
    std::shared_ptr<const Node*> timerOwner; // by which its timers know the node, until it cancels them
    Value values;
};

struct StageAccess {
    static Node::Life* life(const Node& node) { return node.life.get(); }
    static Node::Life& ownLife(const Node& node) { return node.ownLife(); }
    static bool isWithin(const Node& node, const Node& tree); // the tree's root counts

    // The tree comes on stage or leaves it.
    static void enter(Node& node);
    static void finishTransition(Node& node);
    static void exit(Node& node);
    static void cleanUp(Node& node);

    // Step 5 of a frame, over everything that moves by itself.
    static void move(double step);
    static void listMoving(Node& node);
    static void unlistMoving(Node& node);

    static void advanceActions(Node& node, double step);
    static int countNodes();
};

namespace timers {
void runDue(double step);
void runUpdates(double step);
void cancelAll(const Node& owner);
void sweep(); // lets go of what has been cancelled
void reset();
int count();
}

namespace touches {
void begin(Vec2 point);
void move(Vec2 point);
void end(Vec2 point);
void turnWheel(Vec2 point, Vec2 way); // the innermost list there moves that way
void cancelWithin(const Node& node);  // the node and its subtree
void cancelAll();
void forget(std::vector<std::shared_ptr<TouchListener>> listeners); // their touches are cancelled
void sweep();                                                       // frees the forgotten ones
}

namespace stage {

// The count of frames since the stage was opened. What is made in one frame starts in the next.
unsigned long frameNumber();

// Between the visible area and the window, where y points down from the upper left corner.
Vec2 fromWindow(Vec2 point);
Vec2 toWindow(Vec2 point);

// Whether time runs for the node. It stops as soon as the node's scene is told to go: what that shows may be
// forgotten already.
bool timeRunsFor(const Node& node);

}

namespace scenes {
void carryOut(double step); // step 6: the changes asked for, and the fade
void paint(Painter& painter);
bool changing(); // from the request for a change to the end of its fade: no touch or key begins
std::vector<Node*> touchRoots();  // the topmost first
bool isLeaving(const Node& node); // its scene has been told to go, or is being faded out
void closeAll();
int count();
}

namespace input {
void collect(bool waiting); // from the window; what begins during a wait is dropped
void deliver();
void reset();

void startTyping(bool plainly); // from now on texts arrive, if plainly as an SDL_USEREVENT
void stopTyping();
}
