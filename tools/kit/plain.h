// What goes into the package as it is: the folders shaders/ and files/.
#pragma once

#include <string>
#include <vector>

#include "package.h"

namespace plain {

std::vector<Product> products(const std::string& assets);

}
