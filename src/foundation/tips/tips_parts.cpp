/*
 * Fills a borrowed panel with the texts and pictures of a tooltip. Construction makes the hint at
 * the foot; open then fixes the panel's size and hangs in the frame and the title bar, which the
 * other methods measure from or write on, so it has to come before them. Texts pass through put,
 * which gives them font, colour and an anchor at the left, so a label's x plus its width is its
 * right edge.
 */
#include "foundation/tips/tips_parts.h"

#include <algorithm>

#include "foundation/device/game_config.h"
#include "foundation/icons/icon_manager.h"

namespace {

constexpr double fontSize = 21;
constexpr double frameMargin = 8; // so far the frame lies around a tooltip, whose texts reach to its edges
constexpr double hintMargin = 7;  // left and right of it together
constexpr Vec2 hintPlace{5, 14};
constexpr double captionGap = 5; // at least, before the value
constexpr double titleBelow = 35, titleHeight = 25, titleGap = 8;
constexpr double paragraphLeft = 12, paragraphMargins = 20; // the margins: both sides together
constexpr double paragraphHeight = 120;

double beside(const TextLabel& caption, double column)
{
    // A caption at 12 that is 60 wide pushes a value from column 70 to 77, so long captions aren't
    // overwritten.
    return std::max(column, caption.position().x + caption.size().width + captionGap);
}

}

namespace tips_layer {

std::shared_ptr<Panel> createFrame(Size size)
{
    auto frame = std::make_shared<Panel>(size);
    frame->setPicture(framePicture);
    frame->setInsets(Insets{});
    return frame;
}

Tip::Tip(Panel& filled)
    : panel(filled)
    , hint(put(filled, hintPlace, "", hintColour))
{
    hint.setName("Text");
}

void Tip::open(Size size)
{
    panel.setSize(size);
    // For 260x150 the frame is 276x166 at (-8, -8), behind the content at z -1.
    const auto frame = createFrame({size.width + 2 * frameMargin, size.height + 2 * frameMargin});
    frame->setPosition(-frameMargin, -frameMargin);
    panel.add(frame, -1);
    titleBar = std::make_shared<Panel>(Size{size.width, titleHeight});
    titleBar->setPicture("Figure-Property-Background-ip.png");
    titleBar->setInsets(Insets{});
    titleBar->setPosition(0, size.height - titleBelow);
    panel.add(titleBar);
}

void Tip::open(double height, std::string_view text)
{
    // The width is taken from the hint, so its text has to be set before.
    hint.setText(text);
    open({hint.size().width + hintMargin, height});
}

void Tip::title(Columns columns, std::string_view caption, const Value& value, Colour colour)
{
    // Titles can be set in parts. If the first ends at 62, titleEnd is 70; a next part with
    // columns 60 and 120 is moved by 10, to 70 and 130.
    const double moved = std::max(titleEnd - columns.caption, 0.0);
    const TextLabel* last
        = &put(*titleBar, {columns.caption + moved, titleHeight / 2}, caption, captionColour);
    if (!value.isNone())
        last = &put(*titleBar, {beside(*last, columns.value + moved), titleHeight / 2}, value.text(), colour);
    titleEnd = last->position().x + last->size().width + titleGap;
}

void Tip::line(double below, Columns columns, std::string_view caption, const Value& value, Colour colour)
{
    const double y = panel.size().height - below;
    const TextLabel& before = put(panel, {columns.caption, y}, caption, captionColour);
    if (!value.isNone())
        put(panel, {beside(before, columns.value), y}, value.text(), colour);
}

void Tip::paragraph(double top, std::string_view text)
{
    TextLabel& label = put(panel, {paragraphLeft, top}, text, valueColour);
    // Held by its upper left corner, so the text runs down from `top`.
    label.setAnchor({0, 1});
    label.setBox({panel.size().width - paragraphMargins, paragraphHeight});
}

void Tip::image(double below, double x, const std::shared_ptr<Widget>& picture)
{
    picture->setPosition(x, panel.size().height - below);
    panel.add(picture);
}

TextLabel& Tip::put(Node& on, Vec2 place, std::string_view text, Colour colour)
{
    auto& label = on.make<TextLabel>(
        text, TextStyle{.font = std::string(game_config::GAME_FONT), .size = fontSize, .colour = colour});
    if (colour != captionColour && colour != valueColour)
        IconManager::colourName(label, colour); // it tells how good the thing is
    label.setAnchor({0, 0.5});
    label.setPosition(place);
    return label;
}

}
