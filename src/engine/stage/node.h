// One thing on the stage: it has a place, children drawn in order, and a life: timers, actions and
// touches that end with it. Parents own their children.
//
// A removed node stays valid until the outermost handler has returned and the frame has ended, so a
// handler may remove its own node, its parent or its scene and go on.
#pragma once

#include <concepts>
#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "core/value.h"
#include "engine/pictures/geometry.h"
#include "engine/stage/actions.h"
#include "engine/stage/timers.h"
#include "engine/stage/touch.h"

class Painter;
class Program;
class Texture;

class Node : public std::enable_shared_from_this<Node> {
public:
    Node();
    virtual ~Node();
    Node(const Node&) = delete;
    Node& operator=(const Node&) = delete;

    // --- place
    Vec2 position() const { return looks.position; }
    void setPosition(Vec2 point);
    void setPosition(double x, double y) { setPosition({x, y}); }
    Vec2 anchor() const { return looks.anchor; } // the middle unless set; layers and scenes: lower left
    virtual void setAnchor(Vec2 point);
    double scaleX() const { return looks.scaleX; }
    double scaleY() const { return looks.scaleY; }
    void setScale(double scale) { setScale(scale, scale); }
    void setScale(double x, double y);                 // negative mirrors
    double rotation() const { return looks.rotation; } // degrees, clockwise
    void setRotation(double degrees);
    void setTilt(double degrees); // about the x axis, up to 35 either way; a child's adds to its parent's
    bool flippedX() const { return looks.flippedX; }
    bool flippedY() const { return looks.flippedY; }
    void setFlipped(bool x, bool y);         // mirrors the node's own picture, not its children
    Size size() const { return looks.size; } // unscaled
    virtual void setSize(Size size);
    virtual Vec2 innerOffset() const { return {}; } // a scroll view moves its children by this

    // --- looks; opacity and tint touch the own picture only, unless passed on
    bool visible() const { return looks.visible; }
    virtual void setVisible(bool on);
    int opacity() const { return looks.opacity; }
    void setOpacity(int opacity); // clamped to 0..255
    Colour tint() const { return looks.tint; }
    virtual void setTint(Colour colour);
    bool passesOpacity() const { return looks.passesOpacity; }
    bool passesTint() const { return looks.passesTint; }
    void passOpacity(bool on); // to the subtree
    void passTint(bool on);
    void setSubtreeOpacity(int opacity); // sets each node's own
    Blend blend() const { return looks.blend; }
    void setBlend(Blend factors);
    const std::shared_ptr<Program>& program() const { return looks.program; } // none: the plain one
    virtual void setProgram(std::shared_ptr<Program> shader);
    const std::shared_ptr<Texture>& secondTexture() const { return looks.second; }
    void setSecondTexture(std::shared_ptr<Texture> texture);

    // --- names and free values
    const std::string& name() const { return looks.name; }
    void setName(std::string_view name);
    int tag() const { return looks.tag; } // -1 unless set
    void setTag(int tag);
    Value& values(); // a record of whatever screens want to remember here; never copied

    // --- tree
    Node* parent() const { return above; }
    // Higher than that of all nodes that were added before this one, anywhere.
    std::uint32_t arrived() const { return arrival; }
    // Among siblings of its height it stands where that one does: what lies over that one lies over it, too.
    void standFor(const Node& sibling);
    // In drawing order. The list is good until a child comes or goes: copy it to remove some on the way.
    const std::vector<std::shared_ptr<Node>>& children() const;
    int z() const { return looks.z; }
    void setZ(int order);
    // Without z and tag the child keeps its own. One that stands elsewhere moves here with all it has. Adding
    // none does nothing: sprites of missing pictures are none.
    void add(std::shared_ptr<Node> child);
    void add(std::shared_ptr<Node> child, int z);
    void add(std::shared_ptr<Node> child, int z, int tag);
    template <class Kind, class... Arguments>
    Kind& make(Arguments&&... arguments) // builds a child and adds it
    {
        auto child = std::make_shared<Kind>(std::forward<Arguments>(arguments)...);
        Kind& made = *child;
        add(std::move(child));
        return made;
    }
    void removeSelf();     // with clean-up: actions, timers and listeners end
    void detach();         // without: to be added elsewhere, with all of them
    void removeChildren(); // with clean-up
    void removeChild(int tag);

    Node* child(int tag) const; // direct children only
    // Direct children first, then depth-first below. "Panel_Sell/Label_Price" is the Label_Price somewhere in
    // a Panel_Sell, however deep.
    Node* findNode(std::string_view name) const;
    // By name, as above, and kind. get throws with the tree's and the node's name; find answers none; maybe
    // answers a stand-in that is shown nowhere, so that every call on it is harmless.
    template <std::derived_from<Node> Kind> Kind& get(std::string_view name) const;
    template <std::derived_from<Node> Kind> Kind* find(std::string_view name) const;
    template <std::derived_from<Node> Kind> Kind& maybe(std::string_view name) const;

    // --- geometry on the screen
    Transform toParent() const; // own space to the parent's
    Transform toScreen() const;
    Vec2 screenPoint(Vec2 own) const;
    Vec2 ownPoint(Vec2 screen) const;
    Rect box() const;              // around the scaled, rotated node, in the parent
    bool holds(Vec2 screen) const; // inside the node's own rectangle

