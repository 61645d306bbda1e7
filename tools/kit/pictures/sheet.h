// Puts many pictures into one, without their clear borders, and writes the list that finds them again.
#pragma once

#include <string>
#include <utility>
#include <vector>

#include "canvas.h"
#include "package.h"

namespace sheet {

using Pictures = std::vector<std::pair<std::string, Canvas>>;

struct Spot {
    std::string name;
    double width = 0, height = 0; // of the whole picture
    Box used;                     // the part of it that lies on the sheet: all but its clear borders
    double x = 0, y = 0;          // the upper left corner there
};
struct Sheet {
    Canvas picture;
    std::vector<Spot> spots;
};
Sheet arrange(const Pictures& pictures);

// The list's name ends in ".plist"; its picture has the same name with ".png".
std::vector<PackageFile> pack(const std::string& name, const Pictures& pictures);

}
