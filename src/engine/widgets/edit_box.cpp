/*
 * Edits a single line of text: typed, pasted and composed input, key presses and touches change
 * content, unfinished or caret, and show() then lays the line out for draw(). The caret and the
 * arguments of erase() count characters, while the strings are cut at byte offsets that text::sub
 * yields just before the change. beginInput() takes the text focus from the stage and endInput()
 * gives it up, with the tidying left to focusLost(). Changes by the user pass through edited(),
 * which calls the change handler; setText() goes round it.
 */
#include "engine/widgets/edit_box.h"

#include <algorithm>
#include <vector>

#include <SDL_keycode.h>

#include "core/log.h"
#include "core/text.h"
#include "engine/texts/fonts.h"

namespace {

constexpr double margin = 10;      // between the border and the text
constexpr double caretWidth = 2;   // points
constexpr double caretBlink = 0.5; // seconds
constexpr std::string_view mask = "•";

// Goes depth first, a box before its children; goToNext() walks the boxes in this order.
void listBoxes(Node& tree, std::vector<EditBox*>& found)
{
    if (auto* const box = dynamic_cast<EditBox*>(&tree))
        found.push_back(box);
    for (const auto& child : tree.children())
        listBoxes(*child, found);
}

// In their order on the screen, those that a finger could press.
std::vector<EditBox*> boxesInReach(Node& anywhere)
{
    Node* screen = &anywhere;
    while (screen->parent())
        screen = screen->parent();
    std::vector<EditBox*> boxes;
    listBoxes(*screen, boxes);
    std::erase_if(boxes, [](const EditBox* box) { return !box->isInReach(); });
    return boxes;
}

bool isControl(char byte)
{
    // Where char is signed, the bytes of characters beyond ASCII are negative. Without the first
    // test they would count as control characters and be erased.
    return (byte >= 0 && byte < ' ') || byte == 127;
}

}

EditBox::EditBox(Size size, std::string_view picture)
{
    setSize(size);
    setTouchable(true);
    look.size = 22;
    if (!picture.empty())
        setBackground(picture);
    show();
}

void EditBox::setText(std::string_view text)
{
    content = text;
    // Otherwise the half-composed text would still be drawn, now at the end of the new content.
    unfinished.clear();
    caret = text::length(content);
    show();
}

void EditBox::setStyle(const TextStyle& style)
{
    look = style;
    // The caret, the scrolling and characterAt() all measure from the left edge of the text.
    look.alignX = AlignX::left;
    show();
}

void EditBox::setPlaceholder(std::string_view text)
{
    placeholder = text;
    show();
}

void EditBox::setPlaceholderColour(Colour colour)
{
    placeholderColour = colour;
    show();
}

void EditBox::setMaxLength(int characters)
{
    // Limits only what typed() adds: content that is longer already stays as it is, and setText()
    // isn't cut.
    longest = characters;
}

void EditBox::setPassword(bool on)
{
    password = on;
    show();
}

bool EditBox::setBackground(std::string_view picture, From from)
{
    const bool found = background.load(picture, from);
    changed();
    return found;
}

void EditBox::setInsets(std::optional<Insets> insets)
{
    borders = insets;
    changed();
}

void EditBox::onChange(std::function<void(const std::string&)> handler)
{
    changeHandler = std::move(handler);
}

void EditBox::onReturn(std::function<void(const std::string&)> handler)
{
    returnHandler = std::move(handler);
}

void EditBox::onConfirm(std::function<void()> handler)
{
    confirmHandler = std::move(handler);
}

void EditBox::beginInput()
{
    // A touch in a box that has the focus already must only move the caret, not start a second
    // round of blinking.
    if (typing())
        return;
    // Has to come before show(), which scrolls to the caret only while typing() is true.
    stage::focusText(*this);
    caretShown = true;
    blinking.cancel();
    blinking = every(caretBlink, [this] {
        caretShown = !caretShown;
        changed();
    });
    show();
}

void EditBox::endInput()
{
    stage::endText(*this);
}

void EditBox::onExit()
{
    Widget::onExit();
    endInput();
}

void EditBox::touched(TouchEvent event, const Touch& touch)
{
    if (event != TouchEvent::ended)
        return;
    beginInput();
    // Undoes the shift that draw() gives the text: with scrolled at 30, a touch at x = 60 lies 60
    // - 10 + 30 = 80 points into the line.
    moveCaret(characterAt(ownPoint(touch.point).x - margin + scrolled));
}

