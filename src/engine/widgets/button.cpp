/*
 * Draws a button from a picture for each state, and a check box as a button with a mark on top.
 * Touches flip the held flag in touched(), and draw() picks the picture from the flags afresh. The
 * caption isn't remembered but looked up among the direct children each time, so it may be added
 * or removed like any child.
 */
#include "engine/widgets/button.h"

#include "core/log.h"
#include "engine/stage/stage.h"

Button::Button(std::string_view picture, From from)
{
    setPicture(picture, from);
}

bool Button::setPicture(State state, std::string_view name, From from)
{
    if (!dress.skins[std::size_t(state)].load(name, from))
        return false;
    // Only the normal picture, and only the first one, gives the button its size; those of other
    // states leave the layout alone.
    if (state == State::normal)
        takePictureSize(skin(state).size(), true);
    changed();
    return true;
}

const Picture* Button::picture(State state) const
{
    return skin(state).picture();
}

void Button::setInsets(std::optional<Insets> borders)
{
    dress.insets = borders;
    changed();
}

TextLabel* Button::findCaption() const
{
    for (const auto& child : children())
        if (auto* text = dynamic_cast<TextLabel*>(child.get()))
            return text;
    return nullptr;
}

TextLabel& Button::caption()
{
    if (auto* found = findCaption())
        return *found;
    auto& made = make<TextLabel>();
    made.setPosition(size().width / 2, size().height / 2);
    return made;
}

std::string Button::text() const
{
    const auto* found = findCaption();
    // Asking for the text adds no caption, unlike caption().
    return found ? found->text() : "";
}

void Button::setHighlighted(bool on)
{
    dress.highlighted = on;
    changed();
}

void Button::setSize(Size size)
{
    // Taken before the size changes, to tell a centred caption from one placed by hand. From 100
    // by 40 to 200 by 60, a caption at 50, 20 moves to 100, 30; one at 50, 25 stays.
    const Vec2 oldMiddle{this->size().width / 2, this->size().height / 2};
    Widget::setSize(size);
    auto* text = findCaption();
    if (text && text->position() == oldMiddle)
        text->setPosition(size.width / 2, size.height / 2);
}

void Button::touched(TouchEvent event, const Touch& touch)
{
    // Sliding off releases the look and sliding back restores it; ended and cancelled both clear
    // it.
    const bool pressed = event == TouchEvent::began || (event == TouchEvent::moved && holds(touch.point));
    if (pressed == held)
        return;
    held = pressed;
    changed();
}

void Button::draw(Painter& painter)
{
    State shown = State::normal;
    if (!enabled() && skin(State::disabled))
        shown = State::disabled;
    else if ((held || dress.highlighted) && skin(State::pressed))
        shown = State::pressed;
    skin(shown).draw(painter, {{}, size()}, dress.insets);
}

void Button::copyButtonTo(Button& twin) const
{
    copyWidgetTo(twin);
    twin.dress = dress;
}

std::shared_ptr<Node> Button::copy() const
{
    auto twin = std::make_shared<Button>();
    copyButtonTo(*twin);
    return twin;
}

void CheckBox::setChecked(bool on)
{
    marked = on;
    changed();
}

void CheckBox::onChange(std::function<void(bool)> handler)
{
    changeHandler = std::move(handler);
}

bool CheckBox::setMark(std::string_view name, From from)
{
    changed();
    return mark.load(name, from);
}

void CheckBox::touched(TouchEvent event, const Touch& touch)
{
    Button::touched(event, touch);
    if (event != TouchEvent::ended)
        return;
    stage::ignoreDoubleClick();
    setChecked(!marked);
    // A copy, so that a handler which calls onChange() doesn't replace the function while it runs.
    // It hears the new state, since the mark has already flipped.
    const auto handler = changeHandler;
    if (handler)
        errors::guardTap(name(), [&] { handler(marked); });
}

void CheckBox::draw(Painter& painter)
{
    Button::draw(painter);
    if (!marked || !mark)
        return;
    // The mark keeps its own size: one 60 wide on a box 40 wide starts at -10 and sticks out
    // evenly.
    const Vec2 corner{(size().width - mark.size().width) / 2, (size().height - mark.size().height) / 2};
    mark.draw(painter, {corner, mark.size()});
}

std::shared_ptr<Node> CheckBox::copy() const
{
    auto twin = std::make_shared<CheckBox>();
    copyButtonTo(*twin);
    // The change handler isn't passed on; a copy needs its own.
    twin->mark = mark;
    twin->marked = marked;
    return twin;
}
