// How users look: each shows himself as one of his players or as his club.
#pragma once

#include <string>

#include "core/value.h"
#include "engine/widgets/image.h"

namespace cUserData {

struct Portrait {
    std::string picture;
    bool frame; // of a sheet, else a file
};
Portrait getPortraitIconNameAndTextureType(const Value& id, bool battle = false);
void showPortrait(Image& image, const Value& id); // a usual one for who has none, or one we don't know

}
