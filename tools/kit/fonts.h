// "fonts.json": where the installed font lies that stands in for the game's own.
#pragma once

#include <string>
#include <vector>

#include "package.h"

namespace fonts {

std::vector<Product> products(const std::string& assets);

}
