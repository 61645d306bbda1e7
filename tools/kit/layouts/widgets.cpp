/*
 * Reads the lines of a layout into a tree of widgets and writes that tree out as Values. pairs()
 * gives loose words a key; the constructor then finds the kind, sends the pairs through read() and
 * builds the children. read() keeps what decides about places in members and puts plain options,
 * checked against the traits of the kind, into `fields`. content() and inside() tell the box
 * layout how large a widget is by itself and what it holds. tooLarge() and written() use the sizes
 * and places that result, so they belong after the layout.
 */
#include "widgets.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <utility>

#include "canvas.h"
#include "core/text.h"
#include "style.h"

using outline::fail;
using outline::Line;
using outline::suggestion;
using outline::Word;

namespace {

constexpr double lineHeight = 1.2; // of the font's size, as the game draws texts
constexpr double captionEdge = 6;  // of a button, on which its caption must not lie

// Kinds of widgets by what can be said of them.
enum Trait : unsigned {
    // All kinds have it, so its options fit everywhere. Traits are single bits, because kinds and
    // options combine them with |.
    any = 1,
    surface = 2, // a picture that may be a nine-slice
    holder = 4,  // fill, clipping
    scrolls = 8,
    presses = 16, // pictures by state
    ticks = 32,
    writes = 64, // a text of some style
    types = 128,
    counts = 256, // digits from a strip
    fills = 512,  // a percentage
    turns = 1024, // radial
    slides = 2048,
    hints = 4096, // its text is a placeholder
    runs = 8192,
};

// How the text of an option is read; the switch in LayoutWidget::read() has a case for each.
enum class Form { number, truth, text, longest, colour, picture, insets, outline, shadow, fontSize, digit };

// `name` is the key in the layout and `field` the one in the result. They can differ: font= sets
// fontSize, while face= sets font. One trait in common with the kind is enough to allow the
// option.
struct Option {
    std::string_view name, field;
    Form form;
    unsigned traits;
};

// longest= and digit= end up in members, so their `field` is not used. Some keys mean something
// else as bare words, by way of `shorts`: disabled= takes a picture, but disabled alone is
// enabled=false.
constexpr Option options[] = {
    {"tag", "tag", Form::number, any},
    {"z", "z", Form::number, any},
    {"rotation", "rotation", Form::number, any},
    {"visible", "visible", Form::truth, any},
    {"opacity", "opacity", Form::number, any},
    {"tint", "colour", Form::colour, any},
    {"passOpacity", "passOpacity", Form::truth, any},
    {"passTint", "passTint", Form::truth, any},
    {"enabled", "enabled", Form::truth, any},
    {"touch", "touch", Form::truth, any},
    {"picture", "picture", Form::picture, surface | turns},
    {"insets", "insets", Form::insets, surface | slides},
    {"fill", "fill", Form::colour, holder},
    {"clip", "clip", Form::truth, holder},
    {"bounce", "bounce", Form::truth, scrolls},
    {"inertia", "inertia", Form::truth, scrolls},
    {"direction", "direction", Form::text, scrolls},
    {"slider", "slider", Form::text, scrolls},
    {"pressed", "pressed", Form::picture, presses},
    {"disabled", "disabled", Form::picture, presses},
    {"highlighted", "highlighted", Form::truth, presses},
    {"mark", "mark", Form::picture, ticks},
    {"checked", "checked", Form::truth, ticks},
    {"longest", "", Form::longest, writes | counts},
    {"font", "fontSize", Form::fontSize, writes},
    {"face", "font", Form::text, writes},
    {"colour", "textColour", Form::colour, writes},
    {"outline", "outline", Form::outline, writes},
    {"shadow", "shadow", Form::shadow, writes},
    {"placeholder", "placeholder", Form::text, types | hints},
    {"maxLength", "maxLength", Form::number, types},
    {"password", "password", Form::truth, types},
    {"mode", "mode", Form::text, types},
    {"strip", "strip", Form::picture, counts},
    {"digit", "digit", Form::digit, counts},
    {"first", "first", Form::text, counts},
    {"percent", "percent", Form::number, fills | turns | slides},
    {"radial", "radial", Form::truth, turns},
    {"reverse", "reverse", Form::truth, turns},
    {"bar", "bar", Form::picture, slides},
    {"knob", "knob", Form::picture, slides},
    {"knobInsets", "knobInsets", Form::insets, slides},
};

// Words that stand for a pair.
struct Short {
    std::string_view word, key, text;
};
// A bare fill is a size, although fill= takes a colour. None of these words can be the bare name
// of a widget; that takes name=.
constexpr Short shorts[] = {
    {"fill", "size", "*x*"},
    {"left", "x", "left"},
    {"centre", "x", "centre"},
    {"right", "x", "right"},
    {"top", "y", "top"},
    {"middle", "y", "centre"},
    {"bottom", "y", "bottom"},
    {"row", "flow", "row"},
    {"column", "flow", "column"},
    {"free", "free", "true"},
    {"upright", "upright", "true"},
    {"hidden", "visible", "false"},
    {"disabled", "enabled", "false"},
    {"touch", "touch", "true"},
    {"clip", "clip", "true"},
    {"checked", "checked", "true"},
    {"highlighted", "highlighted", "true"},
    {"password", "password", "true"},
    {"horizontal", "direction", "horizontal"},
};

std::vector<std::string_view> shortWords()
{
    std::vector<std::string_view> words;
    for (const Short& each : shorts)
        words.push_back(each.word);
    return words;
}

bool isSize(std::string_view word)
{
    // all_of is true for an empty part, which lets "200x" and "x60" pass. A lone "x" is kept out
    // by its length, and a word such as "box" by its letters.
    const std::size_t cross = word.find('x');
    const auto isLength = [](std::string_view part) {
        return part == "*" || part == "-"
            || std::ranges::all_of(part, [](char c) { return (c >= '0' && c <= '9') || c == '.'; });
    };
    return word.size() > 1 && cross != word.npos && isLength(word.substr(0, cross))
        && isLength(word.substr(cross + 1));
}

// "gold", "#ffcc00" or, for half of it, "gold/50".
std::string colourIn(const Word& word, std::string_view text)
{
    const std::size_t slash = text.find('/');
    const std::string_view name = text.substr(0, slash);
    if (!style::hasColour(name))
        fail(word.place,
            word.key + ": expected a colour of the palette or such as #ffcc00, not \"" + std::string(text)
                + '"');
    Colour colour = style::colour(name);
    // A percentage stands behind the slash, so 50 becomes an alpha of 0.5.
    if (slash != text.npos)
        colour.a = outline::number({word.key, std::string(text.substr(slash + 1)), false, word.place}) / 100;
    // Seven characters hold the # and two digits each for red, green and blue. The alpha follows
    // only when it is below 1, so gold/100 comes out the same as gold.
    const std::string written = colours::hex(colour);
    return colour.a < 1 ? written : written.substr(0, 7);
}

// All four, left and right with bottom and top, or each: left, bottom, right, top.
Edges edgesIn(const Word& word)
{
    // "10,4" becomes 10, 4, 10, 4. Two commas already ask for four numbers, so three do not fit
    // any of the forms.
    const auto commas = std::ranges::count(word.text, ',');
    const std::size_t count = commas == 0 ? 1 : commas == 1 ? 2 : 4;
    const std::vector<double> n = outline::numbers(word, count, "1, 2 or 4 numbers: left,bottom,right,top");
    return count == 1 ? Edges{n[0], n[0], n[0], n[0]}
        : count == 2  ? Edges{n[0], n[1], n[0], n[1]}
                      : Edges{n[0], n[1], n[2], n[3]};
}

// Keeps the order in which edgesIn() reads them.
Value listOf(const Edges& edges)
{
    return Value::list({edges.left, edges.bottom, edges.right, edges.top});
}

bool truthIn(const Word& word)
{
    if (word.text != "true" && word.text != "false")
        fail(word.place, word.key + ": expected true or false, not \"" + word.text + '"');
    return word.text == "true";
}

// The axis is not known here: low is left or bottom, high is right or top, and x=top is read like
// x=right.
Side sideIn(const Word& word)
{
    if (word.text == "left" || word.text == "bottom")
        return Side::low;
    if (word.text == "right" || word.text == "top")
        return Side::high;
    if (word.text != "centre")
        fail(
            word.place, word.key + ": expected left, centre, right, top or bottom, not \"" + word.text + '"');
    return Side::centre;
}

// "2,ink" or "1,-1,ink": numbers, then a colour.
Value numbersAndColour(const Word& word, std::size_t count)
{
    // The last comma divides: "1,-1,ink" gives the numbers "1,-1" and the colour "ink", which may
    // carry a percentage as in "ink/40".
    const std::size_t comma = word.text.rfind(',');
    if (comma == std::string::npos)
        fail(word.place,
            word.key + ": expected " + (count == 1 ? "a width" : "how far to the right and up")
                + " and a colour");
    const Value result = Value::list();
    for (const double number : outline::numbers(
             {word.key, word.text.substr(0, comma), false, word.place}, count, "numbers before the colour"))
        result.push(number);
    result.push(colourIn(word, std::string_view(word.text).substr(comma + 1)));
    return result;
}

double fontSizeIn(const Word& word)
{
    // Zero or less is how an unknown name shows itself.
    const double size = style::fontSize(word.text);
    if (size <= 0)
        fail(word.place, "font: expected a size or a name of the type scale, not \"" + word.text + '"');
    return size;
}

// Broken as the game breaks it: between Chinese characters, and behind blanks.
Extent extentOf(std::string_view text, double fontSize, std::optional<double> room)
{
    // The width returned is that of the widest paragraph unbroken, even beyond `room`; only the
    // count of lines depends on the room. Ten letters, each 20 wide, at size 20 in a room of 100
    // stand five to a line, which gives a width of 200 and a height of 2 * 20 * 1.2 = 48.
    double widest = 0;
    int lines = 0;
    for (const std::string_view paragraph : text::split(text, "\n")) {
        const double width = textWidth(paragraph, {.size = fontSize});
        widest = std::max(widest, width);
        ++lines;
        if (!room || width <= *room)
            continue;
        double line = 0;
        for (const char32_t letter : text::characters(paragraph)) {
            const double advance = textWidth(text::utf8(letter), {.size = fontSize});
            // Without `line > 0`, a letter wider than the room would count an empty line before
            // itself.
            if (line > 0 && line + advance > *room) {
                ++lines;
                line = 0;
            }
            line += advance;
        }
    }
    return {std::ceil(widest), lines * fontSize * lineHeight};
}

std::string_view nameOf(Side side, bool upwards)
{
    return side == Side::centre ? "centre"
        : side == Side::low     ? (upwards ? "bottom" : "left")
        : upwards               ? "top"
                                : "right";
}

}

