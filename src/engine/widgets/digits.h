// Numbers made of a strip of pictures: scores, prices, levels.
#pragma once

#include "engine/pictures/skin.h"
#include "engine/widgets/widget.h"

class Digits : public Widget {
public:
    // The strip holds characters of one size side by side: `first` and those that follow it by code, so "/",
    // ":" and "<" can occur. What the strip lacks is dropped from a text.
    struct Strip {
        std::string picture;
        From from = From::either;
        Size character;
        char first = '0';
    };

    Digits() = default;
    explicit Digits(const Strip& strip, std::string_view text = "");
    WidgetKind kind() const override { return WidgetKind::digits; }

    bool setStrip(const Strip& strip); // false when the picture is missing: the old strip stays
    void setText(std::string_view text) override;
    std::string text() const override { return content; }

    void setSize(Size) override { } // does nothing: it is always as wide as its number
    void draw(Painter& painter) override;
    std::shared_ptr<Node> copy() const override;

private:
    int columns() const;
    std::optional<int> placeOf(char character) const;
    void measure();

    Skin skin;
    Size character;
    char first = '0';
    std::string content;
};
