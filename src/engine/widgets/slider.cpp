/*
 * Turns a finger on the bar into a percentage, and the percentage into the place of the knob.
 * During a drag the finger alone decides: touched() leads to dragTo(), which stores the
 * percentage, tells the bound scroll view and then calls the handler. What setPercent() brings
 * meanwhile is dropped, and released() makes up for it by asking the view.
 */
#include "engine/widgets/slider.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "core/log.h"
#include "engine/widgets/bars.h"
#include "engine/widgets/scroll_view.h"

namespace {
constexpr double shortestKnob = 24; // points; a finger must still find it beside a long list
constexpr double leastWay = 0.5;    // points that the knob can be moved, else there is nothing to scroll
}

Slider::Slider()
{
    setTouchable(true);
    keepTouch(true);
}

void Slider::setPercent(double percent)
{
    // The flag remembers that a value was dropped; the next move of the knob clears it, as the
    // finger's place is then the newer one.
    hasMissed = dragging;
    if (dragging)
        return;
    shown = clampedPercent(percent);
    changed();
}

void Slider::onChange(std::function<void(double)> handler)
{
    changeHandler = std::move(handler);
}

void Slider::setContentLength(double length)
{
    dress.contentLength = length;
    changed();
}

double Slider::knobLength() const
{
    if (dress.contentLength <= 0)
        return std::min(dress.knob.size().width, barLength());
    // A bar of 200 and a content of 800 give a share of 0.25 and a knob of 50. A content of 4000
    // would give 10, so the knob gets 24, or the whole bar if that is shorter.
    const double share = barLength() / std::max(dress.contentLength, barLength());
    return std::min(std::max(barLength() * share, shortestKnob), barLength());
}

bool Slider::needed() const
{
    return dress.contentLength <= 0 || dress.contentLength - barLength() > leastWay;
}

double Slider::knobCentre() const
{
    return knobLength() / 2 + (barLength() - knobLength()) * shown / 100;
}

void Slider::touched(TouchEvent event, const Touch& touch)
{
    const double finger = ownPoint(touch.point).x;
    if (event == TouchEvent::began) {
        dragging = true;
        // Keeping this distance stops the knob from jumping when it is gripped off its centre. A
        // press further away than half a knob has hit the bare bar, and brings the knob's centre
        // to the finger.
        grip = finger - knobCentre();
        if (std::abs(grip) > knobLength() / 2) {
            grip = 0;
            dragTo(finger);
        }
    } else if (event == TouchEvent::moved)
        dragTo(finger - grip);
    else
        released();
}

// His list may have changed while the finger rested on the knob.
void Slider::released()
{
    dragging = false;
    const auto view = bound.lock();
    if (std::exchange(hasMissed, false) && view)
        view->updateSlider();
}

// The wheel moves its list.
bool Slider::rolled(Vec2 way)
{
    const auto view = bound.lock();
    return view && view->rolled(way);
}

void Slider::dragTo(double centre)
{
    const double way = barLength() - knobLength();
    // The reverse of knobCentre(): with a bar of 200 and a knob of 50, a centre at 115 is 90 of
    // 150, so 60. A knob that fills the bar has no way to go, which would mean dividing by 0.
    const double percent = way > 0 ? clampedPercent((centre - knobLength() / 2) / way * 100) : 0;
    if (percent == shown)
        return;
    shown = percent;
    hasMissed = false;
    changed();
    if (const auto view = bound.lock())
        view->followSlider(*this);
    // A copy, since the handler may replace itself through onChange() while it runs.
    const auto handler = changeHandler;
    if (handler)
        errors::guard(name(), [&] { handler(percent); });
}

bool Slider::setBar(std::string_view name, From from)
{
    if (!dress.bar.load(name, from))
        return false;
    takePictureSize(dress.bar.size(), true);
    changed();
    return true;
}

bool Slider::setKnob(std::string_view name, From from)
{
    changed();
    return dress.knob.load(name, from);
}

void Slider::setBarInsets(std::optional<Insets> borders)
{
    dress.barInsets = borders;
    changed();
}

void Slider::setKnobInsets(std::optional<Insets> borders)
{
    dress.knobInsets = borders;
    changed();
}

void Slider::draw(Painter& painter)
{
    if (!needed())
        return;
    dress.bar.draw(painter, {{}, size()}, dress.barInsets);
    const Size knob{knobLength(), dress.knob.size().height};
    dress.knob.draw(painter, {{knobCentre() - knob.width / 2, (size().height - knob.height) / 2}, knob},
        dress.knobInsets);
}

std::shared_ptr<Node> Slider::copy() const
{
    auto twin = std::make_shared<Slider>();
    copyWidgetTo(*twin);
    twin->dress = dress;
    twin->shown = shown;
    return twin;
}
