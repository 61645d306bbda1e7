/*
 * Holds the palette and type scale, and builds the Looks that other drawing code paints with. load
 * fills the two maps, and colour and fontSize read them; the Looks derive every shade from the one
 * colour they are given. The maps have no lock, so load has to finish before other threads look
 * anything up.
 */
#include "style.h"

#include <algorithm>
#include <cctype>
#include <cstdlib>
#include <map>
#include <stdexcept>

#include "lists.h"

namespace {

std::map<std::string, Colour, std::less<>> palette;
std::map<std::string, double, std::less<>> type;

std::string small(std::string_view text)
{
    std::string result(text);
    // Taken as unsigned char because tolower is undefined for negative values, which letters
    // beyond ASCII can give.
    std::ranges::transform(result, result.begin(), [](unsigned char c) { return std::tolower(c); });
    return result;
}

}

namespace style {

void load(const std::string& paletteFile)
{
    const Value look = lists::read(paletteFile);
    // A colour may stand for another one, which has been listed above it.
    for (const auto& [name, value] : look["colours"].fields())
        palette[small(name)] = colour(value.text());
    // Unlike colours, these names keep their case, and fontSize looks them up exactly as written.
    for (const auto& [name, value] : look["type"].fields())
        type[std::string(name)] = value.number();
}

bool hasColour(std::string_view name)
{
    // Any text that starts with "#" counts as a colour here; its digits are not looked at.
    return name.starts_with('#') || palette.contains(small(name));
}

Colour colour(std::string_view name)
{
    if (name.starts_with('#'))
        return colours::fromHex(name);
    const auto found = palette.find(small(name));
    if (found == palette.end())
        throw std::runtime_error("the palette has no colour \"" + std::string(name) + '"');
    return found->second;
}

double fontSize(std::string_view name)
{
    const auto found = type.find(name);
    // Listed names win; other text is read as a number, so "18" gives 18 and a word that isn't
    // listed gives 0.
    return found == type.end() ? std::atof(std::string(name).c_str()) : found->second;
}

Colour ink(const Colour& colour)
{
    // The alpha is carried over, so that a half-clear thing gets a half-clear outline.
    return colours::mix(colours::darker(colour, 0.68), colours::fromHex("#0a0f2c"), 0.45).alpha(colour.a);
}

Look solid(const Colour& colour, double unit)
{
    // Lengths grow with unit while gradient stops are shares of the shape: at unit 2 the line is
    // 3.2 wide and the shading stays in proportion.
    return {
        .fill = {{0, colours::lighter(colour, 0.28)}, {0.5, colour}, {1, colours::darker(colour, 0.22)}},
        .line = ink(colour),
        .lineWidth = 1.6 * unit,
        .inside = {{colours::darker(colour, 0.45).alpha(0.55), 0, -3 * unit, 3 * unit},
            {colours::lighter(colour, 0.85).alpha(0.85), 0, 1.5 * unit, 1 * unit}},
    };
}

Look metal(const Colour& colour, double unit)
{
    // The stops at 0.35 and 0.52 lie close together, so light turns to dark quickly, like a
    // horizon mirrored in polished metal.
    return {
        .fill = {{0, colours::lighter(colour, 0.75)}, {0.35, colours::lighter(colour, 0.2)},
            {0.52, colours::darker(colour, 0.2)}, {0.56, colours::darker(colour, 0.28)},
            {0.8, colours::lighter(colour, 0.08)}, {1, colours::lighter(colour, 0.5)}},
        .line = ink(colour),
        .lineWidth = 1.6 * unit,
        .inside = {{colours::darker(colour, 0.5).alpha(0.5), 0, -2 * unit, 2 * unit},
            {colours::white.alpha(0.9), 0, 1.3 * unit, 0.8 * unit}},
    };
}

Look glass(const Colour& colour, double unit)
{
    return {
        .fill = {{0, colours::lighter(colour, 0.55).alpha(colour.a * 0.9)}, {0.55, colour},
            {1, colours::darker(colour, 0.3)}},
        .line = ink(colour),
        .lineWidth = 1.6 * unit,
        .inside = {{colours::lighter(colour, 0.6).alpha(0.75), 0, -2.5 * unit, 4 * unit},
            {colours::darker(colour, 0.4).alpha(0.5), 3 * unit, 0, 4 * unit},
            {colours::white.alpha(0.95), 0, 1.4 * unit, 0.9 * unit}},
        .gloss = 0.35,
    };
}

Look flat(const Colour& colour)
{
    return {.fill = gradient(colour)};
}

Look lettering(const Colour& colour, double size)
{
    // Sizes follow the letters, but the outline never gets thinner than 1.5: size 20 would give
    // 1.4 and is raised, size 40 gives 2.8.
    return {
        .fill = {{0, colours::lighter(colour, 0.8)}, {0.45, colours::lighter(colour, 0.25)}, {0.55, colour},
            {1, colours::darker(colour, 0.16)}},
        .line = ink(colour),
        .lineWidth = std::max(1.5, size * 0.07),
        .below = {{colours::black.alpha(0.55), 0, size * 0.06, size * 0.1}},
        .inside = {{colours::white.alpha(0.8), 0, size * 0.035, size * 0.02}},
    };
}

Look caption(const Colour& colour, double size)
{
    // The face stays nearly white, and the colour shows mainly in the outline and the shadow, both
    // taken from its ink.
    return {
        .fill = gradient(colours::white, colours::mix(colours::white, colour, 0.16)),
        .line = ink(colour).alpha(0.85),
        .lineWidth = std::max(1.0, size * 0.06),
        .below = {{ink(colour).alpha(0.6), 0, size * 0.07, size * 0.06}},
    };
}

}
