// Makes one widget of a layout after the other, field by field. What can be said of a widget in a layout file
// stands in the tables here; layout.h describes it.
#include <algorithm>
#include <array>
#include <cmath>
#include <span>

#include "engine/layouts/layout_reader.h"
#include "engine/widgets/bars.h"
#include "engine/widgets/button.h"
#include "engine/widgets/digits.h"
#include "engine/widgets/edit_box.h"
#include "engine/widgets/image.h"
#include "engine/widgets/page_view.h"
#include "engine/widgets/panel.h"
#include "engine/widgets/scroll_view.h"
#include "engine/widgets/slider.h"
#include "engine/widgets/text_label.h"

namespace layouts {

namespace {

// --- values

std::string textIn(const Value& value)
{
    // Numbers pass as well, so that a file may say "text": 5 without quotes.
    if (value.kind() != Value::Kind::text && value.kind() != Value::Kind::number)
        throw Expected{"a text"};
    return value.text();
}

int wholeIn(const Value& value)
{
    if (value.kind() != Value::Kind::number)
        throw Expected{"a number"};
    return value.integer();
}

Size sizeIn(const Value& value)
{
    const Vec2 pair = pairIn(value);
    // Zero is allowed, since a text's box uses it for a side that follows the text.
    if (pair.x < 0 || pair.y < 0)
        throw Expected{"a width and a height"};
    return {pair.x, pair.y};
}

struct Paint {
    Colour colour;
    int opacity;
};

// Takes "#rrggbb" or "#rrggbbaa". "#ff800040" gives red 255, green 128, blue 0 and opacity 64;
// without the last pair the opacity is 255.
Paint paintIn(const Value& value)
{
    const std::string text = value.text();
    // An empty text has no place 1, and substr() past the end would throw an exception that
    // readFields() doesn't catch; the minimum leads it to the complaint below instead.
    const bool digits = std::ranges::all_of(text.substr(std::min<std::size_t>(text.size(), 1)),
        [](char each) { return std::isxdigit(static_cast<unsigned char>(each)) != 0; });
    if (!text.starts_with('#') || !digits || (text.size() != 7 && text.size() != 9))
        throw Expected{"a colour such as \"#ff8000\""};
    // Needs the digit check above: std::stoi throws exceptions of its own for other characters,
    // and would accept a pair of which only the first is a digit.
    const auto part
        = [&](std::size_t at) { return std::uint8_t(std::stoi(text.substr(at, 2), nullptr, 16)); };
    return {{part(1), part(3), part(5)}, text.size() == 9 ? part(7) : 255};
}

Insets insetsIn(const Value& value)
{
    if (value.kind() != Value::Kind::list || value.size() != 4)
        throw Expected{"four numbers: left, bottom, right, top"};
    return {numberIn(value.at(1)), numberIn(value.at(2)), numberIn(value.at(3)), numberIn(value.at(4))};
}

// The name together with where it may be looked for: among the frames of sheets, among files, or
// in either.
struct Source {
    std::string name;
    From from;
};

Source sourceIn(const Value& value)
{
    if (value.kind() == Value::Kind::text)
        return {value.text(), From::either};
    // Exactly one field, so that an object with both "frame" and "file" is refused rather than one
    // of them being preferred.
    if (value.size() == 1 && value.has("frame"))
        return {textIn(value["frame"]), From::frame};
    if (value.size() == 1 && value.has("file"))
        return {textIn(value["file"]), From::file};
    throw Expected{"a picture: \"a.png\", {\"frame\": \"a.png\"} or {\"file\": \"a.png\"}"};
}

template <class Choice> struct Option {
    std::string_view name;
    Choice choice;
};

template <class Choice, std::size_t count>
Choice oneOf(const Value& value, const Option<Choice> (&options)[count])
{
    // Gathers the names while searching, so that a failure can list them: "middle" for a
    // horizontal alignment gives "one of left, centre, right".
    std::string all;
    for (const Option<Choice>& option : options) {
        if (value.kind() == Value::Kind::text && value.bytes() == option.name)
            return option.choice;
        all += (all.empty() ? "" : ", ") + std::string(option.name);
    }
    throw Expected{"one of " + all};
}

constexpr Option<AlignX> alignmentsX[]
    = {{"left", AlignX::left}, {"centre", AlignX::centre}, {"right", AlignX::right}};
constexpr Option<AlignY> alignmentsY[]
    = {{"top", AlignY::top}, {"centre", AlignY::centre}, {"bottom", AlignY::bottom}};
constexpr Option<ScrollDirection> directions[] = {{"vertical", ScrollDirection::vertical},
    {"horizontal", ScrollDirection::horizontal}, {"both", ScrollDirection::both}};
constexpr Option<InputMode> modes[] = {{"any", InputMode::any}, {"email", InputMode::email},
    {"phone", InputMode::phone}, {"number", InputMode::number}};

// --- widgets

// One widget while it is being made. Its text is laid out once, when all that is said of it is known.
struct Making {
    // Style, text and box are gathered here first and reach the node in the recipe's finish step.
    // The two optionals tell an absent field from an empty one, which finishCaption() depends on.
    std::shared_ptr<Node> node;
    TextStyle style = {};
    std::optional<std::string> text = {};
    std::optional<Size> box = {};

