/*
 * Turns the entries of two asset folders into products that hold the files' own bytes under their
 * bare names.
 */
#include "plain.h"

#include <filesystem>
#include <stdexcept>

#include "core/files.h"

namespace plain {

std::vector<Product> products(const std::string& assets)
{
    std::vector<Product> products;
    // Both folders have to exist, since the iterator throws for a missing one. Entries come in
    // whatever order the file system gives.
    for (const char* folder : {"/shaders", "/files"})
        for (const auto& entry : std::filesystem::directory_iterator(assets + folder)) {
            const std::string name = entry.path().filename();
            const std::optional<std::string> text = files::readExact(entry.path());
            if (!text)
                throw std::runtime_error(entry.path().string() + " can't be read");
            products.push_back({name, *text, [name, text = *text] {
                                    return std::vector<PackageFile>{{name, text}};
                                }});
        }
    return products;
}

}
