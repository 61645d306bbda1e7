#include "engine/widgets/scroll_view.h"

#include <algorithm>
#include <cmath>

#include "core/log.h"
#include "engine/pictures/painter.h"
#include "engine/stage/stage.h"
#include "engine/widgets/bars.h"
#include "engine/widgets/slider.h"

namespace {

constexpr double takeOverWay = 8;      // points on the screen; less is a tap with an unsteady finger
constexpr double friction = 2.5;       // a free scroll loses this share of its speed, a second
constexpr double springPull = 11;      // how fast a list returns from beyond its end; a second
constexpr double stretch = 0.55;       // how far a list follows a finger beyond its end, at first
constexpr double fastest = 8000;       // points a second
constexpr double restSpeed = 15;       // points a second; slower counts as standing
constexpr double restWay = 0.4;        // points from the end
constexpr std::size_t trailLength = 3; // frames over which the finger's speed is measured
constexpr double sliderScroll = 0.1;   // seconds in which the view follows its slider
constexpr double wheelScroll = 0.1;    // seconds for each turn of the wheel

// One direction of a free scroll: 0 and `end` are the ends.
struct Motion {
    double at, speed;
};

// The way back from beyond an end: fast at first, no swinging.
Motion sprungBack(Motion now, double end, double step)
{
    const double away = now.at - end;
    const double push = now.speed + springPull * away;
    const double fading = std::exp(-springPull * step);
    const Motion next{end + (away + push * step) * fading, (now.speed - springPull * push * step) * fading};
    const bool passed = (next.at - end) * away < 0;
    const bool settled = std::abs(next.at - end) < restWay && std::abs(next.speed) < restSpeed;
    return passed || settled ? Motion{end, 0} : next;
}

Motion glided(Motion now, double end, double step, bool bounces)
{
    if (now.at < 0 || now.at > end)
        return sprungBack(now, now.at < 0 ? 0 : end, step);
    const double fading = std::exp(-friction * step);
    const Motion next{now.at + now.speed * (1 - fading) / friction, now.speed * fading};
    if (next.at >= 0 && next.at <= end)
        return std::abs(next.speed) < restSpeed ? Motion{next.at, 0} : next;
    const double wall = next.at < 0 ? 0 : end;
    if (!bounces)
        return {wall, 0};
    // It flies beyond the end from the moment in which it got there.
    const double left = now.speed - friction * (wall - now.at);
    const double reached = std::log(now.speed / left) / friction;
    return sprungBack({wall, left}, wall, step - reached);
}

// Beyond the ends a list follows the finger less and less, never further than its own length.
double stretched(double wanted, double end, double view)
{
    const auto beyond = [view](double way) { return view * stretch * way / (view + stretch * way); };
    if (wanted < 0)
        return -beyond(-wanted);
    return wanted > end ? end + beyond(wanted - end) : wanted;
}

double unstretched(double shown, double end, double view)
{
    const auto wanted = [view](double way) { return view * way / (stretch * std::max(view - way, 1.0)); };
    if (shown < 0)
        return -wanted(-shown);
    return shown > end ? end + wanted(shown - end) : shown;
}

// How far a view must move to show what lies from `start` to `end`; of what is longer than itself the start.
double hiddenPart(double start, double end, double view)
{
    return start < 0 ? start : std::clamp(end - view, 0.0, start);
}

double shareOf(double way, double whole)
{
    return whole > 0 ? way / whole * 100 : 0;
}

}

// The views under the finger, from the outermost. The one that is pulled furthest along an axis of its own
// gets the touch; of equals the innermost.
struct ScrollView::Contest {
    std::vector<ScrollView*> views;
    bool decided = false;

    static Contest& current()
    {
        static Contest& contest = *new Contest; // never freed: views that end with the program still leave it
        return contest;
    }

    void enter(ScrollView& view)
    {
        leave(view);
        views.push_back(&view);
    }

    void leave(const ScrollView& view)
    {
        std::erase(views, &view);
        if (views.empty())
            decided = false;
    }

    void decide(const Touch& touch)
    {
        if (decided)
            return;
        ScrollView* winner = nullptr;
        for (ScrollView* view : views)
            if (view->touchable() && view->pull(touch) > takeOverWay
                && (!winner || view->pull(touch) >= winner->pull(touch)))
                winner = view;
        if (!winner || !touches::takeOver(*winner))
            return;
        decided = true;
        winner->startDrag();
    }
};

