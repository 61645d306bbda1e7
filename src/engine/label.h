// Texts in TrueType fonts. Sizes are right at once after every change, off stage too.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/node.h"
#include "engine/text_block.h"
#include "engine/text_style.h"

class Label : public Node {
public:
    Label() = default;
    explicit Label(std::string_view text, const TextStyle& style = {}, Size box = {});

    const std::string& text() const;
    void setText(std::string_view text);
    const TextStyle& style() const;
    void setStyle(const TextStyle& style);
    void setFontSize(double size);
    void setColour(Colour colour); // of the text; the tint multiplies it
    void setBox(Size box); // wraps inside it; {0, 0}: as large as the text; {w, 0}: as high as the wrapped text
    Size box() const;
    double naturalWidth() const; // of the text unwrapped, also in a box

    void draw(Painter& painter) override;
    std::shared_ptr<Node> copy() const override;
    bool copiesWithParent() const override { return true; }

private:
    void lay();

    std::string content;
    TextStyle look;
    Size area;
    std::shared_ptr<const TextBlock> block;
    TextMesh mesh;
};

// Runs with colours, fonts and sizes of their own, flowing in a fixed box.
class RichText : public Node {
public:
    RichText() = default;
    RichText(std::vector<TextRun> runs, Size box);
    void setRuns(std::vector<TextRun> runs);
    void setBox(Size box);
    void draw(Painter& painter) override;
    std::shared_ptr<Node> copy() const override;
    bool copiesWithParent() const override { return true; }

private:
    void lay();

    std::vector<TextRun> content;
    Size area;
    std::shared_ptr<const TextBlock> block;
    TextMesh mesh;
};

namespace fonts {

// Names that stand for an installed font: file path and face in it. The asset package lists them in
// "fonts.json": {"FZCuYuan.TTF": {"file": "...", "face": 2}}.
void setAlias(std::string_view name, std::string_view path, int face);
// 0 when the named font has no glyph for the character, else its advance; a blank is above 0.
double characterWidth(std::string_view character, std::string_view font, double size);
double textWidth(std::string_view text, std::string_view font, double size);

}
