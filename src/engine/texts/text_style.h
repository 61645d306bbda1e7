// How a text looks.
#pragma once

#include <optional>
#include <string>

#include "engine/pictures/geometry.h"

enum class AlignX { left, centre, right };
enum class AlignY { top, centre, bottom };

struct TextStyle {
    std::string font = "FZCuYuan.TTF"; // a font file of the package, or a system font's name
    double size = 20;
    Colour colour{};
    double outline = 0; // width in points; 0: none
    Colour outlineColour{0, 0, 0};
    std::optional<Vec2> shadow{}; // its offset; blurred by 0.5
    Colour shadowColour{0, 0, 0};
    AlignX alignX = AlignX::left;
    AlignY alignY = AlignY::top;
    friend bool operator==(const TextStyle&, const TextStyle&) = default;
};

struct TextRun {
    std::string text;
    TextStyle style;
};