ScrollView::ScrollView()
{
    setClipping(true);
    setTouchable(true);
}

ScrollView::ScrollView(Size size, ScrollDirection direction)
    : ScrollView()
{
    setDirection(direction);
    ScrollView::setSize(size);
}

ScrollView::~ScrollView()
{
    Contest::current().leave(*this);
}

void ScrollView::setDirection(ScrollDirection direction)
{
    manner.direction = direction;
}

void ScrollView::setInertia(bool on)
{
    manner.inertia = on;
    if (!on)
        speed = {};
}

bool ScrollView::moves(ScrollDirection axis) const
{
    return manner.direction == ScrollDirection::both || manner.direction == axis;
}

// --- the inner area

Size ScrollView::innerSize() const
{
    return {std::max(askedInner.width, size().width), std::max(askedInner.height, size().height)};
}

Vec2 ScrollView::range() const
{
    return {innerSize().width - size().width, innerSize().height - size().height};
}

Vec2 ScrollView::held(Vec2 wanted) const
{
    return {std::clamp(wanted.x, 0.0, range().x), std::clamp(wanted.y, 0.0, range().y)};
}

void ScrollView::setInnerSize(Size size)
{
    askedInner = size;
    changed();
    place(held(distance));
    updateSlider();
}

void ScrollView::lineUp(double gap, int abreast)
{
    const bool flat = manner.direction == ScrollDirection::horizontal;
    std::vector<Node*> cells;
    double widest = 0;
    for (const auto& child : children())
        if (child->visible()) {
            cells.push_back(child.get());
            widest = std::max(widest, flat ? child->box().size.height : child->box().size.width);
        }
    const double margin = ((flat ? size().height : size().width) - (widest + gap) * abreast + gap) / 2;

    double start = 0, end = 0; // of the present line, from the upper left corner
    for (int n = 0; n < int(cells.size()); ++n) {
        if (n > 0 && n % abreast == 0)
            start = end + gap;
        const Rect box = cells[n]->box();
        const double side = margin + n % abreast * (widest + gap);
        const Vec2 corner = flat ? Vec2{start, -side} : Vec2{side, -start};
        cells[n]->setPosition(cells[n]->position() + corner - Vec2{box.left(), box.top()});
        end = std::max(end, start + (flat ? box.size.width : box.size.height));
    }
    setInnerSize(flat ? Size{end, 0} : Size{0, end});
    for (Node* const cell : cells)
        cell->setPosition(cell->position() + Vec2{0, innerSize().height});
}

void ScrollView::setSize(Size size)
{
    Panel::setSize(size);
    place(held(distance));
    updateSlider();
}

Vec2 ScrollView::innerPosition() const
{
    return {-distance.x, distance.y - range().y};
}

void ScrollView::setInnerPosition(Vec2 position)
{
    stopScrolling();
    place(held({-position.x, position.y + range().y}));
}

double ScrollView::percentX() const
{
    return clampedPercent(shareOf(distance.x, range().x));
}

double ScrollView::percentY() const
{
    return clampedPercent(shareOf(distance.y, range().y));
}

Vec2 ScrollView::at(ScrollPercent percent) const
{
    return {percent.x ? range().x * clampedPercent(*percent.x) / 100 : distance.x,
        percent.y ? range().y * clampedPercent(*percent.y) / 100 : distance.y};
}

// The one place where the view moves.
void ScrollView::place(Vec2 wanted)
{
    const Vec2 before = distance;
    if (wanted == before)
        return;
    distance = wanted;
    hasMoved = onStage(); // else it is only being laid out
    changed();
    updateSlider();
    const Vec2 end = range();
    tell(ScrollEvent::moved);
    if (before.y > 0 && wanted.y <= 0)
        tell(ScrollEvent::top);
    if (before.y < end.y && wanted.y >= end.y)
        tell(ScrollEvent::bottom);
    if (before.x > 0 && wanted.x <= 0)
        tell(ScrollEvent::left);
    if (before.x < end.x && wanted.x >= end.x)
        tell(ScrollEvent::right);
}

// --- scrolling by the game

void ScrollView::stopScrolling()
{
    timed.reset();
    speed = {};
}

void ScrollView::jumpTo(ScrollPercent percent)
{
    stopScrolling();
    place(at(percent));
}

void ScrollView::scrollTo(ScrollPercent percent, double seconds, bool eased)
{
    if (seconds <= 0) {
        jumpTo(percent);
        return;
    }
    stopScrolling();
    timed = Timed{percent, distance, seconds, 0, eased, false};
    animateByItself(true);
}

