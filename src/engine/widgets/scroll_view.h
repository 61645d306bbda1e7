// A window onto a larger area, which the finger or the game moves: lists, grids, maps.
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <vector>

#include "engine/widgets/panel.h"

class Slider;

enum class ScrollEvent { moved, top, bottom, left, right }; // the last four: an end has been reached
enum class ScrollDirection { vertical, horizontal, both };
enum class DragDirection { none, up, down, left, right }; // of the finger

// 0: the left or upper end, 100: the right or lower one; an axis that isn't given stays as it is.
struct ScrollPercent {
    std::optional<double> x = {}, y = {};
};

// What is added to a scroll view stands in its inner area, whose origin is the lower left corner as
// everywhere.
class ScrollView : public Panel {
public:
    ScrollView();
    explicit ScrollView(Size size, ScrollDirection direction = ScrollDirection::vertical);
    ~ScrollView() override;
    WidgetKind kind() const override { return WidgetKind::scrollView; }

    // Which ways finger and wheel can move it; the game can move it both ways. Touch is switched by
    // setTouchable: an untouchable view stands still, but what lies in it still takes touches.
    ScrollDirection direction() const { return manner.direction; }
    void setDirection(ScrollDirection direction);
    void setInertia(bool on); // off: it stands still as soon as the finger lets go
    void setBounce(bool on) { manner.bounce = on; }

    // Never smaller than the view, whatever was asked for. A new one keeps the distance from the upper left.
    Size innerSize() const;
    void setInnerSize(Size size);
    // Lays what is shown of the children in rows from the top, or in columns from the left when the view is
    // horizontal, whatever their anchors, and makes the inner area as long as that needs. Cells are as wide
    // as the widest child; together they stand in the middle.
    void lineUp(double gap = 0, int abreast = 1);
    // The inner area's lower left corner, seen from the view's: y 0 at the lower end, view height - inner
    // height at the upper one. Setting it ends a running scroll.
    Vec2 innerPosition() const;
    void setInnerPosition(Vec2 position);

    double percentX() const;
    double percentY() const;
    void jumpTo(ScrollPercent percent); // ends a running scroll
    void scrollTo(ScrollPercent percent, double seconds, bool eased = true);
    void reveal(const Node& inside); // jumps, no further than is needed to see all of what lies in it
    void stopScrolling();
    bool dragged() const { return dragging; } // the finger is moving it now
    DragDirection lastDrag() const { return lastDirection; }

    // Any number of handlers can hear of every movement, whatever its cause. The answer is an id, by which
    // dropScrollHandler ends one.
    int onScroll(std::function<void(ScrollEvent)> handler);
    void dropScrollHandler(int id);
    // From then on view and slider follow each other, and the knob is as long as the visible share of the
    // list. A view has one slider: another call replaces it.
    void bindSlider(Slider& slider);

    Rect visibleArea() const; // what can be seen of the view, on the screen

    void setSize(Size size) override;
    Vec2 innerOffset() const override { return innerPosition(); }
    void onEnter() override;
    void beforeChildren(Painter& painter) override;
    void stopListening() override;
    std::shared_ptr<Node> copy() const override;

protected:
    void copyScrollViewTo(ScrollView& twin) const;
    // The finger has let go; `speed` is the inner area's, in points a second from the upper left.
    virtual void released(Vec2 speed);
    virtual void cameToRest() { }
    bool rolled(Vec2 way) override;
    bool runs() const { return timed.has_value(); } // the game or the wheel has sent it somewhere
    void animate(double step) override;
    Vec2 scrolled() const { return distance; }

private:
    friend class Slider;
    struct Contest; // between nested views for one touch
    struct Timed {  // a scroll that the game asked for
        ScrollPercent target;
        Vec2 from;
        double seconds, passed;
        bool eased;
        bool bySlider;
    };
    struct Manner {
        ScrollDirection direction = ScrollDirection::vertical;
        bool inertia = true;
        bool bounce = true;
    };
    struct DragStep {
        Vec2 way;
        double seconds;
    };
    struct Listener {
        int id;
        std::function<void(ScrollEvent)> handler;
    };

    Vec2 range() const;           // how far it can be scrolled
    Vec2 held(Vec2 wanted) const; // within that range
    Vec2 at(ScrollPercent percent) const;
    void place(Vec2 wanted);
    void tell(ScrollEvent event);
    void updateSlider();
    void followSlider(const Slider& slider);

    bool moves(ScrollDirection axis) const;
    Vec2 alongAxes(Vec2 way) const;
    double pull(const Touch& touch) const;
    void listenToDrags();
    bool touchBegan(const Touch& touch);
    void touchMoved(const Touch& touch);
    void touchLifted();
    void startDrag();
    void drag(Vec2 way);

    Vec2 fingerSpeed();
    void advanceTimed(double step);
    void glide(double step);

    Manner manner;
    Size askedInner;
    Vec2 distance; // of the visible part from the inner area's upper left corner: x to the right, y down
    bool hasMoved = false; // since it was last drawn
    std::vector<Listener> listeners;
    int nextListener = 1;
    std::weak_ptr<Slider> slider;

    const TouchListener* dragListener = nullptr; // while there is one
    bool dragging = false;
    DragDirection lastDirection = DragDirection::none;
    Vec2 draggedInFrame; // since the last frame
    std::vector<DragStep> trail;
    Vec2 speed; // of a list that runs freely, in points a second
    std::optional<Timed> timed;
};
