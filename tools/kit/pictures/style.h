// The look of the whole game: its palette and type scale, read from assets/pictures/style/palette.json, and
// the ways in which surfaces take the light.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "canvas.h"

namespace style {

void load(const std::string& paletteFile); // once, before anything is drawn

// By name, whatever the case, or "#rrggbb". An unknown one is an error that names it.
Colour colour(std::string_view name);
bool hasColour(std::string_view name);
double fontSize(std::string_view name); // "title", "heading", "body", "small", or a number

// The near-black of a colour, for outlines and for shadows on it.
Colour ink(const Colour& colour);

// A solid thing in an icon. `unit` is the length that counts as one point when the icon is 64 points large.
Look solid(const Colour& colour, double unit = 1);
Look metal(const Colour& colour, double unit = 1);
Look glass(const Colour& colour, double unit = 1);
Look flat(const Colour& colour);

// Letters for titles and art texts: light face, dark outline, soft shadow.
Look lettering(const Colour& colour, double size);
Look caption(const Colour& colour, double size); // small ones, on buttons and tags

}
