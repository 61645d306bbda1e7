// Puts pictures that were made or chosen while the game runs (a drawn card, a name plate, a club's badge) in
// the place of pictures that a skeleton came with. There is one such atlas, "tmp.atlas": the skeleton that
// wants it must be made right after it was written.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/geometry.h"

namespace run_time_atlas {

// The page of one image that is one region.
std::string entry(std::string_view image, std::string_view region, Size size);

// Writes the entries, then the text of the base atlas if there is one: of regions with the same name the
// first counts. Answers the atlas to use: "" is the packaged one, when there are no entries or something
// can't be read or written.
std::string write(std::string_view entries, std::string_view baseAtlas = "");

}

namespace cFX {

// These answer "" when none of the images loads: the skeleton then wears its packaged atlas.
// With a count, "item.png" and "region/dj" stand for item1.png, item2.png and region/dj1, region/dj2 ...
std::string createAtlasFile(std::string_view baseAtlas, std::string_view region, std::string_view image,
    std::optional<int> count = {});
std::string createDrawCardAtlasFile(std::optional<int> card);
std::string createTeamSelectAtlasFile();
std::string createVSAtlasFile();

}