void ScrollView::reveal(const Node& inside)
{
    const Vec2 lower = ownPoint(inside.screenPoint({})),
               upper = ownPoint(inside.screenPoint({inside.size().width, inside.size().height}));
    stopScrolling();
    place(held(distance
        + Vec2{hiddenPart(lower.x, upper.x, size().width),
            hiddenPart(size().height - upper.y, size().height - lower.y, size().height)}));
}

void ScrollView::advanceTimed(double step)
{
    timed->passed += step;
    const double progress = std::min(timed->passed / timed->seconds, 1.0);
    const double left = 1 - progress;
    const double share = timed->eased ? 1 - left * left * left : progress;
    const Vec2 target = at(timed->target); // the inner size may have changed on the way
    const Vec2 next = timed->from + (target - timed->from) * share;
    place(progress < 1 ? next : target);
    if (timed && timed->passed >= timed->seconds) {
        timed.reset();
        cameToRest();
    }
}

// --- scrolling by the finger

void ScrollView::onEnter()
{
    Panel::onEnter();
    if (!dragListener)
        listenToDrags();
}

void ScrollView::beforeChildren(Painter& painter)
{
    if (std::exchange(hasMoved, false))
        painter.scrolled();
    Panel::beforeChildren(painter);
}

void ScrollView::stopListening()
{
    dragListener = nullptr;
    Panel::stopListening();
    if (onStage())
        listenToDrags();
}

void ScrollView::listenToDrags()
{
    dragListener = &listen({
        .began = [this](const Touch& touch) { return touchBegan(touch); },
        .moved = [this](const Touch& touch) { touchMoved(touch); },
        .ended = [this](const Touch&) { touchLifted(); },
        .cancelled = [this](const Touch&) { touchLifted(); },
        .wheel = [this](Vec2 way) { return rolled(way); },
        .beforeSubtree = true,
    });
}

bool ScrollView::touchBegan(const Touch& touch)
{
    if (!touchable() || !holds(touch.point))
        return false;
    speed = {}; // a finger stops a list that runs freely
    Contest::current().enter(*this);
    return true;
}

void ScrollView::touchMoved(const Touch& touch)
{
    Contest::current().decide(touch);
    if (dragging && touchable())
        drag(alongAxes(ownPoint(touch.point) - ownPoint(touch.previous)));
}

void ScrollView::touchLifted()
{
    Contest::current().leave(*this);
    animateByItself(true); // it may have been caught beyond an end
    if (std::exchange(dragging, false))
        released(fingerSpeed());
}

// What of the finger's way counts: there must be something to see in that direction.
Vec2 ScrollView::alongAxes(Vec2 way) const
{
    return {moves(ScrollDirection::horizontal) && range().x > 0 ? way.x : 0,
        moves(ScrollDirection::vertical) && range().y > 0 ? way.y : 0};
}

// How far the finger has pulled along an axis that can be scrolled, in points on the screen.
double ScrollView::pull(const Touch& touch) const
{
    const Vec2 way = alongAxes(ownPoint(touch.point) - ownPoint(touch.start));
    const Vec2 origin = screenPoint({0, 0});
    return std::max(
        vec::distance(origin, screenPoint({way.x, 0})), vec::distance(origin, screenPoint({0, way.y})));
}

void ScrollView::startDrag()
{
    stopScrolling();
    dragging = true;
    draggedInFrame = {};
    trail.clear();
    animateByItself(true);
}

void ScrollView::drag(Vec2 way)
{
    if (way == Vec2{})
        return;
    if (std::abs(way.x) > std::abs(way.y))
        lastDirection = way.x > 0 ? DragDirection::right : DragDirection::left;
    else
        lastDirection = way.y > 0 ? DragDirection::up : DragDirection::down;
    const Vec2 end = range();
    const Vec2 wanted{unstretched(distance.x, end.x, size().width) - way.x,
        unstretched(distance.y, end.y, size().height) + way.y};
    const Vec2 next = manner.bounce
        ? Vec2{stretched(wanted.x, end.x, size().width), stretched(wanted.y, end.y, size().height)}
        : held(wanted);
    draggedInFrame += next - distance;
    place(next);
}