// `name` is what layouts write and `kind` what the result says: row, column and grid all become
// "widget" and differ in their flow alone. An entry with an empty `kind` takes up room in the
// layout but is not written.
struct LayoutWidget::Kind {
    std::string_view name, kind;
    unsigned traits;
    bool cornered = false; // placed by its lower left corner
    Flow flow = Flow::stack;
};

const std::vector<LayoutWidget::Kind>& LayoutWidget::kinds()
{
    // Widgets keep a pointer to their entry, so the list is built once and must not change
    // afterwards. The names have to be literals, because tooLarge() prints name.data() and relies
    // on the zero at the end.
    static const std::vector<Kind> all{
        {"widget", "widget", any},
        {"row", "widget", any, false, Flow::row},
        {"column", "widget", any, false, Flow::column},
        {"grid", "widget", any, false, Flow::grid},
        {"space", "", any},
        {"panel", "panel", any | surface | holder, true},
        {"scrollView", "scrollView", any | surface | holder | scrolls, true, Flow::column},
        {"pageView", "pageView", any | surface | holder, true},
        {"image", "image", any | surface},
        {"button", "button", any | surface | presses | writes},
        {"checkBox", "checkBox", any | surface | presses | ticks | writes},
        {"text", "text", any | writes},
        {"richText", "richText", any | runs | writes},
        {"textField", "textField", any | writes | hints},
        {"editBox", "editBox", any | surface | types | writes},
        {"digits", "digits", any | counts},
        {"loadingBar", "loadingBar", any | surface | fills},
        {"progress", "progress", any | turns},
        {"slider", "slider", any | slides},
    };
    return all;
}

