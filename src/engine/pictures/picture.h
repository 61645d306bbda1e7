// What sprites and widgets show, found by its name: a whole image or a frame of a sheet.
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>

#include "engine/pictures/texture.h"

struct Picture {
    TexturePtr texture;
    Rect texels; // in the image, y down from its upper left corner; as stored, so turned when rotated
    bool rotated = false; // stored turned by 90 degrees clockwise
    Vec2 trim;            // the trimmed picture's centre, seen from the original's
    Size original;        // with the trimmed borders: the size that it is laid out with
    std::string name;
};

// Where a name is looked for.
enum class From { either, file, frame };

namespace pictures {

std::optional<Picture> find(std::string_view name, From from = From::either);
// For widgets: the same, but a missing picture is logged, and the hook may name another one to show instead.
// A name under 2 bytes stands for no picture.
std::optional<Picture> orSubstitute(std::string_view name, From from = From::either);
void setSubstitute(std::function<std::string(std::string_view missing)> hook);

}
