#include "engine/texts/text_block.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <utility>

#include "core/text.h"
#include "engine/stage/stage.h"

namespace {

// A line is a little higher than its letters, which stand in its middle: Chinese characters reach from
// 0.12 below the pen to 0.88 above it.
constexpr double lineHeight = 1.2;
constexpr double penBelowTop = 0.98;

constexpr char32_t firstWide = 0x2190;          // arrows and other signs, then Chinese characters
constexpr std::size_t lettersInOneCall = 16000; // the corners of a call are numbered with 16 bits

// How much of the free room lies before a text: none, half of it, all.
template <class Align> double shareBefore(Align align)
{
    return align == Align::centre ? 0.5 : align == Align{} ? 0 : 1;
}

// No line begins with a mark that closes something or leads on, nor ends with one that opens something.
constexpr std::u32string_view pauses = U"，。！？；：、…,.!?;:";
constexpr std::u32string_view closing = U"）」』】》”’)]}%→";
constexpr std::u32string_view opening = U"（「『【《“‘([{";

bool isAmong(std::u32string_view marks, char32_t letter)
{
    return marks.find(letter) != marks.npos;
}

bool breaksAfter(char32_t letter, char32_t next)
{
    if (isAmong(pauses, next) || isAmong(closing, next) || isAmong(opening, letter))
        return false;
    return letter == U' ' || letter >= firstWide || next >= firstWide;
}

// --- even lines

// A line that ends where the reader doesn't pause is as bad as two lines of which one is three times as long
// as the other. One that ends within a name, which stands in quotes or in a colour of its own, is worse.
constexpr double midSentence = 0.5, midName = 1;
constexpr double rounding = 1e-6; // points

// Where a line may end. Both widths are those of the paragraph up to there.
struct Place {
    std::size_t letter; // one past the line's last
    double end;         // without the blanks there
    double next;        // where the next line begins
    double cost;        // how bad it is to break there
};

// How a text is best broken up to a place, and at which place its last line begins.
struct Way {
    double cost = HUGE_VAL;
    std::size_t before = 0;
};

// By the ways for one line fewer.
Way bestWay(const std::vector<Place>& places, std::size_t end, const std::vector<Way>& fewer, double average,
    double limit)
{
    Way best;
    for (std::size_t begin = end; begin-- > 0;) {
        const double width = places[end].end - places[begin].next;
        if (width > limit + rounding)
            break;
        const double difference = width / average - 1;
        const double cost = fewer[begin].cost + difference * difference + places[end].cost;
        if (cost < best.cost)
            best = {cost, begin};
    }
    return best;
}

// Breaks a paragraph, whose beginning is the first place, into so many lines. None when a word is wider than
// the limit.
std::vector<std::size_t> chooseEnds(const std::vector<Place>& places, std::size_t lines, double limit)
{
    const double average = places.back().end / double(lines);
    std::vector<std::vector<Way>> ways(lines + 1, std::vector<Way>(places.size()));
    ways[0][0].cost = 0;
    for (std::size_t line = 1; line <= lines; ++line)
        for (std::size_t end = 1; end < places.size(); ++end)
            ways[line][end] = bestWay(places, end, ways[line - 1], average, limit);

    std::size_t place = places.size() - 1;
    if (ways[lines][place].cost == HUGE_VAL)
        return {};
    std::vector<std::size_t> ends(lines);
    for (std::size_t line = lines; line > 0; place = ways[line--][place].before)
        ends[line - 1] = places[place].letter;
    return ends;
}

// How a style paints one of its layers.
struct Ink {
    Colour colour;
    Vec2 shift = {};
    double outline = 0; // points
};

// None for a layer that the style lacks.
std::optional<Ink> inkOf(const TextStyle& style, fonts::Layer layer)
{
    switch (layer) {
    case fonts::Layer::shadow:
        return style.shadow ? std::optional(Ink{style.shadowColour, *style.shadow}) : std::nullopt;
    case fonts::Layer::outline:
        // More than the letter's own size would show nothing but the outline.
        return style.outline > 0
            ? std::optional(Ink{style.outlineColour, {}, std::min(style.outline, style.size)})
            : std::nullopt;
    case fonts::Layer::fill:
        break;
    }
    return Ink{style.colour};
}

// The pen stands on whole pixels, which keeps the strokes sharp.
void addGlyph(
    std::vector<Vertex>& corners, const fonts::Glyph& glyph, Vec2 pen, Colour colour, double density)
{
    const double x = std::round(pen.x * density), y = std::round(pen.y * density);
    const auto left = float((x + glyph.left) / density),
               right = float((x + glyph.left + glyph.width) / density);
    const auto bottom = float((y + glyph.bottom) / density),
               top = float((y + glyph.bottom + glyph.height) / density);
    const auto add = [&](float cornerX, float cornerY, float u, float v) {
        corners.push_back({cornerX, cornerY, u, v, colour.red, colour.green, colour.blue, 255});
    };
    add(left, bottom, glyph.u0, glyph.v1);
    add(right, bottom, glyph.u1, glyph.v1);
    add(right, top, glyph.u1, glyph.v0);
    add(left, top, glyph.u0, glyph.v0);
}

}