// What decides about places, and so concerns more than one field.
struct LayoutWidget::Special {
    std::string_view name;
    void (*read)(LayoutWidget& widget, const Word& word);
};

// read() looks here before it looks at `options`, and without asking for traits. So these keys
// work for all kinds, and one added here would hide an option of the same name.
const std::vector<LayoutWidget::Special>& LayoutWidget::specials()
{
    static const std::vector<Special> all{
        {"name", [](LayoutWidget& widget, const Word& word) { widget.fields.set("name", word.text); }},
        {"caption", [](LayoutWidget& widget, const Word& word) { widget.text = word.text; }},
        {"size", [](LayoutWidget& widget, const Word& word) { widget.readSize(word); }},
        {"x", [](LayoutWidget& widget, const Word& word) { widget.sideX = sideIn(word); }},
        {"y", [](LayoutWidget& widget, const Word& word) { widget.sideY = sideIn(word); }},
        {"at",
            [](LayoutWidget& widget, const Word& word) {
                const std::vector<double> n
                    = outline::numbers(word, 2, "two numbers: from the left and from below");
                // This is where the anchor goes, not a corner; written() uses it in place of the
                // spot from the layout.
                widget.at = Point{n[0], n[1]};
                widget.free = true;
            }},
        {"move",
            [](LayoutWidget& widget, const Word& word) {
                const std::vector<double> n = outline::numbers(word, 2, "two numbers: to the right and up");
                widget.shift = {n[0], n[1]};
            }},
        {"anchor",
            [](LayoutWidget& widget, const Word& word) {
                const std::vector<double> n = outline::numbers(word, 2, "two numbers from 0 to 1");
                widget.anchor = Point{n[0], n[1]};
            }},
        {"scale",
            [](LayoutWidget& widget, const Word& word) {
                const std::vector<double> n = outline::oneOrTwo(word);
                // Kept as members besides the field, because written() needs them to find the spot
                // of the anchor.
                widget.scaleX = n.front();
                widget.scaleY = n.back();
                widget.fields.set("scale", Value::list({n.front(), n.back()}));
            }},
        {"flip",
            [](LayoutWidget& widget, const Word& word) {
                if (word.text != "x" && word.text != "y" && word.text != "xy")
                    fail(word.place, "flip: expected x, y or xy, not \"" + word.text + '"');
                // One flag for each axis: "x" gives true and false, "xy" gives true twice.
                widget.fields.set("flip", Value::list({word.text != "y", word.text != "x"}));
            }},
        {"margin", [](LayoutWidget& widget, const Word& word) { widget.margin = edgesIn(word); }},
        {"free", [](LayoutWidget& widget, const Word& word) { widget.free = truthIn(word); }},
        {"upright", [](LayoutWidget& widget, const Word& word) { widget.upright = truthIn(word); }},
        {"flow",
            [](LayoutWidget& widget, const Word& word) {
                widget.flow = word.text == "row" ? Flow::row : Flow::column;
            }},
        {"columns",
            [](LayoutWidget& widget, const Word& word) {
                // Cut to a whole number and raised to at least 1, so that a grid has a column even
                // for columns=0. The key also switches the flow, so a panel becomes a grid without
                // flow=.
                widget.columns = std::max(1, static_cast<int>(outline::number(word)));
                widget.flow = Flow::grid;
            }},
        {"gap",
            [](LayoutWidget& widget, const Word& word) {
                const std::vector<double> n = outline::oneOrTwo(word);
                // With a single number, front() and back() are the same one and both directions
                // get it.
                widget.gapX = n.front();
                widget.gapY = n.back();
            }},
        {"pad", [](LayoutWidget& widget, const Word& word) { widget.pad = edgesIn(word); }},
        {"align", [](LayoutWidget& widget, const Word& word) { widget.childSide = sideIn(word); }},
    };
    return all;
}