    // --- life on stage: from enter to exit
    bool onStage() const { return entered; }
    // Overriders call the base. Children enter before their parents and leave after them. What is added to
    // a node on stage enters within that call.
    virtual void onEnter() { }
    virtual void onTransitionFinish() { }
    virtual void onExit() { }
    virtual void onCleanup() { }

    // --- time
    TimerHandle everyFrame(TickCallback callback, int priority = 0);
    TimerHandle after(double seconds, TickCallback callback);
    TimerHandle every(double seconds, TickCallback callback);
    void run(ActionPtr action, int tag = -1);
    void stopActions();
    void stopActions(int tag);
    bool acting(int tag) const;

    // --- touches; plain nodes take none. A node may have several listeners; they end with its clean-up.
    TouchListener& listen(TouchListener listener);
    virtual void stopListening();

    // --- for derived classes and the stage
    // Draws the own picture; the painter already stands in the node's space, with its colour, blend and
    // program. Children below z 0 are drawn before, the others after.
    virtual void draw(Painter&) { }
    virtual void beforeChildren(Painter&) { } // clipping starts here and ends in afterChildren; these also
    virtual void afterChildren(Painter&) { }  // frame the children below z 0
    // False where this node clips its subtree away.
    virtual bool shows(Vec2 /*ownPoint*/) const { return true; }
    virtual bool takesTouches() const { return true; } // false: the whole subtree is out of reach
    // Where something may be drawn, in the node's own space. Its own picture reaches no further out than the
    // node is large, but anywhere when it has no size.
    Rect pictureArea() const;
    const Rect& subtreeArea() const;
    // Deep, as it stands; handlers, actions, timers and free values are not copied.
    virtual std::shared_ptr<Node> copy() const;
    virtual bool copiesWithParent() const { return false; } // false: copies of its parent lack it

protected:
    void copyTo(Node& other) const; // what every kind of node has in common, children that copy included
    void changed() const;           // the next frame must be drawn anew; every setter ends here

    // Scrolling and self-running animation: while it is on, `animate` is called in every frame that the
    // node is on stage, after the actions. It outlasts clean-up.
    void animateByItself(bool on);
    virtual void animate(double /*step*/) { }

private:
    friend struct StageAccess; // the stage walks trees and runs life events
    struct Life;               // actions, listeners, free values: made when first needed
    struct Looks {             // all that a copy takes over
        Vec2 position, anchor{0.5, 0.5};
        double scaleX = 1, scaleY = 1, rotation = 0, tilt = 0;
        Size size;
        std::string name;
        std::shared_ptr<Program> program;
        std::shared_ptr<Texture> second;
        int tag = -1, z = 0;
        Colour tint;
        std::uint8_t opacity = 255;
        Blend blend = Blend::normal;
        bool visible = true, flippedX = false, flippedY = false, passesOpacity = false, passesTint = false;
    };

    [[noreturn]] void missing(std::string_view wanted) const;
    Node& keepStandIn(std::shared_ptr<Node> node) const;
    Life& ownLife() const;
    void adopt(std::shared_ptr<Node> child);
    bool isParentOf(const Node& child) const;
    void release(Node& child, bool cleanUp);
    void tidyChildren() const;
    double wholeTilt() const;
    Node* childNamed(std::string_view name) const;
    Node* findBelow(std::string_view name) const;

    Looks looks;
    Node* above = nullptr;
    mutable std::vector<std::shared_ptr<Node>> below; // who goes leaves a gap, until `children` is asked
    mutable std::unique_ptr<Life> life;
    std::uint32_t arrival = 0; // among its siblings: equal z orders are drawn in order of adding
    std::uint32_t seat = 0;    // in the parent's `below`
    mutable std::uint32_t gaps = 0;
    mutable bool unsorted = false;      // a child's z order has changed since `below` was last sorted
    bool live = false, entered = false; // the tree is on stage; `onEnter` has been called
    bool animated = false;              // runs `animate`
    std::uint32_t moving = 0;           // its place in the stage's list of what moves, counted from 1
    mutable std::optional<Rect> reach;  // the subtree's area, until something in there changes
};

// Adds a node at the middle of another one, moved from there, and answers it. Adding none does nothing.
template <std::derived_from<Node> Kind>
std::shared_ptr<Kind> inMiddle(Node& parent, std::shared_ptr<Kind> child, Vec2 moved = {}, int z = 0)
{
    if (child)
        child->setPosition(Vec2{parent.size().width / 2, parent.size().height / 2} + moved);
    parent.add(child, z);
    return child;
}

template <std::derived_from<Node> Kind> Kind* Node::find(std::string_view name) const
{
    return dynamic_cast<Kind*>(findNode(name));
}

template <std::derived_from<Node> Kind> Kind& Node::get(std::string_view name) const
{
    if (auto* found = find<Kind>(name))
        return *found;
    missing(name);
}

template <std::derived_from<Node> Kind> Kind& Node::maybe(std::string_view name) const
{
    if (auto* found = find<Kind>(name))
        return *found;
    return static_cast<Kind&>(keepStandIn(std::make_shared<Kind>()));
}
