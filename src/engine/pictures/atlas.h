// Where the pictures of a skeleton lie: an atlas is a text that names images and the regions in them.
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>

#include "engine/pictures/geometry.h"

struct AtlasRegion {
    std::string image;
    bool rotated = false;
    Vec2 corner;
    Size size, original;
    Vec2 offset;
};

using Atlas = std::map<std::string, AtlasRegion, std::less<>>;

namespace atlases {

Atlas parse(std::string_view text);

// None when there is no such file. "tmp.atlas", which is written anew for each use, is read each time.
std::shared_ptr<const Atlas> load(std::string_view file);

}

// An atlas:
//
//   heads.png                   a page: an image, found through the search paths wherever the atlas lies
//   size: 256, 128
//   format: RGBA8888
//   filter: Linear,Linear
//   repeat: none
//   head/open                   its regions
//     rotate: false             true: stored turned by 90 degrees clockwise
//     xy: 2, 2                  of the upper left corner, counted from the image's
//     size: 40, 60              of what is stored, before it was turned
//     orig: 44, 60              with the borders that were trimmed
//     offset: 4, 0              what was trimmed on the left and below
//     index: -1
//
// One or more empty lines part the pages. The first region of a name wins, so that a page put in front of an
// atlas replaces pictures in it.