std::vector<std::string_view> optionsOf(const LayoutWidget& widget)
{
    // Serves the error messages: options that share a trait with the kind, and all specials, in
    // alphabetical order.
    std::vector<std::string_view> names;
    for (const Option& option : options)
        if (option.traits & widget.kind->traits)
            names.push_back(option.name);
    for (const LayoutWidget::Special& special : LayoutWidget::specials())
        names.push_back(special.name);
    std::ranges::sort(names);
    return names;
}

LayoutWidget::LayoutWidget(const Line& line, LayoutFacts& known)
    : place(line.place())
{
    const std::string& name = line.words.front().text;
    const auto found = std::ranges::find(kinds(), name, &Kind::name);
    if (found == kinds().end()) {
        // A mistyped definition arrives here as an unknown kind, so the defined names are offered
        // too.
        std::vector<std::string_view> names = known.definitions;
        for (const Kind& each : kinds())
            names.push_back(each.name);
        fail(line.place(),
            "there is no kind of widget or definition named \"" + name + '"' + suggestion(name, names));
    }
    // Has to be set before the words are read, since read() and readPicture() ask for its traits.
    kind = &*found;
    flow = kind->flow;
    // A space has no kind to write. It fills the room both ways unless a size= below says
    // otherwise.
    if (!kind->kind.empty())
        fields.set("kind", kind->kind);
    else
        fillX = fillY = true;
    // In order, so that a later word overrides an earlier one. Templates rely on this: words from
    // the place of use stand behind those of the definition.
    for (std::size_t n = 1; n < line.words.size(); ++n)
        read(line.words[n], known);
    // Only now, because strip= may be any of the words.
    if ((kind->traits & counts) && !fields.has("strip"))
        fail(line.place(), "digits need a strip=, a picture of the ten digits side by side");
    if (kind->traits & scrolls) {
        // The slider goes to the shared facts under the name of this widget, which is why this
        // waits until all words are read. The field itself is emptied for the result.
        if (fields.has("slider"))
            known.sliders.set(fields["name"].text(), fields["slider"]);
        fields.set("slider", Value());
        const std::string direction = fields["direction"].text("vertical");
        // "vertical" and "horizontal" each rule out the other axis; with another direction both
        // scroll.
        scrollsX = direction != "vertical";
        scrollsY = direction != "horizontal";
        // Column is what a scrollView starts with, and it would pile the children up across the
        // way they scroll. A grid stays a grid.
        if (direction == "horizontal" && flow == Flow::column)
            flow = Flow::row;
    }
    // Children come last, because addRun() takes from `fields` what a run does not say itself.
    for (const Line& child : line.children)
        if (kind->traits & runs)
            addRun(child, known);
        else
            children.push_back(std::make_unique<LayoutWidget>(child, known));
}