void EditBox::typed(std::string_view text)
{
    std::string line(text); // what is pasted may have line ends and tabs, which wouldn't be seen
    std::erase_if(line, isControl);
    const std::size_t length = text::length(content);
    // With longest 10 and 7 characters present, 3 more fit, and of a longer input the first 3 are
    // taken. Content beyond the limit gives 0, not a negative number that would turn huge as
    // size_t.
    const std::size_t room
        = longest > 0 ? std::size_t(std::max(0, longest - int(length))) : std::string::npos;
    // The minimum also replaces npos by the real length before the cast, which would make it -1.
    // The view points into line, so line has to outlive the insertion.
    const std::string_view added = text::sub(line, 1, std::ptrdiff_t(std::min(room, text::length(line))));
    unfinished.clear();
    if (added.empty())
        return show();
    // The size of the first caret characters is the byte offset: after "äb" the caret is 2, the
    // offset 3 in UTF-8.
    content.insert(text::sub(content, 1, std::ptrdiff_t(caret)).size(), added);
    caret += text::length(added);
    edited();
}

// Blanks often come along with an address, a password or a code. Beside other text they may be meant.
void EditBox::pasted(std::string_view text)
{
    typed(content.empty() ? text::trim(text) : text);
}

void EditBox::composing(std::string_view text)
{
    // Masked here already, so that show() and drawCaret() can use it as it is. It stays out of
    // content, and the handlers don't hear of it.
    unfinished = masked(text);
    show();
}

void EditBox::erase(std::size_t first, std::size_t last)
{
    // Takes the characters from first up to, but not including, last. Delete at the end of the
    // line asks for one character too many and so does nothing.
    if (first >= last || last > text::length(content))
        return;
    const std::size_t begin = text::sub(content, 1, std::ptrdiff_t(first)).size();
    const std::size_t end = text::sub(content, 1, std::ptrdiff_t(last)).size();
    content.erase(begin, end - begin);
    // Right for both keys: Backspace at 3 erases 2 to 3 and leaves the caret at 2, Delete at 3
    // erases 3 to 4 and leaves it at 3.
    caret = first;
    edited();
}

// The handlers of the box that is left may cover the next one, or take it away.
void EditBox::goToNext(bool back)
{
    std::vector<EditBox*> boxes = boxesInReach(*this);
    if (back)
        std::ranges::reverse(boxes);
    const auto own = std::ranges::find(boxes, this);
    if (own == boxes.end() || boxes.size() < 2)
        return;
    // After the last box comes the first; going back is the same walk through the reversed list.
    EditBox* const next = own + 1 == boxes.end() ? boxes.front() : *(own + 1);
    endInput();
    const std::vector<EditBox*> left = boxesInReach(*this);
    // Compares only the pointer with a fresh list, since next may be gone by now; it is used only
    // once it has been found there.
    if (std::ranges::find(left, next) == left.end())
        return;
    next->beginInput();
    next->moveCaret(std::string::npos);
}

void EditBox::keyPressed(int key, bool shift)
{
    switch (key) {
    case SDLK_BACKSPACE:
        // The caret is unsigned, so at 0 the subtraction would wrap to a huge number. Moving right
        // needs no such test, as moveCaret() clamps.
        return caret > 0 ? erase(caret - 1, caret) : void();
    case SDLK_DELETE:
        return erase(caret, caret + 1);
    case SDLK_LEFT:
        return moveCaret(caret > 0 ? caret - 1 : 0);
    case SDLK_RIGHT:
        return moveCaret(caret + 1);
    case SDLK_HOME:
        return moveCaret(0);
    case SDLK_END:
        return moveCaret(std::string::npos);
    case SDLK_TAB:
        return goToNext(shift);
    case SDLK_RETURN:
    case SDLK_KP_ENTER:
        return confirm();
    default:
        return;
    }
}

// The handlers may close the screen.
void EditBox::confirm()
{
    endInput();
    // The copy keeps the function alive while it runs, even if it sets another handler.
    if (const auto handler = confirmHandler)
        errors::guard("edit box " + name(), handler);
}

void EditBox::moveCaret(std::size_t to)
{
    caret = std::min(to, text::length(content));
    // Shown at once, so that a moving caret isn't lost in the dark half of its blinking.
    caretShown = true;
    show();
}

void EditBox::edited()
{
    // Laid out before the handler runs. The handler may call setText() without being called again
    // for it.
    show();
    if (const auto handler = changeHandler)
        errors::guard("edit box " + name(), [&] { handler(content); });
}