    Widget& widget() const { return static_cast<Widget&>(*node); }
    // Neither cast is checked. They hold because a recipe pairs the node it makes with tables for
    // that kind; a table in the wrong recipe would be undefined behaviour.
    template <class Kind> Kind& as() const { return static_cast<Kind&>(*node); }
};

// One field's name and the function that applies it. A function throws Expected when the value
// doesn't fit, and readFields() turns that into a log line. Lambdas here must capture nothing, or
// they wouldn't convert to plain function pointers.
struct Field {
    std::string_view name;
    void (*read)(Making&, const Value&);
};
using Fields = std::span<const Field>;

// Applied to every kind, before the tables of its recipe. Only the colour part of "colour" is
// used; an alpha is accepted but has no effect, as "opacity" is a field of its own.
constexpr Field nodeFields[] = {
    {"name", [](Making& made, const Value& value) { made.node->setName(textIn(value)); }},
    {"tag", [](Making& made, const Value& value) { made.node->setTag(wholeIn(value)); }},
    {"z", [](Making& made, const Value& value) { made.node->setZ(wholeIn(value)); }},
    {"at", [](Making& made, const Value& value) { made.node->setPosition(pairIn(value)); }},
    {"anchor", [](Making& made, const Value& value) { made.node->setAnchor(pairIn(value)); }},
    {"rotation", [](Making& made, const Value& value) { made.node->setRotation(numberIn(value)); }},
    {"scale",
        [](Making& made, const Value& value) {
            // A single number scales both directions; a list gives each its own, so that [1, -1]
            // mirrors.
            const Vec2 scale
                = value.kind() == Value::Kind::list ? pairIn(value) : Vec2{numberIn(value), numberIn(value)};
            made.node->setScale(scale.x, scale.y);
        }},
    {"flip",
        [](Making& made, const Value& value) {
            made.node->setFlipped(truthIn(value.at(1)), truthIn(value.at(2)));
        }},
    {"visible", [](Making& made, const Value& value) { made.node->setVisible(truthIn(value)); }},
    {"opacity", [](Making& made, const Value& value) { made.node->setOpacity(wholeIn(value)); }},
    {"colour", [](Making& made, const Value& value) { made.node->setTint(paintIn(value).colour); }},
    {"passOpacity", [](Making& made, const Value& value) { made.node->passOpacity(truthIn(value)); }},
    {"passTint", [](Making& made, const Value& value) { made.node->passTint(truthIn(value)); }},
};

constexpr Field widgetFields[] = {
    {"size", [](Making& made, const Value& value) { made.widget().setSize(sizeIn(value)); }},
    {"enabled", [](Making& made, const Value& value) { made.widget().setEnabled(truthIn(value)); }},
    {"touch", [](Making& made, const Value& value) { made.widget().setTouchable(truthIn(value)); }},
};

// These write to the style and text of the Making and must not touch its node: runIn() uses the
// same table with a null node.
constexpr Field styleFields[] = {
    {"font", [](Making& made, const Value& value) { made.style.font = textIn(value); }},
    {"fontSize", [](Making& made, const Value& value) { made.style.size = numberIn(value); }},
    {"textColour", [](Making& made, const Value& value) { made.style.colour = paintIn(value).colour; }},
    {"align",
        [](Making& made, const Value& value) {
            // The horizontal word is applied before the vertical one is looked at, so a wrong
            // second word leaves the first in force.
            made.style.alignX = oneOf(value.at(1), alignmentsX);
            made.style.alignY = oneOf(value.at(2), alignmentsY);
        }},
    {"outline",
        [](Making& made, const Value& value) {
            // The colour goes first. When it is wrong, the width is left as it was, and no outline
            // appears in a colour that the file didn't ask for.
            made.style.outlineColour = paintIn(value.at(2)).colour;
            made.style.outline = numberIn(value.at(1));
        }},
    {"shadow",
        [](Making& made, const Value& value) {
            // In the same order as the outline: a wrong colour means that the offset isn't set
            // either.
            made.style.shadowColour = paintIn(value.at(3)).colour;
            made.style.shadow = Vec2{numberIn(value.at(1)), numberIn(value.at(2))};
        }},
    {"text", [](Making& made, const Value& value) { made.text = textIn(value); }},
};

constexpr Field boxField[] = {{"box", [](Making& made, const Value& value) { made.box = sizeIn(value); }}};

// Fills the same text as "text" does. Its table stands after styleFields in the recipe, so the
// placeholder wins when a file has both.
constexpr Field placeholderField[]
    = {{"placeholder", [](Making& made, const Value& value) { made.text = textIn(value); }}};

// Shows a missing picture's substitute or nothing; the log has said so by then.
template <class Kind, bool (Kind::*show)(std::string_view, From) = &Kind::setPicture>
void showPicture(Making& made, const Value& value)
{
    // Throws before the setter is called, so a malformed picture leaves the widget as it was.
    // Kinds whose setter has another name pass it as the second template argument, as check boxes
    // do with setMark.
    const Source source = sourceIn(value);
    (made.as<Kind>().*show)(source.name, source.from);
}

// The state is a template argument because a Field holds a plain function, which has no room for
// it.
template <Button::State state> void showState(Making& made, const Value& value)
{
    const Source source = sourceIn(value);
    made.as<Button>().setPicture(state, source.name, source.from);
}

template <class Kind> void sliceNine(Making& made, const Value& value)
{
    made.as<Kind>().setInsets(insetsIn(value));
}

template <class Kind> void showPercent(Making& made, const Value& value)
{
    made.as<Kind>().setPercent(numberIn(value));
}

// Scroll views and page views use this table too, so both have to derive from Panel for the casts
// to hold.
constexpr Field panelFields[] = {
    {"picture", showPicture<Panel>},
    {"insets", sliceNine<Panel>},
    {"fill",
        [](Making& made, const Value& value) {
            // A fill without an alpha is opaque, with 255.
            const Paint paint = paintIn(value);
            made.as<Panel>().setFill(paint.colour, paint.opacity);
        }},
    {"clip", [](Making& made, const Value& value) { made.as<Panel>().setClipping(truthIn(value)); }},
};

constexpr Field scrollFields[] = {
    {"direction",
        [](Making& made, const Value& value) {
            made.as<ScrollView>().setDirection(oneOf(value, directions));
        }},
    {"inner", [](Making& made, const Value& value) { made.as<ScrollView>().setInnerSize(sizeIn(value)); }},
    {"bounce", [](Making& made, const Value& value) { made.as<ScrollView>().setBounce(truthIn(value)); }},
    {"inertia", [](Making& made, const Value& value) { made.as<ScrollView>().setInertia(truthIn(value)); }},
};

constexpr Field imageFields[] = {{"picture", showPicture<Image>}, {"insets", sliceNine<Image>}};

// Serves check boxes as well, whose recipe adds their own fields behind these.
constexpr Field buttonFields[] = {
    {"picture", showState<Button::State::normal>},
    {"pressed", showState<Button::State::pressed>},
    {"disabled", showState<Button::State::disabled>},
    {"insets", sliceNine<Button>},
    {"highlighted",
        [](Making& made, const Value& value) { made.as<Button>().setHighlighted(truthIn(value)); }},
};

constexpr Field checkBoxFields[] = {
    {"mark", showPicture<CheckBox, &CheckBox::setMark>},
    {"checked", [](Making& made, const Value& value) { made.as<CheckBox>().setChecked(truthIn(value)); }},
};

// Here "placeholder" goes straight to the box, since the text of the Making is what the box
// contains.
constexpr Field editBoxFields[] = {
    {"picture", showPicture<EditBox, &EditBox::setBackground>},
    {"insets", sliceNine<EditBox>},
    {"placeholder",
        [](Making& made, const Value& value) { made.as<EditBox>().setPlaceholder(textIn(value)); }},
    {"maxLength", [](Making& made, const Value& value) { made.as<EditBox>().setMaxLength(wholeIn(value)); }},
    {"password", [](Making& made, const Value& value) { made.as<EditBox>().setPassword(truthIn(value)); }},
    {"mode", [](Making& made, const Value& value) { made.as<EditBox>().setMode(oneOf(value, modes)); }},
};

constexpr Field digitsFields[] = {
    {"strip",
        [](Making& made, const Value& value) {
            const Source source = sourceIn(value["picture"]);
            const std::string first = value["first"].text("0");
            // Counts bytes, so a character outside ASCII is refused, being longer than one byte in
            // UTF-8.
            if (first.size() != 1)
                throw Expected{"one character as the first"};
            const Size digit = sizeIn(value["digit"]);
            // sizeIn() lets 0 through, so the lower limit is checked here. The strip is set only
            // after every part has passed; one wrong part leaves the widget without it.
            if (digit.width < 1 || digit.height < 1)
                throw Expected{"digits of at least one point"};
            made.as<Digits>().setStrip({source.name, source.from, digit, first[0]});
        }},
    {"text", [](Making& made, const Value& value) { made.as<Digits>().setText(textIn(value)); }},
};

constexpr Field loadingBarFields[] = {
    {"picture", showPicture<LoadingBar>},
    {"insets", sliceNine<LoadingBar>},
    {"percent", showPercent<LoadingBar>},
};

constexpr Field progressFields[] = {
    {"picture", showPicture<Progress>},
    {"percent", showPercent<Progress>},
    {"radial",
        [](Making& made, const Value& value) {
            made.as<Progress>().setWay(truthIn(value) ? Progress::Way::radial : Progress::Way::upward);
        }},
    {"reverse", [](Making& made, const Value& value) { made.as<Progress>().setReversed(truthIn(value)); }},
};

constexpr Field sliderFields[] = {
    {"bar", showPicture<Slider, &Slider::setBar>},
    {"knob", showPicture<Slider, &Slider::setKnob>},
    {"insets", [](Making& made, const Value& value) { made.as<Slider>().setBarInsets(insetsIn(value)); }},
    {"knobInsets",
        [](Making& made, const Value& value) { made.as<Slider>().setKnobInsets(insetsIn(value)); }},
    {"percent", showPercent<Slider>},
};

// Reads a run with the style fields of a text. An unknown field throws here, where in a widget it
// would only be logged.
TextRun runIn(const Value& value)
{
    // There is no node: a run ends up as text and style alone.
    Making run{nullptr};
    for (const auto& [name, content] : value.fields()) {
        const auto field = std::ranges::find(styleFields, name, &Field::name);
        if (field == std::end(styleFields))
            throw Expected{"runs without \"" + std::string(name) + "\""};
        field->read(run, content);
    }
    return {run.text.value_or(""), run.style};
}

constexpr Field richTextFields[] = {
    {"runs",
        [](Making& made, const Value& value) {
            // Gathered completely before they are set. One wrong run throws out of the loop, and
            // the widget gets none of them.
            std::vector<TextRun> runs;
            for (const Value& run : value)
                runs.push_back(runIn(run));
            made.as<RichText>().setRuns(std::move(runs));
        }},
    {"box", [](Making& made, const Value& value) { made.as<RichText>().setBox(sizeIn(value)); }},
    {"size", [](Making& made, const Value& value) { made.as<RichText>().setBox(sizeIn(value)); }},
};

// --- kinds

void finishText(Making& made)
{
    // Style and box go in before the text. A widget without any "text" still gets an empty one,
    // unlike a button's caption.
    auto& text = made.as<TextLabel>();
    text.setStyle(made.style);
    if (made.box)
        text.setBox(*made.box);
    text.setText(made.text.value_or(""));
}

void finishCaption(Making& made)
{
    // Without a text the caption isn't touched, and a font, colour or box given for it has no
    // effect.
    if (!made.text)
        return;
    TextLabel& caption = made.as<Button>().caption();
    caption.setStyle(made.style);
    if (made.box)
        caption.setBox(*made.box);
    caption.setText(*made.text);
}

void finishEditBox(Making& made)
{
    auto& box = made.as<EditBox>();
    box.setStyle(made.style);
    // The length limit, password and mode are set by now, because finishing comes after all the
    // tables.
    box.setText(made.text.value_or(""));
}

// The default step, so that build() can call finish without asking whether there is one.
void nothingToFinish(Making&) { }

// Gives each kind a function of the one signature that a Recipe can hold.
template <class Kind> std::shared_ptr<Node> make()
{
    return std::make_shared<Kind>();
}

// How one kind is made: create the node, apply the tables in order, then finish. A new kind of
// widget needs a line in the list below and tables for its fields.
struct Recipe {
    std::string_view name;
    std::shared_ptr<Node> (*make)();
    // Places that a recipe doesn't fill are empty spans, which the loops pass over.
    std::array<Fields, 4> fields; // beside those of every node; in the order in which they are applied
    void (*finish)(Making&) = nothingToFinish;
};

// Found by name, so the order of the lines is free, but the order of tables within one isn't: a
// later table overrides an earlier one that sets the same thing. A check box fills all four
// places, so a fifth table would need a larger array.
const std::array recipes{
    Recipe{"widget", make<Widget>, {widgetFields}},
    Recipe{"panel", make<Panel>, {widgetFields, panelFields}},
    Recipe{"scrollView", make<ScrollView>, {widgetFields, panelFields, scrollFields}},
    Recipe{"pageView", make<PageView>, {widgetFields, panelFields}},
    Recipe{"image", make<Image>, {widgetFields, imageFields}},
    Recipe{"button", make<Button>, {widgetFields, buttonFields, styleFields, boxField}, finishCaption},
    Recipe{
        "checkBox", make<CheckBox>, {widgetFields, buttonFields, styleFields, checkBoxFields}, finishCaption},
    Recipe{"text", make<TextLabel>, {widgetFields, styleFields, boxField}, finishText},
    Recipe{"textField", make<TextField>, {widgetFields, styleFields, boxField, placeholderField}, finishText},
    Recipe{"editBox", make<EditBox>, {widgetFields, styleFields, editBoxFields}, finishEditBox},
    Recipe{"digits", make<Digits>, {widgetFields, digitsFields}},
    Recipe{"loadingBar", make<LoadingBar>, {widgetFields, loadingBarFields}},
    Recipe{"progress", make<Progress>, {widgetFields, progressFields}},
    Recipe{"slider", make<Slider>, {widgetFields, sliderFields}},
    Recipe{"richText", make<RichText>, {richTextFields}},
};

std::string placeOf(const Value& widget)
{
    // Begins each complaint, such as "Panel_Mail" or "a nameless button"; one without a kind is "a
    // nameless widget".
    return widget.has("name") ? widget["name"].text() : "a nameless " + widget["kind"].text("widget");
}

bool knows(const Recipe& recipe, std::string_view field)
{
    const auto holds
        = [field](Fields fields) { return std::ranges::find(fields, field, &Field::name) != fields.end(); };
    // The first three stand in no table: build() handles the kind and the children, and "wider"
    // has been worked into the numbers when the file was read.
    return field == "kind" || field == "children" || field == "wider" || holds(nodeFields)
        || std::ranges::any_of(recipe.fields, holds);
}

void readFields(Making& made, Fields fields, const Value& widget, const Complaint& complain)
{
    // Goes through the table rather than the file, so the order of fields in the JSON doesn't
    // matter.
    for (const Field& field : fields) {
        const Value value = widget[field.name];
        // An absent field leaves the node's own default.
        if (value.isNone())
            continue;
        // Caught for each field, so that a wrong one costs only itself. A negative width logs
        // "Panel_Mail.size: expected a width and a height", and the next field is read.
        try {
            field.read(made, value);
        } catch (const Expected& expected) {
            complain(placeOf(widget) + "." + std::string(field.name) + ": expected " + expected.what);
        }
    }
}

}

double numberIn(const Value& value)
{
    constexpr double highest = 1e6; // points, percent, degrees; drawing and counting can rely on it
    // The limit holds for both signs, and a million itself still passes.
    if (value.kind() != Value::Kind::number || std::abs(value.number()) > highest)
        throw Expected{"a number, at most a million"};
    return value.number();
}

bool truthIn(const Value& value)
{
    if (value.kind() != Value::Kind::boolean)
        throw Expected{"true or false"};
    return value.truth();
}

Vec2 pairIn(const Value& value)
{
    // Exactly two: a third number is refused, not ignored.
    if (value.kind() != Value::Kind::list || value.size() != 2)
        throw Expected{"two numbers"};
    return {numberIn(value.at(1)), numberIn(value.at(2))};
}

// Makes a widget and, by calling itself, everything below it. An unknown kind gives null after a
// complaint, and its children aren't looked at.
std::shared_ptr<Node> build(const Value& widget, const Complaint& complain)
{
    const std::string kind = widget["kind"].text();
    const auto recipe = std::ranges::find(recipes, kind, &Recipe::name);
    if (recipe == recipes.end()) {
        complain(placeOf(widget) + ".kind: expected a kind of widget, not \"" + kind + "\"");
        return nullptr;
    }
    // Only names are checked here, against the tables of this kind; the values are judged while
    // they are applied.
    for (const auto& [field, value] : widget.fields())
        if (!knows(*recipe, field))
            complain(placeOf(widget) + "." + std::string(field) + ": unknown field");

    Making made{recipe->make()};
    // The general fields come first, so that the tables of the kind can build on them or override
    // them.
    readFields(made, nodeFields, widget, complain);
    for (const Fields fields : recipe->fields)
        readFields(made, fields, widget, complain);
    // The text is complete only now that every table has been read; children are added to a
    // finished widget.
    recipe->finish(made);
    // Null unless this is a page view, whose children become pages through addPage() instead of
    // plain children.
    auto* const pages = dynamic_cast<PageView*>(made.node.get());
    for (const Value& child : widget["children"]) {
        auto node = build(child, complain);
        if (node && pages)
            pages->addPage(std::move(node));
        else
            made.node->add(std::move(node));
    }
    return made.node;
}

}
