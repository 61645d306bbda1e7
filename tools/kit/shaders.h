// The game's shader programs: they go into the package as they are.
#pragma once

#include <string>
#include <vector>

#include "package.h"

namespace shaders {

std::vector<Product> products(const std::string& assets);

}