void LayoutWidget::readSize(const Word& word)
{
    if (!isSize(word.text))
        fail(word.place, "size: expected such as 200x60, 200x, x60, *x60 or fill, not \"" + word.text + '"');
    // An empty part leaves what an earlier size said, "*" fills, and "-" goes back to no fixed
    // length. After 720x480, "x600" gives 720x600, whereas "-x600" also frees the width.
    const std::size_t cross = word.text.find('x');
    const auto length = [&](std::string part, std::optional<double>& fixed, bool& fill) {
        if (part.empty())
            return;
        fill = part == "*";
        fixed = fill || part == "-"
            ? std::nullopt
            : std::optional(outline::number({"size", std::move(part), false, word.place}));
    };
    length(word.text.substr(0, cross), width, fillX);
    length(word.text.substr(cross + 1), height, fillY);
}

// Stores the name and takes over what the picture lists know: the size, the insets and the sheet.
// A name that is not in them is an error, with similar ones suggested.
void LayoutWidget::readPicture(const Word& word, std::string_view field, LayoutFacts& known)
{
    fields.set(field, word.text);
    const auto found = known.pictures.find(word.text);
    if (found == known.pictures.end()) {
        std::vector<std::string_view> names;
        for (const auto& [name, fact] : known.pictures)
            names.push_back(name);
        fail(word.place, "no list in assets/pictures has " + word.text + suggestion(word.text, names));
    }
    // These give the widget its natural size. Pictures for pressed, disabled, mark and knob leave
    // it alone.
    if (field == "picture" || field == "bar")
        picture = {found->second.width, found->second.height};
    // Ten digits stand side by side, so a strip of 300x40 makes digits of 30x40.
    if (field == "strip" && picture.width <= 0) // unless digit= has said it
        picture = {found->second.width / 10, found->second.height};
    // Insets from the lists only fill a gap: an insets= read before stays, and one read later
    // overwrites them. The mark is left out, or its insets would be taken for those of the box it
    // lies on.
    const std::string insets = field == "knob" ? "knobInsets" : "insets";
    if (!found->second.insets.isNone() && (kind->traits & (surface | slides)) && !fields.has(insets)
        && field != "mark")
        fields.set(insets, found->second.insets.copy());
    // Sheets are collected over the whole layout, each once, in the order of first use.
    const std::string& sheet = found->second.sheet;
    if (!sheet.empty() && std::ranges::find(known.sheets, sheet) == known.sheets.end())
        known.sheets.push_back(sheet);
}