Vec2 ScrollView::fingerSpeed()
{
    if (draggedInFrame != Vec2{})
        trail.push_back({draggedInFrame, stage::frameSeconds});
    Vec2 way;
    double seconds = 0;
    for (const DragStep& step : trail) {
        way += step.way;
        seconds += step.seconds;
    }
    return seconds > 0 ? vec::truncated(way / seconds, fastest) : Vec2{};
}

void ScrollView::released(Vec2 fingerSpeed)
{
    if (manner.inertia)
        speed = fingerSpeed;
}

// --- scrolling by the wheel

// Turns that come faster than it moves add up. What only its slider moves follows the wheel, too.
bool ScrollView::rolled(Vec2 way)
{
    const Vec2 along = alongAxes(way);
    if (along == Vec2{} || !(touchable() || slider.lock()))
        return false;
    const Vec2 target = held((timed ? at(timed->target) : distance) + Vec2{-along.x, along.y});
    scrollTo({shareOf(target.x, range().x), shareOf(target.y, range().y)}, wheelScroll, false);
    return true;
}

// --- movement by itself

void ScrollView::animate(double step)
{
    if (step <= 0)
        return;
    if (dragging) {
        trail.push_back({std::exchange(draggedInFrame, {}), step});
        if (trail.size() > trailLength)
            trail.erase(trail.begin());
    } else if (timed)
        advanceTimed(step);
    else
        glide(step);
}

void ScrollView::glide(double step)
{
    const Motion x = glided({distance.x, speed.x}, range().x, step, manner.bounce);
    const Motion y = glided({distance.y, speed.y}, range().y, step, manner.bounce);
    speed = {x.speed, y.speed};
    place({x.at, y.at});
    // A handler may have set it going again.
    if (timed || dragging || speed != Vec2{} || held(distance) != distance)
        return;
    animateByItself(false);
    cameToRest();
}

// --- who hears of it

int ScrollView::onScroll(std::function<void(ScrollEvent)> handler)
{
    listeners.push_back({nextListener, std::move(handler)});
    return nextListener++;
}

void ScrollView::dropScrollHandler(int id)
{
    std::erase_if(listeners, [id](const Listener& each) { return each.id == id; });
}

void ScrollView::tell(ScrollEvent event)
{
    const auto all = listeners; // handlers may add and drop some
    for (const Listener& listener : all) {
        const auto same = [&](const Listener& other) { return other.id == listener.id; };
        if (std::ranges::any_of(listeners, same))
            errors::guard(name(), [&] { listener.handler(event); });
    }
}

void ScrollView::bindSlider(Slider& newSlider)
{
    slider = std::static_pointer_cast<Slider>(newSlider.shared_from_this());
    newSlider.bound = std::static_pointer_cast<ScrollView>(shared_from_this());
    updateSlider();
}

void ScrollView::updateSlider()
{
    const auto follower = slider.lock();
    if (!follower || follower->bound.lock().get() != this)
        return;
    const bool flat = manner.direction == ScrollDirection::horizontal;
    const double inner = flat ? innerSize().width : innerSize().height;
    const double shown = flat ? size().width : size().height;
    follower->setContentLength(shown > 0 ? inner * follower->barLength() / shown : 0);
    if (timed && timed->bySlider)
        return; // it is on its way to where the knob is
    // Whole percents; the small addition outweighs rounding, so that a jump to 29 gives 29.
    follower->setPercent(std::floor((flat ? percentX() : percentY()) + 1e-6));
}

void ScrollView::followSlider(const Slider& leader)
{
    const bool flat = manner.direction == ScrollDirection::horizontal;
    scrollTo(flat ? ScrollPercent{leader.percent(), {}} : ScrollPercent{{}, leader.percent()}, sliderScroll,
        false);
    timed->bySlider = true;
}

// --- the rest

Rect ScrollView::visibleArea() const
{
    Rect seen = toScreen().bounds({{}, size()});
    for (const Node* node = parent(); node; node = node->parent()) {
        const auto* panel = dynamic_cast<const Panel*>(node);
        if (panel && panel->clips())
            seen = seen.common(panel->toScreen().bounds({{}, panel->size()}));
    }
    return seen;
}

void ScrollView::copyScrollViewTo(ScrollView& twin) const
{
    copyPanelTo(twin);
    twin.manner = manner;
    twin.askedInner = askedInner;
    twin.distance = distance;
}

std::shared_ptr<Node> ScrollView::copy() const
{
    auto twin = std::make_shared<ScrollView>();
    copyScrollViewTo(*twin);
    return twin;
}
