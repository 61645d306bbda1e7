// The asset package that the kit builds: files made from recipes, on all cores, and only when a recipe or the
// kit itself has changed.
#pragma once

#include <functional>
#include <string>
#include <vector>

struct PackageFile {
    std::string name; // in the package, may begin with folders
    std::string bytes;
    std::string remarks = {}; // what its author should mend though the game can do with it, a line each
};

// One step of the build, that makes a file or some that belong together.
struct Product {
    std::string name;   // for messages, and to know it again; no two have the same
    std::string recipe; // everything that the files' content depends on, besides the kit's own code
    std::function<std::vector<PackageFile>()> make; // runs on any thread: shares no Value with other products
};

namespace package {

struct Outcome {
    int failures = 0;    // each has been reported
    std::string remarks; // on all files; what has any is made again next time, and so they are told again
};

// Files that no product makes any more are removed.
Outcome build(const std::string& folder, const std::vector<Product>& products);

}