TextBlock::TextBlock(std::vector<TextRun> of, Size box)
    : runs(std::move(of))
{
    readLetters();
    breakLines(box.width > 0 ? box.width : HUGE_VAL);
    placeLines(box);
}

void TextBlock::readLetters()
{
    double line = 0;
    for (std::uint32_t run = 0; run < runs.size(); ++run) {
        const TextStyle& style = runs[run].style;
        largest = std::max(largest, style.size);
        faces.push_back(fonts::face(style.font));
        for (const char32_t character : text::characters(runs[run].text)) {
            if (character == U'\r')
                continue;
            const double width
                = character == U'\n' || !faces[run] ? 0 : fonts::advance(*faces[run], character) * style.size;
            letters.push_back({character, run, 0, width});
            line = character == U'\n' ? 0 : line + width;
            unwrapped = std::max(unwrapped, line);
        }
    }
}

// One past the last letter of the line that begins at `first`.
std::size_t TextBlock::lineEnd(std::size_t first, double limit) const
{
    double width = 0;
    std::size_t lastBreak = first;
    for (std::size_t i = first; i < letters.size(); ++i) {
        const Letter& letter = letters[i];
        if (letter.character == U'\n')
            return i + 1;
        width += letter.width;
        if (width > limit + rounding && letter.character != U' ' && i > first)
            return lastBreak > first ? lastBreak : i;
        if (i + 1 < letters.size() && breaksAfter(letter.character, letters[i + 1].character))
            lastBreak = i + 1;
    }
    return letters.size();
}

// Puts the letters of a line side by side.
TextBlock::Line TextBlock::layLine(std::size_t first, std::size_t last, bool keepsLastBlanks)
{
    double x = 0, size = 0, withoutBlanks = 0;
    for (std::size_t i = first; i < last; ++i) {
        letters[i].x = x;
        x += letters[i].width;
        if (letters[i].character != U' ' && letters[i].character != U'\n')
            withoutBlanks = x;
        size = std::max(size, runs[letters[i].run].style.size);
    }
    if (first == last) // an empty line, after the last letter
        size = runs.back().style.size;
    return {first, last, keepsLastBlanks ? x : withoutBlanks, size * lineHeight, size * penBelowTop};
}

// Those of the paragraph that begins at `first`, each as long as it can be.
TextBlock::Ends TextBlock::fullLines(std::size_t first, double limit) const
{
    Ends ends;
    do
        ends.push_back(lineEnd(ends.empty() ? first : ends.back(), limit));
    while (ends.back() < letters.size() && letters[ends.back() - 1].character != U'\n');
    return ends;
}

// How bad it is to end a line after that letter.
double TextBlock::costOfBreak(std::size_t letter, bool isQuoted) const
{
    const std::uint32_t run = letters[letter].run;
    const bool isColoured
        = run == letters[letter + 1].run && runs[run].style.colour != runs.front().style.colour;
    while (letter > 0 && letters[letter].character == U' ')
        --letter;
    if (isAmong(pauses, letters[letter].character))
        return 0;
    return isQuoted || isColoured ? midName : midSentence;
}

// No more of them than full ones.
TextBlock::Ends TextBlock::evenLines(std::size_t first, const Ends& full, double limit) const
{
    std::vector<Place> places{{first, 0, 0, 0}};
    double end = 0, next = 0;
    bool isQuoted = false;
    for (std::size_t i = first; i < full.back(); ++i) {
        const char32_t letter = letters[i].character;
        next += letters[i].width;
        if (letter != U' ' && letter != U'\n')
            end = next;
        isQuoted = isAmong(opening, letter) || (isQuoted && !isAmong(closing, letter));
        if (i + 1 == full.back())
            places.push_back({i + 1, end, next, 0});
        else if (breaksAfter(letter, letters[i + 1].character))
            places.push_back({i + 1, end, next, costOfBreak(i, isQuoted)});
    }
    const Ends even = chooseEnds(places, full.size(), limit);
    return even.empty() ? full : even;
}

// Whether full lines would look wrong: uneven ones in the middle of a box, or a character or two that are
// left for the last one. Nobody minds them in a long text.
bool TextBlock::wantsEvenLines(const Ends& full) const
{
    constexpr std::size_t longText = 7; // lines
    constexpr double shortLine = 2.5;   // Chinese characters
    if (full.size() == 1 || full.size() >= longText)
        return false;
    const TextStyle& style = runs.front().style;
    double last = 0;
    for (std::size_t i = full[full.size() - 2]; i < full.back(); ++i)
        last += letters[i].width;
    return style.alignX == AlignX::centre || last < shortLine * style.size;
}

