// Icons and emblems, put together from the shapes in assets/pictures/style/icons.json.
#pragma once

#include <string>
#include <string_view>

#include "canvas.h"

namespace icons {

void load(const std::string& file); // once, before anything is drawn

// In a square of this size whose upper left corner is at x, y. "main" and "second" in the shapes take these
// colours, "$text" takes the word.
struct Paint {
    Colour main, second;
    std::string text = {};
};
void draw(Canvas& canvas, std::string_view name, double x, double y, double size, const Paint& paint);

}
