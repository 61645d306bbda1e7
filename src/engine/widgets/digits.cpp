/*
 * Draws a text from equal cells of one picture, finding each cell by the distance of the
 * character's code from the first one's. Measuring and drawing both ask placeOf(), so the width
 * matches what is drawn, and a new strip or text must be measured again.
 */
#include "engine/widgets/digits.h"

#include <algorithm>

Digits::Digits(const Strip& strip, std::string_view text)
{
    setStrip(strip);
    setText(text);
}

bool Digits::setStrip(const Strip& strip)
{
    if (!skin.load(strip.picture, strip.from))
        return false;
    character = strip.character;
    first = strip.first;
    measure();
    return true;
}

void Digits::setText(std::string_view text)
{
    if (text == content)
        return;
    content = text;
    measure();
}

int Digits::columns() const
{
    // The 0.01 absorbs rounding: 9.995 cells count as 10. Without a width there are no columns, so
    // placeOf() finds nothing and draw() never divides by zero.
    return character.width > 0 ? int(skin.size().width / character.width + 0.01) : 0;
}

// Counted through the strip's rows, the upper one first.
std::optional<int> Digits::placeOf(char wanted) const
{
    const int rows = character.height > 0 ? int(skin.size().height / character.height + 0.01) : 0;
    const int place = static_cast<unsigned char>(wanted) - static_cast<unsigned char>(first);
    if (place < 0 || place >= columns() * std::max(rows, 1))
        return std::nullopt;
    return place;
}

void Digits::measure()
{
    const auto shown = std::count_if(
        content.begin(), content.end(), [this](char each) { return placeOf(each).has_value(); });
    // Goes to Node directly, because setSize() does nothing here.
    Node::setSize({double(shown) * character.width, character.height});
    changed();
}

void Digits::draw(Painter& painter)
{
    double x = 0;
    for (const char each : content) {
        const auto place = placeOf(each);
        if (!place)
            continue;
        const double left = *place % columns() * character.width;
        // Rows count from the top while y runs up: with 5 columns and cells 20 high in a picture
        // 40 high, place 7 is column 2 with its top at 20.
        const double top = skin.size().height - *place / columns() * character.height;
        skin.drawPart(painter, {{left, top - character.height}, character}, {{x, 0}, character});
        x += character.width;
    }
}

std::shared_ptr<Node> Digits::copy() const
{
    auto twin = std::make_shared<Digits>();
    copyWidgetTo(*twin);
    twin->skin = skin;
    twin->character = character;
    twin->first = first;
    twin->content = content;
    return twin;
}
