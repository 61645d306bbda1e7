// The invented clubs of assets/pictures/style/clubs.json.
#pragma once

#include <string>
#include <string_view>

#include "colour.h"

struct Club {
    std::string name, emblem, shape;
    Colour main, second; // of the badge
    Colour jersey, trim; // the same unless the list says otherwise
};

namespace clubs {

void load(const std::string& file);        // once, after the palette
const Club& find(std::string_view number); // 1 to 30; higher ones start again

}