void LayoutWidget::read(const Word& word, LayoutFacts& known)
{
    if (const auto special = std::ranges::find(specials(), word.key, &Special::name);
        special != specials().end()) {
        special->read(*this, word);
        return;
    }
    // The traits are part of the search, so a key that belongs to other kinds only is refused like
    // an unknown one, and the message lists what this kind takes.
    const auto option = std::ranges::find_if(options,
        [&](const Option& each) { return each.name == word.key && (each.traits & kind->traits) != 0; });
    if (option == std::end(options)) {
        std::string all;
        for (const std::string_view name : optionsOf(*this))
            all.append(" ").append(name);
        fail(word.place,
            std::string(kind->name) + " has no \"" + word.key + "\"; it takes" + all
                + suggestion(word.key, optionsOf(*this)));
    }
    switch (option->form) {
    case Form::number:
        fields.set(option->field, outline::number(word));
        break;
    case Form::truth:
        fields.set(option->field, truthIn(word));
        break;
    case Form::text:
        fields.set(option->field, word.text);
        break;
    case Form::longest:
        // Not written to the result; it only makes room for the longest text that may come later.
        longest = word.text;
        break;
    case Form::colour:
        fields.set(option->field, colourIn(word, word.text));
        break;
    case Form::picture:
        readPicture(word, option->field, known);
        break;
    case Form::insets:
        fields.set(option->field, listOf(edgesIn(word)));
        break;
    case Form::outline:
        fields.set(option->field, numbersAndColour(word, 1));
        break;
    case Form::shadow:
        fields.set(option->field, numbersAndColour(word, 2));
        break;
    case Form::fontSize:
        // Also a member, since textExtent() measures with it.
        fontSize = fontSizeIn(word);
        fields.set(option->field, fontSize);
        break;
    case Form::digit: {
        const std::vector<double> n = outline::numbers(word, 2, "a width and a height");
        // Wins over the size from the strip in either order: it overwrites one read before, and
        // readPicture() leaves a width above zero alone.
        picture = {n[0], n[1]};
        break;
    }
    }
}

// One piece of a rich text: run "获得" colour=gold
void LayoutWidget::addRun(const Line& line, LayoutFacts& known)
{
    if (line.words.front().text != "run")
        fail(line.place(), "expected: run \"text\" colour=gold");
    // A run takes the same words as a text, so it is read as one, and only the text and the style
    // of that widget are kept.
    Line asText = line;
    asText.words.front().text = "text";
    const LayoutWidget piece(asText, known);
    const Value run{{"text", piece.text}};
    // What the run leaves open comes from the rich text around it, so each run is written with its
    // full style.
    for (const std::string_view field : {"font", "fontSize", "textColour", "outline", "shadow"})
        run.set(field, piece.fields.has(field) ? piece.fields[field] : fields[field]);
    if (!fields.has("runs"))
        fields.set("runs", Value::list());
    fields["runs"].push(run);
    // The joined text is there for measuring, which uses the font size of the whole widget;
    // writeText() leaves it out because the runs carry it.
    text += piece.text;
}

