/*
 * Reads and writes colours as hex text, blends them, and moves them lighter, darker or round the
 * colour circle as the eye judges it. Those moves share one path: toTone undoes the sRGB curve and
 * goes over to OKLCH, one or more of the three values change there, and fromTone leads back.
 * Opacity stays as it was on that path. Blending works on the stored channels instead, opacity
 * included.
 */
#include "colour.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <stdexcept>
#include <string>

namespace {

// Lightness, chroma and hue of the OKLCH space, in which equal steps look equal.
struct Tone {
    double lightness, chroma, hue;
};

double toLinear(double c)
{
    return c <= 0.04045 ? c / 12.92 : std::pow((c + 0.055) / 1.055, 2.4);
}
double fromLinear(double c)
{
    return c <= 0.0031308 ? c * 12.92 : 1.055 * std::pow(c, 1 / 2.4) - 0.055;
}

Tone toTone(const Colour& colour)
{
    const double r = toLinear(colour.r), g = toLinear(colour.g), b = toLinear(colour.b);
    const double l = std::cbrt(0.4122214708 * r + 0.5363325363 * g + 0.0514459929 * b);
    const double m = std::cbrt(0.2119034982 * r + 0.6806995451 * g + 0.1073969566 * b);
    const double s = std::cbrt(0.0883024619 * r + 0.2817188376 * g + 0.6299787005 * b);
    const double x = 1.9779984951 * l - 2.4285922050 * m + 0.4505937099 * s;
    const double y = 0.0259040371 * l + 0.7827717662 * m - 0.8086757660 * s;
    return {0.2104542553 * l + 0.7936177850 * m - 0.0040720468 * s, std::hypot(x, y), std::atan2(y, x)};
}

// Undoes toTone step by step; the third powers answer its cube roots. The numbers of both belong
// together and can't be changed on one side alone.
Colour fromTone(const Tone& tone, double alpha)
{
    const double x = tone.chroma * std::cos(tone.hue), y = tone.chroma * std::sin(tone.hue);
    const double l = std::pow(tone.lightness + 0.3963377774 * x + 0.2158037573 * y, 3);
    const double m = std::pow(tone.lightness - 0.1055613458 * x - 0.0638541728 * y, 3);
    const double s = std::pow(tone.lightness - 0.0894841775 * x - 1.2914855480 * y, 3);
    // A changed tone may lie outside what a screen can show, so each channel is cut to its range
    // before the curve.
    const auto channel = [](double c) { return fromLinear(std::clamp(c, 0.0, 1.0)); };
    return {channel(4.0767416621 * l - 3.3077115913 * m + 0.2309699292 * s),
        channel(-1.2684380046 * l + 2.6097574011 * m - 0.3413193965 * s),
        channel(-0.0041960863 * l - 0.7034186147 * m + 1.7076147010 * s), alpha};
}

// Takes the shorter way round: from 350 to 100 degrees is +110, not -250. The result may pass a
// full turn, which sine and cosine don't mind.
double towards(double hue, double goal, double share)
{
    return hue + std::remainder(goal - hue, 2 * std::numbers::pi) * share;
}

constexpr double degree = std::numbers::pi / 180;

}

namespace colours {

Colour fromHex(std::string_view text)
{
    // Checking every digit first means that std::stoi below can't fail.
    if ((text.size() != 7 && text.size() != 9) || text[0] != '#'
        || text.find_first_not_of("0123456789abcdefABCDEF", 1) != std::string_view::npos)
        throw std::runtime_error("not a colour: " + std::string(text));
    const auto channel
        = [&](std::size_t n) { return std::stoi(std::string(text.substr(n, 2)), nullptr, 16) / 255.0; };
    return {channel(1), channel(3), channel(5), text.size() == 9 ? channel(7) : 1};
}

std::string hex(const Colour& colour)
{
    constexpr std::string_view digits = "0123456789abcdef";
    std::string text = "#";
    for (const double part : {colour.r, colour.g, colour.b, colour.a}) {
        // Adding a half rounds to the nearest step: 0.5 gives 128, written "80".
        const auto value = static_cast<unsigned>(std::clamp(part, 0.0, 1.0) * 255 + 0.5);
        text += {digits[value / 16], digits[value % 16]};
    }
    return text;
}

Colour mix(const Colour& from, const Colour& to, double share)
{
    const auto between = [&](double a, double b) { return a + (b - a) * share; };
    return {between(from.r, to.r), between(from.g, to.g), between(from.b, to.b), between(from.a, to.a)};
}

Colour lighter(const Colour& colour, double amount)
{
    Tone tone = toTone(colour);
    // The amount is a share of the way to white: 0.5 by 0.4 gives 0.7.
    tone.lightness += (1 - tone.lightness) * amount;
    tone.chroma *= 1 - amount * amount * 0.8;
    tone.hue = towards(tone.hue, 100 * degree, amount * 0.22);
    return fromTone(tone, colour.a);
}

Colour darker(const Colour& colour, double amount)
{
    Tone tone = toTone(colour);
    tone.lightness *= 1 - amount;
    // Even at an amount of 1 some chroma is left, but lightness is then 0.
    tone.chroma *= 1 - amount * 0.55;
    tone.hue = towards(tone.hue, 285 * degree, amount * 0.35);
    return fromTone(tone, colour.a);
}

Colour turned(const Colour& colour, double degrees)
{
    Tone tone = toTone(colour);
    tone.hue += degrees * degree;
    return fromTone(tone, colour.a);
}

double lightness(const Colour& colour)
{
    return toTone(colour).lightness;
}

}
