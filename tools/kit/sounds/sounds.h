// Sound effects and music, made from the texts in assets/sounds/ (assets/README.md tells how to write them).
#pragma once

#include <string>
#include <vector>

#include "outline.h"
#include "package.h"

namespace sounds {

std::vector<Product> products(const std::string& assets);

std::vector<PackageFile> effect(const outline::Line& sound); // sound tap.wav, with its layers below it
std::vector<PackageFile> music(const outline::Line& song);   // song menu.mp3, with its parts below it

}
