// Replaces pictures of a skeleton by others that are made or chosen while the game runs: a drawn card, a name
// plate, a club's badge. They stand in the file "tmp.atlas". Every use writes it anew, so make the skeleton
// at once.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/pictures/geometry.h"

namespace run_time_atlas {

// The text of a page whose image is one single region.
std::string entry(std::string_view image, std::string_view region, Size size);

// Writes the entries and, behind them, the base atlas, if one is named. Where both have a region of the same
// name, the entry counts. Answers the name of the atlas to use, or "" when there are no entries or a file
// can't be read or written: the skeleton then keeps its packaged atlas.
std::string write(std::string_view entries, std::string_view baseAtlas = "");

}

namespace cFX {

// These answer "" when none of the images can be loaded. The skeleton then keeps its packaged atlas.
// With a count, "item.png" and "region/dj" stand for item1.png, item2.png and region/dj1, region/dj2 ...
std::string createAtlasFile(std::string_view baseAtlas, std::string_view region, std::string_view image,
    std::optional<int> count = {});
std::string createDrawCardAtlasFile(std::optional<int> card);
std::string createTeamSelectAtlasFile();
std::string createVSAtlasFile();

}
