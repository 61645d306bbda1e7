/*
 * Nodes that show text laid out by a TextBlock. Every change goes through setRuns(), which builds
 * a new block and takes its size at once, while the mesh is made only when drawn.
 */
#include "engine/texts/label.h"

RichText::RichText(std::vector<TextRun> runs, Size box)
    : area(box)
{
    setRuns(std::move(runs));
}

const std::vector<TextRun>& RichText::runs() const
{
    // One default run, so that front() is valid before anything is set.
    static const std::vector<TextRun> nothing(1);
    return block ? block->content() : nothing;
}

void RichText::setRuns(std::vector<TextRun> runs)
{
    if (runs.empty())
        runs.emplace_back();
    block = std::make_shared<const TextBlock>(std::move(runs), area);
    // The mesh rebuilds itself only for a new density, so without this it would go on showing the
    // old text.
    mesh = {};
    setSize(block->size());
    changed();
}

void RichText::setText(std::string_view text)
{
    if (!block || runs().size() > 1 || runs().front().text != text)
        setRuns({{std::string(text), runs().front().style}});
}

void RichText::setBox(Size box)
{
    if (block && box == area)
        return;
    area = box;
    // Passed by value, so the runs outlive the block they come from.
    setRuns(runs());
}

double RichText::naturalWidth() const
{
    return block ? block->naturalWidth() : 0;
}

void RichText::drawWith(TextMesh& own, Painter& painter) const
{
    if (block)
        own.draw(*block, painter);
}

void RichText::copyTextTo(RichText& twin) const
{
    copyTo(twin);
    twin.area = area;
    // Can be shared, since blocks are replaced and never altered; the twin builds its own mesh.
    twin.block = block;
}

std::shared_ptr<Node> RichText::copy() const
{
    auto twin = std::make_shared<RichText>();
    copyTextTo(*twin);
    return twin;
}

Label::Label(std::string_view text, const TextStyle& style, Size box)
    : RichText({{std::string(text), style}}, box)
{
}

void Label::setStyle(const TextStyle& newStyle)
{
    if (newStyle != style())
        setRuns({{text(), newStyle}});
}

void Label::setFontSize(double size)
{
    TextStyle next = style();
    next.size = size;
    setStyle(next);
}

void Label::setColour(Colour colour)
{
    TextStyle next = style();
    next.colour = colour;
    setStyle(next);
}

// Without this override a copied label would be a mere RichText.
std::shared_ptr<Node> Label::copy() const
{
    auto twin = std::make_shared<Label>();
    copyTextTo(*twin);
    return twin;
}
