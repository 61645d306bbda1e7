// The design tables, packed from the rows in assets/tables/ into the form in which the game stores them.
#pragma once

#include <string>
#include <vector>

#include "package.h"

namespace tables {

std::vector<Product> products(const std::string& assets);

}
