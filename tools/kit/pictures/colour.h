// Colours of the kit: mixing them, and finding the lighter and darker neighbours that a painter would pick.
#pragma once

#include <string>
#include <string_view>

struct Colour {
    double r = 0, g = 0, b = 0, a = 1; // 0 to 1, straight alpha

    Colour alpha(double opacity) const { return {r, g, b, opacity}; }
};

namespace colours {

inline constexpr Colour white{1, 1, 1, 1};
inline constexpr Colour black{0, 0, 0, 1};
inline constexpr Colour none{0, 0, 0, 0};

Colour fromHex(std::string_view text); // "#rrggbb" or "#rrggbbaa"
std::string hex(const Colour& colour); // with the opacity
Colour mix(const Colour& from, const Colour& to, double share);

// By 0 to 1. Light leans towards yellow and shade towards violet, so neither turns chalky or muddy.
Colour lighter(const Colour& colour, double amount);
Colour darker(const Colour& colour, double amount);
Colour turned(const Colour& colour, double degrees);
double lightness(const Colour& colour); // as the eye sees it, 0 to 1

}
