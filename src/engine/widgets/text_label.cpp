/*
 * Shows a Label as a widget, and lets copies share that label until one of them is altered. The
 * setters go through change(), which first gives this widget a label of its own if others hold it
 * too, then drops the mesh and takes over the new size.
 */
#include "engine/widgets/text_label.h"

TextLabel::TextLabel(std::string_view text, const TextStyle& style, Size box)
    : TextLabel(std::make_shared<Label>(text, style, box))
{
}

TextLabel::TextLabel(std::shared_ptr<Label> shared)
    : label(std::move(shared))
{
    Node::setSize(label->size());
}

void TextLabel::change(const std::function<void(Label&)>& how)
{
    if (label.use_count() > 1)
        label = std::static_pointer_cast<Label>(label->copy());
    how(*label);
    mesh = {};
    // The widget's own setSize() would set the box instead, and so fix a label that is meant to be
    // as large as its text.
    Node::setSize(label->size());
    changed();
}

void TextLabel::setText(std::string_view text)
{
    if (text != label->text())
        change([&](Label& own) { own.setText(text); });
}

void TextLabel::setStyle(const TextStyle& style)
{
    if (style != label->style())
        change([&](Label& own) { own.setStyle(style); });
}

void TextLabel::setFontSize(double size)
{
    change([&](Label& own) { own.setFontSize(size); });
}

void TextLabel::setColour(Colour colour)
{
    change([&](Label& own) { own.setColour(colour); });
}

void TextLabel::setBox(Size box)
{
    if (box != label->box())
        change([&](Label& own) { own.setBox(box); });
}

std::shared_ptr<Node> TextLabel::copy() const
{
    auto twin = std::make_shared<TextLabel>(label);
    copyWidgetTo(*twin);
    return twin;
}

std::shared_ptr<Node> TextField::copy() const
{
    auto twin = std::make_shared<TextField>(label);
    copyWidgetTo(*twin);
    return twin;
}