void EditBox::focusLost()
{
    blinking.cancel();
    caretShown = false;
    scrolled = 0;
    // What was still being composed is dropped; the return handler gets only the finished content.
    unfinished.clear();
    show();
    if (const auto handler = returnHandler)
        errors::guard("edit box " + name(), [&] { handler(content); });
}

Rect EditBox::textArea() const
{
    return toScreen().bounds({{}, size()});
}

std::string EditBox::masked(std::string_view text) const
{
    if (!password)
        return std::string(text);
    std::string stars;
    // One mask for each character keeps the caret's count valid, but the byte lengths differ.
    // Offsets from content don't fit the masked text.
    for (std::size_t i = text::length(text); i > 0; --i)
        stars += mask;
    return stars;
}

double EditBox::widthOf(std::string_view text) const
{
    return fonts::textWidth(text, look.font, look.size);
}

std::size_t EditBox::characterAt(double x) const
{
    const std::string line = masked(content);
    const std::size_t length = text::length(line);
    double left = 0;
    for (std::size_t before = 0; before < length; ++before) {
        const double width = widthOf(text::sub(line, std::ptrdiff_t(before + 1), std::ptrdiff_t(before + 1)));
        // The nearer edge wins: with characters 10 wide, x = 14 gives 1 and x = 16 gives 2. Left
        // of the text it is 0, right of it the length.
        if (x < left + width / 2)
            return before;
        left += width;
    }
    return length;
}

std::string EditBox::beforeCaret() const
{
    return masked(text::sub(content, 1, std::ptrdiff_t(caret)));
}

void EditBox::show()
{
    const std::string before = beforeCaret();
    // What stands before the caret is masked in the same way, so it is a prefix of the whole
    // masked line and its byte size is the place to cut.
    const std::string after = masked(content).substr(before.size());
    const bool empty = content.empty() && unfinished.empty();
    TextStyle style = look;
    if (empty)
        style.colour = placeholderColour;
    shown.setStyle(style);
    shown.setText(empty ? placeholder : before + unfinished + after);

    const double room = size().width - 2 * margin - caretWidth;
    const double x = widthOf(before + unfinished);
    // Moves no further than the caret needs. In a box 200 wide room is 178: a caret at 250 scrolls
    // the text to 72, and going back to 40 brings it to 40.
    scrolled = typing() ? std::clamp(scrolled, std::max(0.0, x - room), x) : 0;
    changed();
}

void EditBox::draw(Painter& painter)
{
    const auto [width, height] = size();
    if (background)
        background.draw(painter, {{}, {width, height}}, borders);

    // The clip is wider than the text area by the caret's width on both sides: in a box 200 wide
    // it spans 8 to 192, the text area 10 to 190.
    constexpr double border = margin - caretWidth;
    painter.pushClip(Rect{{border, 0}, {width - 2 * border, height}}.corners());
    const Look whole = painter.look();
    Look moved = whole;
    const double bottom = (height - shown.size().height) / 2;
    moved.place = whole.place.shifted({margin - scrolled, bottom});
    painter.setLook(moved);
    shown.draw(painter);
    if (typing())
        drawCaret(painter);
    // The shift is for the text and caret alone; whatever is painted next needs the former look
    // and clip.
    painter.setLook(whole);
    painter.popClip();
}

// With a line below what the input method still works on.
void EditBox::drawCaret(Painter& painter) const
{
    // Measured from the start of the text, as draw() has already shifted the painter.
    const double start = widthOf(beforeCaret()), x = start + widthOf(unfinished);
    const double lineHeight = shown.size().height;
    if (!unfinished.empty())
        painter.fill(Rect{{start, 1}, {x - start, 1}}.corners(), look.colour, 255);
    if (caretShown)
        painter.fill(Rect{{x, lineHeight * 0.1}, {caretWidth, lineHeight * 0.8}}.corners(), look.colour, 255);
}

std::shared_ptr<Node> EditBox::copy() const
{
    auto twin = std::make_shared<EditBox>(size());
    copyWidgetTo(*twin);
    twin->content = content;
    twin->placeholder = placeholder;
    twin->longest = longest;
    twin->password = password;
    twin->inputMode = inputMode;
    twin->look = look;
    twin->placeholderColour = placeholderColour;
    twin->background = background;
    twin->borders = borders;
    twin->caret = caret;
    // Comes last because it lays out from the fields set above. The three handlers aren't handed
    // on.
    twin->show();
    return twin;
}
