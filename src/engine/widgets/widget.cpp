/*
 * Gives stage nodes their touch handling, and the size and copying rules that widgets share. A
 * touchable widget on stage has one listener, whose events pass through report(): first to the
 * virtual touched(), then to the handlers. Touchability is kept in the traits, so it can be set
 * before the widget is on stage; onEnter() then starts the listener.
 */
#include "engine/widgets/widget.h"

#include "core/log.h"
#include "engine/widgets/text_label.h"

struct Widget::Handlers {
    std::function<void()> tapped;
    std::function<void(TouchEvent, const Touch&)> touched;
    Vec2 start;
};

Widget::Widget() = default;
Widget::~Widget() = default;

void Widget::setEnabled(bool on)
{
    traits.enabled = on;
    changed();
}

void Widget::setTouchable(bool on)
{
    traits.touchable = on;
    // An existing listener is only switched, not ended, so a touchable widget never gets a second
    // one. Off stage nothing is made yet.
    if (ownListener)
        ownListener->off = !on;
    else if (on && onStage())
        listenToTouches();
}

void Widget::keepTouch(bool on)
{
    traits.keepsTouch = on;
    if (ownListener)
        ownListener->keeps = on;
}

Widget::Handlers& Widget::ownHandlers()
{
    if (!handlers)
        handlers = std::make_unique<Handlers>();
    return *handlers;
}

void Widget::onTap(std::function<void()> handler)
{
    ownHandlers().tapped = std::move(handler);
    setTouchable(true);
}

void Widget::onTouch(std::function<void(TouchEvent, const Touch&)> handler)
{
    ownHandlers().touched = std::move(handler);
    setTouchable(true);
}

Vec2 Widget::touchStart() const
{
    return handlers ? handlers->start : Vec2{};
}

void Widget::onEnter()
{
    Node::onEnter();
    if (traits.touchable)
        listenToTouches();
}

// The widget's own listener ends with the others at clean-up, but what is on stage goes on answering the
// finger, and so does what is added again.
void Widget::stopListening()
{
    // Cleared first, as the listener ends with the rest; with the old pointer still set,
    // listenToTouches() would return at once and the widget would stay deaf.
    ownListener = nullptr;
    Node::stopListening();
    if (traits.touchable && onStage())
        listenToTouches();
}

void Widget::listenToTouches()
{
    if (ownListener)
        return;
    ownListener = &listen({
        .began =
            [this](const Touch& touch) {
                if (!holds(touch.point))
                    return false;
                report(TouchEvent::began, touch);
                return true;
            },
        .moved = [this](const Touch& touch) { report(TouchEvent::moved, touch); },
        .ended =
            [this](const Touch& touch) {
                // Asked anew when the finger lifts, because the widget may have been hidden,
                // disabled or made untouchable since the touch began. A tap then counts as
                // cancelled.
                const bool inside = traits.touchable && reachable() && holds(touch.point);
                report(inside ? TouchEvent::ended : TouchEvent::cancelled, touch);
            },
        .cancelled = [this](const Touch& touch) { report(TouchEvent::cancelled, touch); },
        .wheel = [this](Vec2 way) { return rolled(way); },
        .swallow = true,
        .keeps = traits.keepsTouch,
    });
}

bool Widget::reachable() const
{
    // Begins with the widget itself and climbs to the root, so one hidden or disabled ancestor is
    // enough to put it out of reach.
    for (const Node* node = this; node; node = node->parent())
        if (!node->visible() || !node->takesTouches())
            return false;
    return onStage();
}

void Widget::report(TouchEvent event, const Touch& touch)
{
    // Stored before anything is told of the touch, so that touched() and the handlers can already
    // read touchStart().
    if (event == TouchEvent::began)
        ownHandlers().start = touch.point;
    touched(event, touch);
    if (!handlers)
        return;
    // Handlers may replace each other, or themselves, while they run.
    const auto onEvent = handlers->touched;
    // Only a lift inside counts as a tap. Both handlers are fetched before either runs, so a tap
    // handler that the touch handler sets now is first used at the next lift.
    const auto onLift = event == TouchEvent::ended ? handlers->tapped : nullptr;
    if (onEvent)
        errors::guard(name(), [&] { onEvent(event, touch); });
    if (onLift)
        errors::guardTap(name(), onLift);
}

void Widget::tap()
{
    // Holds the widget until report() is through, even if a handler drops the last other reference
    // to it.
    const auto alive = weak_from_this().lock();
    const Vec2 point = middle();
    report(TouchEvent::ended, {point, point, point});
}

bool Widget::isInReach() const
{
    return touches::topmost(middle()) == this;
}

Vec2 Widget::middle() const
{
    return screenPoint({size().width / 2, size().height / 2});
}

void Widget::setSize(Size size)
{
    traits.sizeFixed = true;
    Node::setSize(size);
}

void Widget::takePictureSize(Size picture, bool onlyFirst)
{
    // With `onlyFirst`, a first picture of 100 by 40 sets the size and a later one of 200 by 40
    // leaves it. Node::setSize() is called because the widget's own would mark the size as fixed.
    if (!traits.sizeFixed && !(onlyFirst && size() != Size{}))
        Node::setSize(picture);
}

Size Widget::layoutSize() const
{
    return traits.layoutSize.value_or(size());
}

void Widget::setLayoutSize(Size size)
{
    traits.layoutSize = size;
}

std::shared_ptr<Node> Widget::copy() const
{
    auto twin = std::make_shared<Widget>();
    copyWidgetTo(*twin);
    return twin;
}

void Widget::copyWidgetTo(Widget& twin) const
{
    copyTo(twin);
    // The handlers stay behind, so a twin needs its own. It does take over being touchable, and
    // starts to listen when it enters the stage.
    twin.traits = traits;
}

std::shared_ptr<Widget> Widget::clone() const
{
    return std::static_pointer_cast<Widget>(copy());
}

void setText(Node* widget, std::string_view text)
{
    if (widget)
        setText(*widget, text);
}

void setText(Node& widget, std::string_view text)
{
    if (auto* label = dynamic_cast<RichText*>(&widget))
        label->setText(text);
    else if (auto* speaking = dynamic_cast<Widget*>(&widget))
        speaking->setText(text);
}

void setSubtreeProgram(Node& tree, const std::shared_ptr<Program>& shader)
{
    const bool text = dynamic_cast<const RichText*>(&tree) || dynamic_cast<const TextLabel*>(&tree);
    if (!text)
        tree.setProgram(shader);
    // Goes on below texts too: a text is passed over, but not what hangs on it.
    for (const auto& child : tree.children())
        setSubtreeProgram(*child, shader);
}
