#include "fonts.h"

#include <filesystem>
#include <stdexcept>

#include "core/json.h"
#include "core/value.h"

namespace {

constexpr const char* gameFont = "FZCuYuan.TTF";
constexpr const char* standIn = "NotoSansCJK-Bold.ttc";

}

namespace fonts {

std::string installed()
{
    // The first match wins. A missing folder is skipped, because iterating over it would throw.
    for (const char* folder : {"/usr/share/fonts", "/usr/local/share/fonts"})
        if (std::filesystem::exists(folder))
            for (const auto& found : std::filesystem::recursive_directory_iterator(folder))
                if (found.path().filename() == standIn)
                    return found.path();
    throw std::runtime_error(
        "the font " + std::string(standIn) + " isn't installed; it comes with the package fonts-noto-cjk");
}

std::vector<Product> products(const std::string&)
{
    // Searched right here and not in the function below, so a missing font throws before a product
    // is returned.
    const std::string file = installed();
    const auto make = [file] {
        const Value list{{gameFont, {{"file", file}, {"face", simplifiedChinese}}}};
        return std::vector<PackageFile>{{"fonts.json", json::write(list)}};
    };
    return {{"fonts.json", file, make}};
}

}
