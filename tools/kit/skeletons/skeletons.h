// Figures and effects that move, made from the texts in assets/skeletons/ (assets/README.md tells how to
// write them): NAME.json with bones and clips, NAME.atlas and NAME.png with the pictures, NAME.bin to say
// that they are there.
#pragma once

#include <string>
#include <vector>

#include "outline.h"
#include "package.h"

namespace skeletons {

std::vector<Product> products(const std::string& assets);

// One skeleton without definitions: what stands below "skeleton NAME".
std::vector<PackageFile> compile(const outline::Line& skeleton);

}
