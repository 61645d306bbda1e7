/*
 * Shows text as a node, from a block that is laid out once and then only read. A setter stores its
 * value and calls lay(), which builds a new block, empties the mesh made from the old one and
 * takes over the block's size at once. A node made without arguments has no block until its first
 * setter, and draws nothing until then. Copies share the block but fill a mesh of their own.
 */
#include "engine/label.h"

Label::Label(std::string_view text, const TextStyle& style, Size box)
    : content(text)
    , look(style)
    , area(box)
{
    lay();
}

void Label::lay()
{
    block = std::make_shared<const TextBlock>(
        std::vector<TextRun>{{content, look}}, area, look.alignX, look.alignY);
    mesh = {};
    setSize(block->size());
    changed();
}

const std::string& Label::text() const
{
    return content;
}
const TextStyle& Label::style() const
{
    return look;
}
Size Label::box() const
{
    return area;
}
double Label::naturalWidth() const
{
    return block ? block->naturalWidth() : 0;
}

void Label::setText(std::string_view text)
{
    // Equal text is skipped only once there is a block, so that an empty text still lays out a new
    // label.
    if (block && text == content)
        return;
    content = text;
    lay();
}

void Label::setStyle(const TextStyle& style)
{
    if (block && style == look)
        return;
    look = style;
    lay();
}

void Label::setFontSize(double size)
{
    TextStyle style = look;
    style.size = size;
    setStyle(style);
}

void Label::setColour(Colour colour)
{
    TextStyle style = look;
    style.colour = colour;
    setStyle(style);
}

void Label::setBox(Size box)
{
    if (block && box == area)
        return;
    area = box;
    lay();
}

void Label::draw(Painter& painter)
{
    if (block)
        mesh.draw(*block, painter);
}

std::shared_ptr<Node> Label::copy() const
{
    auto twin = std::make_shared<Label>();
    copyTo(*twin);
    twin->content = content;
    twin->look = look;
    twin->area = area;
    // Sharing is enough: a change to either label replaces its own pointer and leaves the block as
    // it is.
    twin->block = block;
    return twin;
}

RichText::RichText(std::vector<TextRun> runs, Size box)
    : content(std::move(runs))
    , area(box)
{
    lay();
}

void RichText::lay()
{
    block = std::make_shared<const TextBlock>(content, area, AlignX::left, AlignY::top);
    mesh = {};
    setSize(block->size());
    changed();
}

void RichText::setRuns(std::vector<TextRun> runs)
{
    content = std::move(runs);
    lay();
}

void RichText::setBox(Size box)
{
    area = box;
    lay();
}

void RichText::draw(Painter& painter)
{
    if (block)
        mesh.draw(*block, painter);
}

std::shared_ptr<Node> RichText::copy() const
{
    auto twin = std::make_shared<RichText>();
    copyTo(*twin);
    twin->content = content;
    twin->area = area;
    twin->block = block;
    return twin;
}