std::vector<FlowBox*> LayoutWidget::inside() const
{
    // `children` goes on owning them. Spaces are among them, since they take up room although they
    // are not written.
    std::vector<FlowBox*> all;
    for (const auto& child : children)
        all.push_back(child.get());
    return all;
}

Extent LayoutWidget::content(std::optional<double> room) const
{
    // Room for as many digits as the longer of the two has: with digits of 30x40, the text "7" and
    // longest=999 need 90x40.
    if (kind->traits & counts)
        return {picture.width * static_cast<double>(std::max(text::length(text), text::length(longest))),
            picture.height};
    if (isText())
        return textExtent(room);
    // A window is as large as what it holds.
    if ((kind->traits & holder)
        && std::ranges::any_of(children, [](const auto& child) { return !child->free; }))
        return {};
    // Standing upright, a picture of 200x60 takes up 60x200. written() swaps the size back and
    // adds the rotation.
    return upright ? Extent{picture.height, picture.width} : picture;
}

bool LayoutWidget::isText() const
{
    // Buttons, check boxes and edit boxes write too, but they are as large as their picture, so
    // their captions do not decide the size.
    return (kind->traits & (writes | runs)) && !(kind->traits & (surface | presses));
}

Extent LayoutWidget::textExtent(std::optional<double> room) const
{
    const Extent now = extentOf(text, fontSize, room);
    if (longest.empty())
        return now;
    // Width and height are compared one by one, so the result has room for either text.
    const Extent then = extentOf(longest, fontSize, room);
    return {std::max(now.width, then.width), std::max(now.height, then.height)};
}

std::vector<std::string> LayoutWidget::tooLarge() const
{
    // Starts from what the layout found lacking. A text is then measured again at its final width,
    // where it may need more lines. A caption must fit on its button unbroken, with 6 points at
    // each side: 110 points of caption on a button 120 wide need 122, so 2 are lacking.
    Extent more = missing;
    if (isText())
        more.height = std::max(more.height, textExtent(size.width).height - size.height);
    else if (kind->traits & presses)
        more.width = std::max(more.width, textExtent({}).width + captionEdge * 2 - size.width);
    std::vector<std::string> lines;
    // Up to one point is let pass, so that rounding alone raises no remark.
    for (const auto& [length, way] : {std::pair(more.width, "width"), std::pair(more.height, "height")})
        if (length > 1)
            lines.push_back(outline::at(place) + kind->name.data()
                + (fields.has("name") ? ' ' + fields["name"].text() : "") + " lacks "
                + text::number(std::ceil(length)) + " points of " + way);
    // Remarks about a widget come before those about its children, in the order of the layout.
    for (const auto& child : children) {
        const std::vector<std::string> below = child->tooLarge();
        lines.insert(lines.end(), below.begin(), below.end());
    }
    return lines;
}

void LayoutWidget::writeText(const Value& result) const
{
    // For fields that are typed into, the caption is the placeholder, and it replaces one given
    // with placeholder=. Rich texts have their words in the runs and get no "text".
    if ((kind->traits & types) || (kind->traits & hints)) {
        if (!text.empty())
            result.set("placeholder", text);
    } else if (!text.empty() && !(kind->traits & runs))
        result.set("text", text);
    // A length on either axis is enough for a box. Buttons and edit boxes get none, as their size
    // is written anyway.
    const bool boxed = width || fillX || height || fillY;
    if ((kind->traits & (presses | types)) || !boxed)
        return;
    // A height of 0 says that none was set. The text then hangs from the top instead of standing
    // in the middle, and sideY plays no part. Without x=, it keeps to the side from which it
    // grows.
    result.set("box", Value::list({size.width, height || fillY ? size.height : 0}));
    if (!(kind->traits & runs))
        result.set("align",
            Value::list({nameOf(sideX.value_or(grows), false),
                nameOf(height || fillY ? sideY.value_or(Side::centre) : Side::high, true)}));
}

