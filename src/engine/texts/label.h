// Texts in TrueType fonts. Sizes are right at once after every change, off stage too.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/stage/node.h"
#include "engine/texts/text_block.h"
#include "engine/texts/text_style.h"

// Runs with colours, fonts and sizes of their own, flowing in one box. The first says how all are aligned.
class RichText : public Node {
public:
    RichText() = default;
    explicit RichText(std::vector<TextRun> runs, Size box = {});
    void setRuns(std::vector<TextRun> runs);
    void setText(std::string_view text); // all of it in the first run's style
    // Wraps inside the box. {0, 0}: as large as the text; {w, 0}: as high as the wrapped text.
    void setBox(Size box);
    Size box() const { return area; }
    double naturalWidth() const; // of the text unwrapped, also in a box

    void draw(Painter& painter) override { drawWith(mesh, painter); }
    void drawWith(TextMesh& own, Painter& painter) const; // for widgets that show this text together
    std::shared_ptr<Node> copy() const override;
    bool copiesWithParent() const override { return true; }

protected:
    const std::vector<TextRun>& runs() const; // at least one
    void copyTextTo(RichText& twin) const;

private:
    Size area;
    std::shared_ptr<const TextBlock> block; // none until something has been set
    TextMesh mesh;
};

// A text in one style.
class Label : public RichText {
public:
    Label() = default;
    explicit Label(std::string_view text, const TextStyle& style = {}, Size box = {});

    const std::string& text() const { return runs().front().text; }
    const TextStyle& style() const { return runs().front().style; }
    void setStyle(const TextStyle& style);
    void setFontSize(double size);
    void setColour(Colour colour); // of the text; the tint multiplies it

    std::shared_ptr<Node> copy() const override;
};
