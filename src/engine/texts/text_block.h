// A text broken into lines and placed, and the corners that draw it.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/pictures/painter.h"
#include "engine/texts/fonts.h"
#include "engine/texts/text_style.h"

// Never changes once made: copies of a label share one.
class TextBlock {
public:
    // An empty box is as large as the text, one without height as high as the wrapped text.
    TextBlock(std::vector<TextRun> runs, Size box);

    const std::vector<TextRun>& content() const { return runs; }
    Size size() const { return whole; }
    double naturalWidth() const { return unwrapped; }

private:
    friend class TextMesh;
    struct Letter {
        char32_t character;
        std::uint32_t run;
        double x, width;
    };
    struct Line {
        std::size_t first, last; // letters
        double width, height, baseline;
    };
    using Ends = std::vector<std::size_t>; // of lines: one past the last letter of each
    void readLetters();
    Line layLine(std::size_t first, std::size_t last, bool keepsLastBlanks);
    void breakLines(double limit);
    Ends fullLines(std::size_t first, double limit) const;
    bool wantsEvenLines(const Ends& full) const;
    double costOfBreak(std::size_t letter, bool isQuoted) const;
    Ends evenLines(std::size_t first, const Ends& full, double limit) const;
    void placeLines(Size box);
    std::size_t lineEnd(std::size_t first, double limit) const;

    std::vector<TextRun> runs;             // at least one, which says how all are aligned
    std::vector<const fonts::Face*> faces; // one a run
    std::vector<Letter> letters;
    std::vector<Line> lines;
    Size whole;
    double unwrapped = 0, largest = 0; // the width without wrapping; the size of the largest letters
};

// Draws a block as sharp as it appears; each label has its own, made when it's first in view.
class TextMesh {
public:
    void draw(const TextBlock& block, Painter& painter);

private:
    struct Part { // one page's share of one line
        TexturePtr page;
        std::vector<Vertex> corners;
    };

    void build(const TextBlock& block, double density);
    void addLayer(
        std::vector<Part>& parts, const TextBlock& block, const TextBlock::Line& line, fonts::Layer layer);
    double sharpness(const TextBlock& block, const Painter& painter);

    std::vector<std::vector<Part>> lines;
    double drawnDensity = 0;         // pixels a point
    std::optional<double> lastScale; // in which the text was last drawn
};