Value LayoutWidget::written(bool outermost) const
{
    // A copy, so that what is added below does not end up in the widget.
    const Value result = fields.copy();
    if (isText() || (kind->traits & (presses | types)))
        writeText(result);
    if (kind->traits & counts) {
        // Here strip turns from a name into a group of picture, digit size and first character.
        // "first" moves into that group, so it is emptied outside.
        result.set("strip",
            Value{{"picture", fields["strip"]}, {"digit", Value::list({picture.width, picture.height})},
                {"first", fields["first"].text("0")}});
        result.set("text", text);
        result.set("first", Value());
    }
    // Images without a size take that of whatever picture they are given later.
    const bool takesPictures = kind->kind == "image" && !width && !height && !fillX && !fillY;
    // Texts and digits get their size from what they show, so none is written for them.
    if (!isText() && !takesPictures && !(kind->traits & counts))
        result.set("size",
            upright ? Value::list({size.height, size.width}) : Value::list({size.width, size.height}));
    // Comes after the copied fields and so replaces a rotation= of the layout.
    if (upright)
        result.set("rotation", 90);
    if (kind->traits & scrolls)
        result.set("inner", Value::list({inner.width, inner.height}));

    if (anchor)
        result.set("anchor", Value::list({anchor->x, anchor->y}));
    // A text that is replaced by a longer one grows away from the side at which it stands.
    const double growth = grows == Side::low ? 0 : grows == Side::centre ? 0.5 : 1;
    // The point by which a widget is held when no anchor= is given: the lower left corner for
    // panels and views, the growing side for texts, the middle for the rest. The outermost widget
    // gets no place, so a text there is held by its middle.
    const Point usual = kind->cornered ? Point{0, 0} : Point{isText() && !outermost ? growth : 0.5, 0.5};
    // Written only where it differs from the middle.
    if (isText() && !anchor && usual.x != 0.5)
        result.set("anchor", Value::list({usual.x, usual.y}));
    if (!outermost) {
        // x and y are the lower left corner, so the way to the anchor is added: at x = 100, 200
        // wide and held by the middle, the spot is 100 + 0.5 * 200 = 200. abs() is there because a
        // negative scale mirrors the widget but takes up the same room. move= is added to either
        // kind of spot.
        const Point hold = anchor.value_or(usual);
        const Point spot = at.value_or(
            Point{x + hold.x * size.width * std::abs(scaleX), y + hold.y * size.height * std::abs(scaleY)});
        result.set("at", Value::list({spot.x + shift.x, spot.y + shift.y}));
    }

    const Value below = Value::list();
    // Spaces have done their work in the layout and are passed over, together with anything inside
    // them.
    for (const auto& child : children)
        if (!child->kind->kind.empty())
            below.push(child->written(false));
    if (!below.empty())
        result.set("children", below);
    return result;
}

namespace widgets {

// Gives a key to words that have none, in the form of a Templates::Reader. Words with a key pass
// unchanged, so reading a line a second time does no harm. The order of the tests decides what a
// bare word means: quoted text, size, short word, colour, and only then a name. A widget called
// "top" or "gold" therefore needs name=.
std::vector<Word> pairs(const std::vector<Word>& words)
{
    std::vector<Word> result;
    bool named = false;
    for (Word word : words) {
        const auto brief = std::ranges::find(shorts, word.text, &Short::word);
        if (!word.key.empty()) {
            // is a pair already
        } else if (word.quoted)
            word.key = "caption";
        else if (isSize(word.text))
            word.key = "size";
        else if (brief != std::end(shorts)) {
            // The text is exchanged along with the key: "middle" becomes y=centre, "hidden"
            // becomes visible=false.
            word.key = brief->key;
            word.text = brief->text;
        } else if (style::hasColour(word.text))
            word.key = "colour";
        else if (named)
            fail(word.place,
                "there is no option \"" + word.text + "\", and the widget has a name already"
                    + suggestion(word.text, shortWords()));
        else {
            // The first word that is nothing else is the name. A second one is most likely a
            // mistyped option, so it fails with a suggestion from the short words.
            word.key = "name";
            named = true;
        }
        result.push_back(std::move(word));
    }
    return result;
}

}