void TextBlock::breakLines(double limit)
{
    std::size_t first = 0;
    bool open = true; // an empty text and one that ends with a line break both end with an empty line
    while (first < letters.size() || open) {
        const Ends full = fullLines(first, limit);
        open = full.back() > first && letters[full.back() - 1].character == U'\n';
        for (const std::size_t last : wantsEvenLines(full) ? evenLines(first, full, limit) : full) {
            // A label as large as its text keeps the blanks at its end.
            lines.push_back(layLine(first, last, last == letters.size() && limit == HUGE_VAL));
            first = last;
        }
    }
}

void TextBlock::placeLines(Size box)
{
    const TextStyle& style = runs.front().style;
    double height = 0, width = 0;
    for (const Line& line : lines) {
        height += line.height;
        width = std::max(width, line.width);
    }
    whole = {box.width > 0 ? box.width : width, box.height > 0 ? box.height : height};

    const double free = whole.height - height;
    double top = whole.height - free * shareBefore(style.alignY);
    for (Line& line : lines) {
        const double left = (whole.width - line.width) * shareBefore(style.alignX);
        for (std::size_t i = line.first; i < line.last; ++i)
            letters[i].x += left;
        line.baseline = top - line.baseline;
        top -= line.height;
    }
}

void TextMesh::addLayer(
    std::vector<Part>& parts, const TextBlock& block, const TextBlock::Line& line, fonts::Layer layer)
{
    for (std::size_t i = line.first; i < line.last; ++i) {
        const TextBlock::Letter& letter = block.letters[i];
        const TextStyle& style = block.runs[letter.run].style;
        const std::optional<Ink> ink = inkOf(style, layer);
        if (!ink || letter.width <= 0 || !block.faces[letter.run])
            continue;
        const fonts::Glyph glyph = fonts::glyph(*block.faces[letter.run], letter.character,
            style.size * drawnDensity, layer, ink->outline * drawnDensity);
        if (!glyph.page)
            continue;
        if (parts.empty() || parts.back().page != glyph.page
            || parts.back().corners.size() >= lettersInOneCall * 4)
            parts.push_back({glyph.page, {}});
        addGlyph(parts.back().corners, glyph, Vec2{letter.x, line.baseline} + ink->shift, ink->colour,
            drawnDensity);
    }
}

void TextMesh::build(const TextBlock& block, double density)
{
    drawnDensity = density;
    lines.assign(block.lines.size(), {});
    for (std::size_t i = 0; i < lines.size(); ++i)
        for (const auto layer : {fonts::Layer::shadow, fonts::Layer::outline, fonts::Layer::fill})
            addLayer(lines[i], block, block.lines[i], layer);
}

// In pixels a point. Letters at rest come from pictures of the very size in which they appear. While a popup
// grows or shrinks, theirs are as large as at scale 1, 2 or 4: making them takes time, and most popups come
// to rest at scale 1.
double TextMesh::sharpness(const TextBlock& block, const Painter& painter)
{
    constexpr double largestLetter = 600;  // pixels; with an outline it still has room on a page of glyphs
    constexpr double unseenStretch = 1.15; // what is drawn larger by that still looks sharp
    constexpr double atRest = 1e-6;        // change of the scale between two pictures
    const Transform& place = painter.look().place;
    const double scale = std::max(std::hypot(place.a, place.b), std::hypot(place.c, place.d));
    const double change = scale - std::exchange(lastScale, scale).value_or(scale);
    double made = scale;
    if (std::abs(change) > atRest) {
        made = std::exp2(std::ceil(std::log2(std::max(scale / unseenStretch, 1.0))));
        stage::invalidate(); // the next picture may find it at rest
    }
    const double density = std::clamp(std::round(made * painter.density * 64) / 64, 1 / 16.0, 8.0);
    return std::min(density, largestLetter / block.largest);
}

void TextMesh::draw(const TextBlock& block, Painter& painter)
{
    static const std::vector<std::uint16_t> order = [] {
        std::vector<std::uint16_t> made;
        for (std::size_t letter = 0; letter < lettersInOneCall; ++letter)
            for (const int corner : {0, 1, 2, 0, 2, 3})
                made.push_back(std::uint16_t(letter * 4 + std::size_t(corner)));
        return made;
    }();

    const double density = sharpness(block, painter);
    if (painter.look().place.flat())
        return;
    if (density != drawnDensity)
        build(block, density);

    for (std::size_t i = 0; i < lines.size(); ++i) {
        // Outlines and shadows may reach a line's height beyond it.
        const TextBlock::Line& line = block.lines[i];
        const Rect area{{-line.height, line.baseline - line.height},
            {block.whole.width + 2 * line.height, 3 * line.height}};
        if (painter.shows(area))
            for (const Part& part : lines[i])
                painter.triangles(
                    *part.page, part.corners, std::span(order).first(part.corners.size() / 4 * 6));
    }
}
