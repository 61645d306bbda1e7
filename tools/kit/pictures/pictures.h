// The package's pictures, drawn from the lists in assets/pictures/.
#pragma once

#include <string>
#include <vector>

#include "package.h"

namespace pictures {

std::vector<Product> products(const std::string& assets);

}
