// The asset package that the kit builds: files made from recipes, on all cores, and only when a recipe or the
// kit itself has changed.
#pragma once

#include <functional>
#include <string>
#include <vector>

struct PackageFile {
    std::string name; // in the package, may begin with folders
    std::string bytes;
};

// One step of the build, that makes a file or some that belong together.
struct Product {
    std::string name;   // for messages, and to know it again; no two have the same
    std::string recipe; // everything that the files' content depends on, besides the kit's own code
    std::function<std::vector<PackageFile>()> make; // runs on any thread: shares no Value with other products
};

namespace package {

// Answers how many products failed; each has been reported. Files that no product makes any more are removed.
int build(const std::string& folder, const std::vector<Product>& products);

}
