// The installed font that stands in for the game's own, and "fonts.json", which tells the game where it lies.
#pragma once

#include <string>
#include <vector>

#include "package.h"

namespace fonts {

inline constexpr int simplifiedChinese = 2; // the face's place in the font's file
std::string installed();                    // the file's path; an error names the package that has it

std::vector<Product> products(const std::string& assets);

}
