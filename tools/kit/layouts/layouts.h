// The game's layout files, made from the texts in assets/layouts/ (assets/README.md tells how to write them).
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "facts.h"
#include "outline.h"
#include "package.h"

namespace layouts {

std::vector<Product> products(const std::string& assets);

struct Compiled {
    std::string json;
    std::string remarks; // what has no room, a line each
};

// `shared` holds the definitions that all layouts know.
Compiled compile(
    const outline::Source& layout, const std::vector<outline::Source>& shared, const PictureFacts& pictures);

}
