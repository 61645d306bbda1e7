// What the server's messages look like: the descriptions in assets/proto, compiled, and the list by which the
// game finds them.
#pragma once

#include <string>
#include <vector>

#include "package.h"

namespace descriptors {

std::vector<Product> products(const std::string& assets);

}
